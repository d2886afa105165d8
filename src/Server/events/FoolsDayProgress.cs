/*
 * Keeps what a player has done in the fools' day event and tells it to the game.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

sealed class FoolsDayProgress
{
    public EventPresent Battles { get; set; } = new();

    /// <summary>When the box can be opened again.</summary>
    public DateTime BoxAt { get; set; }

    /// <summary>
    /// Seconds are rounded up and never negative: 0.2 left is told as 1, and a time gone by as 0.
    /// </summary>
    public EventFoolsDay Tell(DateTime now) =>
        new()
        {
            Kind = Battles.Kind, Played = Battles.Played, IsTaken = Battles.IsTaken, BoxSeconds = (int)Math.Ceiling(Math.Max(0, (BoxAt - now).TotalSeconds)),
        };
}
