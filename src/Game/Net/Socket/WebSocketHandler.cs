using System.Text.Json;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Envelope of a received WebSocket message: its name in <see cref="H"/>, its payload in <see cref="C"/>, or an error
/// in <see cref="E"/>.
/// </summary>
public sealed class WebSocketHandler
{
    /// <summary>Code of <see cref="ErrorCode.NotConnected"/> as the server sends it.</summary>
    [FixedName] public static string ERROR_NOT_LOGIN => $"{ErrorCode.NotConnected:D}";

    public string? H { get; set; }

    /// <summary>Payload of the message: a JSON object, or a text that contains one.</summary>
    public JsonElement C { get; set; }

    /// <summary>
    /// Error code; null for a success. <see cref="ErrorCode.None"/> means that the server has failed to handle the
    /// message.
    /// </summary>
    public ErrorCode? E { get; set; }

    /// <summary>
    /// Number of the game's message that this one confirms, and of all before it. Null if it confirms none.
    /// </summary>
    public int? N { get; set; }

    /// <summary>See <see cref="WebSocketMessage.Sent"/>.</summary>
    internal object? Sent { get; set; }

    /// <summary>Reads the message and calls its handlers.</summary>
    /// <returns>False if the message is unknown.</returns>
    public bool handle(Action login)
    {
        if (H == null || !Messages.All.TryGetValue(H, out var type)) return false;
        bool isEmpty = C.ValueKind is JsonValueKind.Undefined or JsonValueKind.Null;
        if (isEmpty && E == ErrorCode.NotConnected)
        {
            login();
            return true;
        }
        string payload = C.ValueKind switch
        {
            JsonValueKind.Undefined or JsonValueKind.Null => "{}",
            JsonValueKind.String => C.GetString()!,
            _ => C.GetRawText(),
        };
        if (MessageJson.Read(payload, type) is not WebSocketMessage message)
            Loop.Current.Log.Warn($"Nobody can read what {H} says.");
        else if (isEmpty && E is { } error)
        {
            message.Sent = Sent;
            message.Failed(error);
        }
        else
        {
            UserRecord.Instance.Take(JsonElement.Parse(payload));
            message.Succeeded();
        }
        return true;
    }
}
