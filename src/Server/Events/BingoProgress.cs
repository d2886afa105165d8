using System.Text.Json.Serialization;

namespace Fablemarch.Server;

/// <summary>
/// The bingo event with nine cells. Points are given for the first visit of each day and for each rewarded mission,
/// daily or weekly.
/// </summary>
sealed class BingoProgress
{
    public const int Side = 3; // Number of fields in each row and column of the bingo card.
    public const int FieldCount = Side * Side; // Number of fields on the bingo card.
    const int PointsPerVisit = 5; // Points for the first visit on a day.

    public int Patches { get; set; }
    public int Used { get; set; }

    /// <summary>Number of bingo cards that the player has completed before the current one.</summary>
    public int Finished { get; set; }

    public List<int> Sewn { get; set; } = [];

    // Rewarded daily missions of today, and weekly ones of this week, whose points were already added.
    public int Missions { get; set; }
    [JsonPropertyName("Favours")] public int WorldMissions { get; set; }

    /// <summary>Numbers of the complete lines: columns from 1 to 3, then rows.</summary>
    public IEnumerable<int> GetCompleteLines()
    {
        var places = Enumerable.Range(0, Side).ToArray();
        for (int column = 0; column < Side; column++)
            if (Array.TrueForAll(places, row => Sewn.Contains(row * Side + column))) yield return column + 1;
        for (int row = 0; row < Side; row++)
            if (Array.TrueForAll(places, column => Sewn.Contains(row * Side + column))) yield return Side + row + 1;
    }

    public void AddPoints(DailyProgress today)
    {
        var (missions, favours) = CountPaid(today);
        Patches += missions - Missions + favours - WorldMissions;
        (Missions, WorldMissions) = (missions, favours);
    }

    public void BeginDay(DailyProgress today)
    {
        (Missions, WorldMissions) = CountPaid(today);
        if (!today.IsAgain) Patches += PointsPerVisit;
    }

    /// <summary>Number of unspent points, including those that were earned but not yet added.</summary>
    public int GetUnspentPoints(DailyProgress today)
    {
        var (missions, favours) = CountPaid(today);
        return Patches + missions - Missions + favours - WorldMissions - Used;
    }

    static (int, int) CountPaid(DailyProgress today) =>
        (today.MissionsPaid.Sum(), today.WorldMissions.Count(mission => mission.r));
}
