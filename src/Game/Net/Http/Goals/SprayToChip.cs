using static Fablemarch.Rules.ToChipYield;

namespace Fablemarch.Game.Net.Http;

public sealed class SprayToChip() : ToChip(Kind.Spray)
{
    /// <param name="spray_id">Ids separated by commas. <paramref name="count"/> has a number for each.</param>
    public static void Request(string spray_id, string count, Action<SprayToChip>? callback) =>
        Ask(new { spray_id, count }, callback, interval: 1);
}
