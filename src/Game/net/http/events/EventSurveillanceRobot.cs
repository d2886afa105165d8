namespace Fablemarch.Game.Net.Http;

public sealed class EventSurveillanceRobot : HttpHandler
{
    /// <summary>Seconds by the lamp today.</summary>
    public int time { get; set; }

    /// <summary>How many presents were taken.</summary>
    public int reward { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<EventSurveillanceRobot>? callback) => HttpAgent.NEW.Request(callback);
}
