/*
 * Tests clan researches through the server's own requests: mods and items are donated into a
 * research's basket, the research is begun, and its effect is read off as the price of a league
 * match. Give, Begin and Basket each send one request and return text, so a sequence can be
 * checked as one tuple, whose elements run from left to right. Change and AccountStore set up
 * stored state directly, and Pass moves the clock so that researches run out and bots donate.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>A clan research from the first donated item until it expires.</summary>
public sealed class ClanResearchTests : ServerBed
{
    const int Lunch = 111, Discount = 112;

    [Test]
    public void Clan_research_takes_only_what_is_missing_and_then_lowers_the_match_price()
    {
        Change(account =>
        {
            account.Mods[11] = 30;
            account.Items[1105] = 4;
            account.Mods[1] = 30;
            account.Mods[21] = 30;
            account.Items[1106] = 5;
            account.Gold = 10_000;
        });
        Assert.That(Player.Error("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True")), Is.EqualTo("0"));
        // Two different refusals: 31 because Discount builds on Lunch, and 14 because Lunch's
        // basket still lacks everything.
        Assert.That((Give(Discount, "1", "1"), Begin(Lunch)), Is.EqualTo(("31", "14")),
            "the first research must be completed before the second");
        Assert.That((Give(Lunch, "11", "2"), Basket(Lunch), ReadAccount().Mods[11]),
            Is.EqualTo(("0", "2 0 0 0 0", 28)));
        // Lunch needs 20 of mod 11 and 3 of item 1105. Two mods are in already, so 18 of the 28
        // offered are taken and 10 stay; one of the four items stays.
        Assert.That(
            (Give(Lunch, "11", "28", "1105", "4"), Basket(Lunch), ReadAccount().Mods[11], ReadAccount().Items[1105]),
            Is.EqualTo(("0", "20 0 0 3 0", 10, 1)), "it takes no more than it lacks");
        // A switch expression binds tighter than multiplication, so each count is multiplied by
        // the points of its rank. If both were of rank 0, the sum would be 20 + 3 = 23.
        int worth = 20 * Content.ModRanks[11] switch { 0 => 1, 1 => 3, 2 => 10, _ => 30 }
            + 3 * Content.Items[1105].Rank switch { 0 => 1, 1 => 3, 2 => 10, _ => 30 };
        Assert.That((int)Player.Ask("Game/ClanInfo")["user_list"]![0]!["clan_contribution"]!, Is.EqualTo(worth),
            "better things are worth more");
        Assert.That((Give(Lunch, "12", "1"), Give(Lunch, "11", "-5"), ReadAccount().Mods[11]),
            Is.EqualTo(("1", "1", 10)));
        int full = Price();
        Assert.That((Begin(Lunch), Begin(Lunch), Give(Lunch, "11", "1")), Is.EqualTo(("0", "13", "13")));
        Assert.That((full, Price()), Is.EqualTo((1000, 970)));

        // The reductions add up: 30 for Lunch and 100 for Discount leave 870 of 1000, whereas 10%
        // off 970 would leave 873. Beginning also empties the basket.
        Assert.That((Give(Discount, "1,21", "30,30", "1106", "5"), Begin(Discount), Price(), Basket(Discount)),
            Is.EqualTo(("0", "0", 870, "0 0 0 0 0")));
        // The price returns to 970 and not to 1000, so Lunch still counts after three days while
        // Discount has ended.
        Pass(TimeSpan.FromDays(3));
        Player.SignIn();
        Assert.That(Price(), Is.EqualTo(970), "the research has expired");
        Assert.That(News(), Is.SupersetOf((string[])["13 111", "12 111", "13 112", "12 112", "14 112"]));

        for (int i = 0; i < 2; i++)
        {
            Change(account =>
            {
                account.Mods[1] = 30;
                account.Mods[21] = 30;
                account.Items[1106] = 5;
            });
            Assert.That((Give(Discount, "1,21", "30,30", "1106", "5"), Begin(Discount), Price()),
                Is.EqualTo(("0", "0", 870)), "it begins anew");
            Pass(TimeSpan.FromHours(3));
        }
        // Discount has been begun three times by now, yet the history holds its entry of kind 14,
        // the expiry, just once.
        Assert.That(News().Count(news => news == "14 112"), Is.EqualTo(1));
    }

    [Test]
    public void Donation_counts_by_the_rank_of_the_mod_or_item()
    {
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        var needs = from research in Content.ClanResearches.Values
                    from need in research.Needs.Index()
                    where need.Item.Id > 0
                    let isMod = need.Index < ClanResearch.ModPlaces
                    select (research, isMod, need.Item.Id,
                        Rank: isMod ? Content.ModRanks[need.Item.Id] : Content.Items[need.Item.Id].Rank);
        foreach (var (research, isMod, id, rank) in needs.DistinctBy(need => (need.isMod, need.Rank)))
        {
            Change(account => account.Mods[id] = account.Items[id] = 1);
            using (var store = new AccountStore(Path))
                store.RunTransaction(() =>
                {
                    var clan = store.Clans.Find(one => one.Name == "OddSocks")!;
                    // With the preceding researches done, the donation isn't refused with 31.
                    // Gifts goes back to zero so that the contribution read below comes from this
                    // donation alone.
                    clan.Research = new() { Done = [.. research.Before] };
                    return clan.Members[0].Gifts = 0;
                });
            Assert.That(isMod ? Give(research.Id, $"{id}", "1") : Give(research.Id, "", "", $"{id}", "1"),
                Is.EqualTo("0"));
            Assert.That((int)Player.Ask("Game/ClanInfo")["user_list"]![0]!["clan_contribution"]!,
                Is.EqualTo(rank switch { 0 => 1, 1 => 3, 2 => 10, _ => 30 }));
        }
    }

    [Test]
    public void Bots_supply_the_rest_of_a_clan_research_and_start_it()
    {
        Change(account => account.Mods[1] = 1);
        var open = Player.Ask("Game/ClanList", ("num", 0))["list"]!.AsArray().First(node => (bool)node!["visible"]!)!;
        Assert.That((Player.Error("Game/ClanJoin", ("seq", open["seq"]!)), Begin(Discount)), Is.EqualTo(("0", "42")),
            "only captain and mates may start it");
        // The player owns a single mod and may not begin the research, so whatever else the basket
        // needs, and the start itself, must come from the bots.
        Assert.That(Give(Discount, "1", "1"), Is.EqualTo("0"));
        for (int day = 0; day < 30 && !News().Contains("12 112"); day++)
        {
            Pass(TimeSpan.FromDays(1));
            Player.SignIn();
        }
        Assert.That((News().Contains("12 112"), (int)Player.Ask("Game/ClanInfo")["my_clan"]!["a_b_l"]![0]!["id"]!),
            Is.EqualTo((true, Discount)));
    }

    /// <summary>Price of the next league match after five matches today.</summary>
    int Price()
    {
        // Both values are set anew on each call, so earlier matches and rewards don't distort the
        // price. The account's former gold is lost.
        Change(account => (account.League.Tries, account.Gold) = (5, 5000));
        Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" });
        return 5000 - ReadAccount().Gold;
    }

    string Begin(int research) => Player.Error("Game/ClanResearchReward", ("research_id", research));

    string Give(int research, string mods, string counts, string items = "", string itemCounts = "") =>
        Player.Error("Game/ClanResearchDonation", ("research_id", research), ("mod_id", mods), ("mod_count", counts),
            ("item_id", items), ("item_count", itemCounts));

    /// <summary>
    /// The var pattern matches whatever comes back and merely names the answer. Three counts of
    /// mods come first, then two of items: "20 0 0 3 0".
    /// </summary>
    string Basket(int research) => Player.Ask("Game/ClanResearchInfo", ("research_id", research)) is var basket
        ? $"{basket["m_c_1"]} {basket["m_c_2"]} {basket["m_c_3"]} {basket["i_c_1"]} {basket["i_c_2"]}"
        : "";

    string[] News() =>
        [.. Player.Ask("Game/ClanHistoryList")["list"]!.AsArray().Select(node => $"{node!["kind"]} {node["v1"]}")];

    void Pass(TimeSpan time) => Time.Reach(Time.GetUtcNow().UtcDateTime + time);

    [TestCase(0)]
    [TestCase(2)]
    public void Bot_donates_a_piece_for_as_many_battles_as_it_is_worth(int joined)
    {
        Change(account => account.Mods[11] = 1);
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "False"));
        using (var store = new AccountStore(Path))
            store.RunTransaction(() =>
            {
                var clan = store.Clans.Find(clan => clan.Name == "OddSocks")!;
                clan.Members.Add(
                    new() { Id = -Content.Bots.All.First(bot => bot.plays_a_day == 40).id,
                        Since = clan.Founded.AddDays(joined) });
                return true;
            });
        Assert.That(Give(Lunch, "11", "1"), Is.EqualTo("0"));
        Pass(TimeSpan.FromDays(3));
        int worth = Content.ModRanks[11] switch { 0 => 1, 1 => 3, _ => 10 };
        // Ten battles bring one point, and a piece costs as many points as its rank is worth. At
        // rank 0 a bot there from the start gives 40 * 3 / 10 = 12 pieces, which makes 13 with the
        // player's own; one that joins after two days gives 4.
        Assert.That(Basket(Lunch), Is.EqualTo($"{1 + 40 * (3 - joined) / (10 * worth)} 0 0 0 0"));
        Pass(TimeSpan.FromDays(60));
        Player.SignIn();
        Assert.That((Basket(Lunch), Player.Ask("Game/ClanInfo")["my_clan"]!["r_c_l"]!.AsArray().Count),
            Is.EqualTo(("20 0 0 3 0", 0)), "a research begins by itself only if a bot leads the clan");
    }
}
