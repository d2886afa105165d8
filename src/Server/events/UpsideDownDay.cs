/*
 * Keeps a player's battle present and the time of the next box, and turns them into what the
 * client is told.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

sealed class UpsideDownDay
{
    public EventPresent Battles { get; set; } = new();

    /// <summary>When the box opens again.</summary>
    public DateTime BoxAt { get; set; }

    /// <summary>
    /// Seconds are rounded up, so 0.2 left is told as 1, and 0 only once BoxAt has come.
    /// </summary>
    public EventFoolsDay Tell(DateTime now) =>
        new() { l = Battles.l, l_p = Battles.l_p, l_b = Battles.l_b, p_t = (int)Math.Ceiling(Math.Max(0, (BoxAt - now).TotalSeconds)) };
}
