/*
 * Lets the player give several ingredients to one clan research in a single request. SetData keeps
 * the ingredients of which something can be offered and makes a row for each. Each change in a row
 * calls UpdateButton, which reads the numbers back from the rows through Chosen.
 * OnClickDonationButton sends them as mods and items, then closes the popup and calls the caller's
 * callback.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Popup for donations to a clan research. It has a row for each mod or item that the research lacks and the player
/// owns.
/// </summary>
public sealed class ClanDonationPopup : Screen
{
    Action done = delegate { };
    List<ClanResearchIngredient> pieces = [];
    int researchId;

    public required Column DonationItems { get; set; }
    public required Button Donate { get; set; }

    /// <summary>
    /// Pairs by position: row i belongs to pieces[i], so pieces may only change together with the
    /// rows. It is evaluated anew on each use and drops rows that stand at 0.
    /// </summary>
    IEnumerable<(ClanResearchIngredient Piece, int Count)> Chosen =>
        pieces.Select((piece, i) => (piece, DonationItems.Object.Children[i].Get<ClanDonationItem>()!.CurCount))
            .Where(one => one.CurCount > 0);

    internal void SetData(int research, IEnumerable<ClanResearchIngredient> needs, Action completed)
    {
        researchId = research;
        done = completed;
        pieces = [.. needs.Where(ingredient => ingredient.Offer > 0)];
        DonationItems.Show(pieces,
            (row, piece) => row.Get<ClanDonationItem>()!.SetData(UIColor.OnDark(piece.NameWithColor), piece.Offer,
                UpdateButton));
        // Needed here because a new row sets its number to 0 without calling UpdateButton.
        Donate.Usable = false;
        Object.Active = true;
    }

    /// <summary>Lets the player donate only if he has selected something.</summary>
    void UpdateButton() => Donate.Usable = Chosen.Any();

    protected override void OnShow() => ClanData.ChangeStateEvent += CloseWithoutClan;

    protected override void OnHide() => ClanData.ChangeStateEvent -= CloseWithoutClan;

    void CloseWithoutClan(ClanData.State before, ClanData.State now) => Object.Active = false;

    public void OnClickDonationButton()
    {
        var mods = Chosen.Where(one => one.Piece.IsMod).ToArray();
        var items = Chosen.Where(one => !one.Piece.IsMod).ToArray();
        if (mods.Length + items.Length == 0) return;
        ClanResearchDonation.Request(researchId, Ids(mods), Counts(mods), Ids(items), Counts(items),
            WhileAlive((ClanResearchDonation _) =>
            {
                Object.Active = false;
                done();
            }));

        static int[] Ids((ClanResearchIngredient Piece, int Count)[] things) => [.. things.Select(one => one.Piece.ID)];
        static int[] Counts((ClanResearchIngredient Piece, int Count)[] things) => [.. things.Select(one => one.Count)];
    }

    public void OnClickClose() => Object.Active = false;
}
