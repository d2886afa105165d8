/*
 * Puts a made-up attendance state from the scene's options into the user's data and then opens the
 * attendance popup, which comes last so that it finds that state.
 */
namespace Fablemarch.Tools;

public sealed class AttendanceExhibit : Exhibit
{
    public override string About => "the attendance calendar: day=3 week=2 pass=yes seen=yes";

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        EventExhibit.OpenPopups();
        UserData.Instance.SuperPassTime = settings.Text("pass") == "yes" ? loop.Clock.Utc.AddDays(12) : default;
        AttendaceWeekReward[] weeks = [new() { kind = "super_ball", value = 5 }, new() { kind = "hero", value = 51 },
            new() { kind = "super_ball", value = 8 }, new() { kind = "super_mod", value = 107 },
            new() { kind = "skin", value = 13 }];
        // A day outside 1 to 7 throws an OptionException, while the week is only cut to a whole
        // number.
        UserRecord.Instance.UpdateAttendance(settings.Number("day", 3, 1, 7), settings.Text("seen") == "yes",
            (int)settings.Number("week", 2), weeks);
        PopupAttendance.SHOW(null);
    }
}
