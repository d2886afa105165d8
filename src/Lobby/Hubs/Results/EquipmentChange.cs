namespace Fablemarch.Lobby;

/// <summary>
/// Describes how new equipment would change a hero. Gains are green and losses red, for a dark background.
/// </summary>
static class EquipmentChange
{
    const string GainColor = "greenL", LossColor = "redL";

    static readonly IReadOnlyList<string> keys =
        ["Hp", "Attack", "Defence", "AttackSpeed", "MoveSpeed", "CriticalRate", "CriticalDamage", "AddDamage",
            "CombatRegen", "Regen"];

    /// <summary>
    /// Returns one line for each ability that would change if the hero got another item: the new value, and the
    /// difference to the current one. Percentages only have the difference.
    /// </summary>
    public static string Abilities(HeroData hero, ItemScript item)
    {
        // The first abilities, up to this number, are shown with their new value. The others are percentages.
        const int ValuesWithTotal = 5;
        float[] now = ValuesOf(hero), then = ValuesOf(new HeroData(hero.ID, hero.Rank, hero.Tech) { Item = item });
        var lines = new List<string>();
        for (int place = 0; place < keys.Count; place++)
        {
            float change = then[place] - now[place];
            string text = Difference(keys[place], MathF.Abs(change));
            if (text == Difference(keys[place], 0)) continue;
            string signed = (change > 0 ? "+" : "-") + text;
            string shown = place < ValuesWithTotal ? $"{Digits.Read(then[place])} ({signed})" : signed;
            lines.Add(Colored(change > 0, $"{Lang.MSG(keys[place])} {shown}"));
        }
        return string.Join('\n', lines);
    }

    /// <summary>
    /// Returns the effects of new mods, one line for each mod, then those of the mods that they would replace.
    /// </summary>
    public static string Effects(HeroData hero, IReadOnlyList<(int Place, ModScript Mod)> mods)
    {
        var gained = mods.Select(one => Colored(true, $"+ {Lang.JoinLines(one.Mod.GetBuffStrings())}"));
        var replaced = mods.Select(one => ModScript.GET(hero.ModID[one.Place])).OfType<ModScript>();
        var lost = replaced.Select(mod => Colored(false, $"- {Lang.JoinLines(mod.GetBuffStrings())}"));
        return string.Join('\n', gained.Concat(lost));
    }

    static float[] ValuesOf(HeroData hero) =>
        [hero.Hp, hero.Atk, hero.Def, hero.AtkSpeed, hero.MoveSpeed, hero.CriticalRate, hero.CriticalDamage,
            hero.RandomDamage, hero.Regen, hero.BreakRegen];

    static string Difference(string key, float value) => key switch
    {
        "CriticalRate" or "CombatRegen" or "Regen" => value.ToString("N2", Lang.Notation) + "%",
        "CriticalDamage" => Digits.Read(value * 100) + "%",
        "AddDamage" => Digits.Read(value) + "%",
        _ => Digits.Read(value),
    };

    static string Colored(bool isGain, string text) => $"<color={(isGain ? GainColor : LossColor)}>{text}</color>";
}
