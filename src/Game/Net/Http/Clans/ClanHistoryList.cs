namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the notice and the news history of the player's clan.</summary>
public sealed class ClanHistoryList : BackgroundRequest
{
    public string notice { get; set; } = "";

    public ClanHistory[] list { get; set; } = [];

    public static void Request(Action<ClanHistoryList>? callback) => Ask(new { }, callback);

    public sealed class ClanHistory
    {
        public int kind { get; set; }
        public string v1 { get; set; } = "";
        public string v2 { get; set; } = "";
        public string t { get; set; } = "";
    }
}
