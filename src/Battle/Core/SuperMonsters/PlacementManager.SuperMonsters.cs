/*
 * Builds a giant as one core unit plus a separate unit for each of its parts.
 * InitSuperMonsterObject creates the core, has InitSuperMonsterParts load the table row and equip
 * the parts, and only then positions, activates and registers the core. Parts therefore join the
 * red team before their core does, but with the same spawn data and wave. The link between them is
 * the core's SuperMonsterController, whose lists and special index must already be filled by the
 * template.
 */
namespace Fablemarch.Battle;

public sealed partial class PlacementManager
{
    /// <summary>
    /// Places a super monster (giant boss made of parts) with all its parts. Returns its core, the main body.
    /// </summary>
    public SceneObject? InitSuperMonsterObject(PlacementUnitData data, int section, HeroData? hero)
    {
        hero ??= new HeroData(data.ID, 0, 0);
        if (SetComponents(hero, 1) is not { } core) return null;
        // Has to come before GetBattleType below, which answers COMMON_TYPE until Describe has
        // loaded the table row.
        var monster = InitSuperMonsterParts(core, data, section, hero);

        var mind = core.Get<StageAIHandler>()!;
        mind.Spawn.Set(data.S, data.T, data.DD, data.PL);
        mind.SetTeam(isBlue: false);
        core.Transform.LocalEuler = new(0, data.RY, 0);
        SetTagAndNav(core, Unit.KIND.SUPERMONSTER, monster.GetBattleType() == SummonScript.BATTLE_TYPE.STATUE_TYPE);
        if (core.Get<Collider>() is { } body) body.Enabled = false;
        // EntranceSetup shifts the unit relative to this position and to the rotation set above,
        // so both must be final before it runs.
        core.Transform.LocalPosition = new(data.PX, 0, data.PZ);
        mind.Movement.Stop();
        EntranceSetup.Prepare(core, data);
        core.Active = true;
        mind.setDeactiveDelay(0);
        BattleContext.Units.AddRedTeam(core, isSummon: false, isLinkUnit: false, WaveOf(data, section));
        if (BattleMode.Current.IsSummon) BattleContext.Display?.InitMobInfo(core.Get<StageUnitStatus>()!);
        return core;
    }

    /// <summary>Creates units from the parts in the template object of the core.</summary>
    public SuperMonsterController InitSuperMonsterParts(SceneObject core, PlacementUnitData data, int section,
        HeroData hero)
    {
        var monster = core.Get<SuperMonsterController>()
            ?? throw new InvalidOperationException(
                $"The template of giant {hero.ID} has no {nameof(SuperMonsterController)}: begin it with units/giant.");
        monster.Describe(hero.ID);
        monster.corePart = core;
        if (BattleMode.Current.IsSummon) BattleContext.Display?.InitSummonParts(monster.Parts.Count);
        // Parts leaves out table entries whose partId is 0, so i counts only real parts: ids 7, 0,
        // 9 give index 1 to part 9. subParts must follow the same order and be at least as long.
        for (int i = 0; i < monster.Parts.Count; i++)
            InitSuperMonsterPart(i, monster.subParts[i], data, section, monster.Parts[i], core, hero.Rank);
        return monster;
    }

    public SceneObject InitSuperMonsterPart(int partIndex, SceneObject part, PlacementUnitData data, int section,
        SummonPartInfo info, SceneObject core, int rank)
    {
        var hero = new HeroData(info.partId, rank, 0);
        part.Active = false;
        CommandManager.Instance.addTarget(part, [hero.ID, rank, 0, 1]);
        var mind = part.GetOrAdd<StageAIHandler>();
        mind.isSuperMonsterPart = true;
        part.GetOrAdd<StageBuffHandler>();
        part.GetOrAdd<ConditionBuffManager>();
        var acts = part.GetOrAdd<PartsAnimationHandler>();
        acts.core = core;
        acts.partsIndex = partIndex;
        acts.partsInfo = info;
        // With the default specialPartIndex of -1 no index matches, so no part is excluded as a
        // target.
        acts.isDontTargetPart = partIndex == core.Get<SuperMonsterController>()!.specialPartIndex;
        var status = part.GetOrAdd<StageUnitStatus>();
        status.SetHeroData(hero);
        mind.Spawn.Set(data.S, data.T, data.DD, data.PL);
        mind.SetTeam(isBlue: false);
        part.Tag = "mob";
        // SuperMonsterController.Init turns the colliders of the parts on again, except that of
        // the special part.
        if (part.Get<Collider>() is { } body) body.Enabled = false;
        part.Active = true;
        BattleContext.Units.AddRedTeam(part, isSummon: false, isLinkUnit: false, WaveOf(data, section));
        // The name counts from 1: index 0 of a template called wolf gives summon/p_wolf1.
        if (BattleMode.Current.IsSummon)
            BattleContext.Display?.SetSummonPart(partIndex,
                $"summon/p_{core.Get<StageUnitStatus>()!.getUnit().template}{partIndex + 1}", status);
        return part;
    }
}
