namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the lineup of a player in last week's league ranking.</summary>
public sealed class LeagueLastWeekRankInfo : BackgroundRequest
{
    public int[] hero_id { get; set; } = [];

    public int[] hero_skin { get; set; } = [];

    public static void Request(string nickname, Action<LeagueLastWeekRankInfo>? callback) =>
        Ask(new { nickname }, callback);
}
