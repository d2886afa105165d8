using Fablemarch.Rules;
using Mode = Fablemarch.Server.BotBattleStatistics.Mode;

namespace Fablemarch.Server;

/// <summary>
/// Points of bots in the weekly and monthly rankings. They follow from how often a bot plays and from the usual end of
/// its battles, see <see cref="BotPoints"/>.
/// </summary>
static class BotWeeklyPoints
{
    /// <summary>
    /// Largest deviation of a bot's points from its usual ones: 0.05 means up to 5 % more or less in a week or month.
    /// </summary>
    const double Spread = 0.05;

    /// <summary>Tombstone battles that a bot wins, as a share of its battles in other modes.</summary>
    public const double TombstoneShare = 0.1;

    /// <summary>Battles a day up to which most players win with only the five heroes of their lineup.</summary>
    const double UsualBattles = 20;

    /// <summary>
    /// Number of other heroes with whom a player wins, for each battle beyond <see cref="UsualBattles"/>.
    /// </summary>
    const double HeroesForBattle = 0.08;

    /// <summary>All bots with the points that they have at a given time.</summary>
    public static IReadOnlyList<Ranking.Place> GetPlaces(GameContent content, RankingPeriod period,
        WeeklyRewardKind kind, DateTime until, TimeZoneInfo zone) =>
        content.Bots.GetPlaces(period.TableOf(kind), period.Begin, until, zone,
            (bot, hours) => Of(content, bot, period, kind, hours));

    /// <summary>Points that a bot has reached since the period began. They grow during the hours in which it
    /// plays.</summary>
    /// <param name="hours">See <see cref="Bots.CountHours"/>.</param>
    public static int Of(GameContent content, Bots.Bot bot, RankingPeriod period, WeeklyRewardKind kind, int[] hours)
    {
        double days = bot.CountDays(hours);
        // A bot wins with all its heroes in the first battles of a day.
        if (kind == WeeklyRewardKind.WinningHeroes) return (int)(CountHeroesADay(bot) * Math.Ceiling(days));
        int seed = BotChat.HashCode(bot.id * 10 + (int)kind, period.TableOf(default));
        return (int)(bot.reached[(int)kind - 1] * OfDay(content, bot, kind) * days * Bots.Vary(Spread, seed));
    }

    /// <summary>Average number of different heroes with whom a bot wins in a day.</summary>
    public static double CountHeroesADay(Bots.Bot bot) =>
        bot.lineup.Length + HeroesForBattle * Math.Max(0, bot.plays_a_day - UsualBattles);

    /// <summary>
    /// Average points that heroes of the bot's strength earn in a day. How well its own heroes do is in
    /// <see cref="Bots.Bot.reached"/>.
    /// </summary>
    public static double OfDay(GameContent content, Bots.Bot bot, WeeklyRewardKind kind)
    {
        var tier = content.Bots.TierOf(bot);
        var points = content.BotPoints;
        double victories = BotBattleStatistics.CountWinsADay(bot, Mode.World);
        int monster = content.WarIsland.SuperMonsters.Keys.Min(); // All bring nearly the same.
        double hunts = points.IsSummonOpen(bot) ? BotBattleStatistics.CountADay(bot, Mode.Summon) : 0;
        switch (kind)
        {
            case WeeklyRewardKind.WonStages: return victories;
            case WeeklyRewardKind.WinningHeroes: return CountHeroesADay(bot);
            case WeeklyRewardKind.StagePoints: return victories * Ranked(points.AverageOfStages(tier));
            case WeeklyRewardKind.ChallengeLevels: return victories * tier.challenge;
            case WeeklyRewardKind.LeaguePoints:
                return points.GainOfLeague(bot) * BotBattleStatistics.CountWinsADay(bot, Mode.League);
            case WeeklyRewardKind.DefencePoints:
                double runs = BotBattleStatistics.CountADay(bot, Mode.Defence);
                return Ranked(points.AverageOfDefence(bot.defence_round, runs)); // The best run of a day counts.
            case WeeklyRewardKind.SummonPoints:
                return Ranked(points.AverageOfSummon(bot, monster, hunts)); // The best battle of a day counts.
            case WeeklyRewardKind.SummonParts: return hunts * points.PartsOfSummon(bot, monster);
            case WeeklyRewardKind.TombstoneWins:
                bool isOpen = SyncLevels.RateOf(bot.exp) >= SyncLevels.TombstonePercent;
                return isOpen ? TombstoneShare * bot.plays_a_day * (tier.challenge + 1) : 0;
            default: throw new ArgumentOutOfRangeException(nameof(kind));
        }
    }

    static double Ranked(double points) => points / WeeklyRewardRankings.PointsPerRankedPoint;
}
