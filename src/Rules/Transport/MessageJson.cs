using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Fablemarch.Rules;

/// <summary>
/// Serialises messages as JSON. Letters of all languages are written unescaped, and numbers can be read from texts.
/// </summary>
public static class MessageJson
{
    static readonly JsonSerializerOptions options = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver()
    };

    public static string Write(object message) => JsonSerializer.Serialize(message, options);

    /// <summary>Reads an object from JSON.</summary>
    /// <returns>Null if the text is invalid.</returns>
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

    /// <summary>
    /// Copies the members of a JSON object to an existing object. Members that the JSON doesn't contain keep their
    /// values.
    /// </summary>
    public static void Fill(object known, JsonElement told)
    {
        foreach (var member in options.GetTypeInfo(known.GetType()).Properties)
            if (told.TryGetProperty(member.Name, out var value))
                member.Set!(known, value.Deserialize(member.PropertyType, options));
    }

    public static T? Read<T>(string text) where T : class => (T?)Read(text, typeof(T));
}
