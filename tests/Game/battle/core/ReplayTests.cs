/*
 * Checks that a battle is repeatable: the same set-up gives the same log and end, and the log
 * alone leads to that end again. Run places the units, fights for 40 seconds and returns the log
 * with the final health of all; Start and OpenBattle must come before each further Run.
 */
namespace Fablemarch.Game.Tests;

public sealed class ReplayTests : BattleBed
{
    [Test]
    public void A_battle_can_be_had_again_and_its_log_plays_to_the_same_end()
    {
        var (log, end) = Run(CommandManager.Mode.RECODING);
        // Someone must have died and someone survived, or equal ends would prove little.
        Assert.That(end, Does.Contain(" dead").And.Contain(" alive"));

        Start();
        OpenBattle();
        Assert.That(Run(CommandManager.Mode.RECODING), Is.EqualTo((log, end)), "the same seed");

        Start();
        OpenBattle();
        UIDataManager.Instance.battleLog = log;
        Assert.That(Run(CommandManager.Mode.REPLAY).End, Is.EqualTo(end), "the log alone");
    }

    (string Log, string End) Run(CommandManager.Mode mode)
    {
        for (int i = 0; i < 3; i++) Place(1 + i, isBlue: true, 4, 4 + i * 3, rank: 60);
        for (int i = 0; i < 3; i++) Place(new[] { 5, 42, 53 }[i], isBlue: false, 18, 4 + i * 3, rank: 40);
        if (mode == CommandManager.Mode.REPLAY) CommandManager.Instance.setCommandType(mode);
        // The list is taken before the fight, so it also holds those who fall.
        var all = Teams.getAll(true, []);
        Fight();
        for (float t = 0; t < 40; t += FrameTime) Loop.Advance(FrameTime);
        Command.close();
        return (UIDataManager.Instance.battleLog, string.Join(", ", all.Select(unit => unit.Get<StageUnitStatus>()!).Select(status => $"{status.getUnit().template} {status.curHp} {(status.isDie() ? "dead" : "alive")}")));
    }
}
