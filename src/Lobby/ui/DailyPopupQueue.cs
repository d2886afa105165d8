namespace Fablemarch.Lobby;

/// <summary>
/// What greets a player who comes to the square on a new day, one after the other. Each has an owner, who says how it opens:
/// <code>[RunsAtStart] static void Attach() => DailyPopupQueue.Register(DailyPopupQueue.Stop.Calendar, closed => ...);</code>
/// </summary>
public static class DailyPopupQueue
{
    public enum PopupKind { Parcels, Events, Calendar }

    static Action<Action>?[] stops = [];

    /// <summary>Who has yet to greet somebody whose first day is over: this one and those after him.</summary>
    static PopupKind? owed;

    /// <summary>He has been elsewhere since he was greeted last.</summary>
    static bool isBack;

    /// <summary>Somebody is greeting just now: news wait.</summary>
    public static bool IsOn { get; private set; }

    /// <summary>The first day is over: what greets is made up for in the square, one at a time. Between them the player marches.</summary>
    public static void ScheduleMissed() => (owed, isBack) = (PopupKind.Parcels, true);

    /// <param name="open">Opens it, and calls back when it is closed; at once when there is nothing to show.</param>
    public static void Register(PopupKind kind, Action<Action> open) => stops[(int)kind] = open;

    public static bool Has(PopupKind kind) => stops[(int)kind] != null;

    /// <summary>Answers whether anybody greets.</summary>
    /// <param name="done">All of them are closed.</param>
    public static bool Begin(PopupKind from, Action done)
    {
        if (from <= owed) owed = null;
        int next = Array.FindIndex(stops, (int)from, open => open != null);
        if (next < 0) return false;
        IsOn = true;
        stops[next]!(() =>
        {
            if (Begin((PopupKind)(next + 1), done)) return;
            IsOn = false;
            done();
        });
        return true;
    }

    /// <summary>Not while somebody speaks or is about to, nor while something is revealed: then at the next visit.</summary>
    internal static void ShowMissed()
    {
        if (!isBack || IsOn || LobbyHooks.IsTutorialPlaying() || LobbyHooks.IsTutorialDue() || PopupReward.IsOn() || owed is not { } from) return;
        int next = Array.FindIndex(stops, (int)from, open => open != null);
        owed = next < 0 ? null : (PopupKind)(next + 1);
        if (next < 0) return;
        (IsOn, isBack) = (true, false);
        bool isShown = false;
        stops[next]!(() =>
        {
            IsOn = false;
            if (isShown) return;
            isBack = true; // He had nothing to show.
            ShowMissed();
        });
        isShown = true;
    }

    /// <summary>Whoever leaves in the middle of it is greeted no longer.</summary>
    [RunsAtStart]
    static void Attach() => GameMaster.Made += master => master.SceneLoadStarted += _ => (IsOn, isBack) = (false, true);

    [Resets(nameof(stops))]
    static void Forget() => stops = new Action<Action>?[Enum.GetValues<PopupKind>().Length];
}
