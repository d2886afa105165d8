using System.Text;

namespace Fablemarch.Lobby;

/// <summary>Describes a hero with a certain rank and tech.</summary>
sealed class HeroDescription(HeroData hero, int rank, int tech)
{
    const string Better = "greenL", Quiet = "tealL";

    static readonly IReadOnlyList<string> stats = ["Hp", "Attack", "Defence", "AttackSpeed", "MoveSpeed"];

    readonly StageUnitScript unit = hero.UNIT_SCRIPT;

    /// <summary>Names of the values that <see cref="Values"/> returns, one per line.</summary>
    public static string Titles => string.Join('\n', stats.Select(Lang.MSG));

    /// <summary>Returns the hero's values without equipment, one per line.</summary>
    public string Values() => string.Join('\n', Compared((rank, _) => Base(rank).Select(Digits.Read)));

    public string Write()
    {
        var text = new StringBuilder(Traits(Quiet)).Append('\n');
        AddItem(text);
        text.Append($"\n{Lang.MSG("DESC_CHAIN_ATTACK")}\n- {hero.GetChainSkill().GetSkillDesc(rank)}\n");
        AddMods(text);
        return text.ToString().TrimStart('\n');
    }

    /// <summary>
    /// Returns text lines for the planned levels. Lines that differ from those for the current levels are green.
    /// </summary>
    IEnumerable<string> Compared(Func<int, int, IEnumerable<string>> linesAt) =>
        linesAt(rank, tech)
            .Zip(linesAt(hero.Rank, hero.Tech),
                static (planned, now) => planned == now ? now : $"<color={Better}>{planned}</color>");

    float[] Base(int rank)
    {
        unit.GetAbilityForUI(rank, out float hp, out float atk, out float def, out float atkSpeed, out float moveSpeed);
        return [hp, atk, def, atkSpeed, moveSpeed];
    }

    /// <summary>
    /// Returns the hero's innate traits; empty if he has none. <c>quiet</c> is the text colour for less important
    /// words.
    /// </summary>
    /// <param name="quiet">Colour of words that only explain.</param>
    public string Traits(string quiet)
    {
        var text = new StringBuilder();
        if (unit.resistance != Unit.RESISTANCE.NONE)
            text.Append("\n- ")
                .Append(
                    Lang.JoinWords(Lang.MSG(unit.resistance.Name()), $"<color={quiet}>{Lang.MSG("RESISTANCE")}</color>"));
        if (StageUnitScript.GET(unit.focus) is { } rival) text.Append($"\n- {Lang.Format("FOCUS_UNIT", rival.name)}");
        else if (unit.focusRace > 0) text.Append($"\n- {Lang.MSG($"FOCUS_RACE_{unit.focus}")}");
        for (int slot = SkillSlot.Fixed; slot <= SkillSlot.LastChoice; slot++)
        {
            if (unit.GetSkill(slot) is not { } skill || !skill.isJoinSkill()) continue;
            string race = skill.Sort switch
            {
                HeroSkill.SORT.ACTIVE_JOIN_HISTORY_HERO => "HISTORY",
                HeroSkill.SORT.ACTIVE_JOIN_MYTHOLOGY_HERO => "MYTHOLOGY",
                _ => "LITERATURE"
            };
            string friends = skill.GetLinkUnitsToString();
            text.Append(
                $"\n- {Lang.Format("HERO_JOIN_SKILL_DESC", Lang.MSG(race), skill.SkillName, friends + Lang.Instance.ToHangleConsonant2(friends))}");
        }
        return text.Length == 0 ? "" : Lang.MSG("HERO_TRAIT") + text;
    }

    void AddItem(StringBuilder text)
    {
        if (hero.Item is not { } item) return;
        text.Append($"\n{item.GetNameWithColor()} ({Lang.MSG($"ITEM_DIVISION_{item.GetDivision()}")})\n");
        foreach (string line in Compared((rank, tech) => LinesOf(item.GetAbility(tech), Base(rank))))
            if (line != "") text.Append(line).Append('\n');
    }

    /// <summary>
    /// Returns one text line for each value that an item can raise, with the item's bonus. The line is empty if the
    /// item doesn't raise this value.
    /// </summary>
    static IEnumerable<string> LinesOf(float[] more, float[] own)
    {
        for (int i = 0; i < stats.Count; i++)
            yield return more[i] > 0 ? $"- {Lang.MSG(stats[i])} ({Digits.Read(own[i])}) +{Digits.Read(more[i])}" : "";
        yield return Share("CriticalRate", more[5]);
        yield return more[6] > 0
            ? $"- {Lang.MSG("CriticalDamage")} {Digits.Read((more[6] + 1) * 100)}{Lang.PERCENT}"
            : "";
        yield return Share("AddDamage", more[7]);
        yield return Share("CombatRegen", more[8]);
        yield return Share("Regen", more[9]);

        static string Share(string key, float value) =>
            value > 0 ? string.Create(Lang.Notation, $"- {Lang.MSG(key)} {value:N2}{Lang.PERCENT}") : "";
    }

    /// <summary>
    /// Adds the effects of all mods. Equal effects are added up, except the one that depends on the hero's health.
    /// </summary>
    void AddMods(StringBuilder text)
    {
        text.Append($"\n{Lang.Format("MOD_NOTICE_COUNT", hero.GetModCount())}");
        var sums = new OrderedDictionary<Unit.BUFF_KIND, (float Value, BuffScript First)>();
        foreach (int id in hero.ModID)
            for (int i = 0; i < ModScript.BUFF_MAX && ModScript.GET(id)?.GetBuff(i) is { } buff; i++)
            {
                if (buff.Kind == Unit.BUFF_KIND.BUFF_HP_UNDER_GET) text.Append($"\n- {buff.BuffToString()}");
                else
                    sums[buff.Kind] = sums.TryGetValue(buff.Kind, out var known)
                        ? (known.Value + buff.Value, known.First)
                        : (buff.Value, buff);
            }
        foreach (var (kind, (value, first)) in sums)
            text.Append($"\n- {BuffString.GET(kind)?.BuffToString(value, first.Timer, first.Value2)}");
    }
}
