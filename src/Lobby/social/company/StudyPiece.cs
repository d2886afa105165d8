/*
 * Joins what a study needs with what was given and what the player owns, so that Offer can tell
 * how much he may still bring.
 */
namespace Fablemarch.Lobby;

/// <summary>A bookmark or weapon that a study asks for.</summary>
sealed record StudyPiece(int ID, bool IsBookmark, string Name, string NameWithColor, DropData? Drop, int Count, int Given, int Owned)
{
    /// <summary>How many the player could bring.</summary>
    public int Offer => Math.Min(Missing, Owned);

    /// <summary>
    /// Never below zero: Count 10 and Given 12 leave 0. With Given 4 and Owned 3, 6 are missing and
    /// Offer is 3.
    /// </summary>
    public int Missing => Math.Max(0, Count - Given);

    /// <summary>
    /// Matches given to the needs by position, so it must be at least as long. Needs without a
    /// script are dropped only after that, which keeps the counts aligned.
    /// </summary>
    public static List<StudyPiece> Of(ClanResearchScript study, int[] given) =>
        [.. study.Study.Needs.Index().Select(one => Read(one.Item, one.Index < CompanyStudy.Bookmarks, given[one.Index])).OfType<StudyPiece>()];

    static StudyPiece? Read(CompanyStudy.Need need, bool isBookmark, int given)
    {
        int owned;
        if (isBookmark) UserData.Instance.GetModCount(need.Id, out owned);
        else UserData.Instance.GetItemCount(need.Id, out owned);
        return isBookmark
            ? ModScript.GET(need.Id) is { } mod ? new(need.Id, true, mod.name, mod.GetNameWithColor(), mod.Drop, need.Count, given, owned) : null
            : ItemScript.GET(need.Id) is { } item ? new(need.Id, false, item.name, item.GetNameWithColor(), item.Drop, need.Count, given, owned) : null;
    }
}
