using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Lobby;

/// <summary>
/// Tells how much a mod helps a hero, and sorts mods by that. The effects of his recommended mods
/// (<see cref="RecommendModScript"/>) suit him best, the first one most, and after them others of their divisions. The
/// order of all other effects depends on his role.
/// </summary>
sealed class ModSuitability
{
    // Preference for effects that help the hero least. A lower number means a better effect.
    const int UnlistedPreference = 99;

    readonly StageUnitScript hero;

    /// <summary>
    /// Priority of each kind of mod effect for the hero, by <see cref="BuffScript.DIVISION"/>. The lowest number suits
    /// best.
    /// </summary>
    readonly int[] likes;

    /// <summary>
    /// Priority of the first effect of each recommended mod. All of them come before those in <see cref="likes"/>.
    /// </summary>
    readonly Dictionary<Unit.BUFF_KIND, int> wanted = [];

    public ModSuitability(StageUnitScript hero)
    {
        this.hero = hero;
        likes = hero.feature switch
        {
            Unit.FEATURE.ATTACK => [5, 1, 6, 7, 3, 2, 4],
            Unit.FEATURE.DEFENCE => [3, 7, 1, 2, 4, 6, 5],
            Unit.FEATURE.RECOVERY => [7, 5, 2, 3, 1, 6, 4],
            Unit.FEATURE.BUFF or Unit.FEATURE.DEBUFF or Unit.FEATURE.DISPEL => [7, 2, 3, 4, 1, 6, 5],
            _ => [7, 1, 2, 4, 3, 5, 6],
        };
        int[] set = RecommendModScript.GET(hero.id)?.mod ?? [];
        for (int i = set.Length - 1; i >= 0; i--)
        {
            if (ModScript.GET(set[i]) is not { } mod) continue;
            var division = mod.GetDivision();
            wanted[mod.GetBuff(0)!.Kind] = i - 2 * set.Length;
            // These two divisions contain effects that have nothing in common.
            if (division is not (BuffScript.DIVISION.NONE or BuffScript.DIVISION.CONDITION))
                likes[(int)division] = i - set.Length;
        }
    }

    /// <summary>Returns the owned mods that help the hero, the best first.</summary>
    public IEnumerable<ModScript> Sort(IReadOnlyDictionary<int, int> owned)
    {
        var mods = owned.Where(static pair => pair.Value > 0).Select(static pair => ModScript.GET(pair.Key));
        var helpful = mods.OfType<ModScript>().Where(Helps);
        return helpful.OrderByDescending(GetWorth)
            .ThenBy(GetPreferences)
            .ThenBy(static mod => mod.GetBuff(0)!.Kind)
            .ThenByDescending(GetStrength)
            .ThenBy(static mod => mod.ID);
    }

    /// <summary>Sorts worn mods: the highest rank first, empty slots last.</summary>
    public int CompareWorn((int Place, ModScript? Mod) one, (int Place, ModScript? Mod) other)
    {
        if (one.Mod == null || other.Mod == null)
            return (one.Mod == null, one.Place).CompareTo((other.Mod == null, other.Place));
        int order = other.Mod.Rank.CompareTo(one.Mod.Rank);
        for (int i = 0; i < ModScript.BUFF_MAX && order == 0; i++)
            order = GetPreference(one.Mod, i).CompareTo(GetPreference(other.Mod, i));
        return order != 0 ? order : one.Place.CompareTo(other.Place);
    }

    /// <summary>
    /// Returns how much a mod is worth to the hero: -1 for an empty slot and for a mod that doesn't help him. Legendary
    /// and super mods are worth more than all others. Among the others, any that suits him is worth more than any that
    /// doesn't.
    /// </summary>
    public int GetWorth(ModScript? mod)
    {
        if (mod == null || (mod.Rank != UIDefine.RANK.SUPER && !Helps(mod))) return -1;
        bool isWorthMore = mod.Rank >= UIDefine.RANK.LEGENDARY || Suits(mod);
        return isWorthMore ? (int)mod.Rank + 2 : (int)mod.Rank;
    }

    /// <summary>
    /// Whether a mod is worth replacing the current one, which is lost then. A rarer mod is never replaced if it helps
    /// the hero.
    /// </summary>
    public bool IsBetter(ModScript mod, ModScript? now) =>
        GetWorth(mod) > GetWorth(now) && (GetWorth(now) < 0 || mod.Rank >= now!.Rank);

    /// <summary>
    /// Whether a mod adds an effect to others. A second copy is of no use for effects that a hero either has or hasn't,
    /// and of little use for the size of his skills.
    /// </summary>
    public bool AddsTo(IEnumerable<ModScript?> others, ModScript mod) =>
        !others.Contains(mod) || Effects(mod).Any(static buff => !IsEnoughOnce(buff.Kind));

    /// <summary>Whether a worn mod is one of the best for the hero.</summary>
    public bool CanStay(ModScript? mod) => mod?.Rank >= UIDefine.RANK.LEGENDARY && Suits(mod);

    /// <summary>Whether the first effect of a mod belongs to the division that suits the hero best.</summary>
    public bool HasMainEffect(ModScript mod) =>
        GetPreference(mod, 0) < UnlistedPreference && likes[(int)Effects(mod).First().Division] == likes.Min();

    /// <summary>Returns the effects of a mod that work for the hero.</summary>
    IEnumerable<BuffScript> Effects(ModScript mod) => mod.buff.Select(BuffScript.GET).OfType<BuffScript>().Where(Works);

    static bool IsEnoughOnce(Unit.BUFF_KIND kind) =>
        kind is BUFF_HOT_IMMUNE or BUFF_RAIN_IMMUNE or BUFF_SNOW_IMMUNE or BUFF_COLD_IMMUNE
            or BUFF_GRAVITY_IMMUNE or BUFF_MAGNETIC_IMMUNE or BUFF_ENV_IMMUNE or BUFF_RUSH or BUFF_SKILL_TYPE1_RANGE
            or BUFF_SKILL_TYPE1_DISTANCE
            or BUFF_SKILL_TYPE2_RANGE or BUFF_SKILL_TYPE2_DISTANCE or BUFF_SKILL_TYPE3_RANGE;

    /// <summary>Returns a number by which mods with the same effects can be compared.</summary>
    static float GetStrength(ModScript mod) =>
        mod.buff.Select(BuffScript.GET).OfType<BuffScript>().Sum(static buff => MathF.Abs(buff.Value));

    /// <summary>Whether at least one effect of the mod works for the hero.</summary>
    public bool Helps(ModScript mod) => Effects(mod).Any();

    bool Suits(ModScript mod) => GetPreference(mod, 0) < 0;

    /// <summary>
    /// Returns the priority of one of the mod's effects that work for the hero. Speed of movement helps least, because
    /// he walks only to his next enemy.
    /// </summary>
    int GetPreference(ModScript mod, int effect) =>
        Effects(mod).ElementAtOrDefault(effect) is { Kind: not (BUFF_RATE_MOVE_SPEED or BUFF_RUSH) } buff
            ? wanted.GetValueOrDefault(buff.Kind, likes[(int)buff.Division]) : UnlistedPreference;

    (int First, int Second, int Third) GetPreferences(ModScript mod) =>
        (GetPreference(mod, 0), GetPreference(mod, 1), GetPreference(mod, 2));

    /// <summary>Whether an effect changes anything for the hero, such as the range of a skill that he has.</summary>
    bool Works(BuffScript buff)
    {
        if (!buff.IsRaceBuffAddOK(hero.race)) return false;
        switch (buff.Kind)
        {
            case BUFF_SKILL_TYPE1_RANGE or BUFF_SKILL_TYPE1_DISTANCE: return HasSkill(HeroSkill.TYPE.LINE);
            case BUFF_SKILL_TYPE2_RANGE or BUFF_SKILL_TYPE2_DISTANCE: return HasSkill(HeroSkill.TYPE.FAN);
            case BUFF_SKILL_TYPE3_RANGE: return HasSkill(HeroSkill.TYPE.CIRCLE);
            case BUFF_SUMMON_COUNT or BUFF_SUMMON_ATK or BUFF_SUMMON_DEF or BUFF_SUMMON_HP or BUFF_SUMMON_ATK_SPEED
                or BUFF_SUMMON_MOVE_SPEED:
                return hero.skills.Any(Summons);
            default: return true;
        }
    }

    static bool Summons(HeroSkill skill) =>
        skill.Buff1?.Kind == BUFF_SUMMON || skill.Buff2?.Kind == BUFF_SUMMON || skill.MyBuff?.Kind == BUFF_SUMMON;

    bool HasSkill(HeroSkill.TYPE type) => hero.skills.Skip(SkillSlot.Fixed).Any(skill => skill.Type == type);
}
