/*
 * Opens pages of the lobby from the daily overview or straight on the map, and checks where the
 * back key leads from each. Taps and key presses go through the real interface, and the inherited
 * helpers move time on until the view manager reports that a change of view has ended.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class CurrentStatePopupTests : InventoryBed
{
    [Test]
    public async Task Every_arrow_of_the_daily_overview_leads_to_its_view_and_one_step_back_to_the_overview()
    {
        await Begin();
        ChangeAndSignIn("'$.Exp', 10000, '$.Stages[0].stage_now', 99, '$.Today.MissionsPaid', json('[1,0,0]')");
        EnterMainView();
        var overview = UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.CURRENT_STATE)!;
        overview.Active = true;
        foreach (var (line, view) in ((string, View)[])[("DayMission", View.mission),
            ("ClickSchool", View.click_school), ("World", View.world),
            ("TombStone", View.world), ("JoeTreasureShip", View.world), ("Defence", View.WarIsland)])
        {
            Seconds(0.6f);
            // The arrows are tapped only after this text has arrived, as the overview fills it in
            // later than it appears.
            Until(() => Loop.Scenes.Get<CurrentStatePopup>()!.Lines.Get<Label>("JoeTreasureShip/State")!.Text != "",
                "the number of items left", step: 0.1f);
            Tap($"Lines/{line}/Arrow");
            // NowView alone isn't enough, because a transition may still be running when the key
            // is pressed.
            Until(() => Lobby.NowView() == view && !Lobby.IsChangingView(), line, step: 0.1f);
            Seconds(1);
            Ui.Press(Key.Back);
            Until(() => overview.Active && Lobby.IsMain() && !Lobby.IsChangingView(), $"the overview after {line}", 2,
                step: 0.1f);
        }
    }

    [Test]
    public async Task Page_that_the_player_opens_on_the_map_closes_to_the_map()
    {
        await Begin();
        EnterMainView();
        // Changes the client's record only, before the page is built from it.
        foreach (var mission in UserRecord.Instance.WorldMissionList)
            mission!.c = WorldMissionScript.GET(mission.i)!.count;
        Lobby.GoPage(View.world, WorldView.BuildInitData(WorldView.View.weekMission, -1)); // All are complete.
        Seconds(1);
        Tap("ChallengeInfoButton");
        Seconds(1);
        Ui.Press(Key.Back);
        Seconds(1);
        Assert.That(Lobby.NowView(), Is.EqualTo(View.world));
    }
}
