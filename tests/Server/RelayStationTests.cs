/*
 * Checks what balls contain, when they may be opened, and how the hero of the day and the time box
 * are sold or given out. Drop rates are measured by drawing directly from Content with a seeded
 * dice. The other tests prepare the account with Change, send requests and compare the reply with
 * the account read afterwards. Open, Things and Cards at the end are shared by the tests: they
 * open balls and count what a reply contains.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class RelayStationTests : ServerBed
{
    /// <summary>
    /// The one hero that the test of the guarantee leaves missing.
    /// </summary>
    const int Joan = 3;

    [Test]
    public void Balls_contain_what_the_drop_rates_say()
    {
        const int balls = 100_000;
        var dice = new Random(7);
        // The array keeps the draws. Without it, each count below would draw anew.
        var golden = Enumerable.Range(0, balls).Select(_ => Content.BallDrops.DrawFromBallSuper(dice)).ToArray();
        // The shown rates partly stand for groups: a super item is counted by its grade and
        // legendary ones by rank alone. Anything else must match in kind and id.
        foreach (var shown in Content.DropRates.BallSuper())
            Check($"{shown.Kind} {shown.Id}", shown.Chance, golden.Count(dropChance => shown.Kind switch
            {
                DropKind.SuperItem =>
                    dropChance.Kind == DropKind.Item && Content.Items[dropChance.Id] is { Rank: 3 } item
                        && item.Grade == shown.Id,
                DropKind.LegendaryItem => dropChance.Kind == DropKind.Item && Content.Items[dropChance.Id].Rank == 2,
                DropKind.LegendaryMod => dropChance.Kind == DropKind.Mod && Content.ModRanks[dropChance.Id] == 2,
                _ => (dropChance.Kind, dropChance.Id) == (shown.Kind, shown.Id),
            }));

        var plain = Enumerable.Range(0, balls).Select(_ => Content.BallDrops.DrawFromBall(dice)).ToArray();
        // Money is the default drop with id 0, which has no rank, so the id is tested before the
        // rank is looked up.
        foreach (var card in Content.Economy.ball.odds.Where(card => card.kind is "mod" or "item"))
            Check($"{card.kind} {card.rank}", card.rate,
                plain.Count(dropChance =>
                    dropChance.Id > 0
                        && (card.kind == "mod"
                            ? dropChance.Kind == DropKind.Mod && Content.ModRanks[dropChance.Id] == card.rank
                            : dropChance.Kind == DropKind.Item && Content.Items[dropChance.Id].Rank == card.rank)));
        Check("money", 0.57, plain.Count(dropChance => dropChance == default));

        // The sets must be equal: each mod that belongs in this kind of ball was drawn at least
        // once, and no other. Kind 1 gives mods below Legendary, kind 2 Legendary ones. Super mods
        // are left out here.
        foreach (var (ball, drawn) in new[] { (1, plain), (2, golden) })
            Assert.That(
                drawn.Where(drop => drop is { Kind: DropKind.Mod, Id: > 0 } && Content.ModRanks[drop.Id] < Rarity.Super)
                    .Select(drop => drop.Id).Distinct(),
                    Is.EquivalentTo(
                        Content.Mods.Where(mod => (mod.Drop.Ball == ball || mod.Drop.Ball == DropSources.Everywhere)
                        && (ball == 1 ? mod.Rank < Rarity.Legendary : mod.Rank == Rarity.Legendary))
                        .Select(mod => mod.Id)), $"mods in balls of kind {ball}");
        // Only a subset is required, so a rare weapon may be missing from the draws, but none that
        // comes from research may appear.
        Assert.That(golden.Where(drop => drop.Kind == DropKind.Item).Select(drop => drop.Id).Distinct(),
            Is.SubsetOf(Content.Weapons
                .Where(weapon => weapon.Drop.Research == 0 && weapon.Rank >= Rarity.Legendary)
                .Select(weapon => weapon.Id)));

        // Allows about four standard deviations, and 2 more for tiny chances. For money, 57,000
        // are expected and 957 more or fewer are accepted.
        static void Check(string what, double chance, int found) =>
            Assert.That(found, Is.EqualTo(chance * balls).Within(4 * Math.Sqrt(chance * balls) + 2), what);
    }

    /// <summary>
    /// Plain balls (kind 0) open singly or by the thousand, super balls (kind 1) singly. Other
    /// numbers or kinds give "1" even if the player has enough, and an allowed number with too few
    /// balls gives "27".
    /// </summary>
    [TestCase(0, 1, 1, "0")]
    [TestCase(0, 1, 0, "27")]
    [TestCase(0, 1000, 999, "27")]
    [TestCase(1, 1, 0, "27")]
    [TestCase(1, 1000, 1000, "1")]
    [TestCase(0, 2, 5, "1")]
    [TestCase(2, 1, 5, "1")]
    public void Balls_open_only_in_allowed_numbers_and_if_the_player_has_enough(int kind, int count, int owned,
        string error)
    {
        // Both kinds get the same number, so the sum below falls by the count on success and stays
        // the same after a refusal.
        Change(account => (account.Ball, account.BallSuper) = (owned, owned));
        Assert.That(Player.Error("Game/BallOpen", ("super", kind), ("count", count)), Is.EqualTo(error));
        Assert.That(ReadAccount().Ball + ReadAccount().BallSuper, Is.EqualTo(owned * 2 - (error == "0" ? count : 0)));
    }

    [Test]
    public void Late_attempt_counts_after_a_fault_of_the_server_but_not_after_a_reply()
    {
        // The order identifies a request. As it stays the same, the next two calls count as one
        // request sent twice.
        Player.Order = 1;
        Change(account => account.Ball = 0);
        Assert.That(Open(), Is.EqualTo(ErrorCode.TooFewBalls));
        Change(account => account.Ball = 5);
        // The refusal is repeated although there are balls by now, and none is used up.
        Assert.That((Open(), ReadAccount().Ball), Is.EqualTo((ErrorCode.TooFewBalls, 5)));

        Player.Order = 2;
        // Makes each update of an account fail inside the database, so the request breaks off
        // before anything is stored.
        Sql("CREATE TRIGGER fault BEFORE UPDATE ON account BEGIN SELECT RAISE(ABORT, 'fault'); END");
        Assert.That(() => Open(), Throws.Exception);
        Sql("DROP TRIGGER fault");
        ServerLog.Clear();
        // Same order as the failed attempt. Since no reply was stored for it, the ball is now
        // really opened: 5 become 4.
        Assert.That((Open(), ReadAccount().Ball), Is.EqualTo((ErrorCode.None, 4)));

        Change(account => account.Ball = 20);
        // Twelve requests, with orders 3 to 14, leave 8 of the 20 balls and push the reply to
        // order 3 out of the store.
        for (Player.Order = 3; Player.Order < 15; Player.Order++) Open();
        Player.Order = 3;
        // A request too old to be answered from the store must not be carried out again, so the 8
        // balls remain.
        Assert.That((Open(), ReadAccount().Ball), Is.EqualTo((ErrorCode.Unclear, 8)), "its reply is no longer stored");

        ErrorCode Open() => Player.Refusal("Game/BallOpen", ("super", 0), ("count", 1));
    }

    [Test]
    public void Thirtieth_super_ball_contains_a_missing_hero_and_restarts_the_count()
    {
        // Two balls before the guarantee, the player has all heroes but one, so only she can come
        // as a new hero.
        Change(account =>
        {
            account.BallSuper = 3;
            account.GuaranteedHeroCount = 28;
            account.School.BallSuperOpen = 28;
            foreach (int id in Content.Heroes.Keys.Where(id =>
                id != Joan && !account.Heroes.Exists(hero => hero.id == id)).ToArray())
                account.AddHero(id, Content);
            account.Heroes.RemoveAll(hero => hero.id == Joan);
        });
        var replies = Enumerable.Range(0, 3).Select(_ => Open(1)).ToArray();
        // The count reaches 30 with the guaranteed hero and starts again at 1 with the next ball.
        Assert.That(replies.Select(reply => (int)reply["open_ball_super"]!), Is.EqualTo((int[])[29, 30, 1]));
        Assert.That(
            (ReadAccount().Heroes.Exists(hero => hero.id == Joan),
                replies.Sum(reply => reply["r_hero"]!.AsArray().Count)), Is.EqualTo((true, 1)));
        // The restarted count survives a new login, while the total in School goes on: 28 and 3
        // make 31.
        Assert.That(((int)Player.SignIn()["open_ball_super"]!, ReadAccount().School.BallSuperOpen),
            Is.EqualTo((1, 31)));
    }

    [Test]
    public void First_super_ball_contains_a_new_hero_and_later_ones_only_by_chance()
    {
        Change(account => account.BallSuper = 29);
        int known = ReadAccount().Heroes.Count;
        // Single throws unless exactly one new hero came.
        int came = (int)Open(1)["r_hero"]!.AsArray().Single()!;
        Assert.That((ReadAccount().Heroes.Count, ReadAccount().Heroes.Exists(hero => hero.id == came)),
            Is.EqualTo((known + 1, true)));
        // With the first ball these make 29, so the guarantee of the thirtieth isn't reached.
        // About 0.56 heroes are expected, and five would be extremely unlikely. The list is needed
        // because it is read twice, and each reading would otherwise open balls again.
        var later = Enumerable.Range(0, 28).Select(_ => Open(1)).ToList();
        Assert.That(later.Sum(reply => reply["r_hero"]!.AsArray().Count), Is.LessThan(5), "the chance is 2 %");
        Assert.That(later.SelectMany(Things).Select(thing => (bool)thing!["message"]!), Is.All.False,
            "there is room for all");
    }

    [Test]
    public void Player_who_owns_everything_still_gets_every_reward_partly_by_mail()
    {
        // Fills everything to the brim. The balls are just enough for the requests below: 40 super
        // balls, and 10 single plus 1000 together.
        Change(account =>
        {
            (account.Ball, account.BallSuper) = (1010, 40);
            foreach (int id in Content.Heroes.Keys) account.AddHero(id, Content);
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (60, 50);
            account.Skins = [.. Content.Skins.Keys];
            foreach (var (shelf, ids) in new[] { (account.Mods, Content.ModRanks.Keys),
                (account.Items, Content.Items.Keys),
                (account.Sprays, Content.SprayRanks.Keys) })
                foreach (int id in ids) shelf[id] = 99;
        });
        // Letters that already exist are subtracted later, so only those caused by the balls are
        // compared.
        int letters = ReadMail().Count, sent = 0;
        for (int i = 0; i < 40; i++) Take(Open(1), 3);
        for (int i = 0; i < 10; i++) Take(Open(0), 1);
        Take(Open(0, 1000), 1000);
        var account = ReadAccount();
        // There must be one letter for each entry marked as sent by mail, and no level or number
        // may rise above where it stood.
        Assert.That(
            (ReadMail().Count - letters, account.Mods.Values.Max(), account.Heroes.Max(hero => hero.r),
                account.School.BallOpen), Is.EqualTo((sent, 99, 60, 1010)));

        // Checks that no card is lost, and adds up the entries that the reply marks as sent by
        // mail.
        void Take(JsonNode reply, int cards)
        {
            Assert.That(Cards(reply), Is.EqualTo(cards));
            sent += Things(reply).Count(entry => (bool)entry!["message"]!);
        }
    }

    [Test]
    public void Hero_drawn_again_gains_levels_up_to_fifty()
    {
        // The next super ball is the thirtieth and must contain a hero. As all are owned, he comes
        // as an upgrade. He stands one level below fifty, so the limit is reached at once.
        Change(account =>
        {
            (account.BallSuper, account.GuaranteedHeroCount) = (1, 29);
            foreach (int id in Content.Heroes.Keys) account.AddHero(id, Content);
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (49, 20);
        });
        var grown = Open(1)["r_hero_upgrade"]!.AsArray().Single()!;
        Assert.That(((int)grown["rank"]!, (int)grown["new_rank"]!, (int)grown["tech"]!), Is.EqualTo((49, 50, 20)));
        // A repeated hero gains 3 to 5 in tech, here from 20.
        Assert.That((int)grown["new_tech"]!, Is.InRange(23, 25));
    }

    [Test]
    public void Only_the_hero_of_the_day_is_sold_and_only_with_missing_skins()
    {
        int guest = Content.Skins.First(skin => skin.Value is { Rank: 2, IsSpecial: false }).Value.Hero;
        // The same condition finds the same skin as above, so the costume belongs to the guest.
        int costume = Content.Skins.First(skin => skin.Value is { Rank: 2, IsSpecial: false }).Key,
            others = Content.Skins.First(skin => skin.Value.Hero != guest).Key;
        Change(account =>
        {
            // The hero costs 9 super balls and the costume 29. With 37, the player is one short
            // for both but can buy the hero alone.
            account.Heroes.RemoveAll(hero => hero.id == guest);
            (account.BallSuper, account.Today.Hero) = (37, guest);
        });
        // The order matters: the first three attempts must be refused without changing anything,
        // as the last one, which succeeds, starts from the same 37 balls.
        string[] refused = [Buy(guest + 1, ""), Buy(guest, $"{others}"), Buy(guest, $"{costume}"), Buy(guest, "")];
        Assert.That(refused, Is.EqualTo((string[])["34", "32", "36", "0"]),
            "wrong hero, wrong skin, one super ball missing");
        // 37 less 9 leaves 28. A second purchase without a skin has nothing left to sell.
        Assert.That((ReadAccount().BallSuper, Buy(guest, "")), Is.EqualTo((28, "13")));
        Change(account => account.BallSuper = 29);
        // The skin is named twice but paid once: all 29 balls are gone and the reply lists it
        // once. The hero is 0 because he was already owned.
        var dressed = Player.Ask("Game/TodayHeroPurchase", ("hero_id", guest), ("skin_id", $"{costume},{costume}"));
        Assert.That(((int)dressed["hero_id"]!, (string?)dressed["skin_id"], (int)dressed["t_ball_super"]!),
            Is.EqualTo((0, $"{costume}", 0)));

        Change(account => account.BallSuper = 50);
        Assert.That((Buy(guest, $"{costume}"), ReadAccount().BallSuper), Is.EqualTo(("13", 50)),
            "the player has both");
        // Now only the skin is owned. Of the 50 balls, 9 are taken for the hero and nothing for
        // the costume.
        Change(account => account.Heroes.RemoveAll(hero => hero.id == guest));
        Assert.That((Buy(guest, $"{costume}"), ReadAccount().BallSuper), Is.EqualTo(("0", 41)),
            "he pays only for the hero");

        string Buy(int hero, string skins) =>
            Player.Error("Game/TodayHeroPurchase", ("hero_id", hero), ("skin_id", skins));
    }

    [Test]
    public void Time_box_opens_every_eight_hours_and_holds_more_with_a_pass()
    {
        // The second attempt comes at once and is refused, and the login names the same time for
        // the next opening as the reply did.
        var first = Player.Ask("Game/TimeBoxOpen", ("t", 1));
        Assert.That(
            ((int)first["r_gold"]!, Player.Error("Game/TimeBoxOpen", ("t", 1)), (double)Player.SignIn()["time_box"]!),
            Is.EqualTo((5000, "13", (double)first["next_time"]!)));
        // Exactly eight hours are enough. The pass is added only now, so the first box shows the
        // amount without it.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddHours(8));
        Change(account => account.AddPass(1, Time.GetUtcNow().UtcDateTime));
        var second = Player.Ask("Game/TimeBoxOpen", ("t", 1));
        Assert.That(((int)second["r_gold"]!, Content.ModRanks[(int)second["r_mod"]!]),
            Is.EqualTo((12000, Rarity.Rare)));
    }

    JsonNode Open(int kind, int count = 1) => Player.Ask("Game/BallOpen", ("super", kind), ("count", count));

    /// <summary>
    /// Joins the lists of mods, items and sprays, whose entries share the fields "count" and
    /// "message".
    /// </summary>
    static IEnumerable<JsonNode?> Things(JsonNode reply) =>
        new[] { "r_mod", "r_item", "r_spray" }.SelectMany(kind => reply[kind]!.AsArray());

    /// <summary>
    /// Mods, items and sprays are summed by count, as one entry can stand for several cards. In the
    /// other lists each entry is one card.
    /// </summary>
    static int Cards(JsonNode reply) =>
        Things(reply).Sum(entry => (int)entry!["count"]!)
            + new[] { "r_gold", "r_chip", "r_hero", "r_hero_upgrade", "r_skin" }.Sum(kind =>
                reply[kind]!.AsArray().Count);
}
