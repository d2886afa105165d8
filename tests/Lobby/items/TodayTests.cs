namespace Fablemarch.Lobby.Tests;

public sealed class TodayTests : KeptBed
{
    [Test]
    public async Task Every_arrow_of_the_diary_leads_there()
    {
        await Begin();
        Give("'$.Stages[0].stage_now', 99, '$.Today.MissionsPaid', json('[1,0,0]')");
        GameMaster.Instance.SceneToUIFlow("main");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView(), "the square", step: 0.1f);
        CloseGreetings();
        foreach (var (line, view) in ((string, View)[])[("DayMission", View.mission), ("ClickSchool", View.click_school), ("World", View.world), ("Defence", View.WarIsland)])
        {
            UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.CURRENT_STATE)!.Active = true;
            Seconds(0.6f);
            Tap($"Lines/{line}/Arrow");
            Until(() => UIViewManager.Instance.NowView() == view && !UIViewManager.Instance.IsChangingView(), line, step: 0.1f);
            Seconds(0.4f);
        }
    }
}
