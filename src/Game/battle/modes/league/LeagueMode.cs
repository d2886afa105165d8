/*
 * Describes a league duel, whose scene follows the grade of the opponent and whose way out is the
 * league selection.
 */
namespace Fablemarch.Game;

/// <summary>Against somebody's five, for the table.</summary>
public sealed class LeagueMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.LEAGUE;

    public override LineupManager.KIND Lineup => LineupManager.KIND.LEAGUE;

    /// <summary>
    /// Grades 0, 1 and 2 share one scene; 5 and everything above it end in League_S.
    /// </summary>
    public override string Scene => GameMaster.Instance.enemyLeagueGrade switch { <= 2 => "League", 3 => "League_B", 4 => "League_A", _ => "League_S" };

    public override string Question => "LEAGUE_START_QUESTION_DESC";

    public override bool IsDuel => true;

    /// <summary>
    /// Copies the current retry count of this lineup into the settings.
    /// </summary>
    public override void Remember() => SettingManager.Instance.SetLastRetryCount(Lineup, GameMaster.Instance.GetRetryCount(Lineup));

    public override void Request(int run, Action<BattlePreview?> answered) => throw new NotImplementedException();

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.LeagueLoader();

    public override void Leave() => GameMaster.Instance.ToLeagueSelection();
}
