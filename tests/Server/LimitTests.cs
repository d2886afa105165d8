/*
 * Sends the server one request per limit twice, first with one unit missing and then with none,
 * and gathers each answer that differs from the expected refusal or success. The test method takes
 * the cases one by one from an iterator and, before each run, puts the account back to its first
 * state, makes it rich and lets the case set its single short value. The iterator is lazy, so its
 * own requests and account changes run between the test's requests, on whatever state the last
 * case left. A separate test moves the clock to check when a support question changes state.
 */
using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>
/// Requests that need a number of points, a level or a time. Each must succeed at the exact limit and fail one below
/// it.
/// </summary>
public sealed class LimitTests : ServerBed
{
    /// <summary>
    /// Most cases look this hero up with GetHero without adding him, so the fresh account must
    /// already own him.
    /// </summary>
    const int Alexander = 1;

    /// <param name="Given">Prepares the account. The number is 0 if the limit is reached, and 1 if one is
    /// missing.</param>
    sealed record Limit(string Request, ErrorCode Refusal, Action<Account, int> Given,
        params (string, object)[] Fields);

    /// <summary>
    /// Failures are collected and asserted once at the end, so one wrong limit does not hide the
    /// others. A new limit needs only another yield in Limits.
    /// </summary>
    [Test]
    public void Each_limit_holds_at_its_exact_value()
    {
        // Taken before the first case, because accepted requests spend, pay out or record
        // something that would shift the limits of later cases.
        string fresh = JsonSerializer.Serialize(ReadAccount());
        var failed = new List<string>();
        foreach (var limit in Limits())
            foreach (int missing in (int[])[1, 0])
            {
                Reset(fresh, account =>
                {
                    // Ample means, so that a request can fail only on the limit under test.
                    account.Gold = 1_000_000;
                    account.Chip = 10_000;
                    account.Ball = 5_000;
                    account.BallSuper = 500;
                    // Every kind of event runs from today for seven days, so event requests are
                    // not refused for want of an event. Cases that need none clear the list
                    // themselves.
                    account.Events.Running = [.. Enum.GetValues<EVENT_KIND>().Select(kind =>
                        new ScheduledEvent(kind, account.Today.Date, account.Today.Date.AddDays(7)))];
                    // Must come last, since a case may overwrite the ample values: the upgrade
                    // case, for instance, lowers the million gold to 160.
                    limit.Given(account, missing);
                });
                var code = Player.Refusal($"Game/{limit.Request}", limit.Fields);
                // With one missing the exact refusal must come back, not just some error; with
                // none missing the code must be 0.
                if (code != (missing == 0 ? 0 : limit.Refusal))
                    failed.Add($"{limit.Request} {string.Join(' ', limit.Fields)} with {missing} missing: {code}");
            }
        Assert.That(failed, Is.Empty);
    }

    [Test]
    public void Support_question_is_seen_after_a_minute_and_answered_after_29()
    {
        Player.Ask("Game/CustomerWrite", ("kind", 3), ("subject", "Hare"), ("contents", "It hops."), ("model", ""),
            ("os_info", ""), ("run_time", ""));
        var asked = Time.GetUtcNow().UtcDateTime;
        // The offsets must rise, because Reach does not turn the clock back. The steps are 59, 60,
        // 1739 and 1740 seconds, one on each side of both changes.
        var states = from seconds in (int[])[59, 60, 29 * 60 - 1, 29 * 60] select StateAfter(seconds);
        Assert.That(states, Is.EqualTo(new[] { (1, 0), (2, 0), (2, 0), (4, 1) }));

        (int, int) StateAfter(int seconds)
        {
            Time.Reach(asked.AddSeconds(seconds));
            var question = Player.Ask("Game/CustomerContent", ("seq", 1));
            // The list and the single question must agree on the state at each moment.
            Assert.That((int)Player.Ask("Game/CustomerList", ("page", 1))["list"]![0]!["action_kind"]!,
                Is.EqualTo((int)question["action_kind"]!));
            return ((int)question["action_kind"]!, question["list"]!.AsArray().Count);
        }
    }

    IEnumerable<Limit> Limits()
    {
        // Read once, so the cases that count in time share one moment. They are exact to the
        // second only while the server's clock stands still there.
        var now = Time.GetUtcNow().UtcDateTime;
        long unix = new DateTimeOffset(now).ToUnixTimeSeconds();
        int mod = Content.ModRanks.First(pair => pair.Value == 0).Key;
        // Heroes of one race that the account lacks, read before any case has changed it. At least
        // four are needed: the exploration case reads up to index 3 and the mixing case takes
        // four.
        int[] strangers = [.. Content.Heroes.Where(pair => !pair.Value.IsSpecial && pair.Value.Race == 2
            && !ReadAccount().Heroes.Exists(hero => hero.id == pair.Key))
            .Select(pair => pair.Key)];

        // A box due exactly now opens; one due a second later is refused.
        yield return new("TimeBoxOpen", ErrorCode.Taken,
            (account, missing) => account.NextTimeBox = now.AddSeconds(missing));
        yield return new("EventFoolsDayBox", ErrorCode.Missing,
            (account, missing) => account.Events.FoolsDay.BoxAt = now.AddSeconds(missing));
        // Someone who left a clan exactly 24 hours ago may found one; after 23:59:59 he is
        // refused.
        yield return new("ClanCreate", ErrorCode.JustLeft,
            (account, missing) => account.LeftClan = now.AddDays(-1).AddSeconds(missing), ("name", "OddSocks"),
            ("visible", "True"));
        // Both hero values are at 50, the least that the next two cases require, so only the day
        // since the last review decides here.
        yield return new("AnalyticsHeroReview", ErrorCode.WrittenToday, (account, missing) =>
        {
            account.Events.Running = [];
            account.GetHero(Alexander).r = 50;
            account.GetHero(Alexander).t = 50;
            account.LastHeroReview = now.AddDays(-1).AddSeconds(missing);
        }, ("hero_id", Alexander), ("msg", "Brave"));
        // This case and the next lower one value each to 49, which shows that both are checked and
        // that neither makes up for the other.
        yield return new("AnalyticsHeroReview", ErrorCode.Locked, (account, missing) =>
        {
            account.Events.Running = [];
            (account.GetHero(Alexander).r, account.GetHero(Alexander).t) = (50, 50 - missing);
        }, ("hero_id", Alexander), ("msg", "Brave"));
        yield return new("AnalyticsHeroReview", ErrorCode.Locked, (account, missing) =>
        {
            account.Events.Running = [];
            (account.GetHero(Alexander).r, account.GetHero(Alexander).t) = (50 - missing, 50);
        }, ("hero_id", Alexander), ("msg", "Brave"));
        // The hour is set to 1, yet the exploration can be ended when its time equals now, so
        // exploration_time holds the end and not the start. The request counts places from 1, the
        // arrays from 0.
        yield return new("HeroExplorationEnd", ErrorCode.Missing, (account, missing) =>
        {
            account.Work.exploration_hero[0] = Alexander;
            account.Work.exploration_hour[0] = 1;
            account.Work.exploration_time[0] = $"{unix + missing}";
        },
                ("number", 1));
        // The targets of a tuple assignment are evaluated from left to right, so AddHero has run
        // by the time GetHero looks for the same hero. Swapping them would break the lookup.
        yield return new("HeroExplorationStart", ErrorCode.Missing, (account, missing) =>
            (account.AddHero(strangers[0], Content).r, account.GetHero(strangers[0]).t) = (30, 30 - missing),
            ("hero_id", strangers[0]), ("distance", 1));
        yield return new("HeroExplorationStart", ErrorCode.Missing, (account, missing) =>
            (account.AddHero(strangers[0], Content).r, account.GetHero(strangers[0]).t) = (30 - missing, 30),
            ("hero_id", strangers[0]), ("distance", 1));
        // With two out, this hero is the third and may go; with three out he is refused. The
        // others start at strangers[1], so that he is not on an exploration himself.
        yield return new("HeroExplorationStart", ErrorCode.Missing, (account, missing) =>
        {
            (account.AddHero(strangers[0], Content).r, account.GetHero(strangers[0]).t) = (30, 30);
            // At most three heroes of one race may be on an exploration.
            for (int i = 0; i < 2 + missing; i++) account.Work.exploration_hero[i] = strangers[i + 1];
        }, ("hero_id", strangers[0]), ("distance", 1));

        // The first skill needs r at 10 and the second at 20; 9 and 19 are refused.
        foreach (var (skill, rank) in new[] { (0, 10), (1, 20) })
            yield return new("HeroChangeSkill", ErrorCode.Locked,
                (account, missing) => account.GetHero(Alexander).r = rank - missing, ("hero_id", Alexander),
                ("skill_ix", skill));
        // The step from 50 to 51 is allowed only when t is 50 as well; at 49 it is refused.
        yield return new("HeroOverclock", ErrorCode.Unclear,
            (account, missing) => (account.GetHero(Alexander).r, account.GetHero(Alexander).t) = (50, 50 - missing),
            ("hero_id", Alexander), ("new_rank", 51), ("new_tech", 50));
        // Only the next step can be asked for: 52 is accepted from 51 but refused from 50.
        yield return new("HeroOverclock", ErrorCode.Unclear,
            (account, missing) => (account.GetHero(Alexander).r, account.GetHero(Alexander).t) = (51 - missing, 50),
            ("hero_id", Alexander), ("new_rank", 52), ("new_tech", 50));
        // Place 2 needs t at 20. One copy of the mod is in stock in both runs, so a lack of mods
        // cannot be the cause.
        yield return new("ModEquip", ErrorCode.Locked,
            (account, missing) => (account.GetHero(Alexander).t, account.Mods[mod]) = (20 - missing, 1),
            ("hero_id", Alexander), ("mod_index", 2), ("mod_id", mod));
        // The letter brings three mods and the store holds 99 of a kind: 96 + 3 fits, 97 + 3 does
        // not.
        yield return new("MessageRecv", ErrorCode.NoRoom, (account, missing) =>
        {
            account.AddAdminLetter("first", Content, now);
            var letter = account.NewLetters[^1];
            // A known number for the letter just added, so that the request can name it.
            letter.seq = 99;
            letter.Attach("mod", 0, mod, 3);
            account.Mods[mod] = 96 + missing;
        }, ("seq", 99));

        // Here the missing unit is the skin itself: the account owns either just this one or none.
        var skin = Content.Skins.First(pair => pair.Value.Hero == Alexander);
        yield return new("HeroEquipSkin", ErrorCode.CostumeOfAnother,
            (account, missing) => account.Skins = missing > 0 ? [] : [skin.Key], ("hero_id", Alexander),
            ("skin_id", skin.Key));
        // The item and the spray of the lowest rank, for the exchange cases that follow; each
        // trades three pieces and is refused with two.
        int weapon = Content.Items.First(pair => pair.Value.Rank == 0).Key,
            dye = Content.SprayRanks.First(pair => pair.Value == 0).Key;
        yield return new("ModToChip", ErrorCode.TooFewMods, (account, missing) => account.Mods[mod] = 3 - missing,
            ("mod_id", mod), ("count", 3));
        yield return new("ItemToChip", ErrorCode.TooFewItems, (account, missing) => account.Items[weapon] = 3 - missing,
            ("item_id", weapon), ("count", 3));
        yield return new("SprayToChip", ErrorCode.TooFewSprays, (account, missing) => account.Sprays[dye] = 3 - missing,
            ("spray_id", dye), ("count", 3));
        // Only the rank rises here and only the tech in the next case, which keeps the prices
        // apart: 160 gold for the one, 9 chips for the other.
        yield return new("HeroUpgrade", ErrorCode.TooLittleGold, (account, missing) => account.Gold = 160 - missing,
            ("hero_id", Alexander), ("new_rank", 2), ("new_tech", 1));
        yield return new("HeroUpgrade", ErrorCode.TooFewChips, (account, missing) => account.Chip = 9 - missing,
            ("hero_id", Alexander), ("new_rank", 1), ("new_tech", 2));
        yield return new("HeroMix", ErrorCode.Unclear, (account, missing) =>
        {
            foreach (int id in strangers.Take(4)) account.AddHero(id, Content);
            // Heroes in the lineup for competitions can be combined, because no screen shows it.
            account.Lineups[LineupKind.Competition].line_up[0] = $"{strangers[0]},0,0,0,0";
            // The same hero stands in the competition lineup in both runs, so only his place in
            // the conquest lineup can cause the refusal.
            account.Lineups[LineupKind.Conquest].line_up[0] = missing > 0 ? $"{strangers[0]},0,0,0,0" : "0,0,0,0,0";
        }, ("hero_id", string.Join(',', strangers.Take(4))));

        // A stage is finished when stage_now is one past its last page. If stage 1 had 10 pages,
        // 11 would open stage 2 and 10 would not. StageUpgrade and StageReward below use the same
        // limit.
        yield return new("StageStart", ErrorCode.Locked,
            (account, missing) => account.Stages[0].stage_now = Content.Stages[1].Pages + 1 - missing,
            ("bin", Player.Encipher(new { stage_id = 2 })));
        yield return new("StageUpgrade", ErrorCode.Missing,
            (account, missing) => account.Stages[0].stage_now = Content.Stages[1].Pages + 1 - missing, ("stage_id", 1));
        // With two extra tries, six plays leave room for a seventh, and after seven the next is
        // refused.
        yield return new("DefenceStart", ErrorCode.NoTriesLeft,
            (account, missing) => (account.Records.DailyDefencePlay, account.Records.ExtraTries) = (6 + missing, 2));
        // Four summons today allow a fifth, and after five the next is refused. The remaining HP
        // is above zero, so it does not interfere.
        yield return new("SummonStart", ErrorCode.NoTriesLeft, (account, missing) =>
        {
            account.Records.SummonID = 9400;
            account.Records.SummonRank = 1;
            account.Records.SummonHP = "5,0";
            account.Records.DailySummon = 4 + missing;
        },
            ("bin", Player.Encipher(new { summon_id = 9400 })));
        // Rank 2 opens once rank 1 is recorded for 9410. All stages are set to finished, so that
        // they cannot be what locks it.
        yield return new("SummonInit", ErrorCode.Locked, (account, missing) =>
        {
            account.Stages.ForEach(stage => stage.stage_now = Content.Stages[stage.id].Pages + 1);
            (account.Records.SummonID, account.Records.SummonRank9410) = (9410, 1 - missing);
        }, ("summon_rank", 2));
        // The first of the two numbers must be above zero at rank 1: "1,5" starts, while "0,5" is
        // refused although the second number is 5.
        yield return new("SummonStart", ErrorCode.Unclear, (account, missing) =>
        {
            account.Records.SummonID = 9400;
            account.Records.SummonRank = 1;
            account.Records.SummonHP = $"{1 - missing},5";
        },
            ("bin", Player.Encipher(new { summon_id = 9400 })));
        // Kind 2 tests the values of the heroes, where a single one at 49 is enough to refuse, and
        // kind 1 tests the day between reviews. The account must own at least five heroes.
        foreach (var (request, kind) in new[] { ("AnalyticsHeroLineUpReview", 2), ("AnalyticsHeroLineUpReview", 1) })
            yield return new(request, kind == 2 ? ErrorCode.Locked : ErrorCode.WrittenToday, (account, missing) =>
            {
                account.Heroes.ForEach(hero => (hero.r, hero.t) = (50, 50));
                if (kind == 2) account.Heroes[4].t -= missing;
                else account.LastLineupReview = now.AddDays(-1).AddSeconds(missing);
            }, ("kind", kind), ("msg", "Brave"));

        yield return new("TombstoneUserList", ErrorCode.Locked, (account, missing) => account.Exp = 500 - missing,
            ("stageLevel", 0), ("level", 0));
        foreach (int grade in (int[])[0, 1])
        {
            // Changes the live account, because the list of opponents is refused below 500
            // experience. The next Reset undoes it.
            Change(account => account.Exp = 500);
            // A challenge must name an opponent that the server has offered. Reset would wipe the
            // offer, so it is kept in shown and put back by each run.
            var stone = Player.Ask("Game/TombstoneUserList", ("stageLevel", grade), ("level", 0))["list"]![0]!;
            var shown = ReadAccount().TombstoneOpponents;
            yield return new("TombstoneStart", grade == 0 ? ErrorCode.NoTriesLeft : ErrorCode.Locked,
                (account, missing) =>
                {
                    account.TombstoneOpponents = shown;
                    // Grade 0 tests the daily tries: four used leave a fifth, five leave none.
                    // Grade 1 tests whether the grade is open, so its tries stay at 0.
                    account.Tombstone.DailyTombstone = grade == 0 ? 4 + missing : 0;
                    // Ten challenges open the first grade.
                    foreach (var stage in account.Stages.Take(10 - missing)) stage.s_f[0] = grade;
                },
                ("bin",
                    Player.Encipher(
                        new { line_up_info = stone["hero_info"], target_nickname = stone["nickname"],
                            stageLevel = grade,
                        stageId = stone["stage_id"], level = 0 })));
        }
        yield return new("FellowshipReward", ErrorCode.Missing, (account, missing) =>
            account.Records.FellowshipDefenceExp = Content.WarIsland.GetFellowshipPoints(1) - missing,
            ("kind", 1));
        // Points are plentiful, so only the level decides: at 99 one more reward can be taken, at
        // 100 none.
        yield return new("FellowshipReward", ErrorCode.Missing, (account, missing) =>
        {
            account.Records.FellowshipSummonExp = 1_000_000;
            account.Records.FellowshipSummonLv = 99 + missing;
        }, ("kind", 0));
        // All three counters get the same value, so the one that belongs to the requested kind is
        // at its limit. Two charges allow a third, and three are the most.
        for (int kind = 0; kind < 3; kind++)
            yield return new("ContentPlayCharge", ErrorCode.Unclear, (account, missing) =>
                account.Records.DailyDefencePlayCharge =
                    account.Records.DailySummonPlayCharge = account.Tombstone.DailyTombstonePlayCharge = 2 + missing,
                ("kind", kind));
        yield return new("LeagueReward", ErrorCode.Missing, (account, missing) => account.League.Boxes = 1 - missing,
            ("box", 1));
        // The appended 0 fills the empty place. Five heroes give five ids, because Take drops the
        // 0; four heroes give four ids and a 0, which is refused.
        yield return new("LeagueStart", ErrorCode.Missing, (account, missing) =>
            account.Lineups[LineupKind.League].line_up[0] =
                string.Join(',', account.Heroes.Take(5 - missing).Select(hero => hero.id).Append(0).Take(5)));
        yield return new("StageWeeklyMissionReward", ErrorCode.Missing, (account, missing) =>
            account.Today.WorldMissions = [new() { i = 10, c = 10 - missing }], ("npc", 1));
        // One mission list entry for each kind, marked as not yet paid. The three counters are set
        // together, so that the case needs no table of which kind reads which counter.
        foreach (var mission in Content.Goals.missions.Where(one => one.kind is 0 or 11 or 40))
            yield return new("MissionReward", ErrorCode.Missing, (account, missing) =>
            {
                (account.Today.Missions, account.Today.MissionsPaid) = ([mission.id], [0]);
                account.Ball = account.Records.DailyWorldWin = account.Records.DailySummon = mission.goal - missing;
            }, ("number", 1));
        yield return new("StageReward", ErrorCode.Locked, (account, missing) =>
            account.Stages[0].stage_now = Content.Stages[1].Pages + 1 - missing, ("stage_id", 1));

        // Each place has its own price in points, so 99, 499 and 999 are refused.
        foreach (var (place, points) in new[] { (1, 100), (2, 500), (3, 1000) })
            yield return new("TreasureHuntReward", ErrorCode.TooFewPoints, (account, missing) =>
                account.Today.TreasurePoints = points - missing, ("idx", place));
        yield return new("EventBingoReward", ErrorCode.TooFewPoints,
            (account, missing) => account.Events.Bingo.Patches = 2 - missing);
        yield return new("EventWordExchange", ErrorCode.TooFewPoints,
            (account, missing) => account.Events.Words.Points = 3 - missing, ("index", 1));
        // The words need 7, 14 and 20 parcels in all.
        foreach (var (word, parcels) in new[] { (0, 7), (1, 14), (2, 20) })
            yield return new("EventWordCompletion", ErrorCode.Missing,
                (account, missing) => account.Events.Words.Parcels = parcels - missing, ("index", word));
        // Seen is now in both runs, so that only the stored seconds decide: 600 is enough, 599 is
        // not.
        yield return new("EventSurveillanceRobotReward", ErrorCode.Missing, (account, missing) =>
            (account.Events.MonitoringRobot.Seconds, account.Events.MonitoringRobot.Seen) = (600 - missing, now));
        yield return new("EventDazoPresent", ErrorCode.Missing, (account, missing) =>
            (account.Events.DrumPresent.Kind, account.Events.DrumPresent.Played) = (1, 5 - missing));
        yield return new("JoesDealReward", ErrorCode.TooFewPoints, (account, missing) =>
            account.Events.JoeTrade.Spent = 10_000 - missing, ("idx", 1), ("count", 1));
        // Tests the number bought, with more than enough spent: after 19 a twentieth is sold,
        // after 20 none. Deal 6 is counted at index 5.
        yield return new("JoesDealReward", ErrorCode.TooFewPoints, (account, missing) =>
            (account.Events.JoeTrade.Spent, account.Events.JoeTrade.Bought[5]) = (9_000_000, 19 + missing), ("idx", 6),
            ("count", 1));
        // The deal is still open for a day, so only the points can fail: 200 pay for it, 199 do
        // not.
        yield return new("TreasureShipTrade", ErrorCode.TooFewPoints, (account, missing) =>
        {
            account.TreasureShip.Deals = 1;
            account.TreasureShip.DealEnds = now.AddDays(1);
            account.TreasureShip.Points = 200 - missing;
        },
            ("id", Content.Events.ship.holds[0].trade_mod));
    }
}
