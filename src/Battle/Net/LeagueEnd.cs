/*
 * Reports the end of a league battle through the inherited Report, and in Succeed copies the
 * league standing from the reply into the user's record before it adds the rewards to the user's
 * resources.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

public sealed class LeagueEnd : BattleEndHandler
{
    public int r_item_id { get; set; }

    /// <summary>
    /// Goes into NotByMail together with r_item_id. The ID that comes back, not r_item_id itself,
    /// is what Succeed adds.
    /// </summary>
    public bool item_message { get; set; }

    public int l_rank { get; set; }

    /// <summary>League points won or lost in this battle.</summary>
    public int l_r_wp { get; set; }

    public int l_wp { get; set; }

    public int l_try { get; set; }

    public int l_box { get; set; }

    public LeagueRank? rank_list { get; set; }

    protected override string[] Needed => ["user_exp", "l_rank", "l_wp", "l_try", "l_box"];

    protected override string LeaveText => Lang.MSG("LEAGUE");

    public static void Request(Action<LeagueEnd>? callback) => Report(callback);

    public override void Succeed()
    {
        base.Succeed();
        // Passes on the values of the reply as they are. The change in l_r_wp isn't added to l_wp
        // here.
        UserRecord.Instance.UpdateLeague(l_rank, l_wp, l_try, l_box);
        UserRecord.Instance.UpdateResearchClearLeague();
        UserData.Instance.IncResouce(RewardPlace.League,
            new AddResourceData().AddGold(r_gold).AddBall(r_ball).AddMod(NotByMail(r_mod_id, mod_message))
                .AddItem(NotByMail(r_item_id, item_message)), "", true);
    }

    protected override void OpenLobby() => GameMaster.Instance.ToLeagueSelection();

    /// <summary>Best players of the league ranking. The arrays have one entry for each player.</summary>
    public sealed record LeagueRank
    {
        public int[] rank { get; set; } = [];

        public int[] wp { get; set; } = [];

        public string[] nickname { get; set; } = [];
    }
}
