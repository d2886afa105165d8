/*
 * Sends single requests to the server and compares how five sums of the account, and its named
 * counters, change with what a case expects. Cases and the tests build the cases, and Check runs
 * one at a time: it resets the account from a JSON snapshot, prepares it, sends the request,
 * compares the counters, then collects the mail and compares the sums. Random amounts are tested
 * either within a range or with the dice fixed at one end. The snapshot has to be taken before the
 * first request, since each Check starts from it.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>
/// Tests the prices and rewards of requests. The expected amounts are written in each case or come from the content
/// tables.
/// </summary>
public sealed class AmountTests : ServerBed
{
    /// <summary>Clan research that adds gold to balls.</summary>
    const int GoldInBalls = 101;

    /// <param name="Things">Sum of mods, items and sprays.</param>
    record struct Amounts(int Gold = 0, int Chip = 0, int Ball = 0, int BallSuper = 0, int Things = 0)
    {
        /// <summary>
        /// Adds up the copies in the three inventories, not the distinct ids. Four mods that become
        /// one give -3, while a mod that turned into an item would give 0.
        /// </summary>
        public static Amounts Of(Account account) => new(account.Gold, account.Chip, account.Ball, account.BallSuper,
            account.Mods.Values.Sum() + account.Items.Values.Sum() + account.Sprays.Values.Sum());

        /// <summary>
        /// Check compares these arrays by position, so expected and actual amounts both have to
        /// come from here.
        /// </summary>
        public readonly int[] All => [Gold, Chip, Ball, BallSuper, Things];
    }

    /// <param name="Least">Least change of the account, including mail.</param>
    /// <param name="Most">Largest change, or null if the change isn't random.</param>
    /// <param name="Counts">Other changes, as text of <see cref="AccountNumbers.DescribeChanges"/>.</param>
    /// <param name="Given">Prepares the account for the request.</param>
    sealed record Case(string Request, Amounts Least, Amounts? Most, string Counts, Action<Account>? Given,
        (string, object)[] Fields)
    {
        /// <summary>Result of all throws of the dice, or null if they are random.</summary>
        public double? Throw { get; init; }
    }

    /// <summary>
    /// Leaves Most null, which makes Check use Least as the lower and the upper bound, so each of
    /// the five sums has to match exactly.
    /// </summary>
    static Case Exactly(string request, Amounts change, string counts, Action<Account>? given,
        params (string, object)[] fields) =>
        new(request, change, null, counts, given, fields);

    /// <summary>
    /// Both bounds are inclusive and hold for each sum separately. A sum left at 0 in both amounts
    /// must not change.
    /// </summary>
    static Case Between(string request, Amounts least, Amounts most, string counts, Action<Account>? given,
        params (string, object)[] fields) =>
        new(request, least, most, counts, given, fields);

    /// <summary>A random amount, with the lowest and with the highest throw of the dice.</summary>
    static Case[] Ends(string request, Amounts least, Amounts most, string counts, Action<Account>? given,
        params (string, object)[] fields) =>
        [Exactly(request, least, counts, given, fields) with { Throw = 0 },
            Exactly(request, most, counts, given, fields) with { Throw = 0.99999 }];

    /// <summary>
    /// Runs the cases one after another and gathers the descriptions of those that fail. Check
    /// returns null for success and OfType drops the nulls, so an empty array means that each case
    /// passed, and one run shows all failures.
    /// </summary>
    [Test]
    public void Each_request_changes_the_account_by_what_the_tables_promise()
    {
        // Taken before the cases are enumerated, because Cases is lazy and the requests change the
        // account as it goes.
        string fresh = JsonSerializer.Serialize(ReadAccount());
        string[] failed = [.. Cases().Select(one => Check(one, fresh)).OfType<string>()];
        Assert.That(failed, Is.Empty);
    }

    /// <summary>
    /// Runs each case with the dice at 0 and again at 0.99999 and expects exactly the first and the
    /// last value of the range in the content tables. A range test would miss an end that can't be
    /// reached.
    /// </summary>
    [Test]
    public void Random_amounts_reach_both_ends_of_their_tables()
    {
        // The gold and chips of a stage reward are the table values times the number of the stage,
        // so here they are five times r_gold and r_chip.
        const int Stage = 5;
        var pay = Content.Economy;
        var ship = Content.Events.ship;
        var now = Time.GetUtcNow().UtcDateTime;
        var card = pay.world.event_stage.choose;
        // The exploration cases put this hero on the way, and its id appears in the expected
        // counters as the amount by which exploration_hero falls back to 0.
        int hero = ReadAccount().Heroes[0].id;
        // An exploration of one hour brings either a thing or chips: the lowest throw gives one
        // thing and no chips, the highest gives chip_short[1] and no thing. Longer ones bring two
        // things at both ends, and only their chips vary. A stage reward needs stage_now one past
        // the last page.
        Case[] cases =
        [
            .. Ends("LeagueReward", new(pay.league.box.gold[0], pay.league.box.chip[0], Things: 1),
                new(pay.league.box.gold[1], pay.league.box.chip[1], Things: 1),
                "League.Boxes -1 LeagueBoxOpen 1", account => account.League.Boxes = 1, ("box", 1)),
            .. Ends("StageReward", new(card.r_gold[0] * Stage, card.r_chip[0] * Stage, Things: 1),
                new(card.r_gold[1] * Stage, card.r_chip[1] * Stage, Things: 1), "Stages.stage_reward 1",
                account => account.Stages.Find(stage => stage.id == Stage)!.stage_now = Content.Stages[Stage].Pages + 1,
                ("stage_id", Stage)),
            .. pay.exploration.hours.SelectMany(hours => Ends("HeroExplorationEnd",
                hours == 1 ? new(Things: 1) : new(Chip: pay.exploration.chip_long[0], Things: 2),
                hours == 1
                    ? new(Chip: pay.exploration.chip_short[1])
                    : new(Chip: pay.exploration.chip_long[1], Things: 2),
                $"MythologyExplorationCount 1 TotalExplorationCount 1 TreasurePoints {10 * hours} exploration_hero -{hero} exploration_hour -{hours}",
                account => (account.Work.exploration_hero[0], account.Work.exploration_hour[0]) = (hero, hours),
                ("number", 1))),
            .. ship.holds[0].prizes.SelectMany((prize, place) =>
                Ends("TreasureShipDraw", OfShip(prize, 0), OfShip(prize, 1),
                    "TreasureShip.Left -1 TreasureShip.Points 1", account =>
                    {
                        (account.TreasureShip.Nets, account.TreasureShip.NetEnds) = (1, now.AddDays(1));
                        // Leaves one copy of the prize under test and none of the others, so the
                        // draw can only give this prize and the fixed throw decides nothing but
                        // its amount.
                        account.TreasureShip.Left = [.. ship.holds[0].prizes.Select((_, i) => i == place ? 1 : 0)];
                    })),
        ];
        // The functions that prepare the account run only inside Check, so building the cases
        // above has not changed what is stored here.
        string fresh = JsonSerializer.Serialize(ReadAccount());
        Assert.That(cases.Select(one => Check(one, fresh)).OfType<string>(), Is.Empty);

        // Each draw costs 100 balls. Only gold and chips have a range, so end matters just for
        // them; the other prizes give a fixed number of copies, which for mods and items is looked
        // up by rank written as text.
        Amounts OfShip(EventSchedule.Prize prize, int end) => prize.k switch
        {
            "gold" => new(ship.gold[end], Ball: -100),
            "chip" => new(0, ship.chip[end], -100),
            "mod" => new(Ball: -100, Things: ship.copies.mod[$"{Content.ModRanks[prize.i]}"]),
            "item" => new(Ball: -100, Things: ship.copies.item[$"{Content.Items[prize.i].Rank}"]),
            _ => new(Ball: -100, Things: ship.copies.spray),
        };
    }

    /// <summary>
    /// The steps build on each other: the clan is created by request, its state is then set in the
    /// store, and the rewards and the research are tested on it.
    /// </summary>
    [Test]
    public void Clan_costs_gold_pays_each_member_once_and_adds_gold_to_balls()
    {
        // This snapshot predates the clan, yet it is used for the later checks too. They work only
        // because the membership outlives a reset of the account.
        string fresh = JsonSerializer.Serialize(ReadAccount());
        Assert.That(
            Check(Exactly("ClanCreate", new(-3000), "", null, ("name", "OddSocks"), ("visible", "True")), fresh),
            Is.Null);
        // The block closes the store before the next request is sent.
        using (var store = new AccountStore(Path))
            store.RunTransaction(() =>
            {
                // Finds the clan by the name given to ClanCreate above, so both names have to stay
                // the same.
                var clan = store.Clans.Find(one => one.Name == "OddSocks")!;
                clan.Research.Done.Add(GoldInBalls);
                // Brings attendance and mission to a state in which both rewards are due. The
                // assignment is returned only because the transaction takes a function with a
                // result.
                return (clan.Attendance.Answers, clan.Mission.Done) = (50, 100_000);
            });
        Assert.That(Check(Exactly("ClanAttendanceReward", new(Content.Economy.company.roll_call), "", null), fresh),
            Is.Null);
        Assert.That(
            Check(Exactly("ClanMissionReward", new(BallSuper: Content.Economy.company.errand), "", null), fresh),
            Is.Null);
        // Asks for both rewards a second time, without a reset in between. Each request has to be
        // refused with error 13 instead of paying again.
        Assert.That((Player.Error("Game/ClanAttendanceReward"), Player.Error("Game/ClanMissionReward")),
            Is.EqualTo(("13", "13")));
        // About 400 of the balls contain gold. Each of them gives 50 more than without the research.
        Assert.That(
            Check(
                Between("BallOpen", new(72_000, 230, -1000, 0, 350), new(96_000, 450, -1000, 0, 510), "BallOpen 1000",
                    null, ("super", 0), ("count", 1000)), fresh), Is.Null);
    }

    /// <summary>
    /// Works on the account object alone and sends no request.
    /// </summary>
    [Test]
    public void Amount_stops_at_the_highest_number_and_a_negative_one_is_a_fault()
    {
        var account = ReadAccount();
        account.Gold = int.MaxValue - 5;
        // The sum would pass int.MaxValue by 1, so the gold has to stop there instead of wrapping
        // round to a negative number. The chip shows that the other amounts of the same call are
        // still added.
        account.Earn(gold: 6, chip: 1);
        Assert.That((account.Gold, account.Chip), Is.EqualTo((int.MaxValue, Content.Economy.start.chip + 1)));
        // TypeOf asks for exactly this type, so a derived one such as OverflowException would fail
        // the test.
        Assert.That(() => account.Earn(ball: -1), Throws.TypeOf<ArithmeticException>());
        Assert.That(() => account.Pay(chip: -1), Throws.TypeOf<ArithmeticException>());
        // The setter itself refuses a negative number, so the rule also holds for code that goes
        // past Earn and Pay.
        Assert.That(() => account.BallSuper = -1, Throws.TypeOf<ArithmeticException>());
    }

    /// <summary>
    /// Runs lazily: Check handles each case before the next one is made. Values read from the
    /// account therefore have to be read at the top, before the first request has changed anything.
    /// </summary>
    IEnumerable<Case> Cases()
    {
        var (pay, now) = (Content.Economy, Time.GetUtcNow().UtcDateTime);
        // These three give the first id of a rank in the content tables, so the cases don't depend
        // on particular ids. First throws if a rank has no entry.
        int Mod(int rank) => Content.ModRanks.First(pair => pair.Value == rank).Key;
        int Item(int rank) => Content.Items.First(pair => pair.Value.Rank == rank).Key;
        int Spray(int rank) => Content.SprayRanks.First(pair => pair.Value == rank).Key;
        // Strangers are ordinary heroes that the new account lacks. Cases use them where a hero
        // has to be new, and HeroMix needs at least four.
        int[] owned = [.. ReadAccount().Heroes.Select(one => one.id)],
            strangers = [.. Content.Heroes.Where(pair => !pair.Value.IsSpecial && !owned.Contains(pair.Key))
                .Select(pair => pair.Key)];
        int hero = owned[0], superMod = Content.Mods.First(mod => mod.Rank == Rarity.Super).Id;
        // Makes the given kind the only running event, from today for seven days, and then applies
        // the further preparation, which can rely on the event being there.
        Action<Account> Running(EVENT_KIND kind, Action<Account>? given = null) => account =>
        {
            account.Events.Running = [new(kind, DateOnly.FromDateTime(now), DateOnly.FromDateTime(now).AddDays(7))];
            given?.Invoke(account);
        };

        // The empty skin_id buys the hero itself. It arrives with r and t at 1, which is why both
        // sums rise by 1 along with the number of heroes.
        yield return Exactly("TodayHeroPurchase", new(BallSuper: -pay.today_hero.price),
            "Heroes 1 Heroes.r 1 Heroes.t 1", account => account.Today.Hero = strangers[0], ("hero_id", strangers[0]),
            ("skin_id", ""));
        foreach (int rank in (int[])[1, 2])
            if (Content.Skins.FirstOrDefault(pair =>
                pair.Value.Rank == rank && !pair.Value.IsSpecial) is { Value: { } skin } costume)
            {
                // The hero of the skin is added during preparation, before the counters are read,
                // so only the skin shows up as a change.
                yield return Exactly("TodayHeroPurchase", new(BallSuper: rank == 2 ? -29 : -9), "Skins 1", account =>
                {
                    account.AddHero(skin.Hero, Content);
                    account.Today.Hero = skin.Hero;
                }, ("hero_id", skin.Hero), ("skin_id", costume.Key));
            }
        // The dice are free here, so the bounds leave room around the mean of 1000 balls. The
        // middle of the gold range is 64,000; in the clan test it is 84,000, which is 20,000 more,
        // or 400 balls with gold times 50.
        yield return Between("BallOpen", new(50_000, 230, -1000, 0, 350), new(78_000, 450, -1000, 0, 510),
            "BallOpen 1000", null, ("super", 0), ("count", 1000));
        // A super ball brings a hero even on a single opening, so its counters are exact while
        // gold and chips vary.
        yield return Between("BallOpen", new(1000, 15, 0, -1), new(3000, 45, 0, -1),
            "BallSuperOpen 1 GuaranteedHeroCount 1 Heroes 1 Heroes.r 1 Heroes.t 1", null, ("super", 1), ("count", 1));
        yield return Exactly("TimeBoxOpen", new(pay.time_box.normal.gold, pay.time_box.normal.chip, Things: 1), "",
            null);
        // The same request as above. The pass alone moves the account from the normal box to the
        // super_pass one.
        yield return Exactly("TimeBoxOpen", new(pay.time_box.super_pass.gold, pay.time_box.super_pass.chip, Things: 1),
            "", account => account.AddPass(1, now));

        // Prices in the table "hero_upgrade": 160 and 370 gold, 9 and 11 chips.
        yield return Exactly("HeroUpgrade", new(-160), "Heroes.r 1", null, ("hero_id", hero), ("new_rank", 2),
            ("new_tech", 1));
        // Raises two steps at once and must charge for each step passed: 160 + 370 = 530 gold for
        // the rank and 9 + 11 = 20 chips for the tech.
        yield return Exactly("HeroUpgrade", new(-160 - 370, -9 - 11), "Heroes.r 2 Heroes.t 2", null, ("hero_id", hero),
            ("new_rank", 3), ("new_tech", 3));
        yield return Exactly("HeroLineUpBuy", new(BallSuper: -5),
            "Lineups.chain_attack 1 Lineups.formation 1 Lineups.line_up 1", null, ("kind", LineupKind.World),
            ("pos", 4));
        // With a single copy the inventory stays as it is and the request costs gold and chips.
        // With two copies, in the next case, one copy is used up and nothing else is paid.
        yield return Exactly("ModEquip", new(-100_000, -100), "",
            account => account.Mods[superMod] = 1, ("hero_id", hero), ("mod_index", 0), ("mod_id", superMod));
        yield return Exactly("ModEquip", new(Things: -1), "", account => account.Mods[superMod] = 2, ("hero_id", hero),
            ("mod_index", 0), ("mod_id", superMod));
        yield return Exactly("HeroEquipSpray", new(Things: -1), "", account => account.Sprays[Spray(0)] = 3,
            ("hero_id", hero), ("spray_id", Spray(0)));
        // The last number is the chips for one piece. Three of five pieces are split, so a rare
        // spray gives 3 * 50 = 150 chips and leaves two.
        foreach (var (kind, rank, rarity, chips) in new[] { ("Spray", 0, "Normal", 10), ("Spray", 1, "Rare", 50),
            ("Mod", 0, "Normal", 1),
            ("Mod", 1, "Rare", 4), ("Mod", 2, "Legendary", 20), ("Item", 0, "Normal", 1), ("Item", 1, "Rare", 8) })
        {
            // Spray is the fallback for any kind other than Mod and Item, here and in the choice
            // of the inventory below.
            int id = kind == "Mod" ? Mod(rank) : kind == "Item" ? Item(rank) : Spray(rank);
            yield return Exactly($"{kind}ToChip", new(Chip: 3 * chips, Things: -3), $"{rarity}{kind}SplitCount 3",
                account => (kind == "Mod" ? account.Mods : kind == "Item" ? account.Items : account.Sprays)[id] = 5,
                ($"{kind.ToLowerInvariant()}_id", id), ("count", 3));
        }
        int weapon = Content.Weapons.First(one => one.Rank == Rarity.Legendary && one.Grade == 1).Id;
        // Four copies go in and one thing comes out, so the inventory shrinks by 3. Which thing it
        // is doesn't matter to the sum.
        yield return Exactly("ModMix", new(-20_000, Things: -3), "ModCombineCount 1",
            account => account.Mods[superMod] = 4, ("mod_id", $"{superMod},{superMod},{superMod},{superMod}"));
        yield return Exactly("ItemMix", new(-10_000, Things: -3), "ItemCombineCount 1",
            account => account.Items[weapon] = 4, ("item_id", $"{weapon},{weapon},{weapon},{weapon}"));
        // The four heroes are added during preparation and thus are part of the starting numbers.
        // Mixing them into one gives -3, and the same for r and t, since each of them stands at 1.
        yield return Exactly("HeroMix", new(-50_000), "HeroCombineCount 1 Heroes -3 Heroes.r -3 Heroes.t -3", account =>
        {
            foreach (int id in strangers.Take(4)) account.AddHero(id, Content);
        }, ("hero_id", string.Join(',', strangers.Take(4))));

        for (int i = 0; i < pay.advisor.Length; i++)
        {
            // A lambda shares the variable of a for loop with all rounds. The copy keeps the right
            // number even if the cases were collected first and run later.
            int done = i;
            yield return Exactly("DazoMissionReward", new(pay.advisor[i][0], pay.advisor[i][1]), "MissionsPaid 1",
                account =>
                {
                    // The missions are paid in order. For id 2, one mission counts as paid already
                    // and all heroes carry a mod of rank 1, so rank and number of paid missions go
                    // up together.
                    account.MissionsPaid = done;
                    foreach (var one in account.Heroes) one.m0 = (short)Mod(done);
                }, ("id", i + 1));
        }
        // This mission takes 100 balls and gives one super ball, unlike those below, which only
        // pay gold.
        yield return Exactly("MissionReward", new(Ball: -100, BallSuper: 1), "Exp 1 ExpMission 1 MissionsPaid 1",
            account => (account.Today.Missions, account.Today.MissionsPaid) = ([1], [0]), ("number", 1));
        foreach (var mission in Content.Goals.missions.Where(one => one.kind > 0))
            yield return Exactly("MissionReward", new(mission.gold), "Exp 1 ExpMission 1 MissionsPaid 1", account =>
            {
                (account.Today.Missions, account.Today.MissionsPaid) = ([mission.id], [0]);
                // The daily records are all set high, so the loop needn't know which of them a
                // mission counts.
                account.Records.DailyWorld = 99;
                account.Records.DailyWorldWin = 99;
                account.Records.DailyLeague = 99;
                account.Records.DailyLeagueWin = 99;
                account.Records.DailyDefence = 99;
                account.Records.DailySummon = 99;
                account.Records.DailySummonWin = 99;
            }, ("number", 1));
        // The reward grows with the level that all stages have reached: levels 0 and 1 pay the
        // base amount, level 2 pays 5 times and level 4 pays 15 times as much, that is 150,000
        // gold and 1500 chips.
        foreach (var (level, factor) in new[] { (0, 1), (1, 1), (2, 5), (4, 15) })
            yield return Exactly("StageWeeklyMissionReward", new(10_000 * factor, 100 * factor), "WorldMissions.r 1",
                account =>
                {
                    account.Today.WorldMissions = [new() { i = 10, c = 10 }];
                    // Sets the first fields of s_f on each stage, as many as the level. At level 0
                    // the stages stay as they are.
                    foreach (var stage in account.Stages)
                        for (int i = 0; i < level; i++) stage.s_f[i] = 1;
                }, ("npc", 1));
        // Week and Month carry the numbers of the current periods, and only the weekly reward is
        // filled in. The next case does the same with the monthly one.
        yield return Exactly("WeeklyRewardRecv", new(700, 50), "", account => account.WeeklyRewards = new()
        {
            Week = RankingPeriod.At(now, isMonth: false).Number, Month = RankingPeriod.At(now, isMonth: true).Number,
            Weekly = new([], 700, 50),
        });
        yield return Exactly("MonthlyRewardRecv", new(900, 60), "", account => account.WeeklyRewards = new()
        {
            Week = RankingPeriod.At(now, isMonth: false).Number, Month = RankingPeriod.At(now, isMonth: true).Number,
            Monthly = new([], 900, 60),
        });
        // The five amounts all differ, so a mix-up of two of them in the letter or the payment
        // would show.
        yield return Exactly("MessageRecv", new(11, 12, 13, 14, 3), "", account =>
        {
            account.AddAdminLetter("first", Content, now);
            // The letter just added is the last one. It gets number 1, by which the request names
            // it.
            var letter = account.NewLetters[^1];
            letter.seq = 1;
            letter.gold = 11;
            letter.chip = 12;
            letter.ball = 13;
            letter.ball_super = 14;
            letter.Attach("mod", 0, Mod(0), 3);
        }, ("seq", 1));
        // The hero in the letter is already owned, so no hero is counted. Instead 9 super balls
        // are paid on top of the one in the letter, 10 in all.
        yield return Exactly("MessageRecv", new(BallSuper: 1 + 9), "", account =>
        {
            account.AddAdminLetter("first", Content, now);
            var letter = account.NewLetters[^1];
            letter.seq = 1;
            letter.gold = 0;
            letter.chip = 0;
            letter.ball = 0;
            letter.ball_super = 1;
            letter.hero_id = hero;
        }, ("seq", 1));

        // The same kind means different places in different requests: 0 is Defence for charges and
        // dice but Summon for the fellowship. The table therefore names both.
        foreach (var (kind, place, friend) in new[] { (0, "Defence", "Summon"), (1, "Summon", "Defence"),
            (2, "Tombstone", "ConquestCompetition") })
        {
            yield return Exactly("ContentPlayCharge", new(BallSuper: -pay.prices.extra_play_ball_super),
                $"Daily{place}PlayCharge 1", null, ("kind", kind));
            yield return Exactly("ContentSuperDiceUp", new(BallSuper: -pay.prices.extra_play_ball_super),
                $"{place}SuperUP 1", null, ("kind", kind));
            // All three experience values are set high, so the first level is reached whichever
            // one the kind selects.
            yield return Exactly("FellowshipReward", new(Things: 1), $"Fellowship{friend}Lv 1", account =>
            {
                account.Records.FellowshipSummonExp = 9999;
                account.Records.FellowshipDefenceExp = 9999;
                account.Records.FellowshipConquestCompetitionExp = 9999;
            }, ("kind", kind));
        }
        // The price is per hour left, and a started hour counts in full: 10 chips for Legendary,
        // so 7200 seconds cost 20 and 1 second costs 10; 20 chips for Super, so 24 hours cost 480.
        // With no time left it is free. The counter holds the id of the mod and falls to 0, hence
        // the change of minus that id.
        foreach (var (rank, seconds, chips) in new[] { (Rarity.Legendary, 7200, 20), (Rarity.Legendary, 1, 10),
            (Rarity.Super, 86_400, 480),
            (Rarity.Super, 0, 0) })
            yield return Exactly("TombstoneDetoxMod", new(Chip: -chips, Things: 1),
                $"TombstoneDecryption{(rank == Rarity.Super ? "Super" : "Legendary")}ID -{Mod(rank)}",
                account =>
                    new ModDecryptionSlots(account.Tombstone)[rank] = (Mod(rank),
                        new DateTimeOffset(now).ToUnixTimeSeconds() + seconds),
                ("rank", rank));
        yield return Exactly("LeagueLineupAnalysis", new(-1000), "", null,
            ("nickname", Content.Bots.All.First(bot => bot.lineup.Length == 5).nickname));

        // Both battles are started with and without the pass, from otherwise equal accounts, so
        // the fee of 1000 or 2200 gold can only vanish because of the pass.
        foreach (bool hasPass in (bool[])[false, true])
        {
            void Play(Account account)
            {
                if (hasPass) account.AddPass(1, now);
                (account.League.Tries, account.Records.TotalDefenceRound) = (5, 13);
            }
            yield return Exactly("LeagueStart", new(hasPass ? 0 : -1000), "League.Tries 1", Play);
            yield return Exactly("DefenceStart", new(hasPass ? 0 : -2200), "DailyDefencePlay 1", Play);
        }
        // Distance 0 calls the hero back: hero and hours return to 0 and the sums don't change, so
        // nothing is refunded.
        yield return Exactly("HeroExplorationStart", default, $"exploration_hero -{hero} exploration_hour -8",
            account => (account.Work.exploration_hero[0], account.Work.exploration_hour[0]) = (hero, 8),
            ("hero_id", hero), ("distance", 0));
        foreach (int hours in pay.exploration.hours)
        {
            // The targets of the assignment are evaluated from left to right, so the hero is added
            // before GetHero looks for it.
            void Grow(Account account) =>
                (account.AddHero(strangers[0], Content).r, account.GetHero(strangers[0]).t) = (30, 30);
            yield return Exactly("HeroExplorationStart", new(-pay.exploration.price_per_hour * hours),
                $"exploration_hero {strangers[0]} exploration_hour {hours}", Grow, ("hero_id", strangers[0]),
                ("distance", hours));
            // The same journey while the hunt is running, which charges price_in_hunt for each
            // hour instead of price_per_hour.
            yield return Exactly("HeroExplorationStart", new(-pay.exploration.price_in_hunt * hours),
                $"exploration_hero {strangers[0]} exploration_hour {hours}", Running(EVENT_KIND.TRESURE_HUNT, Grow),
                ("hero_id", strangers[0]), ("distance", hours));
        }

        // These event rewards are paid at once. The others come by mail.
        foreach (var (stage, change) in new[] { (1, new Amounts(5000)), (2, new(Chip: 50)), (3, new(Ball: 50)),
            (4, new(BallSuper: 1)),
            (15, new(BallSuper: 1)) })
            yield return Exactly("EventWorldClearPresent", change, "RewardedStages 1",
                Running(EVENT_KIND.JPN_WORLD_CLEAR, TellAll), ("id", stage));
        yield return Between("EventFoolsDayBox", new(Things: 1), new(4000, 40, Things: 3), "",
            Running(EVENT_KIND.APRIL_FOOL));
        // One bingo uses up both patches. The lower bound is zero because the prize may leave all
        // five sums as they are.
        yield return Between("EventBingoReward", default, new(5000, 20), "Bingo.Sewn 1 Bingo.Used 2",
            Running(EVENT_KIND.BINGO, account => account.Events.Bingo.Patches = 2));
        // The request counts places from 1 and the reward table from 0, hence place - 1.
        foreach (var (place, points) in new[] { (1, 100), (2, 500), (3, 1000) })
            yield return Exactly("TreasureHuntReward", Sum(EVENT_KIND.TRESURE_HUNT, place - 1), "Dug 1",
                Running(EVENT_KIND.TRESURE_HUNT, account => account.Today.TreasurePoints = points), ("idx", place));
        // Two pieces are bought at once. The first three wares cost 100 each and the others 2000,
        // so 200 or 4000 are used, and the reward is counted twice.
        for (int ware = 0; ware < 6; ware++)
            yield return Exactly("JoesDealReward", Sum(EVENT_KIND.JOE_TRADE, ware, times: 2),
                $"JoeTrade.Bought 2 JoeTrade.Used {(ware < 3 ? 200 : 4000)}",
                Running(EVENT_KIND.JOE_TRADE, account => account.Events.JoeTrade.Spent = 1_000_000), ("idx", ware + 1),
                ("count", 2));
        yield return Exactly("EventSurveillanceRobotReward", Sum(EVENT_KIND.MONITORING_ROBOT, 0),
            "MonitoringRobot.Taken 1",
            Running(EVENT_KIND.MONITORING_ROBOT, account => account.Events.MonitoringRobot.Seconds = 600));
        // The second parcel costs 3 points and the others 1. The account has exactly 3, so the
        // dearest one is just affordable.
        foreach (int place in (int[])[0, 1, 2, 3])
            yield return Exactly("EventWordExchange", Sum(EVENT_KIND.WORD, place),
                $"Words.Parcels 1 Words.Points -{(place == 1 ? 3 : 1)}",
                Running(EVENT_KIND.WORD, account => account.Events.Words.Points = 3), ("index", place));
        // In the reward table the completed words stand at places 10 to 12, apart from the parcels
        // at 0 to 3.
        foreach (int word in (int[])[0, 1, 2])
            yield return Exactly("EventWordCompletion", Sum(EVENT_KIND.WORD, 10 + word), "Words.Rewarded 1",
                Running(EVENT_KIND.WORD, account => account.Events.Words.Parcels = 20), ("index", word));
        yield return Exactly("EventFoolsDayDazo", Sum(EVENT_KIND.APRIL_FOOL, 0), "FoolsDay.Battles.IsTaken 1",
            Running(EVENT_KIND.APRIL_FOOL,
                account => account.Events.FoolsDay.Battles = new() { Kind = 1, Played = 5 }));
        foreach (int place in (int[])[0, 1, 2, 3])
            yield return Exactly("EventPlayPointExchange", Sum(EVENT_KIND.JPN_WORD, place),
                $"JpnWords.Parcels 1 JpnWords.Points -{(place == 1 ? 3 : 1)}",
                Running(EVENT_KIND.JPN_WORD, account => account.Events.JpnWords.Points = 3), ("index", place));
        foreach (int word in (int[])[0, 1, 2])
            yield return Exactly("EventPlayPointCompletion", Sum(EVENT_KIND.JPN_WORD, 10 + word), "JpnWords.Rewarded 1",
                Running(EVENT_KIND.JPN_WORD, account => account.Events.JpnWords.Parcels = 20), ("index", word));
        // The same reward as in the test of both ends, here with free dice and wide bounds.
        yield return Between("StageReward", default, new(2000 * 5, 20 * 5, Things: 3), "Stages.stage_reward 1", TellAll,
            ("stage_id", 5));
        yield return Exactly("TreasureShipTrade", new(BallSuper: -5, Things: 1),
            "TreasureShip.Dealt 1 TreasureShip.Points -200", account =>
        {
            account.TreasureShip.Deals = 1;
            account.TreasureShip.Points = 200;
            account.TreasureShip.DealEnds = now.AddDays(1);
        }, ("id", Content.Events.ship.holds[0].trade_mod));

        // Puts each stage one past its last page, the state in which its reward can be collected.
        void TellAll(Account account) =>
            account.Stages.ForEach(stage => stage.stage_now = Content.Stages[stage.id].Pages + 1);
    }

    /// <summary>A value of the table "event_reward".</summary>
    Amounts Sum(EVENT_KIND kind, int place, int times = 1)
    {
        var rewards = Content.Rewards[(kind, place)].ToList();
        // Adds the counts of the rows with one of these kinds. Rows of any other kind, such as a
        // hero, don't enter the amounts.
        int Of(params string[] kinds) => times * rewards.Where(one => kinds.Contains(one.Kind)).Sum(one => one.Count);
        return new(Of("gold"), Of("chip"), Of("ball"), Of("ball_super"), Of("mod", "item", "spray"));
    }

    /// <returns>Description of the error, or null.</returns>
    string? Check(Case one, string fresh)
    {
        // Old letters would otherwise be collected below and counted as pay for this request.
        ChangeMail(mail => mail.Clear());
        // The balances are high enough for the prices in the cases. Given runs last, so it can
        // override them.
        var prepared = Reset(fresh, account =>
        {
            account.Gold = 1_000_000;
            account.Chip = 10_000;
            account.Ball = 5_000;
            account.BallSuper = 500;
            one.Given?.Invoke(account);
        });
        // Measured after the preparation, so that only the request itself counts as a change.
        var (before, counted) = (Amounts.Of(prepared), AccountNumbers.Read(prepared));
        Dice.FixedResult = one.Throw;
        var reply = Player.Ask($"Game/{one.Request}", one.Fields);
        // Frees the dice at once, so that the fixed throw doesn't reach collecting the mail or the
        // next case.
        Dice.FixedResult = null;
        // Read before the mail is collected, since the totals in the reply can't include letters
        // that are still unopened.
        var now = ReadAccount();
        var paid = Amounts.Of(now);
        if (reply["t_gold"] is { } gold
            && ((int)gold, (int)reply["t_chip"]!, (int)reply["t_ball"]!, (int)reply["t_ball_super"]!)
                != (paid.Gold, paid.Chip, paid.Ball, paid.BallSuper))
        {
            return $"{one.Request}: the reply names other totals than the account has";
        }
        // The counters are compared before the mail is collected, so those that collecting would
        // raise don't have to be in the expected text.
        if (AccountNumbers.DescribeChanges(counted, AccountNumbers.Read(now)) is var counts && counts != one.Counts)
            return $"{one.Request} {string.Join(' ', one.Fields)} counts '{counts}' instead of '{one.Counts}'";
        // A reply tells by fields ending in "_message" whether a reward went to the mail, either
        // as one bool or as a list. A list of false and true counts as mailed.
        bool[] mailed = [.. reply.AsObject().Where(part => part.Key.EndsWith("_message", StringComparison.Ordinal))
            .SelectMany(part => part.Value is JsonArray all ? all.AsEnumerable() : new[] { part.Value })
            .Select(part => (bool)part!)];
        // Checked only if the reply has such fields, and before MessageRecvAll below takes the
        // letters.
        if (mailed.Length > 0 && mailed.Contains(true) != ReadMail().Count > 0)
            return $"{one.Request}: the reply is wrong about the mail";
        // Brings rewards sent by mail into the account, so a case needn't say which way a reward
        // arrives.
        Player.Ask("Game/MessageRecvAll");
        int[] change = [.. Amounts.Of(ReadAccount()).All.Zip(before.All, (after, was) => after - was)];
        // Without Most, Least is also the upper bound, which leaves one permitted value for each
        // sum.
        bool isRight = change.Zip(one.Least.All, (is_, least) => is_ >= least).All(fits => fits)
            && change.Zip((one.Most ?? one.Least).All, (is_, most) => is_ <= most).All(fits => fits);
        return isRight ? null
            : $"{one.Request} {string.Join(' ', one.Fields)} {one.Throw}: {string.Join(' ', change)} instead of {one.Least} {one.Most}, {reply}";
    }
}
