namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the player's most recent league battles, oldest first.</summary>
public sealed class LeagueBattleLogList : BackgroundRequest
{
    const float RequestInterval = 300; // Least seconds between two requests. The game sends none sooner.

    public List<BattleRecordInfo> info { get; set; } = [];

    /// <inheritdoc cref="LeagueRankList.Request"/>
    public static void Request(Action<LeagueBattleLogList>? callback, Action<float> elapsed) =>
        Ask(new { t = 1 }, callback, RequestInterval, elapsed);

    public sealed record BattleRecordInfo
    {
        /// <summary>Nickname of the attacker.</summary>
        public string a_n { get; set; } = "";

        /// <summary>Nickname of the defender.</summary>
        public string d_n { get; set; } = "";

        /// <summary>Change of the attacker's league points.</summary>
        public int a_w { get; set; }

        /// <summary>Change of the defender's league points.</summary>
        public int d_w { get; set; }

        public string r { get; set; } = "";
    }
}
