/*
 * Draws a prize from the treasure ship and books it as the kind that the reply names.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class TreasureShipDraw : HttpHandler
{
    /// <summary>Kind of the drawn prize: "mod", "item", "spray", "gold" or "chip".</summary>
    public string kind { get; set; } = "";

    /// <summary>
    /// Id of the prize; ignored for gold and chips.
    /// </summary>
    public int r_id { get; set; }

    /// <summary>
    /// Number of pieces, or the amount itself: "gold" with 500 here adds 500 gold.
    /// </summary>
    public int r_c { get; set; }

    /// <summary>Whether the prize was sent by mail.</summary>
    public bool send_message { get; set; }

    protected override string[] Needed => ["kind", "r_id", "r_c"];

    public static void Request(Action<TreasureShipDraw>? callback) => HttpAgent.NEW.Request(callback);

    public override void Succeed()
    {
        var bundle = new AddResourceData();
        // Gold and chips have no id, so they bypass the mail check.
        int id = kind is "gold" or "chip" ? 0 : NotByMail(r_id, send_message);
        // An unknown kind leaves the bundle empty, but it is still booked below.
        switch (kind)
        {
            case "mod": bundle.AddMod(id, r_c); break;
            case "item": bundle.AddItem(id, r_c); break;
            case "spray": bundle.AddSpray(id, r_c); break;
            case "gold": bundle.AddGold(r_c); break;
            case "chip": bundle.AddChip(r_c); break;
        }
        UserData.Instance.IncResouce(RewardPlace.JoeTreasureShipDraw, bundle, "", true);
    }
}
