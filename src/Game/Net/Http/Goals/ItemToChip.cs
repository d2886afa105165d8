using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Game.Net.Http;

public sealed class ItemToChip() : ToChip(Kind.Item)
{
    /// <param name="item_id">Ids separated by commas. <paramref name="count"/> has a number for each.</param>
    public static void Request(string item_id, string count, Action<ItemToChip>? callback) =>
        Ask(new { item_id, count }, callback, interval: 1);
}
