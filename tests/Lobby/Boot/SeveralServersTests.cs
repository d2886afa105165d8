/*
 * Plays the sign-in of one player against several servers and checks which account each of them
 * returns. Each test starts with a second server, `friends`, beside the inherited `Server`, and
 * reaches the lobby through the screens a player sees. `Register` expects an unknown player and
 * types a name, while `Return` expects an account that is found without a question; both pass
 * through `StartGame` and end with a check of the nickname. `Restart` replaces `friends`, so its
 * address has to be read again afterwards, and accounts survive this only in a database file in
 * `folder`.
 */
using Fablemarch.Game.Net;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>One player with accounts on several servers, each started by clicks.</summary>
public sealed class SeveralServersTests : OnlineBed
{
    GameServer friends = null!;
    /// <summary>
    /// Holds the account databases that tests pass to `Restart`. It is new for each test.
    /// </summary>
    string folder = "";

    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    /// <summary>
    /// The scene alone isn't enough, because the lobby counts as reached only when its loading has
    /// ended too.
    /// </summary>
    static bool IsInLobby =>
        GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW && GameMaster.Instance.isLoadingComplete;

    /// <summary>
    /// This server gets no database file. A test whose accounts must outlive a restart therefore
    /// calls `Restart` with a path before it registers anybody.
    /// </summary>
    [SetUp]
    public async Task Open()
    {
        folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        friends = await GameServer.Start(time: Time);
    }

    [TearDown]
    public async Task Close()
    {
        // The server goes first, because its database may lie in the folder that is deleted next.
        await friends.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// The lock on item 7 tells the two notes apart: it is set on `Server`, must be missing on
    /// `friends`, and must be there again after the return.
    /// </summary>
    [Test]
    public void Player_has_an_account_with_its_own_notes_on_each_server()
    {
        Register(Server.Address, "Mio", isOwn: true);
        RecordManager.Instance.SetLock(RecordManager.Kind.Spray, 7, true);
        Register(friends.Address, "Mio");
        Assert.That(RecordManager.Instance.IsLockItem(RecordManager.Kind.Spray, 7), Is.False);

        Return(Server.Address, "Mio", isOwn: true);
        Assert.That(RecordManager.Instance.IsLockItem(RecordManager.Kind.Spray, 7));
        Settings.accounts.Clear(); // The server knows the device without them.
        SettingManager.Instance.SaveSetting();
        Return(friends.Address, "Mio");
        Return(Server.Address, "Mio", isOwn: true);
    }

    [Test]
    public async Task Server_cannot_sign_in_to_the_accounts_that_its_guests_have_elsewhere()
    {
        Register(Server.Address, "Mio", isOwn: true);
        Register(friends.Address, "Mio");
        // A text that can be recognised, so that the search through the requests below would find
        // it.
        Loop.Device.EarlierId = "known everywhere";
        await using var thief = new FakeServer { ForwardTo = Server.Address, KeepsHost = true };
        StartGame(new(thief.Address), isOwn: false);
        Answer("No"); // The thief pretends to have the accounts that the player knows from another address.
        Until(() => Place == "name", "the thief's server doesn't know this player");
        // Cuts each request at spaces and ampersands and keeps what follows the last equals sign:
        // "a=1&b=2" gives "1" and "2", and a piece without such a sign stays whole.
        string[] sent = [.. thief.Requests.SelectMany(request => request.Split(' ', '&'))
            .Select(field => field.Split('=')[^1])];
        // Shows that the cutting above does find the number, without which the next check could
        // pass on an empty list.
        Assert.That(sent, Has.Some.EqualTo(ServerIdentity.DeviceNumber));
        Assert.That(sent, Has.None.EqualTo(Loop.Device.Id).And.None.EqualTo("known everywhere"));

        // Whatever the thief has received, no server returns an account for it.
        using var client = new HttpClient();
        foreach (var server in (GameServer[])[Server, friends])
            foreach (string number in sent.Distinct())
            {
                using var form = new FormUrlEncodedContent([new("machine_id", number)]);
                using var answer = await client.PostAsync(new Uri(server.Address, "Auth/CheckAccount"), form);
                // With two dollar signs, single braces are plain JSON and only the doubled ones
                // insert the number of the error.
                Assert.That(await answer.Content.ReadAsStringAsync(),
                    Is.EqualTo($$"""{"E":"{{(int)ErrorCode.NoAccount}}"}"""));
            }
    }

    /// <summary>
    /// Runs twice, with the account begun on a server inside the game or on a separate one. After
    /// the move the server is a separate one in both cases.
    /// </summary>
    [Test]
    public async Task Player_keeps_account_and_notes_when_the_server_moves_to_another_address(
        [Values] bool wasInsideGame)
    {
        string accounts = Path.Combine(folder, "accounts.db");
        await Restart(accounts);
        Register(friends.Address, "Mio", isOwn: wasInsideGame);
        RecordManager.Instance.SetLock(RecordManager.Kind.Spray, 7, true);

        // The same database on a newly chosen port: the server knows the account, but the game has
        // none stored under this address and has to ask.
        await Restart(accounts);
        StartGame(friends.Address, isOwn: false);
        Answer("Yes");
        Enter("Mio");
        Assert.That(RecordManager.Instance.IsLockItem(RecordManager.Kind.Spray, 7));
        // With the local list empty, the server has to recognise the device by itself. `Return`
        // answers no question, so the start button must appear without one.
        Settings.accounts.Clear();
        SettingManager.Instance.SaveSetting();
        Return(friends.Address, "Mio");
    }

    /// <summary>
    /// After the refusal the player has two accounts on one server, "Mio" from before the move and
    /// "Lu" from after it. The question comes back at each start until the tutorial ends, and
    /// setting `HasRefusedEarlier` again brings it back once more, so that "Mio" can still be
    /// chosen.
    /// </summary>
    [Test]
    public async Task Player_who_has_refused_his_account_after_a_move_can_still_return_to_it()
    {
        string accounts = Path.Combine(folder, "accounts.db");
        await Restart(accounts);
        Register(friends.Address, "Mio");
        await Restart(accounts);
        StartGame(friends.Address, isOwn: false);
        Answer("No");
        Until(() => Place == "name", "the question for a name");
        Create("Lu");

        StartGame(friends.Address, isOwn: false);
        Answer("No");
        Enter("Lu");
        TutorialManager.Instance.EndTutorialLogin();
        Seconds(FrameTime);
        Return(friends.Address, "Lu"); // He isn't asked any more.

        Settings.Account.HasRefusedEarlier = true; // As before the end of the tutorial.
        SettingManager.Instance.SaveSetting();
        StartGame(friends.Address, isOwn: false);
        Answer("Yes");
        Enter("Mio");
        Return(friends.Address, "Mio");
    }

    /// <summary>
    /// Each deletion uncovers what is left: without "Lu" the game offers "Mio" again, and without
    /// both it asks for a name.
    /// </summary>
    [Test]
    public async Task Player_who_deletes_his_new_account_after_a_move_is_asked_for_the_earlier_one()
    {
        string accounts = Path.Combine(folder, "accounts.db");
        await Restart(accounts);
        Register(friends.Address, "Mio");
        await Restart(accounts);
        StartGame(friends.Address, isOwn: false);
        Answer("No");
        Until(() => Place == "name", "the question for a name");
        Create("Lu");
        DeleteAccount();
        StartGame(friends.Address, isOwn: false);
        Answer("Yes");
        Enter("Mio");

        DeleteAccount();
        StartGame(friends.Address, isOwn: false);
        Until(() => Place == "name", "nothing is left");
    }

    [Test]
    public async Task Servers_that_are_reached_by_one_address_have_different_accounts()
    {
        string one = Path.Combine(folder, "one.db"), other = Path.Combine(folder, "other.db");
        await Restart(one);
        // Passed to both later restarts, so that the address stays the same while the database
        // changes.
        int port = friends.Address.Port;
        Register(friends.Address, "Mio");
        string number = ServerIdentity.DeviceNumber;
        await Restart(other, port);
        // `Register` waits for the question for a name, which shows that the account in the first
        // database isn't taken for one of this server.
        Register(friends.Address, "Lu");
        Assert.That(ServerIdentity.DeviceNumber, Is.Not.EqualTo(number));
        await Restart(one, port);
        Return(friends.Address, "Mio");
    }

    [Test]
    public void Server_inside_the_game_leaves_the_account_of_an_older_server_that_had_its_port()
    {
        // An entry as a server reached at this port of the own machine would have, for example
        // "localhost:5000". The registration below uses the same port and must not overwrite it.
        string tunnel = $"localhost:{Server.Address.Port}";
        Settings.accounts[tunnel] = new() { GuestId = "friend" };
        SettingManager.Instance.SaveSetting();
        Register(Server.Address, "Mio", isOwn: true);
        Assert.That(Settings.accounts[tunnel].GuestId, Is.EqualTo("friend"));
    }

    [Test]
    public void Visit_to_one_server_leaves_the_account_of_an_older_server_at_the_same_address()
    {
        Register(friends.Address, "Mio");
        // Placed under the plain address after the registration. The return has to find "Mio"
        // without using or changing this entry.
        Settings.accounts[ServerIdentity.Address] = new() { GuestId = "older" };
        SettingManager.Instance.SaveSetting();
        Return(friends.Address, "Mio");
        Assert.That(Settings.accounts[ServerIdentity.Address].GuestId, Is.EqualTo("older"));
    }

    /// <summary>
    /// The name consists of host and port without the scheme, so http with port 443 equals https
    /// without a port. Loopback addresses become "localhost", capitals become small, a final dot is
    /// dropped, and other letters take their ASCII form.
    /// </summary>
    [TestCase("http://127.0.0.1:5000/", "localhost:5000")]
    [TestCase("HTTP://LocalHost:5000", "localhost:5000")]
    [TestCase("http://[::1]:5000/", "localhost:5000")]
    [TestCase("https://March.Example.org/", "march.example.org:443")]
    [TestCase("http://march.example.org.:443/", "march.example.org:443")]
    [TestCase("https://märchen.example/", "xn--mrchen-bua.example:443")]
    [TestCase("https://march.example.org:8443/", "march.example.org:8443")]
    public void Address_written_in_another_way_is_the_same_server(string address, string name)
    {
        ContentManager.SET_GAME_SERVER_URL(address, isOwn: false);
        Assert.That(ServerIdentity.Server, Is.EqualTo(name));
    }

    [Test]
    public void Update_from_an_older_version_returns_the_account_that_was_played_longest()
    {
        Register(Server.Address, "Mio", isOwn: true);
        string number = ServerIdentity.DeviceNumber, guest = Settings.GuestID;
        // Emptied so that the check in `Enter` can't pass on the name left from the registration.
        UserData.Instance.Nickname = "";
        // Builds the settings of an older version: no list of accounts, just one guest number that
        // belongs to no particular server.
        Settings.ForgetAccounts();
        Settings.EarlierGuestID = guest;
        SettingManager.Instance.SaveSetting();

        // The two steps of `StartGame` are called one by one, because the numbers of the device
        // have to be set between them.
        StartAgain();
        (Loop.Device.Id, Loop.Device.EarlierId) = ("new", number);
        Open(Server.Address, isOwn: true);
        Enter("Mio");
        Assert.That(Settings.GuestID, Is.EqualTo(guest));
        StartAgain();
        // The earlier account belongs to `Server`. If it were tried here too, the game would not
        // ask for a name.
        Open(friends.Address, isOwn: false);
        Until(() => Place == "name", "a new name, because the player has never been here");
    }

    [Test]
    public void Player_who_gives_an_account_up_begins_anew_even_if_the_device_has_another()
    {
        Register(Server.Address, "Mio", isOwn: true);
        Settings.accounts.Clear();
        // A second registration without the screens, so that the server has two accounts for this
        // device. The deletion removes the later one, and the game must ask for a name instead of
        // falling back to "Mio".
        SignIn(() => new GuestLoginHandler().register("Momo"));
        DeleteAccount();
        StartGame(Server.Address, isOwn: true);
        Until(() => Place == "name", "the question for a name");
        Create("Lu");
        Return(Server.Address, "Lu", isOwn: true);
    }

    [Test]
    public void Account_of_an_older_version_on_another_server_returns_if_the_player_agrees()
    {
        Register(Server.Address, "Mio", isOwn: true);
        Register(friends.Address, "Momo");
        string guest = Settings.GuestID;
        // `friends` was started last, so this removes its entry and leaves that of `Server`, to
        // which the last line returns without a question.
        Settings.accounts.Remove(ServerIdentity.Server);
        Settings.EarlierGuestID = guest;
        SettingManager.Instance.SaveSetting();
        Loop.Device.Id = "new"; // Servers knew this device by another number.

        StartAgain();
        // Set once more, after the restart and before the game opens the server.
        Loop.Device.Id = "new";
        Open(friends.Address, isOwn: false);
        Answer("Yes");
        Enter("Momo");
        Return(Server.Address, "Mio", isOwn: true);
    }

    [Test]
    public async Task Player_who_has_selected_one_of_several_servers_is_not_asked_again()
    {
        const string Two = """{"E":"0","list":[{"game_code":"GAME1","state":"1"},{"game_code":"GAME2","state":"2"}]}""";
        await using var gate = new FakeServer { ForwardTo = Server.Address, KeepsHost = true };
        Register(new(gate.Address), "Mio");
        // Changed after the registration, which therefore still met the ordinary list. Other paths
        // keep their replies.
        gate.ChangeReply = static (path, reply) => path == "/Auth/ServerList" ? Two : reply;
        StartGame(new(gate.Address), isOwn: false);
        Until(() => Place == "servers", "the question for a server");
        Seconds(1);
        List<SceneObject> rows = [.. Loop.Scenes.Get<SelectServer>()!.ButtonGroup.Object.Children];
        // Hidden rows are dropped, so that the indexes 0 and 1 below mean the two servers on the
        // screen.
        rows.RemoveAll(row => !row.Active);
        Assert.That(rows.Select(row => row.Part<Label>("state/Label").DisplayedText),
            Is.EqualTo(new[] { "Quiet", "Lively" }));
        // Of equal rows `MaxBy` returns the first. The click on row 1 therefore passes only if
        // that row is really more opaque than row 0.
        foreach (int chosen in (int[])[0, 1])
        {
            Ui.Click(rows[chosen]);
            Assert.That(rows.MaxBy(row => row.Get<Group>()!.Alpha), Is.SameAs(rows[chosen]), "the marked server");
        }
        Ui.Click("Ok");
        Enter("Mio");
        Return(new(gate.Address), "Mio");
    }

    /// <summary>Deletes the account as the settings do, without the restart of the game.</summary>
    void DeleteAccount()
    {
        bool isGone = false;
        // The answer itself is ignored; its arrival is what counts. The local settings give the
        // account up after that, not before.
        Game.Net.Http.InitAccount.Request(_ => isGone = true);
        Until(() => isGone, "the account is deleted");
        Settings.GiveUpAccount();
        UserData.Instance.Nickname = "";
        SettingManager.Instance.SaveSetting();
    }

    /// <summary>
    /// Stops the old server before the new one opens the same database or port. The running game
    /// isn't told, so a test has to start it again. Without a port the new server gets another
    /// address.
    /// </summary>
    async Task Restart(string accounts, int port = 0)
    {
        await friends.DisposeAsync();
        friends = await GameServer.Start(port, accounts, time: Time);
    }

    /// <summary>Answers the question whether the game may look for an account from another address.</summary>
    void Answer(string button)
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a question");
        Seconds(1);
        Ui.Click($"Answers/{button}");
    }

    /// <summary>
    /// The name of the start screen that is open, such as "name" or "servers", or else that of the
    /// current scene.
    /// </summary>
    string Place => Loop.Scenes.Get<StartScreens>()?.Name ?? Loop.Scenes.Current.Name;

    void Register(Uri server, string nickname, bool isOwn = false)
    {
        StartGame(server, isOwn);
        Until(() => Place == "name", "the question for a name");
        Create(nickname);
    }

    /// <summary>
    /// Neither answers a question nor types a name, so it fails if the account isn't found by
    /// itself.
    /// </summary>
    void Return(Uri server, string nickname, bool isOwn = false)
    {
        StartGame(server, isOwn);
        Enter(nickname);
    }

    void Create(string nickname)
    {
        Seconds(1);
        Loop.Scenes.Get<TextInput>()!.Text = nickname;
        Ui.Click("CreateIdBtn");
        WaitForLobby(nickname);
    }

    void Enter(string nickname)
    {
        // The object may not exist yet; comparing with true makes a missing one count as not
        // active.
        Until(() => Loop.Scenes.Find("SelectServerUI")?.ActiveInScene == true, "the start button");
        Seconds(1);
        Ui.Click("SelectServerUI");
        WaitForLobby(nickname);
    }

    void WaitForLobby(string nickname)
    {
        Until(() => IsInLobby, "the lobby", step: 0.1f);
        // The nickname shows which of several accounts was signed in to, not just that one was.
        Assert.That(UserData.Instance.Nickname, Is.EqualTo(nickname));
    }

    void StartGame(Uri server, bool isOwn)
    {
        StartAgain();
        Open(server, isOwn);
    }

    void Open(Uri server, bool isOwn)
    {
        // Server, agreement and language are set before the start scene opens, so that the tests
        // begin at the sign-in.
        ContentManager.SET_GAME_SERVER_URL(server.AbsoluteUri, isOwn);
        (Settings.IsAgreed, Settings.IsLanguageChosen) = (true, true);
        Gallery.Open("gamestart");
    }
}
