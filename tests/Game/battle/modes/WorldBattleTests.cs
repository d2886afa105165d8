namespace Fablemarch.Game.Tests;

/// <summary>World battles as they are played: from the map to the last blow.</summary>
public sealed class WorldBattleTests : GameBed
{
    [TestCase("1-1")]
    [TestCase("14-1")]
    [TestCase("1-c1")]
    public void The_same_battle_is_fought_twice_alike(string stage)
    {
        var first = Fight(stage, "7");
        Assert.That(Fight(stage, "7").Log, Is.EqualTo(first.Log));
        Assert.That(Fight(stage, "8").Log, Is.Not.EqualTo(first.Log));
    }

    [Test]
    public void A_recorded_battle_plays_again_to_the_same_end()
    {
        string file = Path.GetTempFileName();
        var first = Fight("1-1", "7", $"record={file}");
        var battle = Open("1-1", "7", $"replay={file}");
        Assert.That(battle.Run(Loop), "it should have come to an end");
        Assert.That($"{battle.Result}", Is.EqualTo($"{first}"));
        File.Delete(file);
    }

    [Test]
    public void Battles_in_a_row_leave_nothing_behind()
    {
        int after = 0;
        for (int i = 1; i <= 10; i++)
        {
            Fight("1-1", "7");
            if (i == 3) after = Components();
        }
        Assert.That(Components(), Is.EqualTo(after));

        int Components()
        {
            var (all, pooled) = (new List<Component>(), new List<Component>());
            Loop.Scenes.Root.CollectBelow(all, hiddenToo: true);
            ObjectPool.Instance.Object.CollectBelow(pooled, hiddenToo: true); // Heroes talk when they like: now and then it takes one bubble more.
            return all.Count - pooled.Count;
        }
    }

    [Test]
    public void No_battle_hangs_when_units_vanish([Range(1, 6)] int seed)
    {
        var dice = new Dice((ulong)seed);
        var battle = Open(seed % 2 == 0 ? "6-3" : "1-3", $"{seed}");
        while (battle.Outcome == null && Loop.Clock.Now < battle.Longest)
        {
            Loop.Advance(FrameTime);
            if (FactoryManager.Instance is not { } parts || parts.ResourceManager == null || dice.Below(60) > 0) continue;
            var all = parts.ResourceManager.unitController.getAll(true, []);
            if (all.Count > 0) all[dice.Below(all.Count)].Destroy();
        }
        Assert.That(battle.Outcome, Is.Not.Null);
    }

    BattleResult Fight(string stage, string seed, params string[] options)
    {
        var battle = Open(stage, seed, options);
        Assert.That(battle.Run(Loop), "it should have come to an end");
        return battle.Result!;
    }

    BattleExhibit Open(string stage, string seed, params string[] options)
    {
        var settings = new Settings();
        foreach (string option in (string[])[$"stage={stage}", $"seed={seed}", .. options]) settings.Add(option);
        var battle = new BattleExhibit();
        battle.Open(Loop, settings);
        return battle;
    }
}
