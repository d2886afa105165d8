/*
 * Leads one account by taps through the company screens: it joins TeaAndMaps, answers there,
 * leaves, and founds OddSocks a day later. The single test runs as one chain, in which each stage
 * needs the state left by the one before. Enter opens the companies view and waits until it has
 * settled, Say answers a popup, and Find tells whether a row is on show. What the screens show is
 * checked beside what ClanData and UserData hold.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>A player among companies, by what he touches.</summary>
public sealed class CompanyTests : KeptBed
{
    const string Lane = "ClanListView", Shelf = "MemberView";

    static ClanData Company => ClanData.Instance;

    [Test]
    public async Task One_joins_looks_round_leaves_and_founds_a_company_of_ones_own()
    {
        await Begin();
        Enter();
        Until(() => Find(Lane, "TeaAndMaps") != null, "the lane");
        Tap($"{Lane}/Right/View/Content/TeaAndMaps");
        Tap($"{Lane}/Right/View/Content/TeaAndMaps/Join");
        Say("Answers/Yes");
        Until(() => Company.state == ClanData.State.Join, "the open door");
        Say("Answers/Ok");
        Assert.That(NewMarks.Waits("ClanButton"));
        Tap("MainView/Answer");
        Until(() => Company.IsAttendance, "the answer");
        Assert.That(NewMarks.Waits("ClanButton"), Is.False);
        Tap("MainView/Tabs/Row/Member");
        Until(() => Find(Shelf, "Ada") != null, "one's own mug");
        Assert.That(Find(Shelf, "MossyKettle"), Is.Not.Null);

        SignInAnew();
        Assert.That((Company.state, Company.clan_name), Is.EqualTo((ClanData.State.Join, "TeaAndMaps")));
        Until(() => Company.IsAttendance, "it is still answered");
        Enter();
        Tap("MainView/Tabs/Row/Member");
        Until(() => Find(Shelf, "Ada") != null, "the mug is still there");
        Tap($"{Shelf}/Left/View/Content/Ada");
        Tap($"{Shelf}/Left/View/Content/Ada/Buttons/Button1");
        Say("Answers/Yes");
        Until(() => Company.state == ClanData.State.None && Find(Lane, "TeaAndMaps") != null, "back on the lane");

        Loop.Clock.Utc += TimeSpan.FromDays(1);
        Time.Reach(Loop.Clock.Utc);
        // The gold is the exact price: 3000 is given here, and 0 is asserted once OddSocks is
        // founded.
        Give("'$.Gold', 3000");
        Enter();
        Ui.Click($"{Lane}/Left/Found/inputClanName");
        Ui.Type("OddSocks");
        Tap($"{Lane}/Left/Found/ClanCreateButton");
        Until(() => Company.state == ClanData.State.Join, "the new flag");
        Assert.That((Company.clan_name, UserData.Instance.Gold), Is.EqualTo(("OddSocks", 0)));
    }

    void Enter()
    {
        GameMaster.Instance.SceneToUIFlow("clan", null);
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && UIViewManager.Instance.NowView() == View.clan && !UIViewManager.Instance.IsChangingView(), "the companies", step: 0.1f);
        CloseGreetings();
    }

    /// <summary>
    /// The pause lets a box called up by the step before appear before its button is tapped.
    /// </summary>
    void Say(string button)
    {
        Seconds(0.5f);
        Tap(button);
    }

    /// <summary>
    /// Null means that the room is hidden or that the row is missing, so waiting for a row also
    /// waits for its room. The lane keeps its rows under Right, the shelf under Left.
    /// </summary>
    static SceneObject? Find(string room, string row) => UIViewManager.Instance.GetUIView(View.clan)!.Object.Find(room) is { Active: true } there ? there.Find(room == Lane ? $"Right/View/Content/{row}" : $"Left/View/Content/{row}") : null;
}
