namespace Fablemarch.Rules;

public static class Heartbeat
{
    /// <summary>Seconds after which an open game sends a request at the latest, even if the player does nothing.</summary>
    public const double Interval = 1200;
}
