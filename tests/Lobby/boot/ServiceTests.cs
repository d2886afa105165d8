/*
 * Checks what the lobby hands to the services around it: counted events, sign-in through a
 * platform, achievements, and a guest's move to a platform account. Hear sets how the platform
 * will answer and has to come before the login that depends on it. The handlers answer through
 * callbacks, whose results the tests keep in locals and check after the loop has run on.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

public sealed class ServiceTests : OnlineBed
{
    /// <summary>
    /// Each string is one option written as name=value, such as "platform=lu".
    /// </summary>
    static void Hear(params string[] told)
    {
        var settings = new Settings();
        foreach (string one in told) settings.Add(one);
        PlatformService.ReadOptions(settings);
    }

    [Test]
    public void Events_go_out_one_after_another_once_somebody_counts_them()
    {
        var sent = new List<string>();
        Loop.Log.Written += line => { if (line.Text.StartsWith("game_")) sent.Add(line.Text); };
        FirebaseAnalytics.Instance.SendView("too", "early");
        FirebaseAnalytics.Instance.Initialize(isThere: true);
        SignInAs("Mio");
        // One battle makes several events: a single one is out after 1.4 s, and all five after 8 s
        // more. The last is compared by its first 20 characters, the length of "game_world
        // use_skill".
        FirebaseAnalytics.Instance.SendBattleEvent(FirebaseAnalytics.Category.game_world,
            HeroData.GET(LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up[0])!);
        Seconds(1.4f);
        Assert.That(sent, Has.Count.EqualTo(1));
        Seconds(8);
        Assert.That((sent.Count, sent[^1][..20]), Is.EqualTo((5, "game_world use_skill")));
    }

    [Test]
    public void A_platform_knows_its_players_and_their_deeds()
    {
        Hear("platform=lu");
        // Begins as None, so NoAccount below proves that the login has answered.
        var code = ErrorCode.None;
        // The first login finds no account, and its callback registers one; SignIn covers both
        // steps.
        SignIn(() => new IOSGoogleLoginHandler().login("", said => { code = said; new IOSGoogleLoginHandler().register("Lu"); }, true));
        Assert.That((code, SettingManager.Instance.settingData.googleId), Is.EqualTo((ErrorCode.NoAccount, "lu")), "nobody knew him");
        UserRecord.Instance.AddRewardSchoolID(2001);
        UserRecord.Instance.AddRewardSchoolID(1);
        GooglePlayManager.Instance.ReportSummonSlayerLeaderBoard(9400, 0, 5);
        // Of the two schools only 2001 became an achievement, and the reported score put nothing
        // on a board.
        Assert.That((GooglePlayManager.Achievements.Single(), GooglePlayManager.Boards.Count), Is.EqualTo((2001, 0)));

        // A guest wants to be known there too: there is a journey already, and he goes over to it.
        SettingManager.Instance.settingData.googleId = "";
        SignIn(() => new GuestLoginHandler().register("Guest"));
        string other = "", token = "";
        // The platform account already has a journey, so the answer brings its summary and a
        // token. The token is what then confirms the move.
        new IOSGoogleLoginHandler().changeAccount((summary, said) => (other, token) = (summary, said));
        Until(() => other != "", "the other journey");
        Assert.That(other, Does.Contain("\"nickname\":\"Lu\""));
        GuestToMoveGoogle.Request(token, null);
        Until(() => Loop.Scenes.Current.Name == "StartFlow", "the beginning");
        // The move clears the guest's id, so the next start belongs to "lu" alone.
        Assert.That((SettingManager.Instance.settingData.GuestID, SettingManager.Instance.settingData.googleId), Is.EqualTo(("", "lu")));
    }

    [TestCase("cancel", false)]
    [TestCase("fail", true)]
    public void Who_changes_his_mind_chooses_anew(string answer, bool isTold)
    {
        Hear($"platform={answer}");
        var code = ErrorCode.None;
        new IOSGoogleLoginHandler().login("", said => code = said, true);
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<PopupMessage>() != null, Is.EqualTo(isTold));
        // A failure is shown in a box that has to be answered; a cancelled login stays silent.
        // Both end as Cancelled.
        if (isTold) Ui.Click("Answers/Ok");
        Seconds(0.5f);
        Assert.That(code, Is.EqualTo(ErrorCode.Cancelled));
    }
}
