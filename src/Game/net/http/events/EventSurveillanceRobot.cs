namespace Fablemarch.Game.Net.Http;

public sealed class EventSurveillanceRobot : HttpHandler
{
    /// <summary>Time that the player has played today, in seconds, as far as it counts for the event.</summary>
    public int time { get; set; }

    /// <summary>Number of today's rewards that the player has already collected.</summary>
    public int reward { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<EventSurveillanceRobot>? callback) => HttpAgent.NEW.Request(callback);
}
