/*
 * Turns a battle's result into a place in the book, whose First and Second mean something else in
 * each book.
 */
namespace Fablemarch.Game;

/// <summary>Where the book shows with whom others have won.</summary>
/// <param name="Book">1 the world, 2 the league, 3 the defence, 4 the giants, 5 the conquest.</param>
public sealed record BookPage(int Book, int First, int Second)
{
    const int RoundsAPage = 10;

    public static BookPage Of(ResultUIData result)
    {
        var (master, record) = (GameMaster.Instance, UserRecord.Instance);
        // Indexes count from 0: defence rounds 1 to 10 are page 0, round 11 is page 1. A stage's
        // Second stays 0 until its progress is more than one past SubStageCount: with 10, progress
        // 12 gives 1. Kinds not listed open the world at its beginning.
        return result.kind switch
        {
            GameMaster.SceneType.STAGE => new(1, master.SelectedStageID - 1, Math.Max(0, UserData.Instance.GetStageNow(master.SelectedStageID) - (master.GetSelectedStageData()?.SubStageCount ?? 0) - 1)),
            GameMaster.SceneType.LEAGUE => new(2, record.GetLeagueRankToInt(result.league_grade ?? ""), 0),
            GameMaster.SceneType.FRIENDLY => new(2, 0, 0),
            GameMaster.SceneType.WARISLAND_SUMMON => new(4, Math.Max(0, SummonScript.KEY_LIST.ToList().IndexOf(record.SummonID)), record.SummonRank - 1),
            GameMaster.SceneType.WARISLAND_DEFENCE => new(3, (master.DefenceRound() - 1) / RoundsAPage, 0),
            GameMaster.SceneType.CONQUEST => new(5, 0, 0),
            _ => new(1, 0, 0),
        };
    }
}
