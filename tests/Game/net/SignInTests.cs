using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class SignInTests : OnlineBed
{
    readonly string accounts = Path.Combine(Path.GetTempPath(), $"fablemarch-{Guid.NewGuid():n}.db");

    [TearDown]
    public void Tidy()
    {
        foreach (string file in Directory.GetFiles(Path.GetTempPath(), Path.GetFileName(accounts) + "*")) File.Delete(file);
    }

    [Test]
    public void Keys_are_exchanged_once_a_second_and_open_a_session()
    {
        int answers = 0;
        ReqKey.Request("99.99.99", _ => answers++);
        ReqKey.Request("99.99.99", _ => answers++);
        Until(() => answers > 0, "the keys are there");
        Assert.That((ReqKey.AuthKey.Length, HttpAgent.GET_PACKET_NUMBER(), HttpAgent.SESSION["Cookie"].Contains("session=")), Is.EqualTo((32, 0, true)));
        HttpAgent.INC_PACKET_NUMBER();
        int one = HttpAgent.GET_PACKET_NUMBER();
        HttpAgent.INC_PACKET_NUMBER();
        Assert.That((one > 0, HttpAgent.GET_PACKET_NUMBER()), Is.EqualTo((true, 2 * one)));
        Seconds(2);
        Assert.That(answers, Is.EqualTo(1));
    }

    [Test]
    public async Task A_guest_finds_his_account_after_both_have_started_afresh()
    {
        await ServeFrom(accounts);
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        int[] heroes = [.. LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, true)!.Select(hero => hero!.ID).Reverse()];
        bool kept = false;
        LineupManager.Instance.SetLineup(LineupManager.KIND.WORLD, 0, heroes, [2, 12, 17, 22, 27], false, () => kept = true);
        Until(() => kept, "the lineup is kept");

        string device = Loop.Device.Id;
        Start();
        await ServeFrom(accounts);
        Loop.Device.Id = device;
        string? guest = null;
        SignIn(() => CheckAccount.Request(found => new GuestLoginHandler().login(guest = SettingManager.Instance.settingData.GuestID = found.id!, null, false)));
        var lineup = LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD, 0)!;
        Assert.That((UserData.Instance.Nickname, guest, lineup.line_up, lineup.formation[0]), Is.EqualTo(("Aladdin", SettingManager.Instance.settingData.GuestID, heroes, 2)));
    }

    [Test]
    public void The_first_word_of_the_clock_leaves_the_day_as_it_is()
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        UserRecord.Instance.DailyWorld = 7;
        foreach (int played in new[] { 7, 0 })
        {
            bool told = false;
            TimeUpdate.Request(_ => told = true);
            Until(() => told, "the time");
            Assert.That((UserRecord.Instance.DailyWorld, UserData.Instance.ValidStandardTime()), Is.EqualTo((played, true)));
        }
    }

    void SignIn(Action way)
    {
        bool entered = false;
        TestLogin.succeedCallback = () => entered = true;
        ReqKey.Request("99.99.99", _ => way());
        Until(() => entered, "the login");
        Seconds(0.1f);
    }
}
