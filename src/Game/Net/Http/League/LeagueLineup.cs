namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the league lineup of another player.</summary>
public sealed class LeagueLineup : BackgroundRequest
{
    public int[] hero_id { get; set; } = [];

    public int[] hero_skin { get; set; } = [];

    public static void Request(string nickname, Action<LeagueLineup>? callback) => Ask(new { nickname }, callback);
}
