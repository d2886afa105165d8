/*
 * Signs in, finishes the stages up to the unlocking one, and writes defence rounds, experience and
 * one super monster into the user's record. Only then does it switch to the war island, so the
 * view opens on the prepared record.
 */
using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the war island for a sample player with much progress. The progress exists only in this
/// game, not on the server.
/// </summary>
public sealed class WarIslandExhibit : Exhibit
{
    public override string About =>
        "the war island: page=defence or summon, rounds=37 unit=9420 rank=0 (1 to 6: summoned) health=CORE,PART,...";

    public override float Moment => 6;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) => ExhibitSignIn.Enter(() =>
    {
        for (int stage = 1; stage <= SummonRanks.UnlockStage; stage++)
            UserData.Instance.SetStageNow(stage, StageDataScript.GET(stage)!.SubStageCount + 1);
        var record = UserRecord.Instance;
        int unit = settings.Unit("unit", 9420);
        int rank = settings.Number("rank", 0, 0, 6);
        record.TotalDefenceRound = (int)settings.Number("rounds", 37);
        (record.FellowshipDefenceExp, record.FellowshipSummonExp) = (64, 40);
        // Without the option, the six IDs from unit on, such as 9420 to 9425, get their full
        // health, joined by commas. Rank 0 takes the health of rank 1.
        string whole = string.Join(',',
            Enumerable.Range(unit, 6)
                .Select(part =>
                    StageUnitScript.GET(part)!.GetSuperMonsterHP(Math.Max(1, rank))
                        .ToString("0", CultureInfo.InvariantCulture)));
        record.UpdateSummon(unit, 0, rank, settings.Text("health", whole));
        GameMaster.Instance.SceneToUIFlow(View.WarIsland, settings.Text("page") is { Length: > 0 } page ? page : null);
    });
}
