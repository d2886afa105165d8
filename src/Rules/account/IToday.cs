namespace Fablemarch.Rules;

/// <summary>What a player has done today.</summary>
public interface IToday
{
    int DailyWorld { get; }
    int DailyWorldWin { get; }
    int DailyLeague { get; }
    int DailyLeagueWin { get; }
    int DailyDefence { get; }
    int DailySummon { get; }
    int DailySummonWin { get; }
}
