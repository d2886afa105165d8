namespace Fablemarch.Game.Tests;

/// <summary>World battles as they are played: from the map to the last blow.</summary>
public sealed class WorldBattleTests : GameBed
{
    [TestCase("1-1")]
    [TestCase("1-c1")]
    public void The_same_battle_is_fought_twice_alike(string stage)
    {
        string first = Fight(stage, "7");
        Assert.That(Fight(stage, "7"), Is.EqualTo(first));
        Assert.That(Fight(stage, "8"), Is.Not.EqualTo(first));
    }

    string Fight(string stage, string seed)
    {
        var settings = new Settings();
        settings.Add($"stage={stage}");
        settings.Add($"seed={seed}");
        var battle = new BattleExhibit();
        battle.Open(Loop, settings);
        Assert.That(battle.Run(Loop), "it should have come to an end");
        return $"{battle.Outcome}\n{UIDataManager.Instance.battleLog}";
    }
}
