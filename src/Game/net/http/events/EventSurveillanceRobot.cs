namespace Fablemarch.Game.Net.Http;

public sealed class EventSurveillanceRobot : HttpHandler
{
    /// <summary>Seconds of play that count today.</summary>
    public int time { get; set; }

    /// <summary>Number of rewards that were collected.</summary>
    public int reward { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<EventSurveillanceRobot>? callback) => HttpAgent.NEW.Request(callback);
}
