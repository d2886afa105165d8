namespace Fablemarch.Game.Net.Http;

/// <summary>Request that mixes four items into a new one.</summary>
public sealed class ItemMix : HttpHandler
{
    public int item_id { get; set; }

    /// <summary>Number of new items in the inventory; 0 if the new item was sent by mail.</summary>
    public int count { get; set; }

    public ToChipInfo[] list { get; set; } = [];

    protected override string[] Needed => ["item_id", "list"];

    /// <param name="item_id">Ids of the four items, separated by commas.</param>
    public static void Request(string item_id, Action<ItemMix>? callback) =>
        Ask(new { item_id }, callback, interval: 1);

    public override void Succeed()
    {
        var user = UserData.Instance;
        // The mixed items are removed first, so that there is room for the new item.
        foreach (var piece in list) user.DecItem(piece.i, piece.c);
        user.IncResouce(RewardPlace.Combination, new AddResourceData().AddItem(NotByMail(item_id, count == 0)), "item",
            true);
        UserRecord.Instance.UpdateCombineCount(0, 1, 0);
    }
}
