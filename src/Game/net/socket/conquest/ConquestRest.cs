namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Warm water for the feet, and what it has cost.</summary>
public sealed class ConquestRest : PartyMessage<ConquestRest>
{
    /// <inheritdoc cref="ConquestLogin.feet"/>
    public int feet { get; set; }

    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestRest), new { });
}
