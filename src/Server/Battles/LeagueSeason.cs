using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// A player's League season, which lasts a week. The first request after its end pays the reward boxes and starts the
/// next season.
/// </summary>
static class LeagueSeason
{
    /// <summary>
    /// A season pays a reward box for each full <see cref="PointsPerBox"/> points, if the player has at least
    /// <see cref="PointsForReward"/>.
    /// </summary>
    const int PointsForReward = 300, PointsPerBox = 100;

    /// <summary>
    /// Points that a victory over an equal opponent brings (VictoryPoints), and that a defeat costs (DefeatPoints).
    /// </summary>
    const int VictoryPoints = 10, DefeatPoints = 8;

    /// <summary>
    /// A victory brings one more point for each <see cref="LeadForExtraPoint"/> points that the opponent is ahead,
    /// between <see cref="LeastVictoryPoints"/> and <see cref="MostVictoryPoints"/> in all.
    /// </summary>
    const int LeadForExtraPoint = 20, LeastVictoryPoints = 5, MostVictoryPoints = 20;

    /// <summary>
    /// How many seasons back the server looks for old data to delete. Data of the previous season are kept.
    /// </summary>
    const int SeasonsToCleanUp = 60;

    /// <summary>Number of seasons that are kept at most, even if the clock may be wrong.</summary>
    const int MostSeasons = 20;

    /// <summary>
    /// Number of simulated attacks a day while a player is away. The player can only gain by them:
    /// <see cref="DefencePoints"/> points for each won defence.
    /// </summary>
    const int VisitsADay = 5, DefencePoints = 3;

    public static LeagueProgress GetProgress(RequestContext context)
    {
        var (league, season) = (context.Account.League, LeagueRanking.SeasonAt(context.Now));
        if (league.Season != season) Begin(context, season);
        SimulateAttacks(context);
        return league;
    }

    public static int Points(Account account) =>
        account.Points.GetValueOrDefault(LeagueRanking.TableOf(account.League.Season));

    /// <summary>Updates the player's points after a match. The opponent's points don't change.</summary>
    public static void Count(RequestContext context, FinishedBattle battle)
    {
        if (battle.Kind != CurrentBattle.Kind.League) return;
        var (account, league) = (context.Account, GetProgress(context));
        int points = GetPointChange(Points(account), battle.Battle.RivalPoints, battle.IsWon);
        Add(account, points);
        account.Records.TotalLeagueRank =
            Math.Max(account.Records.TotalLeagueRank, LeagueGrades.OfPoints(Points(account)));
        league.AddMatch(new(account.Nickname, battle.Battle.Rival, points, 0));
        WeeklyRewardRankings.Add(context, WeeklyRewardKind.LeaguePoints, points);
    }

    /// <summary>Returns the points that a match brings or costs.</summary>
    /// <param name="own">Points that the player had before the match.</param>
    /// <param name="rival">Points of the opponent.</param>
    internal static int GetPointChange(int own, int rival, bool isWon) =>
        isWon
            ? Math.Clamp(VictoryPoints + (rival - own) / LeadForExtraPoint, LeastVictoryPoints, MostVictoryPoints)
            : -Math.Min(own, DefeatPoints);

    internal static object CreateReply(RequestContext context)
    {
        GetProgress(context);
        return new { league_point = Points(context.Account) };
    }

    static void Add(Account account, int points) =>
        account.Points[LeagueRanking.TableOf(account.League.Season)] = Points(account) + points;

    /// <summary>
    /// Starts a season with half the points of the player's previous one, halved again for each week in between. If the
    /// player was in that season already, the clock was wrong, and the player keeps the points of that time.
    /// </summary>
    static void Begin(RequestContext context, int season)
    {
        var (account, league) = (context.Account, context.Account.League);
        bool isNext = league.Season == season - 1, isKnown = account.Points.ContainsKey(LeagueRanking.TableOf(season));
        league.Stays[league.Season] = league.GetVisit(league.Season) with { Visited = league.Visited };
        End(context, season - 1);

        int points = GetInitialPoints(account, season);
        (league.Season, league.Visited) = (season, league.GetVisit(season).Visited);
        if (points > 0 && (isNext || !isKnown))
            account.Points[LeagueRanking.TableOf(season)] = Math.Max(points, Points(account));
        RemoveOldSeasons(account, isClockRight: isNext);
    }

    /// <summary>Deletes points and visits of old seasons.</summary>
    /// <param name="isClockRight">False after a jump of several weeks. Then the last <see cref="MostSeasons"/> are
    /// kept.</param>
    static void RemoveOldSeasons(Account account, bool isClockRight)
    {
        var league = account.League;
        foreach (int table in account.Points.Keys.Where(IsTable).Order().Skip(MostSeasons).ToList())
            account.Points.Remove(table);
        foreach (int season in league.Stays.Keys.OrderDescending().Skip(MostSeasons).ToList())
            league.Stays.Remove(season);
        if (!isClockRight) return;
        for (int ago = 2; ago < SeasonsToCleanUp; ago++)
        {
            account.Points.Remove(LeagueRanking.TableOf(league.Season - ago));
            league.Stays.Remove(league.Season - ago);
        }
    }

    /// <summary>
    /// Points with which a player begins a season: half of those in the last one, halved again for each week in
    /// between.
    /// </summary>
    static int GetInitialPoints(Account account, int season)
    {
        int last = account.Points.Keys.Where(IsTable).Select(table => -table).Where(one => one < season)
            .DefaultIfEmpty(0).Max();
        if (last == 0) return Points(account); // A clock that was ahead must not cost points.
        return account.Points.GetValueOrDefault(LeagueRanking.TableOf(last)) >> Math.Min(season - last, 31);
    }

    /// <summary>
    /// Pays the reward boxes of a finished season. If a wrong clock has ended the season too early, the real end pays
    /// only the difference.
    /// </summary>
    static void End(RequestContext context, int season)
    {
        var (account, league) = (context.Account, context.Account.League);
        int points = account.Points.GetValueOrDefault(LeagueRanking.TableOf(season)),
            boxes = points >= PointsForReward ? points / PointsPerBox : 0;
        league.Last = points == 0
            ? null
            : new(points, boxes,
                LeagueRanking.GetRanking(context, season).RankOf(points),
                account.GetLineupIds(LineupKind.League), account.GetLineupSkins(LineupKind.League));
        var visit = league.GetVisit(season);
        if (boxes <= visit.Boxes) return;
        league.Boxes += boxes - visit.Boxes;
        league.Stays[season] = visit with { Boxes = boxes };
    }

    /// <summary>Whether a number means a league season.</summary>
    static bool IsTable(int table) => table is < 0 and > RankingPeriod.Tables;

    /// <summary>Simulates attacks by bots since the last visit.</summary>
    static void SimulateAttacks(RequestContext context)
    {
        var account = context.Account;
        var league = context.Account.League;
        var pause = TimeSpan.FromDays(1) / VisitsADay;
        // Nobody attacks a player before the first match.
        if (account.Records.TotalLeague == 0 || league.Visited > context.Now) league.Visited = context.Now;
        if (league.Visited < LeagueRanking.BeginOf(league.Season))
            league.Visited = LeagueRanking.BeginOf(league.Season);
        for (; league.Visited + pause <= context.Now; league.Visited += pause)
        {
            if (context.Dice.Next(2) == 0) continue;
            league.AddMatch(
                new(LeagueRanking.DrawOpponent(context, league, Points(account)).Nickname, account.Nickname, 0,
                    DefencePoints));
            Add(account, DefencePoints);
        }
    }
}
