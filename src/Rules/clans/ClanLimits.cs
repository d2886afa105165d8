namespace Fablemarch.Rules;

/// <summary>What founding a company costs, how many march with it, and how long its words may be.</summary>
public static class ClanLimits
{
    public const int Price = 3000, Members = 30, Name = 12, Greeting = 256, Notice = 128;

    /// <summary>So many answers fill a page of the roll-call.</summary>
    public const int AttendancePage = 50;
}
