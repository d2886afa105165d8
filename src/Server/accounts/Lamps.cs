using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The two lamps under which old bookmarks are read, one for each rank.</summary>
sealed class Lamps(TombstoneInfo kept)
{
    /// <summary>What lies there, 0 for nothing, and when it will have been read, in Unix seconds.</summary>
    public (int Mod, long Ready) this[int rank]
    {
        get => rank == Rarity.Super ? (kept.d_s_m_i, Seconds(kept.d_s_m_t)) : (kept.d_l_m_i, Seconds(kept.d_l_m_t));
        set
        {
            string ready = value.Ready.ToString(CultureInfo.InvariantCulture);
            if (rank == Rarity.Super) (kept.d_s_m_i, kept.d_s_m_t) = (value.Mod, ready);
            else (kept.d_l_m_i, kept.d_l_m_t) = (value.Mod, ready);
        }
    }

    static long Seconds(string text) => long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out long seconds) ? seconds : 0;
}
