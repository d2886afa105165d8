/*
 * Taps the arrow of four diary lines in turn and waits until each has brought up its own view, on
 * an account stocked beforehand.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class TodayTests : BagBed
{
    [Test]
    public async Task Every_arrow_of_the_diary_leads_there()
    {
        await Begin();
        Give("'$.Stages[0].stage_now', 99, '$.Today.MissionsPaid', json('[1,0,0]')");
        EnterSquare();
        foreach (var (line, view) in ((string, View)[])[("DayMission", View.mission), ("ClickSchool", View.click_school), ("World", View.world), ("Defence", View.WarIsland)])
        {
            // Opened anew for each line, because the arrow before has led to another view.
            UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.CURRENT_STATE)!.Active = true;
            Seconds(0.6f);
            Tap($"Lines/{line}/Arrow");
            Until(() => Lobby.NowView() == view && !Lobby.IsChangingView(), line, step: 0.1f);
            Seconds(0.4f);
        }
    }
}
