using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The two lamps under which old bookmarks are read, one for each rank.</summary>
sealed class ModDecryptionSlots(TombstoneInfo kept)
{
    /// <summary>What lies there, 0 for nothing, and when it will have been read, in Unix seconds.</summary>
    public (int Mod, long Ready) this[int rank]
    {
        get => rank == Rarity.Super
            ? (kept.TombstoneDecryptionSuperID, Seconds(kept.TombstoneDecryptionSuperTime))
            : (kept.TombstoneDecryptionLegendaryID, Seconds(kept.TombstoneDecryptionLegendaryTime));
        set
        {
            string ready = value.Ready.ToString(CultureInfo.InvariantCulture);
            if (rank == Rarity.Super) (kept.TombstoneDecryptionSuperID, kept.TombstoneDecryptionSuperTime) = (value.Mod, ready);
            else (kept.TombstoneDecryptionLegendaryID, kept.TombstoneDecryptionLegendaryTime) = (value.Mod, ready);
        }
    }

    static long Seconds(string text) => long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out long seconds) ? seconds : 0;
}
