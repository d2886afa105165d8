/*
 * Checks how the game server treats accounts: registering a name, signing in, deletion, linking to
 * a platform, heroes and lineups. NUnit runs the setup before a test and the teardown after it, so
 * a test begins with a new server and one player and can reuse nicknames. Requests usually go
 * through Player, where Refusal returns the error code (0, or ErrorCode.None, when accepted) and
 * Ask returns the JSON reply. A signed-in session needs keys first, then a registration that
 * yields the one-time password "otp", then Login with it. Other tests call AccountStore,
 * ActiveSessions, NewAccounts or ClientAddresses directly, and those about elapsed time move a
 * ManualTimeProvider forward by hand.
 */
using System.Net;
using System.Text.Json.Nodes;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server.Tests;

public sealed class AccountTests
{
    /// <summary>
    /// Both fields are filled by the setup before a test body runs, hence the null-forgiving
    /// initial values.
    /// </summary>
    GameServer server = null!;
    Player player = null!;

    [SetUp]
    public async Task Start()
    {
        server = await GameServer.Start();
        player = new Player(server);
    }

    [TearDown]
    public async Task End()
    {
        // The player goes first because it talks to the server that is shut down next.
        player.Dispose();
        await server.DisposeAsync();
    }

    [Test]
    public void Request_needs_exchanged_keys_a_valid_login_and_a_free_name()
    {
        // Without keys, the session check, the account lookup and an unknown route give three
        // different codes, so a client can tell a lost session from a missing account.
        Assert.That(
            (player.Refusal("Game/TimeUpdate"), player.Refusal("Auth/CheckAccount"), player.Refusal("Game/Nonsense")),
            Is.EqualTo((ErrorCode.SessionLost, ErrorCode.NoAccount, ErrorCode.Unclear)));
        player.ExchangeKeys();
        // "E" carries the error number as text, so it is parsed before the cast. A wrong password
        // leaves the session signed out, which the following TimeUpdate shows.
        Assert.That(((ErrorCode)int.Parse((string)player.Login("guessed")["E"]!), player.Refusal("Game/TimeUpdate")),
            Is.EqualTo((ErrorCode.SessionLost, ErrorCode.SessionLost)));
        player.Register("Scheherazad");
        player.Register("Sly");
        Assert.That(player.Refusal("Auth/GuestRegister", ("nickname", "SIy")), Is.EqualTo(ErrorCode.NameTaken),
            "a capital i");
        // The names fail in turn for differing from a taken one only in case, having 1 character,
        // containing a space, having 13 characters, consisting of letters that show as blanks, and
        // hiding a zero-width space.
        Assert.That(new[] { "scheherazad", "a", "two words", "thirteenchars", "\u3164\u3164",
            "al\u200Badin" }.Select(name => player.Refusal("Auth/GuestRegister", ("nickname", name))),
            Is.EqualTo(
                new[] { ErrorCode.NameTaken, ErrorCode.BadName, ErrorCode.BadName, ErrorCode.BadName, ErrorCode.BadName,
                    ErrorCode.BadName }));
        // Lengths 2 and 12 are the accepted ends of the range; 1 and 13 are refused above.
        Assert.That(
            ((string[])["Al", "TwelveLetter"]).Select(name => player.Refusal("Auth/GuestRegister", ("nickname", name))),
            Is.All.EqualTo((ErrorCode)0));
    }

    /// <summary>
    /// NameTaken also covers names that only look like a reserved one: "rn" reads as "m", so
    /// "Adrnin" passes for "Admin". BadName covers letters from scripts that may not be mixed, as
    /// Latin with Cyrillic, and a script that is not accepted, as Hebrew. A purely Cyrillic name is
    /// fine, and so is Latin together with a Japanese character.
    /// </summary>
    [TestCase("Gossip", ErrorCode.NameTaken)]
    [TestCase("compañía", ErrorCode.NameTaken)]
    [TestCase("TheWardens", ErrorCode.NameTaken)]
    [TestCase("サーバー", ErrorCode.NameTaken)]
    [TestCase("OwIAtNoon", ErrorCode.NameTaken)] // A capital i.
    [TestCase("Adrnin", ErrorCode.NameTaken)]
    [TestCase("ОwlAtNооn", ErrorCode.BadName)] // Three of the letters are Cyrillic.
    [TestCase("Ａdа", ErrorCode.BadName)]
    [TestCase("שלום", ErrorCode.BadName)]
    [TestCase("Сова", ErrorCode.None)]
    [TestCase("Mio澪", ErrorCode.None)]
    public void Name_can_be_read_and_not_be_mistaken_for_another(string name, ErrorCode refusal)
    {
        player.ExchangeKeys();
        Assert.That(player.Refusal("Auth/GuestRegister", ("nickname", name)), Is.EqualTo(refusal));
    }

    /// <summary>
    /// The line breaks "\n\r\n" become two spaces and the bell character disappears. Accents
    /// stacked on "a" are dropped, while a kana keeps one voicing mark; repeated marks go even when
    /// a joiner or control character stands between them. Hebrew letters turn into boxes, one per
    /// letter.
    /// </summary>
    [TestCase("Hey!\n\r\nHé\u0007", "Hey!  Hé")]
    [TestCase("a\u0301\u0302\u0303b", "ab")]
    [TestCase("か\u3099\u3099", "か\u3099")]
    [TestCase("か\u3099\u200D\u3099\u0007\u3099", "か\u3099")]
    [TestCase("שלום hi", "□□□□ hi")]
    public void Text_of_a_player_is_one_line_that_everybody_can_read(string written, string read) =>
        Assert.That(GameContent.Find().PlayerTexts.Clean(written), Is.EqualTo(read));

    [Test]
    public void Device_that_never_got_the_reply_can_register_its_name_again()
    {
        player.ExchangeKeys();
        // Neither registration is followed by a login, so the second counts as a repeat and
        // returns the same id instead of NameTaken. That holds only for the same device, as the
        // player on "there" shows.
        JsonNode first = Register(player), second = Register(player);
        Assert.That((string?)second["id"], Is.EqualTo((string?)first["id"]).And.Not.Null);
        using var other = new Player(server, "there");
        other.ExchangeKeys();
        Assert.That((string?)Register(other)["E"], Is.EqualTo($"{(int)ErrorCode.NameTaken}"));
        // Signing in proves that the reply arrived. From then on even the same device is refused
        // the name.
        player.Login((string)second["otp"]!);
        Assert.That((string?)Register(player)["E"], Is.EqualTo($"{(int)ErrorCode.NameTaken}"), "the account is in use");

        static JsonNode Register(Player who) => who.Ask("Auth/GuestRegister", ("nickname", "Aladdin"));
    }

    [Test]
    public void Of_several_accounts_a_device_gets_back_the_one_that_was_played_longest()
    {
        using var accounts = new AccountStore(null);
        // The account with the most Exp is added second of three, so picking simply the first or
        // the last one added would fail the test.
        foreach (var (name, exp) in ((string, int)[])[("Mio", 3), ("Aladdin", 50), ("Momo", 0)])
            accounts.RunTransaction(() =>
            {
                accounts.Add(new() { Nickname = name, Guest = name, Exp = exp }, "earlier");
                return 0;
            });
        accounts.RunTransaction(() =>
        {
            // Moves the accounts of "earlier" over to "here"; afterwards nothing is found under
            // the old device.
            accounts.ReplaceMachine("earlier", "here");
            return 0;
        });
        Assert.That(
            accounts.RunTransaction(() => (accounts.ByMachine("here")?.Nickname, accounts.ByMachine("earlier"))),
            Is.EqualTo(("Aladdin", (Account?)null)));
    }

    [Test]
    public async Task Public_server_limits_new_accounts_and_deletes_those_that_nobody_used()
    {
        // Timeline: accounts are made at 12:00 and 12:01, Momo's player returns at 11:59 the next
        // day, and the last checks run at 12:02.
        var time = new ManualTimeProvider(new(2026, 5, 4, 12, 0, 0));
        await using var open = await GameServer.Start(newAccounts: 3, firstDay: true, time: time);
        using Player one = new(open, "here"), other = new(open, "there"), late = new(open, "elsewhere");
        one.Register("Aladdin");
        // One tutorial step is enough for Aladdin to count as used and outlive the first day.
        one.Ask("Game/TutorialPlay", ("play_id", GameContent.Find().TutorialSteps.First));
        other.Register("Momo");
        late.ExchangeKeys();
        // Aladdin and Momo took two of the three places and Alice takes the last. Sindbad is then
        // refused for the limit, whereas Momo fails on the name.
        Assert.That(Register("Alice", "Momo", "Sindbad"),
            Is.EqualTo(new[] { ErrorCode.None, ErrorCode.NameTaken, ErrorCode.NoNewAccounts }));
        Pass(TimeSpan.FromMinutes(1));
        Assert.That(Register("Sindbad"), Is.EqualTo(new[] { ErrorCode.None }));
        // One minute plus this span is 23 hours 59 minutes, just before Momo is a day old.
        Pass(TimeSpan.FromDays(1) - TimeSpan.FromMinutes(2));
        other.SignIn(); // An account whose player has come back counts as used.
        Pass(TimeSpan.FromMinutes(3));
        Assert.That((one.Refusal("Game/SessionCheck"), other.Refusal("Game/SessionCheck")),
            Is.EqualTo((ErrorCode.None, ErrorCode.None)));
        // Alice is now 24 hours 2 minutes old and Sindbad 24 hours 1 minute, both past the one-day
        // limit for unused accounts.
        Assert.That(Register("Alice", "Sindbad"), Is.EqualTo(new[] { ErrorCode.None, ErrorCode.None }),
            "their names are free again");

        await using var closed = await GameServer.Start(newAccounts: 0);
        using var stranger = new Player(closed);
        Assert.That(stranger.Refusal("Auth/GuestRegister", ("nickname", "Aladdin")),
            Is.EqualTo(ErrorCode.NoNewAccounts));

        ErrorCode[] Register(params string[] names) =>
            [.. names.Select(name => late.Refusal("Auth/GuestRegister", ("nickname", name)))];
        // Reach takes a point in time, not a span, so the span is added to the current one.
        void Pass(TimeSpan span) => time.Reach(time.GetUtcNow().UtcDateTime + span);
    }

    /// <summary>Earlier versions of the game sent the same device number to all servers.</summary>
    [TestCase(null, true, TestName = "Earlier device number finds the account on the server inside the game")]
    [TestCase(20, false, TestName = "Earlier device number finds no account on a server for strangers")]
    public async Task Earlier_device_number(int? newAccounts, bool isFound)
    {
        await using var one = await GameServer.Start(newAccounts: newAccounts);
        using Player before = new(one, "earlier"), now = new(one, "now");
        before.Register("Aladdin");
        // An "id" in the reply means that the account registered under "earlier" was found from
        // the other device.
        Assert.That(now.Ask("Auth/CheckAccount", ("earlier_id", "earlier"))["id"] != null, Is.EqualTo(isFound));
    }

    /// <summary>Where nobody can create an account, the owner of a deleted one could never return.</summary>
    [TestCase(3, ErrorCode.NoAccount)]
    [TestCase(0, ErrorCode.None)]
    [TestCase(null, ErrorCode.None)]
    public async Task Account_without_a_finished_tutorial_is_deleted_after_four_weeks_where_it_can_be_created_again(
        int? newAccounts, ErrorCode left)
    {
        // Four weeks after 4 May 12:00 is 1 June 12:00. The checks stand two minutes before and
        // two minutes after it.
        var time = new ManualTimeProvider(new(2026, 5, 4, 12, 0, 0));
        string folder = Directory.CreateTempSubdirectory("fablemarch-").FullName, file = Path.Combine(folder, "a.db");
        // The accounts lie in a file because they must outlive this server. Its block ends, and so
        // closes it, before the next server opens the same file.
        await using (var first = await GameServer.Start(accounts: file, firstDay: true, time: time))
        {
            using Player visitor = new(first, "here"), player = new(first, "there");
            visitor.Register("Aladdin");
            // The visitor starts the tutorial without finishing it, while the other player
            // completes it and must therefore stay in all three cases.
            visitor.Ask("Game/TutorialPlay", ("play_id", GameContent.Find().TutorialSteps.First));
            player.Register("Momo");
            player.CompleteTutorial(GameContent.Find());
        }
        await using (var next = await GameServer.Start(accounts: file, newAccounts: newAccounts, time: time))
        {
            using Player visitor = new(next, "here"), player = new(next, "there");
            time.Reach(new(2026, 6, 1, 11, 58, 0));
            // Asking for the account does not count as playing: with a limit of 3, it is still
            // deleted four minutes later.
            Assert.That(visitor.Refusal("Auth/CheckAccount"), Is.EqualTo(ErrorCode.None));
            time.Reach(new(2026, 6, 1, 12, 2, 0));
            Assert.That((visitor.Refusal("Auth/CheckAccount"), player.Refusal("Auth/CheckAccount")),
                Is.EqualTo((left, ErrorCode.None)));
        }
        // Comes after both server blocks, so that no server is still using the database in the
        // folder.
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void One_address_gets_a_quarter_of_all_new_accounts()
    {
        var (accounts, now) = (new NewAccounts(20), new DateTime(2026, 5, 4));
        // A quarter of 20 is 5, so the sixth attempt is refused. Refused attempts use up nothing:
        // 5 + 1 + 14 makes the full 20 below.
        Assert.That(Count("1.2.3.4", 6), Is.EqualTo(5));
        Assert.That((Count("5.6.7.8", 1), Count("", 20)), Is.EqualTo((1, 14)),
            "everybody who comes through this machine shares what is left");

        // Returns how many of the attempts were accepted; a refusal arrives as an exception. The
        // time stays the same throughout, so no place becomes free in between.
        int Count(string address, int times) => Enumerable.Range(0, times).Count(_ =>
        {
            try
            {
                accounts.Count(now, address);
                return true;
            }
            catch (RequestRefusedException)
            {
                return false;
            }
        });
    }

    [TestCase("10.0.0.1", "9.9.9.9", "10.0.0.1")]
    [TestCase("10.0.0.2", "9.9.9.9, 1.2.3.4", "1.2.3.4")]
    [TestCase("::ffff:10.0.0.2", "1.2.3.4", "1.2.3.4")]
    [TestCase("10.0.0.2", "", "")]
    [TestCase("127.0.0.1", "1.2.3.4", "")]
    [TestCase("2001:db8:1:2:3::4", "", "20010DB800010002")]
    public void Address_of_a_player_is_told_only_by_the_named_proxy(string sender, string header, string address)
    {
        var context = new DefaultHttpContext { Connection = { RemoteIpAddress = IPAddress.Parse(sender) } };
        context.Request.Headers["X-Forwarded-For"] = header;
        Assert.That(new ClientAddresses(IPAddress.Parse("10.0.0.2")).Of(context.Request), Is.EqualTo(address));
    }

    [Test]
    public void Login_on_another_device_ends_the_first_session()
    {
        player.ExchangeKeys();
        string otp = (string)player.Ask("Auth/GuestRegister", ("nickname", "Aladdin"))["otp"]!;
        player.Login(otp);
        using var other = new Player(server);
        other.ExchangeKeys();
        // The same password is accepted a second time; the newer login wins and the older session
        // learns the reason through OtherDevice.
        other.Login(otp);
        Assert.That((player.Refusal("Game/SessionCheck"), other.Refusal("Game/SessionCheck")),
            Is.EqualTo((ErrorCode.OtherDevice, (ErrorCode)0)));
    }

    [Test]
    public void Password_expires_when_its_account_is_deleted_and_others_stay()
    {
        using var other = new Player(server);
        // Both passwords are fetched before anything is deleted, so the second one shows that
        // deletion touches only its own account.
        string[] passwords = [.. new[] { (player, "Aladdin"), (other, "Sindbad") }.Select(one =>
        {
            one.Item1.ExchangeKeys();
            return (string)one.Item1.Ask("Auth/GuestRegister", ("nickname", one.Item2))["otp"]!;
        })];
        player.Login(passwords[0]);
        player.Ask("Game/InitAccount");
        // InitAccount deletes the account, so a new key exchange is needed before the old password
        // can be tried in a fresh session.
        player.ExchangeKeys();
        Assert.That(((string?)player.Login(passwords[0])["E"], (string?)other.Login(passwords[1])["E"]),
            Is.EqualTo(($"{(int)ErrorCode.SessionLost}", (string?)null)));
    }

    [Test]
    public void Session_replaced_by_another_device_forgets_its_replies()
    {
        using var accounts = new AccountStore(null);
        var all = new ActiveSessions(accounts);
        Session first = all.Open(), second = all.Open(), sleeper = all.Open();
        // The number is the account that the session enters. Sessions one and two share account 1,
        // and the sleeper on account 2 shows that other sessions keep their stored replies.
        all.Enter(first, 1);
        all.Enter(sleeper, 2);
        foreach (var session in (Session[])[first, sleeper]) session.StoreReply("order", "reply");
        all.Enter(second, 1);
        Assert.That((first.FindReply("order"), sleeper.FindReply("order")), Is.EqualTo(((string?)null, "reply")));
    }

    [Test]
    public void Hero_upgrade_costs_gold_and_chips_and_is_refused_without_them()
    {
        var account = player.Register("Aladdin");
        // Takes a hero that the new account owns; Plan aims at it unless another id is passed.
        int hero = (int)account["hero_info"]![0]!["id"]!;
        (string, object)[] Plan(int rank, int tech, int? of = null) =>
            [("hero_id", of ?? hero), ("new_rank", rank), ("new_tech", tech)];

        var grown = player.Ask("Game/HeroUpgrade", Plan(3, 2));
        // Gold falls from 3000 to 2470 and chips from 20 to 11, while the two ball totals checked
        // next stay at 20 and 3.
        Assert.That(((int)grown["rank"]!, (int)grown["tech"]!, (int)grown["t_gold"]!, (int)grown["t_chip"]!),
            Is.EqualTo((3, 2, 3000 - 160 - 370, 20 - 9)));
        Assert.That(((int)grown["t_ball"]!, (int)grown["t_ball_super"]!), Is.EqualTo((20, 3)),
            "the reply contains all four totals");
        // The hero now has rank 3, so rank 20 is too dear, rank 2 would be a step back, 51 lies
        // beyond the highest rank and hero 9999 is not owned.
        Assert.That((player.Refusal("Game/HeroUpgrade", Plan(20, 2)), player.Refusal("Game/HeroUpgrade", Plan(2, 2)),
            player.Refusal("Game/HeroUpgrade", Plan(51, 2)), player.Refusal("Game/HeroUpgrade", Plan(2, 2, of: 9999))),
            Is.EqualTo((ErrorCode.TooLittleGold, ErrorCode.Unclear, ErrorCode.HeroFullyGrown, ErrorCode.HeroNotHere)));
        Assert.That(player.Refusal("Game/HeroOverclock", Plan(4, 2)), Is.EqualTo(ErrorCode.Unclear),
            "overclocking needs a fully grown hero");
    }

    [Test]
    public void Lineup_accepts_only_owned_heroes_and_is_stored()
    {
        // The order is reversed so that the reply has to follow the request and not the order in
        // which the account lists its heroes.
        var heroes = player.Register("Aladdin")["hero_info"]!.AsArray().Select(hero => (int)hero!["id"]!).Reverse()
            .ToArray();
        (string, object)[] Plan(string lineup, int pos) =>
            [("kind", 1), ("lineup", lineup), ("chain_attack", "0,0,0"), ("formation", "2,12,17,22,27"), ("pos", pos)];
        string five = string.Join(',', heroes);

        var set = player.Ask("Game/HeroSetLineup", Plan(five, 2));
        Assert.That(Enumerable.Range(1, 5).Select(place => (int)set[$"member{place}"]!), Is.EqualTo(heroes));
        // Refused are a lineup naming the same hero twice, one with a hero that is not owned, and
        // a position that has not been bought yet.
        Assert.That(
            (player.Refusal("Game/HeroSetLineup", Plan("1,1,0,0,0", 2)),
                player.Refusal("Game/HeroSetLineup", Plan("9999,0,0,0,0", 2)),
                player.Refusal("Game/HeroSetLineup", Plan(five, 4))),
            Is.EqualTo((ErrorCode.Unclear, ErrorCode.HeroNotHere, ErrorCode.Locked)));
        // A new account has three super balls, two fewer than the price.
        Assert.That(player.Refusal("Game/HeroLineUpBuy", ("kind", 1), ("pos", 4)),
            Is.EqualTo(ErrorCode.TooFewBallSuper), "the slot costs five super balls");

        using var again = new Player(server);
        again.ExchangeKeys();
        // Aladdin's stored formation must not show up in the login reply of a second account on
        // the same server.
        JsonNode known = again.Login((string)again.Ask("Auth/GuestRegister", ("nickname", "Sindbad"))["otp"]!);
        Assert.That((string)known["l_world"]!["formation"]![1]!, Is.EqualTo(LoginLineupInfo.FirstFormation),
            "each account has its own lineups");
    }

    [Test]
    public async Task Account_linked_to_a_platform_can_be_opened_on_another_device()
    {
        Assert.That(player.Register("Aladdin")["nickname"], Is.Not.Null);
        Assert.That(player.Refusal("Game/GuestToGoogle", ("token", "a")), Is.EqualTo(ErrorCode.NoService),
            "this server can't check tokens");
        await using var development = await GameServer.Start(development: true);
        using Player first = new(development, "here"), second = new(development, "there");
        first.Register("Aladdin");
        second.Register("Sindbad");
        // Linking the same token again to the same account is accepted, so a repeated request does
        // no harm.
        Assert.That(
            (first.Refusal("Game/GuestToGoogle", ("token", "a")), first.Refusal("Game/GuestToGoogle", ("token", "a"))),
            Is.EqualTo(((ErrorCode)0, (ErrorCode)0)));
        var refused = second.Ask("Game/GuestToGoogle", ("token", "a"));
        // "D" holds JSON inside a string and is parsed a second time. It names the account that
        // already owns the token.
        Assert.That(((string?)refused["E"], (string?)JsonNode.Parse((string)refused["D"]!)!["nickname"]),
            Is.EqualTo(($"{(int)ErrorCode.ProofOfAnother}", "Aladdin")));
        // The order matters: the two failed moves leave the device as it was, then the third hands
        // it over to Aladdin's account. Token "a" belongs to Google only, so the Facebook request
        // finds nothing.
        Assert.That(
            (second.Refusal("Game/GuestToMoveGoogle", ("token", "b")),
                second.Refusal("Game/GuestToMoveFacebook", ("access_token", "a")),
                second.Refusal("Game/GuestToMoveGoogle", ("token", "a")), second.Refusal("Auth/CheckAccount")),
            Is.EqualTo((ErrorCode.NoAccount, ErrorCode.NoAccount, (ErrorCode)0, ErrorCode.NoAccount)),
            "the old account leaves the device");
        // Token "a" is linked already, "c" creates an account, and "c" again is then taken. The
        // index keeps the nicknames different, so NameTaken can't hide the result.
        Assert.That(
            ((string[])["a", "c", "c"]).Select((token, i) =>
                second.Refusal("Auth/GoogleRegister", ("token", token), ("nickname", $"Sindbad{i}"))),
                Is.EqualTo((ErrorCode[])[ErrorCode.ProofOfAnother, 0, ErrorCode.ProofOfAnother]));
        // Platform logins send their token encrypted, which requires exchanged keys. Token "b" was
        // never linked, while "a" opens Aladdin's account from the second device.
        second.ExchangeKeys();
        Assert.That((string?)second.AskEncrypted("Auth/GoogleLogin", new { token = "b" })["E"],
            Is.EqualTo($"{(int)ErrorCode.NoAccount}"));
        Assert.That((string?)second.AskEncrypted("Auth/GoogleLogin", new { token = "a" })["bin"], Is.Not.Null);
    }
}
