using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.QuestionDefine;

namespace Fablemarch.Lobby;

/// <summary>
/// Questions that the player has sent to the support. The selected one is shown beside the list, with its answers.
/// </summary>
public sealed class QuestionListView : Component
{
    // The next page is requested when so much of the list was scrolled: 1 is its end.
    const float NextPageOffset = 0.9f;

    readonly List<CustomerList.ListItem> questions = [];
    int opened, page, pages, open;
    bool isAsking;

    public required ScrollList View { get; set; }
    public required SceneObject NoQuestion { get; set; }
    public required Button Back { get; set; }
    public required Button Write { get; set; }
    public required QuestionAnswerPanel Right { get; set; }

    protected override void OnCreate()
    {
        View.Area.Moved = ListChangeHandler;
        Back.Tapped = QuestionView.popView;
        Write.Tapped = () => QuestionView.Of(this).pushView(QuestionView.SubView.Send);
    }

    protected override void OnShow()
    {
        opened++;
        page = 0;
        pages = 1;
        open = 0;
        isAsking = false;
        questions.Clear();
        View.Show(questions, Fill);
        NoQuestion.Active = false;
        Right.Close();
        Ask();
    }

    void ListChangeHandler()
    {
        if (View.Area.RelativeOffset.Y >= NextPageOffset) Ask();
    }

    /// <summary>
    /// Requests the next page. Answers to requests from before the list was opened again are ignored.
    /// </summary>
    void Ask()
    {
        if (isAsking || page >= pages) return;
        int asked = opened;
        isAsking = true;
        CustomerList.Request(page + 1, WhileAlive((CustomerList reply) =>
        {
            if (asked != opened) return;
            isAsking = false;
            if (reply.IsSucceed()) Take(reply);
        }));
    }

    void Take(CustomerList reply)
    {
        (page, pages) = (page + 1, reply.max_page);
        questions.AddRange(reply.list!.Where(question => questions.TrueForAll(known => known.seq != question.seq)));
        View.Show(questions, Fill, keepPlace: true);
        NoQuestion.Active = questions.Count == 0;
        if (open == 0 && questions.Count > 0) Open(questions[0]);
    }

    void Open(CustomerList.ListItem question)
    {
        open = question.seq;
        View.Refresh();
        Right.Open(open);
    }

    void Fill(SceneObject row, CustomerList.ListItem question)
    {
        var (title, state) = (row.Part<Label>("Title"), row.Part<Image>("State"));
        title.Tags = false; // The player has written it.
        title.Fit(question.subject);
        row.Part<Label>("Date").Text = LocalTime(question.wr_time);
        row.Get<Image>()!.Sprite = Resources.Load<Sprite>(question.seq == open ? "list/row_on" : "list/row");
        state.Object.Active = (QuestionState)question.action_kind != QuestionState.NoCheck;
        state.Sprite = Resources.Load<Sprite>(
            (QuestionState)question.action_kind == QuestionState.answer ? "etc/q_answer" : "etc/q_check");
        row.Get<Button>()!.Tapped = () => Open(question);
    }
}
