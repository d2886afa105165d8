using System.Diagnostics;
using Fablemarch.Rules;
using Fablemarch.Server;
using Microsoft.AspNetCore.Http;
using Mode = Fablemarch.Server.BotBattleStatistics.Mode;

namespace Fablemarch.Balance;

/// <summary>
/// A player with the heroes and habits of an invented player. The battles are played, and a server of his own counts
/// them for all rankings.
/// </summary>
sealed class RankedPlayer : IDisposable
{
    const string Nickname = "Twin";
    const int Hour = 20; // Hour of the day at which he plays (UTC).

    const int DaysBefore = 7; // For so many days before the week he has fought matches and defences.
    const int LeastBefore = 4; // Number of matches, and of defences, that he has fought at least by then.

    /// <summary>By how many rounds his first defence begins earlier than those of the other.</summary>
    const int RoundsBefore = 12;

    const int Weeks = 52; // Number of weeks of which each seed plays another one.

    /// <summary>The first of the weeks in which the rankings are compared.</summary>
    static readonly int firstWeek = LeagueRanking.SeasonAt(new(2026, 5, 5));

    static readonly GameContent content = GameContent.Find();

    readonly Bots.Bot bot;
    readonly int seed;
    readonly Process game;
    readonly Random dice;
    readonly DateTime begin; // Start of the week that he plays. The points of others vary from week to week.
    readonly ManualTimeProvider time;
    readonly AccountStore accounts = new(path: null);
    readonly RequestContextFactory contexts;
    readonly Session session;
    readonly string team; // His usual heroes, as a battle on the server names them.

    // The colossal that he has woken, and the health of its core and parts; null if it has been defeated.
    int colossal;
    int[]? health;
    int fights;

    /// <summary>The highest round of the defence that he has won.</summary>
    public int HighestRound => Ask(context => context.Account.Records.TotalDefenceRound);

    /// <param name="bot">The invented player whose heroes and habits he has.</param>
    /// <param name="game">The process that plays his battles.</param>
    public RankedPlayer(Bots.Bot bot, int seed, Process game)
    {
        this.bot = bot;
        this.seed = seed;
        this.game = game;
        dice = new(seed * 1000 + bot.id);
        int week = firstWeek + seed % Weeks;
        begin = LeagueRanking.BeginOf(week);
        time = new(begin.AddHours(-5));
        var log = new LimitedLog(Console.Error.WriteLine, time);
        contexts = new(accounts, new(accounts, log), time, dice, new(null), log, log, isDevelopment: false,
            hasTutorial: false);
        session = contexts.Sessions.Open();
        team = TeamOf(bot.lineup);
        var account = content.Bots.CreateAccount(bot);
        account.Nickname = Nickname;
        account.Records.TotalDefenceRound = Math.Max(0, bot.defence_round - RoundsBefore);
        account.League.Season = week - 1;
        accounts.RunTransaction(() =>
        {
            accounts.Add(account, "");
            return true;
        });
        accounts.RunTransaction(() =>
        {
            contexts.Sessions.Enter(session, account.Id);
            return true;
        });
    }

    /// <summary>
    /// Plays some battles of the week before, so that he has a best result in all modes, and his defences begin where
    /// they usually do.
    /// </summary>
    public async Task PlayBefore()
    {
        for (int i = 0; bot.defence_round > 0 && i < CountBefore(Mode.Defence); i++) await Defend();
        for (int i = 0; i < CountBefore(Mode.League); i++) await PlayMatch();
        if (content.BotPoints.IsSummonOpen(bot))
            foreach (int monster in content.WarIsland.SuperMonsters.Keys)
            {
                Wake(monster);
                await Hunt();
            }
        health = null;
        Ask(context => context.Account.Points[LeagueRanking.TableOf(context.Account.League.Season)] = bot.wp);
    }

    /// <summary>
    /// Plays a day of the week. Returns the places of the player and of the invented one in all rankings at its end.
    /// </summary>
    /// <param name="day">Number of the day, from 0.</param>
    public async Task<List<Places>> PlayDay(int day)
    {
        time.Reach(begin.AddDays(day).Date.AddHours(Hour));
        var counts = BotBattleStatistics.Of(bot, DateOnly.FromDateTime(begin.AddDays(day)));
        int guests = Around(BotWeeklyPoints.CountHeroesADay(bot) - bot.lineup.Length);
        for (int i = 0; i < counts[(int)Mode.World].Battles; i++) await PlayStage(i < guests ? i : null);
        for (int i = 0; i < counts[(int)Mode.League].Battles; i++) await PlayMatch();
        for (int i = 0; bot.defence_round > 0 && i < counts[(int)Mode.Defence].Battles; i++) await Defend();
        for (int i = 0; content.BotPoints.IsSummonOpen(bot) && i < counts[(int)Mode.Summon].Battles; i++) await Hunt();
        int stones = SyncLevels.RateOf(bot.exp) >= SyncLevels.TombstonePercent
            ? Around(bot.plays_a_day * BotWeeklyPoints.TombstoneShare)
            : 0;
        for (int i = 0; i < stones; i++) await ReadStone();
        time.Reach(begin.AddDays(day + 1).AddSeconds(-1));
        return Ask(Compare);
    }

    public void Dispose() => accounts.Dispose();

    double CountBefore(Mode mode) => Math.Max(LeastBefore, DaysBefore * BotBattleStatistics.CountADay(bot, mode));

    /// <summary>The fraction of a battle becomes a whole battle on some days.</summary>
    int Around(double count) => (int)(count + dice.NextDouble());

    /// <param name="guest">Index of the hero who replaces the last one; null for the usual lineup.</param>
    async Task PlayStage(int? guest)
    {
        int[] five = bot.lineup;
        if (guest is { } index) five = [.. five[..^1], content.Heroes.Keys.Except(five).Order().ElementAt(index)];
        var pages = content.BotPoints.PagesOf(content.Bots.TierOf(bot)).ToList();
        var (stage, page) = pages[dice.Next(pages.Count)];
        int level = stage.LevelOf(page);
        var outcome = await Play($"{stage.Id}-{(level > 0 ? $"c{level}" : $"{page}")}", five);
        var battle = new CurrentBattle
        {
            Mode = CurrentBattle.Kind.World, Stage = stage.Id, Page = page, Team = TeamOf(five),
        };
        Count(new(battle, EndOf(outcome)) { Points = outcome.Points, Level = level });
        if (level > 0)
            Ask(context => ScoreComparison.Of(context, stage.Id, outcome.Points,
                ChallengeRanking.Others(context, stage.Id)));
    }

    async Task PlayMatch()
    {
        var (rival, points) = Ask(context =>
        {
            var league = LeagueSeason.GetProgress(context);
            var found = LeagueRanking.DrawOpponent(context, league, LeagueSeason.Points(context.Account));
            league.AddRival(found.Nickname);
            return (found, LeagueRanking.GetRanking(context, league.Season).PointsOf(found.Nickname));
        });
        var outcome = await Play($"{Stages.Green}-1", bot.lineup, Fight.TextOf(rival.GetLineup(LineupKind.League)),
            string.Join(',', content.Bots.FindById(rival.Id)!.formation));
        Count(new(new() { Mode = CurrentBattle.Kind.League, RivalPoints = points, Team = team }, EndOf(outcome)));
        CompareBest(LeagueMatchRequests.BestMatchRanking, outcome.Points);
    }

    async Task Defend()
    {
        int first = DefenceRounds.StartAfter(Ask(context => context.Account.Records.TotalDefenceRound));
        var outcome = await Play($"{Stages.Bridge}-{first}", bot.lineup);
        foreach (var (i, points) in outcome.RoundPoints.Index())
        {
            int round = first + i;
            var battle = new CurrentBattle
            {
                Mode = CurrentBattle.Kind.Defence, FirstRound = first, Round = round, Team = team,
            };
            Count(new(battle, round <= outcome.Reached ? End.Won : End.Lost) { Points = points });
            CompareBest(DefenceRequests.RankingTable, points);
        }
    }

    async Task Hunt()
    {
        if (health == null)
            Wake(Ask(context =>
            {
                SummonRequests.ReplaceSleepingMonster(context.Account, content, context.Now);
                return context.Account.Records.SummonID;
            }));
        int[] before = health!;
        var outcome = await Play($"{Stages.Colossal}-{colossal}-{bot.SummonRank}", bot.lineup, health: before);
        health = outcome.Left[0] > 0 ? outcome.Left : null;
        var battle = new CurrentBattle
        {
            Mode = CurrentBattle.Kind.Summon, MonsterId = colossal, MonsterRank = bot.SummonRank, Team = team,
        };
        int parts = Outcome.CountLostParts(before, outcome.Left);
        Count(new(battle, EndOf(outcome)) { Points = outcome.Points, Parts = parts });
        CompareBest(colossal, outcome.Points);
    }

    void Wake(int monster) =>
        (colossal, health) = (monster, content.WarIsland.SuperMonsters[monster].Health(bot.SummonRank));

    async Task ReadStone()
    {
        int grade = content.Bots.TierOf(bot).challenge, level = dice.Next(TombstoneOpponents.Levels);
        var foes = Ask(context =>
            TombstoneOpponents.Of(context, DateOnly.FromDateTime(context.Now), grade, level));
        var one = foes[dice.Next(foes.Length)];
        var outcome = await Play($"{Stages.Stones}-{one.stage_id}-{grade}", bot.lineup, Fight.TextOf(one.hero_info),
            one.formation);
        var battle = new CurrentBattle
        {
            Mode = CurrentBattle.Kind.Tombstone, Grade = grade, Level = level, Team = team,
        };
        Count(new(battle, EndOf(outcome)));
    }

    string TeamOf(int[] five) => Server.BattleLog.TeamOf(five.Select(hero => content.Bots.CreateHero(bot, hero)));

    static End EndOf(Outcome outcome) => outcome.Result?.IsWon == true ? End.Won : End.Lost;

    /// <param name="foes">The other player's heroes, as a text of <see cref="Fight.TextOf"/>.</param>
    /// <param name="places">Formation of the other player.</param>
    /// <param name="health">Health of the colossal's core and parts.</param>
    Task<Outcome> Play(string stage, int[] five, string foes = "", string places = "", int[]? health = null)
    {
        string lineup = Fight.TextOf(five.Select(hero => content.Bots.CreateHero(bot, hero)));
        return Workers.Play(game, new Fight(stage, seed * 100_000 + ++fights, lineup, bot.rank, bot.tech, Gear: 0,
            Vanish: 0, foes, places) { Health = string.Join(',', health ?? []) });
    }

    void Count(FinishedBattle battle) => Ask(context =>
    {
        RecordCounter.Count(context, battle);
        LeagueSeason.Count(context, battle);
        WeeklyRewardRankings.Count(context, battle);
        return true;
    });

    void CompareBest(int table, int points) =>
        Ask(context => WarIslandRanking.Compare(context, table, points, round: 0));

    List<Places> Compare(RequestContext context)
    {
        var period = RankingPeriod.At(context.Now, isMonth: false);
        var all = new List<Places>();
        foreach (var (id, kind) in content.WeeklyRewards.Keys.Select(id => (id, (WeeklyRewardKind)id)))
            Add(kind.ToString(), WeeklyRewardRankings.Table(context, period, kind));
        Add("League", LeagueRanking.GetRanking(context, period.Number));
        foreach (int stage in content.Stages.Keys) Add("BestStage", ChallengeRanking.Of(context, stage));
        Add("BestDefence", WarIslandRanking.All(context, DefenceRequests.RankingTable));
        Add("BestMatch", WarIslandRanking.All(context, LeagueMatchRequests.BestMatchRanking));
        foreach (int monster in content.WarIsland.SuperMonsters.Keys)
            Add("BestSummon", WarIslandRanking.All(context, monster));
        return all;

        void Add(string ranking, Ranking table)
        {
            var places = table.ToLookup(place => place.Nickname is Nickname || place.Nickname == bot.nickname);
            int own = places[true].FirstOrDefault(place => place.Nickname == Nickname)?.Points ?? 0,
                other = places[true].FirstOrDefault(place => place.Nickname == bot.nickname)?.Points ?? 0;
            if (own == 0 && other == 0) return;
            all.Add(new(ranking, own, other, RankOf(own), RankOf(other)));

            int RankOf(int points) => 1 + places[false].Count(place => place.Points > points);
        }
    }

    T Ask<T>(Func<RequestContext, T> ask) =>
        accounts.RunTransaction(() => ask(contexts.Create(FormCollection.Empty, session)));

    /// <summary>
    /// Points and places of the player and of the invented one in a ranking, each as if the other weren't there.
    /// </summary>
    public sealed record Places(string Ranking, int OwnPoints, int OtherPoints, int Own, int Other);
}
