using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Game.Net.Http;

public sealed class SprayToChip() : ToChip(Kind.Spray)
{
    /// <param name="spray_id">Several, joined by commas, as their counts.</param>
    public static void Request(string spray_id, string count, Action<SprayToChip>? callback) => Ask(new { spray_id, count }, callback, interval: 1);
}
