using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Attendance: each day brings a present, and seven that of the week. Players see footprints that lead to a door.</summary>
sealed class Calendar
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
    [AddsTo("TimeUpdate")]
    static object Stamp(Call call)
    {
        var calendar = call.Account.Calendar;
        bool isNew = calendar.Date != call.Account.Today.Date && !call.Account.Today.IsStamped;
        if (isNew) calendar.Walk(call);
        // While a newcomer is led through his first day, nobody has shown him the footprint yet: he is not told that he knows it.
        return isNew || call.Account.DueStep == 0
            ? new { a_w_l = calendar.Doors, a_c = calendar.Step, a_w_c = calendar.Week, a_r = !isNew }
            : new { a_w_l = calendar.Doors, a_c = calendar.Step, a_w_c = calendar.Week };
    }

    void Walk(Call call)
    {
        var (account, pay) = (call.Account, call.World.Events.attendance);
        (Date, Step, account.Today.IsStamped) = (account.Today.Date, Step % pay.days.Length + 1, true);
        if (Step == 1) Week++;
        if (Doors.Length == 0 || Step == 1 && (Week - 1) % pay.weeks.Length == 0) Doors = [.. pay.weeks];
        for (int door = Door; door < Doors.Length; door++) Doors[door] = Has(account, pay.weeks[door]) ? pay.again[door] : pay.weeks[door];
        account.School.TotalAttendance++;

        var from = new Origin(Origin.Place.Attendance, $"{Step}");
        Put(call, account.Write(from, call.Now), pay.days[Step - 1]);
        if (account.PassEnd > call.Now) Put(call, account.Write(from, call.Now), pay.super_pass[Step - 1]);
        if (Step == pay.days.Length) account.AddPass(1, call.Now);
    }

    void Put(Call call, MessageData letter, Events.Stamp stamp)
    {
        var (kind, value) = stamp.kind == "week" ? (Doors[Door].kind, Doors[Door].value) : (stamp.kind, stamp.value);
        switch (kind)
        {
            case "gold": letter.gold = value; break;
            case "chip": letter.chip = value; break;
            case "ball": letter.ball = value; break;
            case "ball_super" or "super_ball": letter.ball_super = value; break;
            case "hero": letter.hero_id = value; break;
            case "skin": letter.skin_id = value; break;
            case "super_mod": letter.Enclose("mod", call.World.ModRanks[value], value); break;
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
