using System.Text.Json.Serialization;

namespace Fablemarch.Server;

/// <summary>
/// Kinds of weekly rankings, each of which counts another achievement. The values are the IDs of the table
/// "weekly_reward".
/// </summary>
enum WeeklyRewardKind
{
    /// <summary>Battles won in stages.</summary>
    [JsonStringEnumMemberName("Feet")] WonStages = 1,

    /// <summary>Different heroes who have won a battle, added up by day.</summary>
    [JsonStringEnumMemberName("Guests")] WinningHeroes,

    /// <summary>Points of battles won in stages, in thousands.</summary>
    [JsonStringEnumMemberName("Tales")] StagePoints,

    /// <summary>Sum of the challenge levels of the battles won.</summary>
    [JsonStringEnumMemberName("Again")] ChallengeLevels,

    /// <summary>League points won in matches.</summary>
    [JsonStringEnumMemberName("Green")] LeaguePoints,

    /// <summary>Points of the best Defence round of each day, in thousands.</summary>
    [JsonStringEnumMemberName("Candles")] DefencePoints,

    /// <summary>Points of the best battle against a SuperMonster of each day, in thousands.</summary>
    [JsonStringEnumMemberName("Giants")] SummonPoints,

    /// <summary>Destroyed parts of SuperMonsters.</summary>
    [JsonStringEnumMemberName("Parts")] SummonParts,

    /// <summary>Tombstone battles won. Higher grades count more.</summary>
    [JsonStringEnumMemberName("Stones")] TombstoneWins,
}
