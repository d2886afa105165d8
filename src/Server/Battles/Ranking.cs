using System.Collections;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// A ranking of players and bots, best first. It can have 100,000 places: read only the first ones, or ask for a rank.
/// </summary>
sealed class Ranking : IEnumerable<Ranking.Place>
{
    readonly AccountSummaries summaries;
    readonly PlayerPoints players;
    readonly int table, highest;
    readonly long except;
    readonly Place[] before, after;

    /// <param name="table">Key in <see cref="Account.Points"/>.</param>
    /// <param name="before">Bots and others who come before players with equal points.</param>
    /// <param name="after">Bots and others who come after players with equal points.</param>
    /// <param name="highest">Highest possible number of points. Players with more are left out.</param>
    /// <param name="except">ID of a player who is left out; 0 for none.</param>
    public Ranking(AccountSummaries summaries, int table, IEnumerable<Place> before, IEnumerable<Place> after,
        int highest = int.MaxValue, long except = 0)
    {
        this.summaries = summaries;
        this.table = table;
        this.highest = highest;
        this.except = except;
        players = summaries.PointsIn(table);
        this.before = [.. before.OrderByDescending(place => place.Points)];
        this.after = [.. after.OrderByDescending(place => place.Points)];
    }

    /// <summary>Rank of a player with these points, from 1. Players with equal points share a rank.</summary>
    public int RankOf(int points)
    {
        int better = before.Count(IsBetter) + after.Count(IsBetter);
        if (points >= highest) return 1 + better;
        bool isExceptBetter = summaries.Find(except)?.PointsIn(table) is { } own && own > points && own <= highest;
        return 1 + better + players.CountAbove(points) - players.CountAbove(highest) - (isExceptBetter ? 1 : 0);

        bool IsBetter(Place place) => place.Points > points;
    }

    /// <summary>Points of a player or bot; 0 without a place.</summary>
    public int PointsOf(string nickname)
    {
        if (before.Concat(after).FirstOrDefault(place => place.Nickname == nickname) is { } place) return place.Points;
        if (summaries.Find(nickname) is not { } player || player.Id == except) return 0;
        int points = player.PointsIn(table);
        return points <= highest ? points : 0;
    }

    public IEnumerator<Place> GetEnumerator()
    {
        var ranked = Enumerable.Range(players.CountAbove(highest), players.Count - players.CountAbove(highest))
            .Select(position => players[position]);
        return Merge(Merge(before, Places(ranked), Order), after, Order).GetEnumerator();

        static long Order(Place place) => -place.Points;
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>
    /// All places by the difference of their points to the given ones. Of two with an equal difference, the better one
    /// comes first.
    /// </summary>
    public IEnumerable<Place> NearestTo(int points)
    {
        return Merge(Merge(before.OrderBy(Order), Places(NearestPlayers(points)), Order), after.OrderBy(Order), Order);

        long Order(Place place) => 2L * Math.Abs(place.Points - points) + (place.Points < points ? 1 : 0);
    }

    IEnumerable<(long Id, int Points)> NearestPlayers(int points)
    {
        // All players before "above" have more points, and are still to come, as are those from "below" on.
        int first = players.CountAbove(highest), above = Math.Max(first, players.CountAbove(points)), below = above;
        while (above > first || below < players.Count)
        {
            bool isAboveNext = above > first
                && (below == players.Count || players[above - 1].Points - points <= points - players[below].Points);
            if (!isAboveNext)
            {
                yield return players[below++];
                continue;
            }
            int begin = Math.Max(first, players.CountAbove(players[above - 1].Points));
            for (int i = begin; i < above; i++) yield return players[i];
            above = begin;
        }
    }

    IEnumerable<Place> Places(IEnumerable<(long Id, int Points)> ranked) =>
        from one in ranked
        where one.Id != except
        let player = summaries.Find(one.Id)!
        select new Place(player.Nickname, one.Points,
            table == DefenceRequests.RankingTable ? player.Records.TotalDefenceRound : 0);

    /// <summary>Merges two sorted sequences. Of equal places, those of the first sequence come first.</summary>
    static IEnumerable<Place> Merge(IEnumerable<Place> first, IEnumerable<Place> second, Func<Place, long> order)
    {
        using var others = second.GetEnumerator();
        bool hasOther = others.MoveNext();
        foreach (var place in first)
        {
            for (; hasOther && order(others.Current) < order(place); hasOther = others.MoveNext())
                yield return others.Current;
            yield return place;
        }
        for (; hasOther; hasOther = others.MoveNext()) yield return others.Current;
    }

    /// <param name="DefenceRound">The highest round of Defence that was won. 0 in other rankings.</param>
    public sealed record Place(string Nickname, int Points, int DefenceRound = 0)
    {
        public TopRanking ToRow() => new() { nickname = Nickname, s = Points, d_r = DefenceRound };
    }
}
