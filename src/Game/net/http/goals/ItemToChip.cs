using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Game.Net.Http;

public sealed class ItemToChip() : ToChip(Kind.Item)
{
    /// <param name="item_id">Several, joined by commas, as their counts.</param>
    public static void Request(string item_id, string count, Action<ItemToChip>? callback) => Ask(new { item_id, count }, callback, interval: 1);
}
