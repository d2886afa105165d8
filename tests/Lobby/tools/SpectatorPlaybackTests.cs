/*
 * Plays a battle as host, starts a second game that watches it under the host's nickname, and
 * requires the same winner and the same text from Follow. That text joins the health units began
 * with and what the heroes had left at the end. Another test needs no watcher: it lets the time
 * run out while no enemy stands.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class SpectatorPlaybackTests : OnlineBed
{
    /// <summary>
    /// The last number is the rank, and the host's own ending is expected from 30 on: of 1, 25 and
    /// 40 only 40 reaches that.
    /// </summary>
    [TestCase("1-1", "7,2,53,58,42", 1)]
    [TestCase("5-3", "36,2,53,58,42", 25, TestName = "Whoever_watches_a_battle_sees_everybody_come_as_healthy_as_he_was")] // Mansa Musa and the boss are so by passives.
    [TestCase("8-3", "7,2,53,58,42", 40, TestName = "Whoever_watches_a_battle_sees_what_an_ending_did")]
    public void Whoever_watches_a_battle_sees_its_end(string stage, string lineup, int rank)
    {
        // Both sides share these options and differ only in host: "yes" for the one who fights,
        // his nickname for the one who watches.
        string[] options = [$"stage={stage}", $"lineup={lineup}", $"rank={rank}", "seed=5", "endings=well"];
        var battle = new BattleExhibit();
        battle.Open(Loop, Chosen([.. options, "host=yes"]));
        string fought = Follow(() => battle.Result != null, FrameTime);
        // Read before Start(), after which UserData.Instance has to hold another nickname.
        string host = UserData.Instance.Nickname!;
        Assert.That(battle.Result!.Own.At != null, Is.EqualTo(rank >= 30), "his own ending was told");

        Start(); // Another game: the first still stands, but nobody plays it.
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        var watch = new SpectatorExhibit();
        watch.Open(Loop, Chosen([.. options, $"host={host}"]));
        string seen = Follow(() => watch.Result != null, 0.05f); // On a slower machine people begin at other moments.
        Assert.That(UserData.Instance.Nickname, Is.Not.EqualTo(host));
        Assert.That((watch.Result!.IsWon, seen), Is.EqualTo((battle.Result!.IsWon, fought)));
    }

    static Settings Chosen(string[] options)
    {
        var settings = new Settings();
        foreach (string option in options) settings.Add(option);
        return settings;
    }

    /// <summary>With how much health everybody began who was there from the start, and what heroes had left and had done.</summary>
    string Follow(Func<bool> isOver, float frame)
    {
        // Sorted by id, so the joined text does not depend on the order in which units began.
        var begun = new SortedDictionary<string, string>(StringComparer.Ordinal);
        Until(() =>
        {
            // Up to five frames pass per check, but none after the end, since isOver is asked
            // before each. TryAdd below keeps the first health seen for an id.
            for (int i = 0; i < 5 && !isOver(); i++)
            {
                Loop.Advance(frame);
                if (!BattleContext.IsOpen) continue;
                foreach (var unit in BattleContext.Units.getAll(true, []))
                    if (unit.Get<StageAIHandler>()!.isAIStart && BattleContext.Units.FindBattleUnit(unit) is { IsSummon: false }
                        && unit.Get<StageUnitStatus>() is { } one)
                        begun.TryAdd(unit.Get<CommandName>()!.id, $"{one.getUnit().template} {one.GetBaseHP()}");
            }
            return isOver();
        }, "the end of the battle", step: 0);
        return string.Join(", ", begun.Values.Concat(BattleContext.Heroes.heroStatus.Select(hero => $"{hero.curHp} {hero.dmgStat.killCount}")));
    }

    [Test]
    public void A_battle_that_the_clock_ends_between_two_waves_is_lost_whatever_its_heroes_wear()
    {
        var battle = new BattleExhibit();
        battle.Open(Loop, Chosen(["stage=1-1", "rank=60", "gear=9", "seed=5"]));
        Until(() => BattleContext.IsOpen && BattleContext.Controller is { Destroyed: false, isStart: true } && BattleContext.Clock.GetTime() > 1, "the fight");
        // The result is awaited as well, so a battle that ends early does not leave this waiting
        // for an empty field.
        Until(() => BattleContext.Controller!.isMobDefeat() || battle.Result != null, "nobody stands there");
        BattleContext.Clock.SetTimeLimit(0.01f);
        Until(() => battle.Result != null, "its end", step: 0.2f);
        Assert.That(battle.Result!.IsWon, Is.False);
    }
}
