/*
 * Clicks through the settings against a running server and checks the outcome on the device, in
 * the account and on the screen. Begin starts the server, chooses the platform account and waits
 * for the lobby, from where OpenSettings can be called. Answer deals with one popup at a time, and
 * Reach waits for a screen outside the lobby. Restarts and sign-outs close the settings, so the
 * tests wait for the lobby and open them again after each.
 */
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The settings on a real server, by clicks, with all restarts that they cause.</summary>
public sealed class SettingTests : AccountBed
{
    /// <summary>
    /// Fetched anew at each use, so it also gives the current data after a restart.
    /// </summary>
    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    /// <summary>
    /// The manager can be open while a scene is loading or a view is changing, and clicks would
    /// then go astray. IsOpen stands first, so that the rest is evaluated only once there is an
    /// open manager.
    /// </summary>
    static bool IsInLobby => UIViewManager.IsOpen
        && GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW
        && GameMaster.Instance.isLoadingComplete
        && !UIViewManager.Instance.IsChangingView();

    /// <summary>
    /// Start screens are told apart by their own name, as in "signin" and "name"; elsewhere the
    /// name of the scene counts.
    /// </summary>
    string Place => Loop.Scenes.Get<StartScreens>()?.Name ?? Loop.Scenes.Current.Name;

    [Test]
    public async Task Settings_survive_a_restart_and_a_refused_switch_returns()
    {
        await Begin("Ada");
        OpenSettings();
        foreach (var (control, setting) in ((string, string)[])[("BGM/Slider", "soundBGMVolume"),
            ("Effect/Slider", "soundEffectVolume"), ("Quality/0", "graphic"), ("Frame/Switch", "frame")])
        {
            var before = ReadSettings();
            Tap(control);
            // Pairs of key and value are compared, so just the settings whose value has changed
            // remain. Exactly the one that belongs to the control may be left, apart from
            // battleSettings, which is ignored.
            Assert.That(ReadSettings().Except(before).Select(changed => changed.Key).Except(["battleSettings"]),
                Is.EqualTo(new[] { setting }), control);
        }
        Assert.That(Settings.soundBGMVolume, Is.EqualTo(0.5f).Within(0.02f), "a click on the middle of the slider");
        Tap("advertising/Switch");
        Tap("customer/Switch");
        // The account is read from the server next, so both changes must have been answered by
        // then.
        Until(() => !SettingManager.Instance.IsPushed("advertising") && !SettingManager.Instance.IsPushed("customer"),
            "the server's answers");
        // The account keeps the switch called customer under the name warisland.
        var push = ReadAccount().Options.push;
        Assert.That((push.advertising, push.warisland), Is.EqualTo(("off", "off")));

        // Within this block the game gets an error as the reply to the switch, which must bring up
        // a popup.
        await using (new FakeServer { Reply = """{"E":"1"}""" })
        {
            Tap("notice/Switch");
            Until(() => Loop.Scenes.Get<PopupMessage>() != null, "an error popup");
        }
        // The fake server ends with the block above, so the game has to be led back to the real
        // one before it sends anything else.
        Connect(Server.Address);
        Tap("Answers/Ok");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Find("notice/Switch")!.Get<Toggle>()!.On, "the switch is back on");
        // Remembered from before the restart, to be compared with what is loaded after it.
        var (music, frame) = (Settings.soundBGMVolume, Settings.frame);

        StartAgain(); // The settings are still open, as when the player closes the window.
        await Begin("Ada", isNew: false);
        Assert.That((Settings.soundBGMVolume, Settings.graphic, Settings.frame), Is.EqualTo((music, 0, frame)));
        OpenSettings();
        // The slider runs to 100 while the setting runs to 1, so 0.5 must appear as 50.
        Assert.That(Loop.Scenes.Find("BGM/Slider")!.Get<Slider>()!.Value, Is.EqualTo(music * 100).Within(0.5f));
        Assert.That(Loop.Scenes.Find("Quality/0")!.Get<Toggle>()!.On);
        Assert.That(Loop.Scenes.Find("customer/Switch")!.Get<Toggle>()!.On, Is.False);
    }

    [TestCase("Terms")]
    [TestCase("Data")]
    public async Task Agreement_lies_above_the_settings_and_the_back_key_closes_only_it(string button)
    {
        await Begin("");
        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap($"Books/{button}");
        // Waits until the close button can really be touched, which shows that the text lies above
        // the settings.
        Until(() => Ui.Reaches("TermsOfUse/Sheet/Close"), "the text", 10, step: 0.1f);
        Ui.Press(Key.Back);
        Seconds(1);
        // One press of the key must remove the text and leave the settings open beneath it.
        Assert.That((Loop.Scenes.Get<TermsOfUse>(), Loop.Scenes.Find("Setting")!.ActiveInScene),
            Is.EqualTo(((TermsOfUse?)null, true)));
    }

    [Test]
    public async Task Each_language_can_be_selected_and_leads_through_a_restart_to_the_lobby()
    {
        await Begin("");
        // No two neighbours are the same, so each step is a real change of language. English comes
        // last.
        foreach (var (language, code) in (ReadOnlySpan<(string, string)>)[("jpn", "ja"), ("spa", "es"), ("chi", "zh"),
            ("kor", "ko"), ("eng", "en")])
        {
            OpenSettings();
            Tap("Setting/Tabs/1");
            Tap($"Languages/{language}");
            // Declining first shows that a mere click changes nothing: the toggle must go back off
            // before the same language is chosen in earnest.
            Answer(_ => Ui.Click("Answers/No"));
            Assert.That(Loop.Scenes.Find($"Languages/{language}")!.Get<Toggle>()!.On, Is.False);
            Tap($"Languages/{language}");
            Answer(_ => Ui.Click("Answers/Yes"));
            // IsInLobby can still be true from before the restart, so the stored language is
            // awaited too. It is kept as the number of the enum value, while the texts are known
            // by a code such as "ja".
            Until(() => IsInLobby && Settings.local == (int)Enum.Parse<Lang.Language>(language),
                $"the main view in {language}", step: 0.1f);
            Assert.That(InterfaceLanguage.Get(Loop).Texts.Language, Is.EqualTo(code));
        }
    }

    [Test]
    public async Task Account_can_be_linked_to_a_platform_changed_and_reset()
    {
        await Begin("Grace"); // This platform account isn't linked to any player yet.
        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap("LinkPanel/GOOGLE");
        Until(() => IsInLobby && LogInHandler.KnownBy == LogInHandler.LOGIN_TYPE.GOOGLE,
            "signed in through the platform", step: 0.1f);
        // Ada is the name of the player and Grace that of the platform account. Linking must keep
        // the player.
        Assert.That(UserData.Instance.Nickname, Is.EqualTo("Ada"));

        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap("LogoutPanel/Logout");
        Reach("signin");
        // With another device id, the guest sign-in doesn't find Ada again but leads to the choice
        // of a name for a new player.
        Loop.Device.Id = "another";
        Ui.Click("ClickGuest");
        Answer(_ => Ui.Click("Answers/Yes"));
        Reach("name");
        Loop.Scenes.Get<TextInput>()!.Text = "Babbage";
        Ui.Click("CreateIdBtn");
        Until(() => IsInLobby && UserData.Instance.Nickname == "Babbage", "the other account", step: 0.1f);

        // Gives Ada the highest level, so that the two players differ in the comparison below: she
        // shows the last rate and Babbage the first.
        Change("Ada", ada => ada.Exp = UserData.SYNC_EXP[^1]);
        OpenSettings();
        Tap("Setting/Tabs/2");
        // The platform account belongs to Ada since the first part of this test, so linking it
        // again must ask which player to keep.
        Tap("LinkPanel/GOOGLE");
        Until(() => Loop.Scenes.Find("MovePanel")!.ActiveInScene, "the question whether to switch the account");
        Assert.That(
            ((string[])["Other/Nickname", "Other/Sync", "Mine/Nickname", "Mine/Sync"])
                .Select(label => Loop.Scenes.Find(label)!.Get<Label>()!.DisplayedText),
            Is.EqualTo(new[] { "Ada", $"{UserData.SYNC_RATE[^1]}%", "Babbage", $"{UserData.SYNC_RATE[0]}%" }));
        Tap("MovePanel/Cancel");
        Assert.That(Loop.Scenes.Find("LinkPanel")!.ActiveInScene);

        Tap("Reset");
        Answer(_ => Ui.Click("Answers/Yes"));
        // Any word but the one demanded must be refused, with a message of its own.
        Answer(box =>
        {
            box.InputField!.Text = "please";
            Ui.Click("Answers/Yes");
        });
        // Only reads the message. The popup stays open, and the next call closes it.
        Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG("ACCOUNT_RESET_INPUT_FAIL"))));
        Answer(_ => Ui.Click("Answers/Ok"));
        // Joins the first visible clan, because a member of a clan must not be able to reset the
        // account, even with the right word.
        ClanList.Request(0,
            list =>
                ClanJoin.Request(list.list.First(clan => clan.visible).seq,
                    reply => ClanData.Instance.setClanData(reply.name, "", waits: false)));
        // The two requests are nested and answered later, so the state of the clan tells when both
        // are through.
        Until(() => ClanData.Instance.state != ClanData.State.None, "a clan");
        Tap("Reset");
        Answer(_ => Ui.Click("Answers/Yes"));
        Answer(box =>
        {
            box.InputField!.Text = Lang.MSG("Reset");
            Ui.Click("Answers/Yes");
        });
        Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG("ACCOUNT_RESET_FAIL"))));
        Answer(_ => Ui.Click("Answers/Ok"));

        Tap("LinkPanel/GOOGLE");
        Until(() => Loop.Scenes.Find("MovePanel")!.ActiveInScene, "the question whether to switch the account");
        Tap("MovePanel/Ok");
        Answer(_ => Ui.Click("Answers/Yes"));
        // Switching the player leads back to the start screen, which needs a click before the
        // lobby opens with Ada.
        Until(() => Loop.Scenes.Find("SelectServerUI") is { ActiveInScene: true }, "the start screen");
        Seconds(1);
        Ui.Click("SelectServerUI");
        Until(() => IsInLobby && UserData.Instance.Nickname == "Ada", "the other account", step: 0.1f);

        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap("Reset");
        Answer(_ => Ui.Click("Answers/Yes"));
        Answer(box =>
        {
            box.InputField!.Text = Lang.MSG("Reset");
            Ui.Click("Answers/Yes");
        });
        // This time the right word is accepted: the player is signed out, and the device no longer
        // knows a way to sign in.
        Reach("signin");
        Assert.That(LogInHandler.KnownBy, Is.EqualTo(LogInHandler.LOGIN_TYPE.NONE));
    }

    /// <param name="platform">Name of the player's account on the platform; empty if there is none.</param>
    async Task Begin(string platform, bool isNew = true)
    {
        var settings = new Settings();
        settings.Add($"platform={platform}");
        PlatformService.ReadOptions(settings);
        if (isNew) await Begin();
        else
        {
            // Opens the same database again, so that the account still has the switches set before
            // the restart.
            await StartServer(Path.Combine(FileInOutput.Folder, "accounts.db"));
            DiscardDataAndSignIn();
        }
        (Settings.IsAgreed, Settings.IsLanguageChosen) = (true, true);
        // Agreement and language are marked as settled just before, so that no question about them
        // comes up on the way to the lobby.
        SettingManager.Instance.SaveSetting();
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => IsInLobby, "the main view", step: 0.1f);
    }

    /// <summary>All settings of the device with their values as JSON.</summary>
    static Dictionary<string, string?> ReadSettings() =>
        JsonNode.Parse(LocalJson.Write(Settings))!.AsObject()
            .ToDictionary(setting => setting.Key, setting => setting.Value?.ToJsonString());

    void OpenSettings()
    {
        // Daily popups could lie over the button that is tapped next.
        CloseDailyPopups();
        Tap("TopBar/Right/Settings");
        Until(() => Loop.Scenes.Find("Setting") is { ActiveInScene: true }, "the settings");
        Seconds(1);
    }

    void Answer(Action<PopupMessage> answer)
    {
        // A popup that was just answered may still be found although it is destroyed. Skipping it
        // lets several calls follow each other, each with its own question.
        Until(() => Loop.Scenes.Get<PopupMessage>() is { Destroyed: false }, "a question", step: 0.1f);
        Seconds(0.5f);
        // Fetched again after the pause, so that the action gets the popup that is there now. The
        // pause after it gives the answer time to take effect.
        answer(Loop.Scenes.Get<PopupMessage>()!);
        Seconds(0.5f);
    }

    static void Connect(Uri server)
    {
        // The address is set first and the server then selected by its name.
        ContentManager.SET_GAME_SERVER_URL(server.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
    }

    void Reach(string place)
    {
        Until(() => Place == place, place);
        // The name can change before the new screen is ready for clicks.
        Seconds(1);
    }
}
