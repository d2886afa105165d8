/*
 * Sets the server's clock wrong through Time.Off and checks that a battle still counts and that
 * nothing begun under the wrong time stays locked. The tests act through Player's requests and
 * read the stored account back with Known. In the second one the order of steps is the test: the
 * waits are started a month ahead, and only then is the clock set right.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>The clock of a player's machine lies, or is set right while he plays.</summary>
public sealed class ClockTests : KeptBed
{
    static readonly TimeSpan month = TimeSpan.FromDays(30);

    [Test]
    public void A_battle_counts_though_the_clock_was_set_back_in_it([Values(45, 86_400)] int seconds)
    {
        Player.AskSecretly("Game/StageStart", new { stage_id = 1 });
        Time.Off = TimeSpan.FromSeconds(-seconds);
        // The log tells of 290 seconds, while the clock now shows a time before StageStart, so the
        // difference of the two times is negative.
        string log = WorldBattleTests.Told(World, Known().Lineup(LineupKind.World), isWon: true, seconds: 290);
        Assert.That((int)Player.EndBattle("Game/StageEnd", log)["stage_now"]!, Is.EqualTo(2));
    }

    [Test]
    public void Whatever_was_begun_while_the_clock_was_a_month_ahead_nobody_waits_a_month()
    {
        Player.Ask("Game/ClanCreate", ("name", "Sesame"), ("visible", true));
        var today = Player.Ask("Game/TimeUpdate");
        Time.Off = month;
        Change(account =>
        {
            account.Heroes.Add(new() { id = World.Heroes.Keys.Except(World.Starters).First(), r = 50, t = 50 });
            account.Records.DailyDefencePlay = 5;
        });
        int away = Known().Heroes[^1].id;
        Player.Ask("Game/TimeUpdate");
        Player.Ask("Game/TimeBoxOpen");
        Player.Ask("Game/HeroExplorationStart", ("hero_id", away), ("distance", 1));
        Player.Ask("Game/DefenceStart");
        Player.Return();
        Time.Off = default;

        var now = Time.GetUtcNow().UtcDateTime;
        Assert.That((string?)Player.Ask("Game/TimeUpdate")["t_h_date"], Is.EqualTo((string?)today["t_h_date"]), "errands, tries and guest are today's");
        Assert.That((Known().Records.DailyDefencePlay, Known().SnackRipe), Is.EqualTo((0, now.AddHours(World.Economy.time_box.hours))));
        // Reaches the exact end of both waits. A deadline that still lay a month ahead would give
        // an error here.
        Time.Reach(now.AddHours(World.Economy.time_box.hours));
        Assert.That((Player.Error("Game/TimeBoxOpen"), Player.Error("Game/HeroExplorationEnd", ("number", 1))), Is.EqualTo(("0", "0")));

        Time.Reach(now.AddDays(3));
        Player.Return();
        using var store = new AccountStore(Path);
        // Single fails unless all companies share one RollCall.Until.
        Assert.That(store.Together(() => store.Companies.All.Select(one => one.RollCall.Until).Distinct().Single()), Is.EqualTo(now.AddDays(3)),
            "they go on living");
    }
}
