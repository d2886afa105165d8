namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the player's place in the league ranking, and for the best players.</summary>
public sealed class LeagueMain : BackgroundRequest
{
    // The ranking. Each list has one entry per player.
    public int[] rank { get; set; } = [];

    public int[] banner { get; set; } = [];

    public int[] wp { get; set; } = [];

    public string[] nickname { get; set; } = [];

    public string[] clanname { get; set; } = [];

    /// <summary>Unit ids of the heroes who must rest and can't fight in the league now, separated by commas.</summary>
    public string r_h { get; set; } = "";

    public Season? last_season { get; set; }

    /// <summary>Whether the player hasn't played in an earlier season.</summary>
    public bool first_season { get; set; }

    public string start_date { get; set; } = "";

    public int l_rank { get; set; }

    public int l_wp { get; set; }

    public int l_try { get; set; }

    public int l_box { get; set; }

    protected override string[] Needed => ["l_rank", "l_wp", "l_try", "l_box"];

    public static void Request(Action<LeagueMain>? callback) =>
        Ask(new { t = 1 }, callback, LeagueRankList.RequestInterval);

    public override void Succeed() => UserRecord.Instance.UpdateLeague(l_rank, l_wp, l_try, l_box);

    public sealed record Season
    {
        public int last_wp { get; set; }

        public int last_reward { get; set; }

        public int last_rank { get; set; }
    }
}
