/*
 * Drives the battle display of the shared battle bed and reads its scene objects back. Enter
 * places a hero, starts it and binds it to a numbered slot; Slot then finds the card of that slot,
 * or null if there is none. Tests change the hero component, click, or call the display directly,
 * and let time pass with Seconds wherever an animation or a delay has to finish. An assertion that
 * follows a change without such a wait demands that the effect comes at once. Clicks on cards need
 * care, because a display that has just been shown ignores them for a moment.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Hero slots, title and menu of a battle.</summary>
public sealed class BattleHudTests : BattleBed
{
    const int Joan = 3, Siegfried = 2;

    /// <summary>
    /// These properties search again on each access, so a test holds no stale object, but they need
    /// a field with a battle manager.
    /// </summary>
    BattleManager Display => Field.battleManager!;
    BattleTitle Title => Display.Object.FindInChildren<BattleTitle>()!;
    BattleMenu Menu => Display.Object.FindInChildren<BattleMenu>()!;

    [Test]
    public void Hero_slot_shows_the_state_of_its_hero()
    {
        var hero = Enter(Joan, 0);
        var slot = Slot(0)!;
        // 333 of 1000 is 33.3 percent and has to read "33%", without a fraction.
        hero.ChangeCurrentHP(333, 1000);
        hero.ChangeBuffList(true, false);
        Seconds(0.3f);
        Assert.That((slot.hpText.Text, slot.buff.Object.Active, slot.debuff.Object.Active),
            Is.EqualTo(("33%", true, false)));
        var danger = slot.Object.Part("Danger");
        // The entries are evaluated from left to right, so they stand for 33.3, 10 and 0 percent.
        // Reordering them changes the health at which the first one is read and leaves the hero
        // alive before PlayDie.
        bool[] warned = [danger.Active, Warns(100), Warns(0)];
        Assert.That(warned, Is.EqualTo(new[] { false, true, false }),
            "only living heroes with little health are in danger");
        // Death greys the face and the skill and hides the buff icon. No new buff list is sent
        // before the revival, so the slot has to remember that a buff was on and show it again by
        // itself.
        hero.PlayDie();
        Assert.That((slot.heroPRT.FaceImage!.Grey, slot.skillPanel[0].BuffOrder0!.Grey, slot.buff.Object.Active),
            Is.EqualTo((true, true, false)));
        hero.playRevival();
        Assert.That((slot.heroPRT.FaceImage!.Grey, slot.skillPanel[0].BuffOrder0!.Grey, slot.buff.Object.Active),
            Is.EqualTo((false, false, true)));

        // Leaves the hero at the given health, so each call affects what follows; the warning
        // needs the half second to catch up.
        bool Warns(float health)
        {
            hero.ChangeCurrentHP(health, 1000);
            Seconds(0.5f);
            return danger.Active;
        }
    }

    [Test]
    public void Weather_icon_tells_how_the_heroes_are_weakened()
    {
        Field.enviromentmanager.SetEnvValue((int)StageDataScript.ENV.HOT, 0.8f);
        Display.UpdateEnviroment(Field.enviromentmanager.HarmfulKind);
        // The display gets a full second before the click, since it doesn't react to taps right
        // after it is shown.
        Display.ShowDisplay(true);
        Seconds(1);
        Ui.Click("Title/Weather");
        // The expected text comes from the same DescribeWeather call with 0.8, so this checks that
        // kind and strength reach the label, not the wording.
        Assert.That((Title.weatherWords.Active, Title.weatherWords.GetBelow<Label>()!.DisplayedText),
            Is.EqualTo((true, StageDataScript.DescribeWeather(StageDataScript.ENV.HOT, 0.8f, "redL"))));
        Ui.Click("Title/Weather");
        Assert.That(Title.weatherWords.Active, Is.False);
        // At a value of 1 the heroes keep their whole strength, so no harmful kind is left,
        // whereas 0.8 counted as harmful.
        Field.enviromentmanager.SetEnvValue((int)StageDataScript.ENV.HOT, 1);
        Assert.That(Field.enviromentmanager.HarmfulKind, Is.Zero, "a weather that weakens nobody has no icon");
    }

    /// <summary>
    /// Fractions are cut off: 83.9 becomes 83 seconds, which is 1 minute and 23 seconds, "0123".
    /// 1200 seconds are 20 minutes, and a negative time stays at zero.
    /// </summary>
    [TestCase(83.9f, "0123")]
    [TestCase(1200, "2000")]
    [TestCase(-1, "0000")]
    public void Clock_of_the_title_shows_minutes_and_seconds(float seconds, string digits)
    {
        // UpdateTimer also serves the PVE title, which has its own digits, so the PVP title is set
        // up first and only its digits are read.
        Display.InitPVPTitle("Aladdin", "Momo");
        Title.UpdateTimer(seconds);
        Assert.That(string.Concat(Title.PVPTimeTexts.Select(text => text.Text)), Is.EqualTo(digits));
    }

    /// <summary>
    /// Ranks 9 and 10 lie on both sides of the limit; ten itself already unlocks the skill.
    /// </summary>
    [TestCase(9, true)]
    [TestCase(10, false)]
    public void Second_skill_is_locked_below_rank_ten(int rank, bool isLocked)
    {
        var hero = Enter(Joan, 0, rank);
        var card = Slot(0)!.skillPanel[1];
        // The second argument belongs to the second skill, which is thus fully charged with 4 of 4
        // points. Only the lock can then keep its effects dark, which is why both are compared.
        hero.ChangeMaxBattlePoint(4, 4);
        hero.ChangeBattlePoint(1, 4);
        Assert.That((card.Lock!.Active, card.Effects!.Active), Is.EqualTo((isLocked, !isLocked)));
    }

    [Test]
    public void Skill_card_uncovers_itself_while_the_skill_charges()
    {
        var hero = Enter(Joan, 0);
        var card = Slot(0)!.skillPanel[0];
        hero.ChangeMaxBattlePoint(4, 4);
        // One of four points is a quarter of the charge, so three quarters, 0.75, stay covered.
        // The wait lets the cover settle, because the amount is compared exactly.
        hero.ChangeBattlePoint(1, 0);
        Seconds(0.6f);
        Assert.That((card.BlackPanel!.Object.Active, card.BlackPanel.Amount), Is.EqualTo((true, 0.75f)));
        // Five points exceed the maximum of four and count as full. Without a wait here, cover and
        // effects have to switch at once.
        hero.ChangeBattlePoint(5, 0);
        Assert.That((card.BlackPanel.Object.Active, card.Effects!.Active), Is.EqualTo((false, true)));
    }

    [Test]
    public void Empty_lineup_place_has_no_slot_and_only_one_hero_panel_is_open()
    {
        Enter(Joan, 0);
        // The place is emptied both in the hero list and in the display, as a lineup with a gap
        // would have it. Siegfried then keeps slot 2 and doesn't move up to 1.
        BattleContext.Heroes.setHeros(null, 1);
        Display.SetHero(null, null, 1);
        var siegfried = Enter(Siegfried, 2);
        Seconds(0.1f);
        Assert.That(Slot(1) == null);
        Ui.Click("BottomBar/BattleSlot0");
        Assert.That((IsOpen(0), IsOpen(2)), Is.EqualTo((true, false)));
        Display.openHeroInfo(2);
        Assert.That((IsOpen(0), IsOpen(2)), Is.EqualTo((false, true)));
        // Neither a buff refresh nor the chain button over card 0 may close the open panel of card
        // 2.
        Display.RefreshBuffInfo();
        Display.TurnChainButton(0);
        Assert.That((IsOpen(0), IsOpen(2)), Is.EqualTo((false, true)), "the button rises over another card");
        // While the button is over card 0 the request is refused, and the panel that was open
        // stays open.
        Display.openHeroInfo(0);
        Assert.That((IsOpen(0), IsOpen(2)), Is.EqualTo((false, true)), "its panel would cover the button");
        Display.TurnChainButton(2);
        Assert.That(IsOpen(2), Is.False);
        // With -1 no card has the button any more, so the panel of slot 2 can open again before
        // the hero falls.
        Display.TurnChainButton(-1);
        Display.openHeroInfo(2);
        siegfried.PlayDie();
        Assert.That(IsOpen(2), Is.False, "the panel of a fallen hero would be empty");

        bool IsOpen(int slot) => Slot(slot)!.battleHeroInfo.isActive;
    }

    [Test]
    public void Hero_card_answers_each_quick_click_and_a_panel_that_is_opened_again_stays_open()
    {
        Enter(Joan, 0);
        Display.ShowDisplay(true);
        Seconds(1);
        // The pointer is moved once and then only pressed and released, so the clicks follow each
        // other with just 0.1 seconds between them.
        Ui.Pointer.Move(Loop.Scenes.Find("BottomBar/BattleSlot0")!.Get<Rect>()!.ScreenBox().Center);
        foreach (bool isOpen in (bool[])[true, false, true, false, true])
        {
            Ui.Pointer.Down(Ui.Pointer.At);
            Ui.Pointer.Up(Ui.Pointer.At);
            // Checked before any time passes: each click toggles the state at once, even while the
            // previous opening or closing may still be animated.
            Assert.That(Slot(0)!.battleHeroInfo.isActive, Is.EqualTo(isOpen));
            Seconds(0.1f);
        }
        // The last click opens the panel. Two seconds later its object must still be active, so a
        // hiding begun by an earlier click must not end up switching it off.
        Seconds(2);
        Assert.That(Slot(0)!.battleHeroInfo.Object.ActiveInScene);
    }

    [Test]
    public void Tap_right_after_a_story_opens_no_panel()
    {
        Enter(Joan, 0);
        Display.ShowDisplay(false);
        Seconds(0.1f);
        Display.ShowDisplay(true);
        // Half a second after the display returns, a tap is still ignored; after another second
        // the same tap opens the panel.
        Seconds(0.5f);
        Ui.Click("BottomBar/BattleSlot0");
        Assert.That(Slot(0)!.battleHeroInfo.isActive, Is.False);
        Seconds(1);
        Ui.Click("BottomBar/BattleSlot0");
        Assert.That(Slot(0)!.battleHeroInfo.isActive);
    }

    /// <summary>
    /// 125.7 is cut to 125 seconds, 2 minutes and 5 seconds, "0205". 3599.9 must stay at "5959" and
    /// not round up to the full hour.
    /// </summary>
    [TestCase(125.7f, "0205")]
    [TestCase(-5, "0000")]
    [TestCase(3599.9f, "5959")]
    [TestCase(6000, "1000")]
    public void Battle_clock_shows_minutes_and_seconds(float seconds, string shown)
    {
        Title.InitPVETitle("");
        Title.UpdateTimer(seconds);
        Assert.That(string.Concat(Title.PVETimeTexts.Select(digit => digit.Text)), Is.EqualTo(shown));
    }

    [Test]
    public void Progress_bar_lights_one_section_after_another()
    {
        Title.InitSectionImage(3);
        Assert.That(Track(), Is.EqualTo("O-o-o"));
        // The first section is lit from the start. Section 2 is skipped on purpose: a call doesn't
        // light the sections before its own, and the number 4, beyond the three sections, does no
        // harm.
        foreach (int section in (int[])[3, 4]) Title.UpdateWaveCount(section);
        Assert.That(Track(), Is.EqualTo("O-o-O"));

        string Track()
        {
            // A child without children is a connecting line, "-". Any other child is a section
            // whose first child is its light: "O" if lit, "o" if dark.
            string marks = "";
            foreach (var mark in Title.waveUI.Children)
                marks += mark.Children.Count == 0 ? '-' : mark.Children[0].Active ? 'O' : 'o';
            return marks;
        }
    }

    [TestCase("Wood", 640)]
    [TestCase("The Wood in which Every Tree Has Heard the Story Already", 641)]
    public void Long_title_gets_the_width_that_it_needs(string title, float least)
    {
        Title.InitPVETitle(title);
        Seconds(0.2f);
        // 640 is the minimum width, which a short title keeps exactly; a long one may take any
        // width from 641 up.
        Assert.That(Title.PVETitle.Get<Rect>()!.Size.X,
            least > 640 ? Is.GreaterThanOrEqualTo(least) : Is.EqualTo(least));
    }

    [TestCase("Wood")]
    [TestCase("The Beach of All the Shipwrecks 101%")]
    [TestCase("The Wood in which Every Tree Has Heard the Story Already")]
    public void Weather_stands_between_title_and_clock(string title)
    {
        Title.InitPVETitle(title);
        Seconds(0.2f);
        // The icon is set after the title has taken its width, so it must find its place beside
        // titles of any of these lengths.
        Title.InitEnviromentEffect(2);
        Seconds(0.2f);
        var weather = Title.enviromentImage.Rect.ScreenBox();
        Assert.That((Title.titleText.Rect.ScreenBox().Right < weather.Left,
            weather.Right < Title.PVETimeTexts[0].Rect.ScreenBox().Left), Is.EqualTo((true, true)));
    }

    [Test]
    public void Pause_starts_after_a_moment_and_ends_at_once()
    {
        Place(Joan, true, 4, 7);
        Place(Joan, false, 20, 7);
        Ui.Click(Display, "ClickPauseButton");
        Seconds(0.2f);
        // The first tap only locks the button; after 0.2 seconds the battle still runs at full
        // speed.
        Assert.That((Display.IsLockPauseButton(), Loop.Clock.Scale), Is.EqualTo((true, 1f)));
        // A tap during the wait is swallowed, so the pause still arrives. The next tap, during the
        // pause, resumes without delay.
        Ui.Click(Display, "ClickPauseButton");
        Seconds(0.5f);
        Assert.That((Display.IsLockPauseButton(), Loop.Clock.Scale), Is.EqualTo((false, 0f)));
        Ui.Click(Display, "ClickPauseButton");
        Assert.That(Loop.Clock.Scale, Is.EqualTo(1));
        // A second passes to prove that no pending pause stops the clock again after resuming.
        Seconds(1);
        Assert.That(Loop.Clock.Scale, Is.EqualTo(1), "the second tap had cancelled the pause");

        Ui.Click(Display, "ClickPauseButton");
        // The battle ends while the pause is pending: the lock must be released although the pause
        // never comes.
        Controller.isOver = true;
        Seconds(1);
        Assert.That((Display.IsLockPauseButton(), Loop.Clock.Scale), Is.EqualTo((false, 1f)),
            "a battle that is over can't be paused");
    }

    [TestCase(GameTimeManager.TIME_TYPE.CHAIN_ATTACK)]
    [TestCase(GameTimeManager.TIME_TYPE.BOSS_TIME)]
    public void Pause_starts_at_once_in_slow_motion(GameTimeManager.TIME_TYPE kind)
    {
        BattleContext.Clock.SetTimeType(kind, true);
        Ui.Click(Display, "ClickPauseButton");
        // In slow motion 0.1 seconds suffice for the pause, while at normal speed the button is
        // still locked after 0.2.
        Seconds(0.1f);
        Assert.That((Display.IsLockPauseButton(), Loop.Clock.Scale), Is.EqualTo((false, 0f)));
    }

    [Test]
    public void Each_hero_is_found_at_the_place_of_his_own_card()
    {
        // Slot 1 stays empty, so a position counted by hero and not by slot would be noticed.
        SceneObject[] heroes = [Enter(Joan, 0).Object, Enter(Siegfried, 2).Object];
        Display.ShowDisplay(true);
        Seconds(1);
        Assert.That(heroes.Select(hero => Display.GetCardPosition(hero)?.X),
            Is.EqualTo(new[] { 0, 2 }.Select(slot => Slot(slot)!.Transform.Position.X)));
        // A unit of the other side has no card and yields null, not some default position.
        Assert.That(Display.GetCardPosition(Place(1001, isBlue: false, 9, 7)), Is.Null);
    }

    [Test]
    public void Bar_of_the_boss_follows_its_health_and_disappears_with_it()
    {
        var boss = Place(1004, isBlue: false, 12, 7).Get<StageUnitStatus>()!;
        var bar = Title.bossBar;
        bar.Show(boss);
        string full = bar.Share.Text;
        // SetHP doesn't tell the bar anything here; the bar picks the value up in the next frame.
        // One last point reads "1%", and zero hides the bar.
        boss.SetHP(1);
        Loop.Advance(FrameTime);
        Assert.That((full, bar.Share.Text, bar.Object.Active), Is.EqualTo(("100%", "1%", true)));
        boss.SetHP(0);
        Loop.Advance(FrameTime);
        Assert.That(bar.Object.Active, Is.False);
    }

    [TestCase(0)]
    [TestCase(2)]
    [TestCase(4)]
    public void Hero_panel_stays_on_the_screen_and_points_to_its_card(int slot)
    {
        // The places up to the tested one are filled, so the card stands in a row without gaps.
        for (int i = 0; i <= slot; i++) Enter(Joan, i);
        Display.ShowDisplay(true);
        Seconds(1);
        Display.openHeroInfo(slot);
        Seconds(0.5f);
        var panel = Slot(slot)!.battleHeroInfo;
        // The panel's centre keeps 195 units away from both edges. Over an outer card it can't be
        // centred, so its neck has to move to the card by itself.
        Assert.That(panel.Transform.Position.X, Is.InRange(195, Ui.Size.X - 195));
        Assert.That(panel.Object.Part("Neck").Transform.Position.X,
            Is.EqualTo(Slot(slot)!.Transform.Position.X).Within(1));
    }

    Battle.BattleActor.Hero Enter(int id, int slot, int rank = 1)
    {
        // The x position follows the slot, so heroes don't stand on each other: slot 0 is at 4 and
        // slot 4 at 8. The unit is started before the display gets its data.
        var unit = Place(id, isBlue: true, 4 + slot, 7, rank);
        unit.Get<StageAnimationHandler>()!.doStart();
        Display.SetHero(unit, unit.Get<StageUnitStatus>()!.GetHeroData(), slot);
        return unit.Get<Battle.BattleActor.Hero>()!;
    }

    /// <summary>
    /// The bar must exist, but a missing slot gives null, which the test of the empty place relies
    /// on.
    /// </summary>
    BattleSlot? Slot(int slot) =>
        Display.Object.FindInChildrenWithName("BottomBar")!.Get<BattleSlot>($"BattleSlot{slot}");
}
