namespace Fablemarch.Lobby;

/// <summary>An event's bill on the wall of the square.</summary>
/// <param name="Place">A template of what its window looks into.</param>
/// <param name="End">Universal time.</param>
public sealed record EventPoster(string Title, string Place, DateTime End, Action Open)
{
    /// <summary>Whether something can be taken there.</summary>
    public Func<bool> Waits { get; init; } = static () => false;

    /// <summary>Those of the events that are running, asked each time the square is shown; the week's ranking hangs there always.</summary>
    public static IReadOnlyList<EventPoster> All => [.. LobbyEvents.Posters, Week()];

    static EventPoster Week()
    {
        var today = ServerTime.Now.Date;
        return new(Lang.MSG("WEEKLY_REWARD"), "templates/lobby/square/drummers", today.AddDays(7 - ((int)today.DayOfWeek + 6) % 7),
            () => UIViewManager.Instance.PushView(View.weekly_reward));
    }
}
