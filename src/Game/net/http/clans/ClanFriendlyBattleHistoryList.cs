namespace Fablemarch.Game.Net.Http;

/// <summary>Who of the company has played against whom.</summary>
public sealed class ClanFriendlyBattleHistoryList : HttpHandler
{
    public ClanFriendlyHistory[] list { get; set; } = [];

    public override bool MayGetLost => true;

    public static void Request(Action<ClanFriendlyBattleHistoryList>? callback) => Ask(new { }, callback);

    public sealed class ClanFriendlyHistory
    {
        /// <summary>Who has asked for the match.</summary>
        public string a_n { get; set; } = "";

        public string d_n { get; set; } = "";

        /// <summary>"W" if he has won.</summary>
        public string r { get; set; } = "";

        public string t { get; set; } = "";
    }
}
