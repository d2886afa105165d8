using System.Text.Json;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Base class of requests that publish a review. Each day, a player can write one about heroes and one about lineups.
/// </summary>
public abstract class ReviewWrite : HttpHandler
{
    const double SecondsADay = 86_400;

    /// <summary>Number that the server has given to the new review.</summary>
    public int seq { get; set; }

    /// <summary>Additional data of a refused review.</summary>
    /// <param name="wrtime">Time of the player's last review, in Unix seconds.</param>
    public sealed record WriteTime(double wrtime);

    public override void Failed()
    {
        if (E != ErrorCode.WrittenToday || D == null || JsonSerializer.Deserialize<WriteTime>(D) is not { } last)
            Warn();
        else
            PopupMessage.MSG_WARNING(null,
                Lang.Format($"ERROR_{ErrorCode.WrittenToday:D}",
                    UIDefine.COUNTDOWN_STRING(last.wrtime + SecondsADay - TimeUtil.GetUnixTimestamp(), false, false)),
                    true, null);
    }
}
