/*
 * Shows one letter at a time, fetched by its number. Open clears the panel and asks for the
 * letter, and Show fills it once a fitting reply arrives. Until then neither the letter nor
 * Marigold is seen.
 */
using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.QuestionDefine;

namespace Fablemarch.Lobby;

/// <summary>A letter that the player has written, and what the guide whose subject it is says to it.</summary>
public sealed class QuestionAnswerPanel : Component
{
    /// <summary>
    /// The seq last asked for, or 0 after Close; replies are checked against it.
    /// </summary>
    int open;

    public required SceneObject Letter { get; set; }

    /// <summary>Stands where nothing is open.</summary>
    public required SceneObject Marigold { get; set; }

    public required Label Subject { get; set; }
    public required Label Date { get; set; }
    public required Label Contents { get; set; }
    public required Portrait Warden { get; set; }
    public required Column Answers { get; set; }

    public void Close() => (open, Letter.Active, Marigold.Active) = (0, false, true);

    public void Open(int seq)
    {
        Close();
        (open, Marigold.Active) = (seq, false);
        CustomerContent.Request(seq, WhileAlive((CustomerContent reply) =>
        {
            // Replies can come late: if letter 5 was opened after letter 4, the reply for 4 is
            // dropped here.
            if (reply.IsSucceed() && reply.seq == open) Show(reply);
        }));
    }

    void Show(CustomerContent letter)
    {
        Letter.Active = true;
        Subject.ShowVerbatim(letter.subject);
        Date.Text = LocalTime(letter.wr_time);
        Contents.ShowVerbatim(letter.contents);
        Warden.Figure = GuideOf((QuestionSort)letter.kind);
        // The guide appears only once there is at least one answer.
        Warden.Object.Active = letter.list.Length > 0;
        Answers.Show(letter.list, (row, answer) => row.Part<Label>("Text").Text = answer.contents);
    }
}
