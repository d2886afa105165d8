/*
 * Checks what happens to a player's mods, items, skins, sprays and heroes when they are equipped,
 * sent exploring, overclocked or turned into chips. The tests write the starting stock straight
 * into the stored account with Change, send the game's requests through Player, and compare the
 * reply or the account read back. Chance and time are controlled by Dice.FixedResult and
 * Time.Reach, so outcomes at exact limits can be tested. Most replies are judged by their error
 * text, where "0" means accepted.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class InventoryTests : ServerBed
{
    /// <summary>
    /// Hero ids. The test account has Alexander from the start, whereas Siegfried must be added
    /// before use.
    /// </summary>
    const int Alexander = 1, Siegfried = 2;

    [Test]
    public void Mods_need_an_open_slot_and_equipping_the_last_super_mod_costs_gold_and_chips()
    {
        // In ModRanks, rank 3 marks the super mods and rank 0 the normal ones used here.
        int[] supers = [.. Content.ModRanks.Where(pair => pair.Value == 3).Select(pair => pair.Key).Take(2)];
        int normal = Content.ModRanks.First(pair => pair.Value == 0).Key;
        Change(account =>
        {
            account.Gold = 300_000;
            account.Chip = 200;
            account.Mods[supers[0]] = 2;
            account.Mods[supers[1]] = 1;
            account.Mods[normal] = 2;
            // At this level slots 0 and 1 are open and slot 2 is still locked.
            account.GetHero(Alexander).t = 19;
        });
        JsonNode Equip(int slot, int mod) =>
            Player.Ask("Game/ModEquip", ("hero_id", Alexander), ("mod_index", slot), ("mod_id", mod));

        // Taking one of two copies is free and leaves 1. The only copy of the second super mod
        // costs 100,000 gold and 100 of the 200 chips, and its count is still reported as 1.
        var plain = Equip(0, supers[0]);
        Assert.That((string?)Equip(0, supers[0])["E"], Is.EqualTo("1"), "it is equipped there already");
        var last = Equip(0, supers[1]);
        Assert.That(
            ((int)plain["mod_count"]!, (int)plain["c_gold"]!, (int)last["mod_count"]!, (int)last["c_gold"]!,
                (int)last["t_chip"]!), Is.EqualTo((1, 0, 1, 100_000, 100)));
        // Slot 0 holds a super mod, so another one in slot 1 is refused, but a normal one fits
        // there and leaves 1 of 2.
        Assert.That(
            ((string?)Equip(1, supers[0])["E"], (string?)Equip(2, normal)["E"], (int?)Equip(1, normal)["mod_count"]),
            Is.EqualTo(("31", "31", 1)), "a hero can have one super mod, and the third slot is locked");
    }

    [Test]
    public void Item_fits_only_some_heroes_and_the_best_ones_return_to_the_inventory()
    {
        // ItemKinds maps an item's kind to the heroes who can wear it.
        var fitting = Content.Items.Where(pair => Content.ItemKinds[pair.Value.Kind].Contains(Alexander)).ToList();
        int best = fitting.Find(pair => pair.Value is { Rank: 2, Grade: 9 } or { Rank: 3, Grade: 9 }).Key,
            other = fitting.Find(pair => pair.Key != best).Key;
        int foreign = Content.Items.First(pair => !Content.ItemKinds[pair.Value.Kind].Contains(Alexander)).Key;
        Change(account =>
        {
            account.Items[best] = 1;
            account.Items[other] = 2;
            account.Items[foreign] = 1;
        });
        string Equip(int item) => Player.Error("Game/ItemEquip", ("hero_id", Alexander), ("item_id", item));

        // One skin of Alexander's, one of another hero's and then id 0 are tried in turn. The
        // account owns both skins, so the refusal "32" comes from the wrong hero and not from a
        // missing skin.
        var skins = Content.Skins.Where(pair => pair.Value.Hero == Alexander).Take(1)
            .Concat(Content.Skins.Where(pair => pair.Value.Hero != Alexander).Take(1))
            .Select(pair => pair.Key).ToList();
        Change(account => account.Skins = [.. skins]);
        Assert.That(
            skins.Append(0)
                .Select(skin => Player.Error("Game/HeroEquipSkin", ("hero_id", Alexander), ("skin_id", skin))),
                Is.EqualTo((string[])["0", "32", "0"]));
        // The order matters: best goes from 1 to 0, then other goes from 2 to 1 and puts best back
        // to 1. Wearing other again and wearing the foreign item are refused and change nothing,
        // so one of each is left.
        Assert.That((Equip(best), Equip(other), Equip(other), Equip(foreign)), Is.EqualTo(("0", "0", "1", "1")));
        Assert.That(ReadAccount().Items,
            Is.EquivalentTo(new Dictionary<int, int> { [best] = 1, [other] = 1, [foreign] = 1 }));
    }

    [Test]
    public void Explorations_are_counted_by_the_origin_of_the_hero()
    {
        // One hero of race 1, two of race 2 and three of race 3 give each counter a different
        // number, so mixed-up counters would show.
        foreach (int race in (int[])[1, 2, 2, 3, 3, 3])
        {
            // Writes the exploration directly into the first place, which the request calls number
            // 1. This skips the price and the checks of HeroExplorationStart.
            Change(account =>
            {
                account.Work.exploration_hero[0] = Content.Heroes.First(hero => hero.Value.Race == race).Key;
                account.Work.exploration_hour[0] = 1;
            });
            Assert.That(Player.Error("Game/HeroExplorationEnd", ("number", 1)), Is.EqualTo("0"));
        }
        var school = ReadAccount().School;
        Assert.That(
            (school.HistoryExplorationCount, school.MythologyExplorationCount, school.LiteratureExplorationCount,
                school.TotalExplorationCount), Is.EqualTo((1, 2, 3, 6)));
    }

    [Test]
    public void Hero_on_exploration_is_away_until_the_hour_is_over()
    {
        Change(account =>
        {
            account.Gold = 6000;
            account.Heroes.Add(new() { id = Siegfried, r = 30, t = 30 });
        });
        (string, object)[] Plan(int hero, int hours) => [("hero_id", hero), ("distance", hours)];

        Assert.That(Player.Error("Game/HeroExplorationStart", Plan(Alexander, 1)), Is.EqualTo("14"),
            "a hero in a lineup can't leave");
        // One hour costs 5000 of the 6000 gold.
        var begun = Player.Ask("Game/HeroExplorationStart", Plan(Siegfried, 1));
        Assert.That(((int)begun["number"]!, (int)begun["c_gold"]!, (int)begun["t_gold"]!), Is.EqualTo((1, 5000, 1000)));
        // While the hero is away he can't be sent again ("25"), and the exploration can't be ended
        // early ("14").
        Assert.That(
            (Player.Error("Game/HeroExplorationStart", Plan(Siegfried, 1)),
                Player.Error("Game/HeroExplorationEnd", ("number", 1))), Is.EqualTo(("25", "14")));

        // Exactly one hour is enough; no further second has to pass.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddHours(1));
        int before = ReadAccount().Chip;
        var found = Player.Ask("Game/HeroExplorationEnd", ("number", 1));
        // An hour brings exactly one find. If it isn't chips, r_chip is empty, its sum is 0 and
        // the chips must be unchanged.
        Assert.That((Cards(found), (int)found["t_chip"]! - before),
            Is.EqualTo((1, found["r_chip"]!.AsArray().Sum(chip => (int)chip!))));
        Assert.That(Player.Error("Game/HeroExplorationEnd", ("number", 1)), Is.EqualTo("4"), "once");

        // The gold is eight times the price of an hour. World mission 19 is put in place so that
        // its counter c can rise to 1.
        Change(account => (account.Gold, account.Today.WorldMissions) = (40_000, [new() { i = 19 }]));
        Player.Ask("Game/HeroExplorationStart", Plan(Siegfried, 8));
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddHours(8));
        Assert.That(
            (Cards(Player.Ask("Game/HeroExplorationEnd", ("number", 1))), ReadAccount().Today.WorldMissions[0].c),
            Is.EqualTo((3, 1)), "a long exploration brings three items and counts for the world mission");

        // Counts the entries of the four reward lists, whatever kind of thing they hold.
        static int Cards(JsonNode found) =>
            ((string[])["r_chip", "r_mod", "r_item", "r_spray"]).Sum(kind => found[kind]!.AsArray().Count);
    }

    /// <summary>
    /// Each case raises one level by one, and the chance follows that level alone: from 60 to 61
    /// the tech succeeds with 0.04, even though the rank of 50 would have 0.5.
    /// </summary>
    [TestCase(50, 60, 51, 60, 0.5)]
    [TestCase(50, 60, 50, 61, 0.04)]
    [TestCase(60, 50, 60, 51, 0.5)]
    [TestCase(94, 98, 95, 98, 0.0005)]
    [TestCase(94, 98, 94, 99, 0.0001)]
    public void Overclocking_succeeds_by_the_chance_of_the_level_that_rises(int rank, int tech, int newRank,
        int newTech, double chance)
    {
        foreach (bool succeeds in (bool[])[true, false])
        {
            // Runs in both passes, because the success in the first has raised a level and spent
            // currency.
            Change(account =>
            {
                (account.Gold, account.Chip) = (100_000_000, 100_000_000);
                (account.GetHero(Alexander).r, account.GetHero(Alexander).t) = (rank, tech);
            });
            // The attempt succeeds only when the dice are below the chance: for 0.5, a result of
            // 0.4995 succeeds and 0.5 itself fails.
            Dice.FixedResult = succeeds ? chance * 0.999 : chance;
            var reply =
                Player.Ask("Game/HeroOverclock", ("hero_id", Alexander), ("new_rank", newRank), ("new_tech", newTech));
            Assert.That(((int)reply["rank"]!, (int)reply["tech"]!),
                Is.EqualTo(succeeds ? (newRank, newTech) : (rank, tech)));
        }
    }

    /// <summary>
    /// In the first two cases one level is still 49; in the third both are 50 but both are to rise
    /// at once.
    /// </summary>
    [TestCase(50, 49, 51, 49)]
    [TestCase(49, 50, 49, 51)]
    [TestCase(50, 50, 51, 51)]
    public void Overclocking_raises_one_level_and_needs_both_at_50(int rank, int tech, int newRank, int newTech)
    {
        // Ample gold and chips rule out poverty as the reason for the refusal.
        Change(account =>
        {
            account.Gold = 1_000_000;
            account.Chip = 1_000_000;
            account.GetHero(Alexander).r = rank;
            account.GetHero(Alexander).t = tech;
        });
        Assert.That(
            Player.Refusal("Game/HeroOverclock", ("hero_id", Alexander), ("new_rank", newRank), ("new_tech", newTech)),
            Is.EqualTo(ErrorCode.Unclear));
    }

    /// <summary>
    /// The first three cases fail because of the rank, with a valid count of 1. The last two use a
    /// cheap mod and fail because of the count.
    /// </summary>
    [TestCase("Mod", 3, 1)]
    [TestCase("Item", 2, 1)]
    [TestCase("Spray", 2, 1)]
    [TestCase("Mod", 0, 0)]
    [TestCase("Mod", 0, -1)]
    public void Only_cheap_things_and_at_least_one_become_chips(string kind, int rank, int count)
    {
        int id = kind switch
        {
            "Mod" => Content.ModRanks.First(pair => pair.Value == rank).Key,
            "Item" => Content.Items.First(pair => pair.Value.Rank == rank).Key,
            _ => Content.SprayRanks.First(pair => pair.Value == rank).Key,
        };
        // Puts five under the same id into all three inventories, so one line serves each kind and
        // the stock can't cause the refusal.
        Change(account => account.Mods[id] = account.Items[id] = account.Sprays[id] = 5);
        Assert.That(Player.Refusal($"Game/{kind}ToChip", ($"{kind.ToLowerInvariant()}_id", id), ("count", count)),
            Is.EqualTo(ErrorCode.Unclear));
    }

    /// <summary>
    /// The other level is 50 in both cases, so the rule that both must have reached 50 is met and
    /// only the upper limit refuses.
    /// </summary>
    [TestCase(99, 50, 100, 50)]
    [TestCase(50, 99, 50, 100)]
    public void Neither_level_rises_above_99(int rank, int tech, int newRank, int newTech)
    {
        Change(account => (account.GetHero(Alexander).r, account.GetHero(Alexander).t) = (rank, tech));
        Assert.That(
            Player.Refusal("Game/HeroOverclock", ("hero_id", Alexander), ("new_rank", newRank), ("new_tech", newTech)),
            Is.EqualTo(ErrorCode.HeroFullyGrown));
    }

    [Test]
    public void Item_without_room_is_mailed_and_kept_for_thirty_days()
    {
        var fitting = Content.Items.Where(pair => Content.ItemKinds[pair.Value.Kind].Contains(Alexander)).ToList();
        int best = fitting.Find(pair => pair.Value is { Rank: 2, Grade: 9 }).Key,
            other = fitting.Find(pair => pair.Key != best).Key;
        // Empties the mailbox so that Single finds only the letter that the exchange sends.
        ChangeMail(mail => mail.Clear());
        Change(account =>
        {
            // The hero wears one more of an item of which 99 are in stock. Taking it off finds no
            // room for a hundredth, so it goes into a letter.
            account.GetHero(Alexander).i = best;
            account.Items[best] = 99;
            account.Items[other] = 1;
        });
        Player.Ask("Game/ItemEquip", ("hero_id", Alexander), ("item_id", other));
        var letter = ReadMail().Single();
        // The letter has number 2 although the mailbox was emptied, so numbering doesn't begin
        // again at 1.
        Assert.That(
            (letter.seq, letter.kind, letter.legendary_item_id, letter.legendary_item_count, letter.delete_date),
            Is.EqualTo((2, 52, best, 1, "2026-06-04 00:00:00")));

        // One minute before the delete date the letter is still there; at the date itself it is
        // gone.
        Time.Reach(new(2026, 6, 3, 23, 59, 0));
        Player.Ask("Game/SessionCheck");
        Assert.That(ReadMail().ConvertAll(one => one.subject), Is.EqualTo([letter.subject, "second"]),
            "a returning player gets a new letter");
        Time.Reach(new(2026, 6, 4));
        Player.Ask("Game/SessionCheck");
        Assert.That(ReadMail().ConvertAll(one => one.subject), Is.EqualTo(["second"]));
    }
}
