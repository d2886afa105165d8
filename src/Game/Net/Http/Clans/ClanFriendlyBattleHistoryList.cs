namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the list of friendly matches between members of the clan.</summary>
public sealed class ClanFriendlyBattleHistoryList : BackgroundRequest
{
    public ClanFriendlyHistory[] list { get; set; } = [];

    public static void Request(Action<ClanFriendlyBattleHistoryList>? callback) => Ask(new { }, callback);

    public sealed class ClanFriendlyHistory
    {
        /// <summary>Nickname of the player who started the match.</summary>
        public string a_n { get; set; } = "";

        /// <summary>Nickname of the player who was challenged.</summary>
        public string d_n { get; set; } = "";

        /// <summary>Result of the match: "W" if the player who started it has won.</summary>
        public string r { get; set; } = "";

        public string t { get; set; } = "";
    }
}
