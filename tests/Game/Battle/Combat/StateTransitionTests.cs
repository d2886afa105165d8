/*
 * Compares the transitions that each state class allows with a table of expected state names. The
 * table holds one instance per class, and the test asks its IsTransition about every value of
 * ActorState, ignoring the order. A value added to the enum is therefore expected to be allowed
 * wherever AllBut is used and refused wherever the names are listed.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Which states may follow each state of a unit.</summary>
public class StateTransitionTests
{
    /// <summary>
    /// Names are compared with the text of the enum values, so they must be spelled exactly as
    /// there.
    /// </summary>
    const string Quits = "IDLE IDLE_BATTLE CHEER DEATH DEATH_DEALY REVIVAL";
    const string CutsSkill = $"{Quits} FEARRUN SKILL_CHAIN KNOCKBACK KNOCKDOWN CHAINKNOCKDOWN";

    static readonly Dictionary<ActorStateCore, string> Admitted = new()
    {
        [new ActorStateINIT()] = AllBut("INIT"),
        [new ActorStateIDLE()] = AllBut("INIT IDLE"),
        [new ActorStateMOVE()] = AllBut("INIT"),
        [new ActorStateCOME()] = AllBut("INIT"),
        [new ActorStateDAMAGE()] = AllBut("INIT DAMAGE"),
        [new ActorStateIDLE_BATTLE()] = AllBut("INIT IDLE_BATTLE"),
        [new ActorStateCHEER()] = "IDLE",
        [new ActorStateDEATH()] = "REVIVAL",
        [new ActorStateDEATH_DELAY()] = "REVIVAL",
        [new ActorStateREVIVAL()] = "INIT",
        [new ActorStateSKILL0()] = CutsSkill,
        [new ActorStateSKILL1()] = CutsSkill,
        [new ActorStateSKILL2()] = CutsSkill,
        [new ActorStateSKILLHARD()] = CutsSkill,
        [new ActorStateSKILL_FIX()] = CutsSkill,
        [new ActorStateSKILL_SELECT()] = CutsSkill,
        [new ActorStateSUMMON_SKILL0()] = CutsSkill,
        [new ActorStateESCAPE()] = $"{CutsSkill} MOVE COME",
        [new ActorStateFEARRUN()] = $"{CutsSkill} MOVE COME",
        [new ActorStateKNOCKBACK()] = $"{Quits} COME SKILL_CHAIN KNOCKBACK KNOCKDOWN CHAINKNOCKDOWN",
        [new ActorStateKNOCKDOWN()] = $"{Quits} COME SKILL_CHAIN KNOCKDOWN CHAINKNOCKDOWN",
        [new ActorStateCHAINKNOCKDOWN()] = Quits,
        [new ActorStateSUMMON_TURN()] = $"{Quits} KNOCKDOWN CHAINKNOCKDOWN",
        [new ActorStateSKILL_CHAIN()] = "INIT IDLE DEATH REVIVAL DEATH_DEALY IDLE_BATTLE",
    };

    [Test]
    public void Each_state_allows_only_certain_next_states() => Assert.Multiple(() =>
    {
        // The table has 24 entries but 23 different states, because two of the classes report the
        // same one.
        Assert.That(Admitted.Keys.Select(state => state.GetState()).Distinct().Count(), Is.EqualTo(23));
        foreach (var (state, admitted) in Admitted)
            Assert.That(Enum.GetValues<ActorState>().Where(state.IsTransition).Select(next => next.ToString()),
                Is.EquivalentTo(admitted.Split(' ')), state.GetType().Name);
    });

    /// <summary>
    /// Takes the refused names away from all enum names; a name that the enum doesn't have is
    /// silently ignored.
    /// </summary>
    static string AllBut(string refused) => string.Join(' ', Enum.GetNames<ActorState>().Except(refused.Split(' ')));
}
