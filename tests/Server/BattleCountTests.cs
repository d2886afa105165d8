/*
 * Fights battles on the test server and checks what they leave behind in the account, the clan,
 * the contests and the lineup statistics. Each test puts the account into a known state with
 * Prepare and then calls Fight with the kind and the outcome, which are the first two words of the
 * battle's name. The main test reads all numbers with Counts before and after the battle and
 * compares the differences as text. The others check finds, the daily limit of experience and the
 * stored lineup.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>
/// Tests which amounts, records, missions, events and rankings a battle of each kind changes. All others must stay the
/// same.
/// </summary>
public sealed class BattleCountTests : FightBed
{
    /// <summary>
    /// Place under which a summon battle stores its lineup. The same number is part of the names
    /// Best9400 and SummonRank9400 in the expected texts.
    /// </summary>
    const int Horse = 9400;

    /// <summary>
    /// Each expected text lists names with their changes, sorted by name. A name that is absent
    /// must not have changed, so the empty text of the friendly battle means that nothing did.
    /// Cases with "again" measure only the second of two equal battles: the same five heroes are
    /// then already counted, so HEROES_PLAYED, HeroesOfWeek and Contest2 are missing, as is a best
    /// score that wasn't beaten.
    /// </summary>
    [TestCase("stage won",
        "Ball 3 BattlesWorld 1 ClanMission 1 Contest1 1 Contest2 5 Contest3 68 DailyWorld 1 DailyWorldWin 1 Exp 1 ExpWorldWin 1 "
        + "Gold 180 HEROES_PLAYED 5 HeroesOfWeek 5 Stages.stage_now 1 SupplyBreak 1 TotalWorld 1 TotalWorldDeath 1 TotalWorldKill 2 "
        + "TotalWorldWin 1 TreasurePoints 2 WeeklyRewards.Heroes 5 WinsWorld 1 Words.WorldToday 1")]
    [TestCase("stage lost",
        "BattlesWorld 1 ClanMission 1 DailyWorld 1 Gold 36 SupplyBreak 1 TotalWorld 1 TotalWorldDeath 2 TotalWorldKill 2 "
        + "Words.WorldToday 1")]
    [TestCase("challenge won",
        "Ball 4 BallSuper 2 BattlesWorld 1 Best1 75277 CHALLENGE_WIN 1 ClanMission 1 Contest1 1 Contest2 5 Contest3 75 Contest4 2 "
        + "DailyWorld 1 DailyWorldWin 1 Exp 1 ExpChallengeWin 1 Gold 306 HEROES_PLAYED 5 HeroesOfWeek 5 Stages.s_f 1 SupplyBreak 1 "
        + "TotalWorldChallenge 1 TotalWorldChallengeDeath 1 TotalWorldChallengeKill 2 TotalWorldChallengeWin 1 TreasurePoints 2 "
        + "WeeklyRewards.Heroes 5 WinsWorld 1 Words.WorldToday 1")]
    [TestCase("league won",
        "Ball 3 BattlesLeague 1 Best9998 70534 ClanMission 1 Contest2 5 Contest5 10 DailyLeague 1 DailyLeagueWin 1 Exp 1 "
        + "ExpLeagueWin 1 Gold 200 HEROES_PLAYED 5 HeroesOfWeek 5 LEAGUE_WIN 1 League.Boxes 1 League.Tries 1 LeaguePoints 10 "
        + "SupplyBreak 1 TotalLeague 1 TotalLeagueDeath 1 TotalLeagueKill 2 TotalLeagueWin 1 WeeklyRewards.Heroes 5 WinsLeague 1 "
        + "Words.LeagueToday 1")]
    [TestCase("league lost",
        "Ball 1 BattlesLeague 1 Best9998 70534 ClanMission 1 DailyLeague 1 Gold -250 League.Tries 1 SupplyBreak 1 TotalLeague 1 "
        + "TotalLeagueDeath 1 TotalLeagueKill 2 Words.LeagueToday 1")]
    [TestCase("league left",
        "BattlesLeague 1 DailyLeague 1 Gold -400 League.Tries 1 TotalLeague 1")]
    [TestCase("defence held",
        "Ball 1 BattlesDefence 1 Best9999 5000 ClanMission 1 Contest2 5 Contest6 5 DEFENCE_ROUND 1 DailyDefence 1 DailyDefencePlay 1 "
        + "Exp 1 ExpDefenceWin 1 FellowshipDefenceExp 6 Gold 250 HEROES_PLAYED 5 HeroesOfWeek 5 SupplyBreak 1 TotalDefence 1 "
        + "TotalDefenceDeath 1 TotalDefenceKill 2 TotalDefenceRound 1 WeeklyRewards.Heroes 5 WinsDefence 1 Words.DefenceToday 1")]
    [TestCase("defence lost",
        "BattlesDefence 1 Best9999 5000 ClanMission 1 DailyDefencePlay 1 FellowshipDefenceExp 5 SupplyBreak 1 TotalDefence 1 "
        + "TotalDefenceDeath 1 TotalDefenceKill 2 Words.DefenceToday 1")]
    [TestCase("summon won",
        "Ball 5 BattlesSummon 1 Best9400 251600 ClanMission 1 Contest2 5 Contest7 251 Contest8 1 DailySummon 1 DailySummonWin 1 Exp 1 "
        + "ExpSummonWin 1 FellowshipSummonExp 10 Gold 900 HEROES_PLAYED 5 HeroesOfWeek 5 SUMMON_PART 1 SummonRank 1 SummonRank9400 1 "
        + "SummonTry 1 SupplyBreak 1 TotalSummon 1 TotalSummonDeath 1 TotalSummonKill 2 TotalSummonWin 1 WeeklyRewards.Heroes 5 "
        + "WinsSummon 1 Words.SummonToday 1")]
    [TestCase("summon lost",
        "BattlesSummon 1 Best9400 126300 ClanMission 1 Contest7 126 Contest8 1 DailySummon 1 FellowshipSummonExp 10 Gold 300 "
        + "SUMMON_PART 1 SummonRank 1 SummonTry 1 SupplyBreak 1 TotalSummon 1 TotalSummonDeath 1 TotalSummonKill 2 Words.SummonToday 1")]
    [TestCase("summon healed",
        "BattlesSummon 1 ClanMission 1 DailySummon 1 FellowshipSummonExp 10 Gold -600 SummonRank 1 SummonTry 1 SupplyBreak 1 "
        + "TotalSummon 1 TotalSummonDeath 1 TotalSummonKill 2 Words.SummonToday 1")]
    [TestCase("tombstone won",
        "Ball 5 Chip 15 Contest2 5 Contest9 1 DailyTombstone 1 Gold -500 HEROES_PLAYED 5 HeroesOfWeek 5 SupplyBreak 1 "
        + "TombstoneOpponents.Level 2 TombstoneTry 1 WeeklyRewards.Heroes 5")]
    [TestCase("tombstone lost",
        "DailyTombstone 1 Gold -2000 SupplyBreak 1 TombstoneOpponents.Level 2 TombstoneTry 1")]
    [TestCase("friendly won", "")]
    [TestCase("stage won again",
        "Ball 3 BattlesWorld 1 ClanMission 1 Contest1 1 Contest3 68 DailyWorld 1 DailyWorldWin 1 Exp 1 ExpWorldWin 1 Gold 180 "
        + "Stages.stage_now 1 SupplyBreak 1 TotalWorld 1 TotalWorldDeath 1 TotalWorldKill 2 TotalWorldWin 1 TreasurePoints 2 WinsWorld 1 "
        + "Words.WorldToday 1")]
    [TestCase("league won again",
        "Ball 3 BattlesLeague 1 ClanMission 1 Contest5 10 DailyLeague 1 DailyLeagueWin 1 Exp 1 ExpLeagueWin 1 LEAGUE_WIN 1 "
        + "League.Boxes 1 League.Tries 1 LeaguePoints 10 SupplyBreak 1 TotalLeague 1 TotalLeagueDeath 1 TotalLeagueKill 2 "
        + "TotalLeagueWin 1 WinsLeague 1 Words.LeagueToday 1")]
    [TestCase("defence held again",
        "Ball 1 BattlesDefence 1 Best9999 2000 ClanMission 1 Contest6 2 DEFENCE_ROUND 1 DailyDefence 1 DailyDefencePlay 1 Exp 1 "
        + "ExpDefenceWin 1 FellowshipDefenceExp 6 Gold 250 SupplyBreak 1 TotalDefence 1 TotalDefenceDeath 1 TotalDefenceKill 2 "
        + "WinsDefence 1 Words.DefenceToday 1")]
    [TestCase("summon won again",
        "Ball 5 BattlesSummon 1 ClanMission 1 Contest8 1 DailySummon 1 DailySummonWin 1 FellowshipSummonExp 10 Gold 600 SUMMON_PART 1 "
        + "SummonTry 1 SupplyBreak 1 TotalSummon 1 TotalSummonDeath 1 TotalSummonKill 2 TotalSummonWin 1 WinsSummon 1 "
        + "Words.SummonToday 1")]
    public void Battle_counts_where_it_belongs(string battle, string expected)
    {
        // Counts reads the mission of this clan and SetClanMission finds it by name, so it has to
        // exist before either is called.
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        using var friend = new Player(Server, "there");
        friend.Register("Sindbad");
        // The number of the clan comes from the founder's own ClanInfo, as the friend needs it to
        // join.
        friend.Ask("Game/ClanJoin", ("seq", Player.Ask("Game/ClanInfo")["my_clan"]!["seq"]!));
        Change(account => Prepare(account, battle.Split(' ')[0]));
        Player.Ask("Game/WeeklyRewardMyAward"); // This request starts the current week and month.
        bool isAgain = battle.EndsWith("again", StringComparison.Ordinal);
        // The first battle is over before the numbers are read, so its changes belong to the
        // starting point.
        if (isAgain) Fight(battle.Split(' ')[0], battle.Split(' ')[1]);
        // Turns the kind into the number of its mission, stage 1 to summon 4. Kinds not in the
        // list give IndexOf -1 and thus 0, which SetClanMission raises to 1. That is how a
        // challenge counts for the mission of the stages.
        SetClanMission(Array.IndexOf((string[])["stage", "league", "defence", "summon"], battle.Split(' ')[0]) + 1);
        // Counts sends requests of its own. Calling it the same way on both sides of the battle
        // keeps them out of the difference.
        var before = Counts();
        Fight(battle.Split(' ')[0], battle.Split(' ')[1]);
        Assert.That(AccountNumbers.DescribeChanges(before, Counts()), Is.EqualTo(expected));
        var account = ReadAccount();
        // The inventories start empty, so any entry would have to come from this battle.
        if (battle.Split(' ')[1] is "lost" or "left" or "healed")
            Assert.That(account.Mods.Count + account.Items.Count + account.Sprays.Count, Is.Zero,
                "only victories bring finds");
    }

    /// <summary>
    /// Covers the kinds of battle in which a victory can bring a thing.
    /// </summary>
    [TestCase("stage won")]
    [TestCase("defence held")]
    [TestCase("summon won")]
    [TestCase("tombstone won")]
    public void Thing_found_in_a_battle_is_in_the_inventory(string battle)
    {
        Change(account => Prepare(account, battle.Split(' ')[0]));
        Dice.FixedResult = 0; // The first thing on the list.
        Fight(battle.Split(' ')[0], battle.Split(' ')[1]);
        var account = ReadAccount();
        // The counts of all three inventories together have to be a single 1: one thing, one copy,
        // whichever inventory it belongs to.
        Assert.That(account.Mods.Values.Concat(account.Items.Values).Concat(account.Sprays.Values), Is.EqualTo([1]));
    }

    /// <summary>
    /// Starts one victory below the limit and wins twice. The first victory raises Exp from the
    /// 5000 set by Prepare to 5001; the second is past the limit and leaves it there.
    /// </summary>
    [TestCase("stage", nameof(ExpInfo.ExpWorldWin), 10)]
    [TestCase("challenge", nameof(ExpInfo.ExpChallengeWin), 20)]
    [TestCase("league", nameof(ExpInfo.ExpLeagueWin), 10)]
    [TestCase("defence", nameof(ExpInfo.ExpDefenceWin), 10)]
    public void Victories_raise_the_sync_only_up_to_a_daily_limit(string kind, string count, int limit)
    {
        Change(account =>
        {
            Prepare(account, kind);
            // The counter is chosen by its name in the test case, so it has to be set through
            // reflection. It comes after Prepare, which leaves these counters alone.
            typeof(ExpInfo).GetProperty(count)!.SetValue(account.Wins, limit - 1);
        });
        // The array is filled at once, so both battles are fought here in order, and Exp is read
        // after each.
        int[] exp = [.. Enumerable.Range(0, 2).Select(_ =>
        {
            Fight(kind, kind == "defence" ? "held" : "won");
            return ReadAccount().Exp;
        })];
        Assert.That(exp, Is.EqualTo(new[] { 5001, 5001 }));
    }

    /// <summary>
    /// Place and step are what the statistics store beside the heroes. A challenge differs from a
    /// battle in the same stage only by its step, which is 2 here, where Prepare has set s_f[0] to
    /// 1. The league has no place of its own and gives 0.
    /// </summary>
    [TestCase("stage won", 1, 0)]
    [TestCase("challenge won", 1, 2)]
    [TestCase("league won", 0, 0)]
    [TestCase("defence held", 1, 0)]
    [TestCase("summon won", Horse, 1)]
    public void Lineup_is_remembered_with_the_place_of_the_battle(string battle, int place, int step)
    {
        Change(account => Prepare(account, battle.Split(' ')[0]));
        Fight(battle.Split(' ')[0], battle.Split(' ')[1]);
        using var store = new AccountStore(Path);
        // Single also makes sure that one battle leaves exactly one entry.
        var (use, counts) = store.RunTransaction(() => store.LineupStatistics.All(Time.GetUtcNow().UtcDateTime))
            .Single();
        // The key is built from the ids of the World lineup for all kinds, since that is the
        // lineup expected in each of these battles.
        Assert.That((use.Place, use.Step, use.Heroes, counts.Battles, counts.Wins),
            Is.EqualTo((place, step, StoredReview.KeyOf(Lineup(LineupKind.World).Select(hero => hero.id)), 1, 1)));
    }

    /// <param name="number">1 to 4 select the mission that asks for that kind of battle. Any lower number selects the
    /// first.</param>
    void SetClanMission(int number)
    {
        // Needs the clan "OddSocks", so ClanCreate must have run. The store is closed on return,
        // before the next battle.
        using var store = new AccountStore(Path);
        store.RunTransaction(() =>
            store.Clans.Find(clan => clan.Name == "OddSocks")!.Mission.Number = Math.Max(1, number));
    }

    /// <summary>
    /// Sets only what a battle of this kind needs and what the expected numbers start from. It has
    /// to run before the first reading of Counts, or its own values would appear as changes.
    /// </summary>
    void Prepare(Account account, string kind)
    {
        // Puts the first stage beyond its last page and marks the first field of s_f, so the next
        // challenge is the one recorded as step 2.
        if (kind == "challenge")
            (account.Stages[0].stage_now, account.Stages[0].s_f[0]) = (Content.Stages[1].Pages + 3, 1);
        // For a summon battle all stages are completed first.
        if (kind == "summon") account.Stages.ForEach(stage => stage.stage_now = Content.Stages[stage.id].Pages + 1);
        (account.Gold, account.Exp) = (1_000_000, 5000);
        // Tries already used today. A battle adds one to them, which gives the change of 1 in the
        // expected texts.
        account.League.Tries = 2;
        account.Records.SummonTry = 2;
        account.Tombstone.TombstoneTry = 2;
        // Takes all missions of this type, with their counts at 0, so that Counts can show which
        // of them a battle advances.
        account.Today.WorldMissions = [.. Content.Goals.world_missions.Where(mission =>
            mission.type == WorldMissionKind.BattleConcept)
            .Select(mission => new WorldMission { i = mission.id })];
        // Both events run from the account's own date, so battles can count for them.
        account.Events.Running = [.. new[] { EVENT_KIND.WORD, EVENT_KIND.TRESURE_HUNT }
            .Select(kind => new ScheduledEvent(kind, account.Today.Date, account.Today.Date.AddDays(7)))];
    }

    /// <summary>
    /// All numbers by name. Contest points are those of the week; those of the month are included only if they differ.
    /// </summary>
    SortedDictionary<string, long> Counts()
    {
        // Read first, since the requests further down could change the stored account.
        var account = ReadAccount();
        // Starts from the general counters and adds the balances and the numbers kept outside
        // them, each under a name that the expected texts use.
        var all = AccountNumbers.Read(account);
        all["Gold"] = account.Gold;
        all["Chip"] = account.Chip;
        all["Ball"] = account.Ball;
        all["BallSuper"] = account.BallSuper;
        // Reads the count as a member sees it. Without a clan there would be no my_clan to read,
        // so this method needs the clan.
        all["ClanMission"] = (int)Player.Ask("Game/ClanInfo")["my_clan"]!["mission_count"]!;
        all["LeaguePoints"] = (int)Player.Ask("Game/LeagueMain", ("t", 1))["l_wp"]!;
        foreach (var (table, points) in account.Points)
            if (table > 0) all[$"Best{table}"] = points;
        // A mission is listed by its type_value, which gives names such as HEROES_PLAYED or
        // LEAGUE_WIN.
        foreach (var mission in account.Today.WorldMissions)
            all[Content.Goals.world_missions.First(one => one.id == mission.i).type_value] = mission.c;
        foreach (int id in Content.WeeklyRewards.Keys)
        {
            // Asks for both scores through requests, so the test sees the points a player would
            // see.
            long week = Score("WeeklyRewardInfo"), month = Score("MonthlyRewardInfo");
            all[$"Contest{id}"] = week;
            // Keeps the expected texts short: a battle that counts equally for week and month
            // appears once, and a difference between the two adds a name and fails the test.
            if (month != week) all[$"Contest{id}OfMonth"] = month;

            long Score(string request) => (long)Player.Ask($"Game/{request}", ("id", id))["my_score"]!;
        }
        // Opened only after the last request of this method.
        using var store = new AccountStore(Path);
        var uses = store.RunTransaction(() => store.LineupStatistics.All(Time.GetUtcNow().UtcDateTime));
        foreach (var (use, counts) in uses)
        {
            // The name holds only the mode, so this relies on one lineup for each mode. Before the
            // first battle of a mode there is no entry; the name then first appears in the second
            // reading and counts from 0.
            all[$"Battles{use.Mode}"] = counts.Battles;
            all[$"Wins{use.Mode}"] = counts.Wins;
        }
        return all;
    }
}
