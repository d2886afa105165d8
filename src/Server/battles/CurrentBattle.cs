using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Fablemarch.Server;

/// <summary>The battle that a player has begun, of whatever kind, until the next one.</summary>
sealed class CurrentBattle
{
    public enum Kind { World, League, Defence, Summon, Friendly, Tombstone, Conquest }

    public Kind Mode { get; set; }

    /// <summary>The tale, the colossal, or how many points the opponent had.</summary>
    public int Place { get; set; }

    /// <summary>Its page, the round, or the colossal's rank.</summary>
    public int Step { get; set; }

    /// <summary>The gold with which he has set out for the bridge, until he has it back.</summary>
    public int Stake { get; set; }

    /// <summary>Whose lineup they meet; nobody's in most.</summary>
    public string Rival { get; set; } = "";

    public string Seed { get; set; } = "";

    public DateTime Begun { get; set; }

    /// <summary>The same on the clock that nobody sets.</summary>
    public long Stamp { get; set; }

    /// <summary>Who set out, and what each carried, as the log will tell it.</summary>
    public string Team { get; set; } = "";

    /// <summary>The same of another player's lineup; empty without one.</summary>
    public string Foes { get; set; } = "";

    /// <summary>In place of a log: nobody has told the end, and nobody can any more.</summary>
    public const string WasLeft = "left";

    /// <summary>The mark of the log that came last.</summary>
    public string? Log { get; set; }

    /// <summary>What the game was told then. Should that have got lost, the same log brings the same again, and nothing twice.</summary>
    public JsonObject? Reply { get; set; }

    /// <summary>Another log follows, as after a round of many; else the first that counts has ended it.</summary>
    [JsonPropertyName("GoesOn")] public bool HasMoreRounds { get; set; }
}
