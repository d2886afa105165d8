using System.Globalization;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request that collects the rewards of one letter.</summary>
public sealed class MessageRecv : HttpHandler
{
    /// <summary>
    /// Seconds until the next letter can be taken. It is longer than <see cref="RequestInterval"/>, because another
    /// clock measures it.
    /// </summary>
    public const float NextLetterDelay = 0.65f;

    const float RequestInterval = 0.6f; // Least seconds between two requests. The game sends none sooner.

    static Dictionary<string, MessageData> asked = [];

    public int r_gold { get; set; }

    public int r_chip { get; set; }

    public int r_ball { get; set; }

    public int r_ball_super { get; set; }

    public int r_normal_mod_id { get; set; }

    public int r_normal_mod_count { get; set; }

    public int r_rare_mod_id { get; set; }

    public int r_rare_mod_count { get; set; }

    public int r_legendary_mod_id { get; set; }

    public int r_legendary_mod_count { get; set; }

    public int r_super_mod_id { get; set; }

    public int r_super_mod_count { get; set; }

    public int r_normal_item_id { get; set; }

    public int r_normal_item_count { get; set; }

    public int r_rare_item_id { get; set; }

    public int r_rare_item_count { get; set; }

    public int r_legendary_item_id { get; set; }

    public int r_legendary_item_count { get; set; }

    public int r_super_item_id { get; set; }

    public int r_super_item_count { get; set; }

    public int r_spray_id { get; set; }

    public int r_spray_count { get; set; }

    public int r_hero_id { get; set; }

    public int r_skin_id { get; set; }

    protected override string[] Needed => ["r_gold"];

    /// <summary>
    /// Sends the request. The letter object is kept until the reply comes, because the history needs the source of its
    /// rewards.
    /// </summary>
    public static void Request(MessageData letter, Action<MessageRecv>? callback)
    {
        asked[letter.seq.ToString(CultureInfo.InvariantCulture)] = letter;
        Ask(new { letter.seq }, callback, RequestInterval);
    }

    public override void Succeed()
    {
        var letter = asked[Sent["seq"]];
        asked.Remove(Sent["seq"]);
        UIDataManager.Instance.messageCount = Math.Max(0, UIDataManager.Instance.messageCount - 1);
        var gifts = new AddResourceData().AddGold(r_gold).AddChip(r_chip).AddBall(r_ball).AddBallSuper(r_ball_super);
        gifts.AddMod(r_normal_mod_id, r_normal_mod_count)
            .AddMod(r_rare_mod_id, r_rare_mod_count)
            .AddMod(r_legendary_mod_id, r_legendary_mod_count)
            .AddMod(r_super_mod_id, r_super_mod_count);
        gifts.AddItem(r_normal_item_id, r_normal_item_count)
            .AddItem(r_rare_item_id, r_rare_item_count)
            .AddItem(r_legendary_item_id, r_legendary_item_count)
            .AddItem(r_super_item_id, r_super_item_count);
        gifts.AddSpray(r_spray_id, r_spray_count).AddHero(r_hero_id).AddSkin(r_skin_id);
        UserData.Instance.IncResouce(letter.Place, gifts, letter.Words, true);
    }

    public override void Failed()
    {
        asked.Remove(Sent["seq"]);
        base.Failed();
    }

    internal static new void ResetStatics() => asked = [];
}
