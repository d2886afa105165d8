/*
 * Tests the two kinds of battle on the war island, the fight against a summon and the defence in
 * rounds, with their prices, tries, ranks and fellowship rewards. For a summon, Tell completes the
 * stages it requires, Wake chooses the rank, Begin starts the battle, and the text from Log goes
 * to SummonEnd. For a defence, Run starts it and Hold sends one round after another. A battle must
 * be open when its end arrives, or the server answers 54. Wounds, records and gold stay in the
 * account between the calls, so the tests read it before and after a step to see what that step
 * did.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class WarIslandTests : ServerBed
{
    /// <summary>
    /// The summon of Mondays. Tests that wake it rely on the clock of the test server standing on a
    /// Monday.
    /// </summary>
    const int Horse = 9400;

    [Test]
    public void Summon_keeps_its_wounds_from_try_to_try_until_it_is_defeated()
    {
        Assert.That(ReadAccount().Records.SummonID, Is.EqualTo(Horse), "Monday's");
        Assert.That(Wake(1), Is.EqualTo("31"), "the fifth stage isn't completed");
        Tell(5);
        // Rank 2 is still locked because rank 1 hasn't been won; completed stages alone open just
        // the first rank.
        Assert.That((Wake(2), Wake(1)), Is.EqualTo(("31", "0")));
        // Index 0 is the core, the other five are the parts.
        int[] whole = Health();
        Assert.That(whole, Has.Length.EqualTo(6));

        Begin();
        // Log adds 5 to the index of a piece because the five heroes come first among the units.
        // Part 2 takes 5 more than it has, which must leave 0 and not a negative number. That one
        // destroyed part brings the loot of 300.
        var first = Player.EndBattle("Game/SummonEnd", Log(isWon: false, (0, whole[0] / 2), (2, whole[2] + 5)));
        Assert.That(((int)first["r_gold"]!, (int)first["loot_gold"]!, (int)first["d_s"]!, (int)first["w"]!),
            Is.EqualTo((600, 300, 1, 0)));
        // Subtracting the half instead of halving again keeps odd numbers right: 101 loses 50 and
        // keeps 51.
        Assert.That(Health(), Is.EqualTo((int[])[whole[0] - whole[0] / 2, whole[1], 0, .. whole[3..]]));

        Begin();
        // The core has about half its health left, so this damage is more than enough. No further
        // part breaks, hence no loot this time.
        var last = Player.EndBattle("Game/SummonEnd", Log(isWon: true, (0, whole[0])));
        Assert.That(
            ((int)last["r_gold"]!, (int)last["loot_gold"]!, (int)last["r_ball"]!, (int)last["t_s_r"]!, (int)last["w"]!,
                Health()[0]), Is.EqualTo((600, 0, 5, 1, 1, 0)));
        Assert.That((Wake(0), Wake(2), ReadAccount().Exp), Is.EqualTo(("0", "0", 1)));
        // The damage differs from that of the last log on purpose: an identical log would count as
        // a repetition and get the old reply instead of 54.
        Assert.That((string?)Player.EndBattle("Game/SummonEnd", Log(isWon: true, (0, whole[0] * 9)))["E"],
            Is.EqualTo("54"), "that battle is over");
    }

    [Test]
    public void Victory_over_a_summon_that_still_stands_is_refused()
    {
        Tell(5);
        Wake(1);
        Begin();
        // A damage of 100 leaves the core standing, so the victory is refused. The battle stays
        // open, and the same damage is then accepted as a defeat.
        Assert.That((string?)Player.EndBattle("Game/SummonEnd", Log(isWon: true, (0, 100)))["E"], Is.EqualTo("1"));
        Assert.That((string?)Player.EndBattle("Game/SummonEnd", Log(isWon: false, (0, 100)))["E"], Is.Null);
    }

    /// <summary>Tests that invented battle logs are refused.</summary>
    [Test]
    public void Results_that_nobody_can_reach_are_not_paid()
    {
        Tell(5);
        Wake(1);
        Begin();
        int whole = Health()[0], gold = ReadAccount().Gold;
        // This log is right in all but its time, which the next step shortens. Times are in
        // hundredths of a second, so 9000 is 90 s and 200 is 2 s.
        string won = Log(isWon: true, (0, whole));
        Assert.That(
            (string?)Player.EndBattle("Game/SummonEnd", won.Replace(",9000,heromanager", ",200,heromanager"))["E"],
            Is.EqualTo("1"), "a colossal in 2 s");
        Run();
        string round =
            BattleLogText.WriteBattle(ReadAccount().GetLineup(3), Content.WarIsland.FoesOf(1), "0,3000,run,13&1,False:");
        Assert.That(
            (string?)Player.EndBattle("Game/DefenceEnd", round.Replace(",3000,run", ",300,run"),
                fields: ("point", "100"))["E"], Is.EqualTo("1"), "a round in 3 s");
        Assert.That((string?)Player.EndBattle("Game/DefenceEnd", round, fields: ("point", "2000000000"))["E"],
            Is.EqualTo("1"), "any points");
        // Each of the three refusals leaves one line in the server's log, and none pays gold.
        Assert.That((ReadAccount().Gold <= gold, ServerLog.Count), Is.EqualTo((true, 3)));
        ServerLog.Clear();
        // The unchanged round is accepted afterwards, so a refused log doesn't close the defence.
        Assert.That((string?)Player.EndBattle("Game/DefenceEnd", round, fields: ("point", "100"))["E"], Is.Null);
    }

    [Test]
    public void Defence_is_paid_round_by_round_and_completed_rounds_stay_counted()
    {
        var begun = Run();
        // Read after the start, so the price is already gone and the difference below is the pay
        // alone.
        int before = ReadAccount().Gold;
        Assert.That(((int)begun["start_round"]!, (int)begun["d_d_p"]!), Is.EqualTo((1, 1)));
        var first = Hold(1);
        var again = Hold(1);
        // Both calls of Hold write the same text, so the second gets the first reply again and the
        // gold grows once. The 450 are 250 for the round and the price of 200, which comes back
        // with a new record.
        Assert.That(
            (again.ToJsonString(), (int)first["last_round"]!, (int)first["r_gold"]!, (int)first["d_f_e"]!,
                ReadAccount().Gold - before), Is.EqualTo((first.ToJsonString(), 1, 450, 6, 450)),
                "a repeated log counts once, and a new record returns the price");
        // The server knows the round by its foes. Those of round 11 don't fit the second round,
        // which is due.
        Assert.That((string?)Hold(11)["E"], Is.EqualTo("57"), "the next round must be the second");
        ServerLog.Clear();
        for (int round = 2; round <= 7; round++) Assert.That((int)Hold(round)["last_round"]!, Is.EqualTo(round));
        // The lost eighth round pays nothing, leaves the record at 7 and ends the run, so round 9
        // finds no open battle.
        var lost = Hold(8, "0,True");
        Assert.That(((int)lost["r_gold"]!, (int)lost["t_d_r"]!, (string?)Hold(9)["E"]), Is.EqualTo((0, 7, "54")));
        // With a record of 7 the next run begins at round 6, not at 1. The seven won rounds gave
        // one Exp each.
        Assert.That(((int)Run()["start_round"]!, ReadAccount().Exp), Is.EqualTo((6, 7)));
        Assert.That(((int)Hold(6)["r_gold"]!, ReadAccount().Records.TotalDefenceRound), Is.EqualTo((250 + 1200, 7)),
            "a won round returns the price, and the record stays");
        Assert.That(Player.Ask("Game/DefenceMain", ("t", 1))["c_s_r"]!.AsArray(), Has.Count.EqualTo(30));
    }

    [Test]
    public void All_defences_of_a_series_cost_what_the_first_one_did()
    {
        Change(account => account.Gold = 100_000);
        // The first call opens a series of three and the others go on with it, so the elements
        // must be evaluated in this order. The record rises to 20 after the first start, yet the
        // second and third still cost 200; the fourth is outside the series and costs 4200.
        int[] prices = [Price(3), Price(0), Price(0), Price(0)];
        Assert.That(prices, Is.EqualTo(new[] { 200, 200, 200, 4200 }),
            "after the third, the price follows the best round again");

        int Price(int runs)
        {
            int before = ReadAccount().Gold;
            Player.AskEncrypted("Game/DefenceStart", new { last_round = 0, auto = runs });
            // Raised after the request, so it can affect the price of the next call but not of
            // this one.
            Change(static account => account.Records.TotalDefenceRound = 20);
            return before - ReadAccount().Gold;
        }
    }

    [Test]
    public void Super_balls_buy_tries_and_better_odds_and_a_full_fellowship_pays_a_mod_once()
    {
        // The five tries of the day are used up, and the fellowship has exactly the points that
        // level 1 needs.
        Change(account =>
        {
            account.BallSuper = 5;
            account.Records.DailyDefencePlay = 5;
            account.Records.FellowshipSummonExp = Content.WarIsland.GetFellowshipPoints(1);
        });
        Assert.That((string?)Run()["E"], Is.EqualTo("16"), "five tries a day");
        // Three extra tries and one improvement are accepted, the fourth and the second are
        // refused. The four purchases take four of the five balls, so a ball was still there at
        // each refusal: the limit decides, not the purse.
        string[] answers = [.. Enumerable.Range(0, 4).Select(_ => Player.Error("Game/ContentPlayCharge", ("kind", 0))),
            .. Enumerable.Range(0, 2).Select(_ => Player.Error("Game/ContentSuperDiceUp", ("kind", 1)))];
        Assert.That((string.Join(' ', answers), (string?)Run()["E"], ReadAccount().BallSuper),
            Is.EqualTo(("0 0 0 1 0 1", (string?)null, 1)));
        // Kind 0 is the fellowship of the summons, kind 1 that of the defence. The points are
        // spent on the first reward, so the second request is answered with 14.
        Assert.That(
            (Content.ModRanks[(int)Player.Ask("Game/FellowshipReward", ("kind", 0))["mod_id"]!],
                Player.Error("Game/FellowshipReward", ("kind", 0))), Is.EqualTo((1, "14")));
    }

    void Tell(int stage) => Change(account =>
    {
        // A stage counts as completed when stage_now is one past its last page, such as 4 with
        // three pages. Later stages keep their state.
        foreach (var one in account.Stages.Where(one => one.id <= stage))
            one.stage_now = Content.Stages[one.id].Pages + 1;
    });

    /// <summary>
    /// Returns the error as text, "0" if the rank was accepted. Here "31" means that the rank is
    /// locked and "1" that it doesn't exist.
    /// </summary>
    string Wake(int rank) => Player.Error("Game/SummonInit", ("summon_rank", rank));

    int[] Health() => RequestContext.Numbers(ReadAccount().Records.SummonHP, 6);

    /// <summary>
    /// Fails at once if the start is refused, so that a later error can't be mistaken for one of
    /// the battle's end. The tests wake a summon before they call it.
    /// </summary>
    void Begin() =>
        Assert.That(
            (string?)Player.AskEncrypted("Game/SummonStart",
                new { summon_id = Horse, auto = 1, machine_id = "here" })["E"], Is.Null);

    /// <summary>
    /// The value of auto is the length of the series, here a single run.
    /// </summary>
    JsonNode Run() => Player.AskEncrypted("Game/DefenceStart", new { last_round = 0, auto = 1, machine_id = "here" });

    /// <summary>
    /// The ending holds the result and whether the run is over: "1,False" is a won round with more
    /// to come, "0,True" a defeat, "1,True" the won last round. The points are sent as a formula,
    /// which gives (1500 + 20 + 15) * 1 = 1535.
    /// </summary>
    JsonNode Hold(int round, string ending = "1,False") =>
        Player.EndBattle("Game/DefenceEnd",
            BattleLogText.WriteBattle(ReadAccount().GetLineup(3), Content.WarIsland.FoesOf(round),
                $"0,3000,run,13&{ending}:"), fields: ("point", "(1*1500+2*10+(100+50)/10)*1"));

    /// <param name="wounds">Damage of core and parts with their index.</param>
    string Log(bool isWon, params (int Piece, int Damage)[] wounds) =>
        BattleLogText.WriteBattle(ReadAccount().GetLineup(4),
            Content.WarIsland.SuperMonsters[Horse].Body.Select(piece => piece.Unit),
            string.Concat(wounds.Select(one => $"0,100,{one.Piece + 5},7&0,{one.Damage},0,0,0,0,0:"))
                + $"0,9000,heromanager,13&{(isWon ? 1 : 0)}:");

    [Test]
    public void Kills_by_heroes_that_later_rounds_do_not_list_are_counted()
    {
        string lineup = string.Join(',', ReadAccount().GetLineup(3).Select(hero => $"{hero.id},0,0,1,1,0,0,0,0,0,0,0"));
        // The heroes stand in record 25 alone and have no record 39, unlike unit 5, which is enemy
        // 1001. At 5 s that unit falls and unit 0 reports one kill, which must count although it
        // was not listed.
        var log = new BattleLog($"-2,0,Manager,25&{lineup}:0,0,5,39&1001,1,0,1:0,500,5,11&0:0,500,0,6&11,1:");
        Assert.That((log.Kills, log.FallenEnemies.Single()), Is.EqualTo((1, 1001)));
    }

    [Test]
    public void Each_weekday_has_its_monster_and_the_weekend_the_least_defeated_one()
    {
        // Monster 9420 has one victory less than the others at the first rank, which makes it the
        // choice for Saturday and Sunday.
        Change(account =>
            account.SuperMonsterWins =
                Content.WarIsland.SuperMonsters.Keys.ToDictionary(id => id, id => new[] { id == 9420 ? 1 : 2, 1 }));
        // The fourth of May 2026 is a Monday. The monster is chosen when the player signs in, so
        // each day needs its own sign-in after the clock has moved.
        var week = Enumerable.Range(4, 7).Select(day =>
        {
            Time.Reach(new(2026, 5, day, 12, 0, 0));
            Player.SignIn();
            return ReadAccount().Records.SummonID;
        });
        Assert.That(week, Is.EqualTo(new[] { Horse, 9410, 9420, 9440, 9430, 9420, 9420 }));
    }

    [TestCase(1)]
    [TestCase(SummonRanks.HighestRank)]
    public void Defeated_monster_pays_by_its_rank_and_opens_the_next_one(int rank)
    {
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        Tell(5);
        // The rank before this one counts as won, which makes the tested rank the highest open
        // one.
        Change(account => account.Records.SetRankOf(Horse, rank - 1));
        string refused = rank == 1 ? "31" : "1"; // The rank is locked, or there is none.
        Assert.That((Wake(rank + 1), Wake(rank)), Is.EqualTo((refused, "0")));
        int[] whole = Health();
        Begin();
        // The core and two parts lose their whole health, so the loot is paid for two parts and
        // multiplied by the rank.
        var end = Player.EndBattle("Game/SummonEnd", Log(isWon: true, (0, whole[0]), (1, whole[1]), (5, whole[5])));
        var pay = Content.Economy.summon;
        Assert.That(((int)end["r_gold"]!, (int)end["loot_gold"]!, (int)end["c_s_r"]!["u_s"]!, (int)end["t_s_r"]!),
            Is.EqualTo((pay.gold[rank - 1], 2 * rank * pay.loot_gold, rank * (whole[0] + 2000), rank)));
        // There is one counter for each rank, at index rank - 1, and just that of the beaten rank
        // rises.
        Assert.That(ReadAccount().SuperMonsterWins[Horse],
            Is.EqualTo(Enumerable.Range(1, 6).Select(one => one == rank ? 1 : 0)));
        int next = Math.Min(rank + 1, SummonRanks.HighestRank);
        // The next rank is woken last because the second battle below is fought at it. At the
        // highest rank, next stays the same, so next + 1 is a rank that doesn't exist.
        Assert.That((Wake(0), Wake(next + 1), Wake(next)), Is.EqualTo(("0", refused, "0")));
        Assert.That(News(), Is.EqualTo(rank == 1 ? ["10 Aladdin"] : (string[])["10 Aladdin", "11 Aladdin"]),
            "at the highest rank the score is the best of all players");
        Begin();
        Player.EndBattle("Game/SummonEnd", Log(isWon: true, (0, Health()[0])));
        Assert.That(News().Count(text => text == "11 Aladdin"), Is.EqualTo(rank == 1 ? 0 : 1),
            "the clan hears once that a member leads");
    }

    [Test]
    public void Victory_at_a_low_rank_leaves_the_higher_ranks_open()
    {
        Tell(5);
        Change(account => account.Records.SetRankOf(Horse, 1));
        // Rank 2 is won first and raises the record to 2. The victory at rank 1 must not lower it
        // again, or rank 3 would be locked.
        foreach (int rank in (int[])[2, 1])
        {
            Assert.That(Wake(rank), Is.EqualTo("0"));
            Begin();
            Player.EndBattle("Game/SummonEnd", Log(isWon: true, (0, Health()[0])));
            Assert.That(Wake(0), Is.EqualTo("0"));
        }
        Assert.That((Wake(3), ReadAccount().Records.RankOf(Horse)), Is.EqualTo(("0", 2)));
    }

    [Test]
    public void Run_ends_with_the_hundredth_round()
    {
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        // A run that begins this late is expensive, so the account needs plenty of gold.
        Change(account => (account.Gold, account.Records.TotalDefenceRound) = (100_000, 96));
        Assert.That((int)Run()["start_round"]!, Is.EqualTo(96));
        for (int round = 96; round < 100; round++) Assert.That((int)Hold(round)["last_round"]!, Is.EqualTo(round));
        // Round 100 is refused as long as its log says that the run goes on. With "1,True" it
        // counts and closes the run, so round 101 gets 54.
        Assert.That(
            ((string?)Hold(100)["E"], (int)Hold(100, "1,True")["t_d_r"]!, (string?)Hold(101)["E"],
                News().Count(text => text == "8 Aladdin")), Is.EqualTo(("1", 100, "54", 1)),
                "the clan hears only of the last round");
    }

    [Test]
    public void Fellowship_pays_a_better_mod_at_each_tenth_level()
    {
        Assert.That(new[] { 1, 2, 3 }.Select(Content.WarIsland.GetFellowshipPoints), Is.EqualTo(new[] { 50, 110, 180 }),
            "each level needs more points than the one before");
        // Levels that aren't a multiple of ten give rank 1, tens give rank 2, and 50 and 100 give
        // rank 3.
        foreach (var (level, rank) in new[] { (9, 1), (10, 2), (11, 1), (40, 2), (50, 3), (60, 2), (100, 3) })
        {
            // The level is set to one below the wanted one because the request pays for the next
            // level; the points are more than any level here needs.
            Change(account =>
                (account.Records.FellowshipDefenceExp, account.Records.FellowshipDefenceLv) = (1_000_000, level - 1));
            Assert.That(Content.ModRanks[(int)Player.Ask("Game/FellowshipReward", ("kind", 1))["mod_id"]!],
                Is.EqualTo(rank), $"level {level}");
        }
    }

    /// <summary>News of the player's clan.</summary>
    string[] News() =>
        [.. Player.Ask("Game/ClanHistoryList")["list"]!.AsArray().Select(node => $"{node!["kind"]} {node["v1"]}")];
}
