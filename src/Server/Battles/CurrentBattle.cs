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

    // Accounts store these two numbers for every mode. The properties from Stage to ConquestRank name their meanings.
    [JsonInclude] int Place { get; set; }
    [JsonInclude] int Step { get; set; }

    /// <summary>World: ID of the stage.</summary>
    [JsonIgnore] public int Stage { get => Place; init => Place = value; }

    /// <summary>World: the sub-stage or challenge, see <see cref="StageRow"/>.</summary>
    [JsonIgnore] public int Page { get => Step; init => Step = value; }

    /// <summary>League: points that the opponent had when the match began.</summary>
    [JsonIgnore] public int RivalPoints { get => Place; init => Place = value; }

    /// <summary>Defence: the first round of the run.</summary>
    [JsonIgnore] public int FirstRound { get => Place; init => Place = value; }

    /// <summary>Defence: the current round.</summary>
    [JsonIgnore] public int Round { get => Step; set => Step = value; }

    /// <summary>Summon: ID of the SuperMonster.</summary>
    [JsonIgnore] public int MonsterId { get => Place; init => Place = value; }

    /// <summary>Summon: rank of the SuperMonster.</summary>
    [JsonIgnore] public int MonsterRank { get => Step; init => Step = value; }

    /// <summary>Tombstone: grade of the opponents, from 0.</summary>
    [JsonIgnore] public int Grade { get => Place; init => Place = value; }

    /// <summary>Tombstone: level of the opponents within their grade, from 0.</summary>
    [JsonIgnore] public int Level { get => Step; init => Step = value; }

    /// <summary>Conquest: its difficulty, see <see cref="Rules.ConquestRanks"/>.</summary>
    [JsonIgnore] public int ConquestRank { get => Place; init => Place = value; }

    /// <summary>
    /// Gold that a League, Tombstone, Defence or Summon battle has cost. It becomes 0 when the gold was refunded.
    /// </summary>
    public int Stake { get; set; }

    /// <summary>
    /// The series to which a Defence run belongs; null if no other run follows it by itself, and in other modes.
    /// </summary>
    public DefenceSeries? Series { get; set; }

    /// <summary>Nickname of the player whose lineup is fought; empty in most modes.</summary>
    public string Rival { get; init; } = "";

    public string Seed { get; set; } = "";

    /// <summary>
    /// The request that started the battle, see <see cref="BattleStartId"/>; empty for a request without a number.
    /// </summary>
    public string StartRequest { get; set; } = "";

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
