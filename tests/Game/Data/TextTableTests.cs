/*
 * Checks how three text tables are read and queried: quick messages by kind, questions by category
 * and tips by picture. Each test first supplies rows through SetTable or SetFile, or uses the
 * questions as they are, then calls the script's INIT and asks its static lists. INIT has to come
 * first, since the lists are filled from the rows it reads.
 */
namespace Fablemarch.Game.Tests;

public sealed class TextTableTests : TableBed
{
    [Test]
    public void Quick_messages_are_offered_by_kind()
    {
        SetTable("macro", "1,1,0,0", "2,2,0,0", "3,3,0,0");
        SetTable("review_macro", "1,1,1,0", "2,2,2,0");
        Assert.That(MacroScript.INIT() && ReviewMacroScript.INIT());
        Assert.That(MacroScript.GET_LIST(MacroScript.Kind.Clan).Select(macro => macro.id), Is.EqualTo(new[] { 1, 2 }));
        Assert.That((MacroScript.GET_LIST(MacroScript.Kind.Public).Count,
            ReviewMacroScript.GET_DESC_LIST(ReviewMacroScript.Kind.Lineup, ReviewMacroScript.MacroKind.Good).Count),
            Is.EqualTo((1, 0)));
    }

    [Test]
    public void Questions_have_categories()
    {
        FAQScript.INIT();
        Assert.That(FAQScript.GET_KIND_NAMES(), Is.Not.Empty.And.Unique);
        Assert.That(FAQScript.GET_LIST().Select(question => question.country), Is.All.EqualTo(FAQScript.COUNTRY.ALL));
    }

    [Test]
    public void Tips_are_grouped_by_picture_up_to_the_first_invalid_line()
    {
        SetFile("raw/tooltip.csv", "1,50,7\r\n2,50,8\n-3,50,7\n4,-51,7\n4,50,7\n5,50,7");
        Assert.That(TooltipScript.INIT(), Is.False);
        // The sign of a number is dropped: -3 is found as tip 3 and -51 as list 51. The second
        // line with ID 4 ends the reading, so tip 5 is missing although its own line is well
        // formed.
        var tips = TooltipScript.GetTooltipList((int)TooltipScript.SORT.LEAGUE);
        Assert.That((tips[7].Select(tip => tip.ID), tips[8].Count, TooltipScript.GetTooltipList(51)[7].Count),
            Is.EqualTo((new[] { 1, 3 }, 1, 1))
                .Using<(IEnumerable<int>, int, int)>((a, b) =>
                    a.Item1.SequenceEqual(b.Item1) && a.Item2 == b.Item2 && a.Item3 == b.Item3));
        Assert.That(TooltipScript.GetTooltipList(99), Is.Empty);
    }
}
