/*
 * Shows the title of a stage, then swaps it for the banner of the stage's boss. The script tables
 * are loaded first, because the boss is found through the stage's row.
 */
namespace Fablemarch.Game;

public sealed class OpeningExhibit : Exhibit
{
    public override string About => "the title of a stage, and the banner of its boss: --set stage=3";

    public override float Moment => 0.8f;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptManager.LoadAllScripts(true);
        int stage = (int)settings.Number("stage", 1);
        (GameMaster.Instance.LoadedScene, GameMaster.Instance.SelectedStageID) = (GameMaster.SceneType.STAGE, stage);
        var field = loop.Assets.Load<SceneObject>("scenes/stage_1")!.Copy();
        // Hidden objects are searched too, so the title is found even while inactive.
        var title = field.GetBelow<StageStartScene>(hiddenToo: true)!;
        title.Object.Active = true;
        title.After(2, () =>
        {
            title.Object.Active = false;
            var scene = field.GetBelow<StageResourceManager>()!;
            // The stage and its boss must both be in the tables, or this step fails.
            scene.Start(scene.PlayBossAppearUI(StageUnitScript.GET(StageDataScript.GET(stage)!.BossName)!));
        });
    }
}
