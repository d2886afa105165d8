using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.QuestionDefine;

namespace Fablemarch.Lobby;

/// <summary>
/// A question that the player has sent to the support, with the answers and the guide who is responsible for its
/// subject.
/// </summary>
public sealed class QuestionAnswerPanel : Component
{
    int open;

    public required SceneObject Letter { get; set; }

    /// <summary>Object that is shown while no question is open.</summary>
    public required SceneObject Marigold { get; set; }

    public required Label Subject { get; set; }
    public required Label Date { get; set; }
    public required Label Contents { get; set; }
    public required Portrait Warden { get; set; }
    public required Column Answers { get; set; }

    public void Close()
    {
        open = 0;
        Letter.Active = false;
        Marigold.Active = true;
    }

    public void Open(int seq)
    {
        Close();
        (open, Marigold.Active) = (seq, false);
        CustomerContent.Request(seq, WhileAlive((CustomerContent reply) =>
        {
            if (reply.IsSucceed() && reply.seq == open) Show(reply);
        }));
    }

    void Show(CustomerContent question)
    {
        Letter.Active = true;
        Subject.ShowVerbatim(question.subject);
        Date.Text = LocalTime(question.wr_time);
        Contents.ShowVerbatim(question.contents);
        Warden.Figure = GuideOf((QuestionSort)question.kind);
        Warden.Object.Active = question.list.Length > 0;
        Answers.Show(question.list, (row, answer) => row.Part<Label>("Text").Text = answer.contents);
    }
}
