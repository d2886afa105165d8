using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class SignInTests : OnlineBed
{
    [Test]
    public void Keys_are_exchanged_at_most_once_a_second_and_open_a_session()
    {
        int answers = 0;
        ReqKey.Request(ReqKey.DeveloperVersion, _ => answers++);
        ReqKey.Request(ReqKey.DeveloperVersion, _ => answers++);
        Until(() => answers > 0, "the keys are there");
        Assert.That(
            (ReqKey.AuthKey.Length, HttpAgent.GET_PACKET_NUMBER(), HttpAgent.SESSION["Cookie"].Contains("session=")),
            Is.EqualTo((32, 0, true)));
        HttpAgent.INC_PACKET_NUMBER();
        int one = HttpAgent.GET_PACKET_NUMBER();
        HttpAgent.INC_PACKET_NUMBER();
        Assert.That((one > 0, HttpAgent.GET_PACKET_NUMBER()), Is.EqualTo((true, 2 * one)));
        Seconds(2);
        Assert.That(answers, Is.EqualTo(1));
    }

    [Test]
    public async Task Guest_finds_the_account_again_after_game_and_server_restart()
    {
        string folder = FileInOutput.Folder, accounts = Path.Combine(folder, "accounts.db"), device = Loop.Device.Id;
        await StartServer(accounts);
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        int[] heroes = [.. LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, true)!.Select(hero => hero!.ID)
            .Reverse()];
        bool kept = false;
        LineupManager.Instance.SetLineup(LineupManager.KIND.WORLD, 0, heroes, [2, 12, 17, 22, 27], false,
            () => kept = true);
        Until(() => kept, "the lineup is kept");

        Start();
        (FileInOutput.Folder, Loop.Device.Id) = (folder, device);
        await StartServer(accounts);
        SignIn(() => new GuestLoginHandler().login("", null, false));
        var lineup = LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD, 0)!;
        Assert.That((UserData.Instance.Nickname, lineup.line_up, lineup.formation[0]),
            Is.EqualTo(("Aladdin", heroes, 2)));
    }

    [Test]
    public void New_day_during_a_session_resets_daily_data()
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        UserRecord.Instance.DailyWorld = 7;
        TimeUpdate.isLoginUpdateComplete = true;
        bool told = false;
        TimeUpdate.Request(_ => told = true);
        Until(() => told, "the server's time");
        Assert.That(
            (UserRecord.Instance.DailyWorld, UserData.Instance.ValidStandardTime(),
                UserRecord.Instance.WorldMissionList.Count), Is.EqualTo((0, true, 6)));
    }
}
