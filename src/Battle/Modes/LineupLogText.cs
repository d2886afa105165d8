using System.Globalization;

namespace Fablemarch.Battle;

/// <summary>
/// Converts a lineup to text and back, for the recorded commands of a battle: twelve numbers for each hero, separated
/// by commas.
/// </summary>
public static class LineupLogText
{
    /// <summary>
    /// Number of values that the text contains for each hero: ID, skin, ranks, equipment and others.
    /// </summary>
    public const int ValuesPerHero = 12;

    /// <summary>Returns the data of all heroes in a lineup, without its empty positions.</summary>
    public static List<HeroInfo> Of(HeroData?[] heroes) => [.. from hero in heroes where hero != null select Of(hero)];

    public static string Write(List<HeroInfo> infos) => string.Join(',', infos.SelectMany(info => (int[])
        [info.id, info.skin, info.spray, info.r, info.t, info.s, info.i, info.m0, info.m1, info.m2, info.m3, info.m4])
            .Select(value => value.ToString(CultureInfo.InvariantCulture)));

    /// <summary>Reads a lineup from a single text or from separate values. An empty text gives an empty list.</summary>
    public static List<HeroInfo> Read(CommandParameters parameters)
    {
        string[] values = parameters.Length == 1
            ? parameters.Text(0).Split(',', StringSplitOptions.RemoveEmptyEntries)
            : [.. parameters.Select(parameter => parameter.Text)];
        if (values.Length % ValuesPerHero != 0)
            throw new FormatException($"A line-up has {ValuesPerHero} values a hero, this one {values.Length}.");
        return [.. values.Chunk(ValuesPerHero).Select(Read)];
    }

    /// <summary>Returns the data of a hero that the log contains.</summary>
    static HeroInfo Of(HeroData hero) => new()
    {
        id = hero.ID, skin = hero.GetSkinID(), spray = (short)hero.GetSprayID(), r = hero.Rank, t = hero.Tech,
        s = (short)hero.AdditionalSkillIndex,
        i = hero.Item?.ID ?? 0,
        m0 = (short)hero.ModID[0], m1 = (short)hero.ModID[1], m2 = (short)hero.ModID[2], m3 = (short)hero.ModID[3],
        m4 = (short)hero.ModID[4],
    };

    static HeroInfo Read(string[] hero)
    {
        int Whole(int i) => int.Parse(hero[i], CultureInfo.InvariantCulture);
        short Short(int i) => short.Parse(hero[i], CultureInfo.InvariantCulture);
        return new()
        {
            id = Whole(0), skin = Whole(1), spray = Short(2), r = Whole(3), t = Whole(4), s = Short(5), i = Whole(6),
            m0 = Short(7), m1 = Short(8), m2 = Short(9), m3 = Short(10), m4 = Short(11),
        };
    }
}
