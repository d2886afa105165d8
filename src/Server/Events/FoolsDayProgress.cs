using Fablemarch.Rules;

namespace Fablemarch.Server;

sealed class FoolsDayProgress
{
    public EventPresent Battles { get; set; } = new();

    /// <summary>When the player can open the box of the April Fools' Day event again.</summary>
    public DateTime BoxAt { get; set; }

    public EventFoolsDay CreateReply(DateTime now) =>
        new()
        {
            Kind = Battles.Kind, Played = Battles.Played, IsTaken = Battles.IsTaken,
            BoxSeconds = (int)Math.Ceiling(Math.Max(0, (BoxAt - now).TotalSeconds)),
        };
}
