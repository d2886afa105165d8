namespace Fablemarch.Rules;

public static class Heartbeat
{
    /// <summary>In seconds. An open game lets the server hear from it at least so often, also when nobody touches it.</summary>
    public const double Interval = 1200;
}
