using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>What has come: whose message it is, and its payload or why there is none.</summary>
public sealed class WebSocketHandler
{
    public const string ERROR_NOT_LOGIN = "168";

    static readonly JsonSerializerOptions lenient = new() { NumberHandling = JsonNumberHandling.AllowReadingFromString };

    public string? H { get; set; }

    /// <summary>An object, or the text of one.</summary>
    public JsonElement C { get; set; }

    public string? E { get; set; }

    /// <returns>None for a text that is no envelope.</returns>
    public static WebSocketHandler? Read(string text)
    {
        try
        {
            return JsonSerializer.Deserialize<WebSocketHandler>(text, lenient);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <returns>False when nobody here knows such a message.</returns>
    public bool handle(Action login)
    {
        if (H == null || !Messages.All.TryGetValue(H, out var type)) return false;
        bool isEmpty = C.ValueKind is JsonValueKind.Undefined or JsonValueKind.Null;
        if (isEmpty && E == ERROR_NOT_LOGIN) login();
        else if (isEmpty && E != null) Make(type, "{}")?.Failed(E);
        else Make(type, isEmpty ? "{}" : C.ValueKind == JsonValueKind.String ? C.GetString()! : C.GetRawText())?.Succeeded();
        return true;
    }

    static WebSocketMessage? Make(Type type, string payload)
    {
        try
        {
            return (WebSocketMessage?)JsonSerializer.Deserialize(payload, type, lenient);
        }
        catch (JsonException fault)
        {
            Loop.Current.Log.Warn($"Nobody can read this {type.Name}: {fault.Message}");
            return null;
        }
    }
}
