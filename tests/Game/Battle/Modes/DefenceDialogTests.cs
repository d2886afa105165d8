/*
 * Adds four dialogs for round 2 to the wave table, plays the round and compares the story rows
 * shown with the expected order. INIT has to follow SetTable, as it takes the rows over. Report
 * answers at once, so no server is needed.
 */
namespace Fablemarch.Game.Tests;

public sealed class DefenceDialogTests : TableBed
{
    [Test]
    public void Dialogs_are_played_before_during_and_after_a_defence_round()
    {
        const int Round = 2, Before = 8, WaveBefore = 9, Second = 2, After = 99;
        // The game's own table has dialogs only before a round.
        SetTable("defence_wave",
            [Loop.Assets.Text("tables/defence_wave.csv")!.TrimEnd(), Dialog(Before, 5210), Dialog(WaveBefore, 5211),
                Dialog(Second, 5212), Dialog(After, 5213)]);
        DefenceWaveScript.INIT();
        Assert.That(DefenceWaveScript.GET_STAGE_EVENT_LIST(1, (DefenceWaveScript.WaveKind)Before),
            Is.EqualTo(new[] { 5210 }));
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 400);
        EventSceneHandler.TellOnce();
        var run = DefenceManager.Instance;
        run.SetStartRound(Round);
        run.Report = (_, answered, _) => answered(new());
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null,
            CommandManager.Mode.RECODING);
        for (int i = 0; i < 600 && run.Results.Count == 0; i++) Seconds(0.2f);
        // Comparing the whole list also catches a dialog that is skipped, repeated or played too
        // early.
        Assert.That(GameMaster.Instance.ShownStoryRows, Is.EqualTo(new[] { 5210, 5211, 5212, 5213 }));

        // The first cell, 900 + kind, differs for the four rows, for example 908 and 909.
        static string Dialog(int kind, int row) => Row(12, (0, 900 + kind), (1, Round), (3, kind), (11, row));
    }
}
