/*
 * Checks the mixing of four mods, items or heroes into one: the price, what is used up, where the
 * result goes and which requests are refused. Each test sets up the account directly, sends the
 * request and reads the account back. Results are random, so the tests compare them with the lists
 * from MixRules or arrange the account so that few results are possible.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class MixTests : ServerBed
{
    [Test]
    public void Mixing_gives_only_listed_mods_and_is_paid_once()
    {
        var mods = Content.Mods.Where(mod => mod.Rank == 3).Take(2).ToList();
        Change(account =>
        {
            account.Gold = 50_000;
            account.Mods[mods[0].Id] = 3;
            account.Mods[mods[1].Id] = 1;
        });
        string four = $"{mods[0].Id},{mods[0].Id},{mods[1].Id},{mods[0].Id}";
        var reply = Player.Ask("Game/ModMix", ("mod_id", four));
        int came = (int)reply["mod_id"]!;
        Assert.That((int)reply["count"]!, Is.EqualTo(1));
        Assert.That(MixRules.Mods(Content.Mods), Does.Contain(came));
        // 50,000 less the price of 20,000. The sum covers the result as well as both sources, so
        // it is 1 even if the result is one of the mods put in.
        Assert.That(
            (ReadAccount().Gold,
                ReadAccount().Mods.Where(one => mods.Exists(mod => mod.Id == one.Key) || one.Key == came)
                    .Sum(one => one.Value),
                ReadAccount().School.ModCombineCount),
            Is.EqualTo((30_000, 1, 1)));
        Assert.That(Player.Error("Game/ModMix", ("mod_id", four)), Is.EqualTo("28"), "the mods were used up");

        var weapon = Content.Weapons.First(one => one.Rank == 2 && one.Grade == 1);
        Change(account => account.Items[weapon.Id] = 99);
        came =
            (int)Player.Ask("Game/ItemMix",
                ("item_id", $"{weapon.Id},{weapon.Id},{weapon.Id},{weapon.Id}"))["item_id"]!;
        Assert.That((ReadAccount().Gold, ReadAccount().Items[weapon.Id], ReadAccount().Items[came]),
            Is.EqualTo((20_000, 95, 1)));
        // One short of the 10,000 that the item mix above cost.
        Change(account => account.Gold = 9_999);
        Assert.That(Player.Error("Game/ItemMix", ("item_id", $"{weapon.Id},{weapon.Id},{weapon.Id},{weapon.Id}")),
            Is.EqualTo("12"));
        Assert.That(ReadAccount().Items[weapon.Id], Is.EqualTo(95), "a refused request changes nothing");
    }

    [TestCase("mod")]
    [TestCase("item")]
    public void Result_that_has_no_room_comes_by_mail(string kind)
    {
        int[] four = kind == "mod" ? [.. Content.Mods.Where(mod => mod.Rank == 3).Take(1).Select(mod => mod.Id)]
            : [.. Content.Weapons.Where(one => one.Rank == 2 && one.Grade == 1).Take(1).Select(one => one.Id)];
        ChangeMail(mail => mail.Clear());
        Change(account =>
        {
            account.Gold = 50_000;
            // Every kind is full at 99 except the source, which has just the four to be used up.
            // The result therefore fits only if it is the source itself, whose count has dropped
            // to 0.
            foreach (var one in Content.Mods) account.Mods[one.Id] = 99;
            foreach (var one in Content.Weapons) account.Items[one.Id] = 99;
            (kind == "mod" ? account.Mods : account.Items)[four[0]] = 4;
        });
        var reply = Player.Ask($"Game/{(kind == "mod" ? "Mod" : "Item")}Mix",
            ($"{kind}_id", string.Join(',', Enumerable.Repeat(four[0], 4))));
        bool hasRoom = (int)reply[$"{kind}_id"]! == four[0];
        // With room, one piece is booked and no mail comes. Without it the count is 0 and a letter
        // with the kind as its subject arrives.
        Assert.That(((int)reply["count"]!, string.Join(' ', ReadMail().Select(letter => letter.subject))),
            Is.EqualTo(hasRoom ? (1, "") : (0, kind)));
    }

    [Test]
    public void Mixed_heroes_leave_every_lineup_and_a_returned_hero_keeps_everything()
    {
        int[] four = [.. Content.Heroes.Where(one =>
            !one.Value.IsSpecial && !ReadAccount().Heroes.Exists(hero => hero.id == one.Key)).Select(one => one.Key)
            .Take(4)];
        string wish = string.Join(',', four);
        // Refused because the account does not own these heroes yet.
        Assert.That(Player.Error("Game/HeroMix", ("hero_id", wish)), Is.EqualTo("24"));
        void Gather(Account account)
        {
            // Exactly the price of one mix, so the gold must end at 0.
            account.Gold = 50_000;
            // With all other heroes owned, the result must be one of the four.
            foreach (int id in Content.Heroes.Where(one => !one.Value.IsSpecial).Select(one => one.Key))
                account.AddHero(id, Content);
            // A value that a newly added hero would not be expected to have, to show that the
            // returned one was kept and not made anew.
            foreach (int id in four) account.GetHero(id).r = 12;
            var lineup = account.Lineups[LineupKind.World];
            lineup.pos = 2;
            lineup.line_up[0] = lineup.line_up[2] = $"{wish},{account.Heroes[0].id}";
        }
        Change(Gather);
        int came = (int)Player.Ask("Game/HeroMix", ("hero_id", wish))["hero_id"]!;
        var now = ReadAccount();
        var lineup = now.Lineups[LineupKind.World];
        int[][] left = [.. new[] { 0, 2 }.Select(slot =>
            RequestContext.Numbers(lineup.line_up[slot], 5).Where(id => id != 0).ToArray())];
        Assert.That(four, Does.Contain(came));
        Assert.That(
            (now.Gold, now.School.HeroCombineCount,
                now.Heroes.Where(hero => four.Contains(hero.id)).Select(hero => (hero.id, (int)hero.r))),
                Is.EqualTo((0, 1, new[] { (came, 12) })));
        // The three lost heroes are gone from both slots, while the returned one and the hero who
        // was not mixed keep their places.
        Assert.That(left, Is.All.EquivalentTo(new[] { came, now.Heroes[0].id }));

        Change(account =>
        {
            // The first mix used up three heroes and all the gold, so both are restored before the
            // refusals are tested.
            Gather(account);
            account.Work.exploration_hero[0] = four[1];
        });
        Assert.That(Player.Error("Game/HeroMix", ("hero_id", wish)), Is.EqualTo("25"));
        // Naming a hero twice is refused. The one on an exploration is left out, so that he cannot
        // be the cause.
        Assert.That(Player.Error("Game/HeroMix", ("hero_id", $"{four[0]},{four[0]},{four[2]},{four[3]}")),
            Is.EqualTo("1"));
        Assert.That(
            Player.Error("Game/HeroMix",
                ("hero_id", string.Join(',', ReadAccount().GetLineup(LineupKind.World).Select(hero => hero.id).Take(4)))),
                Is.EqualTo("1"), "the lineup needs these heroes");
        Assert.That(ReadAccount().Gold, Is.EqualTo(50_000));
    }

    [Test]
    public void Mixed_weapon_is_always_on_the_list_of_possible_results()
    {
        const int Tries = 200;
        // A fixed seed, so that a failure can be repeated.
        var dice = new Random(7);
        var fine = Content.Weapons.Where(one => MixRules.Takes(MixRules.Kind.Item, one.Rank)).ToList();
        var failed = new List<string>();
        for (int i = 0; i < Tries; i++)
        {
            if (i == 0) Change(account =>
            {
                account.Gold = int.MaxValue;
                foreach (var one in fine) account.Items[one.Id] = 90;
            });
            MixRules.Weapon[] four = [.. Enumerable.Range(0, 4).Select(_ => fine[dice.Next(fine.Count)])];
            // Random draws seldom give four of a kind, so every fourth round forces it.
            if (i % 4 == 0) Array.Fill(four, four[0]);
            string ids = string.Join(',', four.Select(one => one.Id));
            var reply = Player.Ask("Game/ItemMix", ("item_id", ids));
            var list = MixRules.Items(Content.Weapons, four);
            // An empty list means that the four cannot be mixed, and the server must then answer
            // with error 1. Otherwise the item must be on the list; a reply without one counts as
            // 0 and fails.
            if (list.Count == 0 ? (string?)reply["E"] != "1" : !list.Contains((int?)reply["item_id"] ?? 0))
                failed.Add($"{ids}: {reply}");
        }
        Assert.That(failed, Is.Empty);
    }
}
