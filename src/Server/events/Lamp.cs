namespace Fablemarch.Server;

/// <summary>For the event that pays for time: how long somebody has been here today. The game is heard of every 20 seconds: a longer pause is an absence.</summary>
sealed class Lamp
{
    const double LongestPause = 21;

    public DateTime Seen { get; set; }
    public double Seconds { get; set; }

    /// <summary>Presents of today that were taken.</summary>
    public int Taken { get; set; }

    public void See(DateTime now) => (Seconds, Seen) = (Seconds + Math.Clamp((now - Seen).TotalSeconds, 0, LongestPause), now);

    public void BeginDay() => (Seconds, Taken) = (0, 0);
}
