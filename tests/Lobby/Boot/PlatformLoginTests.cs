/*
 * Checks the sign-in through a platform account, and the analytics and achievements reported
 * beside it. Hear sets the answer of the platform through the same options that the game reads at
 * its start, so it must run before a login handler is used. Logins answer through callbacks, and
 * the tests therefore let game time pass or wait for a result before they check it.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

public sealed class PlatformLoginTests : OnlineBed
{
    static void Hear(params string[] told)
    {
        var settings = new Settings();
        foreach (string text in told) settings.Add(text);
        PlatformService.ReadOptions(settings);
    }

    [Test]
    public void Analytics_events_are_sent_one_by_one_after_initialization()
    {
        var sent = new List<string>();
        Loop.Log.Written += line => { if (line.Text.StartsWith("game_")) sent.Add(line.Text); };
        FirebaseAnalytics.Instance.SendView("too", "early");
        FirebaseAnalytics.Instance.Initialize(isThere: true);
        SignInAs("Mio");
        FirebaseAnalytics.Instance.SendBattleEvent(FirebaseAnalytics.Category.game_world,
            HeroData.GET(LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up[0])!);
        // Events leave one at a time: after 1.4 seconds only the first has been sent, and 8 more
        // seconds are enough for the rest. The battle event was handed over last and must also
        // come last.
        Seconds(1.4f);
        Assert.That(sent, Has.Count.EqualTo(1));
        Seconds(8);
        Assert.That((sent.Count, sent[^1][..20]), Is.EqualTo((5, "game_world use_skill")));
    }

    [Test]
    public void Platform_login_finds_its_player_and_reports_achievements()
    {
        Hear("platform=lu");
        var code = ErrorCode.None;
        // The login fails because nobody has used this platform account yet, and its callback then
        // registers "Lu". SignIn therefore completes only through the second handler.
        SignIn(() =>
            new IOSGoogleLoginHandler().login("", said => { code = said; new IOSGoogleLoginHandler().register("Lu"); },
                true));
        Assert.That((code, SettingManager.Instance.settingData.googleId), Is.EqualTo((ErrorCode.NoAccount, "lu")),
            "no account existed yet");
        UserRecord.Instance.AddRewardSchoolID(2001);
        UserRecord.Instance.AddRewardSchoolID(1);
        GooglePlayManager.Instance.ReportSummonSlayerLeaderBoard(9400, 0, 5);
        // Of the two rewards only 2001 becomes an achievement, and the report to the leader board
        // leaves no entry.
        Assert.That((GooglePlayManager.Achievements.Single(), GooglePlayManager.Boards.Count), Is.EqualTo((2001, 0)));

        // A guest links the same platform account: it has an account already, and the guest switches to that one.
        SettingManager.Instance.settingData.googleId = "";
        SignIn(() => new GuestLoginHandler().register("Guest"));
        string other = "", token = "";
        // The callback delivers a summary of the account found and a token. The token is what the
        // request below needs to switch to that account, after which the game returns to its start
        // with the guest's id emptied.
        new IOSGoogleLoginHandler().changeAccount((summary, text) => (other, token) = (summary, text));
        Until(() => other != "", "the other account");
        Assert.That(other, Does.Contain("\"nickname\":\"Lu\""));
        GuestToMoveGoogle.Request(token, null);
        Until(() => Loop.Scenes.Current.Name == "StartFlow", "the start screen");
        Assert.That((SettingManager.Instance.settingData.GuestID, SettingManager.Instance.settingData.googleId),
            Is.EqualTo(("", "lu")));
    }

    [TestCase("cancel", false)]
    [TestCase("fail", true)]
    public void Cancelled_platform_login_returns_to_the_choice(string answer, bool isTold)
    {
        Hear($"platform={answer}");
        var code = ErrorCode.None;
        new IOSGoogleLoginHandler().login("", said => code = said, true);
        Seconds(0.5f);
        // A player who cancelled knows it and sees no message, whereas a failure is told in a
        // popup that has to be closed first. Both end with the same code, Cancelled.
        Assert.That(Loop.Scenes.Get<PopupMessage>() != null, Is.EqualTo(isTold));
        if (isTold) Ui.Click("Answers/Ok");
        Seconds(0.5f);
        Assert.That(code, Is.EqualTo(ErrorCode.Cancelled));
    }
}
