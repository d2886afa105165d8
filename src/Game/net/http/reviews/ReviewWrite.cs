using System.Text.Json;

namespace Fablemarch.Game.Net.Http;

/// <summary>A new note; one a day about heroes and one about fives.</summary>
public abstract class ReviewWrite : HttpHandler
{
    const double ADay = 86_400;

    /// <summary>The number of the new note.</summary>
    public int seq { get; set; }

    /// <param name="wrtime">When the last one was written, in Unix seconds.</param>
    public sealed record WriteTime(double wrtime);

    /// <summary>What was typed stays on its sheet.</summary>
    public override bool MayGetLost => true;

    public override void Failed()
    {
        if (E != ErrorCode.WrittenToday || D == null || JsonSerializer.Deserialize<WriteTime>(D) is not { } last) Warn();
        else
            PopupMessage.MSG_WARNING(null,
                Lang.FORMAT($"ERROR_{ErrorCode.WrittenToday:D}", UIDefine.COUNTDOWN_STRING(last.wrtime + ADay - TimeUtil.GetUnixTimestamp(), false, false)), true, null);
    }
}
