namespace Fablemarch.Rules;

public static class Heartbeat
{
    /// <summary>
    /// Longest time in seconds between two requests of a running game. It sends one even if the player does nothing.
    /// </summary>
    public const double LongestInterval = 1200;
}
