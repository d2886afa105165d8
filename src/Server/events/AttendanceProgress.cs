using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Attendance: each day brings a present, and seven that of the week. Players see footprints that lead to a door.</summary>
sealed class AttendanceProgress
{
    /// <summary>Of the last footprint.</summary>
    public DateOnly Date { get; set; }

    /// <summary>From 1 to 7.</summary>
    public int Step { get; set; }

    /// <summary>From 1.</summary>
    public int Week { get; set; }

    /// <summary>What lies behind the doors that are in sight.</summary>
    public AttendaceWeekReward[] Doors { get; set; } = [];

    int Door => (Week - 1) % Doors.Length;

    /// <summary>The first that is heard of a day: its present goes out, and this answer alone tells that it is new.</summary>
    [ExtendsReply("TimeUpdate")]
    static object Stamp(RequestContext context)
    {
        var attendance = context.Account.Attendance;
        bool isNew = attendance.Date != context.Account.Today.Date && !context.Account.Today.IsStamped;
        if (isNew) attendance.Walk(context);
        // While a newcomer is led through his first day, nobody has shown him the footprint yet: he is not told that he knows it.
        return isNew || context.Account.DueStep == 0
            ? new { a_w_l = attendance.Doors, a_c = attendance.Step, a_w_c = attendance.Week, a_r = !isNew }
            : new { a_w_l = attendance.Doors, a_c = attendance.Step, a_w_c = attendance.Week };
    }

    void Walk(RequestContext context)
    {
        var (account, pay) = (context.Account, context.Content.Events.attendance);
        (Date, Step, account.Today.IsStamped) = (account.Today.Date, Step % pay.days.Length + 1, true);
        if (Step == 1) Week++;
        if (Doors.Length == 0 || Step == 1 && (Week - 1) % pay.weeks.Length == 0) Doors = [.. pay.weeks];
        for (int door = Door; door < Doors.Length; door++) Doors[door] = Has(account, pay.weeks[door]) ? pay.again[door] : pay.weeks[door];
        account.School.TotalAttendance++;

        var from = new RewardSource(RewardPlace.Attendance, $"{Step}");
        Put(context, account.Write(from, context.Now), pay.days[Step - 1]);
        if (account.PassEnd > context.Now) Put(context, account.Write(from, context.Now), pay.super_pass[Step - 1]);
        if (Step == pay.days.Length) account.AddPass(1, context.Now);
    }

    void Put(RequestContext context, MessageData letter, EventSchedule.AttendanceDayReward attendanceDayReward)
    {
        var (kind, value) = attendanceDayReward.kind == "week" ? (Doors[Door].kind, Doors[Door].value) : (attendanceDayReward.kind, attendanceDayReward.value);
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

    static bool Has(Account account, AttendaceWeekReward reward) => reward.kind switch
    {
        "hero" => account.Heroes.Exists(hero => hero.id == reward.value),
        "skin" => account.Skins.Contains(reward.value),
        "super_mod" => account.Mods.ContainsKey(reward.value),
        _ => false,
    };
}
