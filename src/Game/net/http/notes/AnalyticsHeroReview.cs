using System.Text.Json;

namespace Fablemarch.Game.Net.Http;

/// <summary>Writes a note about a hero.</summary>
public sealed class AnalyticsHeroReview : HttpHandler
{
    const string WrittenToday = "162";
    const double ADay = 86_400;

    /// <summary>The number of the new note.</summary>
    public int seq { get; set; }

    /// <param name="wrtime">When the last one was written, in Unix seconds.</param>
    public sealed record WriteTime(double wrtime);

    public static void Request(string msg, int hero_id, Action<AnalyticsHeroReview>? callback) => Ask(new { msg, hero_id }, callback);

    public override void Failed()
    {
        if (E != WrittenToday || D == null || JsonSerializer.Deserialize<WriteTime>(D) is not { } last) Warn();
        else PopupMessage.MSG_WARNING(null, Lang.FILLED($"ERROR_{WrittenToday}", UIDefine.COUNTDOWN_STRING(last.wrtime + ADay - TimeUtil.GetUnixTimestamp(), false, false)), true, null);
    }
}
