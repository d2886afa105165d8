using System.Text.Json.Serialization;

namespace Fablemarch.Server;

/// <summary>What is counted, by the numbers of the tables.</summary>
enum WeeklyRewardKind
{
    /// <summary>Pages won.</summary>
    [JsonStringEnumMemberName("Feet")] WonStages = 1,

    /// <summary>Different heroes who won that day.</summary>
    [JsonStringEnumMemberName("Guests")] WinningHeroes,

    /// <summary>Points of tales, in thousands.</summary>
    [JsonStringEnumMemberName("Tales")] StagePoints,

    /// <summary>How often the tales that were won had been told before.</summary>
    [JsonStringEnumMemberName("Again")] ChallengeLevels,

    /// <summary>Points won on the Long Green.</summary>
    [JsonStringEnumMemberName("Green")] LeaguePoints,

    /// <summary>The best round of a day on the bridge, in thousands.</summary>
    [JsonStringEnumMemberName("Candles")] DefencePoints,

    /// <summary>The best battle of a day against a colossal, in thousands.</summary>
    [JsonStringEnumMemberName("Giants")] SummonPoints,

    /// <summary>Parts taken off.</summary>
    [JsonStringEnumMemberName("Parts")] SummonParts,

    /// <summary>Old marches beaten, the older the more.</summary>
    [JsonStringEnumMemberName("Stones")] TombstoneWins,
}
