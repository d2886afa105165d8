/*
 * Lets the player choose amounts of the things that a study needs and sends them as one donation.
 * SetData builds a row for each piece on offer, the rows hold the chosen counts, and the donation
 * button reads them back. The caller's action runs once the request answers.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The basket for a study: a row for each thing that it lacks and the player has.</summary>
public sealed class ClanDonationPopup : Screen
{
    Action done = delegate { };
    List<StudyPiece> pieces = [];
    int study;

    public required Column DonationItems { get; set; }

    /// <summary>
    /// Pairs piece i with row i, so the rows must stay in the order of pieces. Counts are read from
    /// the rows anew at each enumeration.
    /// </summary>
    IEnumerable<(StudyPiece Piece, int Count)> Chosen =>
        pieces.Select((piece, i) => (piece, DonationItems.Object.Children[i].Get<ClanDonationItem>()!.CurCount)).Where(one => one.CurCount > 0);

    internal void SetData(int research, IEnumerable<StudyPiece> needs, Action completed)
    {
        (study, done, pieces) = (research, completed, [.. needs.Where(one => one.Offer > 0)]);
        DonationItems.Show(pieces, (row, piece) => row.Get<ClanDonationItem>()!.SetData(UIColor.OnDark(piece.NameWithColor), piece.Offer));
        Object.Active = true;
    }

    public void OnClickDonationButton()
    {
        var (mods, items) = (Chosen.Where(one => one.Piece.IsBookmark).ToArray(), Chosen.Where(one => !one.Piece.IsBookmark).ToArray());
        if (mods.Length + items.Length == 0) return;
        ClanResearchDonation.Request(study, Ids(mods), Counts(mods), Ids(items), Counts(items), _ =>
        {
            Object.Active = false;
            done();
        });

        // Ids and Counts walk the same array, so equal positions in both results belong to one
        // piece.
        static int[] Ids((StudyPiece Piece, int Count)[] things) => [.. things.Select(one => one.Piece.ID)];
        static int[] Counts((StudyPiece Piece, int Count)[] things) => [.. things.Select(one => one.Count)];
    }

    public void OnClickClose() => Object.Active = false;
}
