namespace Fablemarch.Lobby;

/// <summary>
/// Queue of the popups that open one after the other when the player comes to the lobby's main screen on a new day.
/// </summary>
public static class DailyPopupQueue
{
    /// <summary>Kinds of popups, in the order in which they open.</summary>
    public enum PopupKind { Parcels, Events, Calendar }

    /// <summary>
    /// Functions that open the popup of each <see cref="PopupKind"/>. They call back when it is closed, or at once if
    /// there is nothing to show.
    /// </summary>
    static Action<Action>[] openers = [];

    /// <summary>
    /// Next popup that the first day's tutorial has suppressed and that will still be shown; null if none is left.
    /// </summary>
    static PopupKind? missed;

    /// <summary>
    /// Whether the next suppressed popup may open, because the player has left the lobby's main screen since the
    /// previous one.
    /// </summary>
    static bool isBack;

    /// <summary>Whether a popup of this queue is open. Notifications wait until it is closed.</summary>
    public static bool IsOn { get; private set; }

    /// <summary>
    /// Schedules the popups that the first day's tutorial has suppressed. One of them opens at each visit to the
    /// lobby's main screen.
    /// </summary>
    public static void ScheduleMissed() => (missed, isBack) = (PopupKind.Parcels, true);

    /// <summary>Replaces the function that opens the popup of a kind.</summary>
    internal static void Replace(PopupKind kind, Action<Action> open) => openers[(int)kind] = open;

    /// <summary>Opens the popups one after the other, beginning with a kind. Returns false if none is left.</summary>
    /// <param name="done">Called when all of them are closed.</param>
    public static bool Begin(PopupKind from, Action done)
    {
        if (from <= missed) missed = null;
        if ((int)from >= openers.Length) return false;
        IsOn = true;
        // In the next frame, because a link in the popup may close it first and then open a screen.
        openers[(int)from](() => TopPanel.Instance.After(0, () => Continue(from, done)));
        return true;
    }

    /// <summary>
    /// Opens the popup after the one that was closed. If the player has followed a link in that one, it waits for his
    /// return to the lobby's main screen.
    /// </summary>
    static void Continue(PopupKind closed, Action done)
    {
        if (!IsOn) return; // The player has left the lobby.
        bool isAway = !UIViewManager.Instance.IsMain();
        if (isAway && (int)closed + 1 < openers.Length) (missed, isBack) = (closed + 1, true);
        else if (Begin(closed + 1, done)) return;
        IsOn = false;
        done();
    }

    /// <summary>
    /// Opens the next suppressed popup, unless a tutorial or a reward is being shown. The popup then waits for the next
    /// visit to the lobby's main screen.
    /// </summary>
    internal static void ShowMissed()
    {
        if (missed is not { } next || !isBack || IsOn || PopupReward.IsOn()) return;
        if (TutorialManager.Instance.isPlayTutorial() || TutorialManager.getActiveTutorialID() != 0) return;
        missed = (int)next + 1 < openers.Length ? next + 1 : null;
        (IsOn, isBack) = (true, false);
        bool isShown = false;
        openers[(int)next](() =>
        {
            IsOn = false;
            if (isShown) return;
            isBack = true; // Nothing was shown.
            ShowMissed();
        });
        isShown = true;
    }

    /// <summary>
    /// Stops the queue when the player leaves the lobby's main screen. The remaining popups don't open any more.
    /// </summary>
    internal static void Leave() => (IsOn, isBack) = (false, true);

    internal static void ResetStatics()
    {
        openers = [PackageTimeBox.Greet, EventPopupManager.Greet, PopupAttendance.SHOW];
        missed = null;
        isBack = false;
        IsOn = false;
    }
}
