/*
 * Checks that a battle can be reproduced: an equal seed gives an equal command log, and the log
 * alone leads a replay to the same end. Run places both teams, fights for 40 seconds and returns
 * the log with the final health of the units. Before a second Run, a test calls Start and
 * OpenBattle to get a new battle, and for a replay it then hands the recorded log to
 * UIDataManager.
 */
namespace Fablemarch.Game.Tests;

public sealed class ReplayTests : BattleBed
{
    /// <summary>All states of the units in the last battle.</summary>
    readonly HashSet<ActorState> seen = [];

    [Test]
    public void Replay_includes_health_from_passive_buffs()
    {
        const int MansaMusa = 36;
        var (log, end) = Run(CommandManager.Mode.RECODING, MansaMusa);
        Start();
        OpenBattle();
        UIDataManager.Instance.battleLog = log;
        Assert.That(Run(CommandManager.Mode.REPLAY, MansaMusa).End, Is.EqualTo(end));
    }

    [Test]
    public void Same_seed_repeats_the_battle_and_its_log_replays_to_the_same_end()
    {
        var (log, end) = Run(CommandManager.Mode.RECODING);
        // With both dead and living units at the end, equal results say more than two battles in
        // which nothing happened.
        Assert.That(end, Does.Contain(" dead").And.Contain(" alive"));
        Assert.That(seen,
            Is.SupersetOf(
                new[] { ActorState.IDLE_BATTLE, ActorState.MOVE, ActorState.SKILL0, ActorState.SKILL_FIX,
                    ActorState.DAMAGE, ActorState.DEATH,
                    ActorState.REVIVAL }));

        Start();
        OpenBattle();
        Assert.That(Run(CommandManager.Mode.RECODING), Is.EqualTo((log, end)), "the same seed gives the same log");

        Start();
        OpenBattle();
        UIDataManager.Instance.battleLog = log;
        Assert.That(Run(CommandManager.Mode.REPLAY).End, Is.EqualTo(end), "the log alone leads to the same end");
    }

    [Test]
    public void Battle_is_the_same_without_visual_effects()
    {
        var (log, end) = Run(CommandManager.Mode.RECODING);
        Start();
        // Switches all 13 options off before the battle opens.
        SettingManager.Instance.settingData.battleSettings = new bool[13];
        OpenBattle();
        Assert.That(Run(CommandManager.Mode.RECODING), Is.EqualTo((log, end)));
    }

    (string Log, string End) Run(CommandManager.Mode mode, int second = 2)
    {
        for (int i = 0; i < 3; i++) Place(new[] { 1, second, 3 }[i], isBlue: true, 4, 4 + i * 3, rank: 60);
        for (int i = 0; i < 3; i++) Place(new[] { 10, 42, 53 }[i], isBlue: false, 18, 4 + i * 3, rank: 40);
        // The replay has to be chosen before Fight; a recording needs no call here.
        if (mode == CommandManager.Mode.REPLAY) CommandManager.Instance.setCommandType(mode);
        // Taken before the fight, so that units that fall later still appear in the result.
        var all = Teams.getAll(true, []);
        Fight();
        seen.Clear();
        for (float t = 0; t < 40; t += FrameTime)
        {
            Loop.Advance(FrameTime);
            foreach (var unit in all)
                if (unit != null) seen.Add(unit.Get<StageAnimationHandler>()!.GetNowState());
        }
        // A replay applies the commands of a frame in the next one.
        if (mode == CommandManager.Mode.REPLAY) Loop.Advance(FrameTime);
        Command.close();
        return (UIDataManager.Instance.battleLog,
            string.Join(", ",
                all.Select(unit => unit.Get<StageUnitStatus>()!)
                    .Select(status =>
                        $"{status.getUnit().template} {status.curHp} {(status.isDie() ? "dead" : "alive")}")));
    }
}
