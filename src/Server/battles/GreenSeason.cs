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

    static void Begin(Call call, int season)
    {
        var (account, green, points) = (call.Account, call.Account.Green, Points(call.Account));
        green.Last = null;
        if (points > 0 && green.Season == season - 1)
        {
            int boxes = points >= Rewarded ? points / ABox : 0;
            green.Last = new(points, boxes, GreenTable.RankOf(GreenTable.Of(call, green.Season), account.Nickname, points), account.Five(LineupKind.League),
                account.Worn(LineupKind.League));
            green.Boxes += boxes;
        }
        int left = points >> Math.Clamp(season - green.Season, 0, 31); // A clock that had run ahead costs nobody anything.
        foreach (int old in account.Points.Keys.Where(table => table is < 0 and > Period.Tables && table != GreenTable.TableOf(season - 1)).ToList())
            account.Points.Remove(old);
        green.Season = season;
        if (left > 0) Add(account, left);
    }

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
