using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Game.Net.Http;

public sealed class ModToChip() : ToChip(Kind.Mod)
{
    /// <param name="mod_id">Several, joined by commas, as their counts.</param>
    public static void Request(string mod_id, string count, Action<ModToChip>? callback) => Ask(new { mod_id, count }, callback, interval: 1);
}
