using Fablemarch.Rules;
using static Fablemarch.Battle.GameMaster;

namespace Fablemarch.Lobby;

/// <summary>The one thing that would have helped most in a lost battle.</summary>
static class DefeatAdvice
{
    public enum ADVICE_KIND { RANK_TECH_UPGRADE, MOD_ITEM_EQUIP, GO_BOOK_VIEW }

    const int Five = 5;

    /// <summary>Who has such a share of what raising them all costs begins with that.</summary>
    const float WorthRaising = 0.1f;

    /// <summary>From this level on whoever tells a tale again knows his way, and is not held up by a whole page.</summary>
    const int BriefFrom = 4;

    /// <param name="heroes">The player's own, in the order of the battle.</param>
    public static ADVICE_KIND Of(SceneType kind, IReadOnlyList<HeroData> heroes)
    {
        HeroData[] lineup = [.. heroes.Take(Five)];
        var record = UserRecord.Instance;
        return kind switch
        {
            SceneType.STAGE => IsTooWeakForTale(lineup) || GrowsSooner(lineup) ? ADVICE_KIND.RANK_TECH_UPGRADE : GearOrExamples(lineup),
            SceneType.LEAGUE => UserRecord.LEAGUE_GRADE_TO_INT(record.LeagueWP) > 1 ? GearOrExamples(lineup) : GearOrStrength(lineup, 20),
            SceneType.WARISLAND_SUMMON => record.SummonRank != 1 ? GearOrExamples(lineup) : GearOrStrength(lineup, 50),
            SceneType.WARISLAND_DEFENCE => record.TotalDefenceRound > 10 ? GearOrExamples(lineup) : GearOrStrength(lineup, 30),
            SceneType.TOMBSTONE => Strength(heroes) > Strength(LineupManager.Instance.tombstoneEnemyLineup.OfType<HeroData>())
                ? ADVICE_KIND.MOD_ITEM_EQUIP
                : ADVICE_KIND.RANK_TECH_UPGRADE,
            _ => ADVICE_KIND.GO_BOOK_VIEW,
        };
    }

    public static bool IsBrief(SceneType kind) => kind == SceneType.STAGE && Level > BriefFrom - 1;

    /// <summary>At which level the tale is told that was lost.</summary>
    static int Level => GameMaster.Instance.GetSelectedStageData() is { } stage ? WorldStage.LevelOf(stage) : 0;

    /// <summary>What the page asks for that was lost.</summary>
    static (int Rank, int Tech) Asked => GameMaster.Instance.GetSelectedStageData() is { } stage ? stage.AdvisedNow(Level) : default;

    /// <summary>How strong he has to be, and where he grows meanwhile.</summary>
    public static string Growing(SceneType kind, IReadOnlyList<HeroData> heroes)
    {
        var (rank, tech) = Asked;
        if (kind != SceneType.STAGE || heroes.All(hero => hero.Rank >= rank && hero.Tech >= tech)) return Lang.MSG("DAZO_ADVICE_TO_WIN_BATTLE_0");
        int gold = heroes.Sum(hero => hero.Rank < rank ? HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, rank) : 0),
            chip = heroes.Sum(hero => hero.Tech < tech ? HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, tech) : 0);
        var purse = UserData.Instance;
        // Nobody need be sent away to earn what is in his pocket.
        if (gold <= purse.Gold && chip <= purse.Chip) return Lang.FORMAT("DAZO_ADVICE_TO_SPEND", rank, tech);
        int waiting = gold > purse.Gold ? GoldAtSchool() : 0;
        if (waiting > 0) return Lang.FORMAT("DAZO_ADVICE_TO_FETCH", rank, tech, waiting, Lang.MSG("VIEW_click_school"));
        if (gold > 0 && purse.Gold >= gold * WorthRaising) return Lang.FORMAT("DAZO_ADVICE_TO_BEGIN", rank, tech);
        bool isBridgeOpen = TutorialManager.IsComplete(TutorialScript.SORT.FIRST_JOE3);
        string[] places = [isBridgeOpen ? "DEFENCE" : "VIEW_click_school", "VIEW_mission", "LEAGUE"];
        return Lang.FORMAT("DAZO_ADVICE_TO_GROW", rank, tech, string.Join(Lang.GET_COMMA_WITH_SPACE(), places.Select(Lang.MSG)));
    }

    /// <summary>Gold for finished lessons of the school that the player hasn't fetched yet.</summary>
    static int GoldAtSchool() => ClickSchoolScript.CLICK_SCHOOL_ID.Values.Where(ClickSchoolView.IsPayable).Sum(lesson => lesson.rewardGold);

    static int Strength(IEnumerable<HeroData> heroes) => heroes.Sum(hero => hero.Rank + hero.Tech);

    static bool IsTooWeakForTale(HeroData[] lineup)
    {
        var (rank, tech) = Asked;
        return lineup.Any(hero => hero.Rank < tech || hero.Tech < tech) || (lineup.Any(hero => hero.Rank < rank) && !lineup.Any(EquipmentAdvice.WouldImprove));
    }

    /// <summary>Nothing in the bag helps, but the purse does.</summary>
    static bool GrowsSooner(HeroData[] lineup) => !lineup.Any(EquipmentAdvice.WouldImprove) && lineup.Any(hero =>
        (hero.Rank < UpgradeCosts.Sure && HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, hero.Rank + 1) <= UserData.Instance.Gold)
        || (hero.Tech < UpgradeCosts.Sure && HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, hero.Tech + 1) <= UserData.Instance.Chip));

    static ADVICE_KIND GearOrExamples(HeroData[] lineup) => lineup.All(IsLegendary) ? ADVICE_KIND.GO_BOOK_VIEW : ADVICE_KIND.MOD_ITEM_EQUIP;

    static ADVICE_KIND GearOrStrength(HeroData[] lineup, int level) =>
        !lineup.Any(EquipmentAdvice.WouldImprove) && lineup.Any(hero => hero.Rank <= level || hero.Tech <= level) ? ADVICE_KIND.RANK_TECH_UPGRADE
        : ADVICE_KIND.MOD_ITEM_EQUIP;

    static bool IsLegendary(HeroData hero) =>
        hero.Item?.Rank >= UIDefine.RANK.LEGENDARY && hero.ModID.All(id => ModScript.GET(id)?.Rank >= UIDefine.RANK.LEGENDARY);
}
