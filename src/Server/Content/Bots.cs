using System.Collections.Concurrent;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Simulated players from content/world/people.json. An account can be created for each; it is calculated from the
/// bot's row and never saved.
/// </summary>
sealed class Bots(GameContent content, Bots.PeopleFile peopleFile)
{
    const int Tiers = 10; // Number of tiers.
    const int MostTables = 200; // Number of ranking tables that are kept in memory.
    const int TierWithBestMods = 7; // Bots of this tier (strength) and of higher ones use the recommended mods.

    /// <summary>
    /// Date from which the age of the bots' accounts is counted back, by the time that each bot needed for its
    /// progress.
    /// </summary>
    internal static readonly DateTime Opening = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    readonly ConcurrentDictionary<(int Table, int Hours, TimeZoneInfo Zone), Ranking.Place[]> places = [];

    public IReadOnlyList<Bot> All => peopleFile.people;

    public Tier TierOf(Bot bot) => peopleFile.tiers[bot.tier];

    public IReadOnlyList<BotClan> Clans => peopleFile.clans;

    /// <summary>
    /// Returns a factor by which the points of a bot differ from the usual ones. The same seed gives the same factor.
    /// </summary>
    /// <param name="spread">Largest deviation: 0.1 gives factors from 0.9 to 1.1.</param>
    public static double Vary(double spread, int seed) => 1 + spread * (2 * new Random(seed).NextDouble() - 1);

    /// <summary>Finds a bot by the ID of its account.</summary>
    public Bot? FindById(long account) => Array.Find(peopleFile.people, bot => -bot.id == account);

    public Account? Find(string nickname)
    {
        var bot = Array.Find(peopleFile.people,
            one => one.nickname.Equals(nickname, StringComparison.OrdinalIgnoreCase));
        return bot == null ? null : CreateAccount(bot);
    }

    /// <summary>Creates the account of a bot. Its ID is negative, unlike that of any player.</summary>
    public Account CreateAccount(Bot bot)
    {
        var account = AccountFactory.Of(bot.nickname, "", Opening.AddDays(-bot.exp / bot.plays_a_day), content);
        account.Id = -bot.id;
        account.Language = bot.lang;
        account.Banner = bot.banner;
        account.Exp = bot.exp;
        account.Heroes = [.. bot.lineup.Select(hero => CreateHero(bot, hero))];
        account.Lineups = AccountFactory.Lineups(string.Join(',', bot.lineup), string.Join(',', bot.formation),
            string.Join(',', bot.chain));
        var tier = TierOf(bot);
        foreach (var progress in account.Stages.Where(stage => stage.id <= tier.stage))
        {
            progress.stage_now = content.Stages[progress.id].PageAt(tier.challenge);
            progress.s_f.AsSpan(0, tier.challenge).Fill(1);
        }
        FillRecords(account, bot);
        return account;
    }

    /// <summary>
    /// A hero with the rank and equipment that the bot has given it. The hero needn't be in the bot's lineup.
    /// </summary>
    public HeroInfo CreateHero(Bot bot, int id)
    {
        int place = Array.IndexOf(bot.lineup, id);
        int weapon = place < 0 ? FindWeapon(bot, id) : bot.items[place];
        var hero = new HeroInfo { id = id, r = bot.rank, t = bot.tech, i = weapon };
        foreach (var (slot, mod) in GetMods(bot, id).Index()) EquipmentRequests.SetMod(hero, slot, (short)mod);
        return hero;
    }

    /// <summary>ID of a weapon that suits a hero and is as good as the weapons in the bot's lineup.</summary>
    int FindWeapon(Bot bot, int hero)
    {
        var like = content.Items[bot.items[0]];
        return content.Items.FirstOrDefault(pair => (pair.Value.Rank, pair.Value.Grade) == (like.Rank, like.Grade)
            && content.ItemKinds[pair.Value.Kind].Contains(hero),
            new(content.Heroes[hero].Item, like)).Key;
    }

    /// <summary>
    /// IDs of the mods that the bot gives a hero. Bots of higher tiers use the recommended mods, except for one of
    /// their own choice.
    /// </summary>
    int[] GetMods(Bot bot, int hero)
    {
        if (!bot.HasBestMods || !content.Recommended.TryGetValue(hero, out int[]? best)
            || best.Contains(bot.mods[0]))
        {
            return bot.mods;
        }
        int[] mods = [.. best];
        mods[bot.id % mods.Length] = bot.mods[0];
        return mods;
    }

    /// <summary>
    /// Fills the account's records. Each victory in a stage counts as one point of experience; other records are
    /// estimated from that.
    /// </summary>
    static void FillRecords(Account account, Bot bot)
    {
        var (records, won) = (account.Records, bot.exp);
        (records.TotalWorld, records.TotalWorldWin) = (won + won / 5, won);
        records.TotalLeague = won;
        records.TotalLeagueWin = won / 2;
        records.TotalLeagueKill = won * 4;
        (records.TotalDefence, records.TotalDefenceRound) = (won / 10, bot.defence_round);
        records.ExtraTries = account.ChallengeLevel;
        records.TotalLeagueRank = LeagueGrades.OfPoints(bot.wp);
        records.TotalConquest = records.TotalConquestWin = won / 15;
        account.School.LeagueBoxOpen = won / 20;
        foreach (int monster in BannerRequests.SuperMonsters)
            account.SuperMonsterWins[monster] = [won / 20, won / 40, won / 80, won / 160, won / 320];
    }

    /// <summary>Content of people.json, by the names in the file. To read another entry, add it here.</summary>
    public sealed record PeopleFile(Tier[] tiers, BotClan[] clans, Bot[] people);

    /// <summary>Progress that several bots have in common.</summary>
    /// <param name="stage">The last stage that these bots have cleared.</param>
    /// <param name="challenge">The challenge level that they have cleared in all these stages.</param>
    public sealed record Tier(int tier, int stage, int challenge);

    /// <summary>
    /// Places of all bots in a ranking in which their points grow from hour to hour. PERF: they are calculated once an
    /// hour for all players.
    /// </summary>
    /// <param name="table">Key in <see cref="Account.Points"/>.</param>
    /// <param name="pointsOf">Calculates the points of a bot from the hours that have passed, see
    /// <see cref="CountHours"/>.</param>
    public IReadOnlyList<Ranking.Place> GetPlaces(int table, DateTime from, DateTime to, TimeZoneInfo zone,
        Func<Bot, int[], int> pointsOf)
    {
        if (places.Count > MostTables) places.Clear();
        return places.GetOrAdd((table, (int)(to - from).TotalHours, zone), _ =>
        {
            int[] hours = CountHours(from, to, zone);
            return [.. All.Select(bot => new Ranking.Place(bot.nickname, pointsOf(bot, hours)))];
        });
    }

    /// <summary>
    /// Returns how often each hour of the day has begun and ended in a period, in the server's local time.
    /// </summary>
    public static int[] CountHours(DateTime from, DateTime to, TimeZoneInfo zone)
    {
        var begin = TimeZoneInfo.ConvertTimeFromUtc(from, zone);
        int[] hours = new int[24];
        for (int passed = 0; passed < (int)(to - from).TotalHours; passed++) hours[begin.AddHours(passed).Hour]++;
        return hours;
    }

    public sealed record BotClan(int id, string name, string lang, bool visible, string greeting, string notice,
        int[] research);

    /// <summary>A simulated player.</summary>
    /// <param name="chain">IDs of the heroes in the chain attack.</param>
    /// <param name="wp">League points at the end of a week.</param>
    /// <param name="defence_round">The highest round of Defence that the bot has won.</param>
    /// <param name="defence_best">Highest points of a run in Defence, as a multiple of those that
    /// <see cref="BotPoints"/> computes for this round.</param>
    /// <param name="match_damage">Damage that its heroes deal and take together in the bot's best League match, as a
    /// multiple of their hit points.</param>
    /// <param name="reached">Points in the weekly rankings, as multiples of those that <see cref="BotWeeklyPoints"/>
    /// computes, in the order of <see cref="WeeklyRewardKind"/>.</param>
    /// <param name="hours">The first and the last hour in which the bot plays, in the server's local time.</param>
    public sealed record Bot(int id, string nickname, string lang, int clan, int grade, int banner, int tier, int exp,
        int wp, int defence_round, double defence_best, double match_damage, double[] reached, int[] lineup, int rank,
        int tech, int[] items, int[] mods, int[] formation, int[] chain, int[] hours, int plays_a_day, string voice,
        int lines_a_day)
    {
        /// <summary>Number of hours a day in which the bot plays. They may continue after midnight.</summary>
        public int Length => (hours[1] - hours[0] + 24) % 24 + 1;

        /// <summary>Rank of the SuperMonsters that the bot fights, from 1.</summary>
        public int SummonRank => 1 + tier * SummonRanks.HighestRank / Tiers;

        /// <summary>Whether the bot's heroes use the recommended mods, except for one of its own choice.</summary>
        public bool HasBestMods => tier >= TierWithBestMods;

        public bool IsOnline(int hour) => (hour - hours[0] + 24) % 24 < Length;

        /// <summary>
        /// How many days' battles the bot has fought in a period: the hours in which it plays, divided by those of a
        /// day.
        /// </summary>
        /// <param name="hours">How often each hour of the day has passed in the period.</param>
        public double CountDays(IReadOnlyList<int> hours) =>
            (double)hours.Where((_, hour) => IsOnline(hour)).Sum() / Length;
    }
}
