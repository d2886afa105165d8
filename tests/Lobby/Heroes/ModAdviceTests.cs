/*
 * Checks ModAdvice in three ways: with fixed cases, with random collections and through the two
 * screens that show the advice. FaultsOf holds the rules for good advice and is used for both
 * random heroes and those of a real account. It applies the advice to the hero, looks for anything
 * better that was left over, and then restores his mods. Faults are gathered as texts that
 * describe the hero, his mods and his collection, so a failed test shows how to reproduce the
 * case.
 */
using System.Text.RegularExpressions;
using DIVISION = Fablemarch.Game.BuffScript.DIVISION;
using RANK = Fablemarch.Game.UIDefine.RANK;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// The recommended mods among those that the player owns. Mods 101 and 102 are super, 3, 13, 33 and 43 legendary, 2 and
/// 12 rare.
/// </summary>
public sealed partial class ModAdviceTests : NavigationBed
{
    static IEnumerable<StageUnitScript> Heroes =>
        StageUnitScript.GET_LIST().Where(static unit => unit.kind == Unit.KIND.HERO);

    [SetUp]
    public void Load() => UIDataManager.Instance.Init();

    /// <summary>
    /// The arguments are the tech level, the mods worn, the mods owned and the expected rows. In a
    /// row, "-" is a closed slot and 0 means no change. Level 9 opens one slot, 19 two, 25 three
    /// and 40 all five. With copies at 0, super mod 101 is left out, whereas the default of 2
    /// admits both super mods at level 70.
    /// </summary>
    [TestCase(25, "", "3 13 33 43", "33 13 3 - -", TestName = "Tech level 25 has three slots")]
    [TestCase(40, "", "3", "3 0 0 0 0", TestName = "One copy fills one slot")]
    [TestCase(60, "", "101 102 3 13", "102 13 3 0 0", TestName = "One super mod below tech level 70")]
    [TestCase(70, "", "101 102 3 13", "102 101 13 3 0", TestName = "Two super mods from tech level 70")]
    [TestCase(60, "102", "101 3", "0 3 0 0 0", TestName = "An equipped super mod stays and counts")]
    [TestCase(9, "", "101 2", "2 - - - -", 0, TestName = "A super mod that the player can't pay for is left out")]
    [TestCase(9, "2", "3 43", "3 - - - -", TestName = "A rarer mod is better")]
    [TestCase(9, "", "21 79", "21 - - - -", TestName = "A hero who needs healing gets it rather than a rarer mod for other heroes")]
    [TestCase(9, "21", "79", "0 - - - -", TestName = "Healing isn't replaced by a rarer mod for other heroes")]
    [TestCase(9, "", "2 13", "13 - - - -", TestName = "The rarer mod is recommended at once, because it would replace the other one next")]
    [TestCase(9, "", "12 14 22", "14 - - - -", TestName = "The effect of a recommended mod comes before others of its division")]
    [TestCase(9, "3", "3 12", "0 - - - -", TestName = "An equal rank is no improvement")]
    [TestCase(9, "13", "3", "0 - - - -", TestName = "A legendary mod does not replace another")]
    [TestCase(19, "", "67 70 12", "12 0 - - -", TestName = "A mod for heroes of myth is not recommended to a historical one")]
    [TestCase(9, "67", "12", "12 - - - -", TestName = "A legendary mod without effect on the hero is replaced")]
    [TestCase(29, "3 2 12", "101", "0 0 101 - -", TestName = "A super mod replaces the one of the lowest rank")]
    [TestCase(19, "13", "3 102", "0 102 - - -", TestName = "A super mod is preferred if a legendary one would be replaced otherwise")]
    [TestCase(19, "", "54 54", "54 0 - - -", TestName = "Protection from the weather is of no use twice")]
    public void Best_mods_are_recommended(int tech, string worn, string owned, string better, int copies = 2)
    {
        var hero = new HeroData(1, 38, tech);
        Ids(worn).CopyTo(hero.ModID, 0);
        // Equal ids become a count, so "54 54" is two copies of mod 54, and an empty text gives an
        // empty collection.
        var rows = ModAdvice.Get(hero, Ids(owned).CountBy(id => id).ToDictionary(), copies).Rows;
        Assert.That(string.Join(' ', rows.Select(row => row.IsOpen ? $"{(row.IsChange ? row.Better!.ID : 0)}" : "-")),
            Is.EqualTo(better));
        // The rows may be sorted differently from the slots, so the places are compared without
        // regard to order: each slot must occur once.
        Assert.That(rows.Select(row => row.Place), Is.EquivalentTo(Enumerable.Range(0, HeroData.MOD_MAX)));
    }

    [Test]
    public void No_better_mod_is_left_in_any_collection()
    {
        // The fixed seed produces the same collections in every run, so a fault can be reproduced.
        var dice = new Random(7);
        int[] mods = [.. ModScript.GET_LIST().Select(static mod => mod.ID)];
        var wrong = new List<string>();
        for (int round = 0; round < 200; round++)
        {
            // Draws 1 to 39 mods, in which the same one can occur several times.
            int[] bag = dice.GetItems(mods, dice.Next(1, 40));
            foreach (var unit in Heroes)
            {
                var hero = new HeroData(unit.id, 38, dice.Next(1, 90));
                // Super mods are removed, because a random set could exceed the permitted number
                // before any advice is given.
                int[] worn = [.. dice.GetItems(mods, 5).Where(static id => ModScript.GET(id)!.Rank != RANK.SUPER)];
                // At tech level 25 this puts on zero to two mods, which leaves at least one of the
                // three open slots free. Math.Min is needed because the filter above may leave
                // fewer than five.
                worn.AsSpan(0, Math.Min(worn.Length, dice.Next(hero.Tech / 10 + 1))).CopyTo(hero.ModID);
                wrong.AddRange(FaultsOf(hero, bag.CountBy(static id => id).ToDictionary(), dice.Next(3)));
            }
        }
        Assert.That(wrong, Is.Empty);
    }

    [Test]
    public void Advice_text_of_a_hero_names_what_his_first_mod_does()
    {
        foreach (var unit in Heroes)
        {
            var advice = RecommendModScript.GET(unit.id)!;
            var bag = ModScript.GET_LIST().ToDictionary(static mod => mod.ID, static _ => 1);
            // At tech level 9 there is one slot, hence Single. With copies at 0, super mods stay
            // out of the way.
            var first = ModAdvice.Get(new(unit.id, 38, 9), bag, copies: 0).Changes.Single().Better!;
            // The first effect named in the text counts. A text that names none gives an empty
            // array, which passes.
            string[] named = [.. Promise().Matches(advice.desc).Select(static match => match.Value.ToLowerInvariant())
                .Take(1)];
            Assert.That(named, Is.All.Matches((string? word) => first.GetDivision() == word switch
            {
                "attack" => DIVISION.ATTACK,
                "critical" => DIVISION.HIT,
                "skill" or "speed" or "attack speed" => DIVISION.SPEED,
                "defence" or "health" or "endure" or "armour" => DIVISION.DEFENCE,
                "healing" => DIVISION.RECOVERY,
                _ => DIVISION.NONE,
            }), $"{unit.template}: {advice.desc} {first.name}");
        }
    }

    [Test]
    public void Hero_screen_and_bookmarks_page_recommend_the_same()
    {
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        UserRecord.Instance.DazoMissionRewardId = 3;
        var owned = UserData.Instance.GetAllMods();
        // The same rules are applied to the heroes and mods of a signed-in account.
        Assert.That(HeroData.HEROES_LIST.Where(static hero => hero.IsOwn).SelectMany(hero => FaultsOf(hero, owned, 1)),
            Is.Empty);

        foreach (int hero in (int[])[10, 34])
        {
            Lobby.PushView(View.hero, HeroBookView.BuildInitData(hero, LineupManager.KIND.MAX, false));
            string onHeroScreen = Read("RecommendModButton", "HeroSlotsPanel/Equip");
            Lobby.PushView(View.mod, ModView.BuildInitData(hero, 0));
            // "Better" must occur, so that two popups without a recommendation don't pass as
            // equal.
            Assert.That(Read("ModRecommendButton"), Is.EqualTo(onHeroScreen).And.Contain("Better"));
        }

        // Clicks the given buttons in turn, the last of which opens the popup, and returns its
        // labels as one text. The popup is closed once it has been read, so that the next page can
        // be used.
        string Read(params string[] buttons)
        {
            Settle();
            foreach (string button in buttons)
            {
                // A button that can't be reached fails with a list of those that can.
                Ui.Click(Control.PathOf((new ScreenReader(Loop).Find(button)
                    ?? throw new AssertionException(
                        $"no {button} among {string.Join(' ', new ScreenReader(Loop).Controls())}")).Object));
                Settle();
            }
            var labels = new List<Label>();
            Loop.Scenes.Get<DazoRecommendPopup>()!.Advice.CollectBelow(labels);
            string shown = string.Join('\n', labels.Select(static label => label.DisplayedText));
            PopupManager.Instance.ClosePopup();
            Settle();
            return shown;
        }
    }

    /// <summary>
    /// The first alternative that fits wins, so "attack speed" must precede "attack", or such a
    /// text would be taken for the wrong division. The word boundary keeps "healthy" from counting
    /// as health.
    /// </summary>
    [GeneratedRegex(@"attack speed|attack|critical|skill|speed|defence|health\b|endure|armour|healing", RegexOptions.IgnoreCase)]
    private static partial Regex Promise();

    /// <summary>Returns what is wrong with the advice for a hero who follows it.</summary>
    static IEnumerable<string> FaultsOf(HeroData hero, IReadOnlyDictionary<int, int> owned, int copies)
    {
        var race = hero.UNIT_SCRIPT.race;
        var advice = ModAdvice.Get(hero, owned, copies);
        // A copy, from which each recommended mod is deducted. A count below zero means that more
        // copies were promised than the player owns.
        var left = owned.ToDictionary();
        foreach (var row in advice.Changes) left[row.Better!.ID]--;
        // The mods are read when the text is built, so faults found after the advice was applied
        // show the new ones.
        string Case(string fault) =>
            $"{hero.UNIT_SCRIPT.template} {hero.Tech} wears {string.Join(' ', hero.ModID)}, owns {string.Join(' ', owned)}: {fault}";
        if (left.Values.Any(static count => count < 0)) yield return Case("a copy is promised twice");
        foreach (var row in advice.Changes)
        {
            var (now, mod) = (row.Now, row.Better!);
            if (!Works(mod)) yield return Case($"{mod.name} has no effect");
            // A mod that works may give way to one of higher rank, or of equal rank below
            // legendary. Legendary for legendary is reported, rare for rare is not.
            if (now != null && Works(now) && mod.Rank <= now.Rank
                && (mod.Rank < now.Rank || now.Rank >= RANK.LEGENDARY))
            {
                yield return Case($"{now.name} is lost");
            }
            // Looks for a better mod among the copies that remain. Super mods are exempt, since
            // tech level and copies limit their number.
            foreach (var other in left.Where(static pair => pair.Value > 0)
                .Select(static pair => ModScript.GET(pair.Key)!))
                if (other.Rank != RANK.SUPER && Works(other) && IsPlainlyBetter(other, mod))
                    yield return Case($"{mod.name} instead of {other.name}");
        }
        // The hero is changed for the two checks below and restored at the end, which an iterator
        // reaches only if the caller reads it to the end.
        int[] before = [.. hero.ModID];
        foreach (var row in advice.Changes) hero.ModID[row.Place] = row.Better!.ID;
        // One super mod is permitted below tech level 70 and two from there on. An empty slot has
        // no script and isn't counted.
        if (hero.ModID.Count(static id => ModScript.GET(id)?.Rank == RANK.SUPER) > (hero.Tech < 70 ? 1 : 2))
            yield return Case("too many super mods");
        // Asks again with what is left. Any further change means that following the advice once
        // wasn't enough.
        if (ModAdvice.Get(hero, left, copies: 0).Changes.FirstOrDefault() is { } next)
            yield return Case($"the next advice is {next.Better!.name}");
        before.CopyTo(hero.ModID, 0);

        // One effect that the hero's race can receive is sufficient. An unknown effect gives null
        // and doesn't count.
        bool Works(ModScript mod) => mod.buff.Any(id => BuffScript.GET(id)?.IsRaceBuffAddOK(race) == true);
    }

    /// <summary>
    /// Whether a mod is legendary and the other one isn't, or has the same effects in greater strength.
    /// </summary>
    static bool IsPlainlyBetter(ModScript mod, ModScript other)
    {
        // A legendary mod wins by rank alone, unless one of its effects belongs to no division, in
        // which case the two aren't compared further.
        if (mod.Rank >= RANK.LEGENDARY && other.Rank < RANK.LEGENDARY)
            return !mod.buff.Any(static id => BuffScript.GET(id)?.Division == DIVISION.NONE);
        // Effects are compared in pairs by position and by size without sign, so -10 is at least
        // as strong as -8. Identical effects are excluded, because then neither mod is better.
        var (effects, others) = (Effects(mod), Effects(other));
        return mod.Rank >= other.Rank && effects.Length == others.Length
            && effects.Zip(others).All(static pair => pair.First.Kind == pair.Second.Kind
                && MathF.Abs(pair.First.Value) >= MathF.Abs(pair.Second.Value)) && !effects.SequenceEqual(others);

        // Ids without a script are dropped, which also lowers the number of effects that is
        // compared.
        static BuffScript[] Effects(ModScript mod) => [.. mod.buff.Select(BuffScript.GET).OfType<BuffScript>()];
    }

    /// <summary>
    /// An empty text gives an empty array. Without RemoveEmptyEntries it would yield one empty
    /// part, on which int.Parse throws.
    /// </summary>
    static int[] Ids(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
}
