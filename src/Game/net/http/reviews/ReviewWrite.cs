using System.Text.Json;

namespace Fablemarch.Game.Net.Http;

/// <summary>Writes a review. A player can write one about heroes and one about lineups each day.</summary>
public abstract class ReviewWrite : HttpHandler
{
    const double ADay = 86_400;

    /// <summary>Number of the new review.</summary>
    public int seq { get; set; }

    /// <param name="wrtime">Time of the player's last review, in Unix seconds.</param>
    public sealed record WriteTime(double wrtime);

    /// <summary>The typed text stays in its form, so the player can send it again.</summary>
    public override bool MayGetLost => true;

    public override void Failed()
    {
        if (E != ErrorCode.WrittenToday || D == null || JsonSerializer.Deserialize<WriteTime>(D) is not { } last) Warn();
        else
            PopupMessage.MSG_WARNING(null,
                Lang.FORMAT($"ERROR_{ErrorCode.WrittenToday:D}", UIDefine.COUNTDOWN_STRING(last.wrtime + ADay - TimeUtil.GetUnixTimestamp(), false, false)), true, null);
    }
}
