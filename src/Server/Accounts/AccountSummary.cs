using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// The members of <see cref="Account"/> that requests of other players need, for rankings and the chat. It is read from
/// the stored account.
/// </summary>
sealed class AccountSummary
{
    public long Id { get; init; }
    public string Nickname { get; init; } = "";
    public int Banner { get; init; }

    /// <summary>See <see cref="NameLetters.ShapeOf"/>. It is calculated when it is needed.</summary>
    [JsonIgnore] public string NameShape => field ??= NameLetters.ShapeOf(Nickname);

    /// <summary>See <see cref="Account.Points"/>.</summary>
    public Dictionary<int, int> Points { get; init; } = [];
    public Dictionary<string, string> Platforms { get; init; } = [];
    public RecordSummary Records { get; init; } = new();
    public DaySummary Today { get; init; } = new();
    public BattleSummary? Battle { get; init; }
    [JsonPropertyName("March")] public ConquestSummary? Conquest { get; init; }

    /// <summary>Whether the player has begun a battle or a conquest for which the server still expects a log.</summary>
    public bool IsInBattle => Battle is { Log: null } or { HasMoreRounds: true } || Conquest != null;

    public sealed class RecordSummary
    {
        [JsonPropertyName("t_d_r")] public int TotalDefenceRound { get; init; }
    }

    public sealed class DaySummary
    {
        /// <summary>See <see cref="DailyProgress.Unheard"/>.</summary>
        public HashSet<string> Unheard { get; init; } = [];
    }

    /// <summary>See <see cref="CurrentBattle"/>.</summary>
    public sealed class BattleSummary
    {
        public string? Log { get; init; }
        [JsonPropertyName("GoesOn")] public bool HasMoreRounds { get; init; }
    }

    public sealed class ConquestSummary;
}
