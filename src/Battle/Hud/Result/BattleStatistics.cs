namespace Fablemarch.Battle;

/// <summary>Statistics of each unit in a battle, such as its damage, and the best unit for each of them.</summary>
sealed class BattleStatistics
{
    /// <summary>
    /// Number of values for each unit: damage dealt, damage taken, skills used, accuracy and evasion. The last two are
    /// percentages.
    /// </summary>
    const int ValueCount = 5;

    readonly float[][] values;
    readonly int[] best = new int[ValueCount];

    public BattleStatistics(IReadOnlyList<StageUnitStatus?> fighters)
    {
        Fighter = [.. fighters];
        values = [.. fighters.Select(Of)];
        for (int kind = 0; kind < ValueCount; kind++)
            for (int i = 1; i < values.Length; i++)
                // Of two equal units, the first one counts as the best.
                if (values[i][kind] > values[best[kind]][kind]) best[kind] = i;
    }

    /// <summary>Status of each unit. Null if its position was empty or the unit no longer exists.</summary>
    public StageUnitStatus?[] Fighter { get; }

    public float this[int fighter, int kind] => fighter < values.Length ? values[fighter][kind] : 0;

    /// <summary>Whether a unit is the best of a kind. If all units are equally good, none is.</summary>
    public bool IsBest(int fighter, int kind) =>
        best[kind] == fighter
            && values.Where((other, i) => Fighter[i] != null && other[kind] < values[fighter][kind]).Any();

    /// <summary>
    /// Returns the player's hero with the highest value of a kind, without the hero that was returned for the previous
    /// kind.
    /// </summary>
    public HeroData? BestOwn(int kind)
    {
        var before = kind > 0 ? BestOwn(kind - 1) : null;
        HeroData? best = null;
        float most = float.MinValue;
        for (int i = 0; i < Math.Min(LineupManager.MEMBEM_MAX, Fighter.Length); i++)
        {
            if (Fighter[i] is not { Destroyed: false } hero || hero.GetHeroData() == before) continue;
            if (values[i][kind] <= most) continue;
            best = hero.GetHeroData();
            most = values[i][kind];
        }
        return best;
    }

    /// <summary>
    /// Returns the player's heroes: first the one who dealt the most damage, then the one who took the most, then the
    /// others.
    /// </summary>
    public List<HeroData> OwnByDeeds()
    {
        HeroData?[] best = [BestOwn(0), BestOwn(1)];
        var own = Fighter.Take(LineupManager.MEMBEM_MAX).Where(static one => one is { Destroyed: false })
            .Select(static one => one!.GetHeroData());
        return [.. best.OfType<HeroData>().Union(own)];
    }

    /// <summary>
    /// Returns the status components of the units in the order of the lineup, the player's team first.
    /// </summary>
    public static List<StageUnitStatus?> Fighters(bool bothSides)
    {
        var heroes = BattleContext.Heroes.heros;
        return [.. heroes.Take(bothSides ? heroes.Count : LineupManager.MEMBEM_MAX)
            .Select(hero => hero != null ? hero.Get<StageUnitStatus>() : null)];
    }

    /// <summary>Returns the values of a unit, in the order of the kinds.</summary>
    static float[] Of(StageUnitStatus? fighter) => fighter == null ? new float[ValueCount] :
    [
        (int)(fighter.dmgStat.commonGiveDamage + fighter.dmgStat.skillGiveDamage),
        (int)(fighter.dmgStat.commonGetDamage + fighter.dmgStat.skillGetDamage),
        fighter.dmgStat.skillUseCount,
        fighter.GetAccuracyRate(),
        fighter.GetEvadeRate(),
    ];
}
