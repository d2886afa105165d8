/*
 * Checks that the server refuses a match result that arrives too early, and that matches left at
 * once stay out of the lineup statistics. Both tests set Player.BattleSeconds and then call the
 * inherited Fight. The Take override stores the error code of the reply it is handed in refusal,
 * where the first test reads it.
 */
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

/// <summary>A result that comes sooner after its start than that of any real battle pays nothing.</summary>
public sealed class SoonResultTests : FightBed
{
    string? refusal;

    [TestCase("league", "lost", 4)]
    [TestCase("tombstone", "lost", 2)]
    [TestCase("friendly", "won", 1)]
    public void Match_that_has_hardly_begun_has_no_result(string kind, string end, int soonest)
    {
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        using var friend = new Player(Server, "there");
        friend.Register("Sindbad");
        friend.Ask("Game/ClanJoin", ("seq", Player.Ask("Game/ClanInfo")["my_clan"]!["seq"]!));
        Change(account => (account.Exp, account.Gold) = (5000, 1_000_000));

        // A tenth of a second below the limit is refused with 1; the limit itself is accepted. For
        // a lost league match 3.9 seconds fail and 4 pass.
        Player.BattleSeconds = soonest - 0.1;
        Fight(kind, end);
        Assert.That(refusal, Is.EqualTo("1"));
        Assert.That(ServerLog.Single(), Does.StartWith("Aladdin sent an impossible result"));
        ServerLog.Clear();
        Player.BattleSeconds = soonest;
        Fight(kind, end);
        Assert.That(refusal, Is.Null);
    }

    [Test]
    public void Matches_that_a_player_leaves_at_once_are_not_in_the_statistics()
    {
        Change(account => account.PassEnd = Time.GetUtcNow().UtcDateTime.AddDays(1));
        Player.BattleSeconds = 0;
        for (int i = 0; i < 3; i++) Fight("league", "left");
        Player.BattleSeconds = 4;
        Fight("league", "left");
        using var store = new AccountStore(Path);
        var rows = store.RunTransaction(() => store.LineupStatistics.All(DateTime.MaxValue));
        // TotalLeague counts all four matches, but the statistics only the one that lasted 4
        // seconds.
        Assert.That((rows.Sum(row => row.Counts.Battles), ReadAccount().Records.TotalLeague), Is.EqualTo((1L, 4)));
    }

    private protected override JsonNode Take(string request, JsonNode reply, params (string Name, object Value)[] sent)
    {
        refusal = (string?)reply["E"];
        return reply;
    }
}
