using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Compares the score of a battle with the player's best and with the scores of all others.</summary>
static class ScoreComparison
{
    const int ShownScores = 5; // Number of best scores that are shown after a battle.

    /// <summary>Stores a new best score, and compares the score with all others.</summary>
    /// <param name="others">The ranking without the player.</param>
    public static RankingInfo Of(RequestContext context, int table, int points, Ranking others,
        int round = 0)
    {
        var account = context.Account;
        int known = account.Points.GetValueOrDefault(table),
            best = known > context.Content.HighestScores.Of(table) ? points : Math.Max(points, known);
        account.Points[table] = best;
        var own = new TopRanking { nickname = account.Nickname, s = best, d_r = round };
        return new()
        {
            u_s = points, u_r = others.RankOf(points), u_t_s = best, u_t_r = others.RankOf(best),
            t_l = [.. others.Take(ShownScores).Select(place => place.ToRow()).Append(own)
                .OrderByDescending(ranking => ranking.s).Take(ShownScores)],
        };
    }
}
