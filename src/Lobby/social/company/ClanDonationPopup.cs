using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The basket for a study: a row for each thing that it lacks and the player has.</summary>
public sealed class ClanDonationPopup : Screen
{
    Action done = delegate { };
    List<StudyPiece> pieces = [];
    int study;

    public required Column DonationItems { get; set; }

    IEnumerable<(StudyPiece Piece, int Count)> Chosen => pieces.Select((piece, i) => (piece, DonationItems.Object.Children[i].Get<ClanDonationItem>()!.CurCount)).Where(one => one.CurCount > 0);

    internal void SetData(int research, IEnumerable<StudyPiece> needs, Action completed)
    {
        (study, done, pieces) = (research, completed, [.. needs.Where(one => one.Offer > 0)]);
        DonationItems.Show(pieces, (row, piece) => row.Get<ClanDonationItem>()!.SetData(UIColor.OnDark(piece.NameWithColor), piece.Offer));
        Object.Active = true;
    }

    public void OnClickDonationButton()
    {
        if (!Chosen.Any()) return;
        ClanResearchDonation.Request(study, Things(isBookmark: true), Things(isBookmark: false), _ =>
        {
            Object.Active = false;
            done();
        });

        (int, int)[] Things(bool isBookmark) => [.. Chosen.Where(one => one.Piece.IsBookmark == isBookmark).Select(one => (one.Piece.ID, one.Count))];
    }

    public void OnClickClose() => Object.Active = false;
}
