namespace Fablemarch.Game.Net.Http;

/// <summary>The player's last league battles, the oldest first.</summary>
public sealed class LeagueBattleLogList : HttpHandler
{
    const float Interval = 300;

    public List<BattleRecordInfo> info { get; set; } = [];

    public override bool MayGetLost => true;

    /// <inheritdoc cref="LeagueRankList.Request"/>
    public static void Request(Action<LeagueBattleLogList>? callback, Action<float> elapsed) => Ask(new { t = 1 }, callback, Interval, elapsed);

    public sealed record BattleRecordInfo
    {
        /// <summary>Who attacked.</summary>
        public string a_n { get; set; } = "";

        public string d_n { get; set; } = "";

        /// <summary>What it brought the attacker.</summary>
        public int a_w { get; set; }

        public int d_w { get; set; }

        public string r { get; set; } = "";
    }
}
