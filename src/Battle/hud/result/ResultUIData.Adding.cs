/*
 * Fills the result with what a battle brought, Hear by spreading the server's answer over the
 * setters. Nothing is summed: a later value replaces the earlier one. Gold, chips, balls and the
 * ids ignore zero and negative values and keep what they had, while experience, points and
 * rankings are overwritten with whatever comes.
 */
namespace Fablemarch.Game;

public sealed partial class ResultUIData
{
    /// <summary>Writes down what the end of a battle brought.</summary>
    /// <param name="before">The experience before the battle.</param>
    public void Hear(Net.Http.BattleEndHandler end, int before)
    {
        // The answer holds the new total, so 1200 before and 1250 now give 50.
        AddExp(end.user_exp - before);
        // Only a SummonEnd carries loot; for any other end the cast gives null and 0 is added.
        AddGold(end.r_gold + ((end as Net.Http.SummonEnd)?.loot_gold ?? 0));
        AddBall(end.r_ball);
        AddMod(end.r_mod_id);
        // Without rankings the point fields stay as they were.
        if (end.c_s_r is { } ranks)
        {
            AddPoint(ranks.u_s, ranks.u_r);
            AddMyTopPoint(ranks.u_t_s, ranks.u_t_r);
            AddTopPointRankingList(ranks.t_l);
        }
    }

    public void AddExp(int value) => exp = value;

    public void AddGold(int value) => gold = value > 0 ? value : gold;

    public void AddChip(int value) => chip = value > 0 ? value : chip;

    public void AddBall(int value) => ball = value > 0 ? value : ball;

    public void AddSpray(int id) => spray_id = id > 0 ? id : spray_id;

    public void AddMod(int id) => mod_id = id > 0 ? id : mod_id;

    public void AddItem(int id) => item_id = id > 0 ? id : item_id;

    public void AddDecryptionMod(int id) => decryption_mod_id = id > 0 ? id : decryption_mod_id;

    public void AddPoint(int value, int ranking) => (point, point_ranking) = (value, ranking);

    public void AddLeague(int winPoint, int myWinPoint, int ranking) => (win_point, my_win_point, league_ranking) = (winPoint, myWinPoint, ranking);

    public void AddBoxPoint(int value) => box_point = value;

    public void AddMyTopPoint(int value, int ranking) => (my_top_point, my_top_ranking) = (value, ranking);

    public void AddTopPointRankingList(TopRanking[]? rows) => top_point_ranking_list = rows;

    public void AddLeagueWinPoint(int beforePoint, int afterPoint)
    {
        (league_before_grade, league_grade) = (UserRecord.LEAGUE_GRADE(beforePoint), UserRecord.LEAGUE_GRADE(afterPoint));
        // Needs both: points that rise within one grade don't count, nor does a new grade reached
        // by losing points.
        isGradeUp = beforePoint < afterPoint && league_before_grade != league_grade;
    }

    /// <summary>Takes the first five.</summary>
    public void AddLeagueTopRankingList(string[] nickname, int[] wp) =>
        top_league_ranking_list = [.. nickname.Zip(wp, (name, points) => new TopRanking { nickname = name, s = points }).Take(5)];
}
