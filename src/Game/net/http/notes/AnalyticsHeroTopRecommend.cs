namespace Fablemarch.Game.Net.Http;

/// <summary>The note about a hero that others like best.</summary>
public sealed class AnalyticsHeroTopRecommend : HttpHandler
{
    /// <summary>Empty when nobody has written yet.</summary>
    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";

    public static void Request(int hero_id, Action<AnalyticsHeroTopRecommend>? callback) => Ask(new { hero_id }, callback);
}
