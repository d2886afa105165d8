using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Game.Net.Http;

public sealed class ModToChip() : ToChip(Kind.Mod)
{
    /// <param name="mod_id">Ids separated by commas. <paramref name="count"/> has a number for each.</param>
    public static void Request(string mod_id, string count, Action<ModToChip>? callback) =>
        Ask(new { mod_id, count }, callback, interval: 1);
}
