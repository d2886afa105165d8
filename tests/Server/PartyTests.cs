/*
 * Plays marches of a party over the connections on which the games listen. An `Ear` is such a
 * connection; `Come` opens it from a login and `Ask` sends a message and waits for the one of the
 * same name. Nothing moves by itself: `Pass` sets the bed's clock forward, and `Until` does so
 * second by second. An account has to go through `Grown` before it signs in, so that it has the
 * heroes, line-up and gold for a march.
 */
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

/// <summary>A march together, as the games of those who share it hear of it.</summary>
public sealed class PartyTests : KeptBed
{
    /// <summary>
    /// Price is taken on entering a party and Share is paid after a whole march, so a finished one
    /// changes gold by 4000.
    /// </summary>
    const int Price = 2000, Share = 6000;

    readonly List<Ear> ears = [];

    [TearDown]
    public void HangUp()
    {
        // NUnit by default keeps one fixture object for all its tests, so the list is emptied as
        // well as its connections closed.
        ears.ForEach(ear => ear.Dispose());
        ears.Clear();
    }

    [Test]
    public async Task Whoever_is_alone_finds_a_party_and_is_paid_for_a_whole_march()
    {
        // The argument is evaluated first, so the account is changed before the player signs in.
        var me = await Come(Player.Return(Grown(Player)));
        int gold = Known().Gold;
        JsonNode found;
        int asked = 0;
        // A reply without "info" means that the search goes on. One second passes per attempt, so
        // `asked` is also the time waited.
        while ((found = await Ask(me, "ConquestJoin", new { rank = 0 }))["info"] == null)
        {
            Assert.That((int)found["t_gold"]!, Is.EqualTo(gold), "looking costs nothing");
            Pass(1);
            asked++;
        }
        Assert.That(asked, Is.InRange(5, 20));
        Assert.That(Known().Gold, Is.EqualTo(gold - Price));

        await me.Say("ConquestReady", new { ready = true });
        // "left" stays null until the march begins; at that moment the five seats are filled and
        // the full 1200 seconds remain.
        var room = await Until(me, room => room["left"] != null, 40);
        Assert.That((room["nickname"]!.AsArray().Count, (int)room["left"]!), Is.EqualTo((5, 1200)));
        var told = (await Ask(me, "ConquestFight", new { won = true, beaten = 7, fallen = 2 }))["record_info"]!;
        Assert.That(((int)told["t_q_k"]!, (int)told["t_q_d"]!, (int)told["q_p_f_e"]!), Is.EqualTo((7, 2, 1)), "his friends on the rock hear of it");
        Pass(1200);
        var end = await Ask(me, "ConquestExit", new { });
        Assert.That(((int)end["r_gold"]!, (int)end["t_q"]!, (int)end["t_q_r"]!), Is.EqualTo((Share, 1, 1)));
        // Leaving again pays nothing, so the share can't be collected twice.
        Assert.That((int)(await Ask(me, "ConquestExit", new { }))["r_gold"]!, Is.Zero);
        Assert.That(Known().Gold, Is.EqualTo(gold - Price + Share));
    }

    [Test]
    public async Task Only_the_leader_sends_home_and_everybody_has_his_money_back_before_the_march()
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Begin("Momo");
        var (me, momo) = (await Come(Player.Return(Grown(Player))), await Come(other.Return(Grown(other, "momo"))));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        // A refusal comes as a bare error number instead of an object, so the whole reply is cast
        // to a string.
        Assert.That((string?)await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" }), Is.EqualTo($"{(int)ErrorCode.NobodyFound}"), "nobody has asked him");
        await me.Say("ConquestInvite", new { nickname = "Momo" });
        Assert.That((string?)(await momo.Hear("ConquestInvite"))["sender"], Is.EqualTo("Aladdin"));
        await Ask(momo, "ConquestInviteJoin", new { nickname = "Aladdin" });
        Assert.That((string?)await Ask(momo, "ConquestExile", new { nickname = "Aladdin" }), Is.EqualTo($"{(int)ErrorCode.NotYourOffice}"));
        // Read after the price was paid, so getting it back must give exactly this plus Price.
        int gold = Known().Gold;
        // Hands the lead to Momo. He must have heard of it before he sends anyone home, or he
        // could be refused as he was above.
        await me.Say("ConquestMandate", new { nickname = "Momo" });
        await momo.Hear("ConquestMandate");
        await momo.Say("ConquestExile", new { nickname = "Aladdin" });
        JsonNode sent;
        // Messages of this name without "exile" are skipped until the one that sends him home.
        while ((sent = await me.Hear("ConquestExile"))["exile"] == null) { }
        Assert.That(((int)sent["r_gold"]!, (int)sent["t_gold"]!, Known().Gold), Is.EqualTo((Price, gold + Price, gold + Price)));
    }

    [Test]
    public async Task Who_looks_for_a_party_finds_other_players_first()
    {
        using var other = new Player(Server, "there") { Time = Time };
        other.Begin("Momo");
        var (me, momo) = (await Come(Player.Return(Grown(Player))), await Come(other.Return(Grown(other, "momo"))));
        await Ask(me, "ConquestCreate", new { rank = 0, secret = true });
        await me.Say("ConquestSecret", new { secret = false });
        // Waits until the room is open, so that Momo's search can't run ahead of the change.
        await me.Hear("ConquestSecret");
        JsonNode found;
        while ((found = await Ask(momo, "ConquestJoin", new { rank = 0 }))["info"] == null) Pass(1);
        Assert.That(found["info"]!["nickname"]!.AsArray().Select(name => (string?)name), Does.Contain("Aladdin").And.Contain("Momo"));
        await me.Say("ConquestExit", new { });
        await me.Hear("ConquestExit");
        // Whoever is in a party gets his present room from ConquestCreate, so this shows who leads
        // it now that Aladdin has gone.
        Assert.That((string?)(await Ask(momo, "ConquestCreate", new { rank = 0, secret = false }))["info"]!["master"], Is.Not.EqualTo("Aladdin"));
    }

    [TestCase(false)]
    [TestCase(true)]
    public async Task Who_is_cut_off_finds_his_march_again_or_what_is_due(bool isOver)
    {
        var me = await Come(Player.Return(Grown(Player)));
        int gold = Known().Gold;
        await Ask(me, "ConquestCreate", new { rank = 0, secret = false });
        await Until(me, room => room["left"] != null, 60);
        // Both the player and the server go away in the middle of the march, so what follows must
        // come from the store.
        Player.Dispose();
        await Server.DisposeAsync();
        await Serve();
        Pass(isOver ? 1200 : 100);
        var login = Player.Return(Known().Guest);
        // The login itself settles a march that has ended: from 10,000 gold he has 14,000, while
        // one still running leaves him at 8,000.
        Assert.That(((int)login["gold"]!, (int)login["record_info"]!["t_q_r"]!), Is.EqualTo((gold - Price + (isOver ? Share : 0), isOver ? 1 : 0)));
        me = await Come(login);
        var room = (await Ask(me, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
        // 1200 seconds less the 100 that passed leave at most 1100. If the march is over, this is
        // a new party that has not set out, and it costs the price again.
        Assert.That((int?)room["left"], isOver ? Is.Null : Is.InRange(1050, 1100));
        Assert.That(Known().Gold, Is.EqualTo(gold - Price + (isOver ? Share - Price : 0)), "a march that is his costs nothing");
    }

    /// <summary>Gives him five who are up to the first class, and some gold.</summary>
    string Grown(Player player, string nickname = "aladdin")
    {
        // Writes straight to the store that the server uses, and returns the guest id with which
        // the player signs in.
        using var store = new AccountStore(Path);
        return store.Together(() =>
        {
            var account = store.ByNickname(nickname)!;
            account.Gold = 10_000;
            account.Heroes.ForEach(hero => (hero.r, hero.t) = (10, 10));
            account.Lineups[5].line_up[0] = string.Join(',', account.Heroes.Take(5).Select(hero => hero.id));
            return account.Guest;
        });
    }

    async Task<Ear> Come(JsonNode login)
    {
        var ear = await Ear.Open(login, "ConquestLogin");
        ears.Add(ear);
        // Waits for the answer, so that the connection is signed in before the test sends anything
        // else.
        await ear.Hear("ConquestLogin");
        return ear;
    }

    static async Task<JsonNode> Ask(Ear ear, string message, object payload)
    {
        await ear.Say(message, payload);
        return await ear.Hear(message);
    }

    /// <summary>Second by second, as its alarms ring, until a change in the room is such.</summary>
    async Task<JsonNode> Until(Ear ear, Func<JsonNode, bool> holds, int seconds)
    {
        // Asking for a new party works as a look at the present one, because a player who has one
        // gets it back at no cost.
        for (int i = 0; i < seconds; i++)
        {
            Pass(1);
            var room = (await Ask(ear, "ConquestCreate", new { rank = 0, secret = false }))["info"]!;
            if (holds(room)) return room;
        }
        throw new AssertionException("nothing of that kind has happened");
    }

    void Pass(int seconds) => Time.Reach(Time.GetUtcNow().UtcDateTime.AddSeconds(seconds));
}
