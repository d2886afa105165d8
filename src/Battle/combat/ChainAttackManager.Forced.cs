namespace Fablemarch.Game;

// What a story can start; it does not use up a team's own chain attack.
public sealed partial class ChainAttackManager
{
    /// <summary>In real seconds: to read a sentence, find the button and take heart.</summary>
    const float Patience = 12;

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
        if (FindEventChainAttack(out var heroes) is { } target) SendChainAttackCommand(heroes[0], heroes.ElementAtOrDefault(1), heroes.ElementAtOrDefault(2), target, isForced: true);
    }

    /// <summary>The button of that ending rises, and the fight holds its breath until it is pressed. Who never does sees the ending all the same.</summary>
    public IEnumerator<Wait> OfferEventChainAttackForLowHPTarget()
    {
        if (FindEventChainAttack(out var heroes) == null) yield break;
        int slot = Battle.Heroes.getHeroNo(heroes[0]);
        bool isPressed = false;
        try
        {
            isPlayingChainAttack = true; // No other begins meanwhile.
            Battle.Clock.SetTimeType(GameTimeManager.TIME_TYPE.CHAIN_ATTACK, true);
            Battle.Display.SetChainButton(slot, () => isPressed = true);
            Battle.Display.TurnChainButton(slot);
            for (float waited = 0; waited < Patience && !isPressed; waited += Battle.Clock.GetUnscaledDeltaTime()) yield return Wait.Frame;
        }
        finally
        {
            Battle.Display.TurnChainButton(NoSlot);
            Battle.Clock.SetTimeType(GameTimeManager.TIME_TYPE.CHAIN_ATTACK, false);
            isPlayingChainAttack = false;
        }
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

    /// <summary>The weakest foe; null when nobody could strike or be struck now.</summary>
    SceneObject? FindEventChainAttack(out List<SceneObject> heroes)
    {
        heroes = Battle.Heroes.GetChainAttackersDefault();
        if (isPlayingChainAttack || heroes.Count == 0) return null;
        SceneObject? target = null;
        foreach (var foe in FoesOf(heroes[0]))
            if (IsChainTarget(foe) && (target == null || StageAIPattern.currenthpAscending(foe, target) < 0)) target = foe;
        return target;
    }

    static bool IsChainTarget(SceneObject unit) => Unit.isChainAttackTarget(unit.Get<StageUnitStatus>()!.getUnit().kind);

    static List<SceneObject> FoesOf(SceneObject hero)
    {
        var foes = new List<SceneObject>();
        Battle.Units.GetRedTeamTarget(hero, isIncludeSummon: false, isIncludeHide: false, foes);
        return foes;
    }
}
