using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Main screen of the lobby, with buttons to all other screens. Badges on the buttons show where something is ready for
/// the player.
/// </summary>
public sealed class MainViews : Screen
{
    /// <summary>Seconds from the appearance of the screen until popups open.</summary>
    const float PopupDelay = 0.4f;

    const int MostCenteredButtons = 4; // If there are more buttons on the shelf, they are spread over its whole length.

    /// <summary>Parameter that opens the statistics (<see cref="SmartGoggles"/>) on this screen.</summary>
    public const string SmartGogglesPage = "lantern";

    readonly Dictionary<string, SceneObject> marks = [];

    /// <summary>Whether the server has told of new mails and notices since this screen was opened.</summary>
    bool isNewsKnown;

    public required MoreMenu ETC { get; set; }
    public required Row Shelf { get; set; }

    protected override void OnCreate()
    {
        Object.GetOrAdd<UIView>().InitAction = static data => { if (data == SmartGogglesPage) SmartGoggles.SHOW(); };
        foreach (var (name, destination) in LobbyDestinations.All)
        {
            if (Object.FindBelow(name) is not { } button) continue;
            button.Get<Button>()!.Tapped = () => Open(destination);
            button.FindBelow(name + "Lock")?.Get<Button>()?.Tapped = () => Open(destination);
        }
        foreach (string name in NotificationBadges.Buttons)
            if (Object.FindBelow(name) is { } button)
                foreach (var part in button.Children)
                    if (part.Name.StartsWith("new", StringComparison.OrdinalIgnoreCase)) marks[name] = part;
    }

    protected override void OnShow()
    {
        foreach (var (name, destination) in LobbyDestinations.All)
        {
            if (Object.FindBelow(name) is not { } button) continue;
            button.Active = destination.IsThere();
            button.FindBelow(name + "Lock")?.Active = destination.IsLocked;
            Object.FindBelow(name + "Closed")?.Active = !button.Active;
        }
        int ways = 0;
        foreach (var button in Shelf.Object.Children)
            if (button.Active) ways++;
        Shelf.Even = ways > MostCenteredButtons; // A few buttons stand together in the middle.
        NotificationBadges.Changed += ShowMark;
        UserData.OnUpdateDataEvent += ShowMarksSoon;
        ShowMarks();
        if (GameMaster.Instance.isLoadingComplete) After(PopupDelay, ShowDailyPopups);
        else GameMaster.Instance.SceneLoaded += Arrive;
        ConquestPartyManager.Instance.Listen();
        // The player may come from the tombstones without passing the world map.
        GameMaster.Instance.IsTombstone = false;
        isNewsKnown = false;
        After(0, RequestNews); // When the lobby opens, the top bar first lets all requests be sent anew.
    }

    protected override void OnHide()
    {
        NotificationBadges.Changed -= ShowMark;
        UserData.OnUpdateDataEvent -= ShowMarksSoon;
        GameMaster.Instance.SceneLoaded -= Arrive;
        CancelAll();
    }

    void RequestNews()
    {
        WeeklyRewardView.Update();
        NoticeList.Request(WhileAlive((NoticeList reply) =>
        {
            isNewsKnown = reply.IsSucceed() || reply.E == ErrorCode.TooSoon;
            NotificationBadges.Refresh("Notice");
        }));
    }

    static void Open(LobbyDestination destination)
    {
        if (!destination.IsLocked) destination.Open();
        // The stage is complete, but the button is locked until a tutorial on the world map has explained it.
        else if (TutorialTriggers.IsCompleted(destination.UnlockStage)) UIViewManager.Instance.PushView(View.world);
        else
            TutorialManager.Instance.goGuideTutorialSort(destination.Guide,
                [StageDataScript.GET(destination.UnlockStage)?.Name ?? ""]);
    }

    /// <summary>Called when the loading screen is gone: schedules the popups that wait for the player.</summary>
    void Arrive(GameMaster.SceneType scene)
    {
        GameMaster.Instance.SceneLoaded -= Arrive;
        After(PopupDelay, ShowDailyPopups);
    }

    void ShowDailyPopups()
    {
        DailyPopupQueue.ShowMissed();
        // A notification appears in the place of the menu, which then waits for the next visit.
        bool isAnnounced = PopupAlarm.IsAnyShown || PopupAlarmManager.Instance.HasNews;
        // Without the news, the menu would forget its badges, and open for them at the next visit.
        if (isNewsKnown && PopupAlarmManager.HasRoom && !PopupReward.IsOn() && !isAnnounced) ETC.Peep();
    }

    /// <summary>
    /// Schedules an update of all badges on the buttons. Several changes in one frame cause only one update.
    /// </summary>
    void ShowMarksSoon(UserData user)
    {
        if (!IsPending(ShowMarks)) After(0, ShowMarks);
    }

    void ShowMarks()
    {
        foreach (string name in marks.Keys) ShowMark(name);
        Object.Get<NextStepArrow>()!.Show();
    }

    void ShowMark(string button)
    {
        if (!marks.TryGetValue(button, out var mark)) return;
        mark.Active = NotificationBadges.HasBadge(button);
        // An event with a button of its own can begin at midnight.
        if (LobbyDestinations.All.TryGetValue(button, out var destination))
            mark.Parent!.Active = destination.IsThere();
        if (MoreMenu.Buttons.Contains(button)) ShowMark("ETC");
    }
}
