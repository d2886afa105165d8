/*
 * Shifts the server's clock, puts it right again and checks that waiting times, daily data, passes
 * and rewards survive it. Time.Off holds the shift, and default ends it. Tests that go through
 * Player send a request after each shift, mostly with Look, because stored data is corrected while
 * a request is handled. Three tests call the correcting methods directly instead, on an account, a
 * clan and a conquest party. Counted gathers what must not be lost into one text for comparison.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>The clock of the player's machine is wrong, or is corrected while the game runs.</summary>
public sealed class WrongClockTests : ServerBed
{
    static readonly TimeSpan month = TimeSpan.FromDays(30);

    /// <summary>
    /// By the clock that was set back, the battle ends before it began, and a raised Stamp does the
    /// same to the other clock. The win must still count, which shows when stage_now reaches 2.
    /// </summary>
    [Test]
    public void Battle_counts_although_the_clock_was_set_back_during_it([Values(45, 86_400)] int seconds,
        [Values] bool hasRestarted)
    {
        Player.AskEncrypted("Game/StageStart", new { stage_id = 1 });
        // The clock that nobody can set begins anew with the machine.
        if (hasRestarted) Change(account => account.Battle!.Stamp += TimeSpan.FromHours(1).Ticks);
        Time.Off = TimeSpan.FromSeconds(-seconds);
        string log =
            WorldBattleTests.Told(Content, ReadAccount().GetLineup(LineupKind.World), isWon: true, seconds: 290);
        Assert.That((int)Player.EndBattle("Game/StageEnd", log)["stage_now"]!, Is.EqualTo(2));
    }

    [Test]
    public void Waiting_time_started_while_the_clock_was_a_month_ahead_does_not_last_a_month()
    {
        Player.Ask("Game/ClanCreate", ("name", "Sesame"), ("visible", true));
        var today = Player.Ask("Game/TimeUpdate");
        Time.Off = month;
        Player.Ask("Game/TimeUpdate");
        Change(account =>
        {
            // An id outside the starters avoids a hero that the account already has. The new one
            // is last, where Heroes[^1] finds it.
            account.Heroes.Add(new() { id = Content.Heroes.Keys.Except(Content.Starters).First(), r = 50, t = 50 });
            account.Records.DailyDefencePlay = 5;
        });
        int away = ReadAccount().Heroes[^1].id;
        Player.Ask("Game/TimeBoxOpen");
        Player.Ask("Game/HeroExplorationStart", ("hero_id", away), ("distance", 1));
        Player.Ask("Game/DefenceStart");
        Player.SignIn();
        Time.Off = default;

        var now = Time.GetUtcNow().UtcDateTime;
        Assert.That((string?)Player.Ask("Game/TimeUpdate")["t_h_date"], Is.EqualTo((string?)today["t_h_date"]),
            "daily data is that of today");
        // The 5 plays belonged to the wrong day, so the count is 0 again. The box waits its usual
        // hours from now, not from a month ahead.
        Assert.That((ReadAccount().Records.DailyDefencePlay, ReadAccount().NextTimeBox),
            Is.EqualTo((0, now.AddHours(Content.Economy.time_box.hours))));
        // Error 0 means success: both the box and the exploration must be ready at the very end of
        // the box's wait.
        Time.Reach(now.AddHours(Content.Economy.time_box.hours));
        Assert.That((Player.Error("Game/TimeBoxOpen"), Player.Error("Game/HeroExplorationEnd", ("number", 1))),
            Is.EqualTo(("0", "0")));

        // An attendance time left a month ahead would not match this sign-in.
        Time.Reach(now.AddDays(3));
        Player.SignIn();
        using var store = new AccountStore(Path);
        Assert.That(store.RunTransaction(() => store.Clans.Find(clan => clan.Name == "Sesame")!.Attendance.Until),
            Is.EqualTo(now.AddDays(3)), "clan attendance continues");
    }

    [Test]
    public void Each_waiting_time_is_shortened_to_its_longest_duration()
    {
        var account = ReadAccount();
        var now = Time.GetUtcNow().UtcDateTime;
        var pay = Content.Economy;
        var ship = account.TreasureShip;
        var late = now.AddYears(1);
        var unix = new DateTimeOffset(now).ToUnixTimeSeconds();
        // The slots keep their values in account.Tombstone, so they show what WaitLimits.Check did
        // although it gets only the account. Twice the present Unix time lies decades ahead.
        var slots = new ModDecryptionSlots(account.Tombstone) { [Rarity.Legendary] = (3, unix * 2),
            [Rarity.Super] = (104, unix * 2) };
        account.NextTimeBox = late;
        account.Events.FoolsDay.BoxAt = late;
        ship.NetEnds = late;
        ship.DealEnds = late;
        account.LeftClan = late;
        account.LastHeroReview = late;
        account.LastLineupReview = late;
        account.Conquest = new(0, 0) { End = late };
        (account.Work.exploration_hour[1], account.Work.exploration_time[1]) = (8, $"{unix * 2}");
        WaitLimits.Check(account, now, Content);
        Check();
        // A correction of a minute shortens everything by a minute at most.
        WaitLimits.Check(account, now.AddMinutes(-1), Content);
        // The local Check reads this variable when it runs, so the expected ends move along:
        // NetEnds must again be 72 hours away, a minute earlier than before.
        now = now.AddMinutes(-1);
        Check();

        // The two lists match by position. Zero hours is for moments that have already happened,
        // such as LeftClan, which may not lie after now. The 1 / 3.0 is 20 minutes for
        // Conquest.End, and the 8 comes from exploration_hour.
        void Check() => Assert.That(
            new[] { account.NextTimeBox, account.Events.FoolsDay.BoxAt, ship.NetEnds, ship.DealEnds, account.LeftClan,
                account.LastHeroReview,
                account.LastLineupReview, account.Conquest.End!.Value,
                Unix(long.Parse(account.Work.exploration_time[1])),
                Unix(slots[Rarity.Legendary].Ready), Unix(slots[Rarity.Super].Ready) }
                .Select(end => (end - now).TotalHours),
            Is.EqualTo(
                new[] { pay.time_box.hours, Content.Events.box_hours, 3 * 24, 7 * 24, 0, 0, 0, 1 / 3.0, 8, 2, 24 })
                .Within(1e-6));

        static DateTime Unix(long seconds) => DateTime.UnixEpoch.AddSeconds(seconds);
    }

    [TestCase(-24 * 365, TestName = "Clock reset to an earlier year")]
    [TestCase(60, TestName = "Clock two months ahead")]
    public void One_start_with_a_wrong_clock_loses_nothing(int days)
    {
        var day = Time.GetUtcNow().UtcDateTime;
        Time.Reach(day.AddDays(29)); // The sale and the bingo are running.
        Player.SignIn();
        // The server has to set up the day and the events of this date first, or it could replace
        // the values filled in below.
        Look();
        Change(account =>
        {
            account.Today.WorldMissions[0].c = 3;
            account.Today.MissionsPaid[0] = 1;
            account.Records.DailyWorld = 4;
            account.Events.JoeTrade.Spent = 500_000;
            account.Events.Bingo.Patches = 17;
            account.Events.Bingo.Missions = 1;
            account.Today.TreasurePoints = 30;
            // These tables belong to a season and a week, so their keys must be worked out while
            // the clock is right.
            account.Points[LeagueRanking.TableOf(account.League.Season)] = 900;
            account.Points[RankingPeriod.At(Time.GetUtcNow().UtcDateTime, isMonth: false)
                .TableOf(WeeklyRewardKind.WonStages)] = 70;
            account.AddLetter(new(RewardPlace.MessageAdmin), Time.GetUtcNow().UtcDateTime).gold = 700;
        });
        string before = Counted();
        Time.Off = TimeSpan.FromDays(days);
        // Here the server sees another day and week. The next Look must bring back the progress of
        // the right ones.
        Look();
        Time.Off = default;
        Look();
        Assert.That(Counted(), Is.EqualTo(before));
    }

    [Test]
    public void Setting_the_clock_back_and_forth_pays_nothing_twice()
    {
        Change(account => account.Stages[0].stage_now = 4);
        // Even flips are 60 days ahead, odd ones at the right time. Letters are collected last, so
        // that a reward sent by mail is in the sum as well.
        int[] worth = [.. Enumerable.Range(0, 12).Select(flip =>
        {
            Time.Off = TimeSpan.FromDays(flip % 2 == 0 ? 60 : 0);
            Look();
            Player.Ask("Game/EventWorldClearPresent", ("id", 1));
            Player.Ask("Game/WeeklyRewardRecv", ("t", 1));
            Player.Ask("Game/MessageRecvAll", ("EMPTY", ""));
            return ReadAccount().Gold + 100 * ReadAccount().Chip + ReadAccount().Events.Bingo.Patches;
        })];
        // The first two flips may pay, one at each setting of the clock. From flip 2 on, both
        // settings have been seen and the sum must stand still.
        Assert.That(worth[2..].Distinct().Count(), Is.EqualTo(1), string.Join(' ', worth));
    }

    [Test]
    public void Pass_keeps_its_length_after_the_clock_was_wrong([Values(0, 10)] int left)
    {
        Look();
        var end = Time.GetUtcNow().UtcDateTime.AddDays(left);
        Change(account => (account.PassEnd, account.Attendance.Step) = (end, 6));
        Time.Off = month;
        Look(); // The seventh attendance adds a day to the pass.
        Time.Off = default;
        Look();
        // With 0 or 10 days left, the pass has run out by a clock 30 days ahead. The added day
        // must still count from the real end: 10 days become 11, not 31.
        Assert.That(ReadAccount().PassEnd, Is.EqualTo(end.AddDays(1)));
        Time.Off = -month;
        Look();
        Time.Off = default;
        Look();
        Assert.That(ReadAccount().PassEnd, Is.EqualTo(end.AddDays(1)),
            "a clock that is behind doesn't change it either");
    }

    /// <summary>A clock that is ahead by up to a day may be that of another time zone.</summary>
    [TestCase(1, 1)]
    [TestCase(2, 0)]
    public void Day_begins_again_if_the_clock_was_more_than_a_day_ahead(int ahead, int stays)
    {
        // A clock ahead by 1 day leaves the date at tomorrow (stays is 1); ahead by 2, the date
        // returns to today (stays is 0).
        var today = DateOnly.FromDateTime(Time.GetUtcNow().UtcDateTime);
        Look();
        Time.Off = TimeSpan.FromDays(ahead);
        Look();
        Assert.That(ReadAccount().Today.Date, Is.EqualTo(today.AddDays(ahead)));
        Time.Off = default;
        Look();
        Assert.That(ReadAccount().Today.Date, Is.EqualTo(today.AddDays(stays)));
    }

    [Test]
    public void Pass_that_ends_during_an_absence_does_not_begin_again()
    {
        Look();
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(3));
        Look();
        Change(account => account.AddPass(1, Time.GetUtcNow().UtcDateTime));
        var end = ReadAccount().PassEnd;
        // These days really pass, so they must not be taken for a corrected clock that moves the
        // end.
        Time.Reach(end.AddDays(5));
        Look();
        Assert.That(ReadAccount().PassEnd, Is.EqualTo(end));
    }

    [Test]
    public void Clan_that_was_ahead_continues_today_but_remembers_which_days_it_has_paid()
    {
        var now = Time.GetUtcNow().UtcDateTime;
        DateTime past = now.AddDays(-2), ahead = now.AddDays(9);
        var clan = new Clan
        {
            Founded = past, Seen = ahead, Members = [new() { Since = past }, new() { Since = ahead }],
            Waiting = [new() { Since = ahead }],
            Attendance = { Until = now.AddDays(5) }, Mission = { Until = now.AddDays(7) },
            FriendlyMatches = { Until = ahead },
            Research = { Until = ahead, Working = [new(1, ahead, ahead.AddDays(1)), new(2, past, now.AddDays(1))] },
        };
        // The second round must change nothing. RewardedUntil has to stay 7 days ahead although
        // the times it came from are then back at now.
        for (int again = 0; again < 2; again++)
        {
            clan.CorrectFutureTimes(now);
            // The 7 days are the later of attendance (5) and mission (7); the 9 days of research
            // and friendly matches don't count. A future Seen is cleared, while Founded in the
            // past stays.
            Assert.That((clan.RewardedUntil, clan.Founded, clan.Seen),
                Is.EqualTo((now.AddDays(7), past, default(DateTime))));
            Assert.That(clan.Members.Concat(clan.Waiting).Select(member => member.Since),
                Is.EqualTo(new[] { past, now, now }));
            Assert.That(
                new[] { clan.Attendance.Until, clan.Mission.Until, clan.Research.Until, clan.FriendlyMatches.Until },
                Is.All.EqualTo(now));
            // Research 1 ran from day 9 to day 10 and now ends on day 1. Research 2 began in the
            // past, so its end stays.
            Assert.That(clan.Research.Working.Select(research => research.Ends), Is.All.EqualTo(now.AddDays(1)),
                "research keeps its duration");
        }
    }

    [Test]
    public void Conquest_party_does_not_wait_for_a_time_that_only_a_wrong_clock_showed()
    {
        DateTime now = Time.GetUtcNow().UtcDateTime, late = now.AddDays(9), soon = now.AddSeconds(60),
            past = now.AddSeconds(-5);
        // Nine days ahead, all five times are pulled back to now. A step due in 60 seconds and
        // times 5 seconds ago stay as they are.
        Assert.That((After(late, late), After(soon, past)),
            Is.EqualTo(((now, now, now, now, now), (soon, soon, past, past, past))));

        (DateTime, DateTime, DateTime?, DateTime?, DateTime?) After(DateTime next, DateTime since)
        {
            var party = new ConquestParty { NextStep = next, FriendsUntil = next, Ready = since, Begun = since,
                Members = [new(1) { Gone = since }] };
            party.CorrectFutureTimes(now);
            return (party.NextStep, party.FriendsUntil, party.Ready, party.Begun, party.Members[0].Gone);
        }
    }

    /// <summary>
    /// Stands for one start of the game: after signing in, it asks for pages so that the server
    /// handles the day, the league and the weekly rewards at the present setting of the clock.
    /// </summary>
    void Look()
    {
        Player.SignIn();
        foreach (string page in (string[])["TimeUpdate", "LeagueMain", "WeeklyRewardTopUser"])
            Player.Ask($"Game/{page}", ("t", 1));
    }

    /// <summary>
    /// Call this only while the clock is right, for Feet is looked up in the table of the current
    /// week. As text, nested lists are compared by their contents. The 700 gold marks the letter
    /// that the test itself has added.
    /// </summary>
    string Counted()
    {
        var (known, today) = (ReadAccount(), ReadAccount().Today);
        return System.Text.Json.JsonSerializer.Serialize(new
        {
            known.Events.JoeTrade, known.Events.Bingo, known.Events.Running, today.TreasurePoints, today.WorldMissions,
            today.Missions, today.MissionsPaid,
            known.Records.DailyWorld, Green = LeagueSeason.Points(known),
            Letters = ReadMail().Count(letter => letter.gold == 700),
            Feet = known.Points.GetValueOrDefault(
                RankingPeriod.At(Time.GetUtcNow().UtcDateTime, isMonth: false).TableOf(WeeklyRewardKind.WonStages)),
        });
    }
}
