/*
 * Checks what happens to a battle that was begun but not ended. The tests begin one through
 * requests of the player, then let him do something else, sign in again or let time pass, and read
 * the stored account to see what was charged. A league battle becomes a defeat, a tombstone battle
 * costs a try, and a stage costs nothing. A start whose reply the player reports as unseen is
 * taken back when he signs in.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Closing the game doesn't prevent a defeat, and the defeat counts once.</summary>
public sealed class AbandonedBattleTests : ServerBed
{
    /// <summary>
    /// The test chooses its steps by the last word of the description, so a new case must end in
    /// one of the words asked for below or in none of them.
    /// </summary>
    [TestCase("he looks at the table", 1)]
    [TestCase("in an endless tutorial, he looks at the table", 1)]
    [TestCase("he begins the next", 1)]
    [TestCase("he comes back", 1)]
    [TestCase("he still fights", 0)]
    [TestCase("he has paused for hours", 0)]
    [TestCase("the clock was set forward", 0)]
    public void Abandoned_match_is_lost_once_the_player_does_something_else(string then, int lost)
    {
        int table = LeagueRanking.TableOf(LeagueRanking.SeasonAt(Time.GetUtcNow().UtcDateTime));
        Change(account => (account.League.Season, account.Points[table]) = (-table, 50));
        if (then.Contains("tutorial", StringComparison.Ordinal))
            Change(account => account.DueStep = Content.TutorialSteps.First);
        var begun = Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" });
        // The log must be written now, while the lineup and the enemy are those of this battle. It
        // claims a victory, so that a wrongly accepted log would show.
        string log = BattleLogText.WriteVictory(ReadAccount().GetLineup(LineupKind.League), begun["enemy_hero_info"]!);
        if (then.EndsWith("table", StringComparison.Ordinal)) Player.Ask("Game/LeagueMain", ("t", 1));
        if (then.EndsWith("next", StringComparison.Ordinal))
            Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" });
        if (then.EndsWith("back", StringComparison.Ordinal)) Player.SignIn();
        if (then.EndsWith("hours", StringComparison.Ordinal)) Time.Reach(Time.GetUtcNow().UtcDateTime.AddHours(3));
        if (then.EndsWith("forward", StringComparison.Ordinal)) Time.Off = TimeSpan.FromHours(2);
        // This request is made in every case. The cases that expect no defeat show that it doesn't
        // end a running battle by itself.
        Player.Ask("Game/SessionCheck", ("t", 1));
        var known = ReadAccount();
        // A defeat costs 8 points, which leaves 42 of 50.
        Assert.That((known.Records.TotalLeague, known.Records.DailyLeague, 50 - known.Points[table]),
            Is.EqualTo((lost, lost, 8 * lost)));
        Assert.That((known.League.Matches.Select(match => match.d_n), known.Records.TotalLeagueWin),
            Is.EqualTo((lost > 0 ? new[] { (string)begun["enemy_nickname"]! } : [], 0)));
        // After a second start the log would meet the new battle instead of the lost one, so that
        // case is left out. Error 54 refuses a log whose battle was already counted.
        if (!then.EndsWith("next", StringComparison.Ordinal))
            Assert.That((string?)Player.EndBattle("Game/LeagueEnd", log)["E"], Is.EqualTo(lost > 0 ? "54" : null),
                "a log can't change a match that was counted as lost");
    }

    [TestCase(false, 5)]
    [TestCase(true, 8)]
    public void Player_who_leaves_every_battle_gains_little_by_the_claim_that_he_has_not_seen_it(bool isClaimed,
        int tries)
    {
        Player.HasUnseenStart = isClaimed;
        Change(account => (account.Exp, account.Gold) = (5000, 1_000_000));
        var list = Player.Ask("Game/TombstoneUserList", ("stageLevel", 0), ("level", 0))["list"]!;
        var battles = new HashSet<string?>();
        // The five marches are tried in turn. A start without an error adds its seed to the set,
        // so a battle that is merely given again counts once.
        for (int i = 0; i < 20; i++)
        {
            var march = list[i % 5]!;
            var reply = Begin(i, "Game/TombstoneStart", new { auto = i, target_nickname = (string)march["nickname"]!,
                stageLevel = 0, stageId = (int)march["stage_id"]!, level = 0,
                line_up_info = march["hero_info"]!.DeepClone() });
            if (reply["E"] == null) battles.Add((string?)reply["seed"]);
        }
        // Four battles are begun but only three are lost, because nobody signs in after the last
        // one.
        for (int i = 20; i < 24; i++) Begin(i, "Game/LeagueStart", new { auto = i, machine_id = "here" });
        Assert.That((battles.Count, ReadAccount().Records.TotalLeague), Is.EqualTo((tries, 3)));

        JsonNode Begin(int i, string path, object parameters)
        {
            // Signing in leaves the battle before. The new order number keeps the request from
            // being taken for a repetition of the last one.
            if (i > 0) Player.SignIn();
            Player.Order = i;
            return Player.AskEncrypted(path, parameters);
        }
    }

    [TestCase("League")]
    [TestCase("Defence")]
    [TestCase("Summon")]
    public void Battle_whose_start_got_no_reply_costs_nothing(string mode)
    {
        Change(account =>
        {
            account.Gold = 1_000_000;
            // The trade event must run, so that a start which spends gold also changes the amount
            // spent for the event.
            account.Events.Running = [new(EVENT_KIND.JOE_TRADE, account.Today.Date, account.Today.Date.AddDays(1))];
            (account.Records.SummonRank, account.Records.SummonHP) = (1, "50000,900,900,900,900,900");
            account.Records.SummonTry = account.League.Tries = 3;
        });
        string before = Count();
        (Player.Order, Player.HasUnseenStart) = (1, true);
        Assert.That((string?)Player.AskEncrypted($"Game/{mode}Start", new { auto = 1, machine_id = "here",
            summon_id = ReadAccount().Records.SummonID })["seed"], Is.Not.Null);
        // The start must have cost something at first. Otherwise the comparison after signing in
        // would prove nothing.
        Assert.That(Count(), Is.Not.EqualTo(before));
        Player.SignIn();
        Assert.That(Count(), Is.EqualTo(before));

        // Joins the numbers that a start may change into one text, so that a single comparison
        // covers the three modes.
        string Count()
        {
            var account = ReadAccount();
            return string.Join(' ', account.Gold, account.Events.JoeTrade.Spent, account.Records.DailyDefencePlay,
                account.Records.SummonTry, account.League.Tries, account.Records.TotalLeague);
        }
    }

    [Test]
    public void Abandoned_tombstone_battle_costs_a_try_and_an_abandoned_stage_nothing()
    {
        Change(account => account.Exp = 5000);
        var march = Player.Ask("Game/TombstoneUserList", ("stageLevel", 0), ("level", 0))["list"]![0]!;
        Player.AskEncrypted("Game/TombstoneStart",
            new { target_nickname = (string)march["nickname"]!, stageLevel = 0, stageId = (int)march["stage_id"]!,
                level = 0,
                line_up_info = march["hero_info"]!.DeepClone() });
        // The list is asked for twice to show that the try is charged once and not with each
        // request.
        for (int i = 0; i < 2; i++) Player.Ask("Game/TombstoneUserList", ("stageLevel", 0), ("level", 0));
        Assert.That(ReadAccount().Tombstone.DailyTombstone, Is.EqualTo(1));
        var before = ReadAccount().Records;
        Player.AskEncrypted("Game/StageStart", new { stage_id = 1 });
        Player.SignIn();
        Assert.That(ReadAccount().Records, Is.EqualTo(before));
    }
}
