using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// A player's attendance rewards: one for each day with a login, and a bigger one on the seventh day.
/// </summary>
sealed class AttendanceProgress
{
    /// <summary>Day of the last reward.</summary>
    public DateOnly Date { get; set; }

    /// <summary>Day within the attendance week, from 1 to 7; 0 before the first reward.</summary>
    public int Step { get; set; }

    /// <summary>Number of the attendance week, from 1; 0 before the first reward.</summary>
    public int Week { get; set; }

    /// <summary>Seventh-day rewards of the weeks that the game shows.</summary>
    public AttendaceWeekReward[] Doors { get; set; } = [];

    int Door => (Week - 1) % Doors.Length;

    /// <summary>
    /// Gives the reward if the player hasn't received it today. Only this reply tells the game that a new day has
    /// begun.
    /// </summary>
    internal static object GiveReward(RequestContext context)
    {
        var attendance = context.Account.Attendance;
        bool isNew = attendance.Date != context.Account.Today.Date && !context.Account.Today.IsStamped;
        if (isNew) attendance.AddDay(context);
        // During the tutorial the game hasn't shown the reward yet. So the reply doesn't say that the player has seen
        // it.
        return isNew || context.Account.DueStep == 0
            ? new { a_w_l = attendance.Doors, a_c = attendance.Step, a_w_c = attendance.Week, a_r = !isNew }
            : new { a_w_l = attendance.Doors, a_c = attendance.Step, a_w_c = attendance.Week };
    }

    void AddDay(RequestContext context)
    {
        var (account, pay) = (context.Account, context.Content.Events.attendance);
        Date = account.Today.Date;
        Step = Step % pay.days.Length + 1;
        account.Today.IsStamped = true;
        if (Step == 1) Week++;
        if (Doors.Length == 0 || Step == 1 && (Week - 1) % pay.weeks.Length == 0) Doors = [.. pay.weeks];
        for (int week = Door; week < Doors.Length; week++)
            Doors[week] = OwnsReward(account, pay.weeks[week]) ? pay.again[week] : pay.weeks[week];
        account.School.TotalAttendance++;

        var from = new RewardSource(RewardPlace.Attendance, $"{Step}");
        AddReward(context, account.AddLetter(from, context.Now), pay.days[Step - 1]);
        if (account.PassEnd > context.Now)
            AddReward(context, account.AddLetter(from, context.Now), pay.super_pass[Step - 1]);
        if (Step == pay.days.Length) account.AddPass(1, context.Now);
    }

    void AddReward(RequestContext context, MessageData letter, EventSchedule.AttendanceDayReward attendanceDayReward)
    {
        var (kind, value) = attendanceDayReward.kind == "week"
            ? (Doors[Door].kind, Doors[Door].value)
            : (attendanceDayReward.kind, attendanceDayReward.value);
        switch (kind)
        {
            case "gold": letter.gold = value; break;
            case "chip": letter.chip = value; break;
            case "ball": letter.ball = value; break;
            case "ball_super" or "super_ball": letter.ball_super = value; break;
            case "hero": letter.hero_id = value; break;
            case "skin": letter.skin_id = value; break;
            case "super_mod": letter.Attach("mod", context.Content.ModRanks[value], value); break;
            default: throw new InvalidDataException($"nobody knows how to give a {kind}");
        }
    }

    static bool OwnsReward(Account account, AttendaceWeekReward reward) => reward.kind switch
    {
        "hero" => account.Heroes.Exists(hero => hero.id == reward.value),
        "skin" => account.Skins.Contains(reward.value),
        "super_mod" => account.Mods.ContainsKey(reward.value),
        _ => false,
    };
}
