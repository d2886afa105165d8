using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Mode in which the heroes defend a place against waves of monsters, round by round.</summary>
public sealed class DefenceMode : BattleMode
{
    /// <summary>Last round that takes place on the smaller of the two battlefields.</summary>
    internal const int LastRoundOnSmallField = 50;

    const int RoundsPerRanking = 10; // Number of consecutive rounds that share a ranking.

    public override GameMaster.SceneType Type => GameMaster.SceneType.WARISLAND_DEFENCE;

    public override LineupManager.KIND Lineup => LineupManager.KIND.DEFENCE;

    public override bool NeedsFullLineup => true;

    public override string Scene => SceneOf(DefenceManager.Instance.lastClearRound);

    public override string Question => "DEFENCE_START_QUESTION_DESC";

    public override int MaxSeriesLength =>
        GetSeriesLength(UserRecord.Instance.GetMaxDefenceChallengeCount(),
            UserRecord.Instance.GetRemainDefenceChallengeCount());

    public override bool IsOverForToday => UserRecord.Instance.IsMaxDailyDefence();

    public override string WhatLeavingCosts => "CONQUEST_LEAVES_BRIDGE";

    public override string Music => "BGM_Defence";

    protected override string ResultTitle =>
        $"{Lang.MSG("DEFENCE")}\n{Lang.Format("BRIDGE_ROUND", DefenceManager.Instance.round)}";

    public override bool HasWaves => true;

    public override bool IsDefence => true;

    public override bool IsRanked => true;

    /// <summary>
    /// Tells the player at which round his next defence starts. This can be a round that he has won before.
    /// </summary>
    public static string NextStart =>
        Lang.Format("DEFENCE_NEXT_START", DefenceManager.calculationStartRound(UserRecord.Instance.TotalDefenceRound));

    /// <summary>Returns the name of the battlefield.</summary>
    /// <param name="round">Number of rounds held.</param>
    public static string SceneOf(int round) => round < LastRoundOnSmallField ? "WI_colosseum_01" : "WI_colosseum_02";

    public override int Price(int count, float discount) =>
        BattlePrices.Defence(DefenceManager.calculationStartRound(UserRecord.Instance.TotalDefenceRound), count,
            discount);

    public override void Request(int run, Action<BattlePreview?> answered) =>
        DefenceStart.Request(UserRecord.Instance.TotalDefenceRound, run, reply =>
        {
            if (!reply.IsSucceed())
            {
                answered(null);
                return;
            }
            GameMaster.Instance.SelectedBattle.Seed = reply.seed;
            DefenceManager.Instance.SetStartRound(reply.start_round);
            answered(Preview(reply.start_round) with { DefenceRound = 0 });
        });

    /// <summary>Creates the data for the loading screen.</summary>
    /// <param name="round">Next round.</param>
    public static BattlePreview Preview(int round) => new(GameMaster.SceneType.WARISLAND_DEFENCE)
    {
        Title = Lang.MSG("DEFENCE"), Progress = Lang.Format("BRIDGE_ROUND", round),
        Weather = DefenceManager.Instance.envKind, DefenceRound = round
    };

    public override Collider Wall(StageResourceManager field) => field.defenceWall;

    /// <summary>Returns factors that make the monsters weaker, because many of them come at the same time.</summary>
    public override Handicap HandicapOf(HeroData unit, bool isBlue) => GetHandicap(unit);

    internal static Handicap GetHandicap(HeroData unit) =>
        unit is { IsOwn: false, UNIT_SCRIPT.kind: Unit.KIND.MOB }
            ? Handicap.None with { Atk = 0.4f, Def = 0.4f }
            : Handicap.None;

    internal override (string Title, string Comfort)? ConsolationTexts =>
        DefenceManager.Instance.HeldRound is > 0 and var held
            ? (Lang.Format("BRIDGE_ROUND", held), Lang.MSG("BRIDGE_FAREWELL"))
            : null;

    internal override ResultHeader CreateHeader(ResultUIData result) =>
        ResultHeader.OfDefence(result.isWin, BattleContext.Clock.GetRemainTime());

    public override LineupRankingPage Page(ResultUIData result) =>
        new(3, (DefenceManager.Instance.round - 1) / RoundsPerRanking, 0);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.DefenceLoader();

    public override void Leave() => GameMaster.Instance.ToWarIslandSelection("defence");
}
