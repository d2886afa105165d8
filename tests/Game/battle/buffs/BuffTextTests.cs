/*
 * Checks when the texts above units appear, wait their turn, merge and vanish. Most tests place
 * units, send texts with Say, let game time run with Seconds and compare the labels that Shown
 * finds below the field's BuffTextUI. Look must have run first, as it does before each test. The
 * last test stands apart: it loads a template and reads the digits of its timer from the names of
 * sprites.
 */
using static Fablemarch.Battle.BuffTextManager;

namespace Fablemarch.Game.Tests;

public sealed class BuffTextTests : BuffBed
{
    /// <summary>Nothing is written where nobody looks on.</summary>
    [SetUp]
    public void Look() => Loop.View.HasWindow = true;

    /// <summary>
    /// Reads the labels anew on each call and does not look at the alpha of the groups around them.
    /// </summary>
    List<string> Shown()
    {
        var labels = new List<Label>();
        Field.BuffTextUI.CollectBelow(labels);
        return labels.ConvertAll(label => label.Text);
    }

    [Test]
    public void Texts_of_one_unit_follow_each_other_and_stand_still_in_a_pause()
    {
        SceneObject hero = Place(Joan, true, 5, 5), other = Place(Siegfried, true, 5, 8);
        foreach (string text in (string[])["one", "two", "three"]) Say(hero, text);
        Say(other, "else");
        // "two" and "three" wait behind "one", while the other unit has a queue of its own.
        Assert.That(Shown(), Is.EqualTo(["one", "else"]));

        // Three seconds would be enough for all the texts, so an unchanged list shows that both
        // waiting and fading follow the scaled clock.
        Loop.Clock.Scale = 0;
        Seconds(3);
        Assert.That(Shown(), Is.EqualTo(["one", "else"]));
        Loop.Clock.Scale = 1;
        Seconds(0.5f);
        Assert.That(Shown(), Is.EqualTo(["one", "else", "two"]));
        Seconds(0.4f);
        Assert.That(Shown(), Is.EqualTo(["one", "else", "two", "three"]));
        // That makes 2.1 seconds of running time: the texts of the start are gone, those that came
        // later still stand.
        Seconds(1.2f);
        Assert.That(Shown(), Is.EqualTo(["two", "three"]));
    }

    [Test]
    public void What_a_team_gets_together_is_said_once_and_a_new_word_takes_the_place_of_the_old()
    {
        SceneObject hero = Place(Joan, true, 5, 5), other = Place(Siegfried, true, 5, 8), foe = Place(Siegfried, false, 15, 8);
        foreach (var unit in new[] { hero, other, foe }) Say(unit, "faster");
        Assert.That(Shown(), Is.EqualTo(["faster", "faster"]), "one for each side");

        Seconds(0.5f);
        Say(other, "faster");
        Say(hero, "stronger");
        var read = new List<Label>();
        Field.BuffTextUI.CollectBelow(read);
        // A label in a group with alpha 0 is still below the UI but cannot be seen, so it is left
        // out. The order is not compared, so the test does not fix which unit carries which text.
        Assert.That(read.FindAll(label => label.Object.GetAbove<Group>()!.Alpha > 0).ConvertAll(label => label.Text),
            Is.EquivalentTo(["faster", "faster", "stronger"]));
    }

    [Test]
    public void What_somebody_gets_again_and_again_is_news_once()
    {
        var hero = Place(Joan, true, 5, 5);
        Say(hero, "faster");
        Seconds(2.5f);
        Say(hero, "faster");
        Assert.That(Shown(), Is.Empty);
        Seconds(3);
        // The refused repeat was 3 seconds ago and the shown text 5.5, so by now the word counts
        // as news again.
        Say(hero, "faster");
        Assert.That(Shown(), Is.EqualTo(["faster"]));
    }

    [Test]
    public void A_unit_that_leaves_takes_no_text_with_it_and_speaks_again()
    {
        var hero = Place(Joan, true, 5, 5);
        Say(hero, "farewell");
        Seconds(0.1f);
        hero.Active = false;
        Seconds(2.1f);
        Assert.That(Shown(), Is.Empty);
        hero.Active = true;
        Say(hero, "back");
        Assert.That(Shown(), Is.EqualTo(["back"]));
    }

    [Test]
    public void A_reason_that_has_passed_is_not_told()
    {
        var hero = Place(Joan, true, 5, 5);
        Say(hero, "first");
        // The hero was never given this buff, so when its turn comes after "first", the text is
        // dropped instead of shown.
        Say(hero, "shielded", Unit.BUFF_KIND.BUFF_SUPER_DEF);
        Seconds(0.5f);
        Assert.That(Shown(), Is.EqualTo(["first"]));
    }

    /// <summary>
    /// Whole seconds are rounded up and end at 9, so 3.2 gives 4 and 12.3 gives 9. From 1 downwards
    /// tenths are shown, beginning with 0.9, and at 0 no image is left active.
    /// </summary>
    [TestCase(12.3f, "9")]
    [TestCase(3.2f, "4")]
    [TestCase(1, "0.9")]
    [TestCase(0.05f, "0.1")]
    [TestCase(0, "")]
    public void A_small_clock_shows_seconds_then_tenths(float seconds, string shown)
    {
        var clock = Loop.Assets.Load<SceneObject>("templates/battle/buffs/desc")!.Copy().GetBelow<DescBuffTimerHandler>()!;
        clock.setTimer(seconds);
        // The last character of a sprite's name is its digit; an active image without a sprite is
        // read as the point.
        string Digit(Image image) => image.Sprite is { } sprite ? sprite.Name[^1..] : ".";
        var images = clock.times.Prepend(clock.time).Where(image => image.Object.Active);
        Assert.That(string.Concat(images.Select(Digit)), Is.EqualTo(shown));
    }

    static void Say(SceneObject unit, string text, Unit.BUFF_KIND kind = Unit.BUFF_KIND.NONE) =>
        unit.Get<StageAnimationHandler>()!.SetBuffText((int)TEXT_TYPE.BUFF, text, false, kind != Unit.BUFF_KIND.NONE, (int)kind);
}
