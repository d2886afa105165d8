using System.Globalization;
using static Fablemarch.Game.TutorialScript;
using Npc = Fablemarch.Game.WorldMissionScript.Npc;
using Type = Fablemarch.Game.WorldMissionScript.Type;

namespace Fablemarch.Lobby;

/// <summary>
/// Selects the tutorial that explains a weekly mission, and the words to insert into its texts, such as the names of
/// suitable heroes.
/// </summary>
static class WorldMissionHelp
{
    /// <summary>
    /// Number of heroes that a text names: of the player's own, and of others if none of his own is suitable.
    /// </summary>
    const int MostOwnNames = 5, MostOtherNames = 2;

    /// <summary>
    /// Returns the tutorial for a mission and the words for its texts. Null if the mission has no explanation.
    /// </summary>
    public static (SORT Tutorial, string[] Words)? Of(WorldMissionScript mission)
    {
        // For some kinds of missions, the column contains no number.
        int value = int.TryParse(mission.type_value.Split(';')[0], CultureInfo.InvariantCulture, out int number)
            ? number
            : 0;
        switch (mission.type, mission.npc)
        {
            case (Type.HeroLineupFeature, Npc.SPARK):
                return ByHeroes(unit => (int)unit.feature == value, $"HERO_FEATURE_{(Unit.FEATURE)value}",
                    SORT.GUIDE_WORLD_MISSION_TYPE_1_OK, SORT.GUIDE_WORLD_MISSION_TYPE_1_NO);
            case (Type.HeroLineupSex, Npc.ANN):
                return ByHeroes(unit => (int)unit.sex == value, $"SEX_{(Unit.SEX)value}",
                    SORT.GUIDE_WORLD_MISSION_TYPE_2_OK, SORT.GUIDE_WORLD_MISSION_TYPE_2_NO);
            case (Type.UnitKill, Npc.DAZO): return (SORT.GUIDE_WORLD_MISSION_TYPE_4, Where(mission));
            case (Type.HeroLineupPattern, Npc.KAREN):
                return ByPattern(value, SORT.GUIDE_WORLD_MISSION_TYPE_6_NPC_5_OK,
                    SORT.GUIDE_WORLD_MISSION_TYPE_6_NPC_5_NO);
            case (Type.HeroLineupPattern, Npc.KIM):
                return ByPattern(value, SORT.GUIDE_WORLD_MISSION_TYPE_6_NPC_6_OK,
                    SORT.GUIDE_WORLD_MISSION_TYPE_6_NPC_6_NO);
            case (Type.HeroLineupRace or Type.BattleConcept or > Type.HeroLineupPattern, _):
                return Enum.TryParse($"GUIDE_WORLD_MISSION_ID_{mission.id}", out SORT tutorial) ? (tutorial, []) : null;
            default: return null;
        }
    }

    static string[] FindHeroNames(Func<StageUnitScript, bool> fits, bool isOwn = true) =>
        [.. from hero in HeroData.GET_HERO_DATAS()
            where hero.IsOwn == isOwn && fits(hero.UNIT_SCRIPT)
            select hero.GetName(isUnitName: true)];

    static string Joined(IEnumerable<string> names) => string.Join(Lang.GET_COMMA_WITH_SPACE(), names);

    static (SORT, string[]) ByHeroes(Func<StageUnitScript, bool> fits, string key, SORT some, SORT nobody)
    {
        string[] own = FindHeroNames(fits);
        if (own.Length > 0) return (some, [Joined(own.Take(MostOwnNames)), Lang.MSG(key)]);
        string[] others = FindHeroNames(fits, isOwn: false);
        return (nobody, [Lang.MSG(key), Joined(others.Take(MostOtherNames))]);
    }

    static (SORT, string[]) ByPattern(int pattern, SORT some, SORT nobody)
    {
        bool Fits(StageUnitScript unit) => unit.pattern_id == pattern;
        string name = PatternScript.GET(pattern)?.GetName() ?? "", names = Joined(FindHeroNames(Fits));
        return names == "" ? (nobody, [name, Joined(FindHeroNames(Fits, isOwn: false).Take(MostOtherNames))])
            : (some, [name, names + Lang.Instance.ToHangleConsonant2(names)]);
    }

    /// <summary>
    /// Returns the words for a mission about certain enemies: their name, and the stages in which they appear.
    /// </summary>
    static string[] Where(WorldMissionScript mission)
    {
        string whom = Lang.MSG($"WORLD_MISSION_TYPE_{mission.id.ToString(CultureInfo.InvariantCulture)}");
        var enemies = mission.type_value.Split(';').Select(id => StageUnitScript.GET(Cell.ToInt(id)));
        var stages = enemies.Select(enemy => enemy?.stage ?? 0).Distinct().Select(StageDataScript.GET)
            .OfType<StageDataScript>();
        return [whom, Lang.Instance.ToHangleConsonant1(whom), Joined(stages.Select(stage => stage.Name))];
    }
}
