/*
 * Checks the planning of hero upgrades in two ways. Two tests build an UpgradePlan by hand and
 * call its methods, with no screen involved. The others start the gallery on the hero page, let
 * time pass with Seconds so that the screen can follow, and then read the shown texts or the
 * panel's plan. Init has to run first, because it loads the data.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The upgrade plan of a hero, and the texts about it.</summary>
public sealed class UpgradePlanTests : GameBed
{
    [SetUp]
    public void Load() => UIDataManager.Instance.Init();

    [Test]
    public void Planned_levels_stay_between_the_current_ones_and_fifty()
    {
        // The hero has rank 12 and tech 50. One rank less and one tech more are both refused, so
        // the plan is still unchanged.
        var plan = new UpgradePlan(new(1, 12, 50));
        plan.RaiseRank(-1);
        plan.RaiseTech(1);
        Assert.That(plan.IsChange, Is.False);
        plan.RaiseRank(99);
        // Rank 99 is cut to 50. Steps 12 to 49 of the list are paid, which is 38 ranks, and no
        // chips.
        Assert.That((plan.Rank, plan.Gold, plan.Chip),
            Is.EqualTo((50, HeroUpgradeScript.GET_LIST().Take(50).Skip(12).Sum(step => step.Gold), 0)));
    }

    [Test]
    public void Each_further_tap_plans_one_more_overclock_up_to_the_highest_level()
    {
        var plan = new UpgradePlan(new(1, 50, 98));
        plan.Overclock(ofRank: true);
        Assert.That((plan.Rank, plan.Repeats, UpgradePlan.ChanceOf(plan.Rank)), Is.EqualTo((51, 0, "50%")));
        // The first tap planned rank 51; twelve more add repeats, which stop at 10.
        for (int i = 0; i < 12; i++) plan.Overclock(ofRank: true);
        Assert.That(plan.Repeats, Is.EqualTo(10));
        // Changing to tech drops the planned rank and its repeats.
        plan.Overclock(ofRank: false);
        Assert.That((plan.Rank, plan.Tech, plan.Repeats, UpgradePlan.ChanceOf(99), UpgradePlan.ChanceOf(100)),
            Is.EqualTo((50, 99, 0, "0.01%", "")));
        var top = new UpgradePlan(new(1, 99, 60));
        top.Overclock(ofRank: true);
        Assert.That(top.IsChange, Is.False);
    }

    [Test]
    public void Hero_page_adds_up_mods_and_shows_locked_slots()
    {
        var settings = new Settings();
        settings.Add("tech=19");
        Gallery.Start(Loop, settings).Open("hero");
        Seconds(0.5f);
        var screen = Loop.Scenes.Get<HeroBookView>()!;
        var hero = screen.LastUpdateHeroData!;
        hero.ModID = [2, 2, 0, 0, 0];
        Seconds(0.1f);
        // Collects the numbers of the slots whose lock is visible: at tech 19 only slots 0 and 1
        // are open.
        string shut = string.Join(' ',
            Enumerable.Range(0, 5).Where(i => screen.SlotsPanel.Mods.Find($"ModSlot{i}/ModLock")!.Active));
        Assert.That((shut, screen.HeroInfoPanels.AbilityDesc.Text.Split('\n')[^1], screen.HeroViewer.PowerText!.Text),
            Is.EqualTo(("2 3 4", "- Attack +14%", $"{hero.Power:#,##0}")));
        Ui.Click(screen, "OnClickMenuUpgrade");
        Ui.Click("RankUp");
        Seconds(0.1f);
        Assert.That(screen.HeroInfoPanels.AbilityValues.Text.Split('\n').Select(value => value.Contains("color")),
            Is.EqualTo([true, true, true, false, false]), "speed doesn't depend on the rank");
    }

    [TestCase("RankUp")]
    [TestCase("TechUp")]
    public void Held_plus_stops_at_the_last_level_that_can_be_paid(string button)
    {
        Gallery.Start(Loop, new Settings()).Open("hero");
        Seconds(0.5f);
        var screen = Loop.Scenes.Get<HeroBookView>()!;
        var hero = screen.LastUpdateHeroData!;
        // One coin short of four levels, so three can be paid.
        UserData.Instance.Gold = HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, hero.Rank + 4) - 1;
        UserData.Instance.Chip = HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, hero.Tech + 4) - 1;
        Ui.Click(screen, "OnClickMenuUpgrade");
        Seconds(0.5f);
        Assert.That((Hold(), Hold()), Is.EqualTo((3, 4)), "a further press shows the price of the next level");

        int Hold()
        {
            Ui.Pointer.Down(Loop.Scenes.Find(button)!.Get<Rect>()!.ScreenBox().Center);
            Seconds(3);
            Ui.Pointer.Up(Ui.Pointer.At);
            var plan = screen.Object.GetBelow<HeroUpgradePanel>()!.Plan!;
            // Only one button is held, so one of the two differences is zero and the sum serves
            // both cases.
            return plan.Rank - hero.Rank + plan.Tech - hero.Tech;
        }
    }

    [Test]
    public void Text_below_the_hero_appears_after_the_previous_one_has_gone()
    {
        var settings = new Settings();
        foreach (string option in (string[])["rank=60", "tech=60", "show=lost"]) settings.Add(option);
        Gallery.Start(Loop, settings).Open("hero");
        Seconds(0.5f);
        var screen = Loop.Scenes.Get<HeroBookView>()!;
        Ui.Click(screen, "OnClickMenuUpgrade");
        var shown = new List<string>();
        for (int i = 0; i < 150; i++)
        {
            Seconds(FrameTime);
            // Two texts visible in one frame would be joined as "Luck+Try" and fail the test. A
            // text that is still fading counts as visible.
            string texts = string.Join('+',
                ((string[])["Luck", "Odds", "Try"]).Where(name =>
                    screen.Object.Part(name) is { Active: true } text && text.Get<Group>()!.Alpha > 0));
            if (texts != "" && texts != shown.LastOrDefault()) shown.Add(texts);
        }
        Assert.That(shown, Is.EqualTo(["Luck", "Try"]));
    }
}
