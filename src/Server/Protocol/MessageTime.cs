using System.Globalization;

namespace Fablemarch.Server;

/// <summary>Times in the formats of replies and letters. All are in UTC.</summary>
static class MessageTime
{
    const string Format = "yyyy-MM-dd HH:mm:ss";

    public static string Write(DateTime time) => time.ToString(Format, CultureInfo.InvariantCulture);

    /// <summary>Formats the time at which a day begins.</summary>
    public static string Write(DateOnly day) => Write(day.ToDateTime(default));

    public static DateTime Read(string text) =>
        DateTime.ParseExact(text, Format, CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal);

    /// <summary>Seconds since 1970.</summary>
    public static double ToSeconds(DateTime time) => (time - DateTime.UnixEpoch).TotalSeconds;
}
