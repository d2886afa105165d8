/*
 * Decides whether the player has met the demands of a lesson. IsComplete joins three checks, on
 * progress, possessions and counters, and stops at the first that fails. The demands are fields of
 * this class; what the player has comes from UserData and UserRecord.
 */
namespace Fablemarch.Game;

// Whether what a lesson asks for has been reached.
public sealed partial class ClickSchoolScript
{
    /// <summary>
    /// Taken off clearChallengeWorld before the lookup: 103 asks for challenge level 3.
    /// </summary>
    const int LevelsFrom = 100;

    public bool IsComplete()
    {
        var record = UserRecord.Instance;
        // This sort depends solely on the record's answer for LEARNING; the three checks below are
        // skipped.
        if (sort == SORT.STATISTICS_FIRST) return record.IsAllClickSchoolSortClear((int)SORT.LEARNING);
        return HasReached(UserData.Instance, record) && HasCollected(UserData.Instance) && HasCounted(record);
    }

    /// <summary>
    /// World, challenge and summon demands apply only above zero. A rank list of "0" or "" yields
    /// no ranks, and All is true for none, while "1;0;3" asks for 1 and 3. Summon ranks are not
    /// read without a summon id.
    /// </summary>
    bool HasReached(UserData user, UserRecord record) =>
        (clearWorld < 1 || user.IsCompletedStage(clearWorld))
        && (clearChallengeWorld <= 0 || user.IsCompleteChallengeLevel(clearChallengeWorld - LevelsFrom))
        && Each(clearLeague).All(record.IsClearLeagueRank)
        && (clearSummonID <= 0 || Each(clearSummonRank).All(rank => record.IsClearSummonRank(clearSummonID, rank)))
        && Each(clearConquest).All(record.IsClearConquestRank)
        && record.TotalDefenceRound >= clearDefence
        && user.Exp >= exp;

    /// <summary>
    /// A hero id that HeroData does not know fails the check; an empty list of ids passes.
    /// </summary>
    bool HasCollected(UserData user) =>
        getHeroIDs.TrueForAll(id => HeroData.GET(id) is { IsOwn: true })
        && user.GetModRankCount(0) >= normalMod && user.GetModRankCount(1) >= rareMod && user.GetModRankCount(2) >= legendaryMod && user.GetModRankCount(3) >= superMod
        && HasItems(user, 0, 0, normalItem) && HasItems(user, 1, 0, rareItem) && HasItems(user, 2, legendaryItemGrade, legendaryItem) && HasItems(user, 3, superItemGrade, superItem)
        && user.GetSprayRankCount(0) >= normalSpray && user.GetSprayRankCount(1) >= rareSpray && user.GetSprayRankCount(2) >= legendarySpray
        && user.GetSkinRankCount(1) >= rareSkin && user.GetSkinRankCount(2) >= legendarySkin
        && user.Gold >= gold && user.Chip >= chip;

    /// <summary>
    /// With nothing needed, the count is not looked up. Ranks 0 and 1 are asked with grade 0, ranks
    /// 2 and 3 with the lesson's own grade.
    /// </summary>
    static bool HasItems(UserData user, int rank, int grade, int needed) => needed <= 0 || user.GetItemRankGradeCount(rank, grade) >= needed;

    /// <summary>
    /// Compares totals with "at least", so a count of 12 meets a demand of 10.
    /// </summary>
    bool HasCounted(UserRecord record) =>
        record.BallOpen >= ballOpen && record.BallSuperOpen >= ballSuperOpen && record.LeagueBoxOpen >= leagueBoxOpen
        && record.TotalAttendance >= attendance && record.SupplyBreak >= supplyBoxBreak
        && record.NormalModSplitCount >= normalModSplit && record.RareModSplitCount >= rareModSplit && record.LegendaryModSplitCount >= legendaryModSplit
        && record.NormalItemSplitCount >= normalItemSplit && record.RareItemSplitCount >= rareItemSplit
        && record.NormalSpraySplitCount >= normalSpraySplit && record.RareSpraySplitCount >= rareSpraySplit
        && record.ModCombineCount >= superModMix && record.HeroCombineCount >= heroMix && record.ItemCombineCount >= itemMix
        && record.OverclockFail >= overClockFail && record.ModResearchCount >= modResearch && record.ItemResearchCount >= itemResearch
        && record.TotalExplorationCount >= exploration && record.HistoryExplorationCount >= explorationHistory
        && record.MythologyExplorationCount >= explorationMyth && record.LiteratureExplorationCount >= explorationLiterature;

    /// <summary>The ranks of a list; "0" is none.</summary>
    static IEnumerable<string> Each(string ranks) => ranks.Split(';').Where(rank => rank is not ("0" or ""));
}
