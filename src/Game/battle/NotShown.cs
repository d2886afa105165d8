namespace Fablemarch.Game;

/// <summary>
/// The body of what is only seen in a battle and still to be built: until then the fight goes on without it.
/// Whoever builds such a part replaces this call; with the last one this file goes.
/// </summary>
static class NotShown
{
    public static void Yet() { }

    public static IEnumerator<Wait> Steps() => Enumerable.Empty<Wait>().GetEnumerator();
}
