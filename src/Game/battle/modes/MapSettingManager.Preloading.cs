/*
 * Loads effects, sprites and sounds ahead of the fight and stocks the object pool with copies.
 * PreloadUnit does this for one hero and, when his figure is there, for the effects on it;
 * preloadUnitID pools his face object and then takes the same path without a figure.
 * PreloadDisplay and PreloadSounds see to what belongs to no single hero. Most lookups drop their
 * result, as they are made only for what they leave loaded.
 */
namespace Fablemarch.Game;

// What would otherwise be read in the middle of the fight.
public sealed partial class MapSettingManager
{
    /// <summary>
    /// The first number counts for each effect template by itself, the second is one stock for all
    /// buffs.
    /// </summary>
    const int EffectsAtOnce = 8, BuffsAtOnce = 48;

    /// <summary>As many as a lively fight of five shows at a time; a wilder one makes more as it goes.</summary>
    static readonly IReadOnlyList<(string Template, int Count)> shownAtOnce =
    [
        ("MobFxNumber", 18), ("MobFxNumberCritical", 5), ("MobFxNumberStrength", 2), ("HeroFxNumber", 10), ("HeroFxNumberCritical", 3), ("HeroFxNumberStrength", 10),
        ("KnockDownFxNumber", 4), ("FxNumberMiss", 4), ("BuffText", 12), ("skill_msg", 6), ("talk_02", 2), ("FanRange", 5), ("LineImage", 3), ("death_mob", 4),
    ];

    static readonly IReadOnlyList<SoundManager.UISound> battleSounds =
    [
        SoundManager.UISound.chain_chain, SoundManager.UISound.chain_start, SoundManager.UISound.chain_target, SoundManager.UISound.chain_end,
        SoundManager.UISound.hit_critical, SoundManager.UISound.skill_use, SoundManager.UISound.hero_kill,
    ];

    /// <summary>
    /// Number 6 is left out, so each hero is asked for seven skill sounds.
    /// </summary>
    static ReadOnlySpan<int> CastingSkills => [0, 1, 2, 3, 4, 5, 7];

    public void PreloadUnit(HeroData hero, SceneObject? unit)
    {
        // Three skills with three buffs each and two effects a buff make up to 18 calls of
        // PreloadEffect.
        foreach (var skill in (ReadOnlySpan<HeroSkill>)[hero.GetFixedSkill(), hero.GetSelectedSkill(), hero.GetPassiveSkill()])
        {
            preloadBuff(skill.Buff1);
            preloadBuff(skill.Buff2);
            preloadBuff(skill.MyBuff);
        }
        PreloadVoice(hero);
        _ = Resources.Load<Sprite>($"face/f_{hero.UNIT_SCRIPT.template}");
        // Buffs, voice and face need no figure and are done by now; without one, or without its
        // ActorFxEvent, Prepare is not reached either.
        if (unit == null || unit.Get<ActorFxEvent>() is not { } effects) return;
        for (int i = 0; i < effects.GetFxEffectTemplateCount(); i++) PreloadEffect(effects.GetFxEffectTemplate(i));
        if (Loop.View.Watched) unit.Get<ActorNode>()?.Prepare();
    }

    /// <summary>For whoever may yet be called into the battle.</summary>
    public void preloadUnitID(HeroData hero)
    {
        ObjectPool.Instance.Pool(Resources.Load<SceneObject>(hero.GetFace()));
        PreloadUnit(hero, null);
    }

    static void preloadBuff(BuffScript? buff)
    {
        if (buff == null) return;
        // A "0" in the script stands for no effect and must not be looked up as a name.
        foreach (string effect in (ReadOnlySpan<string>)[buff.Effect1, buff.Effect2])
            if (effect != "0") PreloadEffect(Resources.Load<SceneObject>(effect));
    }

    static void PreloadEffect(SceneObject? template)
    {
        ObjectPool.Instance.Stock(template, EffectsAtOnce);
        ObjectPool.Instance.Pool(template);
    }

    void PreloadDisplay()
    {
        // Numbers and texts are only stocked for a battle that somebody watches.
        if (!Loop.View.Watched) return;
        foreach (var (name, count) in shownAtOnce) ObjectPool.Instance.Stock(Resources.Load<SceneObject>(name), count);
        IBuffManager.Buffs.Stock(BuffsAtOnce);
    }

    static void PreloadVoice(HeroData hero)
    {
        var sounds = SoundManager.instance;
        if (Unit.isHeroDirectionKind(hero.UNIT_SCRIPT.kind))
            for (int i = 1; i <= 3; i++) sounds.GetHeroSound(hero, i);
        foreach (int skill in CastingSkills) sounds.GetSkillSound(hero, skill);
        sounds.GetCheerSound(hero);
        sounds.GetDeathSound(hero);
        sounds.GetGetHitSound(hero);
        for (int i = 1; i <= 3; i++) sounds.GetShoutSound(hero, i);
        sounds.GetComeSound(hero);
    }

    static void PreloadSounds()
    {
        var sounds = SoundManager.instance;
        // Each defence kind is paired with the attacks 1 to 11, both included.
        foreach (var defence in Enum.GetValues<Unit.DEFENCE_KIND>())
            for (int attack = 1; attack <= 11; attack++) sounds.GetHitSound(attack, (int)defence);
        foreach (var sound in battleSounds) sounds.GetUISound(sound);
    }
}
