using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Progress in the event that rewards playing time. The time between two requests counts as playing, because an open
/// game sends one at least every <see cref="Heartbeat.LongestInterval"/>.
/// </summary>
sealed class MonitoringRobotProgress
{
    /// <summary>
    /// Seconds by which a request of the running game may be late. Otherwise, the time since the last one counts as a
    /// break.
    /// </summary>
    const double LateTolerance = 30;

    /// <summary>Time of the player's last request.</summary>
    public DateTime Seen { get; set; }

    /// <summary>Playing time of today, in seconds.</summary>
    public double Seconds { get; set; }

    /// <summary>Number of rewards taken today.</summary>
    public int Taken { get; set; }

    /// <summary>Number of rewards earned today.</summary>
    public int EarnedCount => EventThresholds.PlayMinutes.Count(minutes => Seconds >= minutes * 60);

    /// <summary>Adds the time since the last request to the playing time.</summary>
    /// <param name="came">When the player signed in. Time before that doesn't count.</param>
    public void CountTime(DateTime now, DateTime came)
    {
        var since = new[] { Seen, came, now.Date }.Max();
        if ((now - since).TotalSeconds is > 0 and <= Heartbeat.LongestInterval + LateTolerance and var passed)
            Seconds += passed;
        Seen = now;
    }

    public void BeginDay() => (Seconds, Taken) = (0, 0);
}
