/*
 * Runs the real game client against a real server with an account database of its own for each
 * test. A test changes something through the client, waits with Until or Answered for the reply,
 * and checks the values shown. SameAfterLogin then throws the client's data away, signs in again
 * and compares both states, which reveals any difference between the two sides. Where a new player
 * lacks the means, Give writes them into the database first, followed by a new sign-in. Other
 * tests cover late, quick, refused and empty replies.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Changes by the player are the same in game and server: the next login returns what the game showed before.
/// </summary>
public sealed class SessionTests : OnlineBed
{
    const LineupManager.KIND World = LineupManager.KIND.WORLD;

    static LineupManager Lineups => LineupManager.Instance;

    /// <summary>
    /// Looks the hero up anew at each use, so it is right after a new sign-in, but it also changes
    /// when the first place of the lineup does.
    /// </summary>
    static HeroData First => HeroData.GET(Lineups.GetLineupInfo(World)!.line_up[0])!;

    string accounts = "";
    GameServer server = null!;

    /// <summary>Starts a server with a database file that the test can change.</summary>
    [SetUp]
    public async Task Register()
    {
        // The database lies in the player data folder, and its path is kept because Give opens the
        // same file.
        accounts = Path.Combine(FileInOutput.Folder, "accounts.db");
        // The server must run before its address is known, and the address must be set before the
        // sign-in, which sends the first request. The server gets the test's time as its clock.
        server = await GameServer.Start(accounts: accounts, time: Time);
        ContentManager.SET_GAME_SERVER_URL(server.Address.AbsoluteUri);
        ContentManager.SET_SERVER_URL("GAME1");
        UIDataManager.Instance.Init();
        SignIn(() => GuestRegister.Request("Ada"));
    }

    [TearDown]
    public async Task Leave() => await server.DisposeAsync();

    [Test]
    public void New_player_has_complete_data()
    {
        // The client holds data for every hero unit there is, owned or not, so the count is
        // compared with the whole unit list.
        Assert.That(
            (UserData.Instance.Nickname, HeroData.COUNT(), First.IsOwn, First.Item != null,
                RecordManager.Instance.isLoginComplete),
                Is.EqualTo(
                    ("Ada", StageUnitScript.GET_LIST().Count(unit => unit.kind == Unit.KIND.HERO), true, true, true)));
        Assert.That(
            (UserData.Instance.Gold, UserData.Instance.GetStageNow(1),
                UserRecord.Instance.GetMaxSummonChallengeCount()), Is.EqualTo((UserData.Instance.Gold, 1, 5)));
        SameAfterLogin();
    }

    [Test]
    public void Hero_upgrade_is_paid_and_stored()
    {
        // Noted before the request, because the checks below compare the hero and the gold with
        // their former values.
        int gold = UserData.Instance.Gold, power = First.Power;
        Answered(told => First.RequestUpgrade(First.Rank + 1, First.Tech, told));
        Assert.That((First.Rank, First.Power > power, UserData.Instance.Gold < gold), Is.EqualTo((2, true, true)));
        SameAfterLogin();
    }

    [Test]
    public void Reply_updates_the_hero_even_if_the_player_has_left_the_view()
    {
        // The hero is held directly, because the test is about this object still being updated
        // after its scene is gone.
        var hero = First;
        bool told = false;
        // WhileAlive ties the callback to the current scene. The scene is destroyed before the
        // reply arrives, so the callback must be dropped while the hero still gets its new rank.
        hero.RequestUpgrade(2, 1, Loop.Scenes.Current.WhileAlive((bool _) => told = true));
        Loop.Scenes.Current.DestroyNow();
        Until(() => hero.Rank == 2, "the upgrade has arrived");
        Assert.That(told, Is.False, "the view no longer exists");
        // The refusal must come at once: there is no waiting between the request and the check.
        bool? again = null;
        hero.RequestUpgrade(3, 1, took => again = took);
        Assert.That(again, Is.False, "a second request is refused while the first is running");
    }

    [Test]
    public void Items_and_mods_can_be_exchanged()
    {
        // Takes the two best items of the kind that the hero wears, ordered by rank and then by
        // grade.
        var best = ItemScript.GET_LIST().Where(item => item.KindID == First.Item!.KindID)
            .OrderByDescending(item => (item.Rank, item.Grade)).Take(2).ToArray();
        int mod = ModScript.GET_LIST().First(mod => mod.Rank == UIDefine.RANK.NONE).ID;
        Give(
            $"$.Items', json('{{\"{best[0].ID}\":2,\"{best[^1].ID}\":2}}'), '$.Mods', json('{{\"{mod}\":3}}'), '$.Gold', 90000, '$.Chip', 9000");
        DiscardDataAndSignIn();
        // Of two copies of the best item, one is put on and one is left. Putting on the other item
        // returns it, so the count is 2 again. One of three mods is used, which leaves 2.
        Answered(told => First.RequestEquipItem(best[0].ID, told));
        Answered(told => First.RequestEquipItem(best[^1].ID, told));
        Answered(told => First.RequestEquipMod(0, mod, told));
        UserData.Instance.GetModCount(mod, out int left);
        UserData.Instance.GetItemCount(best[0].ID, out int kept);
        Assert.That((First.Item, First.ModID[0], left, kept), Is.EqualTo((best[^1], mod, 2, 2)),
            "the best items return to the inventory");
        SameAfterLogin();
    }

    [TestCase(UIDefine.RANK.LEGENDARY)]
    [TestCase(UIDefine.RANK.SUPER)]
    public void Replaced_item_of_the_highest_grade_returns_to_the_inventory(UIDefine.RANK rank)
    {
        var all = ItemScript.GET_LIST().Where(item => item.KindID == First.Item!.KindID).ToArray();
        // Grade 9 is checked for both ranks. The item that replaces it is a legendary one of a
        // lower grade, so the two always differ.
        var best = all.First(item => item.Rank == rank && item.Grade == 9);
        var other = all.First(item => item is { Rank: UIDefine.RANK.LEGENDARY, Grade: < 9 });
        Give($"$.Items', json('{{\"{best.ID}\":1,\"{other.ID}\":1}}'), '$.Gold', 90000");
        DiscardDataAndSignIn();
        // The only copy leaves the inventory here and must be back after the next request: from 1
        // to 0 and to 1 again.
        Answered(told => First.RequestEquipItem(best.ID, told));
        Answered(told => First.RequestEquipItem(other.ID, told));
        UserData.Instance.GetItemCount(best.ID, out int kept);
        Assert.That((First.Item, kept), Is.EqualTo((other, 1)));
        SameAfterLogin();
    }

    [Test]
    public void Overclock_succeeds_or_fails_equally_in_game_and_server()
    {
        // Raises rank and tech to 50, as the overclock below asks for rank 51 with tech unchanged.
        Give("$.Heroes[0].r', 50, '$.Heroes[0].t', 50, '$.Gold', 9000000");
        DiscardDataAndSignIn();
        int gold = UserData.Instance.Gold;
        // Both outcomes are valid, so Answered, which demands success, cannot be used. Null means
        // that no reply has come yet.
        bool? took = null;
        First.RequestOverclock(51, 50, answer => took = answer);
        Until(() => took != null, "the reply to the overclock");
        // Gold is spent either way. Success gives rank 51 and no failures; failure keeps rank 50
        // and counts one.
        Assert.That((First.Rank, UserRecord.Instance.OverclockFail, UserData.Instance.Gold < gold),
            Is.EqualTo(took == true ? (51, 0, true) : (50, 1, true)));
        SameAfterLogin();
    }

    [Test]
    public void Lineup_slot_can_be_bought_and_a_hero_sent_on_an_exploration()
    {
        var free = HeroData.GET_HERO_DATAS().First(hero => !hero.IsOwn);
        // The path '$.Heroes[#]' appends to the JSON array, so the account gains a hero and keeps
        // the others.
        Give($"$.BallSuper', 500, '$.Gold', 90000, '$.Heroes[#]', json('{{\"id\":{free.ID},\"r\":30,\"t\":30}}')");
        DiscardDataAndSignIn();
        // The two requests are sent without waiting in between, and the counter tells when both
        // have been answered.
        int answers = 0;
        Lineups.UnlockFormationSlot(World, 3, () => answers++);
        HeroExplorationStart.Request(free.ID, 8, 0, _ => answers++);
        Until(() => answers == 2, "both are answered");
        Assert.That(
            (Lineups.isOpenFormationSlot(World, 3), HeroData.GET(free.ID)!.IsWork(),
                HeroData.GET(free.ID)!.IsWorkEnd()), Is.EqualTo((true, true, false)));
        SameAfterLogin();
    }

    [Test]
    public void Delayed_reply_does_not_undo_the_end_of_a_march()
    {
        // The time request is sent first, then the end of a march is applied in the client before
        // the reply arrives. That reply carries records from before the march and must not replace
        // the 5.
        bool isAnswered = false;
        TimeUpdate.Request(_ => isAnswered = true);
        new ConquestExit { t_q = 5 }.Succeeded();
        Until(() => isAnswered, "the reply with the old records");
        // One more step before the check, so that an overwrite just after the callback would also
        // be seen.
        Loop.Advance(0.1f);
        Assert.That(UserRecord.Instance.TotalConquest, Is.EqualTo(5));
    }

    [Test]
    public void Quick_lineup_changes_are_all_stored()
    {
        int[] heroes = Lineups.GetLineupInfo(World)!.line_up;
        int answers = 0;
        // A hero who is already in the lineup swaps places. Slot 0 goes from 0 1 2 3 4 to 1 0 2 3
        // 4, then 1 0 3 2 4, then 4 0 3 2 1. A lost or reordered change would give another result.
        Lineups.SetLineup(World, 0, 0, heroes[1], () => answers++);
        Lineups.SetLineup(World, 0, 2, heroes[3], () => answers++);
        Lineups.SetLineup(World, 0, 0, heroes[4], () => answers++);
        // This change goes to another slot of the same kind and must not mix with the three above.
        Lineups.SetLineup(World, 1, 0, heroes[2], () => answers++);
        Until(() => answers == 4, "all are answered");
        Assert.That(Lineups.GetLineupInfo(World, 0)!.line_up,
            Is.EqualTo(new[] { heroes[4], heroes[0], heroes[3], heroes[2], heroes[1] }));
        Assert.That(Lineups.GetLineupInfo(World, 1)!.line_up,
            Is.EqualTo(new[] { heroes[2], heroes[1], heroes[0], heroes[3], heroes[4] }));

        Lineups.FormationSlotUse(World, 1, () => answers++);
        Until(() => answers == 5, "the slot is in use");
        SameAfterLogin();
    }

    [Test]
    public void Last_of_several_quick_choices_is_stored()
    {
        int answers = 0;
        // A request from another view. It delays the first of the following ones.
        HeroSetLineupPos.Request(World, 0, null);
        // The choices alternate, so a reply applied late or a request sent out of order would
        // leave slot 1 in use. Each call must be answered, including those overtaken by a later
        // one.
        foreach (int slot in (int[])[1, 2, 1, 2]) Lineups.FormationSlotUse(World, slot, () => answers++);
        Until(() => answers == 4, "all are answered");
        Assert.That(Lineups.GetUseFormationSlot(World), Is.EqualTo(2));
        SameAfterLogin();
    }

    [Test]
    public void Battle_waits_for_lineup_changes_and_a_refused_one_unlocks_the_map()
    {
        // Collects each call that locks or unlocks the map, in order: true when a start begins,
        // false when it has been refused.
        var map = new List<bool>();
        ILobby.Current = new MapLobby(map);
        GameMaster.Instance.SetSelectedStage(1);
        int stranger = HeroData.GET_HERO_DATAS().First(hero => !hero.IsOwn).ID;
        // The callback is for success only, so it must not run for a hero the player does not own.
        Lineups.SetLineup(World, 0, 0, stranger, Assert.Fail);
        // The start has to wait for the pending change. As that is refused, the map is locked and
        // unlocked again without a battle.
        GameMaster.Instance.SceneToWorld(isStart: true);
        Until(() => map.Count == 2, "the change was refused");

        // A new player has not reached the last stage, so this time the server refuses the battle
        // itself.
        GameMaster.Instance.SetSelectedStage(StageDataScript.GET_LIST()[^1].ID);
        GameMaster.Instance.SceneToWorld(isStart: true);
        Until(() => map.Count == 4, "the locked stage was refused");
        // No waiting here: the quick repetition is locked and unlocked within the call.
        GameMaster.Instance.SceneToWorld(isStart: true);
        Assert.That(map, Is.EqualTo(new[] { true, false, true, false, true, false }), "a second try is refused");

        // Lets time pass, so that the next start is not refused as a quick repetition.
        Seconds(5);
        GameMaster.Instance.SetSelectedStage(1);
        // A copy, so that the numbers stay as they were whatever the following changes do to the
        // lineup.
        int[] heroes = [.. Lineups.GetLineupInfo(World)!.line_up];
        int first = 0;
        // Reads the lineup at the moment the battle scene starts to load. By then both changes
        // below must be in, so the first place holds heroes[2].
        GameMaster.Instance.SceneLoadStarted += _ => first = Lineups.GetLineupInfo(World)!.line_up[0];
        Lineups.SetLineup(World, 0, 0, heroes[1], () => { });
        Lineups.SetLineup(World, 0, 0, heroes[2], () => { });
        GameMaster.Instance.SceneToWorld(isStart: true);
        Until(() => first != 0, "the battle is granted");
        Assert.That(first, Is.EqualTo(heroes[2]));
    }

    /// <summary>Sends every kind of request, except those that return the account itself.</summary>
    [Test]
    public async Task Empty_reply_changes_nothing()
    {
        await using var silent = new FakeServer { Reply = """{"E":"0"}""" };
        // Finds the requests by reflection, so a new subclass of HttpHandler is tested without
        // being added here. It needs exactly one public static method named Request, or the lookup
        // or the call fails.
        var requests = from type in Boot.Floors.SelectMany(floor => floor.GetTypes())
                       where type.IsSubclassOf(typeof(HttpHandler))
                           && !type.IsAbstract
                           && type.Name is not ("ReqKey" or "CheckAccount" or "GuestRegister" or "GuestLogin"
                               or "TestLogin" or "Login")
                       select type.GetMethod("Request")!;
        string before = State();
        foreach (var request in requests)
        {
            // A request is over when its agent is gone or when it has been sent a second time,
            // because the reply lacked required data. Agents still open are then destroyed, so
            // that they do not send again during the next request.
            int sent = silent.Requests.Count;
            request.Invoke(null, [.. request.GetParameters().Select(parameter => Sample(parameter.ParameterType))]);
            // The game requests a reply again that lacks required data.
            Until(() => Loop.Scenes.Get<HttpAgent>() == null || silent.Requests.Count > sent + 1,
                $"{request.DeclaringType}");
            while (Loop.Scenes.Get<HttpAgent>().OrNull() is { } open) open.Object.DestroyNow();
            Assert.That(State(), Is.EqualTo(before), $"{request.DeclaringType}");
        }

        // Makes a plausible argument for each parameter type. The order counts: strings and
        // delegates must be caught before the last branch, which needs a constructor without
        // parameters. An interface must be a generic collection, since it gets an empty array of
        // its type argument.
        static object? Sample(Type type) => type == typeof(int)
            ? First.ID
            : type == typeof(string)
                ? "1"
                : type.IsSubclassOf(typeof(Delegate))
                    ? null
                    : type.IsArray
                        ? Array.CreateInstance(type.GetElementType()!, 0)
                        : type.IsInterface
                            ? Array.CreateInstance(type.GetGenericArguments()[0], 0)
                            : Activator.CreateInstance(type);
    }

    [Test]
    public void Refused_request_changes_nothing()
    {
        var answers = new List<bool?>();
        int stranger = HeroData.GET_HERO_DATAS().First(hero => !hero.IsOwn).ID;
        // The item must be neither in the inventory nor worn by the hero, since a worn one may be
        // missing from the inventory.
        int weapon = ItemScript.GET_LIST()
            .First(item => !UserData.Instance.GetItemCount(item.ID, out _) && item != First.Item).ID;
        int mod = ModScript.GET_LIST().First(mod => !UserData.Instance.GetModCount(mod.ID, out _)).ID;
        Lineups.SetLineup(World, 0, 0, stranger, Assert.Fail);
        Lineups.UnlockFormationSlot(World, 4, Assert.Fail);
        First.RequestUpgrade(50, 1, took => answers.Add(took));
        // A refused overclock answers null, because false already means a paid attempt that
        // failed. The expected list therefore has one null among four times false.
        First.RequestOverclock(51, 50, took => answers.Add(took));
        First.RequestEquipItem(weapon, took => answers.Add(took));
        First.RequestEquipMod(0, mod, took => answers.Add(took));
        HeroExplorationStart.Request(stranger, 8, 0, reply => answers.Add(reply.IsSucceed()));
        // Each of the seven requests must show its own message. The list is emptied at every look,
        // as messages still on screen would otherwise be counted again.
        var events = new List<PopupMessage>();
        Until(() =>
        {
            events.Clear();
            Loop.Scenes.Root.CollectBelow(events);
            return events.Count == 7;
        }, "the player is told of each");
        // Compares without regard to order, as the replies may arrive in any sequence.
        Assert.That(answers, Is.EquivalentTo(new bool?[] { false, null, false, false, false }));
        SameAfterLogin();
    }

    /// <summary>Changes the account in the database, as rewards do.</summary>
    void Give(string changes)
    {
        // Without pooling the file is released as soon as the connection is disposed, which
        // matters because the server uses the same database.
        using var file = new SqliteConnection($"Data Source={accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        // The opening quote of the first path and the closing bracket of json_set are added here.
        // A caller therefore starts with $.Name', and ends with its last value. The client notices
        // nothing until it signs in again.
        command.CommandText = $"UPDATE account SET state = json_set(state, '{changes}), mark = ''";
        command.ExecuteNonQuery();
    }

    /// <summary>
    /// Runs a request, waits for its callback and demands success. Use it only where a refusal
    /// would be an error.
    /// </summary>
    void Answered(Action<Action<bool>> ask)
    {
        bool? answer = null;
        ask(took => answer = took);
        Until(() => answer != null, "the server answers");
        Assert.That(answer, Is.True);
    }

    void SameAfterLogin()
    {
        // The state must be taken before the data is discarded, as afterwards only the server's
        // version is left.
        string before = State();
        DiscardDataAndSignIn();
        Assert.That(State(), Is.EqualTo(before));
    }

    /// <summary>
    /// Writes the compared values as JSON, so that lists and nested objects are compared by content
    /// and a failure shows the differing text. A value missing here is not covered by
    /// SameAfterLogin or the tests for empty and refused requests.
    /// </summary>
    static string State()
    {
        var account = UserData.Instance;
        return LocalJson.Write(new object?[]
        {
            account.Nickname, UserRecord.Instance.OverclockFail, account.Gold, account.Chip, account.Ball,
            account.BallSuper, account.Exp, account.Banner,
            account.GetStageNow(1), UserRecord.Instance.TotalWorld, UserRecord.Instance.GetMaxSummonChallengeCount(),
            account.GetAllItems(),
            account.GetAllMods(), account.GetAllSprays(),
            HeroData.GET_HERO_DATAS().Where(hero => hero.IsOwn)
                .Select(hero => new { hero.ID, hero.Rank, hero.Tech, Item = hero.Item?.ID, hero.ModID, hero.Power }),
            Enumerable.Range(0, (int)LineupManager.KIND.MAX)
                .Select(kind =>
                    new { Used = Lineups.GetUseFormationSlot((LineupManager.KIND)kind),
                        Slots = Enumerable.Range(0, 5)
                            .Select(slot => Lineups.GetLineupInfo((LineupManager.KIND)kind, slot)) }),
            Enumerable.Range(0, HeroData.EXPLORATION_MAX).Select(HeroData.GET_EXPLORATION_HERO),
        });
    }

    /// <summary>
    /// Stands in for the lobby and notes only the locking of the map.
    /// </summary>
    sealed class MapLobby(List<bool> locks) : LobbyService
    {
        public override void LockWorldMap(bool isLocked) => locks.Add(isLocked);
    }
}
