/*
 * Chooses title, outcome and button text by the kind of battle. Only the kind and the victory come
 * from the result; stage, rank and round are read from the game's shared state, so Of must run
 * while that still describes the battle just fought.
 */
using System.Globalization;

namespace Fablemarch.Game;

/// <summary>What a result says above its heroes, and what its start button leads to.</summary>
/// <param name="IsBossNext">The boss waits for another try: his face is on the button.</param>
/// <param name="IsBothSides">The opponents' deeds are measured, too.</param>
sealed record ResultHead(ResultHead.End Outcome, string Title, string Start, bool IsBossNext = false, bool IsBothSides = false)
{
    /// <summary>By summon rank; a giant that was never beaten has none.</summary>
    const string SummonRanks = "?EDCBAS";

    /// <summary>
    /// Done is for a defence run that ended without a victory; other battles are then Lost.
    /// </summary>
    public enum End { Won, Lost, Done }

    /// <summary>
    /// The summon rank is an index into SummonRanks, so it must be 0 to 6: 0 gives '?', 1 gives E
    /// and 6 gives S. Kinds not listed get the conquest's title.
    /// </summary>
    public static ResultHead Of(ResultUIData result)
    {
        var master = GameMaster.Instance;
        var end = result.isWin ? End.Won : End.Lost;
        return result.kind switch
        {
            GameMaster.SceneType.STAGE => OfStage(end, master),
            GameMaster.SceneType.LEAGUE => new(end, Lang.MSG("LEAGUE"), Lang.MSG("FindOpponent"), IsBothSides: true),
            GameMaster.SceneType.WARISLAND_SUMMON => new(end, $"{Lang.MSG("SUMMON")}\n{SummonRanks[UserRecord.Instance.SummonRank]} {Lang.MSG("HERO_RANK")}", Lang.MSG("BATTLE_START")),
            GameMaster.SceneType.WARISLAND_DEFENCE => OfDefence(result.isWin, Battle.Clock.GetRemainTime()),
            GameMaster.SceneType.FRIENDLY => new(end, Lang.MSG("FRIENDLY"), Lang.MSG("BATTLE_START"), IsBothSides: true),
            GameMaster.SceneType.TOMBSTONE => new(end, string.Create(CultureInfo.InvariantCulture, $"{Lang.MSG("TOMBSTONE_OF_THE_DEAD")}\n{LineupManager.Instance.tombstoneGrade + 100}%"), Lang.MSG("REPEAT_BATTLE"), IsBothSides: true),
            _ => new(end, $"{Lang.MSG("CONQUEST")}\n{master.ConquestStage()?.name}", Lang.MSG("BATTLE_START")),
        };
    }

    /// <param name="seconds">How long the whole run took.</param>
    public static ResultHead OfDefence(bool isWin, int seconds) => new(
        isWin ? End.Won : End.Done,
        string.Create(CultureInfo.InvariantCulture, $"{Lang.MSG("DEFENCE")} {GameMaster.Instance.DefenceClearedRound()} {Lang.MSG("ROUND")}\n{TimeText(seconds)}"),
        Lang.MSG("BATTLE_START"));

    /// <summary>
    /// Leaves out larger units that are zero, but keeps smaller ones: 3725 gives 1 hour, 2 minutes,
    /// 5 seconds, and 60 gives 1 minute, 0 seconds. Zero or less fills the total with an empty
    /// text.
    /// </summary>
    public static string TimeText(int seconds)
    {
        string[] parts = seconds switch
        {
            >= 3600 => [Lang.FILLED("TIME", seconds / 3600), Lang.FILLED("TIME_M", seconds % 3600 / 60), Lang.FILLED("TIME_S", seconds % 60)],
            >= 60 => [Lang.FILLED("TIME_M", seconds / 60), Lang.FILLED("TIME_S", seconds % 60)],
            > 0 => [Lang.FILLED("TIME_S", seconds)],
            _ => [],
        };
        return Lang.FILLED("TOTAL_TIME", string.Join(' ', parts));
    }

    static ResultHead OfStage(End end, GameMaster master)
    {
        var stage = master.GetSelectedStageData();
        // With 10 sub-stages, progress 9 leads to the next battle and 10 to the boss. Without
        // stage data the count is 0, so progress from 0 on counts as the boss.
        bool isBossNext = master.IsChallenge || master.SelectedStageNow >= (stage?.SubStageCount ?? 0);
        // TrimEnd drops the line break when there is no progress text.
        return new(end, $"{Lang.FILLED("WORLD_RESULT_TITLE", stage?.Name)}\n{master.GetNowPlayWorldProgress()}".TrimEnd(), Lang.MSG(isBossNext ? "REPEAT_BATTLE" : "NEXT_BATTLE"), isBossNext);
    }
}
