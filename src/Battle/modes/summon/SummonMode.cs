/*
 * Describes the battle against a colossal to the code that offers, starts and ends it. Request
 * asks the server for a start; on success it stores the seed and passes the colossal from the
 * user's record to Choose. Choose puts it into GameMaster's Next and returns the preview. Title
 * and book page read it back from there, so Choose has to run before them.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

/// <summary>Against the colossal on Drumrock, which keeps its wounds.</summary>
public sealed class SummonMode : BattleMode
{
    public const string Arena = "WI_ruins_01";

    /// <summary>A colossal that was never calmed has none.</summary>
    const string Ranks = "?EDCBAS";

    public override GameMaster.SceneType Type => GameMaster.SceneType.WARISLAND_SUMMON;

    public override LineupManager.KIND Lineup => LineupManager.KIND.SUMMON;

    public override string Scene => Arena;

    public override string Music => "BGM_Boss";

    public override string Question => "SUMMON_START_QUESTION_DESC";

    public override int LongestRun => RunByTries(UserRecord.Instance.GetMaxSummonChallengeCount(), UserRecord.Instance.GetRemainSummonChallengeCount());

    public override bool IsOverForToday => UserRecord.Instance.IsMaxDailySummon();

    public override bool IsWaves => true;

    public override bool IsHunt => true;

    public override bool IsRanked => true;

    /// <summary>
    /// The rank is the index into Ranks: 0 gives "?", 1 gives "E" and 6 gives "S".
    /// </summary>
    protected override string ResultTitle => $"{Lang.MSG("SUMMON")}\n{Lang.FILLED("COLOSSAL_RANK", Ranks[Colossal.Rank])}";

    static Colossal Colossal => GameMaster.Instance.Next.Colossal!;

    public override int Price(int count, float discount) => BattlePrices.Summon(UserRecord.Instance.SummonRank, UserRecord.Instance.SummonTry, count, discount);

    public override void Request(int run, Action<BattlePreview?> answered) => SummonStart.Request(UserRecord.Instance.SummonID, run, reply =>
    {
        if (!reply.IsSucceed())
        {
            // Null tells the caller that there is no battle to preview; seed and colossal stay as
            // they were.
            answered(null);
            return;
        }
        var record = UserRecord.Instance;
        GameMaster.Instance.Next.Seed = reply.seed;
        // Health gets one number more than there are parts; Choose measures the first against the
        // full health of the super monster.
        answered(Choose(new(record.SummonID, record.SummonRank, ServerText.Numbers(record.SummonHP, 1 + SummonScript.PARTS_MAX))));
    });

    /// <summary>Makes this the colossal of the next battle.</summary>
    public static BattlePreview Choose(Colossal colossal)
    {
        GameMaster.Instance.Next.Colossal = colossal;
        // An empty list means that no wounds are known, so the colossal counts as unhurt, at 100.
        int left = colossal.Health.Count == 0
            ? 100
            : GameMaster.Instance.GetSummonHPRate(colossal.Health[0], (int)colossal.Script.GetSuperMonsterHP(colossal.Rank));
        return new(GameMaster.SceneType.WARISLAND_SUMMON)
        {
            Title = $"{colossal.Script.name} · {Lang.FILLED("COLOSSAL_RANK", Ranks[colossal.Rank])}",
            Progress = Lang.FILLED("LOADING_HEALTH", left),
            Weather = SummonScript.GET(colossal.Unit)?.envKind ?? StageDataScript.ENV.NONE,
            Colossal = colossal.Script.template,
        };
    }

    public override Collider Wall(StageResourceManager field) => field.summonWall;

    /// <summary>
    /// IndexOf gives -1 for a unit that KEY_LIST lacks, which Max turns into the first entry. Ranks
    /// count from 1 here, so rank 1 becomes 0.
    /// </summary>
    public override BookPage Page(ResultUIData result) => new(4, Math.Max(0, SummonScript.KEY_LIST.ToList().IndexOf(Colossal.Unit)), Colossal.Rank - 1);

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.SummonLoader();

    public override void Leave() => GameMaster.Instance.ToWarIslandSelection("summon");
}
