namespace Fablemarch.Rules;

/// <summary>Price in gold for founding a clan, highest number of members, and highest lengths of its name, greeting and notice.</summary>
public static class ClanLimits
{
    public const int Price = 3000, Members = 30, Name = 12, Greeting = 256, Notice = 128;

    /// <summary>Number of attendances after which every member gets a reward.</summary>
    public const int AttendancePage = 50;
}
