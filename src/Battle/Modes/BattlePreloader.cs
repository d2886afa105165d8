namespace Fablemarch.Battle;

/// <summary>
/// Creates effects, numbers and labels before the battle, so that showing them allocates no memory. Does nothing
/// without a window.
/// </summary>
public static class BattlePreloader
{
    // Number of fighting units for which the other counts are meant. They are multiplied for larger battles.
    const int UsualUnits = 10;
    const int EffectsPerKind = 8; // Number of copies of each unit's effects that are created in advance.
    const int BuffCount = 48; // Number of buffs that are created in advance. There is room for as many labels.

    static readonly IReadOnlyList<(string Template, int Count)> display =
    [
        ("MobFxNumber", 18), ("MobFxNumberCritical", 5), ("MobFxNumberStrength", 4), ("HeroFxNumber", 12),
        ("HeroFxNumberCritical", 3),
        ("HeroFxNumberStrength", 10),
        ("KnockDownFxNumber", 4), ("FxNumberMiss", 4), ("BuffText", 12), ("skill_msg", 6), ("talk_02", 3),
        ("FanRange", 5), ("LineImage", 3), ("death_mob", 4), ("death_boss", 1),
        ("fx_clash", 8), ("fx_land", 6), ("fx_land_great", 2), ("fx_breath_own", 3), ("fx_breath_foe", 3),
        ("oakTong_ef00_00", 2),
        ("fx_stroke_own", 8), ("fx_stroke_foe", 8),
    ];

    /// <summary>
    /// Names of the templates that a battle of this mode needs in any case: its scene, its managers and the player's
    /// heroes.
    /// </summary>
    public static IEnumerable<string> TemplatesOf(BattleMode mode)
    {
        var lineup = LineupManager.Instance.GetLineup(mode.Lineup, completed: false) ?? [];
        return ["BattleManager", "ResultUI", "scenes/" + mode.Scene,
            .. from hero in lineup where hero != null select PlacementManager.getTemplateName(hero)];
    }

    /// <summary>Creates the effects, numbers and labels that the units will need.</summary>
    /// <param name="atOnce">How many of the units fight at the same time.</param>
    public static void Preload(StageResourceManager field, IEnumerable<SceneObject> units, int atOnce = UsualUnits)
    {
        int times = (atOnce + UsualUnits - 1) / UsualUnits;
        var pool = ObjectPool.Instance;
        foreach (var (name, count) in display) pool.Preload(Resources.Load<SceneObject>(name), count * times);
        IBuffManager.Buffs.Stock(BuffCount * times);
        foreach (var unit in units)
        {
            unit.Get<ActorNode>()?.Prepare();
            unit.Get<HeroStateManager>()?.Prewarm();
            var hero = unit.Get<StageUnitStatus>()!.GetHeroData();
            foreach (var buff in BuffsOf(hero)) Prepare(buff);
            foreach (var buff in Inside(hero))
                pool.Preload(Resources.Load<SceneObject>(ObjectDestruction.EffectOf(buff)), 1);
            foreach (var effect in EffectsOf(hero, unit))
            {
                pool.Preload(effect, EffectsPerKind * times);
                pool.Preload(effect.OrNull()?.Get<ProjectileEffect>()?.StartEffect, EffectsPerKind);
            }
        }
        using var slots = field.Loop.RentList<BattleSlot>();
        field.Loop.Scenes.Root.CollectBelow(slots, hiddenToo: true);
        foreach (var slot in slots) slot.Prewarm();
        field.MakeRoomForSigns(BuffCount * times);
    }

    /// <summary>
    /// Returns the effect templates of a unit: those of its buffs and, if the unit is already placed, of its attacks.
    /// </summary>
    internal static IEnumerable<SceneObject?> EffectsOf(HeroData hero, SceneObject? unit)
    {
        foreach (var buff in BuffsOf(hero))
            foreach (string effect in (string[])[buff.Effect1, buff.Effect2])
                if (effect != "0") yield return Resources.Load<SceneObject>(effect);
        if (unit == null || unit.Get<ActorFxEvent>() is not { } blows) yield break;
        for (int i = 0; i < blows.GetFxEffectTemplateCount(); i++) yield return blows.GetFxEffectTemplate(i);
    }

    /// <summary>Loads the texts of a buff, and the figure of the unit that the buff summons.</summary>
    static void Prepare(BuffScript buff)
    {
        StageBuffHandler.WordsOf(buff);
        if (buff.Kind == Unit.BUFF_KIND.BUFF_SUMMON && StageUnitScript.GET(Mathfx.ROUND(buff.Value)) is { } summoned)
            Resources.Load<SceneObject>(summoned.template);
    }

    static IEnumerable<BuffScript> BuffsOf(HeroData hero)
    {
        foreach (var skill in (HeroSkill?[])[hero.GetFixedSkill(), hero.GetSelectedSkill(), hero.GetPassiveSkill(),
            LowHealthSkill.Of(hero)])
            foreach (var buff in (BuffScript?[])[skill?.Buff1, skill?.Buff2, skill?.MyBuff])
                if (buff != null) yield return buff;
        foreach (var buff in Inside(hero)) yield return buff;
    }

    /// <summary>Returns the buffs that a destructible object gives to the units that destroy it.</summary>
    static IEnumerable<BuffScript> Inside(HeroData thing)
    {
        if (BuffScript.GET(thing.UNIT_SCRIPT.drop_buff) is { } all) yield return all;
        if (BuffScript.GET(thing.UNIT_SCRIPT.solo_drop_buff) is { } alone) yield return alone;
    }
}
