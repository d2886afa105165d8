namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Base class of messages in the clan chat.</summary>
public abstract class ClanMessage<T> : WebSocketMessage<T> where T : ClanMessage<T>
{
    public string nickname { get; set; } = "";

    /// <summary>Time of the line in Unix seconds. 0 if the server doesn't send it.</summary>
    public int time { get; set; }

    public override void Failed(ErrorCode error)
    {
        base.Failed(error);
        if (error != ErrorCode.TooFast) ClanChat.ReportDoubt();
    }
}
