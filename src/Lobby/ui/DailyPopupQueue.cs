namespace Fablemarch.Lobby;

/// <summary>The popups that open one after the other when a player comes to the hub on a new day.</summary>
public static class DailyPopupQueue
{
    /// <summary>Kinds of popups, in the order in which they open.</summary>
    public enum PopupKind { Parcels, Events, Calendar }

    /// <summary>Opens the popup of each <see cref="PopupKind"/>, and calls back when it is closed, or at once if there is nothing to show.</summary>
    static Action<Action>[] openers = [];

    /// <summary>The next popup that a new player has missed, because the first day's tutorial shows none; null if none is left.</summary>
    static PopupKind? missed;

    /// <summary>Whether the player has left the hub since the last popup.</summary>
    static bool isBack;

    /// <summary>Whether a popup of this queue is open. Notifications wait until it is closed.</summary>
    public static bool IsOn { get; private set; }

    /// <summary>Called at the end of the first day's tutorial: the popups that it has suppressed are shown later, one at each visit to the hub.</summary>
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
        openers[(int)from](() =>
        {
            if (Begin(from + 1, done)) return;
            IsOn = false;
            done();
        });
        return true;
    }

    /// <summary>Opens the next missed popup. While a tutorial plays or is due, or a reward is shown, the popup waits for the next visit to the hub.</summary>
    internal static void ShowMissed()
    {
        if (!isBack || IsOn || TutorialManager.Instance.isPlayTutorial() || TutorialManager.getActiveTutorialID() != 0 || PopupReward.IsOn()
            || missed is not { } next) return;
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

    /// <summary>Called when the player leaves the hub: the remaining popups don't open any more.</summary>
    internal static void Leave() => (IsOn, isBack) = (false, true);

    internal static void ResetStatics()
    {
        openers = [PackageTimeBox.Greet, EventPopupManager.Greet, PopupAttendance.SHOW];
        missed = null;
        isBack = false;
        IsOn = false;
    }
}
