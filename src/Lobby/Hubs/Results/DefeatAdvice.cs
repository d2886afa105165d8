using Fablemarch.Rules;
using static Fablemarch.Battle.GameMaster;

namespace Fablemarch.Lobby;

/// <summary>Selects the advice that would have helped most in a lost battle.</summary>
static class DefeatAdvice
{
    public enum ADVICE_KIND { RANK_TECH_UPGRADE, MOD_ITEM_EQUIP, GO_BOOK_VIEW }

    /// <summary>
    /// Probability from which an upgrade is advised for a hero who is left behind. Upgrades of all heroes must be
    /// certain.
    /// </summary>
    const double LeastUpgradeChance = 0.5;

    /// <summary>
    /// Challenge level from which a player counts as experienced. Advice to upgrade heroes then gets no page of its
    /// own.
    /// </summary>
    const int BriefFrom = 4;

    /// <summary>Selects the advice for a lost battle.</summary>
    /// <param name="heroes">The player's heroes, in the order of the battle.</param>
    public static ADVICE_KIND Of(SceneType kind, IReadOnlyList<HeroData> heroes)
    {
        if (kind == SceneType.TOMBSTONE) return OfTombstone(heroes);
        if (!IsAboutLineup(kind)) return ADVICE_KIND.GO_BOOK_VIEW;

        HeroData[] lineup = [.. heroes.Take(PlayerLimits.LineupSize)];
        if (FindLeftBehind(lineup) != null) return ADVICE_KIND.RANK_TECH_UPGRADE;
        if (kind == SceneType.STAGE)
        {
            bool isTooWeak = IsTooWeakForStage(lineup) && lineup.Any(CanGrowSurely);
            return isTooWeak || GrowsSooner(lineup) ? ADVICE_KIND.RANK_TECH_UPGRADE : GearOrExamples(lineup);
        }
        return IsBeginner(kind) ? GearOrStrength(lineup, EnoughRankFor(kind)) : GearOrExamples(lineup);
    }

    /// <summary>Whether the advice for a mode depends on the player's lineup for it.</summary>
    static bool IsAboutLineup(SceneType kind) =>
        kind is SceneType.STAGE or SceneType.LEAGUE or SceneType.WARISLAND_SUMMON or SceneType.WARISLAND_DEFENCE;

    static ADVICE_KIND OfTombstone(IReadOnlyList<HeroData> heroes)
    {
        var enemies = LineupManager.Instance.tombstoneEnemyLineup.OfType<HeroData>();
        return Strength(heroes) > Strength(enemies) ? ADVICE_KIND.MOD_ITEM_EQUIP : ADVICE_KIND.RANK_TECH_UPGRADE;
    }

    /// <summary>Whether the player is still at the easiest battles of a mode.</summary>
    static bool IsBeginner(SceneType kind)
    {
        var record = UserRecord.Instance;
        return kind switch
        {
            SceneType.LEAGUE => UserRecord.LEAGUE_GRADE_TO_INT(record.LeagueWP) <= 1,
            SceneType.WARISLAND_SUMMON => record.SummonRank == 1,
            _ => record.TotalDefenceRound <= 10,
        };
    }

    /// <summary>Rank that is enough for the easiest battles of a mode.</summary>
    static int EnoughRankFor(SceneType kind) => kind switch
    {
        SceneType.LEAGUE => 20,
        SceneType.WARISLAND_SUMMON => 50,
        _ => 30,
    };

    /// <summary>
    /// Whether the player is experienced, so that the advice to upgrade heroes gets no page of its own. Always false
    /// outside the stages of the world map.
    /// </summary>
    public static bool IsBrief(SceneType kind) => kind == SceneType.STAGE && Level > BriefFrom - 1;

    /// <summary>Challenge level of the selected stage.</summary>
    static int Level => GameMaster.Instance.GetSelectedStageData() is { } stage ? WorldStage.LevelOf(stage) : 0;

    /// <summary>Recommended rank and tech for the selected stage.</summary>
    static (int Rank, int Tech) Asked =>
        GameMaster.Instance.GetSelectedStageData() is { } stage ? stage.AdvisedNow(Level) : default;

    /// <summary>
    /// Whether all upgrades to the recommended levels succeed. Higher levels take so many attempts that few players
    /// reach them.
    /// </summary>
    static bool IsInReach => Math.Max(Asked.Rank, Asked.Tech) <= UpgradeCosts.LastCertainLevel;

    /// <summary>
    /// Returns the advice about upgrades: the hero who needs them most, or the recommended levels, and whether the
    /// player can afford them or where he can earn more.
    /// </summary>
    public static string DescribeUpgrades(SceneType kind, IReadOnlyList<HeroData> heroes)
    {
        int waiting = GoldToFetch(kind, heroes);
        if (FindLeftBehind(heroes) is { } one)
        {
            int others = heroes.Where(hero => hero != one).Min(hero => hero.Rank);
            return waiting > 0
                ? Lang.Format("DAZO_ADVICE_BEHIND_TO_FETCH", one.GetName(), one.Rank, others, waiting,
                    Lang.MSG("VIEW_click_school"))
                : Lang.Format("DAZO_ADVICE_LEFT_BEHIND", one.GetName(), one.Rank, others);
        }
        var (rank, tech) = Asked;
        if (kind != SceneType.STAGE || !IsInReach || heroes.All(hero => hero.Rank >= rank && hero.Tech >= tech))
            return Lang.MSG("DAZO_ADVICE_TO_WIN_BATTLE_0");
        var (gold, chip) = PriceFor(heroes);
        var purse = UserData.Instance;
        // The player can afford all upgrades, so the advice is to buy them.
        if (gold <= purse.Gold && chip <= purse.Chip) return Lang.Format("DAZO_ADVICE_TO_SPEND", rank, tech);
        if (waiting > 0) return Lang.Format("DAZO_ADVICE_TO_FETCH", rank, tech, waiting, Lang.MSG("VIEW_click_school"));
        if (gold > 0 && purse.Gold >= heroes.Min(PriceOfNextRank))
            return Lang.Format("DAZO_ADVICE_TO_BEGIN", rank, tech);
        if (FindTechForSlot(heroes, tech) is { } techForSlot && ToChipManager.FindSpare() != null)
            return Lang.Format("DAZO_ADVICE_TO_TAKE_APART", techForSlot, Lang.MSG("VIEW_mod"));
        bool hasBalls = purse.Ball + purse.BallSuper > 0,
            isBridgeOpen = TutorialManager.IsComplete(TutorialScript.SORT.FIRST_JOE3);
        string withoutBalls = isBridgeOpen ? "DEFENCE" : "VIEW_click_school";
        string[] places = [hasBalls ? "VIEW_relayStation" : withoutBalls, "VIEW_mission", "LEAGUE"];
        return Lang.Format("DAZO_ADVICE_TO_GROW", rank, tech,
            string.Join(Lang.GET_COMMA_WITH_SPACE(), places.Select(Lang.MSG)));
    }

    /// <summary>
    /// Gold that the player can get at once from finished lessons of the click school. 0 if he needs no more gold for
    /// the recommended upgrades, or already has more gold than that to begin with.
    /// </summary>
    public static int GoldToFetch(SceneType kind, IReadOnlyList<HeroData> heroes)
    {
        int gold = UserData.Instance.Gold;
        if (GoldWanted(kind, heroes) <= gold) return 0;
        int waiting = GoldAtSchool();
        return waiting > gold ? waiting : 0;
    }

    /// <summary>Price of the ranks that the player needs next; 0 if he needs none.</summary>
    static int GoldWanted(SceneType kind, IReadOnlyList<HeroData> heroes)
    {
        if (FindLeftBehind(heroes) is { } one) return PriceOfNextRank(one);
        return kind == SceneType.STAGE && IsInReach ? PriceFor(heroes).Gold : 0;
    }

    /// <summary>
    /// Returns the hero whose rank is far below those of all others, if the player can afford an upgrade that is likely
    /// to succeed, also with gold that waits at the click school; otherwise null. A hero who has just joined is often
    /// the reason for a defeat.
    /// </summary>
    static HeroData? FindLeftBehind(IReadOnlyList<HeroData> heroes)
    {
        if (heroes.Count <= 1 || heroes.MinBy(hero => hero.Rank) is not { } least) return null;
        if (UpgradeCosts.Chance(least.Rank + 1) < LeastUpgradeChance) return null;
        if (!heroes.All(hero => hero == least || RankGap.IsFarBehind(least.Rank, hero.Rank))) return null;
        bool canPay = PriceOfNextRank(least) <= Math.Max(UserData.Instance.Gold, GoldAtSchool());
        return canPay ? least : null;
    }

    /// <summary>
    /// Returns a text that tells how many ranks the other player's heroes are above these, if they are far ahead.
    /// Otherwise null.
    /// </summary>
    public static string? DescribeStronger(IReadOnlyList<HeroData> heroes)
    {
        var others = FactoryManager.Instance?.SettingManager.redInfos ?? [];
        if (heroes.Count == 0 || others.Count == 0) return null;
        int own = (int)heroes.Average(hero => hero.Rank), other = (int)others.Average(hero => hero.r);
        return RankGap.IsFarBehind(own, other) ? Lang.Format("DAZO_ADVICE_STRONGER", other - own) : null;
    }

    static int PriceOfNextRank(HeroData hero) => HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, hero.Rank + 1);

    /// <summary>
    /// Returns a text that names a hero whom the player should replace in the lineup. This is a hero who rests in the
    /// league (see <see cref="RankGap.DescribeResting"/>), or the one with the lowest rank, if the player owns a hero
    /// of much higher rank and can't pay for the upgrades to that rank. Otherwise null.
    /// </summary>
    public static string? DescribeReplacement(SceneType kind, IReadOnlyList<HeroData> heroes)
    {
        if (!IsAboutLineup(kind)) return null;
        var lineup = BattleMode.Get(kind).Lineup;
        if (RankGap.DescribeResting(lineup, heroes) is { } resting) return resting;
        var atHome = RankGap.FindSubstitute(lineup, heroes);
        var weakest = heroes.MinBy(hero => hero.Rank);
        if (atHome == null || weakest == null || !RankGap.IsFarBehind(weakest.Rank, atHome.Rank)) return null;
        bool canCatchUp = HeroUpgradeScript.GOODS_FOR_RANK(weakest.Rank, atHome.Rank) <= UserData.Instance.Gold;
        return canCatchUp
            ? null
            : Lang.Format("DAZO_ADVICE_AT_HOME", weakest.GetName(), weakest.Rank, atHome.GetName(), atHome.Rank);
    }

    /// <summary>Price of the upgrades that bring all heroes to the recommended rank and tech.</summary>
    static (int Gold, int Chip) PriceFor(IReadOnlyList<HeroData> heroes)
    {
        var (rank, tech) = Asked;
        int gold = heroes.Where(hero => hero.Rank < rank)
            .Sum(hero => HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, rank));
        int chip = heroes.Where(hero => hero.Tech < tech)
            .Sum(hero => HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, tech));
        return (gold, chip);
    }

    /// <summary>
    /// Returns the tech level at which a hero gets another slot for a mod, if the recommended tech is enough for it and
    /// the player lacks the chips for his next level. Otherwise null. Filled, such a slot is worth one to two ranks.
    /// </summary>
    static int? FindTechForSlot(IReadOnlyList<HeroData> heroes, int recommended)
    {
        var next = from hero in heroes
                   where !CanRaiseTech(hero)
                   from place in Enumerable.Range(0, EquipmentRules.ModSlots)
                   where !EquipmentRules.IsOpen(place, hero.Tech) && EquipmentRules.IsOpen(place, recommended)
                   select (int?)(place * EquipmentRules.TechForPlace);
        return next.Min();
    }

    /// <summary>
    /// Total gold from finished lessons of the click school whose reward the player hasn't taken yet.
    /// </summary>
    static int GoldAtSchool() =>
        ClickSchoolScript.CLICK_SCHOOL_ID.Values.Where(ClickSchoolView.IsPayable).Sum(lesson => lesson.rewardGold);

    static int Strength(IEnumerable<HeroData> heroes) => heroes.Sum(hero => hero.Rank + hero.Tech);

    static bool IsTooWeakForStage(HeroData[] lineup)
    {
        var (rank, tech) = Asked;
        if (lineup.Any(hero => hero.Rank < tech || hero.Tech < tech)) return true;
        return lineup.Any(hero => hero.Rank < rank) && !lineup.Any(EquipmentAdvice.WouldImprove);
    }

    /// <summary>Whether the next upgrade of a hero always succeeds. Higher ones cost far more than they help.</summary>
    static bool CanGrowSurely(HeroData hero) =>
        hero.Rank < UpgradeCosts.LastCertainLevel || hero.Tech < UpgradeCosts.LastCertainLevel;

    /// <summary>
    /// Whether an upgrade is the quickest way to improve the lineup: none of the player's items is better than those of
    /// the heroes, but he can afford an upgrade that always succeeds.
    /// </summary>
    static bool GrowsSooner(HeroData[] lineup) =>
        !lineup.Any(EquipmentAdvice.WouldImprove) && lineup.Any(hero => CanRaiseRank(hero) || CanRaiseTech(hero));

    static bool CanRaiseRank(HeroData hero) =>
        hero.Rank < UpgradeCosts.LastCertainLevel && PriceOfNextRank(hero) <= UserData.Instance.Gold;

    static bool CanRaiseTech(HeroData hero) =>
        hero.Tech < UpgradeCosts.LastCertainLevel
        && HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, hero.Tech + 1) <= UserData.Instance.Chip;

    /// <summary>Advises better equipment, or the lineups of others if the equipment is good.</summary>
    static ADVICE_KIND GearOrExamples(HeroData[] lineup) =>
        lineup.All(IsLegendary) ? ADVICE_KIND.GO_BOOK_VIEW : ADVICE_KIND.MOD_ITEM_EQUIP;

    /// <summary>Advises better equipment or higher levels, whichever is missing.</summary>
    static ADVICE_KIND GearOrStrength(HeroData[] lineup, int level) =>
        !lineup.Any(EquipmentAdvice.WouldImprove) && lineup.Any(hero => hero.Rank <= level || hero.Tech <= level)
            ? ADVICE_KIND.RANK_TECH_UPGRADE
        : ADVICE_KIND.MOD_ITEM_EQUIP;

    static bool IsLegendary(HeroData hero) =>
        hero.Item?.Rank >= UIDefine.RANK.LEGENDARY
        && hero.ModID.All(id => ModScript.GET(id)?.Rank >= UIDefine.RANK.LEGENDARY);
}
