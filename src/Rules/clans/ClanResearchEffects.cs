namespace Fablemarch.Rules;

/// <summary>What the studies of a company change for each of its members.</summary>
/// <param name="researches">All that were completed; those whose time is over bring nothing more.</param>
public sealed class ClanResearchEffects(IEnumerable<ClanResearchEffects.ActiveResearch> researches, DateTime now)
{
    const ClanBuffModes Drumrock = ClanBuffModes.Defence | ClanBuffModes.Summon;

    /// <summary>By kind: what it is about, and where it counts.</summary>
    static readonly (EffectKind About, ClanBuffModes Where)[] kinds =
    [
        default,
        (EffectKind.GoldInBalls, ClanBuffModes.None),
        (EffectKind.Balls, Drumrock),
        (EffectKind.Balls, ClanBuffModes.World | ClanBuffModes.League | ClanBuffModes.Tombstone),
        (EffectKind.Price, ClanBuffModes.League | ClanBuffModes.Tombstone | Drumrock),
        (EffectKind.Price, ClanBuffModes.League),
        (EffectKind.Price, ClanBuffModes.Tombstone | Drumrock),
        (EffectKind.Gold, ClanBuffModes.World | ClanBuffModes.League),
        (EffectKind.InARow, ClanBuffModes.World),
        (EffectKind.InARow, ClanBuffModes.League),
        (EffectKind.InARow, ClanBuffModes.World | ClanBuffModes.League),
    ];

    readonly ActiveResearch[] working = [.. researches.Where(one => one.Until > now)];

    enum EffectKind { Nothing, GoldInBalls, Balls, Price, Gold, InARow }

    /// <summary>More gold for each ball of plain yarn that holds some.</summary>
    public int GoldInBalls => working.Sum(one => kinds[one.Kind].About == EffectKind.GoldInBalls ? one.Value : 0);

    /// <summary>What is left of the price, from 0 to 1.</summary>
    public float PriceOf(ClanBuffModes march) => Math.Max(0, 100 - Sum(EffectKind.Price, march)) / 100f;

    /// <summary>How many more marches may follow each other.</summary>
    public int ExtraSeriesLength(ClanBuffModes march) => Sum(EffectKind.InARow, march);

    /// <summary>The gold of a march with what is added to it.</summary>
    public int Gold(ClanBuffModes march, int gold) => gold + (int)((long)gold * Sum(EffectKind.Gold, march) / 100);

    /// <summary>The same for yarn. Where there is none, there is no more of it.</summary>
    public int Balls(ClanBuffModes march, int balls) => balls == 0 ? 0 : balls + Sum(EffectKind.Balls, march);

    int Sum(EffectKind kind, ClanBuffModes march) =>
        working.Sum(one => kinds[one.Kind] is var (what, where) && what == kind && where.HasFlag(march) ? one.Value : 0);

    /// <param name="Kind">As clan_research numbers them.</param>
    /// <param name="Until">The end of all days for what lasts.</param>
    public readonly record struct ActiveResearch(int Kind, int Value, DateTime Until);
}
