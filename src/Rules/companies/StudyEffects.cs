namespace Fablemarch.Rules;

/// <summary>What the studies of a company change for each of its members.</summary>
/// <param name="studies">All that were completed; those whose time is over bring nothing more.</param>
public sealed class StudyEffects(IEnumerable<StudyEffects.Study> studies, DateTime now)
{
    const MarchKind Drumrock = MarchKind.Bridge | MarchKind.Colossals;

    /// <summary>By kind: what it is about, and where it counts.</summary>
    static readonly (About About, MarchKind Where)[] kinds =
    [
        default,
        (About.GoldInYarn, MarchKind.None),
        (About.Yarn, Drumrock),
        (About.Yarn, MarchKind.Tales | MarchKind.Green | MarchKind.Stones),
        (About.Price, MarchKind.Green | MarchKind.Stones | Drumrock),
        (About.Price, MarchKind.Green),
        (About.Price, MarchKind.Stones | Drumrock),
        (About.Gold, MarchKind.Tales | MarchKind.Green),
        (About.InARow, MarchKind.Tales),
        (About.InARow, MarchKind.Green),
        (About.InARow, MarchKind.Tales | MarchKind.Green),
    ];

    readonly Study[] working = [.. studies.Where(one => one.Until > now)];

    enum About { Nothing, GoldInYarn, Yarn, Price, Gold, InARow }

    /// <summary>More gold for each ball of plain yarn that holds some.</summary>
    public int GoldInYarn => working.Sum(one => kinds[one.Kind].About == About.GoldInYarn ? one.Value : 0);

    /// <summary>What is left of the price, from 0 to 1.</summary>
    public float PriceOf(MarchKind march) => Math.Max(0, 100 - Sum(About.Price, march)) / 100f;

    /// <summary>How many more marches may follow each other.</summary>
    public int InARow(MarchKind march) => Sum(About.InARow, march);

    /// <summary>The gold of a march with what is added to it.</summary>
    public int Gold(MarchKind march, int gold) => gold + (int)((long)gold * Sum(About.Gold, march) / 100);

    /// <summary>The same for yarn. Where there is none, there is no more of it.</summary>
    public int Yarn(MarchKind march, int balls) => balls == 0 ? 0 : balls + Sum(About.Yarn, march);

    int Sum(About about, MarchKind march) => working.Sum(one => kinds[one.Kind] is var (what, where) && what == about && where.HasFlag(march) ? one.Value : 0);

    /// <param name="Kind">As clan_research numbers them.</param>
    /// <param name="Until">The end of all days for what lasts.</param>
    public readonly record struct Study(int Kind, int Value, DateTime Until);
}
