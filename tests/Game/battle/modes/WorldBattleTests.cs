namespace Fablemarch.Game.Tests;

/// <summary>World battles as they are played: from the map to the last blow.</summary>
public sealed class WorldBattleTests : GameBed
{
    [TestCase("1-1")]
    [TestCase("1-c1")]
    public void The_same_battle_is_fought_twice_alike(string stage)
    {
        string first = Fight(Loop, stage, "7");
        Assert.That(Fight(Loop, stage, "7"), Is.EqualTo(first));
        Assert.That(Fight(Loop, stage, "8"), Is.Not.EqualTo(first));
    }

    /// <summary>Answers with how it ended and all that happened in it.</summary>
    internal static string Fight(Loop loop, string stage, string seed)
    {
        var settings = new Settings();
        settings.Add($"stage={stage}");
        settings.Add($"seed={seed}");
        var battle = new BattleExhibit();
        battle.Open(loop, settings);
        Assert.That(battle.Run(loop), "it should have come to an end");
        return $"{battle.Outcome}\n{UIDataManager.Instance.battleLog}";
    }
}
