/*
 * Loads all tables as the game does and expects no log line, then works out the checksum of the
 * battle tables again and compares it with the stored one.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The built tables, loaded as in the game.</summary>
public sealed class ContentTests : GameBed
{
    [Test]
    public void All_tables_load_and_the_battle_tables_have_checksums()
    {
        var said = new List<string>();
        // Must be attached before loading, or messages would be missed.
        Loop.Log.Written += line => said.Add(line.Text);
        ScriptManager.LoadAllScripts(isForGame: true);
        Assert.That(said, Is.Empty);
        // The order counts, because the checksums are joined as hexadecimal text without a
        // separator.
        string[] battle = ["buff", "pattern", "unit", "stage_data", "item", "mod", "hero_upgrade", "defence_buff",
            "world_mission", "weekly_reward"];
        var sums = battle.Select(table =>
            Mathfx.Get(System.Text.Encoding.ASCII.GetBytes(Loop.Assets.Text($"tables/{table}.csv")!)).ToString("X"));
        Assert.That(Mathfx.DATA_CRC, Is.EqualTo(string.Concat(sums)));
        Assert.That(ScriptManager.IsCoreLoaded);
    }
}
