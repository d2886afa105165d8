namespace Fablemarch.Lobby;

/// <summary>
/// What greets a player who comes to the square on a new day, one after the other. Each has an owner, who says how it opens:
/// <code>[Attaches] static void Attach() => DayArrival.Greets(DayArrival.Stop.Calendar, closed => ...);</code>
/// </summary>
public static class DayArrival
{
    public enum Stop { Parcels, Events, Calendar }

    static Action<Action>?[] stops = [];
    static bool isOwed;

    /// <summary>Somebody is greeting just now: news wait.</summary>
    public static bool IsOn { get; private set; }

    /// <summary>The first day is over: all that greets is made up for when the player next stands in the square.</summary>
    public static void Owe() => isOwed = true;

    /// <param name="open">Opens it, and calls back when it is closed; at once when there is nothing to show.</param>
    public static void Greets(Stop stop, Action<Action> open) => stops[(int)stop] = open;

    public static bool Has(Stop stop) => stops[(int)stop] != null;

    /// <summary>Answers whether anybody greets.</summary>
    /// <param name="done">All of them are closed.</param>
    public static bool Begin(Stop from, Action done)
    {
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

    internal static void CatchUp()
    {
        if (!isOwed) return;
        isOwed = false;
        Begin(Stop.Parcels, () => { });
    }

    /// <summary>Whoever leaves in the middle of it is greeted no longer.</summary>
    [Attaches]
    static void Attach() => GameMaster.Made += master => master.SceneLoadStarted += _ => IsOn = false;

    [Resets(nameof(stops))]
    static void Forget() => stops = new Action<Action>?[Enum.GetValues<Stop>().Length];
}
