/*
 * Opens the event's box and books its content. The reply has three numbered fields for each of
 * five kinds of reward, which the array properties gather by kind. On success, all five arrays go
 * into one bundle for a single booking, and then the count of letters is updated.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class EventFoolsDayBox : HttpHandler
{
    public int r_gold_1 { get; set; }

    public int r_gold_2 { get; set; }

    public int r_gold_3 { get; set; }

    public int r_chip_1 { get; set; }

    public int r_chip_2 { get; set; }

    public int r_chip_3 { get; set; }

    public int r_spray_id_1 { get; set; }

    public int r_spray_id_2 { get; set; }

    public int r_spray_id_3 { get; set; }

    public int r_mod_id_1 { get; set; }

    public int r_mod_id_2 { get; set; }

    public int r_mod_id_3 { get; set; }

    public int r_item_id_1 { get; set; }

    public int r_item_id_2 { get; set; }

    public int r_item_id_3 { get; set; }

    /// <summary>Seconds until the player can open the event's box again.</summary>
    public long time { get; set; }

    /// <summary>Number of letters in the player's mail.</summary>
    public int m_c { get; set; }

    /// <summary>
    /// Built anew from the fields at each read, so changing the returned array doesn't change the
    /// reply.
    /// </summary>
    public int[] Gold => [r_gold_1, r_gold_2, r_gold_3];

    public int[] Chips => [r_chip_1, r_chip_2, r_chip_3];

    public int[] Sprays => [r_spray_id_1, r_spray_id_2, r_spray_id_3];

    public int[] Mods => [r_mod_id_1, r_mod_id_2, r_mod_id_3];

    public int[] Items => [r_item_id_1, r_item_id_2, r_item_id_3];

    public static void Request(Action<EventFoolsDayBox>? callback) => HttpAgent.NEW.Request(callback);

    public override void Succeed()
    {
        UserData.Instance.IncResouce(RewardPlace.EventAprilFoolBox,
            new AddResourceData().AddGold(Gold).AddChip(Chips).AddSpray(Sprays).AddMod(Mods).AddItem(Items), "", true);
        // Sets the count instead of increasing it, because the reply contains the total; the
        // present count is passed as the alternative.
        UIDataManager.Instance.messageCount = ValueOr(m_c, UIDataManager.Instance.messageCount);
    }
}
