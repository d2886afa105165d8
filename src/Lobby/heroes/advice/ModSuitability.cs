namespace Fablemarch.Lobby;

/// <summary>Sorts mods by how well they suit a hero's role: first by their effect, then by their rank.</summary>
sealed class ModSuitability(StageUnitScript hero)
{
    /// <summary>
    /// Priority of each kind of mod effect for the hero's role, by <see cref="BuffScript.DIVISION"/>. The lowest number suits best.
    /// </summary>
    readonly int[] likes = hero.feature switch
    {
        Unit.FEATURE.ATTACK => [5, 1, 6, 7, 3, 2, 4],
        Unit.FEATURE.DEFENCE => [3, 7, 1, 2, 4, 6, 5],
        Unit.FEATURE.RECOVERY => [7, 5, 2, 3, 1, 6, 4],
        Unit.FEATURE.BUFF or Unit.FEATURE.DEBUFF or Unit.FEATURE.DISPEL => [7, 2, 3, 4, 1, 6, 5],
        _ => [7, 1, 2, 4, 3, 5, 6],
    };

    /// <summary>Returns the owned mods that help the hero, the best first.</summary>
    public IEnumerable<ModScript> Suiting(IReadOnlyDictionary<int, int> owned) =>
        owned.Where(pair => pair.Value > 0).Select(pair => ModScript.GET(pair.Key)).OfType<ModScript>().Where(mod => mod.Helps(hero.race))
            .Order(Comparer<ModScript>.Create(Compare));

    /// <summary>Returns less than 0 if the first mod suits better.</summary>
    public int Compare(ModScript one, ModScript other)
    {
        int order = GetPreference(one, 0).CompareTo(GetPreference(other, 0));
        if (order == 0) order = other.Rank.CompareTo(one.Rank);
        return order != 0 ? order : CompareRest(one, other);
    }

    /// <summary>Sorts worn mods: the highest rank first, empty slots last.</summary>
    public int CompareWorn((int Place, ModScript? Mod) one, (int Place, ModScript? Mod) other)
    {
        if (one.Mod == null || other.Mod == null) return (one.Mod == null, one.Place).CompareTo((other.Mod == null, other.Place));
        int order = other.Mod.Rank.CompareTo(one.Mod.Rank);
        if (order == 0) order = GetPreference(one.Mod, 0).CompareTo(GetPreference(other.Mod, 0));
        return order != 0 ? order : CompareRest(one.Mod, other.Mod);
    }

    int CompareRest(ModScript one, ModScript other)
    {
        int order = 0;
        // Mods of higher ranks have more buffs.
        for (int buff = 1; buff <= (int)one.Rank && buff < ModScript.BUFF_MAX && order == 0; buff++)
            order = GetPreference(one, buff).CompareTo(GetPreference(other, buff));
        return order != 0 ? order : string.CompareOrdinal(one.name, other.name);
    }

    int GetPreference(ModScript mod, int buff) => likes[(int)(mod.GetBuff(buff)?.Division ?? BuffScript.DIVISION.NONE)];
}
