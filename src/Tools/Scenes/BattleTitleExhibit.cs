/*
 * Plays the screens around a battle one after another in a routine that the field runs: the stage
 * title, the boss banner, then the victory and defeat popups. The stage number is stored before
 * the title is activated and also selects the boss.
 */
namespace Fablemarch.Tools;

public sealed class BattleTitleExhibit : Exhibit
{
    public override string About => "the title of a stage, the banner of its boss, then victory and defeat: stage=3";

    public override float Moment => 0.8f;

    public override void Open(Loop loop, Settings settings)
    {
        int stage = (int)settings.Number("stage", 1);
        var field = new TestBattle(loop).Field;
        GameMaster.Instance.SelectedBattle.StageID = stage;
        var title = loop.Scenes.Get<StageStartScene>(hiddenToo: true)!;
        title.Object.Active = true;
        field.Start(Show());

        IEnumerator<Wait> Show()
        {
            yield return Wait.Seconds(2);
            title.Object.Active = false;
            var camera = BattleContext.Camera;
            camera.cameraNotUpdate = true;
            // Runs as a routine of its own beside this one, so the two seconds below are counted
            // from its start, not its end.
            field.Start(field.PlayBossAppearUI(StageUnitScript.GET(StageDataScript.GET(stage)!.BossName)!));
            yield return Wait.Seconds(2);
            camera.cameraNotUpdate = false;
            foreach (bool isWin in new[] { true, false })
            {
                yield return Wait.Seconds(0.2f);
                field.GetResultPopup(isWin)!.Active = true;
                yield return Wait.Seconds(2);
                field.GetResultPopup(isWin)!.Active = false;
            }
        }
    }
}
