using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Content of content/world/events.json: which events run on which days, and their rewards.</summary>
/// <param name="scraps_a_tale">Points of the treasure hunt for a victory in a stage.</param>
/// <param name="bingo_cells">Currency of the reward for each bingo cell: "g" for gold, otherwise chips.</param>
/// <param name="box_hours">Hours until the box of April Fools' Day can be opened.</param>
/// <param name="letters">Contents of the mails from the game's operators, by the name of the mail.</param>
/// <param name="openings">Ranks of the mods in each parcel of the Dazo present.</param>
sealed record EventSchedule(EventSchedule.AttendanceRewards attendance, EventSchedule.TreasureShipContent ship,
    int scraps_a_tale, System.Text.Json.JsonElement[][] bingo_cells, int box_hours,
    int[][] openings, EventSchedule.Entry[] schedule, Dictionary<string, Rules.MessageData> letters)
{
    /// <summary>Length of the schedule in days, after which it starts again.</summary>
    const int DaysOfCycle = 56;

    /// <summary>The events on a date, for a player whose first day is given.</summary>
    public IEnumerable<ScheduledEvent> Running(DateOnly first, DateOnly date)
    {
        int day = date.DayNumber - first.DayNumber;
        foreach (var entry in schedule)
        {
            int begins = (entry.week - 1) * 7, passed = day % DaysOfCycle - begins;
            if (day >= 0 && passed >= 0 && passed < entry.days)
                yield return new((EVENT_KIND)entry.@event, date.AddDays(-passed), date.AddDays(entry.days - passed));
        }
    }

    /// <summary>Rewards for signing in on a day.</summary>
    /// <param name="days">Reward of each day. The seventh also brings the reward of the week.</param>
    /// <param name="super_pass">Additional reward of each day for players with a pass.</param>
    /// <param name="weeks">Reward of each full week.</param>
    /// <param name="again">Reward for players who already have the one of the week.</param>
    public sealed record AttendanceRewards(AttendanceDayReward[] days, AttendanceDayReward[] super_pass,
        AttendaceWeekReward[] weeks, AttendaceWeekReward[] again);

    public sealed record AttendanceDayReward(string kind, int value);

    /// <summary>Content of the treasure ship.</summary>
    /// <param name="copies">How many pieces a prize brings, by kind and rank.</param>
    /// <param name="stops">Places on the map where the ship stops, one after the other.</param>
    public sealed record TreasureShipContent(int hold_days, int trade_days, Copies copies, int[] gold, int[] chip,
        TreasureShipHold[] holds, int[] stops);

    public sealed record Copies(Dictionary<string, int> mod, Dictionary<string, int> item, int spray);

    public sealed record TreasureShipHold(int id, Prize[] prizes, int trade_mod);

    /// <summary>A prize of the treasure ship.</summary>
    /// <param name="p">Position in the list, from 1.</param>
    /// <param name="m_c">How many of them are in a new hold.</param>
    public sealed record Prize(int p, string k, int i, int m_c);

    public sealed record Entry(int @event, int week, int days);
}
