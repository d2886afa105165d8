/*
 * Checks the short texts that rise from units when buffs are given or refused, and the digits of
 * the buff timer. Most tests hand a text to a unit with Say, let time pass with Seconds and
 * compare the labels found by Shown. Texts of one unit wait in line, while repetitions are held
 * back for a whole team, so results depend on who speaks, for which side and when. Tests that give
 * real buffs first wait until the texts of those buffs are gone.
 */
using static Fablemarch.Battle.BuffTextManager;

namespace Fablemarch.Game.Tests;

public sealed class BuffTextTests : BuffBed
{
    /// <summary>Buff texts are created only if there is a window.</summary>
    [SetUp]
    public void Look() => Loop.View.HasWindow = true;

    /// <summary>
    /// The texts come in the order of the labels in the tree. Transparency isn't considered, so a
    /// faded label would still be listed.
    /// </summary>
    List<string> Shown()
    {
        var labels = new List<Label>();
        Field.BuffTextUI.CollectBelow(labels);
        return labels.ConvertAll(label => label.Text);
    }

    [Test]
    public void Buff_texts_of_a_unit_appear_one_after_another_and_stop_during_a_pause()
    {
        SceneObject hero = Place(Joan, true, 5, 5), other = Place(Siegfried, true, 5, 8);
        foreach (string text in (string[])["one", "two", "three"]) Say(hero, text);
        Say(other, "else");
        Assert.That(Shown(), Is.EqualTo(["one", "else"]));

        // With the clock at scale 0, neither the labels on show may end nor the waiting ones move
        // up.
        Loop.Clock.Scale = 0;
        Seconds(3);
        Assert.That(Shown(), Is.EqualTo(["one", "else"]));
        Loop.Clock.Scale = 1;
        Seconds(1);
        Assert.That(Shown(), Is.EqualTo(["one", "else", "two"]));
        Seconds(1.1f);
        // After 2.1 running seconds the first two labels have ended. The third text has been
        // waiting since the start and is dropped instead of shown late.
        Assert.That(Shown(), Is.EqualTo(["two"]), "the third text has waited too long");
    }

    [Test]
    public void Buff_text_for_a_team_appears_once_and_a_new_text_replaces_the_old()
    {
        SceneObject hero = Place(Joan, true, 5, 5), other = Place(Siegfried, true, 5, 8),
            foe = Place(Siegfried, false, 15, 8);
        foreach (var unit in new[] { hero, other, foe }) Say(unit, "faster");
        Assert.That(Shown(), Is.EqualTo(["faster", "faster"]), "one text for each team");

        Seconds(1);
        // The team has just shown this text, so it is held back even though another unit says it
        // now.
        Say(other, "faster");
        Say(hero, "stronger");
        var read = new List<Label>();
        Field.BuffTextUI.CollectBelow(read);
        // A replaced label can still be in the tree with a transparent group around it, so the
        // visible ones are picked by Alpha instead of through Shown.
        Assert.That(read.FindAll(label => label.Object.GetAbove<Group>()!.Alpha > 0).ConvertAll(label => label.Text),
            Is.EquivalentTo(["faster", "stronger"]), "that of the enemy, and the newest one");
    }

    [Test]
    public void Repeated_buff_text_appears_only_after_a_while()
    {
        var hero = Place(Joan, true, 5, 5);
        var other = Place(Siegfried, true, 5, 8);
        Say(hero, "faster");
        Seconds(6);
        // Six seconds after its appearance the text is refused to the whole team, not just to the
        // unit that showed it. These refused tries don't hold it back at 12.1 seconds.
        Say(hero, "faster");
        Say(other, "faster");
        Assert.That(Shown(), Is.Empty);
        Seconds(6.1f);
        Say(other, "faster");
        Assert.That(Shown(), Is.EqualTo(["faster"]));
    }

    [Test]
    public void Buff_text_that_was_left_out_can_appear_soon()
    {
        SceneObject hero = Place(Joan, true, 5, 5), other = Place(Siegfried, true, 5, 8);
        foreach (string text in (string[])["one", "two", "three"]) Say(hero, text);
        Seconds(3.1f);
        Assert.That(Shown(), Is.Empty);
        // The text was dropped from the queue of the first hero without being seen, so it doesn't
        // count as a repetition.
        Say(other, "three");
        Assert.That(Shown(), Is.EqualTo(["three"]));
    }

    [Test]
    public void Each_unit_shows_why_it_is_not_hurt()
    {
        SceneObject foe = Place(Joan, false, 15, 5), other = Place(Siegfried, false, 15, 8);
        foreach (var unit in new[] { foe, other }) Give(unit, Row(Unit.BUFF_KIND.BUFF_SUPER_DEF, 100, timer: -1));
        Seconds(3); // The buff itself is named too.
        // Both units are on the same side and are blocked twice within 0.8 seconds. One text each
        // shows that this message is limited per unit and not per team.
        foreach (var unit in new[] { foe, other, foe, other })
        {
            unit.Get<StageAnimationHandler>()!.CombatText.ShowBlocked(Unit.BUFF_KIND.BUFF_SUPER_DEF);
            Seconds(0.2f);
        }
        Assert.That(Shown(), Is.EqualTo([Lang.MSG("SUPER_DEFENCE"), Lang.MSG("SUPER_DEFENCE")]));
    }

    [Test]
    public void Buff_text_ends_with_its_unit_and_works_again_when_it_returns()
    {
        var hero = Place(Joan, true, 5, 5);
        Say(hero, "farewell");
        Seconds(0.1f);
        // Hiding the unit must also clear its queue state, or the text after its return would not
        // appear at once.
        hero.Active = false;
        Seconds(2.1f);
        Assert.That(Shown(), Is.Empty);
        hero.Active = true;
        Say(hero, "back");
        Assert.That(Shown(), Is.EqualTo(["back"]));
    }

    [Test]
    public void Buff_text_is_skipped_if_its_buff_has_ended()
    {
        var hero = Place(Joan, true, 5, 5);
        Say(hero, "first");
        // The hero never had this buff, which counts the same as one that has ended. When its turn
        // comes, the text is left out.
        Say(hero, "shielded", Unit.BUFF_KIND.BUFF_SUPER_DEF);
        Seconds(0.95f);
        Assert.That(Shown(), Is.EqualTo(["first"]));
    }

    [TestCase(Unit.BUFF_KIND.BUFF_RATE_ATK, "BUFF_STRING_BUFF", "BUFF_STRING_DEBUFF")]
    [TestCase(Unit.BUFF_KIND.BUFF_RATE_GET_DAMAGE, "BUFF_STRING_DEBUFF", "BUFF_STRING_BUFF")]
    [TestCase(Unit.BUFF_KIND.BUFF_SUPER_DEF, "", "")]
    public void Text_of_a_buff_tells_whether_it_raises_or_lowers_a_value(Unit.BUFF_KIND kind, string ofBuff,
        string ofDebuff)
    {
        // For damage taken the suffixes are swapped, since an advantage lowers that value. Without
        // a suffix, Trim removes the space that is left over.
        foreach (var (sort, suffix) in (ReadOnlySpan<(Unit.BUFF_SORT, string)>)[(Unit.BUFF_SORT.BUFF, ofBuff),
            (Unit.BUFF_SORT.DEBUFF, ofDebuff)])
        {
            Give(Place(Joan, true, 5, 5), Row(kind, 10, sort: sort));
            // The label from the first round may still be there, so only the newest is compared.
            Assert.That(Shown().Last(),
                Is.EqualTo($"{BuffString.GET(kind)!.parameter} {(suffix == "" ? "" : Lang.MSG(suffix))}".Trim()));
        }
    }

    [TestCase(Unit.BUFF_KIND.BUFF_SUPER_DEF, "SUPER_DEFENCE")]
    [TestCase(Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE, "BAD_BUFF_IMMUNE")]
    [TestCase(Unit.BUFF_KIND.BUFF_STUN_RESIST, "Resistance")]
    public void Reason_why_a_debuff_fails_is_shown(Unit.BUFF_KIND shield, string text)
    {
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(shield, 100, timer: -1));
        // The wait also outlasts the time in which a repeated text is held back, since the reason
        // can have the same words as the name of the immunity.
        Seconds(13); // The immunity itself may be named too.
        Give(hero, Debuff(Unit.BUFF_KIND.BUFF_STUN));
        Assert.That(Shown(), Is.EqualTo([Lang.MSG(text)]));
    }

    [TestCase(12.3f, "9")]
    [TestCase(3.2f, "4")]
    [TestCase(1, "0.9")]
    [TestCase(0.05f, "0.1")]
    [TestCase(0, "")]
    public void Buff_timer_shows_seconds_and_at_the_end_tenths(float seconds, string shown)
    {
        // The timer has one digit for seconds: 12.3 is capped at 9, and 3.2 is rounded up to 4.
        // From 1 second down it shows tenths, at most 0.9, and 0.05 is rounded up to 0.1. At 0 no
        // image stays active.
        var clock =
            Loop.Assets.Load<SceneObject>("templates/battle/buffs/desc")!.Copy().GetBelow<DescBuffTimerHandler>()!;
        clock.setTimer(seconds);
        // The last character of a sprite's name is its digit, and an image without a sprite is
        // read as the decimal point.
        string Digit(Image image) => image.Sprite is { } sprite ? sprite.Name[^1..] : ".";
        var images = clock.times.Prepend(clock.time).Where(image => image.Object.Active);
        Assert.That(string.Concat(images.Select(Digit)), Is.EqualTo(shown));
    }

    /// <summary>
    /// Naming a kind also sets the flag that ties the text to that buff. With NONE the text appears
    /// whatever buffs the unit has.
    /// </summary>
    static void Say(SceneObject unit, string text, Unit.BUFF_KIND kind = Unit.BUFF_KIND.NONE) =>
        unit.Get<StageAnimationHandler>()!.SetBuffText((int)TEXT_TYPE.BUFF, text, false, kind != Unit.BUFF_KIND.NONE,
            (int)kind);
}
