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

    /// <summary>Points that the player has received in this event.</summary>
    public int Patches { get; set; }

    /// <summary>Points that the player has spent.</summary>
    public int Used { get; set; }

    /// <summary>Number of bingo cards that the player has completed before the current one.</summary>
    public int Finished { get; set; }

    /// <summary>Indices of the opened fields of the current card, row by row.</summary>
    public List<int> Sewn { get; set; } = [];

    /// <summary>Number of today's rewarded daily missions whose points were already added.</summary>
    public int Missions { get; set; }

    /// <summary>Number of this week's rewarded weekly missions whose points were already added.</summary>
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

    /// <summary>Adds the points for missions that were rewarded since the last call.</summary>
    public void AddPoints(DailyProgress today)
    {
        Patches += CountNewMissions(today);
        (Missions, WorldMissions) = CountPaid(today);
    }

    public void BeginDay(DailyProgress today)
    {
        (Missions, WorldMissions) = CountPaid(today);
        if (!today.IsAgain) Patches += PointsPerVisit;
    }

    /// <summary>Number of unspent points, including those that were earned but not yet added.</summary>
    public int GetUnspentPoints(DailyProgress today) => Patches + CountNewMissions(today) - Used;

    int CountNewMissions(DailyProgress today)
    {
        var (missions, worldMissions) = CountPaid(today);
        return missions - Missions + worldMissions - WorldMissions;
    }

    static (int, int) CountPaid(DailyProgress today) =>
        (today.MissionsPaid.Sum(), today.WorldMissions.Count(mission => mission.r));
}
