using System.Text.Json.Nodes;

namespace Fablemarch.Server;

/// <summary>The battle on the world map that a player has begun, until the next one.</summary>
sealed class WorldBattle
{
    public int Stage { get; set; }

    /// <summary>As <see cref="StageRow.PageOf"/> has it.</summary>
    public int Page { get; set; }

    public string Seed { get; set; } = "";

    /// <summary>Who set out, and what each carried, as the log will tell it.</summary>
    public string Team { get; set; } = "";

    /// <summary>The mark of the log that ended it.</summary>
    public string? Log { get; set; }

    /// <summary>What the game was told then. Should that have got lost, the same log brings the same again, and nothing twice.</summary>
    public JsonObject? Reply { get; set; }
}
