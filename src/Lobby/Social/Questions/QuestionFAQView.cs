/*
 * Builds the subject tabs once from the FAQ entries and lists the questions of the chosen subject.
 * A tap on a question or link button pushes another page onto the QuestionView that holds this
 * one.
 */
using System.Globalization;

namespace Fablemarch.Lobby;

/// <summary>Frequently asked questions, by subject.</summary>
public sealed class QuestionFAQView : Component
{
    /// <summary>Highest number of questions that leave room for Marigold in the corner.</summary>
    const int MostQuestionsWithMarigold = 6;

    public required Column Kinds { get; set; }
    public required Column Content { get; set; }
    public required SceneObject Buttons { get; set; }
    public required SceneObject Marigold { get; set; }

    protected override void OnCreate()
    {
        // One entry stands for each subject, in order of first appearance. At least one must
        // exist, because kinds[0] is read below.
        var kinds = FAQScript.GET_LIST().DistinctBy(entry => entry.sort).ToArray();
        Kinds.Show(kinds, (row, kind) =>
        {
            row.Part<Label>("Label").Text = kind.kind_name;
            // Only the toggle that goes on fills the list; the one going off is ignored.
            row.Get<Toggle>()!.Changed = on => { if (on) Show(kind.sort); };
            row.Get<Toggle>()!.On = kind == kinds[0];
        });
        Show(kinds[0].sort);
        SetLink("Mine", QuestionView.SubView.List);
        SetLink("Write", QuestionView.SubView.Send);
        SetLink("SkillTip", QuestionView.SubView.SkillTip);
    }

    /// <summary>Lets a button open a page.</summary>
    void SetLink(string button, QuestionView.SubView page) =>
        Buttons.Get<Button>(button)!.Tapped = () => QuestionView.Of(this).pushView(page);

    void Show(int sort)
    {
        var entries = Array.FindAll(FAQScript.GET_LIST(), entry => entry.sort == sort);
        // Six questions still leave her visible, seven hide her.
        Marigold.Active = entries.Length <= MostQuestionsWithMarigold;
        Content.Show(entries, (row, entry) =>
        {
            row.Part<Label>("Title").Text = entry.title;
            // The id travels as text, which QuestionDetailView parses with the same invariant
            // culture.
            row.Get<Button>()!.Tapped = () =>
                QuestionView.Of(this)
                    .pushView(QuestionView.SubView.Detail, entry.id.ToString(CultureInfo.InvariantCulture));
        });
        Content.Object.Parent!.Get<ScrollArea>()!.RelativeOffset = default;
    }
}
