using System.Text.Json;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>What has come: whose message it is, and its payload or why there is none.</summary>
public sealed class WebSocketHandler
{
    public string? H { get; set; }

    /// <summary>An object, or the text of one.</summary>
    public JsonElement C { get; set; }

    public ErrorCode E { get; set; }

    /// <returns>False when nobody here knows such a message.</returns>
    public bool handle(Action login)
    {
        if (H == null || !Messages.All.TryGetValue(H, out var type)) return false;
        bool isEmpty = C.ValueKind is JsonValueKind.Undefined or JsonValueKind.Null;
        if (isEmpty && E == ErrorCode.NotConnected)
        {
            login();
            return true;
        }
        string payload = isEmpty ? "{}" : C.ValueKind == JsonValueKind.String ? C.GetString()! : C.GetRawText();
        if (MessageJson.Read(payload, type) is not WebSocketMessage message) Loop.Current.Log.Warn($"Nobody can read what {H} says.");
        else if (isEmpty && E != ErrorCode.None) message.Failed(E);
        else
        {
            UserRecord.Instance.Take(JsonElement.Parse(payload));
            message.Succeeded();
        }
        return true;
    }
}
