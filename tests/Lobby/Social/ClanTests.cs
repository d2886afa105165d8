/*
 * Plays clan membership from a newcomer's first tap to the handover of leadership, mostly by
 * tapping paths of scene objects and waiting for what the screen or ClanData shows. The steps of a
 * test build on the state that earlier steps left, so they can't be reordered freely.
 * DiscardDataAndSignIn separates what the running game remembers from what was stored, so
 * assertions right after it check the stored state. Enter opens the clan view again after such a
 * sign-in, Pass moves the time, and the lookup helpers search below that view.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>Joining, leaving and managing clans, by clicks.</summary>
public sealed class ClanTests : AccountBed
{
    /// <summary>
    /// Pages below the clan view. They serve as the beginning of tap paths and as the room argument
    /// of Find, which picks the column of the list by comparing with Lane.
    /// </summary>
    const string Lane = "ClanListView", Shelf = "MemberView", Garden = "FriendlyView";

    /// <summary>A mod, and the research that requires it.</summary>
    const int Sorrel = 1, Discount = 112;

    /// <summary>
    /// Read at each use instead of being kept, so that it is the current instance after
    /// DiscardDataAndSignIn.
    /// </summary>
    static ClanData Company => ClanData.Instance;

    [Test]
    public void News_of_today_show_their_time_and_older_ones_their_date_also_in_the_morning_in_Tokyo()
    {
        // Tokyo is nine hours ahead, so the clock below says 07:00 on 5 May there. The first time
        // becomes 06:55 of the same local day and is shown as a time. The second becomes 23:55 of
        // 4 May and is shown as a date. In UTC all three lie on 4 May, so a comparison of UTC
        // dates would fail here.
        using var tokyo = new TimeZoneOverride("Asia/Tokyo");
        Loop.Clock.Utc = new(2026, 5, 4, 22, 0, 0);
        Assert.That(new[] { "2026-05-04 21:55:00", "2026-05-04 14:55:00" }.Select(ClanMainView.When),
            Is.EqualTo(new[] { "06:55", "4 May" }));
    }

    [Test]
    public async Task Player_can_join_and_leave_a_clan_and_create_one()
    {
        await Begin();
        Enter();
        Until(() => Find(Lane, "TeaAndMaps") != null, "the list of clans");
        Tap($"{Lane}/Right/View/Content/TeaAndMaps/Info");
        Until(() => Find(Shelf, "MossyKettle") != null, "the members of the clan");
        Tap("MemberView/Tabs/Row/Member");
        Assert.That(Find(Shelf, "MossyKettle"), Is.Not.Null, "the tab still shows the members of this clan");
        Tap("MemberView/Tabs/Row/List");
        Until(() => Ui.Reaches($"{Lane}/Right/View/Content/TeaAndMaps/ShowGreeting"), "the list of clans again");
        // In the middle of the door: the first tap chooses the clan.
        Tap($"{Lane}/Right/View/Content/TeaAndMaps/ShowGreeting");
        Tap($"{Lane}/Right/View/Content/TeaAndMaps/Join");
        Say("Answers/Yes");
        Until(() => Company.state == ClanData.State.Join, "the clan is joined");
        Say("Answers/Ok");
        // The badge is lit because today's attendance is still missing. It has to go out once the
        // tap on Answer has been stored.
        Assert.That(NotificationBadges.HasBadge("ClanButton"));
        Until(() => Ui.Reaches("MainView/Answer"), "the data of the clan");
        Tap("MainView/Answer");
        Until(() => Company.IsAttendance, "the attendance is stored");
        Assert.That(NotificationBadges.HasBadge("ClanButton"), Is.False);
        Tap("MainView/Tabs/Row/Member");
        Until(() => Find(Shelf, "Ada") != null, "the own entry in the list");
        Assert.That(Find(Shelf, "MossyKettle"), Is.Not.Null);

        // Changes the stored account, which the running game doesn't notice. The sign-in after it
        // loads the three mods that are donated below.
        Change(account => account.Mods[Sorrel] = 3);
        DiscardDataAndSignIn();
        Assert.That((Company.state, Company.clan_name), Is.EqualTo((ClanData.State.Join, "TeaAndMaps")));
        Until(() => Company.IsAttendance, "the attendance is stored");
        Enter();
        Tap("MainView/Tabs/Row/Research");
        Tap($"ResearchView/Left/Cloth/{Discount}");
        Until(() => Sheet("TraceButton").Active, "the list of missing mods");
        Tap("ResearchView/Right/Detail/TraceButton");
        Tap("ClanDonationPopup/Box/DonationItems/Mod1/All");
        Tap("ClanDonationPopup/Box/Buttons/Donate");
        // GetModCount returns false once none of the mods is left, so this waits until all three
        // are gone. The same check after the next sign-in proves that the donation was stored too.
        Until(() => !UserData.Instance.GetModCount(Sorrel, out _), "the mod is donated");

        DiscardDataAndSignIn();
        Assert.That(UserData.Instance.GetModCount(Sorrel, out _), Is.False);
        Enter();
        Tap("MainView/Tabs/Row/Research");
        Tap($"ResearchView/Left/Cloth/{Discount}");
        // Three donated mods of the 30 that the research needs. The closing colour tag is part of
        // the text, as the label holds its markup.
        Until(() => Sheet("DetailDesc").Get<Label>()!.Text.Contains(">3</color>/30", StringComparison.Ordinal),
            "the donated mods are counted");
        Tap("ResearchView/Tabs/Row/Friendly");
        Until(() => Find(Garden, "MossyKettle") != null, "the friendly matches");
        Tap($"{Garden}/Left/View/Content/MossyKettle");
        Until(() => Room(Garden).Find("Right/Strengths")!.ActiveInScene, "the strength of both");
        Tap($"{Garden}/HeroLineupController/BattlePanel/BattleButton");
        // A whole battle runs during this wait, hence the higher limit and the coarser step.
        Until(() => IsResultShown, "the result of the match", 120, step: 0.5f);
        LeaveBattleTo(View.clan);
        Until(() => Find(Garden, "MossyKettle") != null, "the friendly matches again");
        DiscardDataAndSignIn();
        Enter();
        Tap("MainView/Tabs/Row/Friendly");
        // Read after a new sign-in, so the line about the match comes from the server and not from
        // what the game kept.
        Until(() =>
            Room(Garden).Find("Right/Board/View/Content")!.Children[0].Get<Label>("Content")!.Text.Contains("Ada",
                StringComparison.Ordinal),
            "the board mentions the player");
        Tap($"{Garden}/Tabs/Row/Member");
        Until(() => Find(Shelf, "Ada") != null, "the member is still in the list");
        Tap($"{Shelf}/Left/View/Content/Ada");
        // The buttons belong to the row that the tap before has chosen. On the player's own row,
        // the first one leaves the clan.
        Tap($"{Shelf}/Left/View/Content/Ada/Buttons/Button1");
        Say("Answers/Yes");
        Until(() => Company.state == ClanData.State.None && Find(Lane, "TeaAndMaps") != null,
            "the list of clans again");
        DiscardDataAndSignIn();
        Assert.That(Company.state, Is.EqualTo(ClanData.State.None));

        Pass(1);
        // Exactly the price of a clan: the assertion after the founding expects 0 gold.
        ChangeAndSignIn("'$.Gold', 3000");
        Enter();
        Ui.Click($"{Lane}/Left/Found/inputClanName");
        Ui.Type("OddSocks");
        Tap($"{Lane}/Left/Found/VisibleToggle");
        Tap($"{Lane}/Left/Found/ClanCreateButton");
        Until(() => Company.state == ClanData.State.Join, "the new clan");
        Assert.That((Company.clan_name, UserData.Instance.Gold), Is.EqualTo(("OddSocks", 0)));
        Assert.That(
            ChattingPopupManager.Instance.AllChatDataList.Concat(ChattingPopupManager.Instance.ClanChatDataList)
                .Select(line => line.contents), Has.None.Contains("Ada").And.None.Contains("TeaAndMaps"),
                "lines of the former clan are gone");

        Until(() => Ui.Reaches("Answers/Ok"), "a popup", step: 0.1f);
        Tap("Answers/Ok");
        Until(() => Ui.Reaches("Board/Notice/NoticeChangeButton"), "the leader can change the notice", step: 0.1f);
        Tap("Board/Notice/NoticeChangeButton");
        Ui.Click("NoticeMsg/Box/Input");
        // Eight times 16 characters, less the space at the end, makes 127. That is long enough to
        // overflow the notice area, which the check of Reach needs.
        string notice = string.Concat(Enumerable.Repeat("Bring odd socks ", 8)).Trim();
        Ui.Type(notice);
        Tap("NoticeMsg/Box/Buttons/Change");
        Until(() => !Loop.Scenes.Find("NoticeMsg/Box/Input")!.ActiveInScene, "the box is closed", 10, step: 0.1f);
        var hall = Loop.Scenes.Get<ClanMainView>()!;
        Assert.That(hall.NoticeContent.DisplayedText, Is.EqualTo(notice));
        Assert.That(hall.NoticeArea.Reach.Y, Is.GreaterThan(0), "a long notice can be scrolled");
        Tap("MainView/Tabs/Row/List");
        // The list loads by pages: ten rows at first, and the eleventh only after scrolling to the
        // end.
        Until(() => Names(Lane, "Right").Count == 10, "the first page");
        var lane = Room(Lane).Get<ClanGuestView>()!.View;
        lane.Offset = lane.Reach;
        Until(() => Names(Lane, "Right").Count == 11, "the next page");
        // Back to the top, where the row tapped next can be reached.
        lane.Offset = default;
        Tap($"{Lane}/Right/View/Content/TeaAndMaps/Info");
        Until(() => Find(Shelf, "MossyKettle") != null, "the members of another clan");
        Tap("TopBar/BackButton");
        Until(() => Find(Lane, "TeaAndMaps") != null, "the list of clans again");

        Pass(2);
        DiscardDataAndSignIn();
        // The test sends no application itself. One turns up after the two days have passed and
        // the player has signed in.
        Until(() => Company.joinWaitCount > 0, "an application");
        Assert.That(NotificationBadges.HasBadge("ClanButton"));
        Enter();
        Tap("MainView/Tabs/Row/Member");
        Until(() => Names(Shelf, "Left").Count > 1, "the list of applicants");
        // Relies on the order of the rows: the first is the founder's own, the second the
        // applicant's.
        string guest = Names(Shelf, "Left")[1];
        Tap($"{Shelf}/Left/View/Content/{guest}");
        // Kept in a variable because the same label is read twice: it has to change its text when
        // the applicant becomes a member, without the page being opened again.
        var joinName = Loop.Scenes.Get<ClanInfoView>()!.JoinName;
        Assert.That(joinName.DisplayedText, Is.EqualTo(Lang.MSG("CLAN_ASKED_ON")));
        // What Button2 does depends on the rank of the chosen member: it accepts an applicant,
        // makes a member a manager, and hands the leadership to a manager. Only the latter two ask
        // for confirmation.
        Tap($"{Shelf}/Left/View/Content/{guest}/Buttons/Button2");
        Until(() => GradeOf(guest) == ClanData.CLAN_GRADE.MEMBER, "the applicant is a member");
        Assert.That(joinName.DisplayedText, Is.EqualTo(Lang.MSG("CLAN_SINCE")));
        Tap($"{Shelf}/Left/View/Content/{guest}");
        Tap($"{Shelf}/Left/View/Content/{guest}/Buttons/Button2");
        Say("Answers/Yes");
        Say("Answers/Ok");
        Until(() => GradeOf(guest) == ClanData.CLAN_GRADE.MANAGER, "the member may change the clan's message");
        Tap($"{Shelf}/Left/View/Content/{guest}");
        Tap($"{Shelf}/Left/View/Content/{guest}/Buttons/Button2");
        Say("Answers/Yes");
        Say("Answers/Ok");
        Until(() => GradeOf(guest) == ClanData.CLAN_GRADE.MASTER, "the member is the new leader");
        DiscardDataAndSignIn();
        Assert.That((Company.clan_name, Company.master_nickname), Is.EqualTo(("OddSocks", guest)));
    }

    [Test]
    public async Task Clan_attendance_restarts_at_midnight()
    {
        await Begin();
        bool isIn = false;
        // Joins the first clan that is open to everybody. The join is nested in the reply to the
        // list, as only that reply tells the clan's number.
        ClanList.Request(0, list => ClanJoin.Request(list.list.First(clan => clan.visible).seq, _ => isIn = true));
        Until(() => isIn, "an open clan");
        DiscardDataAndSignIn();
        // The clan's data are requested after the attendance has been answered. Sent together,
        // they could still lack it.
        ClanAttendance.Request(_ => ClanInfo.Request(null));
        Until(() => Company.IsAttendance, "the attendance is stored");
        TimeUpdate.isLoginUpdateComplete = true; // The game stays open, so the new day begins without a login.
        Pass(1);
        TimeUpdate.Request(null);
        Until(() => !Company.IsAttendance, "the new day");
        Assert.That(NotificationBadges.HasBadge("ClanButton"));

        Enter();
        Until(() => Ui.Reaches("MainView/Answer"), "the data of the clan");
        // No TimeUpdate.Request follows this time, so the page is out of date, and the game learns
        // about the new day only by the tap.
        Pass(1);
        Tap("MainView/Answer");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.MSG("TIME_UPDATE")),
            "the page still shows yesterday's attendance");
    }

    [Test]
    public async Task Applicant_pays_the_full_price_for_battles()
    {
        await Begin();
        Enter();
        Until(() => Find(Lane, "SecondDraft") != null, "a clan that asks first");
        Tap($"{Lane}/Right/View/Content/SecondDraft/Info");
        Say($"{Shelf}/Left/JoinButton");
        Say("Answers/Ok");
        Until(() => Find(Shelf, "Ada") != null, "the application in the list");
        // The value is a factor on the price, so 1 means no discount. An applicant already has
        // data of the clan, but must not profit from it.
        Assert.That(Company.GetBattleCostDiscountValue(LineupManager.KIND.DEFENCE), Is.EqualTo(1));
    }

    /// <summary>The rank of a member, by the badge in the list.</summary>
    static ClanData.CLAN_GRADE GradeOf(string nickname) =>
        Find(Shelf, nickname) is not { } mug ? ClanData.CLAN_GRADE.NONE
            : mug.Find("MasterImage")!.Active
                ? ClanData.CLAN_GRADE.MASTER
                : mug.Find("ManagerImage")!.Active ? ClanData.CLAN_GRADE.MANAGER
                : mug.Get<Label>("NameText")!.Text.Contains(Lang.MSG("CLAN_WAIT_MEMBER"), StringComparison.Ordinal)
                    ? ClanData.CLAN_GRADE.NONE
                    : ClanData.CLAN_GRADE.MEMBER;

    /// <summary>
    /// Names of the visible rows in a column, in the order of the scene. Inactive and nameless
    /// children are left out, so the count is that of the listed clans or members.
    /// </summary>
    static List<string> Names(string room, string side)
    {
        var names = new List<string>();
        foreach (var one in Room(room).Find($"{side}/View/Content")!.Children)
            if (one.Active && one.Name != "") names.Add(one.Name);
        return names;
    }

    static SceneObject Sheet(string part) => Room("ResearchView").Find($"Right/Detail/{part}")!;

    /// <summary>
    /// May return a page that isn't open, or null despite the signature if there is none of this
    /// name. Find checks for both.
    /// </summary>
    static SceneObject Room(string name) => UIViewManager.Instance.GetUIView(View.clan)!.Object.Find(name)!;

    /// <summary>
    /// Moves the game's clock first and then brings Time to the same moment, so that both agree
    /// about the date.
    /// </summary>
    void Pass(int days)
    {
        Loop.Clock.Utc += TimeSpan.FromDays(days);
        Time.Reach(Loop.Clock.Utc);
    }

    /// <summary>
    /// Messages shown on entering could cover the buttons, so this returns only after they have
    /// closed.
    /// </summary>
    void Enter()
    {
        EnterView(View.clan);
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
    }

    /// <summary>
    /// A button of a popup appears some time after the action that causes it, so this waits until a
    /// tap can reach it. The path also describes the wait if it fails.
    /// </summary>
    void Say(string button)
    {
        Until(() => Ui.Reaches(button), button, step: 0.1f);
        Tap(button);
    }

    /// <summary>
    /// Returns null while the page is closed, even if the row exists. Waiting for a result thus
    /// waits for the page and the row at once. Clans are listed in the right column, members and
    /// opponents in the left one.
    /// </summary>
    static SceneObject? Find(string room, string row) =>
        Room(room) is { Active: true } there
            ? there.Find(room == Lane ? $"Right/View/Content/{row}" : $"Left/View/Content/{row}")
            : null;
}
