namespace Fablemarch.Lobby.Tests;

public sealed class MorningTests : OnlineBed
{
    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    [Test]
    public void The_first_visit_of_a_day_meets_the_board_and_then_the_calendar_and_the_second_nobody()
    {
        SignIn(() => new GuestLoginHandler().register("Early"));
        GameMaster.Instance.SceneToUIFlow("main");
        Until(() => Shows("EventPopup/Close"), "the wall at the inn", step: 0.1f);
        Assert.That(Shows("Attendance"), Is.False);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Until(() => Shows("Attendance/Days/1Day/Stamp"), "a footprint");
        Ui.Click("Attendance/Close");
        Until(() => !Shows("Attendance"), "the square");

        SignInAnew();
        GameMaster.Instance.SceneToUIFlow("main");
        Seconds(3);
        Until(() => UserData.Instance.ValidStandardTime() && UIViewManager.Instance.IsMain(), "the square again");
        Seconds(3);
        Assert.That((Shows("EventPopup"), Shows("Attendance"), UserRecord.Instance.AttendanceCount), Is.EqualTo((false, false, 1)));
    }
}
