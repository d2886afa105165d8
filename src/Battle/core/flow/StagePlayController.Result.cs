/*
 * Reports the battle's result and works out the figures of the lineup. SetResult sends the request
 * and builds the result only in the callback, so nothing is shown before a successful answer. The
 * figures all come from Lineup, which takes the first MEMBEM_MAX places and then skips empty ones.
 * calculationResultPoint only writes the formula as text, with a decimal point in any culture.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

public partial class StagePlayController
{
    /// <summary>Tells the server, and shows what it answers.</summary>
    public virtual void SetResult(bool isWin)
    {
        // Read before the request, so that the result can compare it with the answer.
        int before = UserData.Instance.Exp;
        StageEnd.Request(end =>
        {
            if (!end.IsSucceed()) return;
            // With 10 substages, a stage_now of 12 gives challenge 1; below 1 nothing is recorded.
            int challenge = end.stage_now - 1 - (StageDataScript.GET(end.stage_id)?.SubStageCount ?? 0);
            if (isWin && challenge >= 1) UserData.Instance.SetCompleteChallenge(end.stage_id, challenge);

            var result = new ResultUIData();
            result.initStage();
            result.isWin = isWin;
            result.Hear(end, before);
            result.AddSpray(end.r_spray_id);
            result.AddItem(end.r_item_id);
            Show(result);
        });
    }

    protected static void Show(ResultUIData result)
    {
        // Stored even when there is no ResultUIManager to show it.
        BatterySavingManager.Instance.AddResultData(result);
        if (Battle.Field.ResultUIManager != null) Battle.Field.ResultUIManager.ResultOn(result, 0);
    }

    public int getSurvivalCount() => Lineup().Count(status => status.getUnit().kind == Unit.KIND.HERO && !status.isEnd());

    public int getKillCount() => Lineup().Sum(status => status.dmgStat.killCount);

    /// <summary>
    /// Each hero's sum loses its fraction before adding: 10.6 and 10.6 give 20, not 21.
    /// </summary>
    public float getGiveAllDamage() => Lineup().Sum(status => (int)(status.dmgStat.commonGiveDamage + status.dmgStat.skillGiveDamage));

    public float getGetAllDamage() => Lineup().Sum(status => (int)(status.dmgStat.commonGetDamage + status.dmgStat.skillGetDamage));

    /// <summary>
    /// The fourth challenge stage gives 1.3.
    /// </summary>
    public virtual float getRankPoint() => GameMaster.Instance.IsChallenge ? 1 + 0.1f * (GameMaster.Instance.SelectedStageNow - 1) : 1;

    /// <summary>The formula with its numbers filled in, as the server works it out.</summary>
    public virtual string calculationResultPoint() => string.Create(CultureInfo.InvariantCulture,
        $"({(float)Battle.Clock.GetRemainTime():G7}*100+{(float)getSurvivalCount():G7}*10000+{(float)getKillCount():G7}*100+{getGiveAllDamage():G7}+{getGetAllDamage():G7})*{getRankPoint():G7}");

    /// <summary>Only the first lineup counts.</summary>
    IEnumerable<StageUnitStatus> Lineup() => from hero in hmanager.heros.Take(LineupManager.MEMBEM_MAX) where hero != null select hero.Get<StageUnitStatus>()!;
}
