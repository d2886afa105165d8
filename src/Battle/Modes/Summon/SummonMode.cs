using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>
/// Mode for a battle against a super monster (giant boss made of parts), whose damage remains for the next battle.
/// </summary>
public sealed class SummonMode : BattleMode
{
    public const string Arena = "WI_ruins_01";

    /// <summary>
    /// Letters for the ranks of super monsters. "?" stands for one that the player has never defeated.
    /// </summary>
    const string Ranks = "?EDCBAS";

    public override GameMaster.SceneType Type => GameMaster.SceneType.WARISLAND_SUMMON;

    public override LineupManager.KIND Lineup => LineupManager.KIND.SUMMON;

    public override bool NeedsFullLineup => true;

    public override string Scene => Arena;

    public override string Music => "BGM_Boss";

    public override string WhatLeavingCosts => WasPaid ? "CONQUEST_LEAVES_COLOSSAL" : base.WhatLeavingCosts;

    /// <summary>Whether the player has paid for the running battle. The first one of a day is free.</summary>
    internal static bool WasPaid => UserRecord.Instance.SummonTry > 1 && !UserData.Instance.ValidSuperPassTime();

    public override string Question => "SUMMON_START_QUESTION_DESC";

    public override int MaxSeriesLength =>
        GetSeriesLength(UserRecord.Instance.GetMaxSummonChallengeCount(),
            UserRecord.Instance.GetRemainSummonChallengeCount());

    public override bool IsOverForToday => UserRecord.Instance.IsMaxDailySummon();

    public override bool HasWaves => true;

    public override bool IsSummon => true;

    public override bool IsRanked => true;

    protected override string ResultTitle => $"{Lang.MSG("SUMMON")}\n{Lang.Format("Grade", Ranks[Target.Rank])}";

    static SummonTarget Target => GameMaster.Instance.SelectedBattle.SummonTarget!;

    public override int Price(int count, float discount) =>
        BattlePrices.Summon(UserRecord.Instance.SummonRank, UserRecord.Instance.SummonTry, count, discount);

    public override void Request(int run, Action<BattlePreview?> answered) =>
        SummonStart.Request(UserRecord.Instance.SummonID, run, reply =>
        {
            if (!reply.IsSucceed())
            {
                answered(null);
                return;
            }
            var record = UserRecord.Instance;
            GameMaster.Instance.SelectedBattle.Seed = reply.seed;
            int[] health = ServerNumbers.Numbers(record.SummonHP, 1 + SummonScript.PARTS_MAX);
            answered(Choose(new(record.SummonID, record.SummonRank, health)));
        });

    /// <summary>Selects the super monster for the next battle, and returns the data for the loading screen.</summary>
    public static BattlePreview Choose(SummonTarget target)
    {
        GameMaster.Instance.SelectedBattle.SummonTarget = target;
        int left = target.Health.Count == 0
            ? 100
            : GameMaster.Instance.GetSummonHPRate(target.Health[0], (int)target.Script.GetSuperMonsterHP(target.Rank));
        return new(GameMaster.SceneType.WARISLAND_SUMMON)
        {
            Title = $"{target.Script.name} · {Lang.Format("Grade", Ranks[target.Rank])}",
            Progress = Lang.Format("LOADING_HEALTH", left),
            Weather = SummonScript.GET(target.Unit)?.envKind ?? StageDataScript.ENV.NONE,
            SummonFigure = target.Script.template,
        };
    }

    public override Collider Wall(StageResourceManager field) => field.summonWall;

    public override LineupRankingPage Page(ResultUIData result) =>
        new(4, Math.Max(0, SummonScript.KEY_LIST.ToList().IndexOf(Target.Unit)), Target.Rank - 1);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.SummonLoader();

    public override void Leave() => GameMaster.Instance.ToWarIslandSelection("summon");
}
