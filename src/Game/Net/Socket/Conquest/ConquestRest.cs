namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that restores all of the player's action points for gold.</summary>
public sealed class ConquestRest : PartyMessage<ConquestRest>
{
    /// <inheritdoc cref="ConquestLogin.feet"/>
    public int feet { get; set; }

    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestRest), new { });
}
