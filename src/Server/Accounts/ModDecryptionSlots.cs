using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The two slots in which a player decrypts mods: one for legendary and one for super mods.</summary>
sealed class ModDecryptionSlots(TombstoneInfo kept)
{
    /// <summary>ID of the mod in a slot (0 for none), and the Unix time in seconds at which it is decrypted.</summary>
    public (int Mod, long Ready) this[int rank]
    {
        get => rank == Rarity.Super
            ? (kept.TombstoneDecryptionSuperID, Seconds(kept.TombstoneDecryptionSuperTime))
            : (kept.TombstoneDecryptionLegendaryID, Seconds(kept.TombstoneDecryptionLegendaryTime));
        set
        {
            string ready = value.Ready.ToString(CultureInfo.InvariantCulture);
            if (rank == Rarity.Super)
                (kept.TombstoneDecryptionSuperID, kept.TombstoneDecryptionSuperTime) = (value.Mod, ready);
            else (kept.TombstoneDecryptionLegendaryID, kept.TombstoneDecryptionLegendaryTime) = (value.Mod, ready);
        }
    }

    static long Seconds(string text) =>
        long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out long seconds) ? seconds : 0;
}
