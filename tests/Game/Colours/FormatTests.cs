/*
 * Checks how durations, points and colours are turned into what the player sees, with cases close
 * to the limits where the form changes.
 */
namespace Fablemarch.Game.Tests;

public sealed class FormatTests : GameBed
{
    /// <summary>
    /// An empty smaller unit is left out: 3659 seconds are 1 hour, 0 minutes and 59 seconds and
    /// give the hour alone, while 3660 adds the minute as 01.
    /// </summary>
    [TestCase(59, false, "TIME_S", "59")]
    [TestCase(60, false, "TIME_M", "01")]
    [TestCase(3659, false, "TIME", "1")]
    [TestCase(3660, false, "TIME_H", "1", "01")]
    [TestCase(2 * 86400 + 3599, false, "TIME_D_ONLY", "2")]
    [TestCase(90061, false, "TIME_D", "1", "01")]
    [TestCase(90061, true, "TIME_D_ONLY", "01")]
    public void Duration_is_shown_in_its_largest_units(double seconds, bool onlyDay, string key,
        params string[] parts) =>
        Assert.That(UIDefine.TIME_STRING(seconds, onlyDay), Is.EqualTo(Lang.Format(key, [.. parts])));

    /// <summary>
    /// The last three digits are cut, not rounded, or 1,234,567 would give 1,235K.
    /// </summary>
    [TestCase(999_999, "999,999")]
    [TestCase(1_234_567, "1,234K")]
    public void Large_numbers_of_points_are_shortened(int points, string text) =>
    Assert.That(UIDefine.POINT_WITH_K(points), Is.EqualTo(text));

    /// <summary>
    /// Half of 255 is 127.5, which is cut to 127.
    /// </summary>
    [TestCase(1, 255)]
    [TestCase(0.5f, 127)]
    public void Named_colour_can_be_partly_transparent(float alpha, int shown) =>
        Assert.That(UIColor.GetColor(UIColor.Color.YELLOW, alpha),
            Is.EqualTo(new Color(0xE2, 0x9D, 0x3B, (byte)shown)));
}
