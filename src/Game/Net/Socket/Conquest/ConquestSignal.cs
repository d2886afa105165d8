namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message with which a player points the others of his party to a stage on the conquest map.</summary>
public sealed class ConquestSignal : WebSocketMessage<ConquestSignal>
{
    public string nickname { get; set; } = "";
    public int place { get; set; }

    /// <summary>Meaning of the signal: 1 asks the others to come along, 2 asks for help.</summary>
    public int signal { get; set; }

    /// <summary>Seconds for which the signal is still shown; null for one that has just been sent.</summary>
    public float? left { get; set; }

    public static void REQ(int place, int signal) =>
        Nets.CONQUEST.Send(nameof(ConquestSignal), new ChosenSignal(place, signal));

    /// <summary>A signal as the player sends it.</summary>
    public sealed record ChosenSignal(int place, int signal);
}
