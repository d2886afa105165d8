namespace Fablemarch.Lobby;

/// <summary>The popups that open one after the other when a player comes to the hub on a new day.</summary>
public static class DailyPopupQueue
{
    /// <summary>In the order in which they open.</summary>
    public enum PopupKind { Parcels, Events, Calendar }

    /// <summary>Opens a popup of each kind, and calls back when it is closed; at once when there is nothing to show.</summary>
    static Action<Action>[] openers = [];

    /// <summary>The first popup that a new player has not seen yet, because the first day of the tutorial shows none; null for none.</summary>
    static PopupKind? missed;

    /// <summary>Whether the player has left the hub since the last popup.</summary>
    static bool isBack;

    /// <summary>Whether a popup of this queue is open. News wait for it.</summary>
    public static bool IsOn { get; private set; }

    /// <summary>The first day of the tutorial is over: its popups are shown later, one at each visit of the hub.</summary>
    public static void ScheduleMissed() => (missed, isBack) = (PopupKind.Parcels, true);

    /// <summary>Replaces what opens the popup of a kind.</summary>
    internal static void Replace(PopupKind kind, Action<Action> open) => openers[(int)kind] = open;

    /// <summary>Opens the popups from a kind on. Returns false if none is left.</summary>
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

    /// <summary>Opens the next missed popup. While the tutorial plays or is due, or a reward is shown, it waits for the next visit of the hub.</summary>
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
            isBack = true; // It had nothing to show.
            ShowMissed();
        });
        isShown = true;
    }

    /// <summary>The player leaves the hub: the popups that are left don't open any more.</summary>
    internal static void Leave() => (IsOn, isBack) = (false, true);

    internal static void ResetStatics()
    {
        openers = [PackageTimeBox.Greet, EventPopupManager.Greet, PopupAttendance.SHOW];
        missed = null;
        isBack = false;
        IsOn = false;
    }
}
