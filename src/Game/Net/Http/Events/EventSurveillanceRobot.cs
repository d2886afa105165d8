namespace Fablemarch.Game.Net.Http;

public sealed class EventSurveillanceRobot : BackgroundRequest
{
    /// <summary>Seconds of today's play that count for the rewards of the event.</summary>
    public int time { get; set; }

    /// <summary>Number of today's rewards that the player has already collected.</summary>
    public int reward { get; set; }

    public static void Request(Action<EventSurveillanceRobot>? callback) => HttpAgent.NEW.Request(callback);
}
