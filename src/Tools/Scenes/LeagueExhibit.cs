/*
 * Starts a match between the offline player and an invented opponent. Open enters the player,
 * reads the opposing lineup, stores it in LineupManager, describes the match in SelectedBattle and
 * loads the battle scene. The callback given to BattleObserver receives the outcome, keeps it in
 * Result, writes the log and ends the scene. Everything is set before LoadScene, the last step.
 */
namespace Fablemarch.Tools;

public sealed class LeagueExhibit : AutoBattleExhibit
{
    public override string About =>
        "a match: mode=league, friendly or tombstone, points=0 (of the opponent; grades begin at 30, 90, 150, 300 and 1000) tale=2 grade=0 foes=36,28,19,35,49 (or a complete lineup text) places=0,1,2,3,4 lineup=7,2,53,58,42 hero=30 tech=20 gear=4 seed=1 first=yes (as in the tutorial) tap=Camera (presses buttons)";

    public override float Moment => 12;

    public override float? Longest => 400;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptedTaps.Follow(loop, settings, pause: 0.4f);
        OfflinePlayer.Enter(settings);
        if (settings.Text("first", "") == "yes") ITutorial.Current = new FirstDay();
        UserData.Instance.Nickname = "Mio";
        var (master, lineups) = (GameMaster.Instance, LineupManager.Instance);
        var progress = new Progress((int)settings.Number("hero", 30), (int)settings.Number("tech", 20),
            (int)settings.Number("gear", 4));
        string kind = settings.Text("mode", "league");
        // Any other text, including a mistyped one, gives a league match.
        var mode = kind switch
        {
            "friendly" => GameMaster.SceneType.FRIENDLY,
            "tombstone" => GameMaster.SceneType.TOMBSTONE,
            _ => GameMaster.SceneType.LEAGUE,
        };
        HeroInfo[] others = [.. OfflinePlayer.Read(settings, "foes", "36,28,19,35,49", progress)];
        int[] formation =
            ServerNumbers.Numbers(settings.Text("places", LoginLineupInfo.FirstFormation), LineupManager.MEMBEM_MAX);
        // Tombstone matches have their own enemy lineup, which also carries the tale and grade;
        // the other two modes share one method and differ in the ENEMY key.
        master.IsTombstone = mode == GameMaster.SceneType.TOMBSTONE;
        if (master.IsTombstone)
            lineups.SetTombstoneEnemyLineup("TomThimble", others, formation, "0,0,0", (int)settings.Number("tale", 2),
                (int)settings.Number("grade"), 0);
        else
            lineups.SetEnemyLineup(
                mode == GameMaster.SceneType.FRIENDLY ? LineupManager.ENEMY.FRIENDLY : LineupManager.ENEMY.LEAGUE,
                "TomThimble", others, formation, "0,0,0");
        master.SelectedBattle.Seed = settings.Text("seed", "1");
        // The setting holds points, not a grade: by the thresholds in About, points=100 falls into
        // the grade that begins at 90.
        master.SelectedBattle.Opponent = new(Grade: UserRecord.LEAGUE_GRADE_TO_INT((int)settings.Number("points")));
        master.SelectedBattle.Preview =
            BattlePreview.OfDuel(BattleMode.Get(mode), "1;TeaAndMaps;Mio;412", "4;;TomThimble;62", others);
        BattleObserver.ObserveNext(settings, result =>
        {
            Result = result;
            Write(settings, "record", result.Log);
            End(result.ToString());
        });
        master.LoadScene(mode, View.main, null, CommandManager.Mode.RECODING);
    }

    /// <summary>
    /// Reports a tutorial in progress. Open installs it in ITutorial.Current before the battle
    /// scene loads, and only for first=yes.
    /// </summary>
    sealed class FirstDay : TutorialService
    {
        public override bool IsPlaying => true;
    }
}
