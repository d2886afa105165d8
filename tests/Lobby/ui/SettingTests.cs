/*
 * Drives the options screen by clicks in a running game with a server behind it, and checks what
 * the client keeps as well as what the server has stored. Each test starts with Begin, which
 * brings the player to the square, and then goes in rounds: OpenSettings, some calls of Tap,
 * Answer for the boxes that ask back, and Until for whatever the server or a restart must finish
 * first. The later steps of a test build on the accounts and settings that its earlier steps left
 * behind, so their order matters.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The options before a true server, by clicks, through every restart that they lead to.</summary>
public sealed class SettingTests : KeptBed
{
    /// <summary>
    /// Looked up at each use, so that after a restart the tests read the settings of the running
    /// game and not a reference from before it.
    /// </summary>
    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    /// <summary>
    /// IsOpen is asked first, so the view manager's Instance isn't touched before there is one. A
    /// scene that is still loading or a view that is still changing doesn't count as being in the
    /// square.
    /// </summary>
    static bool IsInLobby => UIViewManager.IsOpen
        && GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW
        && GameMaster.Instance.isLoadingComplete
        && !UIViewManager.Instance.IsChangingView();

    /// <summary>
    /// The start screens share a scene and are told apart by their own name; without one of them
    /// the scene's name is the place. Reach waits on this value.
    /// </summary>
    string Place => Loop.Scenes.Get<StartScreens>()?.Name ?? Loop.Scenes.Current.Name;

    [Test]
    public async Task What_is_set_outlives_the_game_and_a_refused_switch_falls_back()
    {
        await Begin("Ada");
        OpenSettings();
        Tap("BGM/Slider"); // In its middle.
        Assert.That(Settings.soundBGMVolume, Is.EqualTo(0.5f).Within(0.02f));
        Tap("Quality/0");
        Tap("Frame/Switch");
        Tap("advertising/Switch");
        Tap("customer/Switch");
        Until(() => !SettingManager.Instance.IsPushed("advertising") && !SettingManager.Instance.IsPushed("customer"), "the server's answers");
        // The switch called customer in the options is kept by the server under warisland.
        var push = Known().Options.push;
        Assert.That((push.advertising, push.warisland), Is.EqualTo(("off", "off")));

        Connect(new("http://127.0.0.1:1/")); // The line is cut.
        Tap("notice/Switch");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the player is told");
        // The address is put back before the box is answered, so that everything after it reaches
        // the server again.
        Connect(Server.Address);
        Loop.Scenes.Get<PopupMessage>()!.clickOk();
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Find("notice/Switch")!.Get<Toggle>()!.On, "it was not heard");
        // Copied before the restart, because Settings will then show what was loaded from storage.
        // The quality needs no copy: Quality/0 was tapped, so 0 is expected.
        var (music, frame) = (Settings.soundBGMVolume, Settings.frame);
        PopupManager.Instance.ClosePopup();
        Seconds(1);

        StartAgain();
        await Begin("Ada", isNew: false);
        Assert.That((Settings.soundBGMVolume, Settings.graphic, Settings.frame), Is.EqualTo((music, 0, frame)));
        OpenSettings();
        // The slider counts from 0 to 100 and the setting from 0 to 1, so a volume of 0.5 must
        // show as 50.
        Assert.That(Loop.Scenes.Find("BGM/Slider")!.Get<Slider>()!.Value, Is.EqualTo(music * 100).Within(0.5f));
        Assert.That(Loop.Scenes.Find("Quality/0")!.Get<Toggle>()!.On);
        Assert.That(Loop.Scenes.Find("customer/Switch")!.Get<Toggle>()!.On, Is.False);
    }

    [Test]
    public async Task Each_language_leads_through_a_restart_back_into_the_square()
    {
        await Begin("");
        // Each language differs from the one before it, so each round is a real change and its
        // toggle is off until the question is answered with yes.
        foreach (var (language, code) in (ReadOnlySpan<(string, string)>)[("jpn", "ja"), ("spa", "es"), ("chi", "zh"), ("kor", "ko"), ("eng", "en")])
        {
            OpenSettings();
            Tap("Setting/Tabs/1");
            Tap($"Languages/{language}");
            Answer(box => box.clickNo());
            Assert.That(Loop.Scenes.Find($"Languages/{language}")!.Get<Toggle>()!.On, Is.False);
            Tap($"Languages/{language}");
            Answer(box => box.clickYes());
            // The language is part of the condition because the old square is still open just
            // after the yes; IsInLobby alone could be true before the restart has begun.
            Until(() => IsInLobby && Settings.local == (int)Enum.Parse<Lang.Language>(language), $"the square in {language}", step: 0.1f);
            Assert.That(InterfaceLanguage.Get(Loop).Texts.Language, Is.EqualTo(code));
        }
    }

    [Test]
    public async Task A_journey_is_tied_to_a_service_left_for_another_and_begun_anew()
    {
        await Begin("Grace"); // Who has played nowhere else.
        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap("LinkPanel/GOOGLE");
        Until(() => IsInLobby && LogInHandler.KNOWN_BY == LogInHandler.LOGIN_TYPE.GOOGLE, "in again by the service", step: 0.1f);
        // The link keeps the journey that was being played: its nickname is still Ada, although
        // the platform knows the player as Grace.
        Assert.That(UserData.Instance.Nickname, Is.EqualTo("Ada"));

        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap("LogoutPanel/Logout");
        Reach("signin");
        // With another device id the guest isn't recognized as Ada and is asked for a name, which
        // gives the test a second account.
        Loop.Device.Id = "another";
        Ui.Click("ClickGuest");
        Answer(box => box.clickYes());
        Reach("name");
        Loop.Scenes.Get<TextInput>()!.Text = "Babbage";
        Ui.Click("CreateIdBtn");
        Until(() => IsInLobby && UserData.Instance.Nickname == "Babbage", "somebody new", step: 0.1f);

        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap("LinkPanel/GOOGLE");
        // The service is already tied to Ada, so linking Babbage to it doesn't go through at once
        // but offers a move to the other journey. Cancel leads back to the link panel with nothing
        // changed.
        Until(() => Loop.Scenes.Find("MovePanel")!.ActiveInScene, "whose journey goes on");
        Assert.That(Loop.Scenes.Find("Other/Nickname")!.Get<Label>()!.Text, Is.EqualTo("Ada"));
        Tap("MovePanel/Cancel");
        Assert.That(Loop.Scenes.Find("LinkPanel")!.ActiveInScene);

        Tap("Reset");
        // A reset asks twice: first for a yes, then for a typed word. A wrong word brings a box
        // with the failure text, which the next Answer reads and the one after it closes.
        Answer(box => box.clickYes());
        Answer(box =>
        {
            box.InputField!.Text = "please";
            box.clickYes();
        });
        Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG("ACCOUNT_RESET_INPUT_FAIL"))));
        Answer(box => box.clickOk());
        // Joining a company makes the next reset fail even with the right word. The state is
        // awaited below, since it changes when the second reply has come.
        ClanList.Request(0,
            list => ClanJoin.Request(list.list.First(one => one.visible).seq, reply => ClanData.Instance.setClanData(reply.name, "", waits: false)));
        Until(() => ClanData.Instance.state != ClanData.State.None, "a company");
        Tap("Reset");
        Answer(box => box.clickYes());
        Answer(box =>
        {
            box.InputField!.Text = Lang.MSG("Reset");
            box.clickYes();
        });
        Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG("ACCOUNT_RESET_FAIL"))));
        Answer(box => box.clickOk());

        Tap("LinkPanel/GOOGLE");
        Until(() => Loop.Scenes.Find("MovePanel")!.ActiveInScene, "the same again");
        Tap("MovePanel/Ok");
        Answer(box => box.clickYes());
        Until(() => Loop.Scenes.Find("SelectServerUI") is { ActiveInScene: true }, "the title");
        Seconds(1);
        Ui.Click("SelectServerUI");
        Until(() => IsInLobby && UserData.Instance.Nickname == "Ada", "the other journey", step: 0.1f);

        // It was Babbage who joined a company, so for Ada the same two answers go through and end
        // at the sign-in with no service known.
        OpenSettings();
        Tap("Setting/Tabs/2");
        Tap("Reset");
        Answer(box => box.clickYes());
        Answer(box =>
        {
            box.InputField!.Text = Lang.MSG("Reset");
            box.clickYes();
        });
        Reach("signin");
        Assert.That(LogInHandler.KNOWN_BY, Is.EqualTo(LogInHandler.LOGIN_TYPE.NONE));
    }

    /// <param name="platform">As whom the phone's platform knows the player; none has none.</param>
    async Task Begin(string platform, bool isNew = true)
    {
        var settings = new Settings();
        settings.Add($"platform={platform}");
        // The platform's options are read before the sign-in, which depends on whom the platform
        // knows.
        PlatformService.ReadOptions(settings);
        if (isNew) await Begin();
        else
        {
            // Serves from the accounts file again, so the player of the earlier run is still known
            // after StartAgain.
            await ServeFrom(Path.Combine(FileInOutput.Folder, "accounts.db"));
            SignInAnew();
        }
        (Settings.isAgreed, Settings.isLanguageChosen) = (true, true);
        // Saved and not just set, so that a later restart finds the agreement and the language
        // choice as well.
        SettingManager.Instance.SaveSetting();
        GameMaster.Instance.SceneToUIFlow(View.main);
        Until(() => IsInLobby, "the square", step: 0.1f);
    }

    void OpenSettings()
    {
        CloseGreetings();
        Tap("TopBar/Right/Settings");
        Until(() => Loop.Scenes.Find("Setting") is { ActiveInScene: true }, "the options");
        Seconds(1);
    }

    /// <summary>
    /// Waits for a box that isn't destroyed, since one that was just closed may still be found. The
    /// pause afterwards lets a closing box go before the next call looks for its successor. An
    /// answer that merely asserts leaves the box open, and the next call gets the same one.
    /// </summary>
    void Answer(Action<PopupMessage> answer)
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() is { Destroyed: false }, "a question", step: 0.1f);
        Seconds(0.5f);
        answer(Loop.Scenes.Get<PopupMessage>()!);
        Seconds(0.5f);
    }

    static void Connect(Uri server)
    {
        ContentManager.SET_GAME_SERVER_URL(server.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
    }

    void Reach(string place)
    {
        Until(() => Place == place, place);
        Seconds(1);
    }
}
