/*
 * Plays the defence mode offline from a chosen round until the heroes are beaten, and keeps points
 * and battle logs for each reported round. Open prepares the run, replaces its Report and
 * registers the observer, then loads the scene; all of this must be in place before the first
 * field starts. Later rounds load further fields within the same run.
 */
using System.Globalization;

namespace Fablemarch.Tools;

public sealed class DefenceExhibit : AutoBattleExhibit
{
    public override string About =>
        "a game of the defence mode: round=1 lineup=7,2,53,58,42 hero=30 tech=20 gear=4 auto=1 (chooses the cards) seed=1 tap=Camera (presses buttons)";

    public override float Moment => 14;

    public override float? Longest => 3600;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptedTaps.Follow(loop, settings, pause: 0.4f);
        OfflinePlayer.Enter(settings);
        var (master, run) = (GameMaster.Instance, DefenceManager.Instance);
        master.SelectedBattle.Seed = settings.Text("seed", "1");
        master.Series.IsGoingOn = settings.Number("auto", 1) > 0;
        int first = (int)settings.Number("round", 1);
        run.SetStartRound(first);
        double loaded = 0;
        master.SceneLoaded += Begin;
        // The result isn't sent, as there is no account for which it counts.
        run.Report = (points, answered, _) =>
        {
            RoundPoints = [.. RoundPoints, PointText.Evaluate(points)];
            // The time counts from the first field, not from the round's own start, so it grows
            // from report to report.
            RoundReports = [.. RoundReports, (UIDataManager.Instance.battleLog, loop.Clock.RealNow - loaded)];
            answered(new());
        };
        GameMaster.Instance.SelectedBattle.Preview = DefenceMode.Preview(first);
        BattleObserver.ObserveNext(settings, result =>
        {
            (Result, Reached) = (result, run.HeldRound);
            End(string.Create(CultureInfo.InvariantCulture,
                $"held until round {Reached}, {result.Seconds:0} s into the next; {result.Fallen} of the heroes fell"));
        });
        master.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null, CommandManager.Mode.RECODING);

        void Begin(GameMaster.SceneType scene)
        {
            // Unsubscribing keeps the start time at the first field.
            master.SceneLoaded -= Begin; // Later rounds load new fields.
            loaded = loop.Clock.RealNow;
        }
    }
}
