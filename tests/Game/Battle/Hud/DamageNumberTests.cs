/*
 * Checks the numbers and banners that rise from hits, healing and deaths. Stand places and starts
 * a unit, Hit sends one damage command through its animation handler and returns the number that
 * shows it, and Shown reads the visible digits back as text. Hits in quick succession may return
 * the same handler, so several tests compare handlers as well as digits. How much time passes
 * between two hits decides whether they are merged, held back or shown apart.
 */
namespace Fablemarch.Game.Tests;

public sealed class DamageNumberTests : BattleBed
{
    const int Joan = 3;

    /// <summary>Damage numbers are created only if there is a window.</summary>
    [SetUp]
    public void Look() => Loop.View.HasWindow = true;

    /// <summary>
    /// Damage below 50 is drawn at 0.7 of the size and from 50 on at full size; negative damage
    /// reads "0".
    /// </summary>
    [TestCase(7, "7", 0.7f)]
    [TestCase(49, "49", 0.7f)]
    [TestCase(50, "50", 1)]
    [TestCase(12345, "12345", 1)]
    [TestCase(-3, "0", 0.7f)]
    public void Damage_is_shown_digit_by_digit(int damage, string shown, float size)
    {
        var number = Hit(Stand(false), damage);
        Assert.That((Shown(number), number._digitTexts[0].Object.Parent!.Transform.LocalScale.X),
            Is.EqualTo((shown, size)));
        Assert.That(number.Object.Parent, Is.EqualTo(Field.getEffect2dDamageParent(isBlue: false)),
            "elsewhere nobody would see it");
    }

    [Test]
    public void Thousands_are_separated_as_in_the_language_of_the_player()
    {
        // Spanish writes 12345 as 12.345. The separators are labels of their own beside the
        // digits, so all labels below the number are collected.
        InterfaceLanguage.Get(Loop).SetLanguage("es");
        var labels = new List<Label>();
        Hit(Stand(false), 12345).Object.CollectBelow(labels);
        Assert.That(labels.Select(label => label.Text), Does.Contain(".").And.Not.Contain(","));
    }

    [Test]
    public void Chain_attack_damage_is_shown_as_one_number()
    {
        var unit = Stand(false);
        // Both hits fall into the same frame and share one number: 1200 + 1166 = 2366. A single
        // frame later a chain hit starts afresh.
        DamageFontHandler[] numbers = [Hit(unit, 1200, isChain: true), Hit(unit, 1166, isChain: true)];
        Assert.That((numbers[0], Shown(numbers[0])), Is.EqualTo((numbers[1], "2366")));
        Seconds(FrameTime);
        Assert.That(Shown(Hit(unit, 5, isChain: true)), Is.EqualTo("5"), "another chain attack has its own number");
    }

    [Test]
    public void Hits_that_follow_too_quickly_to_be_read_are_added_up()
    {
        var unit = Stand(false);
        var number = Hit(unit, 300);
        // The 20 and the 55 are held back while 300 is being read. After 0.6 seconds the same
        // number shows their sum, 75.
        Hit(unit, 20);
        Seconds(0.2f);
        Hit(unit, 55);
        Assert.That(Shown(number), Is.EqualTo("300"));
        Seconds(0.4f);
        Assert.That(Shown(number), Is.EqualTo("75"));
        // A skill hit doesn't wait. It takes along the 75 that has only just appeared: 500 + 75 =
        // 575.
        Assert.That(Shown(Hit(unit, 500, isSkill: true)), Is.EqualTo("575"), "with what nobody could read");
    }

    [Test]
    public void Reused_number_has_its_own_colour()
    {
        var unit = Stand(false);
        // Zero damage is white. After 2.2 seconds the number is hidden and the next hit gets the
        // same object, which must not keep that white.
        var first = Hit(unit, 0);
        Assert.That(first._digitTexts[0].Color, Is.EqualTo(Color.White));
        Seconds(2.2f);
        Assert.That(first.Object.ActiveInScene, Is.False);
        var second = Hit(unit, 37);
        Assert.That((second, Shown(second), second._digitTexts[0].Color), Is.EqualTo((first, "37", first.Color)));
    }

    [Test]
    public void Damage_number_follows_its_unit_and_disappears_with_it()
    {
        var unit = Stand(false);
        var number = Hit(unit, 100);
        Seconds(0.1f);
        float before = number.Transform.Position.X;
        unit.Transform.Position += new Vector3(4, 0, 0);
        Seconds(0.1f);
        // Four units to the right in the scene are more than 50 on the screen. The unit's
        // destruction hides the number.
        Assert.That(number.Transform.Position.X, Is.GreaterThan(before + 50));
        unit.Destroy();
        Seconds(0.1f);
        Assert.That(number.Object.ActiveInScene, Is.False);
    }

    [Test]
    public void Healing_is_shown_as_a_number()
    {
        var healing = Stand(true).Get<StageAnimationHandler>()!.ShowRegenFont(1203)!.Get<StrengthFontHandler>()!;
        // Healing digits are sprites, so the index in nums gives the value. The lowest digit comes
        // first, which turns 1203 into 3, 0, 2, 1.
        var digits = healing._digitTexts.Where(digit => digit.Object.ActiveInScene)
            .Select(digit => Array.IndexOf(healing.nums, digit.Sprite));
        Assert.That(digits, Is.EqualTo([3, 0, 2, 1]));
    }

    [Test]
    public void Damage_is_not_shown_if_the_player_has_switched_it_off()
    {
        // A new array holds only false, so each battle setting is off and no number is created.
        SettingManager.Instance.settingData.battleSettings = new bool[13];
        Assert.That(Stand(false).Get<StageAnimationHandler>()!.ShowDamageFont(new DamageCommand("null", 5)), Is.Null);
    }

    [Test]
    public void Only_healing_of_at_least_five_percent_is_shown()
    {
        var unit = Stand(true).Get<StageAnimationHandler>()!;
        // The same unit is healed twice and the children add up: 4.9 percent leaves none, 5.1
        // percent adds the first.
        Assert.That(((float[])[4.9f, 5.1f]).Select(percent =>
        {
            unit.playRegenHPRate(percent);
            return Field.getEffect2dDamageParent(isBlue: true)!.Children.Count;
        }), Is.EqualTo(new[] { 0, 1 }));
    }

    [Test]
    public void Death_banners_appear_one_after_another()
    {
        var (joan, siegfried) = (new HeroData(Joan, 1, 0), new HeroData(2, 1, 0));
        var banner = Field.DeathDirecting;
        // Without a second hero no banner appears.
        banner.init(true, joan, null);
        Assert.That(banner.Object.Active, Is.False);
        // The clock nearly stands still, yet both banners have to finish within the 300 frames
        // below.
        Loop.Clock.Scale = 0.05f;
        // The second call comes while the first banner is due and must queue behind it, not
        // replace it. With false the red banner has the third argument, Siegfried, on the left;
        // with true the blue one has Joan.
        banner.init(false, joan, siegfried);
        banner.init(true, joan, siegfried);
        var events = new List<(string, Sprite?)>();
        for (int i = 0; i < 300 && banner.Object.ActiveInScene; i++)
        {
            var now = (banner.animator!.State, banner.leftHeroImage!.Sprite);
            // Only a changed pair of state and face is noted, and ended states are skipped, so
            // each banner leaves one entry.
            if (!banner.animator.Ended && (events.Count == 0 || events[^1] != now)) events.Add(now);
            Loop.Advance(FrameTime);
        }
        Assert.That(events,
            Is.EqualTo(
                [("DeathDirectingRed", HeroFace.GET_FACE_SPRITE("siegfried")),
                    ("DeathDirectingBlue", HeroFace.GET_FACE_SPRITE("joan"))]));
        Assert.That(banner.Object.Active, Is.False);
    }

    [Test]
    public void Only_one_of_several_decisive_hits_has_a_star()
    {
        SceneObject[] foes = [Stand(isBlue: false), Stand(isBlue: false), Stand(isBlue: false)];
        // The first foe isn't hit. The two numbers differ only in weight, 2 for the first and 1
        // for the other.
        foreach (var foe in foes[1..])
            Command.send(foe, Command.Type.commandDoDamageEvent, new DamageCommand("null", 99_999));
        var numbers = Field.Object.Get<BattleLabelLayout>()!.Shown;
        Assert.That(numbers.Select(number => number.Weight), Is.EqualTo(new[] { 2, 1 }));
    }

    SceneObject Stand(bool isBlue)
    {
        var unit = Place(Joan, isBlue, 12, 7);
        unit.Get<StageAnimationHandler>()!.doStart();
        return unit;
    }

    /// <summary>
    /// Needs a window and damage numbers switched on, since ShowDamageFont may return null
    /// otherwise.
    /// </summary>
    static DamageFontHandler Hit(SceneObject unit, int damage, bool isChain = false, bool isSkill = false) =>
        unit.Get<StageAnimationHandler>()!.ShowDamageFont(
            new DamageCommand("null", damage, IsChain: isChain, IsSkill: isSkill))!.Get<DamageFontHandler>()!;

    /// <summary>
    /// The digits are stored from the lowest place up, so they are reversed; unused ones are
    /// inactive and left out.
    /// </summary>
    static string Shown(DamageFontHandler number) =>
        string.Concat(
            number._digitTexts.Reverse().Where(digit => digit.Object.ActiveInScene).Select(digit => digit.Text));
}
