namespace Fablemarch.Game.Net.Http;

/// <summary>Request for last week's league ranking. Each list in the reply has one entry per player.</summary>
public sealed class LeagueLastWeekRankList : BackgroundRequest
{
    public int[] rank { get; set; } = [];

    public int[] wp { get; set; } = [];

    public string[] nickname { get; set; } = [];

    public string[] clanname { get; set; } = [];

    /// <inheritdoc cref="LeagueRankList.Request"/>
    public static void Request(Action<LeagueLastWeekRankList>? callback, Action<float> elapsed) =>
        Ask(new { t = 1 }, callback, LeagueRankList.RequestInterval, elapsed);
}
