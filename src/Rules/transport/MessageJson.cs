using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Fablemarch.Rules;

/// <summary>Messages as text. Letters of all languages stay readable; numbers may also come as text.</summary>
public static class MessageJson
{
    static readonly JsonSerializerOptions options = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, NumberHandling = JsonNumberHandling.AllowReadingFromString,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver()
    };

    public static string Write(object message) => JsonSerializer.Serialize(message, options);

    /// <returns>None for a text that nobody can read so.</returns>
    public static object? Read(string text, Type type)
    {
        try
        {
            return JsonSerializer.Deserialize(text, type, options);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Takes over what is told of a record; the rest holds.</summary>
    public static void Fill(object known, JsonElement told)
    {
        foreach (var member in options.GetTypeInfo(known.GetType()).Properties)
            if (told.TryGetProperty(member.Name, out var value)) member.Set!(known, value.Deserialize(member.PropertyType, options));
    }

    public static T? Read<T>(string text) where T : class => (T?)Read(text, typeof(T));
}
