/*
 * Plays conquests over the party connections of up to three players and checks what each of them
 * sees, pays and earns. Grown prepares an account, Come opens its connection, and a party comes
 * from ConquestCreate, ConquestJoin or an invitation. Until moves the clock until the room shows
 * what a test waits for, mostly a "left", the sign that the conquest has begun; then Fight sends
 * battle logs. Time passes through Pass, so bots, countdowns and deadlines depend on how far and
 * in what steps a test moves it. HangUp closes the connections that Come has collected.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>A conquest as each of its players receives it.</summary>
public sealed class ConquestPartyTests : ServerBed
{
    /// <summary>
    /// Price is what a party of rank 0 costs. Bridge and Colossal are the two places whose enemies
    /// FoesAt doesn't take from a stage, and whose won battles end with a 1 in the log.
    /// </summary>
    const int Price = 2000, Bridge = 3, Colossal = 4;

    /// <summary>
    /// Come adds each connection that it opens, and HangUp closes them after the test. Tests may
    /// close one earlier to play a lost connection.
    /// </summary>
    readonly List<TestConnection> ears = [];
    /// <summary>
    /// Goes into the length of each battle that Fight sends. Without it two logs could be equal,
    /// and the server counts a repeated log once.
    /// </summary>
    int fights;

    static string Refused => $"{(int)ErrorCode.OutOfEarshot}";

    /// <summary>
    /// The reward for ten victories in rank 0. Fewer victories earn as many tenths, so 4 of them
    /// bring Share * 4 / 10.
    /// </summary>
    int Share => Content.Economy.conquest.gold_by_rank[0];

    /// <summary>The reply to the last "ConquestLogin" or "ConquestJoin".</summary>
    JsonNode found = null!;

    [TearDown]
    public void HangUp()
    {
        ears.ForEach(ear => ear.Dispose());
        ears.Clear();
    }

    [Test]
    public async Task Single_player_gets_a_conquest_party_and_the_reward_of_a_whole_conquest()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        int gold = ReadAccount().Gold;
        int asked = 0;
        // A search is repeated each second until the reply contains a party. Until then it
        // contains only the gold, which must not change.
        while ((found = await Ask(me, "ConquestJoin", new { rank = 0 }))["info"] == null)
        {
            Assert.That((int)found["t_gold"]!, Is.EqualTo(gold), "searching costs nothing");
            Pass(1);
            asked++;
        }
        // The clock moves one second per request, so this is the time of the search in seconds.
        Assert.That(asked, Is.InRange(5, 20));
        // Grown gives 10,000 gold, so 8,000 are left after the price of 2,000.
        Assert.That(((int)found["c_gold"]!, ReadAccount().Gold), Is.EqualTo((Price, gold - Price)));

        await me.SendMessage("ConquestReady", new { ready = true });
        var room = await Until(me, room => room["left"] != null, 40);
        // Until asks once a second, so it sees the room in the second of the start, when all 1200
        // seconds remain.
        Assert.That((room["nickname"]!.AsArray().Count, (int)room["left"]!), Is.EqualTo((5, 1200)));
        // Logs count their time in hundredths of a second, and Fight claims about 12 seconds. Five
        // fights need about 60 seconds since the start, or the server would refuse them as
        // impossible.
        Pass(100);
        // The list "wins" holds one number for each place, beginning with place 1 at index 0.
        for (int i = 0; i < 5; i++) Assert.That((int)(await Fight(me, 1))["wins"]![0]!, Is.EqualTo(i + 1));
        Assert.That((string?)await Fight(me, 1), Is.EqualTo($"{(int)ErrorCode.Unclear}"),
            "the enemies of this place are defeated already");
        // Small steps let the timers of the bots fire again and again. Their messages are read
        // only afterwards.
        for (int i = 0; i < 300; i++) Pass(1);
        foreach (string told in (string[])["ConquestRecord", "ConquestSignal"])
            Assert.That(room["nickname"]!.AsArray().Select(name => (string?)name),
                Does.Contain((string?)(await me.Receive(told))["nickname"]), "the bots of the party fight, too");
        // Five more victories at the second place complete the ten that earn the whole share.
        for (int i = 0; i < 5; i++) await Fight(me, 2);
        var known = ReadAccount().Records;
        Assert.That((known.TotalConquestKill, known.TotalConquestMission, known.FellowshipConquestCompetitionExp),
            Is.EqualTo((5 * (FoesAt(1).Length + FoesAt(2).Length), 2, 10)),
            "victories raise the fellowship");
        // 400 seconds have passed before, so this goes well beyond the end at 1200.
        Pass(1200);
        var end = await Ask(me, "ConquestExit", new { });
        Assert.That(((int)end["r_gold"]!, (int)end["won"]!, (int)end["t_q"]!, (int)end["t_q_w"]!, (int)end["t_q_r"]!),
            Is.EqualTo((Share, 10, 1, 1, 1)));
        // The first exit has paid. Asking again must bring nothing.
        Assert.That((int)(await Ask(me, "ConquestExit", new { }))["r_gold"]!, Is.Zero);
        Assert.That(ReadAccount().Gold, Is.EqualTo(gold - Price + Share));
    }

    [Test]
    public async Task Conquest_defeats_cost_action_points_that_gold_restores_and_impossible_fights_are_refused()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        // The room exists but the conquest has not begun, so even a signal is refused.
        Assert.That((string?)await Ask(me, "ConquestSignal", new { place = 1, signal = 1 }),
            Is.EqualTo($"{(int)ErrorCode.Unclear}"), "nobody fights yet");
        await Until(me, room => room["left"] != null, 60);
        // The battle claims 30 seconds, but the conquest has only just begun.
        Assert.That((string?)await Tell(me, 1, FoesAt(1), Falls(FoesAt(1).Length) + "0,3000,run,13&0:"),
            Is.EqualTo($"{(int)ErrorCode.Unclear}"), "the battle is longer than the time since the start");
        // Gives room for all later fights, so that each refusal below has the reason which its
        // message names and not the lack of time.
        Pass(600);
        Assert.That((string?)await Tell(me, 1, [1003], Falls(1) + "0,3000,run,13&0:"),
            Is.EqualTo($"{(int)ErrorCode.Unclear}"), "the log must contain all enemies");
        // Written without Log, because Log takes the whole lineup of the account. This one has
        // only four of the five heroes and is correct otherwise.
        string four = CompressedText.Pack(
            BattleLogText.WriteBattle(ReadAccount().GetLineup(LineupKind.Conquest).Take(4), FoesAt(1),
                Falls(FoesAt(1).Length) + "0,3000,run,13&0:"));
        Assert.That((string?)await Ask(me, "ConquestFight", new { place = 1, result = four }),
            Is.EqualTo($"{(int)ErrorCode.Unclear}"), "another lineup");
        await Fight(me, 1);
        // In a log the heroes have the positions 0 to 4 and the enemies those from 5 on. Here
        // position 0 falls and no enemy does, so the fight is lost with one death.
        string lost = Log([1003], "0,3000,0,11:");
        // Sends the identical log twice. The first defeat leaves two action points, and the
        // repetition must not take another.
        for (int i = 0; i < 2; i++)
            Assert.That((int)(await Ask(me, "ConquestFight", new { place = 1, result = lost }))["feet"]!, Is.EqualTo(2),
                "a repeated log counts once");
        // The lengths 2001 and 2000 make two different logs, so both defeats count and the points
        // fall to 1 and then to 0.
        for (int left = 1; left >= 0; left--)
            Assert.That((int)(await Tell(me, 1, [1003], $"0,{2000 + left},0,11:"))["feet"]!, Is.EqualTo(left));
        Assert.That((string?)await Fight(me, 1), Is.EqualTo($"{(int)ErrorCode.Unclear}"),
            "a fight needs an action point");
        // Four lost logs were sent, but one was a repetition.
        Assert.That(ReadAccount().Records.TotalConquestDeath, Is.EqualTo(3), "one death in each defeat");

        // Of 10,000 gold 2,000 went to the party. The rest costs 50,000, as the change from 60,000
        // to 10,000 below shows.
        Assert.That((string?)await Ask(me, "ConquestRest", new { }), Is.EqualTo($"{(int)ErrorCode.TooLittleGold}"));
        using (var store = new AccountStore(Path))
            store.RunTransaction(() => store.ByNickname("aladdin")!.Gold = 60_000);
        var rested = await Ask(me, "ConquestRest", new { });
        Assert.That(((int)rested["feet"]!, (int)rested["t_gold"]!), Is.EqualTo((5, 10_000)));
        // Leaves before the end with the single victory from above, which is worth a tenth.
        var end = await Ask(me, "ConquestExit", new { });
        Assert.That(((int)end["r_gold"]!, (int)end["won"]!, (int)end["t_q_r"]!), Is.EqualTo((Share / 10, 1, 0)),
            "who leaves gets the reward for completed fights");
    }

    [Test]
    public async Task Fight_of_a_conquest_counts_although_the_clock_was_set_back()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        await Until(me, room => room["left"] != null, 60);
        Pass(100);
        // 100 seconds have passed since the start, so the clock now shows a time 200 seconds
        // before it. The fight must count all the same.
        Time.Off = TimeSpan.FromMinutes(-5);
        Assert.That((int)(await Fight(me, 1))["wins"]![0]!, Is.EqualTo(1));
    }

    [Test]
    public async Task Price_of_a_conquest_that_never_began_does_not_count_as_spent()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        var today = DateOnly.FromDateTime(Time.GetUtcNow().UtcDateTime);
        // What a player spends is counted for this event, so it has to run on the day of the test.
        Change(account => account.Events.Running = [new(EVENT_KIND.JOE_TRADE, today, today.AddDays(1))]);
        // The second round shows that leaving has cleared the amount completely and that a new
        // party is counted afresh.
        for (int i = 0; i < 2; i++)
        {
            await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
            Assert.That(ReadAccount().Events.JoeTrade.Spent, Is.EqualTo(Price));
            await Ask(me, "ConquestExit", new { });
            Assert.That(ReadAccount().Events.JoeTrade.Spent, Is.Zero);
        }
    }

    /// <param name="left">Health that the boss has after a lost fight.</param>
    [TestCase(1, 7, "", 8, "")]
    [TestCase(Bridge, 4, "", 5, "")]
    [TestCase(Colossal, 2, "", 3, "")]
    [TestCase(Colossal, 2, "99,1,0", 2, "20,190000,0")]
    public async Task Fight_of_a_conquest_takes_as_long_as_others_of_its_kind(int place, int tooShort, string tooMuch,
        int seconds, string left)
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        await Until(me, room => room["left"] != null, 60);
        Pass(600);
        // In the first three cases the battle is too short. In the last one both logs take 2
        // seconds, and only the health claimed for the boss makes the difference.
        Assert.That((string?)await End(tooShort, tooMuch), Is.EqualTo($"{(int)ErrorCode.Unclear}"));
        // A refusal would be a plain value with the error code. An object means that the fight was
        // accepted.
        Assert.That(await End(seconds, left), Is.TypeOf<JsonObject>());
        ServerLog.Clear();

        Task<JsonNode> End(int length, string health)
        {
            int[] foes = FoesAt(place);
            // A length of 8 seconds is written as 800. The last number is 1 only for a won battle
            // at one of the two special places.
            string end = $"0,{100 * length},run,13&{(health == "" && place is Bridge or Colossal ? 1 : 0)}:";
            // Falls lets the enemies die at 5 seconds, which would be after the end of a battle of
            // 2 or 3 seconds, so the deaths are moved to 1 second. A lost fight contains no deaths
            // of enemies.
            string log = Log(foes, health == "" ? Falls(foes.Length).Replace(",500,", ",100,") + end : end);
            return health == ""
                ? Ask(me, "ConquestFight", new { place, result = log })
                : Ask(me, "ConquestFight", new { place, result = log, left = health });
        }
    }

    [Test]
    public async Task Three_players_of_a_conquest_each_get_their_own_reward()
    {
        // Each further player needs a device name of his own and shares the clock of the test.
        using var second = new Player(Server, "there") { Time = Time };
        using var third = new Player(Server, "elsewhere") { Time = Time };
        second.Register("Momo");
        third.Register("Uta");
        // Must come before the invitations, since a player outside the clan is refused.
        JoinClan(second, third);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(second.SignIn(Grown(second, "momo")));
        var uta = await Come(third.SignIn(Grown(third, "uta")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        // Waits for each invitation to arrive before it is accepted, and for the reply to the
        // acceptance before the guest declares himself ready.
        foreach (var (guest, name) in new[] { (momo, "Momo"), (uta, "Uta") })
        {
            await me.SendMessage("ConquestInvite", new { nickname = name });
            await guest.Receive("ConquestInvite");
            await Ask(guest, "ConquestInviteJoin", new { nickname = "Aladdin" });
            await guest.SendMessage("ConquestReady", new { ready = true });
        }
        await Until(me, room => room["left"] != null, 60);
        Pass(300);

        // Wins one fight at each of six places, about 72 of the 300 seconds. These are the
        // leader's own victories, and the reward of the others must not depend on them.
        for (int place = 1; place <= 6; place++)
            Assert.That((int)(await Fight(me, place))["wins"]![place - 1]!, Is.EqualTo(1), $"place {place}");
        // The signal contains no name. The others must hear whose it is.
        await momo.SendMessage("ConquestSignal", new { place = 2, signal = 2 });
        foreach (var other in new[] { me, uta })
            Assert.That((string?)(await other.Receive("ConquestSignal"))["nickname"], Is.EqualTo("Momo"));
        // The log has to show Momo's lineup, because it is compared with the account that sends
        // it.
        await Fight(momo, 2, "momo");
        await Fight(momo, 2, "momo");
        // Two of ten victories are a fifth of the share.
        var left = await Ask(momo, "ConquestExit", new { });
        Assert.That(((int)left["won"]!, (int)left["r_gold"]!), Is.EqualTo((2, Share / 5)));

        int gold = ReadAccount().Gold;
        // Cuts the leader off in the middle of the conquest. He comes back after 100 seconds and
        // wins his seventh fight, so his earlier six must have been kept.
        me.Dispose();
        Pass(100);
        me = await Come(Player.SignIn(ReadAccount().Guest));
        await Fight(me, 2);
        me.Dispose();
        // 300, 100 and 1000 seconds add up to more than 1200: the conquest ends while he is away.
        Pass(1000);
        var sat = await Ask(uta, "ConquestExit", new { });
        Assert.That(((int)sat["won"]!, (int)sat["r_gold"]!, (int)sat["t_q_r"]!), Is.EqualTo((0, 0, 0)),
            "a player who never fought gets no reward");
        // The login pays the reward of seven tenths. A second login must show the same gold, and
        // the mail must contain a single letter about it.
        for (int i = 0; i < 2; i++)
            Assert.That((int)Player.SignIn(ReadAccount().Guest)["gold"]!, Is.EqualTo(gold + Share * 7 / 10));
        Assert.That(ReadMail().Count(letter => letter.contents == $"7,{Share * 7 / 10}"), Is.EqualTo(1));
    }

    [Test]
    public async Task Only_the_leader_can_expel_and_the_price_is_returned_before_the_start()
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        JoinClan(other);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(other.SignIn(Grown(other, "momo")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        // The party is private and nobody has called him, so naming its leader isn't enough to get
        // in.
        Assert.That((string?)await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" }),
            Is.EqualTo($"{(int)ErrorCode.ConquestHasStarted}"), "he wasn't invited");
        await me.SendMessage("ConquestInvite", new { nickname = "Momo" });
        Assert.That((string?)(await momo.Receive("ConquestInvite"))["sender"], Is.EqualTo("Aladdin"));
        await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" });
        // Momo is only a guest yet. The same request works below, once the leader has handed the
        // office to him.
        Assert.That((string?)await Ask(momo, "ConquestExile", new { nickname = "Aladdin" }),
            Is.EqualTo($"{(int)ErrorCode.NotYourOffice}"));
        int gold = ReadAccount().Gold;
        await me.SendMessage("ConquestMandate", new { nickname = "Momo" });
        // Waits for the change of office. Before it Momo's request would be refused.
        await momo.Receive("ConquestMandate");
        await momo.SendMessage("ConquestExile", new { nickname = "Aladdin" });
        // Other messages of this name can arrive first. Only the one with "exile" tells the player
        // that he himself was expelled.
        while ((await me.Receive("ConquestExile"))["exile"] == null) { }
        // The conquest has not begun, so the expelled player gets the price back, and the gold is
        // as it was before the party.
        var end = await Ask(me, "ConquestExit", new { });
        Assert.That(((int)end["r_gold"]!, (int)end["t_gold"]!, ReadAccount().Gold),
            Is.EqualTo((Price, gold + Price, gold + Price)));
    }

    /// <summary>
    /// Momo was invited and has joined. After the expulsion he tries the same invitation again,
    /// which must not bring him back.
    /// </summary>
    [Test]
    public async Task Invitation_is_void_after_the_guest_was_expelled()
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        JoinClan(other);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(other.SignIn(Grown(other, "momo")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        await me.SendMessage("ConquestInvite", new { nickname = "Momo" });
        await momo.Receive("ConquestInvite");
        await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" });
        await me.SendMessage("ConquestExile", new { nickname = "Momo" });
        while ((await momo.Receive("ConquestExile"))["exile"] == null) { }
        // Compares the reply as text. A cast to string would throw if a party came back as an
        // object, while this shows what was received instead.
        Assert.That($"{await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" })}",
            Is.EqualTo($"{(int)ErrorCode.ConquestHasStarted}"));
    }

    [Test]
    public async Task Party_search_prefers_other_players_to_bots()
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(other.SignIn(Grown(other, "momo")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        // Opens the private party afterwards, since Momo belongs to no clan of the leader. The
        // reply is awaited so that his search begins after the change.
        await me.SendMessage("ConquestSecret", new { secret = false });
        await me.Receive("ConquestSecret");
        while ((found = await Ask(momo, "ConquestJoin", new { rank = 0 }))["info"] == null) Pass(1);
        Assert.That(found["info"]!["nickname"]!.AsArray().Select(name => (string?)name),
            Does.Contain("Aladdin").And.Contain("Momo"));
        // The leader leaves his own party, and the next in line takes over.
        await me.SendMessage("ConquestExit", new { });
        await me.Receive("ConquestExit");
        // ConquestCreate from a player who has a party returns that party. This is how the tests
        // look at a room without changing it.
        Assert.That((string?)(await Ask(momo, "ConquestCreate", new { rank = 0, secret = false }))["info"]!["master"],
            Is.Not.EqualTo("Aladdin"));
    }

    [TestCase(true)]
    [TestCase(false)]
    public async Task Party_search_prefers_the_own_clan_even_if_its_party_is_private(bool isSecret)
    {
        using Player second = new(Server, "there") { Time = Time }, third = new(Server, "elsewhere") { Time = Time };
        second.Register("Momo");
        third.Register("Uta");
        // Taken before the clan is founded, so the player has gold for it.
        string own = Grown(Player);
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        var me = await Come(Player.SignIn(own));
        var momo = await Come(second.SignIn(Grown(second, "momo")));
        var uta = await Come(third.SignIn(Grown(third, "uta")));
        second.Ask("Game/ClanJoin", ("seq", second.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!));
        // The party of the stranger is public and was founded first, so neither openness nor age
        // can be why the search chooses the other one.
        await Ask(uta, "ConquestCreate", new { rank = 0, secret = false });
        await Ask(me, "ConquestCreate", new { rank = 0, secret = isSecret });
        while ((found = await Ask(momo, "ConquestJoin", new { rank = 0 }))["info"] == null) Pass(1);
        Assert.That((string?)found["info"]!["master"], Is.EqualTo("Aladdin"));
        // The list contains clan members who could still be invited. Both members are here
        // already, and Uta belongs to no clan.
        Assert.That(found["info"]!["guests"]!.AsArray(), Is.Empty, "all members of the clan are in a party");
    }

    /// <summary>
    /// Searches with the same player four times, leaving his party in between: in a higher class,
    /// in the own class, after an expulsion and after a new invitation.
    /// </summary>
    [Test]
    public async Task Party_search_leads_to_no_other_class_and_not_back_to_a_party_that_has_expelled_the_player()
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        string own = Grown(Player);
        JoinClan(other);
        string guest = Grown(other, "momo");
        // Makes Momo fit for class 1, which asks for heroes of 20 and for the class to be open.
        // The gold covers the price of several parties.
        using (var store = new AccountStore(Path))
            store.RunTransaction(() =>
            {
                var momo = store.ByNickname("momo")!;
                momo.Heroes.ForEach(hero => (hero.r, hero.t) = (20, 20));
                return (momo.Gold, momo.Records.TotalConquestRank) = (100_000, 1);
            });
        var (me, sought) = (await Come(Player.SignIn(own)), await Come(other.SignIn(guest)));
        // Only bots of the clan join this party, so there is still room for the guest.
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        // He shares the clan with Aladdin and could afford either class, so only the class keeps
        // the two apart.
        Assert.That(await Found(rank: 1), Is.Not.EqualTo("Aladdin"));
        await Ask(sought, "ConquestExit", new { });
        Assert.That(await Found(rank: 0), Is.EqualTo("Aladdin"));
        await me.SendMessage("ConquestExile", new { nickname = "Momo" });
        // The search must not begin before the expulsion has reached him.
        while ((await sought.Receive("ConquestExile"))["exile"] == null) { }
        Assert.That(await Found(rank: 0), Is.Not.EqualTo("Aladdin"));
        await Ask(sought, "ConquestExit", new { });
        await me.SendMessage("ConquestInvite", new { nickname = "Momo" });
        await sought.Receive("ConquestInvite");
        Assert.That(await Found(rank: 0), Is.EqualTo("Aladdin"), "a later invitation counts more");

        // Searches until a party is found and returns the name of its leader. The reply stays in
        // the field found.
        async Task<string?> Found(int rank)
        {
            while ((found = await Ask(sought, "ConquestJoin", new { rank }))["info"] == null) Pass(1);
            return (string?)found["info"]!["master"];
        }
    }

    [Test]
    public async Task Failed_conquest_invitation_returns_the_reason()
    {
        using Player second = new(Server, "there") { Time = Time }, third = new(Server, "elsewhere") { Time = Time };
        second.Register("Momo");
        third.Register("Uta");
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(second.SignIn(Grown(second, "momo")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        // Gives Momo a party of his own, so that he can't be called to another.
        await Ask(momo, "ConquestCreate", new { rank = 0, secret = true });
        // Momo already has a party, Uta has neither a connection nor a common clan, and nobody has
        // the third name. Each must be told apart by its error.
        foreach (var (nickname, why) in new[] { ("Momo", ErrorCode.AtAnotherFire), ("Uta", ErrorCode.OutOfEarshot),
            ("Nobody", ErrorCode.NobodyFound) })
            Assert.That((string?)await Ask(me, "ConquestInvite", new { nickname }), Is.EqualTo($"{(int)why}"),
                nickname);
        var full = await Until(me, room => room["nickname"]!.AsArray().Count == 5, 60);
        // Bots have no connection, but the room must show them as present like players.
        Assert.That(full["connect"]!.AsArray().Select(isHere => (bool)isHere!), Is.All.True);
        Assert.That((string?)await Ask(me, "ConquestInvite", new { nickname = Content.Bots.All[0].nickname }),
            Is.EqualTo($"{(int)ErrorCode.ConquestIsFull}"), "no bot makes room for another one");
        // When the conquest has begun this is the reason given, before the full party or the
        // absent guest is considered.
        await Until(me, room => room["left"] != null, 60);
        Assert.That((string?)await Ask(me, "ConquestInvite", new { nickname = "Uta" }),
            Is.EqualTo($"{(int)ErrorCode.ConquestHasStarted}"));
    }

    [Test]
    public async Task Only_strong_members_of_the_clan_who_have_not_muted_the_sender_can_be_invited()
    {
        using Player second = new(Server, "there") { Time = Time }, third = new(Server, "elsewhere") { Time = Time };
        second.Register("Momo");
        third.Register("Uta");
        // The id of the account as it is, without Grown, so the heroes are still too weak for an
        // invitation.
        string weak = (string)second.Ask("Auth/CheckAccount")["id"]!;
        JoinClan(second);
        var me = await Come(Player.SignIn(Grown(Player)));
        await Come(second.SignIn(weak));
        await Come(third.SignIn(Grown(third, "uta")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        // Both have an open party connection. Uta lacks the clan, Momo the strength.
        Assert.That((await Invite("Uta"), await Invite("Momo")), Is.EqualTo((Refused, Refused)),
            "a stranger, weak heroes");
        // Signs in again after Grown. The same request that was refused above now goes through, so
        // the strength made the difference.
        var login = second.SignIn(Grown(second, "momo"));
        var momo = await Come(login);
        await me.SendMessage("ConquestInvite", new { nickname = "Momo" });
        Assert.That((string?)(await momo.Receive("ConquestInvite"))["sender"], Is.EqualTo("Aladdin"));
        // Ends the open invitation, so that the refusal after the muting can't come from it.
        await Decline(momo);
        // Muting is a message of the chat, so it needs a second connection with the same login.
        // The name is written in small letters and must still be recognised.
        using var chat = await TestConnection.Open(login);
        await Ask(chat, "NormalChatReport", new { nickname = "aladdin", time = 0 });
        Assert.That(await Invite("Momo"), Is.EqualTo(Refused), "he has muted the sender");

        async Task<string?> Invite(string nickname) => (string?)await Ask(me, "ConquestInvite", new { nickname });
    }

    [Test]
    public async Task Guest_joins_the_party_that_has_invited_him_also_when_the_sender_has_left_it()
    {
        using Player second = new(Server, "there") { Time = Time }, third = new(Server, "elsewhere") { Time = Time };
        second.Register("Momo");
        third.Register("Uta");
        JoinClan(second, third);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(second.SignIn(Grown(second, "momo")));
        var uta = await Come(third.SignIn(Grown(third, "uta")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        foreach (var (guest, name) in new[] { (momo, "Momo"), (uta, "Uta") })
        {
            await me.SendMessage("ConquestInvite", new { nickname = name });
            await guest.Receive("ConquestInvite");
            // Uta leaves his invitation unanswered, while Momo stays behind and keeps the first
            // party alive.
            if (guest == momo) await Ask(guest, "ConquestInviteJoin", new { nickname = "Aladdin" });
        }
        // The sender founds a second party. Uta's answer names only the sender, so the server must
        // remember which party the invitation was for.
        await Ask(me, "ConquestExit", new { });
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        Assert.That((string?)(await Ask(uta, "ConquestInviteJoin", new { nickname = "Aladdin" }))["info"]!["master"],
            Is.EqualTo("Momo"));
    }

    [TestCase(false)]
    [TestCase(true)]
    public async Task Simulated_players_keep_a_place_for_a_friend_for_a_minute_and_until_his_invitation_ends(
        bool isDeclined)
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        Player.SignIn(Grown(Player));
        JoinClan(other);
        var me = await Come(Player.SignIn(ReadAccount().Guest));
        var momo = await Come(other.SignIn(Grown(other, "momo")));
        // Keeps the room as it was at its beginning, to compare its guests with those of the full
        // party.
        var empty = (await Ask(me, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
        // In this case a first invitation is declined at once. The place must stay free all the
        // same, because the leader may ask again.
        if (isDeclined)
        {
            await Invite();
            await Decline(momo);
        }
        // After 55 seconds only four of five places are taken. Within the next 10 seconds, when
        // the minute is over, a bot takes the last.
        Assert.That(await SizeAfter(55), Is.EqualTo(4), "the leader can still invite the friend, also again");
        var full = await Until(me, room => room["nickname"]!.AsArray().Count == 5, 10);
        foreach (var room in new[] { empty, full })
            Assert.That(room["guests"]!.AsArray().Select(name => (string?)name), Is.EqualTo(["Momo"]));
        // The party is full now. An invitation still works, because a bot gives up its place for a
        // friend: SizeAfter counts four again below.
        await Invite();
        // A declined invitation holds nothing back, so the party sets out soon and the rest of the
        // test doesn't apply.
        if (isDeclined)
        {
            await Decline(momo);
            await Until(me, room => room["left"] != null, 30);
            return;
        }
        // The open invitation keeps the place free and the party waiting for at least 50 seconds.
        Assert.That(await SizeAfter(50), Is.EqualTo(4));
        await Until(me, room => room["left"] != null, 60);
        // The unanswered guest is told that his invitation has ended, and a late acceptance is
        // refused.
        Assert.That((bool)(await momo.Receive("ConquestInvite"))["isOver"]!);
        Assert.That((string?)await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" }),
            Is.EqualTo($"{(int)ErrorCode.ConquestHasStarted}"));

        // A new invitation has no "isOver", which sets it apart from the later message that ends
        // it.
        async Task Invite()
        {
            await me.SendMessage("ConquestInvite", new { nickname = "Momo" });
            Assert.That((bool?)(await momo.Receive("ConquestInvite"))["isOver"], Is.Null);
        }

        // Lets the time pass second by second and counts the members. It also fails if the
        // conquest has begun in the meantime.
        async Task<int> SizeAfter(int seconds)
        {
            for (int i = 0; i < seconds; i++) Pass(1);
            var room = (await Ask(me, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
            Assert.That(room["left"], Is.Null, "nobody sets out");
            return room["nickname"]!.AsArray().Count;
        }
    }

    [Test]
    public async Task Conquest_begins_only_after_an_invited_friend_has_answered()
    {
        using Player second = new(Server, "there") { Time = Time }, third = new(Server, "elsewhere") { Time = Time };
        second.Register("Momo");
        third.Register("Uta");
        JoinClan(second, third);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(second.SignIn(Grown(second, "momo")));
        var uta = await Come(third.SignIn(Grown(third, "uta")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        await me.SendMessage("ConquestInvite", new { nickname = "Momo" });
        await momo.Receive("ConquestInvite");
        await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" });
        // Inviting the same guest twice must leave one entry in the list of those who were asked,
        // as the comparison with a single name shows.
        for (int i = 0; i < 2; i++)
        {
            await me.SendMessage("ConquestInvite", new { nickname = "Uta" });
            await uta.Receive("ConquestInvite");
        }
        await momo.SendMessage("ConquestReady", new { ready = true });
        await momo.Receive("ConquestReady");
        // Long enough for a party whose members are ready to set out, if the open invitation
        // didn't hold it back.
        for (int i = 0; i < 50; i++) Pass(1);
        var room = (await Ask(me, "ConquestCreate", new { rank = 0, secret = true }))["info"]!;
        Assert.That((room["left"], room["asked"]!.ToJsonString()), Is.EqualTo(((JsonNode?)null, """["Uta"]""")));
        // The answer frees the party even though it is a refusal. The members hear who has
        // declined, and the start follows within 30 seconds.
        await Decline(uta);
        Assert.That((string?)(await momo.Receive("ConquestInviteDecline"))["nickname"], Is.EqualTo("Uta"));
        await Until(me, here => here["left"] != null, 30);
    }

    [Test]
    public async Task Party_of_friends_leaves_its_members_a_minute_to_invite_another_one()
    {
        using Player second = new(Server, "there") { Time = Time }, third = new(Server, "elsewhere") { Time = Time };
        second.Register("Momo");
        third.Register("Uta");
        JoinClan(second, third);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(second.SignIn(Grown(second, "momo")));
        // Uta is connected, strong enough and in the clan, but isn't invited. That she could be is
        // the reason for the waiting.
        await Come(third.SignIn(Grown(third, "uta")));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        await me.SendMessage("ConquestInvite", new { nickname = "Momo" });
        await momo.Receive("ConquestInvite");
        await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" });
        await Ask(momo, "ConquestReady", new { ready = true });
        // 50 seconds are within the minute, so the room still waits. The 20 seconds below reach
        // beyond it, and the conquest begins without her.
        for (int i = 0; i < 50; i++) Pass(1);
        var room = (await Ask(me, "ConquestCreate", new { rank = 0, secret = true }))["info"]!;
        Assert.That((room["left"], (bool)room["waits"]!), Is.EqualTo(((JsonNode?)null, true)),
            "Uta can still be invited");
        Assert.That((bool)(await Until(me, here => here["left"] != null, 20))["waits"]!, Is.False);
    }

    [TestCase(false, 6)]
    [TestCase(true, 6)]
    [TestCase(true, 0)]
    public async Task Disconnected_player_returns_to_the_conquest_or_gets_the_reward(bool isOver, int won)
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        int gold = ReadAccount().Gold;
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        await Until(me, room => room["left"] != null, 60);
        // Six victories of about 12 seconds and the lost fight of 25 make about 97 seconds, which
        // just fit into these 100.
        Pass(100);
        // A place counts five victories, so the sixth fight must go to the next one.
        for (int i = 0; i < won; i++) await (i < 5 ? Fight(me, 1) : Fight(me, 2));
        // A lost fight against the boss, with the health that it has left. This must be remembered
        // along with the victories.
        await Ask(me, "ConquestFight",
            new { place = Colossal, result = Log([1003], "0,2500,0,11:"), left = "40,1200,0" });
        // During the conquest nothing is paid yet. Afterwards six victories give six tenths, and
        // none give nothing.
        int share = isOver ? Share * won / 10 : 0, opened = isOver && won > 0 ? 1 : 0;
        // Restarts the server, so the party and its fights can only come from what was stored.
        Player.Dispose();
        await Server.DisposeAsync();
        await StartServer();
        // Together with the 100 seconds before, 1400 have passed in one case, more than 1200 and
        // the two minutes. In the other case it is 200, which leaves 1000.
        Pass(isOver ? 1300 : 100); // The place is kept for two minutes after the end.
        var login = Player.SignIn(ReadAccount().Guest);
        Assert.That(((int)login["gold"]!, (int)login["record_info"]!["t_q_r"]!),
            Is.EqualTo((gold - Price + share, opened)));
        if (isOver)
            Assert.That(ReadMail()[^1].contents, Is.EqualTo($"{won},{share}"),
                "the letter contains victories and reward");
        // Come stores the reply to ConquestLogin in found, where the health of the bosses is
        // listed by place.
        me = await Come(login);
        Assert.That(found["left"]?[Colossal - 1]!.ToJsonString(), Is.EqualTo(isOver ? null : "[40,1200,0]"),
            "the boss keeps its wounds");
        // Returns the running party, or founds a new one if the conquest is over. Only the new one
        // costs the price once more.
        var room = (await Ask(me, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
        Assert.That((int?)room["left"], isOver ? Is.Null : Is.InRange(950, 1000));
        Assert.That(ReadAccount().Gold, Is.EqualTo(gold - Price + (isOver ? share - Price : 0)),
            "returning to the conquest costs nothing");
    }

    [Test]
    public async Task Bots_go_on_fighting_when_the_only_player_of_a_conquest_returns()
    {
        var login = Player.SignIn(Grown(Player));
        // The connection closes at the end of this block, and with it the only player is gone.
        using (var first = await Come(login))
        {
            await Ask(first, "ConquestCreate", new { rank = 0, secret = false });
            await Until(first, room => room["left"] != null, 60);
        }
        // The server notices a closed socket in real time, whatever the test's clock shows. The
        // time must not move on before that.
        SpinWait.SpinUntil(() => Server.Dispatcher.WebSocketEndpoint.FindSocket(ChannelKind.Party, "aladdin") == null);
        // One long step with nobody there. The bots must find their way back into action
        // afterwards.
        Pass(200);
        var me = await Come(login);
        for (int i = 0; i < 200; i++) Pass(1);
        Assert.That(await me.Receive("ConquestRecord"), Is.Not.Null);
    }

    [Test]
    public async Task Player_who_is_cut_off_before_the_start_keeps_the_place_for_half_a_minute()
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        JoinClan(other);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(other.SignIn(Grown(other, "momo")));
        await Ask(momo, "ConquestCreate", new { rank = 0, secret = true });
        await momo.SendMessage("ConquestInvite", new { nickname = "Aladdin" });
        await me.Receive("ConquestInvite");
        await Ask(me, "ConquestInviteJoin", new { nickname = "Momo" });
        // Closes the connection without a farewell, as a broken line would.
        me.Dispose();
        // The server notices the closed connection after a moment.
        while ((await Room())["connect"]!.AsArray().All(one => (bool)one!)) { }
        // The two waits follow each other, so the second check happens after 32 seconds, just
        // beyond the half minute, and the first well within it.
        Assert.That((await IsThereAfter(20), await IsThereAfter(12)), Is.EqualTo((true, false)));

        // Asks through Momo, because the other player is the one who is away.
        async Task<JsonNode> Room() => (await Ask(momo, "ConquestCreate", new { rank = 0, secret = true }))["info"]!;

        async Task<bool> IsThereAfter(int seconds)
        {
            for (int i = 0; i < seconds; i++) Pass(1);
            return (await Room())["nickname"]!.AsArray().Any(name => (string?)name == "Aladdin");
        }
    }

    /// <summary>
    /// Gives a player gold and a conquest lineup that is strong enough for the first rank. Returns the id for a guest
    /// login.
    /// </summary>
    string Grown(Player player, string nickname = "aladdin")
    {
        using var store = new AccountStore(Path);
        return store.RunTransaction(() =>
        {
            var account = store.ByNickname(nickname)!;
            // Enough for a few parties of 2,000, but too little for a rest, which one of the tests
            // relies on.
            account.Gold = 10_000;
            // 10 and 10 is the least that the lowest class accepts. Tests for higher classes raise
            // the values themselves.
            account.Heroes.ForEach(hero => (hero.r, hero.t) = (10, 10));
            // The entry at index 5 is what the server reads as the conquest lineup: the ids of the
            // first five heroes, separated by commas.
            account.Lineups[5].line_up[0] = string.Join(',', account.Heroes.Take(5).Select(hero => hero.id));
            return account.Guest;
        });
    }

    /// <summary>
    /// Puts other players into the clan of <see cref="ServerBed.Player"/>, who creates it. The game offers only members
    /// of clans as guests.
    /// </summary>
    void JoinClan(params Player[] others)
    {
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        // Joining needs the number of the clan, which each player looks up by its name.
        foreach (var other in others)
            other.Ask("Game/ClanJoin", ("seq", other.Ask("Game/ClanIntroduce", ("name", "OddSocks"))["clan"]!["seq"]!));
    }

    /// <summary>
    /// Opens a party connection with ConquestLogin as its first message. The reply is kept in
    /// found, since it contains a party that the player still belongs to.
    /// </summary>
    async Task<TestConnection> Come(JsonNode login)
    {
        var ear = await TestConnection.Open(login, "ConquestLogin");
        ears.Add(ear);
        found = await ear.Receive("ConquestLogin");
        return ear;
    }

    /// <summary>
    /// Sends the log of the shortest possible battle in which all enemies die. Each log is different.
    /// </summary>
    Task<JsonNode> Fight(TestConnection ear, int place, string who = "aladdin")
    {
        // The enemies fall at 5 seconds, and the battle ends at 12 seconds plus a hundredth for
        // each fight sent before, for instance 1203 after three.
        int[] foes = FoesAt(place);
        return Tell(ear, place, foes,
            $"{Falls(foes.Length)}0,{1200 + fights++},run,13&{(place is Bridge or Colossal ? 1 : 0)}:", who);
    }

    /// <summary>
    /// Unlike Fight, it lets the test choose the enemies and the events, so it can also send lost
    /// and impossible battles. The name must belong to the player of the connection, as the lineup
    /// is taken from that account.
    /// </summary>
    Task<JsonNode> Tell(TestConnection ear, int place, int[] foes, string happens, string who = "aladdin") =>
        Ask(ear, "ConquestFight", new { place, result = Log(foes, happens, who) });

    string Log(int[] foes, string happens, string who = "aladdin")
    {
        using var store = new AccountStore(Path);
        // Copies the lineup inside the transaction, because it is used after that has ended.
        var lineup = store.RunTransaction(() => store.ByNickname(who)!.GetLineup(LineupKind.Conquest).ToArray());
        // An entry of the first hero at time 0 goes before the events of the test. The packed text
        // is what the game sends as the result.
        return CompressedText.Pack(BattleLogText.WriteBattle(lineup, foes, $"0,0,0,39&{lineup[0].id},0,0,0:{happens}"));
    }

    /// <summary>
    /// The enemies that the server expects at a place, as a log must contain all of them. An
    /// ordinary place has those of a late page of its stage, counted from the number of pages. The
    /// var pattern only gives the stage a name, so that it is looked up once.
    /// </summary>
    int[] FoesAt(int place) => place switch
    {
        Bridge => [.. Content.WarIsland.FoesOf(6)],
        Colossal => Content.ConquestRows[place].Faces,
        _ =>
            Content.Stages[Content.ConquestRows[place].Stage] is var stage
                ? [.. Content.EnemiesOf(stage, stage.Pages + 2)]
                : [],
    };

    /// <summary>Log entries for the death of all enemies, killed by the first hero.</summary>
    static string Falls(int count) =>
        string.Concat(Enumerable.Range(5, count).Select(foe => $"0,500,{foe},11:0,500,0,6&11,1:"));

    /// <summary>
    /// Declines Aladdin's invitation. The server doesn't reply to that, so the player sends another message to know
    /// when it is done.
    /// </summary>
    static async Task Decline(TestConnection guest)
    {
        await guest.SendMessage("ConquestInviteDecline", new { nickname = "Aladdin" });
        // The answer to this shows that the message before it was handled. It is a refusal, since
        // the invitation no longer exists.
        await Ask(guest, "ConquestInviteJoin", new { nickname = "Aladdin" });
    }

    /// <summary>
    /// Takes the next message of the same name as the reply. One that was sent earlier and not read
    /// would be mistaken for it, so tests read announcements of the same name first.
    /// </summary>
    static async Task<JsonNode> Ask(TestConnection ear, string message, object payload)
    {
        await ear.SendMessage(message, payload);
        return await ear.Receive(message);
    }

    /// <summary>
    /// Moves the clock second by second, so that all timers fire, until the party fulfils a condition.
    /// </summary>
    async Task<JsonNode> Until(TestConnection ear, Func<JsonNode, bool> holds, int seconds)
    {
        for (int i = 0; i < seconds; i++)
        {
            Pass(1);
            // A member gets his present party back, whatever rank and secrecy he names, and pays
            // nothing. A player without a party would found one here.
            var room = (await Ask(ear, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
            if (holds(room)) return room;
        }
        // Ends the test instead of returning a room that doesn't fulfil the condition.
        throw new AssertionException("the expected state wasn't reached");
    }

    /// <summary>
    /// Moves the clock in a single step. Where bots have to act repeatedly, tests call it with 1 in
    /// a loop.
    /// </summary>
    void Pass(int seconds) => Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(seconds));

    [Test]
    public async Task Player_expelled_before_the_first_fight_gets_the_price_back_even_after_the_start()
    {
        // He is expelled in the second of the start and had no chance to win anything. So the exit
        // returns the price and contains no "won", unlike the exit of a player who is paid for his
        // fights.
        var me = await MarchAndBeExpelled(after: 0);
        int gold = ReadAccount().Gold;
        var end = await Ask(me, "ConquestExit", new { });
        Assert.That(((int)end["r_gold"]!, (int?)end["won"], ReadAccount().Gold),
            Is.EqualTo((Price, (int?)null, gold + Price)));
    }

    /// <summary>
    /// The connection may have been broken, so fights can arrive after the expulsion. Their time comes from the game.
    /// </summary>
    [Test]
    public async Task Expelled_player_is_paid_for_the_fights_that_he_has_won_before()
    {
        const int Expelled = 40, Length = 12;
        var me = await MarchAndBeExpelled(Expelled);
        // All fights below are sent long after the expulsion. Only the time that they name decides
        // whether they count.
        Pass(600);
        // The fight is dated 2 seconds after the expulsion. It gets an ordinary reply, but adds no
        // victory.
        Assert.That(await WinsAfter(Expelled + 2), Is.Zero, "a fight after the expulsion");
        // The fights are dated 10, 20, 30 and 40 seconds after the start. Four of 12 seconds make
        // 48 and are still accepted for a stay of 40; the fifth would make 60 and is refused.
        for (int won = 1; won <= 4; won++) Assert.That(await WinsAfter(10 * won), Is.EqualTo(won));
        Assert.That((string?)await Send(Expelled - 1), Is.EqualTo($"{(int)ErrorCode.Unclear}"),
            "more fights than there was time for");
        Assert.That((string?)await Ask(me, "ConquestRest", new { }), Is.EqualTo($"{(int)ErrorCode.Over}"));
        // Four victories earn four tenths although he was expelled, and the price isn't returned
        // on top.
        var end = await Ask(me, "ConquestExit", new { });
        Assert.That(((int)end["won"]!, (int)end["r_gold"]!, (bool)end["exile"]!), Is.EqualTo((4, Share * 4 / 10, true)));

        // Adds up the victories of all places, so the test needn't know where they are listed.
        async Task<int> WinsAfter(int at) => (await Send(at))["wins"]!.AsArray().Sum(static count => (int)count!);

        // Like Fight, but with the time of the battle in "at". The length differs by a hundredth
        // each time, so no log repeats another.
        Task<JsonNode> Send(int at)
        {
            int[] foes = FoesAt(1);
            string happens = $"{Falls(foes.Length)}0,{100 * Length + fights++},run,13&0:";
            return Ask(me, "ConquestFight", new { place = 1, result = Log(foes, happens), at });
        }
    }

    /// <summary>The player takes part in a friend's conquest, who expels him some seconds after its start.</summary>
    async Task<TestConnection> MarchAndBeExpelled(int after)
    {
        // Disposed when the method returns. The friend's party connection stays open, because ears
        // holds it until the end of the test.
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        JoinClan(other);
        var me = await Come(Player.SignIn(Grown(Player)));
        var momo = await Come(other.SignIn(Grown(other, "momo")));
        await Ask(momo, "ConquestCreate", new { rank = 0, secret = true });
        await momo.SendMessage("ConquestInvite", new { nickname = "Aladdin" });
        await me.Receive("ConquestInvite");
        await Ask(me, "ConquestInviteJoin", new { nickname = "Momo" });
        await me.SendMessage("ConquestReady", new { ready = true });
        // Watches the start through the friend's connection, so the messages of the expelled
        // player remain unread until the loop below.
        await Until(momo, room => room["left"] != null, 60);
        Pass(after);
        await momo.SendMessage("ConquestExile", new { nickname = "Aladdin" });
        while ((await me.Receive("ConquestExile"))["exile"] == null) { }
        return me;
    }

    /// <summary>The player was away when the conquest ended, so the next login pays it.</summary>
    [TestCase(0, 0, 0, 0, 0)]
    [TestCase(0, 4, 5200, 0, 0)]
    [TestCase(0, 5, 6500, 1, 1)]
    [TestCase(2, 10, 24_000, 1, 3)]
    [TestCase(5, 12, 70_000, 1, 6)]
    public void Conquest_pays_by_victories_and_five_of_them_open_the_next_class(int rank, int victories, int gold,
        int won, int next)
    {
        // Writes a finished conquest straight into the account. The victories are split between
        // two places, 5 into 2 and 3, so it is their sum that must count.
        Change(account =>
            account.Conquest = new(rank, Price) { End = Time.GetUtcNow().UtcDateTime,
                Wins = [victories / 2, victories - victories / 2] });
        var before = ReadAccount();
        // This login finds the finished conquest and pays it. The gold is compared before and
        // after.
        Player.SignIn();
        var after = ReadAccount();
        // A conquest without a victory isn't counted as played. With 4 victories it is paid, 5,200
        // for rank 0, but not won; with 5 it is won and opens the next class.
        Assert.That(
            (after.Gold - before.Gold, after.Records.TotalConquest, after.Records.TotalConquestWin,
                after.Records.TotalConquestRank,
                after.Records.FellowshipConquestCompetitionExp),
                Is.EqualTo((gold, Math.Min(1, victories), won, next, 20 * won)));
    }

    /// <summary>
    /// The numbers after the rank are the highest open class and the two values of the fifth hero.
    /// Class 0 needs 10 in both, class 5 needs 70. Error 14 stands for a hero below that and for a
    /// closed class, error 1 for a class outside 0 to 5.
    /// </summary>
    [TestCase(0, 0, 10, 10, "")]
    [TestCase(0, 0, 9, 10, "14")]
    [TestCase(0, 0, 10, 9, "14")]
    [TestCase(1, 0, 20, 20, "14")]
    [TestCase(1, 1, 20, 20, "")]
    [TestCase(5, 5, 70, 69, "14")]
    [TestCase(6, 9, 99, 99, "1")]
    [TestCase(-1, 9, 99, 99, "1")]
    public async Task Conquest_class_must_be_open_and_needs_five_strong_heroes(int rank, int open, int heroRank,
        int tech, string error)
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        Change(account =>
        {
            (account.Gold, account.Records.TotalConquestRank) = (100_000, open);
            // Raises all heroes first and then lowers the fifth, so a single weak hero of the
            // lineup decides the result.
            account.Heroes.ForEach(hero => (hero.r, hero.t) = (99, 99));
            (account.Heroes[4].r, account.Heroes[4].t) = (heroRank, tech);
        });
        var reply = await Ask(me, "ConquestCreate", new { rank, secret = false });
        // A party arrives as an object and is turned into the empty text that the cases use for
        // success.
        Assert.That(reply is JsonValue ? (string?)reply : "", Is.EqualTo(error));
    }

    [Test]
    public async Task Bots_fill_a_party_from_the_eighth_second_on_and_then_it_sets_out()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        var room = (await Ask(me, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
        // The index of an entry is the number of seconds since the party was founded, so IndexOf
        // tells when a size was first reached.
        var sizes = new List<int>();
        while (sizes.Count < 60 && room["left"] == null)
        {
            sizes.Add(room["nickname"]!.AsArray().Count);
            Pass(1);
            room = (await Ask(me, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
        }
        Assert.That(sizes.IndexOf(2), Is.EqualTo(8));
        // Three more bots come after the one at second 8: at intervals of 5 to 6 seconds that is
        // 23 to 26.
        Assert.That(sizes.IndexOf(5), Is.InRange(23, 26), "another one comes every five or six seconds");
        // Counts the seconds between the last arrival and the start. The list ends when the
        // conquest begins.
        Assert.That(sizes.Count(size => size == 5), Is.InRange(8, 12), "all get ready, and the countdown runs");
    }

    [Test]
    public async Task Bot_whose_name_a_developer_uses_does_not_join_the_developers_party([Values(2, 3)] int bot)
    {
        // Grown looks the account up by its old name, so it must run before the account takes the
        // name of a bot. The name belongs to one of the bots with the highest rank, which are
        // candidates for the highest class.
        string own = Grown(Player), name = Content.Bots.All.OrderByDescending(one => one.rank).ElementAt(bot).nickname;
        Change(account =>
        {
            account.Nickname = name;
            account.Gold = 100_000;
            account.Records.TotalConquestRank = ConquestRanks.Highest;
            account.Heroes.ForEach(hero => (hero.r, hero.t) = (99, 99));
        });
        var me = await Come(Player.SignIn(own));
        while ((found = await Ask(me, "ConquestJoin", new { rank = ConquestRanks.Highest }))["info"] == null) Pass(1);
        var full = await Until(me, room => room["nickname"]!.AsArray().Count == ConquestRanks.PartySize, 60);
        // If the bot of that name had joined, the name would stand in the list twice.
        Assert.That(full["nickname"]!.AsArray().Select(one => (string?)one), Is.Unique);
    }

    [Test]
    public async Task Invited_bot_is_the_first_to_join_the_party()
    {
        var clan = Content.Bots.Clans.First(one => one.visible);
        // Joins a clan of bots, since only members of the own clan can be invited.
        Player.Ask("Game/ClanJoin", ("seq", Player.Ask("Game/ClanIntroduce", ("name", clan.name))["clan"]!["seq"]!));
        var me = await Come(Player.SignIn(Grown(Player)));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        // Chooses the member with the lowest rank, so a high rank can't be what brings it to the
        // party first.
        string guest = Content.Bots.All.Where(bot => bot.clan == clan.id).MinBy(bot => bot.rank)!.nickname;
        await me.SendMessage("ConquestInvite", new { nickname = guest });
        // Stops at the first arrival, so the list contains the leader and whoever came first.
        var room = await Until(me, room => room["nickname"]!.AsArray().Count > 1, 30);
        Assert.That(room["nickname"]!.AsArray().Select(name => (string?)name), Is.EqualTo(new[] { "Aladdin", guest }));
    }

    [Test]
    public async Task Bots_win_each_place_as_often_as_it_needs_and_move_on_to_the_next()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        await Until(me, room => room["left"] != null, 60);
        // Stops 10 seconds before the end, so the whole conquest is heard while the party still
        // exists.
        for (int i = 0; i < 1190; i++) Pass(1);
        // Serves as a mark: its reply comes after all that the bots have sent, and the loop below
        // ends there.
        await me.SendMessage("ConquestSecret", new { secret = false });
        var fights = new List<JsonNode>();
        var others = new List<string>();
        // Reads each text whole, because two kinds of message are collected at once. The content
        // is JSON inside a string and has to be parsed a second time.
        while (JsonNode.Parse(await me.Receive())! is var heard && (string?)heard["H"] != "ConquestSecret")
            if ((string?)heard["H"] == "ConquestRecord") fights.Add(JsonNode.Parse((string)heard["C"]!)!);
            else others.Add((string)heard["H"]!);
        // Four bots with a fight every two minutes in 20 minutes make about 40.
        Assert.That(fights.Count, Is.InRange(20, 60), "each of the four fights about every two minutes");
        Assert.That(fights.Count(one => (bool)one["won"]!), Is.InRange(fights.Count / 2, fights.Count - 1));
        Assert.That(others.Count(one => one == "ConquestSignal"), Is.InRange(1, fights.Count / 2),
            "calls are rarer than fights");
        // Follows each bot through its own fights, which keep their order within a group.
        foreach (var bot in fights.GroupBy(one => (string?)one["nickname"]))
        {
            // The first report tells where the bot begins. Its victories are counted from there.
            int place = (int)bot.First()["place"]!, won = 0;
            foreach (var fight in bot)
            {
                // After the required victories the bot goes on to the next place, and after the
                // last one back to 1: the remainder is 0 there, plus 1. Lost fights leave it where
                // it is.
                if (won == Content.ConquestRows[place].Wins) (place, won) = (place % Content.ConquestRows.Count + 1, 0);
                Assert.That((int)fight["place"]!, Is.EqualTo(place), bot.Key);
                if ((bool)fight["won"]!) won++;
            }
        }
    }

    [Test]
    public async Task Two_bots_that_wait_for_the_player_are_not_always_the_same_pair()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        // The order of strength, in which the lower of the two values counts. The test describes a
        // pair by its places in this list.
        List<long> order =
            [.. Content.Bots.All.OrderByDescending(bot => Math.Min(bot.rank, bot.tech)).Select(bot => (long)bot.id)];
        var distances = new List<int>();
        for (int search = 0; search < 8; search++)
        {
            while ((found = await Ask(me, "ConquestJoin", new { rank = 0 }))["info"] == null) Pass(1);
            // Looks at the first two names of the party. Both must be bots, or First would throw.
            int[] pair = [.. found["info"]!["nickname"]!.AsArray().Take(2).Select(name =>
                order.IndexOf(Content.Bots.All.First(bot => bot.nickname == (string?)name).id))];
            // The distance from the first bot to the second, counted around the end of the list.
            // With 100 bots, the places 90 and 5 are 15 apart.
            distances.Add((pair[1] - pair[0] + order.Count) % order.Count);
            await Ask(me, "ConquestExit", new { });
            // Lets a minute pass before the next search, so the searches happen at different
            // times.
            Pass(60);
        }
        // A fixed pairing would give the same distance each time, so the distances must spread
        // over more than a third of the list.
        Assert.That(distances.Max() - distances.Min(), Is.GreaterThan(order.Count / 3));
    }

    [Test]
    public async Task Private_party_takes_only_simulated_players_of_the_own_clan([Values] bool hasClan)
    {
        string own = Grown(Player);
        // Takes a clan that anybody may join. Without a clan the test still uses its member list,
        // to show that nobody of it comes.
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(one => (bool)one!["visible"]!)!;
        if (hasClan) Player.Ask("Game/ClanJoin", ("seq", open["seq"]!));
        var clan = Player.Ask("Game/ClanIntroduce", ("name", open["name"]!))["user_list"]!.AsArray()
            .Select(one => (string?)one!["nickname"]);
        var me = await Come(Player.SignIn(own));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        // The second wait continues the first, so the party is looked at after 19 and after 30
        // seconds.
        var early = await PartyAfter(19);
        var party = await PartyAfter(11);
        Assert.That(early, Has.Count.EqualTo(1), "the leader has 20 seconds to invite friends");
        // The members must come from the clan or be the leader. Without a clan he stays alone.
        Assert.That(party, Is.SubsetOf(clan.Append("Aladdin")));
        Assert.That(party.Count > 1, Is.EqualTo(hasClan));

        async Task<List<string?>> PartyAfter(int seconds)
        {
            for (int i = 0; i < seconds; i++) Pass(1);
            return [.. (await Ask(me, "ConquestCreate",
                new { rank = 0, secret = true }))["info"]!["nickname"]!.AsArray()
                .Select(name => (string?)name)];
        }
    }

    [Test]
    public async Task Hidden_place_is_counted_apart_from_the_others()
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        await Until(me, room => room["left"] != null, 60);
        Pass(200);
        // Takes the first hidden place from the table, with the number of victories that completes
        // it.
        var (place, row) = Content.ConquestRows.First(one => one.Value.IsHidden);
        for (int won = 0; won < row.Wins; won++) await Fight(me, place);
        // Completing it raises only the counter for hidden places and not the one for ordinary
        // missions.
        Assert.That((ReadAccount().Records.TotalConquestHidden, ReadAccount().Records.TotalConquestMission),
            Is.EqualTo((1, 0)));
    }

    [TestCase(1, true)]
    [TestCase(21, true)]
    [TestCase(11, false)]
    public async Task Party_accepts_only_phrases_for_everybody_and_for_parties(int phrase, bool isAllowed)
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        // An accepted phrase returns as an object, a refused one as a plain error value.
        Assert.That(await Ask(me, "ConquestMacroChat", new { msg = phrase }) is JsonObject, Is.EqualTo(isAllowed));
    }

    /// <summary>
    /// Each of these changes makes the games of others draw a screen anew or load it again. A modified game can send
    /// hundreds in a second.
    /// </summary>
    [TestCase("ConquestReady")]
    [TestCase("ConquestSecret")]
    [TestCase("ConquestLogin")]
    [TestCase("Connect")]
    [TestCase("Game/ClanChangeMsg")]
    public async Task Nobody_can_flood_the_games_of_others_with_changes(string change)
    {
        const int Changes = 200, Most = 30;
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        JoinClan(other);
        JsonNode own = Player.SignIn(Grown(Player)), others = other.SignIn(Grown(other, "momo"));
        // The kind of change decides the connection: those of a conquest go to the party, the
        // others to the clan. The message that signs in and the phrase at the end must fit the
        // same connection.
        bool isParty = change.StartsWith("Conquest", StringComparison.Ordinal);
        string join = isParty ? "ConquestLogin" : "Connect", phrase = isParty ? "ConquestMacroChat" : "ClanMacroChat";
        using var me = await TestConnection.Open(own, join);
        using var momo = await TestConnection.Open(others, join);
        if (isParty)
        {
            await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
            await me.SendAndWait("ConquestInvite", new { nickname = "Momo" });
            await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" });
        }
        // Alternates between on and off, so that each message is a real change and can't be
        // dropped as a repetition.
        for (int i = 0; i < Changes; i++)
        {
            bool isOn = i % 2 == 0;
            // Names with a slash are web requests. The message that signs in is answered, so it
            // can be asked; the others go through SendAndWait.
            if (change.Contains('/')) Player.Ask(change, ("msg", $"{i}"));
            else if (change == join) await Ask(me, change, new { });
            else await me.SendAndWait(change, new { ready = isOn, secret = isOn });
        }
        // Gives announcements that were held back the time to go out before the phrase is sent.
        Pass(10);
        // The phrase marks the end. What Momo receives before it is what the 200 changes have
        // caused, and that must be fewer than 30 messages.
        await me.SendMessage(phrase, new { msg = 1 });
        int heard = 0;
        while ((string?)JsonNode.Parse(await momo.Receive())!["H"] != phrase) heard++;
        Assert.That(heard, Is.LessThan(Most));
    }

    /// <summary>A modified game can send any message at any time, with any values.</summary>
    [Test]
    public async Task Messages_with_impossible_values_cause_no_fault_and_gain_nothing()
    {
        // Mixes empty, negative, overflowing and overlong values, text that isn't a number and
        // names of real players, so that some values also pass as valid.
        string[] odd = ["", "-1", "0", "1", "2147483647", "-2147483648", "99999999999", "x", "1,2,3", "true", "Aladdin",
            "Momo", "{}", "\0%<'\"", new('9', 10_000),
            "A" + CompressedText.Pack("x")[1..]]; // A damaged battle log.
        string[] fields = ["rank", "secret", "nickname", "ready", "place", "signal", "msg", "result", "left", "at",
            "data", "kind", "time"];
        // A fixed seed repeats the same combinations in each run, so a failure can be reproduced.
        var dice = new Random(1);
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        JoinClan(other);
        var login = Player.SignIn(Grown(Player));
        using TestConnection me = await TestConnection.Open(login, "ConquestLogin"),
            clan = await TestConnection.Open(login, "Connect");
        int gold = ReadAccount().Gold;
        // Three situations: without a party, in a party that waits, and in a conquest that has
        // begun.
        for (int round = 0; round < 3; round++)
        {
            if (round > 0) await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
            if (round == 2) await Until(me, room => room["left"] != null, 60);
            // Sorted by name, so the order of messages doesn't depend on the table.
            foreach (var (message, route) in MessageRoutes.All.OrderBy(one => one.Key))
                for (int i = 0; i < 2 * odd.Length; i++)
                {
                    // The chat has no connection here, and an exit would end the situation that is
                    // being tested. It is sent once at the end of each round.
                    if (route.Channel == ChannelKind.Talk || message == "ConquestExit") continue;
                    // First the same value in all fields, then different ones.
                    var values = fields.ToDictionary(field => field,
                        _ => odd[i < odd.Length ? i : dice.Next(odd.Length)]);
                    var line = route.Channel == ChannelKind.Party ? me : clan;
                    // A message that signs in gets a reply under its own name, so the test can
                    // wait for it.
                    if (route.IsFirst) await Ask(line, message, values);
                    else await line.SendAndWait(message, values);
                }
            Pass(10);
            await Ask(me, "ConquestExit", new { });
        }
        // The second round ends before the start and returns its price, while the third has begun.
        // So exactly one price is missing, and nothing was won.
        Assert.That((ReadAccount().Gold, ReadAccount().Records.TotalConquestWin), Is.EqualTo((gold - Price, 0)),
            "he has paid for the conquest that has begun");
    }

    [Test]
    public void Party_keeps_its_leader_until_the_leader_leaves()
    {
        // The leader is deliberately not the first member. When a guest leaves he stays in office,
        // and when he leaves it passes to the one who remains.
        var party = new ConquestParty { Leader = 2, Members = [new(1), new(2), new(3)] };
        party.Leave(party.Find(3)!);
        Assert.That(party.Leader, Is.EqualTo(2));
        party.Leave(party.Find(2)!);
        Assert.That(party.Leader, Is.EqualTo(1));
    }

    /// <summary>A single bot acts every one to three minutes.</summary>
    [TestCase(179, 179)]
    [TestCase(3600, 0, Description = "the clock was set back")]
    public void Only_a_bots_action_in_the_far_future_is_corrected(int planned, int corrected)
    {
        DateTime now = Time.GetUtcNow().UtcDateTime;
        // 179 seconds lie within the three minutes that a single bot may wait, so the plan stays.
        // An hour doesn't, and the action is moved to the present moment.
        var party = new ConquestParty { Begun = now, NextStep = now.AddSeconds(planned) };
        party.CorrectFutureTimes(now);
        Assert.That(party.NextStep, Is.EqualTo(now.AddSeconds(corrected)));
    }

    /// <summary>
    /// The second number is the least value that the class demands: 10 for class 0, 50 for class 4.
    /// </summary>
    [TestCase(0, 10)]
    [TestCase(4, 50)]
    public async Task Bots_that_join_are_strong_enough_for_the_class(int rank, int level)
    {
        var me = await Come(Player.SignIn(Grown(Player)));
        // Opens the class and makes the player stronger than needed, so only the choice of bots is
        // tested.
        Change(account =>
        {
            (account.Gold, account.Records.TotalConquestRank) = (100_000, rank);
            account.Heroes.ForEach(hero => (hero.r, hero.t) = (99, 99));
        });
        await Ask(me, "ConquestCreate", new { rank, secret = false });
        var full = await Until(me, room => room["nickname"]!.AsArray().Count == 5, 60);
        // The player's own name matches no bot and gives null, which OfType removes.
        var bots = full["nickname"]!.AsArray()
            .Select(name => Content.Bots.All.FirstOrDefault(bot => bot.nickname == (string?)name)).OfType<Bots.Bot>()
            .ToList();
        // The lower of the two values must reach the level, and four bots must be found.
        Assert.That(bots.Select(bot => Math.Min(bot.rank, bot.tech)),
            Is.All.GreaterThanOrEqualTo(level).And.Exactly(4).Items);
    }
}
