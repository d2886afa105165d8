/*
 * Plays the start of the game through its screens against a real server, from language, terms and
 * name to the lobby, and then through restarts, lost answers, faults and a full disk. A test
 * usually starts the server or registers an account first, opens or restarts the game, and then
 * moves on with Reach, Touch and Enter, which wait for a screen before anything is clicked or
 * checked. Servers started with Accounts share one database file, so a player survives a new
 * server. DestorySingletonAndGameStart restarts the game alone, while OpenAgain renews the server
 * as well.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby.Tests;

/// <summary>The start from an empty folder to the lobby, and every kind of restart, by clicks.</summary>
public sealed class GameStartTests : OnlineBed
{
    static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    /// <summary>
    /// While a StartScreens component exists its name counts, otherwise the name of the current
    /// scene, so one string comparison covers both the steps of the sign-in and whole scenes.
    /// </summary>
    string Place => Loop.Scenes.Get<StartScreens>()?.Name ?? Loop.Scenes.Current.Name;

    /// <summary>
    /// Both conditions are needed, because a lobby that is still loading must not count as reached.
    /// </summary>
    static bool IsInLobby =>
        GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW && GameMaster.Instance.isLoadingComplete;

    [TestCase("ja", "jpn")]
    [TestCase("ko", "kor")]
    public async Task Card_of_the_system_language_is_selected_first(string system, string card)
    {
        // The language has to be set before the scene opens, since the first selection is derived
        // from it: "ja" leads to the card "jpn".
        Loop.Device.Language = system;
        await StartServer(Accounts);
        Gallery.Open("gamestart");
        Reach("language");
        Assert.That(Loop.Scenes.Get<ToggleGroup>()!.Chosen!.Object.Parent!.Name, Is.EqualTo(card));
    }

    [Test]
    public async Task New_player_signs_in_by_language_terms_and_name_and_later_with_one_tap()
    {
        await StartServer(Accounts);
        Gallery.Open("gamestart");
        Reach("language");
        Ui.Click("jpn/Paper");
        Assert.That(InterfaceLanguage.Get(Loop).Texts.Language, Is.EqualTo("ja"),
            "the dialogue appears in the selected language");
        Ui.Click("Ok");
        Reach("promises");
        // The first click on Agree comes before the two toggles are set and must leave the player
        // on the terms. Only the second click, with both set, may lead on to the name.
        Ui.Click("Sheet/Agree");
        Assert.That(Place, Is.EqualTo("promises"), "the terms come first");
        Ui.Click("ToggleUse/Toggle");
        Ui.Click("ToggleInfo/Toggle");
        Ui.Click("Sheet/Agree");
        Reach("name");
        Loop.Scenes.Get<TextInput>()!.Text = "M";
        Ui.Click("CreateIdBtn");
        Assert.That(Place, Is.EqualTo("name"), "a name of one letter is refused");
        Loop.Scenes.Get<TextInput>()!.Text = "\u05E9\u05DC\u05D5\u05DD"; // Hebrew letters, which the fonts lack.
        Ui.Click("CreateIdBtn");
        Seconds(1);
        Assert.That(Loop.Scenes.Get<PopupMessage>()?.Desc!.Text, Is.EqualTo(Lang.MSG("CHAT_NO_SIGN")));
        Ui.Click("Answers/Ok");
        Seconds(1);
        Ui.Click("inputCreateId");
        // The refused text is removed so that the typed keys alone make up the name. From "Mi o"
        // the account becomes "Mio", as Enter checks below, so the space doesn't get into the
        // name.
        Loop.Scenes.Get<TextInput>()!.Text = "";
        Ui.Type("Mi o"); // Typing works without clicking the text field first.
        Ui.Press(Key.Enter);
        Enter("Mio");

        // Game and server are both new here, yet one tap is enough: the guest and the chosen
        // language come from what was saved.
        await OpenAgain();
        Touch();
        Enter("Mio");
        Assert.That(InterfaceLanguage.Get(Loop).Texts.Language, Is.EqualTo("ja"));

        // No Touch follows this restart, because the sign-in has to go through without a tap.
        GameEnd.DestorySingletonAndGameStart(false); // The game restarts like this after the session was lost.
        Seconds(0.1f);
        Enter("Mio");

        await StartServer(Accounts); // After a restart the server knows no passwords.
        GameEnd.DestorySingletonAndGameStart(false);
        Seconds(0.1f);
        Touch();
        Enter("Mio");

        SettingManager.Instance.settingData.local = (int)Lang.Language.eng;
        SettingManager.Instance.SaveSetting();
        GameEnd.DestorySingletonAndGameStart(false);
        // The Back key asks whether to end the game while the sign-in is still running. Arriving
        // in the lobby must take that question away unanswered, which the check of IsAsked below
        // proves.
        Seconds(0.25f); // The sign-in goes on by itself behind the question.
        Ui.Press(Key.Back);
        Assert.That(GameEnd.IsAsked);
        Enter("Mio");
        Assert.That((InterfaceLanguage.Get(Loop).Texts.Language, GameEnd.IsAsked), Is.EqualTo(("en", false)));

        LogOut(); // Only one way to sign in exists, so the player isn't asked to choose.
        Touch();
        Enter("Mio");

        bool isGone = false;
        // The request is answered later, so the log-out waits for the callback. Afterwards the
        // start has to stop at the name without any click on language or terms.
        InitAccount.Request(_ => isGone = true);
        Until(() => isGone, "the account is deleted");
        LogOut();
        Reach("name");
        Loop.Scenes.Get<TextInput>()!.Text = "Mio"; // The name of the deleted account is free again.
        Ui.Click("CreateIdBtn");
        Enter("Mio");
    }

    [Test]
    public async Task Sign_in_is_prepared_behind_the_logo_and_errors_appear_after_it()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Mio"));
        // Registering through the handler passes by the screen with the terms, so the agreement is
        // saved by hand. Otherwise the start could not go straight to the title screen.
        SettingManager.Instance.settingData.IsAgreed = true;
        SettingManager.Instance.SaveSetting();
        await OpenAgain();
        WaitForEndOfLogo();
        Assert.That(Loop.Scenes.Find("SelectServerUI")!.ActiveInScene, "the title screen can be tapped at once");
        SceneObject[] pictures = [.. Loop.Scenes.Find("bimgs")!.Children];
        int first = Array.FindIndex(pictures, picture => picture.Active);
        // The expected index wraps around at both ends. With 3 pictures and first = 0, the clicks
        // expect 1, 0 and -1, and (-1 + 3) % 3 gives 2. The length is added because % keeps the
        // sign of a negative number in C#.
        foreach (var (button, shown) in ((string, int)[])[("clickRight", first + 1), ("clickLeft", first),
            ("clickLeft", first - 1)])
        {
            Ui.Click(button);
            Assert.That(Array.FindIndex(pictures, picture => picture.Active),
                Is.EqualTo((shown + pictures.Length) % pictures.Length), $"the picture after {button}");
        }

        await OpenAgain();
        // The server goes away after the game has opened, so the sign-in fails behind the logo.
        // WaitForEndOfLogo then shows that the failure doesn't cut the logo short, and only
        // afterwards is the popup expected.
        await Server.DisposeAsync();
        WaitForEndOfLogo();
        Until(() => Ui.Reaches("popupError/Sheet/Answers/Yes"), "an error popup");
        // The new server must be running before Yes is clicked, because that click tries the
        // sign-in again.
        await StartServer(Accounts);
        Ui.Click("popupError/Sheet/Answers/Yes");
        Touch();
        Enter("Mio");

        void WaitForEndOfLogo()
        {
            Until(() => Place == "logo", "the logo");
            double start = Loop.Clock.Now;
            // Replies are awaited before each frame, so the sign-in gets its chance to finish
            // early. The duration is measured on the game's clock, which moves by FrameTime per
            // round, and not in real time.
            for (; Place == "logo"; Loop.Advance(FrameTime)) WaitForReplies();
            Assert.That(Loop.Clock.Now - start, Is.GreaterThan(2.5), "seconds for which the logo is shown");
        }
    }

    [Test]
    public async Task Start_screen_is_freed_after_sign_in()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Mio"));
        var gate = ComeIn();
        // One collection may not be enough, as objects with finalizers outlive the first one
        // together with what they refer to.
        for (int i = 0; i < 3; i++) GC.Collect();
        Assert.That(gate.IsAlive, Is.False);
    }

    /// <summary>
    /// Inlined into the test, this body could leave a temporary reference to the start screen in
    /// the caller's frame, and the collections would then find the screen still in use. Only the
    /// weak reference may leave this method.
    /// </summary>
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
    WeakReference ComeIn()
    {
        GameEnd.DestorySingletonAndGameStart(false);
        Seconds(0.1f);
        var gate = new WeakReference(Loop.Scenes.Get<StartScreens>());
        Enter("Mio");
        Seconds(5);
        return gate;
    }

    [Test]
    public async Task Immediate_second_login_succeeds()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Mio"));
        bool isLost = true;
        // The lambda below needs the address of the very server that is being created, so the
        // variable is declared first and assigned in the same statement that hands the server to
        // "held" for disposal.
        FakeServer? line = null;
        await using var held = line = new FakeServer
        {
            ForwardTo = Server.Address,
            ChangeReply = (path, answer) =>
                path == "/Auth/ReqKey" && isLost
                    ? null
                    : answer.Replace(Server.Address.AbsoluteUri, line!.Address, StringComparison.Ordinal),
        };
        GameEnd.DestorySingletonAndGameStart(false);
        Until(() => Ui.Reaches("popupError/Sheet/Answers/Yes"), "an error popup", step: 0.1f);
        isLost = false;
        Ui.Click("popupError/Sheet/Answers/Yes");
        Enter("Mio");
    }

    [Test]
    public async Task Chat_connects_although_the_login_was_slow_and_therefore_repeated()
    {
        int logins = 0;
        using var repeated = new ManualResetEventSlim();
        await using var line = new FakeServer
        {
            ForwardTo = Server.Address,
            ChangeReply = (path, answer) =>
            {
                if (path != "/Game/Login") return answer;
                // The first answer is held back until a second login arrives, and the second
                // answer is dropped. The game thus gets only the reply to its first attempt,
                // although the server has seen two. Replies can be handled at the same time, hence
                // the interlocked counter.
                bool isFirst = Interlocked.Increment(ref logins) == 1;
                if (isFirst) repeated.Wait(TimeSpan.FromSeconds(30));
                else repeated.Set();
                return isFirst ? answer : null;
            },
        };
        SignIn(() => new GuestLoginHandler().register("Mio"));
        Until(() => Nets.IsOpenGameChatting, "the connection of the chat", realSeconds: 20, step: 0.1f);
        Assert.That(logins, Is.EqualTo(2));
    }

    [Test]
    public async Task Game_can_be_restarted_after_any_fault_on_the_start_screen()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Mio"));
        GameEnd.DestorySingletonAndGameStart(false);
        // Waiting for a path that isn't empty makes sure that the version has been read. A null
        // set earlier would be overwritten when the file arrives. Reflection reaches the setter,
        // which the test can't call directly.
        Until(() => Loop.Scenes.Get<StartFlowManager>() is { patchVersion.path: not "" }, "the version file");
        typeof(StartFlowManager).GetProperty(nameof(StartFlowManager.patchVersion))!.SetValue(
            Loop.Scenes.Get<StartFlowManager>(), null);
        Until(() => Ui.Reaches("popupError/Sheet/Answers/Yes"), "an error popup");
        Assert.That(Faults, Has.Count.EqualTo(1));
        Faults.Clear();
        Ui.Click("popupError/Sheet/Answers/Yes");
        Enter("Mio");
    }

    [Test]
    public void Full_disk_is_reported_in_every_language_and_the_game_continues_once_there_is_room()
    {
        using var disk = new SmallDisk();
        ContentManager.SET_GAME_SERVER_URL(disk.Address);
        ContentManager.SET_SERVER_URL("GAME1");
        SignIn(() => new GuestLoginHandler().register("Mio"));
        var told = new HashSet<string>();
        foreach (var language in (Lang.Language[])[Lang.Language.kor, Lang.Language.eng, Lang.Language.spa,
            Lang.Language.chi, Lang.Language.jpn])
        {
            SettingManager.Instance.settingData.local = (int)language;
            SettingManager.Instance.SaveSetting();
            disk.Fill();
            GameEnd.DestorySingletonAndGameStart(false);
            Until(() => Ui.Reaches("popupError/Sheet/Answers/Yes"), "an error popup");
            string text = Loop.Scenes.Find("popupError")!.Get<Label>("Sheet/Text")!.Text;
            // Add returns false for a text seen before, so each of the five languages must have a
            // message of its own. A translation that merely repeats another language fails here.
            Assert.That((text, told.Add(text)), Is.EqualTo((Lang.MSG("JOURNEY_FULL"), true)));
            // Room has to be made before Yes is clicked, so that the repeated attempt can succeed.
            // The next round fills the disk again.
            disk.Free();
            Seconds(1);
            Ui.Click("popupError/Sheet/Answers/Yes");
            Enter("Mio");
        }
    }

    /// <summary>Does what the log-out button of the settings does.</summary>
    void LogOut()
    {
        (SettingManager.Instance.settingData.GuestID, Login.otp) = ("", null);
        // The emptied GuestID must reach the saved settings before the restart, not just the
        // running ones, or the next start could find the guest again.
        SettingManager.Instance.SaveSetting();
        GameEnd.DestorySingletonAndGameStart(true);
        Seconds(0.1f);
    }

    /// <summary>
    /// Parts are compared as numbers, so 10 is above 9 although "10" sorts before "9" as text. A
    /// missing part counts as zero, and an empty version is below 0.1.
    /// </summary>
    [TestCase("2.10", "2.9", 1)]
    [TestCase("1.2", "1.2.0", 0)]
    [TestCase("0.1", "", 1)]
    public void Later_version_numbers_are_higher(string one, string other, int order) =>
        Assert.That(StartFlowManager.getVersion(one).CompareTo(StartFlowManager.getVersion(other)), Is.EqualTo(order));

    [Test]
    public void Loading_screen_changes_its_tip_every_five_seconds_and_repeats_one_that_nobody_could_read()
    {
        GameMaster.Instance.LoadedScene = GameMaster.SceneType.LEAGUE;
        var screen = Resources.Load<SceneObject>("LoadingScene")!.Copy();
        var advice = screen.Get<LoadingScene>()!.tipDescription;
        Seconds(0.2f);
        string first = advice.Key;
        // The checks lie around the change at five seconds: at 4.7 the first tip must still stand,
        // at 5.7 another one.
        Seconds(4.5f);
        Assert.That(advice.Key, Is.EqualTo(first).And.Not.Empty);
        Seconds(1);
        string second = advice.Key;
        Assert.That(second, Is.Not.EqualTo(first));
        // The second tip has been visible for only about 0.7 seconds when the screen is hidden,
        // too short to read, so showing the screen again must bring the same tip.
        screen.Active = false;
        screen.Active = true;
        Seconds(0.2f);
        Assert.That(advice.Key, Is.EqualTo(second));
    }

    void Reach(string place)
    {
        Until(() => Place == place, place);
        Seconds(1); // Wait for the animation that shows the screen.
    }

    void Touch()
    {
        Until(() => Loop.Scenes.Find("SelectServerUI")?.ActiveInScene == true, "the start button");
        Seconds(1);
        Ui.Click("SelectServerUI");
    }

    /// <summary>
    /// Comparing the nickname shows that the right account has signed in, and not just that some
    /// lobby has opened.
    /// </summary>
    void Enter(string nickname)
    {
        Until(() => IsInLobby, "the lobby", step: 0.1f);
        Assert.That(UserData.Instance.Nickname, Is.EqualTo(nickname));
    }

    /// <summary>Restarts both game and server.</summary>
    async Task OpenAgain()
    {
        // The server must be listening before the scene opens, since the start begins to talk to
        // it behind the logo.
        StartAgain();
        await StartServer(Accounts);
        Gallery.Open("gamestart");
    }
}
