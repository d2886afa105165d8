/*
 * Checks how a buff is described in words and which races it may be applied to. The text cases
 * build a BuffString by hand, so they need no table, while the low health case loads both buff
 * tables first because its text quotes another buff.
 */
namespace Fablemarch.Game.Tests;

public sealed class BuffTableTests : TableBed
{
    /// <summary>
    /// The sign depends on output: 0 writes none, 1 a plus, 3 a minus, and 2 takes it from the
    /// value, so -6 gives -6% and 2.5 gives +2.5. The time is added for 5 seconds but not for 0 or
    /// float.MaxValue.
    /// </summary>
    [TestCase(BuffString.TYPE.PERCENT, 3, 15f, 0f, "Shield -15%")]
    [TestCase(BuffString.TYPE.PERCENT, 0, 12.5f, 0f, "Shield 12.5%")]
    [TestCase(BuffString.TYPE.PERCENT, 1, 12.5f, 0f, "Shield +12.5%")]
    [TestCase(BuffString.TYPE.PERCENT, 2, -6f, 0f, "Shield -6%")]
    [TestCase(BuffString.TYPE.SUM, 2, -3f, 0f, "Shield -3")]
    [TestCase(BuffString.TYPE.SUM, 2, 2.5f, 5f, "Shield +2.5 (5{0})")]
    [TestCase(BuffString.TYPE.SUM, 1, 3f, float.MaxValue, "Shield +3")]
    [TestCase(BuffString.TYPE.NONE, 0, 3f, 0f, "Shield")]
    public void Buff_text_follows_the_rules_of_its_kind(BuffString.TYPE type, int output, float value, float timer,
        string text) =>
        Assert.That(
            new BuffString(Cells.Blank) { id = 1, parameter = "Shield", type = type, output = output }.BuffToString(
                value, timer, 0), Is.EqualTo(string.Format(text, Lang.MSG("sec"))));

    [Test]
    public void Text_of_a_low_health_buff_names_the_buff_and_its_threshold()
    {
        BuffString.INIT();
        BuffScript.INIT();
        // For this kind the timer argument carries the id of the buff to name, 902, and not a
        // time.
        string text = BuffString.GET(Unit.BUFF_KIND.BUFF_HP_UNDER_GET)!.BuffToString(30, 902, 1);
        Assert.That(text, Does.Contain(BuffScript.GET(902)!.BuffToString()).And.Contain("30"));
    }

    [TestCase(335, Unit.RACE.HISTORY)]
    [TestCase(542, Unit.RACE.HISTORY)]
    [TestCase(545, Unit.RACE.MYTHOLOGY)]
    [TestCase(552, Unit.RACE.LITERATURE)]
    [TestCase(553, null)]
    public void Some_buffs_apply_to_one_race_only(int kind, Unit.RACE? only)
    {
        // Kind 553 has no race of its own, so all three must pass; the other kinds let through a
        // single one.
        var buff = new BuffScript(Cells.Blank) { Kind = (Unit.BUFF_KIND)kind };
        Unit.RACE[] races = [Unit.RACE.HISTORY, Unit.RACE.MYTHOLOGY, Unit.RACE.LITERATURE];
        Assert.That(races.Where(buff.IsRaceBuffAddOK), Is.EqualTo(only is { } one ? [one] : races));
    }
}
