namespace Fablemarch.Rules;

/// <summary>Sums up the bonuses that the active researches of a clan give to each member.</summary>
/// <param name="researches">All completed researches. Expired ones have no effect.</param>
public sealed class ClanResearchEffects(IEnumerable<ClanResearchEffects.ActiveResearch> researches, DateTime now)
{
    const ClanBuffModes Drumrock = ClanBuffModes.Defence | ClanBuffModes.Summon;

    /// <summary>
    /// For each kind of research: the value that it improves, and the battle modes in which it applies. The index is
    /// the kind in the table "clan_research".
    /// </summary>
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

    readonly ActiveResearch[] working = [.. researches.Where(research => research.Until > now)];

    enum EffectKind { Nothing, GoldInBalls, Balls, Price, Gold, InARow }

    /// <summary>Additional gold in each ball that contains gold.</summary>
    public int GoldInBalls =>
        working.Sum(research => kinds[research.Kind].About == EffectKind.GoldInBalls ? research.Value : 0);

    /// <summary>
    /// Share of a battle's price that the player still pays after the clan's discount, from 0 to 1: 0.8 if he saves 20
    /// %.
    /// </summary>
    public float PriceOf(ClanBuffModes march) => Math.Max(0, 100 - Sum(EffectKind.Price, march)) / 100f;

    /// <summary>Number of battles by which clan research extends the longest automatic series of battles.</summary>
    public int ExtraSeriesLength(ClanBuffModes march) => Sum(EffectKind.InARow, march);

    /// <summary>Adds the bonus to the gold of a battle, and returns the sum.</summary>
    public int Gold(ClanBuffModes march, int gold) => gold + (int)((long)gold * Sum(EffectKind.Gold, march) / 100);

    /// <summary>
    /// Adds the bonus to the balls of a battle, and returns the sum. A battle without balls gets no bonus.
    /// </summary>
    public int Balls(ClanBuffModes march, int balls) => balls == 0 ? 0 : balls + Sum(EffectKind.Balls, march);

    int Sum(EffectKind kind, ClanBuffModes march) =>
        working.Sum(research =>
            kinds[research.Kind] is var (what, where) && what == kind && where.HasFlag(march) ? research.Value : 0);

    /// <summary>The effect of one research.</summary>
    /// <param name="Kind">Kind of the effect, as in the table "clan_research".</param>
    /// <param name="Until"><see cref="DateTime.MaxValue"/> for a permanent effect.</param>
    public readonly record struct ActiveResearch(int Kind, int Value, DateTime Until);
}
