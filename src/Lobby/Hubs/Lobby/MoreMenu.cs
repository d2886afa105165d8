namespace Fablemarch.Lobby;

/// <summary>
/// Menu with further buttons of the lobby's main screen. It opens for a moment by itself when one of them has a new
/// badge.
/// </summary>
public sealed class MoreMenu : Component
{
    const float PeepSeconds = 1; // Seconds for which the menu is open when it opens by itself.
    const float RollSeconds = 0.5f; // Seconds in which the menu is rolled up.
    const float EdgeHeight = 30; // Height of the menu without its buttons.
    const float LineHeight = 60; // Height that each line of buttons adds.

    /// <summary>Names of the buttons in this menu.</summary>
    public static IReadOnlyList<string> Buttons => ["Message", "Notice", "State", "SparkNote", "Question"];

    /// <summary>
    /// Whether the menu is open. Notifications wait until it is closed, because they appear in the same place.
    /// </summary>
    public static bool IsOut { get; private set; }

    public required SceneObject ETCContents { get; set; }
    public required SceneObject Rows { get; set; }

    bool IsOpen => ETCContents.Active && !IsPending(Hide);

    /// <summary>
    /// Opens or closes the menu. If the menu has opened by itself for a moment, a tap makes it stay open.
    /// </summary>
    public void Toggle()
    {
        if (IsOpen && !IsPending(Close)) Close();
        else Open();
    }

    /// <summary>
    /// Handles the back button: closes the menu, or returns false if it isn't visible. While it is being rolled up, the
    /// button does nothing.
    /// </summary>
    public static bool RollUp()
    {
        if (!IsOut || Loop.Current.Scenes.Get<MoreMenu>() is not { } menu) return false;
        menu.Close();
        return true;
    }

    /// <summary>Whether a button is visible and has a badge.</summary>
    public static bool Waits(string button) =>
        LobbyDestinations.All[button].IsThere() && NotificationBadges.HasBadge(button);

    /// <summary>Opens the menu for a moment if a button has a badge that the player doesn't know yet.</summary>
    public void Peep()
    {
        if (!PopupAlarmManager.Instance.UpdateMenuBadges([.. Buttons.Where(Waits)])) return;
        Open();
        Cancel(Close);
        After(PeepSeconds, Close);
    }

    protected override void OnCreate()
    {
        var button = Object.Get<Button>()!;
        (button.Tapped, button.Undoes) = (Toggle, true);
        ETCContents.Active = false;
    }

    protected override void OnHide()
    {
        CancelAll();
        Hide();
    }

    protected override void OnFrame()
    {
        var pointer = Interface.Get(Loop).Pointer;
        if (IsOpen && pointer.Pressed && !pointer.IsOn(Object)) Close();
    }

    void Open()
    {
        CancelAll();
        int ways = 0;
        foreach (var row in Rows.Children)
            if (row.Active) ways++;
        var strip = ETCContents.Get<Rect>()!;
        strip.Extra = strip.Extra with { Y = EdgeHeight + ways * LineHeight };
        ETCContents.Active = IsOut = true;
        ETCContents.Get<TweenPlayer>()!.Play("on");
    }

    void Close()
    {
        if (!IsOpen) return;
        CancelAll();
        ETCContents.Get<TweenPlayer>()!.Play("Off");
        After(RollSeconds, Hide);
    }

    void Hide() => ETCContents.Active = IsOut = false;

    internal static void ResetStatics() => IsOut = false;
}
