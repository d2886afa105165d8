namespace Fablemarch.Lobby;

/// <summary>Poster of an event on the lobby's main screen.</summary>
/// <param name="Place">Template of the scene that the poster shows.</param>
/// <param name="End">End of the event in UTC.</param>
public sealed record EventPoster(string Title, string Place, DateTime End, Action Open)
{
    /// <summary>Returns whether a reward of the event is ready to be taken.</summary>
    public Func<bool> Waits { get; init; } = static () => false;

    /// <summary>
    /// The posters of all running events, and always that of the weekly ranking. Created anew at each call.
    /// </summary>
    public static IReadOnlyList<EventPoster> All => [.. LobbyEvents.Posters, Week()];

    /// <summary>Creates the poster for the weekly rewards.</summary>
    static EventPoster Week()
    {
        var today = ServerTime.Now.Date;
        return new(Lang.MSG("WEEKLY_REWARD"), "templates/lobby/square/drummers",
            today.AddDays(7 - ((int)today.DayOfWeek + 6) % 7),
            () => UIViewManager.Instance.PushView(View.weekly_reward));
    }
}
