/*
 * Tests events, attendance, daily missions and the treasure ship by moving the account through its
 * days. Come sets the clock to a day counted from the constant first and sends the visit that
 * brings the account up to that day; Ask and Error then send requests, and Change sets up progress
 * that would take long to earn. Some tests skip the server and call the rules on an account
 * directly. Rewards mostly arrive as letters, so tests compare the mail before and after. Days
 * within a test must rise.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class EventTests : ServerBed
{
    static readonly DateTime first = new(2026, 5, 4);

    /// <summary>Logs the player in on a day of the account. The first day is 0.</summary>
    JsonNode Come(int day, int hours = 1)
    {
        // A second visit on the same day needs a later hour, which is why callers pass 2 or more
        // for it.
        Time.Reach(first.AddDays(day).AddHours(hours));
        return Ask("TimeUpdate", ("EMPTY", ""));
    }

    JsonNode Ask(string what, params (string, object)[] fields) => Player.Ask($"Game/{what}", fields);

    /// <summary>
    /// Gives null if the request succeeded. It is sent either way, so a successful call also spends
    /// and pays.
    /// </summary>
    string? Error(string what, params (string, object)[] fields) => (string?)Ask(what, fields)["E"];

    [Test]
    public void Events_follow_their_schedule_and_repeat_after_eight_weeks()
    {
        var events = Content.Events;
        var begun = DateOnly.FromDateTime(first);
        // Sorted, so that the order of the schedule does not matter to the comparisons.
        EVENT_KIND[] On(int day) => [.. events.Running(begun, begun.AddDays(day)).Select(run => run.Kind).Order()];
        Assert.That(Enumerable.Range(0, 56).Select(day => On(day).Length), Is.All.InRange(1, 3));
        Assert.That(On(0), Is.EqualTo((EVENT_KIND[])[EVENT_KIND.JPN_WORD, EVENT_KIND.JPN_WORLD_CLEAR]));
        Assert.That((On(21), On(42), On(49)),
            Is.EqualTo(((EVENT_KIND[])[EVENT_KIND.STRATEGY, EVENT_KIND.JOE_TRADE, EVENT_KIND.JPN_WORLD_CLEAR],
                (EVENT_KIND[])[EVENT_KIND.WORD, EVENT_KIND.TRESURE_HUNT],
                (EVENT_KIND[])[EVENT_KIND.APRIL_FOOL, EVENT_KIND.TRESURE_HUNT])));
        // Days 56 to 111 must have the same events as days 0 to 55.
        Assert.That(Enumerable.Range(0, 56).Select(On), Is.EqualTo(Enumerable.Range(56, 56).Select(On)));
    }

    [Test]
    public void Attendance_pays_once_a_day_and_gives_a_mod_instead_of_an_owned_hero()
    {
        Change(account => account.AddHero(51, Content));
        for (int day = 0; day < 14; day++)
        {
            var today = Come(day);
            // Day 9 is step 9 % 7 + 1 = 3 of week 9 / 7 + 1 = 2. The flag is false on the first
            // visit of a day, which pays, and true on the second; the second visit is made inside
            // this tuple, after the first.
            Assert.That(((int)today["a_c"]!, (int)today["a_w_c"]!, (bool)today["a_r"]!, (bool)Come(day, 2)["a_r"]!),
                Is.EqualTo((day % 7 + 1, day / 7 + 1, false, true)), $"day {day}");
            if (day == 6)
                Assert.That((ReadMail()[^1].ball_super, ReadAccount().PassEnd > first.AddDays(6)),
                    Is.EqualTo((5, true)));
        }
        var letters = ReadMail().Where(letter => letter.kind == 8).ToList();
        // Fourteen days give fourteen letters, although each day was visited twice. The last one
        // would bring hero 51, whom the account was given above, and so has mod 104 and no hero.
        Assert.That((letters.Count, letters[0].gold, letters[^1].hero_id, letters[^1].super_mod_id),
            Is.EqualTo((14, 3000, 0, 104)), "a mod replaces a hero that the player owns");
    }

    [Test]
    public void Each_day_of_attendance_pays_its_reward_and_another_with_a_pass()
    {
        Change(account => account.AddPass(30, first));
        var pay = Content.Events.attendance;
        for (int day = 0; day < 7; day++)
        {
            int known = ReadMail().Count;
            Come(day);
            // Skips the letters that were there before the visit; new ones stand at the end of the
            // mail.
            var letters = ReadMail().Skip(known).Where(letter => letter.kind == (int)RewardPlace.Attendance)
                .ToList();
            // With a pass, each visit brings two letters, the day's own and then that of the pass.
            // A reward of the kind "week" stands for the super balls of the first week.
            Assert.That(letters.Select(letter => (letter.gold, letter.chip, letter.ball, letter.ball_super)),
                Is.EqualTo(new[] { pay.days[day], pay.super_pass[day] }
                .Select(one =>
                    (Of(one, "gold"), Of(one, "chip"), Of(one, "ball"),
                        one.kind == "week" ? pay.weeks[0].value : Of(one, "ball_super")))), $"day {day}");
        }
        // The 30 days of the pass have become 31, because the week of attendance adds a day.
        Assert.That((ReadAccount().PassEnd, ReadAccount().School.TotalAttendance), Is.EqualTo((first.AddDays(31), 7)));

        static int Of(EventSchedule.AttendanceDayReward one, string kind) => one.kind == kind ? one.value : 0;
    }

    [Test]
    public void Attendance_starts_only_after_the_tutorial()
    {
        Change(account => account.DueStep = 1);
        // The nullable casts turn a field that is absent from the reply into null, which is what
        // the second visit during the tutorial must give.
        Assert.That(((bool?)Come(0)["a_r"], (bool?)Come(0, 2)["a_r"]), Is.EqualTo(((bool?)false, (bool?)null)));
        Change(account => account.DueStep = 0);
        Assert.That(((bool?)Come(0, 3)["a_r"], ReadMail().Count(letter => letter.kind == 8)),
            Is.EqualTo(((bool?)true, 1)));
    }

    [Test]
    public void Event_letters_cost_points_and_each_complete_word_pays_once()
    {
        int before = ReadMail().Sum(letter => letter.chip);
        Come(0);
        for (int i = 0; i < 6; i++) Change(account => account.Events.Count(EventBattleKind.World));
        // Six battles give a single point, too little for the exchange. The last request belongs
        // to the other word event, which is not running on day 0, hence "48".
        Assert.That(
            (ReadAccount().Events.JpnWords.Points, Error("EventPlayPointExchange", ("index", 1)),
                Error("EventPlayPointCompletion", ("index", 0)),
                Error("EventWordExchange", ("index", 0))),
            Is.EqualTo((1, "49", "14", "48")));
        Change(account => account.Events.JpnWords.Points = 7);
        for (int i = 0; i < 7; i++) Assert.That(Error("EventPlayPointExchange", ("index", 2)), Is.Null);
        // The order matters: the first request pays, the second finds the word already paid, and
        // the third names a word that does not exist.
        Assert.That((Error("EventPlayPointCompletion", ("index", 0)), Error("EventPlayPointCompletion", ("index", 0)),
            Error("EventPlayPointCompletion", ("index", 9))),
            Is.EqualTo(((string?)null, "13", "1")));
        Assert.That((ReadMail().Sum(letter => letter.chip) - before, ReadMail()[^1].ball_super),
            Is.EqualTo((210, 2)));
        Come(14);
        // On day 14 the event is over, so the exchange that worked before is refused like one of
        // an event that is not running.
        Assert.That(Error("EventPlayPointExchange", ("index", 2)), Is.EqualTo("48"));
    }

    [Test]
    public void Monitoring_robot_counts_time_online_and_pays_all_due_rewards_at_once()
    {
        Come(7);
        // Only the time between these contacts counts: 20 and 4 minutes make 24. The hour since
        // the visit at 1:00 is too long a gap, the 16 minutes before 2:40 end in a new sign-in,
        // and the hours until 9:00 are again too long.
        foreach (int minute in (int[])[0, 20, 24]) // A running game contacts the server every 20 minutes.
        {
            Time.Reach(first.AddDays(7).AddHours(2).AddMinutes(minute));
            Ask("SessionCheck");
        }
        Time.Reach(first.AddDays(7).AddHours(2).AddMinutes(40));
        Player.SignIn(); // The game was closed in the meantime.
        Time.Reach(first.AddDays(7).AddHours(9)); // The machine was asleep.
        Assert.That((int)Ask("EventSurveillanceRobot")["time"]! / 60, Is.EqualTo(24));
        // Two rewards are due and are paid by one request, so the next one finds nothing.
        Assert.That(((int)Ask("EventSurveillanceRobotReward")["reward"]!, Error("EventSurveillanceRobotReward")),
            Is.EqualTo((2, "14")));
        Assert.That((ReadMail()[^1].gold, ReadMail()[^1].ball), Is.EqualTo((2000, 20)));
    }

    [Test]
    public void Bingo_fields_open_one_by_one_and_a_complete_card_is_replaced()
    {
        Come(28);
        Change(account => account.Events.Bingo.Patches = 20);
        int mail = ReadMail().Count, lines = 0;
        var card = Ask("EventBingoMain");
        Assert.That(
            ((string)card["complete"]!, (string)card["blank_reward_kind"]!, (string)card["blank_reward_value"]!),
            Is.EqualTo(("0", "g,c,g,c,g,c,g,c,g", "2000,15,3000,20,5000,20,3000,15,2000")));
        for (int i = 0; i < 9; i++)
        {
            var field = Ask("EventBingoReward");
            // One cell can complete several lines or none. An empty text must count as no line, so
            // empty entries are removed.
            lines += ((string)field["reward"]!).Split(',', StringSplitOptions.RemoveEmptyEntries).Length;
            // The account stores cells from 0, while the game is told numbers from 1.
            Assert.That((string?)field["blank"], Is.EqualTo($"{ReadAccount().Events.Bingo.Sewn[^1] + 1}"));
        }
        // Nine cells and six lines give 15 letters. The full card refuses a further cell until
        // EventBingoMain deals a new one.
        Assert.That((lines, ReadMail().Count - mail, Error("EventBingoReward")), Is.EqualTo((6, 15, "34")));
        var gifts = ReadMail().Skip(mail).ToList();
        // The cells alone give 2000 + 3000 + 5000 + 3000 + 2000 = 15,000 gold and 15 + 20 + 20 +
        // 15 = 70 chips; the rest comes from the lines. The highest spray number is that of the
        // only spray, as other letters hold none.
        Assert.That(
            (gifts.Sum(letter => letter.gold), gifts.Sum(letter => letter.chip),
                gifts.Sum(letter => letter.legendary_mod_count), gifts.Sum(letter => letter.rare_mod_count),
                gifts.Sum(letter => letter.legendary_item_count), gifts.Sum(letter => letter.spray_count),
                Content.SprayRanks[gifts.Max(letter => letter.spray_id)]),
            Is.EqualTo((15_000 + 10_000, 70 + 100, 1, 3, 1, 1, 0)), "nine cells and six lines");
        var next = Ask("EventBingoMain");
        Assert.That(((string)next["line_reward"]!, (string)next["blank"]!, (int)next["use_point"]!),
            Is.EqualTo(("7,8,9,10,11,12", "N,N,N,N,N,N,N,N,N", 18)));
        Assert.That(Error("EventBingoReward"), Is.Null);
        // Nine cells have used 18 points, so a cell costs 2. Of the 20 points, 2 were left for a
        // tenth cell and none for an eleventh.
        Assert.That(Error("EventBingoReward"), Is.EqualTo("49"));
    }

    [Test]
    public void Spent_gold_gives_trade_points_and_limited_goods_run_out()
    {
        Come(21);
        Change(account => (account.Gold, _) = (5_000_000, 0));
        Change(account => account.Pay(gold: 4_500_050));
        // Each 100 gold spent give a point, and the remaining 50 give none.
        Assert.That((int)Ask("JoesDealMain")["point"]!, Is.EqualTo(45_000));
        // The tuple runs from left to right: 21 pieces exceed the limit, 20 use it up, and one
        // more is refused. A negative count is an invalid request.
        Assert.That(
            (Error("JoesDealReward", ("idx", 6), ("count", 21)), Error("JoesDealReward", ("idx", 6), ("count", 20)),
                Error("JoesDealReward", ("idx", 6), ("count", 1)), Error("JoesDealReward", ("idx", 1), ("count", -1))),
            Is.EqualTo(("49", (string?)null, "49", "1")));
        // Twenty pieces at 2000 points each leave 45,000 - 40,000 = 5000.
        Assert.That((ReadMail()[^1].ball_super, (int)Ask("JoesDealMain")["point"]!), Is.EqualTo((20, 5000)));
        Change(account => account.Events.JoeTrade.Bought = [1, 2, 3, 4, 5, 6]);
        Assert.That(((string[])["idx4", "idx5", "idx6"]).Select(ware => (int)Ask("JoesDealMain")[ware]!),
            Is.EqualTo(new[] { 4, 5, 6 }), "only these run out");
    }

    [Test]
    public void Hundred_mods_bought_at_once_are_delivered_and_available_rewards_are_reported()
    {
        Come(21);
        Change(account => account.Events.JoeTrade.Spent = 1_000_000);
        Assert.That(Come(21, 2)["event_ripe"], Is.Not.Null.And.Property("Count").Zero,
            "the trade is reported only on its last days, because players may be saving points");
        Assert.That(Error("JoesDealReward", ("idx", 1), ("count", 100)), Is.Null);
        // Bought goods arrive by letter and reach the account's mods only when the letters are
        // received.
        Player.Ask("Game/MessageRecvAll", ("EMPTY", ""));
        Assert.That(ReadAccount().Mods.Values.Sum(), Is.GreaterThanOrEqualTo(100));
        // Earns between two visits of the same day: the first brings the account to that day, and
        // the second reports the rewards that are now available.
        int[] Ripe(int day, Action<Account> earn)
        {
            Come(day);
            Change(earn);
            return [.. Come(day, 2)["event_ripe"]!.AsArray().Select(kind => (int)kind!)];
        }
        Change(account => account.Events.JoeTrade.Spent += 1_000_000);
        // Nothing is earned for the bingo here, since visits alone give points for it.
        Assert.That(Ripe(33, _ => { }), Does.Contain((int)EVENT_KIND.JOE_TRADE).And.Contain((int)EVENT_KIND.BINGO));
        Assert.That(Ripe(44, account => account.Today.TreasurePoints = 500),
            Does.Contain((int)EVENT_KIND.TRESURE_HUNT));
        // Day 64 is day 8 of the second round of the schedule, when the robot runs again.
        Assert.That(Ripe(56 + 8, account => account.Events.MonitoringRobot.Seconds = 700),
            Does.Contain((int)EVENT_KIND.MONITORING_ROBOT));
    }

    [Test]
    public void Treasure_ship_can_be_emptied_and_the_next_one_comes_with_the_next_visit()
    {
        // There is no ship to draw from until TreasureShipMain has been asked for one.
        Assert.That(Error("TreasureShipDraw"), Is.EqualTo("34"));
        var ship = Ask("TreasureShipMain");
        var net = Ask("TreasureShipDrawList")["list"]!.AsArray();
        int pieces = net.Sum(prize => (int)prize!["c"]!);
        // A draw costs 100 balls, so this pays for exactly as many draws as the ship has pieces.
        Change(account => account.Ball = 100 * pieces);
        for (int i = 0; i < pieces; i++) Assert.That((string?)Ask("TreasureShipDraw")["kind"], Is.Not.Null);
        Assert.That(
            (ReadAccount().Ball, Error("TreasureShipDraw"), ReadAccount().Mods[107], ReadAccount().TreasureShip.Points),
            Is.EqualTo((0, "34", 1, pieces)));
        var next = Ask("TreasureShipMain");
        using (var store = new AccountStore(Path))
            Assert.That(
                store.RunTransaction(() => store.Chat.GetSince(first)).CountBy(entry => entry.Kind)
                    .OrderBy(pair => pair.Key), Is.EqualTo(new Dictionary<ChatEntry.ChatEntryKind, int>
            {
                [ChatEntry.ChatEntryKind.ShipDraw] = net.Take(3).Sum(prize => (int)prize!["m_c"]!),
                [ChatEntry.ChatEntryKind.ShipRefresh] = 1,
            }), "the chat hears of the three best prizes and of the next ship");
        // The emptied ship is followed by the next position, but the mod on offer stays, as its
        // seven days have not passed.
        Assert.That(((int)next["pos"]!, (int)next["trade_id"]!),
            Is.EqualTo(((int)ship["pos"]! + 1, (int)ship["trade_id"]!)));
        Assert.That(Error("TreasureShipDraw"), Is.EqualTo("27"), "the player has no ball left");
        Change(account => (account.TreasureShip.Points, account.BallSuper) = (250, 9));
        Assert.That(Error("TreasureShipTrade", ("id", (int)next["trade_id"]! + 1)), Is.EqualTo("34"),
            "another mod than the offered one");
        var trade = Ask("TreasureShipTrade", ("id", next["trade_id"]!));
        // The trade takes 200 of 250 points and 5 of 9 super balls. A second one is refused
        // because this offer was already taken.
        Assert.That(
            ((int)trade["t_ball_super"]!, ReadAccount().TreasureShip.Points,
                Error("TreasureShipTrade", ("id", next["trade_id"]!))), Is.EqualTo((4, 50, "35")));
    }

    [Test]
    public void Treasure_ship_changes_its_prizes_after_three_days_and_its_offer_after_seven()
    {
        var (holds, begun) = (Content.Events.ship.holds, first.AddDays(1));
        Time.Reach(begun);
        Assert.That(Ship(), Is.EqualTo((0, 3 * 86_400, holds[0].trade_mod, 7 * 86_400, false)));
        Change(account => (account.TreasureShip.Dealt, account.TreasureShip.Left) = (true, [1]));
        Time.Reach(begun.AddDays(3).AddSeconds(-1));
        // One second before the change, 1 second is left for the prizes and 7 - 3 = 4 days and a
        // second for the offer.
        Assert.That(Ship(), Is.EqualTo((0, 1, holds[0].trade_mod, 4 * 86_400 + 1, true)));
        Time.Reach(begun.AddDays(3));
        Assert.That(Ship(), Is.EqualTo((1, 3 * 86_400, holds[0].trade_mod, 4 * 86_400, true)));
        Time.Reach(begun.AddDays(7));
        // The prizes were due on the sixth day, but nobody came. They change once at this visit
        // and get three full days from it, and the new offer may be traded again.
        Assert.That(Ship(), Is.EqualTo((2, 3 * 86_400, holds[1].trade_mod, 7 * 86_400, false)));

        (int, int, int, int, bool) Ship() => Ask("TreasureShipMain") is var ship
            ? ((int)ship["pos"]!, (int)ship["draw_time"]!, (int)ship["trade_id"]!, (int)ship["trade_time"]!,
                (bool)ship["is_trade"]!) : default;
    }

    [TestCase(0)]
    [TestCase(1)]
    [TestCase(6)]
    [TestCase(15)]
    public void Daily_missions_ask_only_for_what_a_player_has_reached(int stages)
    {
        var (account, day) = (ReadAccount(), DateOnly.FromDateTime(first));
        foreach (var stage in account.Stages.Take(stages)) stage.stage_now = 2;
        // Each day begins with fresh progress, so the draws do not depend on one another. Three
        // hundred days are enough for each permitted mission to turn up.
        var days = Enumerable.Range(0, 300)
            .Select(i => DailyProgress.BeginOrContinue([new()], day.AddDays(i), account, Content).Missions).ToList();
        // A player who has reached no stage is treated like one at stage 1, so that there are
        // missions from the first day on.
        Assert.That(days.SelectMany(missions => missions).Distinct(),
            Is.EquivalentTo(
                Content.Goals.missions.Where(mission => mission.from_stage <= Math.Max(1, stages))
                    .Select(mission => mission.id)));
        // Slots are numbered from 1 in the content and from 0 in the list: the mission at index 0
        // must have slot 1.
        Assert.That(
            days.SelectMany(missions =>
                missions.Select((id, slot) => Content.Goals.missions.First(mission => mission.id == id).slot - slot)),
                Is.All.EqualTo(1));
    }

    [Test]
    public void Hero_of_the_day_is_the_next_missing_one_and_then_changes_daily()
    {
        var account = ReadAccount();
        var day = DateOnly.FromDateTime(first);
        var order = Content.Economy.today_hero.order;
        account.Heroes.Clear();
        // Asks for the same day each time; only the growing collection moves the choice on to the
        // next hero in the order.
        foreach (int hero in order)
        {
            Assert.That(Of(0), Is.EqualTo(hero));
            account.AddHero(hero, Content);
        }
        // Now that no hero is missing, as many successive days as there are heroes must show each
        // of them once.
        Assert.That(Enumerable.Range(0, order.Length).Select(Of).Distinct().Count(), Is.EqualTo(order.Length));

        int Of(int days) => DailyProgress.BeginOrContinue([new()], day.AddDays(days), account, Content).Hero;
    }

    [Test]
    public void Five_battles_of_the_event_kind_pay_their_present_once()
    {
        Come(14);
        Assert.That(Error("EventDazoPresent"), Is.EqualTo("14"));
        // The kind differs between accounts, so the test reads which battles this one has to
        // fight.
        var kind = (EventBattleKind)ReadAccount().Events.DrumPresent.Kind;
        for (int i = 0; i < 5; i++) Change(account => account.Events.Count(kind));
        var present = Ask("EventDazoPresent");
        Assert.That(
            (present["result"]!.AsArray().Count, present["r_mod"]!.AsArray().Sum(node => (int)node!["count"]!),
                ReadAccount().Mods.Values.Sum(), Error("EventDazoPresent")), Is.EqualTo((5, 15, 15, "13")));
        Come(49);
        var box = Ask("EventFoolsDayBox");
        Assert.That(
            (box.AsObject().Count(pair => pair.Key.StartsWith("r_", StringComparison.Ordinal)), (int)box["time"]!,
                Error("EventFoolsDayBox")), Is.EqualTo((3, 6 * 3600, "14")));
        // The box was opened at 1:00 and needs six hours, so at 8:00 it opens again.
        Come(49, 8);
        Assert.That(Error("EventFoolsDayBox"), Is.Null);
    }

    [Test]
    public void Event_asks_only_for_battles_of_a_kind_that_the_player_has_fought()
    {
        var begun = new DateTime(2026, 5, 4);
        foreach (var (league, summon, kinds) in new (int, int, EventBattleKind[])[] { (0, 0, [EventBattleKind.World]),
            (1, 0, [EventBattleKind.World, EventBattleKind.League]),
            (0, 1, [EventBattleKind.World, EventBattleKind.Summon]) })
            Assert.That(Enumerable.Range(1, 6).Select(id =>
            {
                // Six accounts that differ only in Id must among them get each kind the player has
                // fought, and no other. World battles are asked for even without any record.
                var account = AccountFactory.Of("Momo", "", begun, Content);
                account.Id = id;
                account.Records.TotalLeague = league;
                account.Records.TotalSummon = summon;
                account.Events.BeginDay(account, DateOnly.FromDateTime(begun).AddDays(14), Content);
                return (EventBattleKind)account.Events.DrumPresent.Kind;
            }).Distinct(), Is.EquivalentTo(kinds));
    }

    [TestCase(new[] { 0, 3, 6 }, 1)]
    [TestCase(new[] { 2, 5, 8, 0, 1 }, 3)]
    [TestCase(new[] { 0, 1, 2, 4 }, 4)]
    [TestCase(new[] { 6, 7, 8 }, 6)]
    public void Bingo_lines_are_numbered_by_columns_and_then_by_rows(int[] fields, int line) =>
        Assert.That(new BingoProgress { Sewn = [.. fields] }.GetCompleteLines(), Does.Contain(line));

    [Test]
    public void Attendance_rewards_of_the_week_begin_again_after_the_last_one()
    {
        var pay = Content.Events.attendance;
        // Puts the account at the end of the last week, with the repeated rewards on show. The
        // next visit starts a new round, which must show the rewards of the first round again.
        Change(account =>
        {
            account.Attendance.Week = pay.weeks.Length;
            account.Attendance.Step = 7;
            account.Attendance.Doors = [.. pay.again];
        });
        var door = Come(1)["a_w_l"]!.AsArray();
        Assert.That(door.Select(node => (int)node!["value"]!), Is.EqualTo(pay.weeks.Select(week => week.value)));
    }

    [Test]
    public void Attendance_goes_on_showing_what_earlier_weeks_have_paid()
    {
        var pay = Content.Events.attendance;
        Change(account =>
        {
            account.Attendance.Week = 1;
            account.Attendance.Step = 7;
            account.Attendance.Doors = [pay.again[0], .. pay.weeks[1..]];
        });
        // The visit begins the second week. The first place must keep the repeated reward that was
        // paid there, not the ordinary one of that week.
        Assert.That((int)Come(1)["a_w_l"]![0]!["value"]!, Is.EqualTo(pay.again[0].value));
    }

    /// <summary>
    /// The last second lies just before the next event day: one event covers days 0 to 13, the
    /// other days 0 to 27.
    /// </summary>
    [Test]
    public void Game_is_told_the_first_and_the_last_second_of_each_event() =>
        Assert.That(Come(1)["event_list"]!.AsArray().Select(node => $"{node!["id"]} {node["s_t"]} {node["e_t"]}"),
            Is.EquivalentTo(
                (string[])["8 2026-05-04 00:00:00 2026-05-17 23:59:59", "9 2026-05-04 00:00:00 2026-05-31 23:59:59"]));

    [Test]
    public void Treasure_hunt_shows_which_places_were_dug()
    {
        Come(42);
        Assert.That((int)Ask("TreasureHuntMain")["point"]!, Is.Zero);
        // Places are stored from 0 and told from 1, so 0 and 2 appear as reward1 and reward3.
        Change(account => (account.Events.Dug, account.Today.TreasurePoints) = ([0, 2], 77));
        Assert.That(
            ((string[])["point", "reward1", "reward2", "reward3"]).Select(name => $"{Ask("TreasureHuntMain")[name]}"),
            Is.EqualTo((string[])["77", "true", "false", "true"]));
    }

    /// <summary>
    /// Of the four kinds of progress, the reply may contain only the one whose event runs on that
    /// day; the other fields must be absent.
    /// </summary>
    [TestCase(0, "event_play_point_completion")]
    [TestCase(14, "event_dazo_present")]
    [TestCase(42, "event_word_completion")]
    [TestCase(49, "event_fools_day")]
    public void Game_gets_the_progress_of_running_events_only(int day, string progress)
    {
        var reply = Come(day);
        Assert.That(
            ((string[])["event_play_point_completion", "event_dazo_present", "event_word_completion",
                "event_fools_day"]).Where(name => reply[name] != null), Is.EqualTo((string[])[progress]));
    }

    [Test]
    public void Bingo_gives_points_for_visits_and_for_each_paid_mission_once()
    {
        var bingo = new BingoProgress();
        var today = new DailyProgress { MissionsPaid = [1, 0, 1],
            WorldMissions = [new() { r = true }, new(), new() { r = true }, new() { r = true }] };
        // Adding twice must not count twice: two paid missions and three paid world missions give
        // 2 + 3 = 5 points.
        for (int i = 0; i < 2; i++) bingo.AddPoints(today);
        Assert.That((bingo.Patches, bingo.GetUnspentPoints(today)), Is.EqualTo((5, 5)));
        bingo.BeginDay(new());
        // A new day adds 5 points for the visit, which makes 10. The unspent points already
        // include the mission paid today, though it has not been added yet, which makes 11.
        Assert.That((bingo.Patches, bingo.GetUnspentPoints(new() { MissionsPaid = [1] })), Is.EqualTo((10, 11)));
    }
}
