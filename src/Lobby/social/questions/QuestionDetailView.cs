/*
 * Fills a page with one FAQ entry, a row for each line of its description.
 */
using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>The answer to something that is often asked.</summary>
public sealed class QuestionDetailView : Component
{
    public required Label Subject { get; set; }
    public required Column Content { get; set; }

    /// <summary>
    /// The page's data must be the entry's ID in digits; null or other text throws.
    /// </summary>
    protected override void OnCreate() => Object.Get<UIView>()!.InitAction = entry => Show(FAQScript.GET(int.Parse(entry!, CultureInfo.InvariantCulture))!);

    /// <summary>An empty line parts two thoughts.</summary>
    void Show(FAQScript entry)
    {
        Subject.Text = entry.title;
        // Without the carriage returns "a\r\n\r\nb" gives three rows, the middle one empty.
        Content.Show(entry.description.Replace("\r", "", StringComparison.Ordinal).Split('\n'), (row, line) => row.Get<Label>()!.Text = line);
        // Otherwise the next entry would open as far down as the last was scrolled.
        Content.Object.Parent!.Get<ScrollArea>()!.RelativeOffset = default;
    }
}
