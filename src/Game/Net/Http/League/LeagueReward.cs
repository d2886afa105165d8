namespace Fablemarch.Game.Net.Http;

/// <summary>Request that opens a reward box of the league.</summary>
public sealed class LeagueReward : HttpHandler
{
    public int r_gold { get; set; }

    public int r_chip { get; set; }

    public int r_spray_id { get; set; }

    public bool spray_message { get; set; }

    public int r_mod_id { get; set; }

    public bool mod_message { get; set; }

    public int r_item_id { get; set; }

    public bool item_message { get; set; }

    /// <summary>Number of reward boxes that the player can still open.</summary>
    public int l_box { get; set; }

    protected override string[] Needed => ["l_box"];

    public static void Request(int box, Action<LeagueReward>? callback) => Ask(new { box }, callback);

    public override void Succeed()
    {
        var rewards = new AddResourceData().AddGold(r_gold).AddChip(r_chip);
        rewards.AddMod(NotByMail(r_mod_id, mod_message))
            .AddSpray(NotByMail(r_spray_id, spray_message))
            .AddItem(NotByMail(r_item_id, item_message));
        UserData.Instance.IncResouce(RewardPlace.LeagueBox, rewards, "1", true);
        UserRecord.Instance.UpdateLeagueBox(l_box);
        UserRecord.Instance.UpdateOpenCount(ball: 0, ballSuper: 0, leagueBox: 1, supplyBreak: 0);
    }
}
