namespace Fablemarch.Lobby;

/// <summary>An event's bill on the wall of the square.</summary>
/// <param name="Place">A template of what its window looks into.</param>
/// <param name="End">Universal time.</param>
public sealed record Bill(string Title, string Place, DateTime End, Action Open)
{
    static Func<IReadOnlyList<Bill>> now = () => [];

    /// <summary>Those of the events that are running; asked each time the square is shown.</summary>
    public static IReadOnlyList<Bill> All => now();

    public static void Pin(Func<IReadOnlyList<Bill>> running) => now = running;
}
