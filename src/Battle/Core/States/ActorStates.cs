namespace Fablemarch.Battle;

/// <summary>Creates the state objects for a unit's state machine.</summary>
static class ActorStates
{
    public static ActorStateCore[] CreateCommon() =>
    [
        new ActorStateINIT(), new ActorStateIDLE(), new ActorStateMOVE(), new ActorStateDEATH(), new ActorStateDAMAGE(),
        new ActorStateCHEER(), new ActorStateSKILL_SELECT(), new ActorStateSKILL_FIX(), new ActorStateSKILLHARD(),
        new ActorStateESCAPE(), new ActorStateFEARRUN(), new ActorStateCOME(), new ActorStateSKILL_CHAIN(),
        new ActorStateREVIVAL(), new ActorStateDEATH_DELAY(), new ActorStateKNOCKBACK(), new ActorStateKNOCKDOWN(),
        new ActorStateCHAINKNOCKDOWN(), new ActorStateIDLE_BATTLE(),
    ];

    /// <summary>
    /// Creates the attack states of a unit. Super monsters have their own ones, and some also have a state for turning.
    /// </summary>
    public static ActorStateCore[] Of(StageUnitScript unit)
    {
        if (unit.kind != Unit.KIND.SUPERMONSTER)
            return [new ActorStateSKILL0(), new ActorStateSKILL1(), new ActorStateSKILL2()];
        ActorStateCore[] attacks =
            [new ActorStateSUMMON_SKILL0(), new ActorStateSUMMON_SKILL1(), new ActorStateSUMMON_SKILL2()];
        return CanTurn(unit) ? [.. attacks, new ActorStateSUMMON_TURN()] : attacks;
    }

    public static bool CanTurn(StageUnitScript unit) =>
        unit.kind == Unit.KIND.SUPERMONSTER && SummonScript.GET(unit.id)?.kind == SummonScript.BATTLE_TYPE.MANUAL_TYPE;
}
