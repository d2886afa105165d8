/*
 * Plays tombstone battles against the server and tests the mods that come from them. A battle
 * takes three requests in order: TombstoneUserList gives the opponents, TombstoneStart must repeat
 * one of them exactly, and TombstoneEnd takes a log that BattleLogText.WriteVictory builds from
 * the player's world lineup and the opponent's heroes. A new account is refused the list, so the
 * tests raise Exp first. Where a new day matters, they move the clock with Time.Reach.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Opponents in tombstone battles and the decryption of mods.</summary>
public sealed class TombstoneTests : ServerBed
{
    /// <summary>
    /// The id of a mod, not a rarity: it is what a decryption slot contains, while Rarity.Legendary
    /// chooses the slot.
    /// </summary>
    const int Legendary = 3;

    [Test]
    public void Tombstone_battle_accepts_only_opponents_of_the_last_list()
    {
        Assert.That(Player.Error("Game/TombstoneUserList", ("stageLevel", 0), ("level", 0)), Is.EqualTo("31"),
            "the sync level of the player is too low");
        Change(account => account.Exp = 5000);
        var list = List(0);
        Assert.That((list.Count, list.ToJsonString()), Is.EqualTo((5, List(0).ToJsonString())),
            "the list stays for the day");
        var march = list[1]!;
        // A valid request. The loop below copies it and replaces one value at a time, so each
        // refusal is due to that value alone. Afterwards it is sent unchanged and must be
        // accepted.
        var wish = new Dictionary<string, object?>
        {
            ["auto"] = 1, ["machine_id"] = "here", ["line_up_info"] = march["hero_info"]!.DeepClone(),
            ["target_nickname"] = (string)march["nickname"]!,
            ["stageLevel"] = 0, ["stageId"] = (int)march["stage_id"]!, ["level"] = 0,
        };
        // Needs its own copy, because the battle log below is written from the unchanged heroes in
        // march.
        var weaker = march["hero_info"]!.DeepClone();
        weaker[0]!["r"] = 1;
        foreach (var (what, value) in new (string, object)[] { ("line_up_info", weaker),
            ("line_up_info", new JsonArray(null, null)), ("target_nickname", "Aladdin"), ("stageLevel", 1),
            ("stageId", 99), ("level", 2) })
            Assert.That(
                (string?)Player.AskEncrypted("Game/TombstoneStart",
                    new Dictionary<string, object?>(wish) { [what] = value })["E"], Is.EqualTo("5"), what);

        Assert.That((string?)Player.AskEncrypted("Game/TombstoneStart", wish)["seed"], Is.Not.Empty);
        string log = BattleLogText.WriteVictory(ReadAccount().GetLineup(LineupKind.World), march["hero_info"]!);
        // The log must name the positive values of m0 to m4 of all opposing heroes, in the order
        // of the heroes.
        Assert.That(new BattleLog(log).FoesMods, Is.EqualTo(march["hero_info"]!.AsArray()
            .SelectMany(hero => Enumerable.Range(0, 5).Select(slot => (int)hero![$"m{slot}"]!)).Where(mod => mod > 0)),
            "one of these can be found");
        var won = Player.EndBattle("Game/TombstoneEnd", log, counts: false);
        // Ending the same battle again must return the first reply unchanged.
        Assert.That(
            (Player.EndBattle("Game/TombstoneEnd", log, counts: false).ToJsonString(), (int)won["d_t_p"]!,
                (int)won["r_gold"]!), Is.EqualTo((won.ToJsonString(), 1, Content.Economy.tombstone.gold)));
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1));
        Player.SignIn();
        Assert.That((ReadAccount().Tombstone.DailyTombstone, ReadAccount().Tombstone.TombstoneTry), Is.EqualTo((0, 0)));
        Assert.That((string?)Player.AskEncrypted("Game/TombstoneStart", wish)["seed"], Is.Not.Empty,
            "the page was open at midnight");
        // On the day after the list was given, its opponents were still accepted, though no new
        // list had been requested. One more day later the same request gives 5.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1));
        Assert.That((string?)Player.AskEncrypted("Game/TombstoneStart", wish)["E"], Is.EqualTo("5"));
        Assert.That(List(0).ToJsonString(), Is.Not.EqualTo(list.ToJsonString()), "each day has other opponents");
    }

    [Test]
    public void Everything_that_is_counted_per_day_begins_again_at_midnight()
    {
        Change(account =>
        {
            // Gives each property a value other than its default, so that one which isn't reset
            // shows up below.
            foreach (var (owner, property) in Daily(account))
                property.SetValue(owner, property.PropertyType == typeof(bool) ? true : 3);
        });
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1));
        Player.SignIn();
        // The pattern accepts only a boxed int 0 or false, so a daily property must be an int or a
        // bool. Comparing the names with an empty list makes a failure say which ones were kept.
        Assert.That(
            Daily(ReadAccount()).Where(one => one.Property.GetValue(one.Owner) is not (0 or false))
                .Select(one => one.Property.Name), Is.Empty);

        // Chooses the properties by name. A new daily counter is covered only if it is in Records
        // or Tombstone and its name fits one of these patterns.
        static IEnumerable<(object Owner, System.Reflection.PropertyInfo Property)> Daily(Account account) =>
            from owner in new object[] { account.Records, account.Tombstone }
            from property in owner.GetType().GetProperties()
            where property.Name.StartsWith("Daily", StringComparison.Ordinal)
                || property.Name.EndsWith("SuperUP", StringComparison.Ordinal)
                || property.Name.EndsWith("Try", StringComparison.Ordinal)
            select (owner, property);
    }

    /// <summary>
    /// An hour costs 10 chips once it has started: 3601 seconds are one full hour and a second of
    /// the next, so 20; 3600 are exactly one hour, so 10; with nothing left it is free.
    /// </summary>
    [TestCase(3601, 20)]
    [TestCase(3600, 10)]
    [TestCase(0, 0)]
    public void Finishing_a_decryption_early_costs_chips_for_every_started_hour(int left, int price)
    {
        Change(account =>
        {
            account.Chip = 100;
            // A slot holds the id of the mod and the Unix time in seconds at which its decryption
            // ends.
            new ModDecryptionSlots(account.Tombstone)[Rarity.Legendary] = (Legendary,
                new DateTimeOffset(Time.GetUtcNow().UtcDateTime).ToUnixTimeSeconds() + left);
        });
        var read = Player.Ask("Game/TombstoneDetoxMod", ("rank", Rarity.Legendary));
        // The second request finds nothing more to collect and gives 14.
        Assert.That(
            ((int)read["u_chip"]!, (int)read["t_chip"]!,
                Player.Error("Game/TombstoneDetoxMod", ("rank", Rarity.Legendary))),
                Is.EqualTo((price, 100 - price, "14")));
    }

    [Test]
    public void Legendary_mod_that_is_found_replaces_the_one_being_decrypted_and_the_player_gets_that_one()
    {
        const int Grade = 9;
        Change(account =>
        {
            (account.Exp, account.Gold) = (5000, 1_000_000);
            foreach (var stage in account.Stages) stage.s_f[Grade - 1] = 1;
            // The end time 1 is long past, so the decryption is over, but the mod still lies in
            // its slot and can be replaced.
            new ModDecryptionSlots(account.Tombstone)[Rarity.Legendary] = (Legendary, 1);
            new ModDecryptionSlots(account.Tombstone)[Rarity.Super] = (Legendary, 1);
        });
        // Finding a mod is a matter of chance, so battles are repeated until one brings a mod, at
        // most 50 times.
        for (int i = 0; i < 50; i++)
        {
            // Clears the day's counters before each battle, so that they can't stop the series.
            Change(account => account.Tombstone.DailyTombstone = account.Tombstone.TombstoneTry = 0);
            var march = List(Grade)[0]!;
            Player.AskEncrypted("Game/TombstoneStart",
                new { auto = 1, line_up_info = march["hero_info"], target_nickname = (string)march["nickname"]!,
                    stageLevel = Grade, stageId = (int)march["stage_id"]!, level = 0 });
            var end = Player.EndBattle("Game/TombstoneEnd",
                BattleLogText.WriteVictory(ReadAccount().GetLineup(LineupKind.World), march["hero_info"]!));
            // 0 means that this battle brought no mod to decrypt.
            if ((int)end["detox_mod_id"]! == 0) continue;
            // The player receives the mod that was in the slot, or the one that BetterMods gives
            // for it.
            Assert.That((int)end["r_mod_id"]!,
                Is.EqualTo(Legendary).Or.EqualTo(Content.BetterMods.GetValueOrDefault(Legendary)));
            return;
        }
        Assert.Fail("no legendary mod was found in 50 battles");
    }

    JsonArray List(int grade) =>
        Player.Ask("Game/TombstoneUserList", ("stageLevel", grade), ("level", 0))["list"]!.AsArray();

    [Test]
    public void Opponents_grow_with_grade_and_level()
    {
        Change(account => account.Exp = 5000);
        for (int grade = 0; grade < 10; grade++)
            for (int level = 0; level < 3; level++)
            {
                var list =
                    Player.Ask("Game/TombstoneUserList", ("stageLevel", grade), ("level", level))["list"]!.AsArray();
                // Grade 0 and level 0 give 20, grade 9 and level 1 give 98. Grade 9 and level 2
                // would give 104 and are capped at 99, with t at 97.
                int rank = Math.Min(99, 20 + 8 * grade + 6 * level);
                Assert.That(
                    list.SelectMany(node => node!["hero_info"]!.AsArray())
                        .Select(hero => ((int)hero!["r"]!, (int)hero["t"]!)), Is.All.EqualTo((rank, rank - 2)));
                Assert.That(list.Select(node => (string)node!["nickname"]!).Distinct().Count(), Is.EqualTo(5));
                Assert.That(list.Select(node => (int)node!["stage_id"]!), Is.All.InRange(1, 15).And.None.EqualTo(14));
            }
        // Grades run from 0 to 9 and levels from 0 to 2, so 10 and 3 are the first values outside.
        Assert.That(
            (Player.Error("Game/TombstoneUserList", ("stageLevel", 10), ("level", 0)),
                Player.Error("Game/TombstoneUserList", ("stageLevel", 0), ("level", 3))), Is.EqualTo(("1", "1")));
    }
}
