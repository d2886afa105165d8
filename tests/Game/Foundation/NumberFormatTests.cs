/*
 * Checks that numbers, dates, times and percentages look the same wherever the game formats them,
 * for each of five languages. SetLanguage comes first, since Lang.Notation and the label follow
 * the current language. The results of several functions are then compared with the same expected
 * text.
 */
namespace Fablemarch.Game.Tests;

public sealed class NumberFormatTests : GameBed
{
    [TestCase("en", "14,444 / 8.35", "x\u00A01,200", "26 Dec 2026", "26 Dec", "1:05 PM", "8.35%")]
    [TestCase("es", "14.444 / 8,35", "x\u00A01.200", "26/12/2026", "26/12", "13:05", "8,35\u00A0%")]
    [TestCase("ja", "14,444 / 8.35", "x\u00A01,200", "2026.12.26", "12.26", "13:05", "8.35%")]
    [TestCase("ko", "14,444 / 8.35", "x\u00A01,200", "2026.12.26", "12.26", "오후 01:05", "8.35%")]
    [TestCase("zh", "14,444 / 8.35", "x\u00A01,200", "2026.12.26", "12.26", "13:05", "8.35%")]
    public void Numbers_dates_and_times_are_formatted_for_the_language(string language, string numbers, string times,
        string day, string monthDay, string hour, string percent)
    {
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        var moment = new DateTime(2026, 12, 26, 13, 5, 0);
        var label = new SceneObject("Sum").Add<Label>();
        label.Show(1200, Notation.Times);
        // All checks are run even if one fails, so a language shows its wrong formats together.
        Assert.Multiple(() =>
        {
            Assert.That(string.Format(Lang.Notation, "{0} / {1}", 14444, 8.35f), Is.EqualTo(numbers),
                "in placeholders of a text");
            Assert.That(label.DisplayedText, Is.EqualTo(times));
            // The second way multiplies by 100 and inserts the percent symbol of the notation. The
            // Spanish no-break space must therefore be part of that symbol, or this text would
            // lack it.
            Assert.That(
                new[] { 8.35f.ToString(Lang.Notation.PercentFormat, Lang.Notation),
                    0.0835f.ToString("0.##%", Lang.Notation), Digits.Read(8.35f) + Lang.PERCENT },
                    Is.All.EqualTo(percent));
            Assert.That(UIDefine.TEXT_WITH_COUNT("", 1200), Is.EqualTo(" " + times), "after a name");
            Assert.That(moment.ToString("d", Lang.Notation), Is.EqualTo(day));
            Assert.That(moment.ToString("M", Lang.Notation), Is.EqualTo(monthDay));
            Assert.That(moment.ToString("t", Lang.Notation), Is.EqualTo(hour));
            Assert.That(UIDefine.TIME_STRING(2026, 12, 26, 13, 5), Does.StartWith(day),
                "all other functions use the same format");
        });
    }
}
