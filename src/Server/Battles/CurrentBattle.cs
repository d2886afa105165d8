using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Fablemarch.Server;

/// <summary>
/// The battle that a player has started most recently. It is stored until the player starts another one.
/// </summary>
sealed class CurrentBattle
{
    public enum Kind { World, League, Defence, Summon, Friendly, Tombstone, Conquest }

    public Kind Mode { get; set; }

    /// <summary>
    /// World: the stage. League: the opponent's points. Defence: the first round of the run. Summon: ID of the monster.
    /// Tombstone: the grade. Conquest: the class.
    /// </summary>
    public int Place { get; set; }

    /// <summary>
    /// World: the sub-stage or challenge, see <see cref="StageRow"/>. Defence: the current round. Summon: rank of the
    /// monster. Tombstone: the level.
    /// </summary>
    public int Step { get; set; }

    /// <summary>Gold that a Defence run has cost. It becomes 0 when the gold was refunded.</summary>
    public int Stake { get; set; }

    /// <summary>
    /// The series to which a Defence run belongs; null if no other run follows it by itself, and in other modes.
    /// </summary>
    public DefenceSeries? Series { get; set; }

    /// <summary>Nickname of the player whose lineup is fought; empty in most modes.</summary>
    public string Rival { get; set; } = "";

    public string Seed { get; set; } = "";

    public DateTime Begun { get; set; }

    /// <summary>Start of the battle by the monotonic clock, which a change of the system time doesn't affect.</summary>
    public long Stamp { get; set; }

    /// <summary>
    /// The player's heroes as <see cref="BattleLog.TeamOf"/> writes them. The log must name the same ones.
    /// </summary>
    public string Team { get; set; } = "";

    /// <summary>
    /// The heroes of the other player as <see cref="BattleLog.TeamOf"/> writes them; empty without another player.
    /// </summary>
    public string Foes { get; set; } = "";

    /// <summary>
    /// Value of <see cref="Log"/> for a battle that the player has left. It was counted as lost, and later logs are
    /// refused.
    /// </summary>
    public const string WasLeft = "left";

    /// <summary>Hash of the last accepted log; null before the first.</summary>
    public string? Log { get; set; }

    /// <summary>
    /// Reply to the last accepted log. It is sent again if the game repeats that log, so that nothing counts twice.
    /// </summary>
    public JsonObject? Reply { get; set; }

    /// <summary>
    /// Whether the battle has further logs, as a Defence run has one for each round. Otherwise the first accepted log
    /// ends the battle.
    /// </summary>
    [JsonPropertyName("GoesOn")] public bool HasMoreRounds { get; set; }
}
