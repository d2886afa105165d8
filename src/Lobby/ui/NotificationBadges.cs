namespace Fablemarch.Lobby;

/// <summary>
/// Whether something new waits behind a button of the hub. Whoever knows enters his question under the name of the button:
/// <code>[RunsAtStart] static void Attach() => NotificationBadges.Register("Missions", () => UserRecord.Instance.…);</code>
/// The hub asks all when it is shown; <see cref="Refresh"/> asks one again.
/// </summary>
public static class NotificationBadges
{
    static Dictionary<string, Func<bool>> questions = [];

    public static event Action<string> Changed = delegate { };

    public static IEnumerable<string> Buttons => questions.Keys;

    /// <summary>Where several things may wait behind one button, any of them will do.</summary>
    public static void Register(string button, Func<bool> waits) =>
        questions[button] = questions.TryGetValue(button, out var other) ? () => other() || waits() : waits;

    public static bool HasBadge(string button) => questions.TryGetValue(button, out var waits) && waits();

    /// <summary>What waits behind that button may have changed.</summary>
    public static void Refresh(string button) => Changed(button);

    [Resets(nameof(questions))]
    static void Forget() => questions = [];
}
