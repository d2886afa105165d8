/*
 * Plays a league or friendly match against an invented opponent and reports the result. Open
 * readies the guest, builds the other lineup, sets seed, grade and mode, and registers its
 * callback before it loads the scene, so that the callback is there when the battle ends.
 */
using System.Globalization;

namespace Fablemarch.Lobby;

public sealed class GreenExhibit : FoughtExhibit
{
    public override string About => "a match: mode=league|friendly points=0 (what the opponent has: 30, 90, 150, 300 and 1000 begin a grade) foes=36,28,19,35,49 lineup=7,2,53,58,42 hero=30 tech=20 gear=4 seed=1";

    public override float Moment => 12;

    public override float? Longest => 400;

    public override void Open(Loop loop, Settings settings)
    {
        BattleGuest.Enter(settings);
        UserData.Instance.Nickname = "Mio";
        var (master, lineups) = (GameMaster.Instance, LineupManager.Instance);
        int[] foes = [.. settings.Text("foes", "36,28,19,35,49").Split(',').Select(id => int.Parse(id, CultureInfo.InvariantCulture))];
        // The foes are built from the same hero, tech and gear settings that the guest was entered
        // with, so these settings do not make one side stronger alone.
        var progress = new Progress((int)settings.Number("hero", 30), (int)settings.Number("tech", 20), (int)settings.Number("gear", 4));
        // Only the exact word friendly gives a friendly match; any other mode is played as a
        // league match.
        bool isFriendly = settings.Text("mode", "league") == "friendly";
        var mode = isFriendly ? GameMaster.SceneType.FRIENDLY : GameMaster.SceneType.LEAGUE;
        lineups.SetEnemyLineup(isFriendly ? LineupManager.ENEMY.FRIENDLY : LineupManager.ENEMY.LEAGUE, "TomThimble", [.. HeroInfoText.Of([.. foes.Select(progress.Of)])], ServerText.Numbers(LoginLineupInfo.FirstFormation, LineupManager.MEMBEM_MAX), "0,0,0");
        (master.Seed, master.enemyLeagueGrade) = (settings.Text("seed", "1"), UserRecord.LEAGUE_GRADE_TO_INT((int)settings.Number("points")));
        master.Coming = new(mode);
        BattleWatch.OverNext(result =>
        {
            Result = result;
            Write(settings, "record", result.Log);
            End(result.ToString());
        });
        master.LoadScene(mode, "", null, CommandManager.Mode.RECODING);
    }
}
