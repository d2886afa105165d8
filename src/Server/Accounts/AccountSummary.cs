using System.Globalization;
using System.Text.Json;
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

    /// <summary>
    /// Ranking tables in which the player has points, see <see cref="Account.Points"/>. PERF: an array takes a third of
    /// the memory of a dictionary.
    /// </summary>
    [JsonConverter(typeof(PointsReader))] public (int Table, int Points)[] Points { get; init; } = [];

    public Dictionary<string, string> Platforms { get; init; } = [];
    public RecordSummary Records { get; init; } = new();
    public DaySummary Today { get; init; } = new();
    public BattleSummary? Battle { get; init; }
    [JsonPropertyName("March")] public ConquestSummary? Conquest { get; init; }

    /// <summary>Whether the player has begun a battle or a conquest for which the server still expects a log.</summary>
    public bool IsInBattle => Battle is { Log: null } or { HasMoreRounds: true } || Conquest != null;

    /// <summary>The player's points in a ranking table; 0 for none.</summary>
    public int PointsIn(int table) => Array.Find(Points, one => one.Table == table).Points;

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

    /// <summary>Reads the tables in which a player has more than 0 points.</summary>
    sealed class PointsReader : JsonConverter<(int Table, int Points)[]>
    {
        public override (int Table, int Points)[] Read(ref Utf8JsonReader reader, Type typeToConvert,
            JsonSerializerOptions options)
        {
            var tables = new List<(int Table, int Points)>();
            while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
            {
                int table = int.Parse(reader.ValueSpan, CultureInfo.InvariantCulture);
                reader.Read();
                if (reader.GetInt32() is > 0 and var points) tables.Add((table, points));
            }
            return [.. tables];
        }

        public override void Write(Utf8JsonWriter writer, (int Table, int Points)[] value,
            JsonSerializerOptions options) => throw new NotSupportedException();
    }
}
