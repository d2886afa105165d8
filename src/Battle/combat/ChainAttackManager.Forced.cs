namespace Fablemarch.Game;

// What a story can start; it does not use up a team's own chain attack.
public sealed partial class ChainAttackManager
{
    public void PlayEventChainAttack()
    {
        var units = Battle.Units;
        if (isPlayingChainAttack || units.GetLinkUnit() is not { } ally || !CheckEnableChainAttacker(ally)) return;
        var foes = FoesOf(ally);
        foes.RemoveAll(static foe => !IsChainTarget(foe));
        if (Battle.Targets.GetChainTarget(ally, foes) is { } target) SendChainAttackCommand(ally, null, null, target, isForced: true);
    }

    public void PlayEventChainAttackForLowHPTarget()
    {
        var heroes = Battle.Heroes.GetChainAttackersDefault();
        if (isPlayingChainAttack || heroes.Count == 0) return;
        SceneObject? target = null;
        foreach (var foe in FoesOf(heroes[0]))
            if (IsChainTarget(foe) && (target == null || StageAIPattern.currenthpAscending(foe, target) < 0)) target = foe;
        if (target != null) SendChainAttackCommand(heroes[0], heroes.ElementAtOrDefault(1), heroes.ElementAtOrDefault(2), target, isForced: true);
    }

    public void PlayChainAttackForTest()
    {
        if (isPlayingChainAttack) return;
        if (blueChainAttackers.TrueForAll(unit => unit == null))
        {
            var heroes = Battle.Heroes.GetChainAttackersDefault();
            blueChainAttackers = [heroes.ElementAtOrDefault(0), heroes.ElementAtOrDefault(1), heroes.ElementAtOrDefault(2)];
        }
        var reds = new List<SceneObject>();
        Battle.Units.GetRedTeam(true, reds);
        var target = reds.Find(static unit => unit.Get<StageUnitStatus>() is { } status && !status.isDie() && Unit.isMovableKind(status.getUnit().kind));
        if (target != null && SetChainAttackers(true, out var first, out var second, out var finish)) SendChainAttackCommand(first!, second, finish, target, isForced: false);
    }

    static bool IsChainTarget(SceneObject unit) => Unit.isChainAttackTarget(unit.Get<StageUnitStatus>()!.getUnit().kind);

    static List<SceneObject> FoesOf(SceneObject hero)
    {
        var foes = new List<SceneObject>();
        Battle.Units.GetRedTeamTarget(hero, isIncludeSummon: false, isIncludeHide: false, foes);
        return foes;
    }
}
