using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A week on the Long Green. The first request after its end begins the next one, and pays.</summary>
static class GreenSeason
{
    /// <summary>From so many points on, each full hundred is a box.</summary>
    const int Rewarded = 300, ABox = 100;

    /// <summary>What a victory over an equal brings, and what a defeat takes.</summary>
    const int Won = 10, Lost = 8;

    /// <summary>So many points more make a rival worth one more, within limits.</summary>
    const int Better = 20, Least = 5, Most = 20;

    /// <summary>So many seasons back whatever was left is cleared away.</summary>
    const int Longest = 60;

    /// <summary>Other players come to play while one is away. Only what was won at home counts.</summary>
    const int VisitsADay = 5, HomeWin = 3;

    public static Green Of(Call call)
    {
        var (green, season) = (call.Account.Green, GreenTable.SeasonAt(call.Now));
        if (green.Season != season) Begin(call, season);
        Receive(call);
        return green;
    }

    public static int Points(Account account) => account.Points.GetValueOrDefault(GreenTable.TableOf(account.Green.Season));

    /// <summary>A match moves its player in the table. The opponent was not there.</summary>
    public static void Count(Call call, Fought one)
    {
        if (one.Kind != OpenBattle.Kind.League) return;
        var (account, green) = (call.Account, Of(call));
        int points = Change(Points(account), one.Place, one.IsWon);
        Add(account, points);
        account.Records.TotalLeagueRank = Math.Max(account.Records.TotalLeagueRank, Grades.OfPoints(Points(account)));
        green.Note(new(account.Nickname, one.Rival, points, 0));
        Contests.Add(call, Contest.Green, points);
    }

    /// <param name="own">What one had before.</param>
    /// <param name="rival">What the other has.</param>
    internal static int Change(int own, int rival, bool isWon) => isWon ? Math.Clamp(Won + (rival - own) / Better, Least, Most) : -Math.Min(own, Lost);

    [AddsTo("Login")]
    static object Standing(Call call)
    {
        Of(call);
        return new { league_point = Points(call.Account) };
    }

    static void Add(Account account, int points) => account.Points[GreenTable.TableOf(account.Green.Season)] = Points(account) + points;

    /// <summary>Who comes back to a season that he has begun goes on with it: the clock was wrong. What he brings into a new one is half of
    /// what he had in the last, and half of that for each week between.</summary>
    static void Begin(Call call, int season)
    {
        var (account, green) = (call.Account, call.Account.Green);
        bool isNext = green.Season == season - 1, isKnown = account.Points.ContainsKey(GreenTable.TableOf(season));
        green.Stays[green.Season] = green.StayIn(green.Season) with { Visited = green.Visited };
        End(call, season - 1);

        int last = account.Points.Keys.Where(IsTable).Select(table => -table).Where(one => one < season).DefaultIfEmpty(0).Max();
        int left = last > 0 ? PointsIn(last) >> Math.Min(season - last, 31) : Points(account); // A clock that had run ahead costs nobody anything.
        (green.Season, green.Visited) = (season, green.StayIn(season).Visited);
        if (left > 0 && (isNext || !isKnown)) account.Points[GreenTable.TableOf(season)] = Math.Max(left, Points(account));
        if (!isNext) return; // Nothing old goes on the word of one start.
        foreach (int old in account.Points.Keys.Where(table => IsTable(table) && season + table is > 1 and < Longest).ToList()) account.Points.Remove(old);
        foreach (int old in green.Stays.Keys.Where(one => season - one is > 1 and < Longest).ToList()) green.Stays.Remove(old);

        int PointsIn(int one) => account.Points.GetValueOrDefault(GreenTable.TableOf(one));
    }

    /// <summary>Of a season that was counted too soon, by a clock ahead, its end brings the rest.</summary>
    static void End(Call call, int season)
    {
        var (account, green) = (call.Account, call.Account.Green);
        int points = account.Points.GetValueOrDefault(GreenTable.TableOf(season)), boxes = points >= Rewarded ? points / ABox : 0;
        green.Last = points == 0 ? null : new(points, boxes, GreenTable.RankOf(GreenTable.Of(call, season), account.Nickname, points),
            account.Five(LineupKind.League), account.Worn(LineupKind.League));
        var stay = green.StayIn(season);
        if (boxes <= stay.Boxes) return;
        green.Boxes += boxes - stay.Boxes;
        green.Stays[season] = stay with { Boxes = boxes };
    }

    static bool IsTable(int table) => table is < 0 and > Period.Tables;

    static void Receive(Call call)
    {
        var (account, green, pause) = (call.Account, call.Account.Green, TimeSpan.FromDays(1) / VisitsADay);
        if (account.Records.TotalLeague == 0 || green.Visited > call.Now) green.Visited = call.Now; // Before his first match nobody knows him there.
        if (green.Visited < GreenTable.BeginOf(green.Season)) green.Visited = GreenTable.BeginOf(green.Season);
        for (; green.Visited + pause <= call.Now; green.Visited += pause)
        {
            if (call.Dice.Next(2) == 0) continue;
            green.Note(new(GreenTable.Rival(call, green, Points(account)).Nickname, account.Nickname, 0, HomeWin));
            Add(account, HomeWin);
        }
    }
}
