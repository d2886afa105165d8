/*
 * Sends the lobby through its views and popups and checks how they open, lie on top of each other
 * and close. Come enters a view through GameMaster, while PushView and GoView change it within the
 * lobby. Settle waits for a change to end and then asserts the rules for a view at rest. The
 * second test advances by single frames to watch one view replace another.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Rules for every view and popup of the lobby.</summary>
public sealed class ViewTests : NavigationBed
{
    [Test]
    public void Every_view_and_popup_opens_in_every_way_and_closes()
    {
        SignIn(() => new GuestLoginHandler().register("Guest"));
        UserData.Instance.UpdateExp(100_000); // At this level some of the research is already available.
        // The popup for the new league season may not appear.
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK,
            (int)TimeUtil.GetUnixTimestamp());
        Come(View.main);
        CloseDailyPopups();
        // Without a party the conquest view closes at once.
        foreach (var view in Enum.GetValues<View>().Where(view => view is not (View.main or View.conquest_main)))
        {
            Lobby.PushView(view);
            Lobby.PushView(view); // A player may press the button twice.
            Settle(view);
            // One step back must reach the main view, so the double push above may count only
            // once.
            GameMaster.Instance.GoBack();
            Settle(View.main);
            Lobby.GoView(view);
            Settle(view);
            Lobby.GoMain();
            Settle(View.main);
            Come(view);
            Settle(view);
            Come(View.main);
        }
        var layer = UIPopupManager.GET_TRANSFORM()!;
        foreach (var kind in Popups)
        {
            var popup = UIPopupManager.GET_POPUP(kind)!;
            popup.Active = true;
            Seconds(0.5f);
            // The popup must be the last child of its layer, at index 11 of 12 for instance, and
            // have no canvas of its own.
            Assert.That((popup.SiblingIndex, popup.Get<Canvas>() == null), Is.EqualTo((layer.Children.Count - 1, true)),
                $"{kind} isn't drawn in its turn, so it could be behind older popups");
            Assert.That(PopupManager.Instance.ClosePopup(), $"{kind} ignores the back key");
            Seconds(0.5f);
        }
    }

    [Test]
    public void Previous_view_fades_with_its_scenery_while_the_next_one_takes_touches()
    {
        SignInAs("OwlAtNoon");
        Come(View.main);
        CloseDailyPopups();
        Lobby.PushView(View.hero);
        Settle(View.hero);
        // Takes the place of the captured scenery, so that the test can recognise it among the
        // drawn pictures.
        var scenery = new LivePicture(64, 36);
        Loop.View.Capture = () => scenery;
        Lobby.GoMain();
        Until(() => Ui.Draw().Contains(scenery), "the scenery fades", step: FrameTime);
        // The old scenery is still drawn here, yet the middle of the screen must already belong to
        // the main view.
        Assert.That(Ui.At(Ui.Size / 2)?.GetAbove<UIView>(), Is.SameAs(Lobby.GetUIView(View.main)));
        Seconds(0.25f);
        Assert.That(Ui.Draw().Contains(scenery), Is.False);
    }

    /// <summary>Opens the view from outside the lobby, as after a battle.</summary>
    void Come(View view)
    {
        GameMaster.Instance.SceneToUIFlow(view);
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, $"{view}", step: 0.1f);
    }

    void Settle(View view)
    {
        Until(() => !Lobby.IsChangingView(), $"{view}", step: 0.1f);
        Assert.That(Lobby.NowView(), Is.EqualTo(view));
        // Skips the first lit control, so none or one passes and a second one is named in the
        // failure.
        Assert.That(
            new ScreenReader(Loop).Controls().Where(control => control.IsLit).Select(control => $"{control}").Skip(1),
            Is.Empty, "only one button may be highlighted");
    }
}
