namespace Fablemarch.Lobby.Tests;

/// <summary>What must hold for every screen and popup of the lobby.</summary>
public sealed class ViewTests : DoorBed
{
    [Test]
    public void Each_opens_by_every_way_and_is_left_again()
    {
        SignIn(() => new GuestLoginHandler().register("Guest"));
        UserData.Instance.UpdateExp(100_000); // Whoever is that far finds some made already.
        // Nobody greets him with the new season.
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK, (int)TimeUtil.GetUnixTimestamp());
        Come(View.main);
        CloseGreetings();
        foreach (var view in Enum.GetValues<View>().Where(view => view is not (View.main or View.conquest_main))) // The camp sends away whoever has no party.
        {
            Lobby.PushView(view);
            Lobby.PushView(view); // Twice at once, as an eager finger does.
            Settle(view);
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
        foreach (var kind in Popups)
        {
            UIPopupManager.GET_POPUP(kind)!.Active = true;
            Seconds(0.5f);
            Assert.That(PopupManager.Instance.ClosePopup(), $"{kind} does not hear the back key");
            Seconds(0.5f);
        }
    }

    /// <summary>From outside, as out of a battle.</summary>
    void Come(View view)
    {
        GameMaster.Instance.SceneToUIFlow(view);
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, $"{view}", step: 0.1f);
    }

    void Settle(View view)
    {
        Until(() => !Lobby.IsChangingView(), $"{view}", step: 0.1f);
        Assert.That(Lobby.NowView(), Is.EqualTo(view));
        Assert.That(new Eye(Loop).Controls().Where(control => control.IsLit).Select(control => $"{control}").Skip(1), Is.Empty,
            "amber is for the one thing to do next");
    }
}
