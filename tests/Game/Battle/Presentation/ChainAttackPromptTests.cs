/*
 * Checks how the battle display announces a possible chain attack: by a sound, a moving effect, a
 * raised button and marks on the enemies. Each test first gives a hero to slot 0 with SetHero,
 * then calls TurnChainButton, where 0 raises the button of that slot and -1 lowers it. Targets are
 * entered separately in Field.chainAttackManager, and the marks depend on both. Effects and
 * movements need time, so Seconds comes between a change and its check.
 */
namespace Fablemarch.Game.Tests;

public sealed class ChainAttackPromptTests : BuffBed
{
    const int Alexander = 1, OldMotherOven = 1004;

    /// <summary>
    /// Counts the announcing sounds in the list of those that are playing. A second one started
    /// beside the first would make it two.
    /// </summary>
    int Fanfares =>
        Loop.Sounds.Playing.ToArray().Count(sound => Path.GetFileNameWithoutExtension(sound.File) == "chain_start");

    [Test]
    public void Possible_chain_attack_is_announced_once_by_sound_and_effect()
    {
        var (hero, boss) = (Place(Alexander, true, 8, 7), Place(OldMotherOven, false, 14, 7));
        Loop.View.HasWindow = true;
        var display = Field.battleManager!;
        // The last argument is the slot, the same number that TurnChainButton takes below.
        display.SetHero(hero, hero.Get<StageUnitStatus>()!.herodata, 0);
        Seconds(0.1f);
        Field.chainAttackManager.AddChainAttackTarget(isBlue: true, boss.Get<StageUnitStatus>()!);
        display.TurnChainButton(0);
        Seconds(0.3f);
        var lure = display.Object.Part("EndingOffer/Lure");
        Assert.That((Fanfares, lure.Active), Is.EqualTo((1, true)));
        // Remembers the distance of the effect from the button; half a second later it has to be
        // smaller, as the effect flies towards the button.
        float far = Away();
        Seconds(0.5f);
        Assert.That(Away(), Is.LessThan(far));
        display.TurnChainButton(-1); // As if a hero were stunned for a moment.
        Seconds(0.3f);
        display.TurnChainButton(0);
        Seconds(0.3f);
        Assert.That((Fanfares, lure.Active), Is.EqualTo((1, false)), "the announcement isn't repeated");

        // Needs a raised button, because RaisedChainButton is read anew at each call. Hence it is
        // used only before the button is lowered.
        float Away() => Vector3.Distance(lure.Transform.Position, display.RaisedChainButton!.Transform.Position);
    }

    [Test]
    public void Pressed_button_has_sunk_when_the_film_is_over()
    {
        var hero = Place(Alexander, true, 8, 7);
        var display = Field.battleManager!;
        display.SetHero(hero, hero.Get<StageUnitStatus>()!.herodata, 0);
        display.TurnChainButton(0);
        // Kept in a variable because the test still examines this button after
        // TurnChainButton(-1), when it is no longer the raised one.
        var button = display.RaisedChainButton!;
        Seconds(0.5f);
        Assert.That(IsUp());
        display.TurnChainButton(-1);
        Seconds(0.05f);
        // The bar vanishes 0.05 s after the button was told to sink, so the movement is
        // interrupted halfway. When the bar returns, the button mustn't be stuck in its upper
        // position.
        display.setBottomBarActive(false);
        Seconds(0.5f);
        display.setBottomBarActive(true);
        Seconds(0.5f);
        Assert.That(IsUp(), Is.False);

        bool IsUp()
        {
            // Probes a point 10 units beyond the top of the button's own box. Only a raised button
            // has a part of itself there; finding nothing, or an element of something else, counts
            // as sunk.
            var box = button.Rect.ScreenBox();
            return Ui.At(new(box.Center.X, box.Top + 10)) is { } seen && seen.IsBelow(button.Object);
        }
    }

    /// <summary>
    /// Runs with the button raised before the story's offer and with the offer alone, as the button
    /// has to get in front of the shade either way.
    /// </summary>
    [Test]
    public void Button_for_which_a_story_waits_is_in_front_of_the_shade([Values] bool wasRaised)
    {
        var hero = Place(Alexander, true, 8, 7);
        Place(OldMotherOven, false, 14, 7);
        Loop.View.HasWindow = true;
        var display = Field.battleManager!;
        display.SetHero(hero, hero.Get<StageUnitStatus>()!.herodata, 0);
        // The hero is also entered in the battle's own list, in the same slot as in the display,
        // before the fight begins.
        BattleContext.Heroes.heros[0] = hero;
        Fight();
        Seconds(0.1f);
        StageAIHandler.pauseAllAI();
        StageAIHandler.pauseHeroAI();
        if (wasRaised) display.TurnChainButton(0);
        Field.chainAttackManager.Start(Field.chainAttackManager.OfferEventChainAttackForLowHPTarget());
        Seconds(1);
        Assert.That(display.Object.Part<Group>("EndingOffer/Shade").Alpha, Is.EqualTo(1));
        // The shade is fully opaque by now, so the button needs an enabled canvas above it in the
        // tree to be drawn in front.
        Assert.That(display.RaisedChainButton!.Object.GetAbove<Canvas>()!.Enabled);
    }

    [Test]
    public void Each_enemy_that_a_chain_attack_could_strike_is_marked_while_the_button_is_lit()
    {
        SceneObject hero = Place(Alexander, true, 8, 7), first = Place(OldMotherOven, false, 12, 5),
            second = Place(OldMotherOven, false, 14, 9);
        Loop.View.HasWindow = true;
        Field.battleManager!.SetHero(hero, hero.Get<StageUnitStatus>()!.herodata, 0);
        Seconds(0.1f);
        var counts = new List<int>();
        Field.battleManager!.TurnChainButton(0);
        Count(() => { });
        Count(() => Lay(first));
        Count(() => Lay(second));
        Count(() => Give(first, Row(Unit.BUFF_KIND.BUFF_SUPER_DEF)));
        Count(() => Field.chainAttackManager.RemoveChainAttackTarget(isBlue: true, second.Get<StageUnitStatus>()!));
        Count(() => Lay(second));
        // The second enemy is still a target at this point, so the expected zero can come only
        // from the lowered button.
        Count(() => Field.battleManager!.TurnChainButton(-1));
        Assert.That(counts, Is.EqualTo(new[] { 0, 1, 2, 1, 0, 1, 0 }),
            "nobody, one, two, one of them invulnerable, the other on its feet, down again, no button");

        // isBlue names the side that may strike, not that of the target: the enemies entered here
        // were placed with isBlue false.
        void Lay(SceneObject unit) =>
            Field.chainAttackManager.AddChainAttackTarget(isBlue: true, unit.Get<StageUnitStatus>()!);

        // Makes one change, gives the marks 0.1 s to follow and notes how many there are in the
        // whole scene. The order of the calls is thus the order of the expected numbers.
        void Count(Action change)
        {
            change();
            Seconds(0.1f);
            var effects = new List<FxEffect>();
            Loop.Scenes.Root.CollectBelow(effects);
            counts.Add(effects.Count(effect => effect.Object.Name == "fx_ending_near"));
        }
    }
}
