using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>Answer to a frequently asked question.</summary>
public sealed class QuestionDetailView : Component
{
    public required Label Subject { get; set; }
    public required Column Content { get; set; }

    protected override void OnCreate() =>
        Object.Get<UIView>()!.InitAction = entry =>
            Show(FAQScript.GET(int.Parse(entry!, CultureInfo.InvariantCulture))!);

    /// <summary>Shows each line of the answer in a row of its own. Empty lines separate paragraphs.</summary>
    void Show(FAQScript entry)
    {
        Subject.Text = entry.title;
        Content.Show(entry.description.Replace("\r", "", StringComparison.Ordinal).Split('\n'),
            (row, line) => row.Get<Label>()!.Text = line);
        Content.Object.Parent!.Get<ScrollArea>()!.RelativeOffset = default;
    }
}
