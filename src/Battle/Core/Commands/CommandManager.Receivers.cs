/*
 * Routes each battle command to the object that carries it out. Both Command.send and the replay
 * in CommandQueue lead to doSend, which picks a handler by command type: a component of the given
 * unit, or a battle-wide object that needs no unit. Handlers read the parameters themselves, and a
 * FormatException from them passes through doSend to the caller; CommandQueue catches it, logs a
 * warning and goes on with the next command. A change of host is handled here directly, by
 * resetting the units.
 */
namespace Fablemarch.Battle;

public sealed partial class CommandManager
{
    /// <summary>
    /// Reused by each BeginAnew call to save an allocation. It holds the units of the last call
    /// until the next one clears it, so don't read it elsewhere.
    /// </summary>
    readonly List<SceneObject> everybody = [];

    /// <summary>
    /// Raised when the player has selected a buff card in a defence. Receives the parameters of <see
    /// cref="BattleCommand.Type.commandDefenceBuff"/>.
    /// </summary>
    public event Action<CommandParameters> DefenceBuffChosen = delegate { };

    /// <summary>
    /// Applies a command. Call <see cref="Command.send(SceneObject, BattleCommand.Type, CommandParameters)"/> instead,
    /// which also records it.
    /// </summary>
    public void doSend(SceneObject? unit, Command.Type type, CommandParameters parameters)
    {
        // A type without a case does nothing and throws nothing, so an unknown number in a record
        // is skipped without a warning. A new command type therefore needs its own case here.
        switch (type)
        {
            // UnitSkills.PlayNormal casts a slot number straight to Command.Type, so renumbering
            // the types changes which attack a slot starts.
            case Command.Type.commandPlaySkill0: Actor()?.commandPlaySkill0(parameters); break;
            case Command.Type.commandPlaySkill1: Actor()?.commandPlaySkill1(parameters); break;
            case Command.Type.commandPlaySkill2: Actor()?.commandPlaySkill2(parameters); break;
            case Command.Type.commandPlaySkill3: Actor()?.commandPlaySkill3(parameters); break;
            case Command.Type.commandPlaySkill4: Actor()?.commandPlaySkill4(parameters); break;
            case Command.Type.commandPlaySkillHard: Actor()?.commandPlaySkillHard(parameters); break;
            case Command.Type.commandDoDamageEvent: Actor()?.commandDoDamageEvent(parameters); break;
            case Command.Type.commandPlayKnockBack: Actor()?.commandPlayKnockBack(parameters); break;
            case Command.Type.commandPlayKnockDown: Actor()?.commandPlayKnockDown(parameters); break;
            case Command.Type.commandPlayPush: Actor()?.commandPlayPush(parameters); break;
            case Command.Type.commandChargeAttack: Actor()?.commandChargeAttack(parameters); break;
            case Command.Type.commandSetLocalPosition: Actor()?.commandSetLocalPosition(parameters); break;
            case Command.Type.commandFadeoutMob: Actor()?.commandFadeoutMob(parameters); break;
            case Command.Type.commandCheckDie: Actor()?.commandCheckDie(parameters); break;
            case Command.Type.commandRevival: Actor()?.commandRevival(parameters); break;

            case Command.Type.commandMoveTarget: Mind()?.commandMoveTarget(parameters); break;
            case Command.Type.commandPlayTurn: Mind()?.commandPlayTurn(parameters); break;
            case Command.Type.commandManualMove: Mind()?.commandManualMove(parameters); break;

            case Command.Type.commandUpdateStat: unit.OrNull()?.Get<StageUnitStatus>()?.commandUpdateStat(parameters);
                break;

            case Command.Type.commandAddActiveBuff: Buffs()?.commandAddActiveBuff(parameters); break;
            case Command.Type.commandRemoveActiveBuff: Buffs()?.commandRemoveActiveBuff(parameters); break;
            // The unit is the one that receives the buff; its giver is the first parameter.
            // CommandQueue.BringPassives can apply this command up to 300 hundredths of a second
            // early, for example at 900 when it is recorded for 1200.
            case Command.Type.commandAddPassiveBuff: Buffs()?.commandAddPassiveBuff(parameters); break;
            case Command.Type.commandRemovePassiveBuff: Buffs()?.commandRemovePassiveBuff(parameters); break;
            case Command.Type.commandChangePosition: Buffs()?.commandChangePosition(parameters); break;

            case Command.Type.commandChangeHero: BattleContext.Heroes.commandChangeHero(parameters); break;
            case Command.Type.commandPlayHeroScene: BattleContext.Controller?.commandPlayHeroScene(parameters);
                break;
            case Command.Type.commandOpenSupplyBox: BattleContext.Controller?.commandOpenSupplyBox(parameters);
                break;
            case Command.Type.commandPlayChainAttack:
                BattleContext.Field.chainAttackManager.commandPlayChainAttack(parameters);
                break;
            case Command.Type.commandBlueInfo: BattleContext.MapSettings.commandBlueInfo(parameters); break;
            case Command.Type.commandRedInfo: BattleContext.MapSettings.commandRedInfo(parameters); break;
            case Command.Type.commandLeagueInfo: BattleContext.MapSettings.commandLeagueInfo(parameters); break;
            case Command.Type.commandStartDirection: BattleContext.Controller?.StartBattleScene(); break;
            case Command.Type.commandDefenceBuff: DefenceBuffChosen(parameters); break;
            case Command.Type.commandChangeHost: BeginAnew(); break;
        }

        // These lookups run only in the chosen case. CommandQueue passes a null unit for kinds
        // other than GAME_PLAY, so battle-wide commands still work then, while unit commands do
        // nothing.
        StageAnimationHandler? Actor() => unit.OrNull()?.Get<StageAnimationHandler>();
        StageAIHandler? Mind() => unit.OrNull()?.Get<StageAIHandler>();
        StageBuffHandler? Buffs() => unit.OrNull()?.Get<StageBuffHandler>();
    }

    /// <summary>Resets the AI of all units because another player's game now controls the battle.</summary>
    void BeginAnew()
    {
        // Clearing comes before the check, so that outside an open battle the loop finds no units
        // left from an earlier call.
        everybody.Clear();
        if (BattleContext.IsOpen) BattleContext.Units.getAll(true, everybody);
        foreach (var unit in everybody)
        {
            unit.Get<StageAnimationHandler>()?.resetAI();
            unit.Get<StageAIHandler>()?.reset();
        }
    }
}
