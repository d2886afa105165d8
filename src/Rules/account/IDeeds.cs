namespace Fablemarch.Rules;

/// <summary>What a player has done. Game and server each tell it of their own account, so that both judge alike.</summary>
public interface IDeeds
{
    int TotalWorld { get; }
    int TotalWorldChallenge { get; }
    int TotalLeague { get; }
    int TotalLeagueKill { get; }
    int TotalLeagueOne { get; }
    int TotalDefence { get; }
    int TotalDefenceRound { get; }
    int TotalSummon { get; }
    int TotalConquest { get; }
    int TotalConquestMission { get; }
    int TotalConquestHidden { get; }

    // The best grade ever, as Grades counts them.
    int TotalLeagueRank { get; }
    int TotalConquestRank { get; }

    int TotalAttendance { get; }
    int OverclockFail { get; }
    int SupplyBreak { get; }
    int BallOpen { get; }
    int BallSuperOpen { get; }
    int LeagueBoxOpen { get; }
    int NormalItemSplitCount { get; }
    int RareItemSplitCount { get; }
    int NormalModSplitCount { get; }
    int RareModSplitCount { get; }
    int LegendaryModSplitCount { get; }
    int NormalSpraySplitCount { get; }
    int RareSpraySplitCount { get; }
    int ItemCombineCount { get; }
    int ModCombineCount { get; }
    int HeroCombineCount { get; }
    int ModResearchCount { get; }
    int ItemResearchCount { get; }
    int TotalExplorationCount { get; }
    int HistoryExplorationCount { get; }
    int MythologyExplorationCount { get; }
    int LiteratureExplorationCount { get; }

    /// <summary>How far a giant was brought: 0 for never, 1 for the lowest grade.</summary>
    int GetSummonRank(int id);

    /// <summary>Whether each lesson of a sort was paid.</summary>
    bool IsAllClickSchoolSortClear(int sort);
}
