/*
 * Opens world battles with a chosen stage and seed and checks that they are repeatable, can be
 * replayed from a record and come to an end even if units disappear. Open only starts a battle,
 * and the caller then advances the loop; Fight also runs it to its end and returns the result.
 * Other tests build on these two helpers.
 */
namespace Fablemarch.Game.Tests;

/// <summary>World battles as they are played: from the map to the last blow.</summary>
public sealed class WorldBattleTests : GameBed
{
    [TestCase("1-1")]
    [TestCase("14-1")]
    [TestCase("1-c1")]
    public void The_same_battle_is_fought_twice_alike(string stage)
    {
        var first = Fight(Loop, stage, "7");
        // Equal seeds must give equal logs, and another seed a different one. Without the second
        // check a seed that is ignored would go unnoticed.
        Assert.That(Fight(Loop, stage, "7").Log, Is.EqualTo(first.Log));
        Assert.That(Fight(Loop, stage, "8").Log, Is.Not.EqualTo(first.Log));
    }

    [Test]
    public void A_recorded_battle_plays_again_to_the_same_end()
    {
        string file = Path.GetTempFileName();
        // The first fight writes the file that the second one reads, so their order matters. The
        // results are compared by their text.
        var first = Fight(Loop, "1-1", "7", $"record={file}");
        Assert.That($"{Fight(Loop, "1-1", "7", $"replay={file}")}", Is.EqualTo($"{first}"));
        File.Delete(file);
    }

    [Test]
    public void No_battle_hangs_when_units_vanish([Range(1, 6)] int seed)
    {
        // These dice belong to the test and start from its seed, so a failing case can be repeated
        // with the same number.
        var dice = new Dice((ulong)seed);
        var battle = Open(Loop, seed % 2 == 0 ? "6-3" : "1-3", $"{seed}");
        while (battle.Outcome == null && Loop.Clock.Now < battle.Longest)
        {
            Loop.Advance(FrameTime);
            // Nothing is rolled until the units can be reached. After that only a roll of 0 out of
            // 60 goes on, which is about one frame in sixty.
            if (FactoryManager.Instance is not { } parts || parts.ResourceManager == null || dice.Below(60) > 0) continue;
            var all = parts.ResourceManager.unitController.getAll(true, []);
            if (all.Count > 0) all[dice.Below(all.Count)].Destroy();
        }
        Assert.That(battle.Outcome, Is.Not.Null);
    }

    /// <summary>Fights a battle to its end.</summary>
    internal static BattleResult Fight(Loop loop, string stage, string seed, params string[] options)
    {
        var battle = Open(loop, stage, seed, options);
        Assert.That(battle.Run(loop), "it should have come to an end");
        return battle.Result!;
    }

    internal static BattleExhibit Open(Loop loop, string stage, string seed, params string[] options)
    {
        var settings = new Settings();
        foreach (string option in (string[])[$"stage={stage}", $"seed={seed}", .. options]) settings.Add(option);
        var battle = new BattleExhibit();
        battle.Open(loop, settings);
        return battle;
    }
}
