using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Fablemarch.Game;

/// <summary>Reads and writes the JSON files that the game stores on the device.</summary>
public static class LocalJson
{
    static JsonSerializerOptions? options;

    static JsonSerializerOptions Options => options ??= new()
    {
        Converters = { new UtcTimeConverter() },
        // No browser reads these files, and escaping less keeps nested texts short.
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { SkipNulls } },
    };

    public static string Write<T>(T value) => JsonSerializer.Serialize(value, Options);

    public static T Read<T>(string text) =>
        JsonSerializer.Deserialize<T>(text, Options) ?? throw new FormatException("there is nothing in it");

    /// <summary>Parses a JSON list and leaves out null entries.</summary>
    public static IEnumerable<T> ReadAll<T>(string text) where T : class => Read<T?[]>(text).OfType<T>();

    /// <summary>
    /// Makes the parser ignore null for properties that can't be null, as old files contain it. The properties keep
    /// their default values.
    /// </summary>
    static void SkipNulls(JsonTypeInfo type)
    {
        foreach (var property in type.Properties)
            if (property is { Set: { } set, IsSetNullable: false })
                property.Set = (owner, value) => { if (value != null) set(owner, value); };
    }

    /// <summary>
    /// JSON converter that writes times in UTC and reads them as local time, without fractions of a second.
    /// </summary>
    sealed class UtcTimeConverter : JsonConverter<DateTime>
    {
        public override DateTime Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            reader.GetDateTime().ToLocalTime();

        public override void Write(Utf8JsonWriter writer, DateTime value, JsonSerializerOptions options) =>
            writer.WriteStringValue(
                value.ToUniversalTime().ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture));
    }

    internal static void ResetStatics() => options = null;
}
