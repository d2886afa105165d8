namespace Fablemarch.Lobby;

/// <summary>
/// What greets a player who comes to the square on a new day, one after the other. Each has an owner, who says how it opens:
/// <code>[Attaches] static void Attach() => DayArrival.Greets(DayArrival.Stop.Calendar, closed => ...);</code>
/// </summary>
public static class DayArrival
{
    public enum Stop { Parcels, Events, Calendar }

    static Action<Action>?[] stops = [];

    /// <summary>Who has yet to greet somebody whose first day is over: this one and those after him.</summary>
    static Stop? owed;

    /// <summary>He has been elsewhere since he was greeted last.</summary>
    static bool isBack;

    /// <summary>Somebody is greeting just now: news wait.</summary>
    public static bool IsOn { get; private set; }

    /// <summary>The first day is over: what greets is made up for in the square, one at a time. Between them the player marches.</summary>
    public static void Owe() => (owed, isBack) = (Stop.Parcels, true);

    /// <param name="open">Opens it, and calls back when it is closed; at once when there is nothing to show.</param>
    public static void Greets(Stop stop, Action<Action> open) => stops[(int)stop] = open;

    public static bool Has(Stop stop) => stops[(int)stop] != null;

    /// <summary>Answers whether anybody greets.</summary>
    /// <param name="done">All of them are closed.</param>
    public static bool Begin(Stop from, Action done)
    {
        if (from <= owed) owed = null;
        int next = Array.FindIndex(stops, (int)from, open => open != null);
        if (next < 0) return false;
        IsOn = true;
        stops[next]!(() =>
        {
            if (Begin((Stop)(next + 1), done)) return;
            IsOn = false;
            done();
        });
        return true;
    }

    /// <summary>Not while somebody speaks or is about to, nor while something is revealed: then at the next visit.</summary>
    internal static void CatchUp()
    {
        if (!isBack || IsOn || LobbyCalls.IsTutorialPlaying() || LobbyCalls.IsTutorialDue() || PopupReward.IsOn() || owed is not { } from) return;
        int next = Array.FindIndex(stops, (int)from, open => open != null);
        owed = next < 0 ? null : (Stop)(next + 1);
        if (next < 0) return;
        (IsOn, isBack) = (true, false);
        bool isShown = false;
        stops[next]!(() =>
        {
            IsOn = false;
            if (isShown) return;
            isBack = true; // He had nothing to show.
            CatchUp();
        });
        isShown = true;
    }

    /// <summary>Whoever leaves in the middle of it is greeted no longer.</summary>
    [Attaches]
    static void Attach() => GameMaster.Made += master => master.SceneLoadStarted += _ => (IsOn, isBack) = (false, true);

    [Resets(nameof(stops))]
    static void Forget() => stops = new Action<Action>?[Enum.GetValues<Stop>().Length];
}
