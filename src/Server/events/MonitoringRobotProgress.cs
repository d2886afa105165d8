using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>For the event that pays for time: how long somebody has been here today. Each request tells of
/// the time before it, and an open game is never silent for long.</summary>
sealed class MonitoringRobotProgress
{
    /// <summary>A sign of life takes its time on the way. In seconds.</summary>
    const double Leeway = 30;

    public DateTime Seen { get; set; }
    public double Seconds { get; set; }

    /// <summary>Presents of today that were taken.</summary>
    public int Taken { get; set; }

    /// <summary>Those that were earned.</summary>
    public int EarnedCount => EventThresholds.PlayMinutes.Count(minutes => Seconds >= minutes * 60);

    /// <param name="came">When the game was opened.</param>
    public void See(DateTime now, DateTime came)
    {
        var since = new[] { Seen, came, now.Date }.Max();
        if ((now - since).TotalSeconds is > 0 and <= Heartbeat.Interval + Leeway and var passed) Seconds += passed;
        Seen = now;
    }

    public void BeginDay() => (Seconds, Taken) = (0, 0);
}
