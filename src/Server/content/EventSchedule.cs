using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What happens by the calendar, by the names of content/world/events.json.</summary>
/// <param name="scraps_a_tale">Of the treasure map, for a tale that was won.</param>
/// <param name="bingo_cells">What each field of the quilt pays: "g" for gold, else buttons.</param>
/// <param name="box_hours">How long the box of the Upside-Down Day stays shut.</param>
/// <param name="letters">What lies in those that the Wardens write, by their names.</param>
/// <param name="openings">The ranks of the bookmarks in each of Rubadub's parcels.</param>
sealed record EventSchedule(EventSchedule.AttendanceRewards attendance, EventSchedule.TreasureShipContent ship, int scraps_a_tale,
    System.Text.Json.JsonElement[][] bingo_cells, int box_hours,
    int[][] openings, EventSchedule.Entry[] schedule, Dictionary<string, Rules.MessageData> letters)
{
    /// <summary>After so many days all begins anew.</summary>
    const int Round = 56;

    /// <summary>What runs on a day, for somebody who came on that first one.</summary>
    public IEnumerable<ScheduledEvent> Running(DateOnly first, DateOnly date)
    {
        int day = date.DayNumber - first.DayNumber;
        foreach (var entry in schedule)
        {
            int begins = (entry.week - 1) * 7, passed = day % Round - begins;
            if (day >= 0 && passed >= 0 && passed < entry.days)
                yield return new((EVENT_KIND)entry.@event, date.AddDays(-passed), date.AddDays(entry.days - passed));
        }
    }

    /// <param name="days">What each footprint brings; the seventh holds that of the week.</param>
    /// <param name="super_pass">The same once more for whoever has a travel pass.</param>
    /// <param name="weeks">What each full week gives.</param>
    /// <param name="again">What it gives to whoever has that already.</param>
    public sealed record AttendanceRewards(AttendanceDayReward[] days, AttendanceDayReward[] super_pass, AttendaceWeekReward[] weeks,
        AttendaceWeekReward[] again);

    public sealed record AttendanceDayReward(string kind, int value);

    /// <summary>The treasure ship.</summary>
    /// <param name="copies">How many pieces a pull brings, by kind and rank.</param>
    /// <param name="stops">The places on the map where it lies.</param>
    public sealed record TreasureShipContent(int hold_days, int trade_days, Copies copies, int[] gold, int[] chip, TreasureShipHold[] holds, int[] stops);

    public sealed record Copies(Dictionary<string, int> mod, Dictionary<string, int> item, int spray);

    public sealed record TreasureShipHold(int id, Prize[] prizes, int trade_mod);

    /// <param name="p">Its place in the list, from 1.</param>
    /// <param name="m_c">How often it lies in a fresh net.</param>
    public sealed record Prize(int p, string k, int i, int m_c);

    public sealed record Entry(int @event, int week, int days);
}
