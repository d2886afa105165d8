using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A player's daily state: missions, tries and purchases of one day. Days end at midnight UTC.</summary>
sealed class DailyProgress
{
    /// <summary>The game repeats a request over a bad line for minutes.</summary>
    static readonly TimeSpan longestDelay = TimeSpan.FromMinutes(10);

    public DateOnly Date { get; set; }

    /// <summary>IDs of the daily missions, by slot.</summary>
    public int[] Missions { get; set; } = [];

    /// <summary>1 for each mission that was rewarded, by slot.</summary>
    public int[] MissionsPaid { get; set; } = [];

    /// <summary>
    /// IDs of yesterday's missions that were completed and not rewarded, by slot; 0 for all others. They are paid if
    /// the request for the reward comes late.
    /// </summary>
    public int[] LateMissions { get; set; } = [];

    /// <summary>Missions of the week, one for each guide. They stay until Monday.</summary>
    public WorldMission[] WorldMissions { get; set; } = [];

    /// <summary>Heroes who have won a battle this week.</summary>
    public HashSet<int> HeroesOfWeek { get; set; } = [];

    /// <summary>ID of the hero who can be bought for super balls today.</summary>
    public int Hero { get; set; }

    public int TreasurePoints { get; set; }

    /// <summary>Number of battles that were taken back, see <see cref="BattleLifecycle.TakeBackUnseen"/>.</summary>
    public int UnseenBattles { get; set; }

    /// <summary>Nicknames that the player has muted in the chat today.</summary>
    public HashSet<string> Unheard { get; set; } = [];

    /// <summary>Whether the server's clock has left this day and returned to it.</summary>
    public bool IsAgain { get; set; }

    /// <summary>Whether the player has received the attendance reward of this day.</summary>
    public bool IsStamped { get; set; }

    public DateTime Begin => Date.ToDateTime(TimeOnly.MinValue, DateTimeKind.Utc);

    public DateTime End => Begin.AddDays(1);

    /// <summary>Whether requests that were sent before midnight may still arrive.</summary>
    public bool HasJustBegun(DateTime now) => now - Begin < longestDelay;

    /// <summary>
    /// Returns the IDs of the missions that are completed and not rewarded, by slot; 0 for all others.
    /// </summary>
    public int[] GetUnpaidMissions(Account account, GameContent content) =>
        [.. Missions.Select((id, slot) =>
            MissionsPaid[slot] == 0 && content.Goals.missions.FirstOrDefault(one => one.id == id) is { } mission
                && DailyMissions.CountOf(mission.kind, account.Ball, account.Records) >= mission.goal ? id : 0)];

    /// <summary>Begins a day, or continues it if the clock has returned to it.</summary>
    /// <param name="known">Days that the account has stored. The one that was left last comes last.</param>
    public static DailyProgress BeginOrContinue(DailyProgress[] known, DateOnly date, Account account,
        GameContent content)
    {
        var again = Array.FindLast(known, day => day.Date == date);
        var daily = again ?? Create(date, account, content);
        var sameWeek = Array.FindLast(known, day => Week(day.Date) == Week(date));
        (daily.WorldMissions, daily.HeroesOfWeek) = sameWeek == null
            ? (NewWeek(content, new Random(HashCode(account.Id, date.DayNumber))), [])
            : (sameWeek.WorldMissions, sameWeek.HeroesOfWeek);
        (daily.IsAgain, daily.TreasurePoints) = (again != null, known[^1].TreasurePoints);
        return daily;
    }

    static DailyProgress Create(DateOnly date, Account account, GameContent content)
    {
        // The seed is fixed, so that a day that begins twice has the same missions.
        var dice = new Random(HashCode(account.Id, date.DayNumber));
        int reachedStages = Math.Max(1, account.Stages.Count(stage => stage.stage_now > 1));
        var slots = content.Goals.missions.Where(mission => mission.from_stage <= reachedStages)
            .GroupBy(mission => mission.slot).OrderBy(slot => slot.Key);
        int[] missions = [.. slots.Select(slot => slot.ElementAt(dice.Next(slot.Count())).id)];
        int[] heroes = content.Economy.today_hero.order;
        int any = heroes[date.DayNumber % heroes.Length];
        return new DailyProgress
        {
            Date = date,
            Missions = missions,
            MissionsPaid = new int[missions.Length],
            Hero = heroes.FirstOrDefault(id => account.Heroes.TrueForAll(hero => hero.id != id), any),
        };
    }

    /// <summary>Draws the missions of a week.</summary>
    static WorldMission[] NewWeek(GameContent content, Random dice)
    {
        var guides = content.Goals.world_missions.GroupBy(mission => mission.npc).OrderBy(guide => guide.Key);
        return [.. guides.Select(guide => new WorldMission { i = guide.ElementAt(dice.Next(guide.Count())).id })];
    }

    /// <summary>Returns a number that differs from week to week.</summary>
    static int Week(DateOnly date) =>
        ISOWeek.GetYear(date.ToDateTime(default)) * 100 + ISOWeek.GetWeekOfYear(date.ToDateTime(default));

    static int HashCode(long account, int day) => unchecked((int)account * 397 ^ day);
}
