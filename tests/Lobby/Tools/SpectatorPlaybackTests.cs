/*
 * Fights a battle as host, then replays it as a spectator in a second game instance on the same
 * server, and compares the winner and a summary of the units. Both sides get the same options,
 * including the seed, and Follow builds the summary while it advances the battle. A separate test
 * checks how a battle ends when time runs out.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class SpectatorPlaybackTests : OnlineBed
{
    [TestCase("1-1", "7,2,53,58,42", 1)]
    // Mansa Musa and the boss change the health of units with passive skills.
    [TestCase("5-3", "36,2,53,58,42", 25, TestName = "Spectator_sees_units_begin_with_the_same_health")]
    [TestCase("8-3", "7,2,53,58,42", 40, TestName = "Spectator_sees_the_effect_of_a_chain_attack")]
    public void Spectator_sees_the_end_of_the_battle(string stage, string lineup, int rank)
    {
        string[] options = [$"stage={stage}", $"lineup={lineup}", $"rank={rank}", "seed=5", "endings=well"];
        var battle = new BattleExhibit();
        battle.Open(Loop, Chosen([.. options, "host=yes"]));
        string fought = Follow(() => battle.Result != null, FrameTime);
        // Read before the second instance starts, because the spectator needs the host's name and
        // UserData.Instance then belongs to another player.
        string host = UserData.Instance.Nickname!;
        // Of the three cases only the one with rank 40 reaches 30, so only there a chain attack
        // must have happened.
        Assert.That(battle.Result!.Own.At != null, Is.EqualTo(rank >= 30), "a chain attack took place");

        Start(); // A second game instance. The first one still exists but doesn't run any more.
        ContentManager.SET_GAME_SERVER_URL(Server.Address.AbsoluteUri);
        var watch = new SpectatorExhibit();
        watch.Open(Loop, Chosen([.. options, $"host={host}"]));
        string seen = Follow(() => watch.Result != null, 0.05f); // On a slower device units start at other moments.
        Assert.That(UserData.Instance.Nickname, Is.Not.EqualTo(host));
        Assert.That((watch.Result!.IsWon, seen), Is.EqualTo((battle.Result!.IsWon, fought)));
    }

    static Settings Chosen(string[] options)
    {
        var settings = new Settings();
        foreach (string option in options) settings.Add(option);
        return settings;
    }

    /// <summary>
    /// The health with which each unit started that was there from the beginning, then the remaining health and the
    /// kills of the heroes.
    /// </summary>
    string Follow(Func<bool> isOver, float frame)
    {
        // Sorted by unit id, so the summary doesn't depend on the order in which units start,
        // which can differ with the frame length.
        var begun = new SortedDictionary<string, string>(StringComparer.Ordinal);
        Until(() =>
        {
            // Looks at the units after every frame, as a start health could otherwise be missed,
            // and stops as soon as the battle is over.
            for (int i = 0; i < 5 && !isOver(); i++)
            {
                Loop.Advance(frame);
                if (!BattleContext.IsOpen) continue;
                foreach (var unit in BattleContext.Units.getAll(true, []))
                    if (unit.Get<StageAIHandler>()!.isAIStart
                        && BattleContext.Units.FindBattleUnit(unit) is { IsSummon: false }
                        && unit.Get<StageUnitStatus>() is { } status)
                    {
                        // TryAdd keeps the first value, so later changes of health don't alter the
                        // entry.
                        begun.TryAdd(unit.Get<CommandName>()!.id, $"{status.getUnit().template} {status.GetBaseHP()}");
                    }
            }
            return isOver();
        }, "the end of the battle", step: 0);
        return string.Join(", ",
            begun.Values.Concat(
                BattleContext.Heroes.heroStatus.Select(hero => $"{hero.curHp} {hero.dmgStat.killCount}")));
    }

    [Test]
    public void Battle_that_runs_out_of_time_between_two_waves_is_lost()
    {
        var battle = new BattleExhibit();
        battle.Open(Loop, Chosen(["stage=1-1", "rank=60", "gear=9", "seed=5"]));
        Until(() =>
            BattleContext.IsOpen && BattleContext.Controller is { isStart: true }
            && BattleContext.Clock.GetTime() > 1, "the fight");
        Until(() => BattleContext.Controller!.isMobDefeat() || battle.Result != null, "no enemies are left");
        // The clock has already passed 1, so this limit is exceeded at once, while no enemy is
        // left to fight.
        BattleContext.Clock.SetTimeLimit(0.01f);
        Until(() => battle.Result != null, "the result of the battle", step: 0.2f);
        Assert.That(battle.Result!.IsWon, Is.False);
    }
}
