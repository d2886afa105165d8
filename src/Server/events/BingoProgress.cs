using System.Text.Json.Serialization;

namespace Fablemarch.Server;

/// <summary>Bingo, on a quilt of nine fields. Patches come with what is done anyway: so many for the day's
/// first visit, one for each mission and favour that was paid.</summary>
sealed class BingoProgress
{
    public const int Side = 3, Fields = Side * Side;
    const int Visit = 5;

    public int Patches { get; set; }
    public int Used { get; set; }

    /// <summary>How many were finished before.</summary>
    public int Finished { get; set; }

    public List<int> Sewn { get; set; } = [];

    // Counted already today, and this week.
    public int Missions { get; set; }
    [JsonPropertyName("Favours")] public int WorldMissions { get; set; }

    /// <summary>The full lines by their numbers: first the columns from 1, then the rows.</summary>
    public IEnumerable<int> Lines() => from line in Enumerable.Range(0, 2 * Side)
                                       where Enumerable.Range(0, Side).All(i => Sewn.Contains(line < Side ? i * Side + line : (line - Side) * Side + i))
                                       select line + 1;

    public void Gather(DailyProgress today)
    {
        var (missions, favours) = Paid(today);
        Patches += missions - Missions + favours - WorldMissions;
        (Missions, WorldMissions) = (missions, favours);
    }

    public void BeginDay(DailyProgress today)
    {
        (Missions, WorldMissions) = Paid(today);
        if (!today.IsAgain) Patches += Visit;
    }

    /// <summary>What he has for further fields.</summary>
    public int Left(DailyProgress today)
    {
        var (missions, favours) = Paid(today);
        return Patches + missions - Missions + favours - WorldMissions - Used;
    }

    static (int, int) Paid(DailyProgress today) => (today.MissionsPaid.Sum(), today.WorldMissions.Count(mission => mission.r));
}
