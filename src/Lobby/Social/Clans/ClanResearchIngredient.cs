namespace Fablemarch.Lobby;

/// <summary>A mod or an item that a clan research needs.</summary>
sealed record ClanResearchIngredient(int ID, bool IsMod, string Name, string NameWithColor, DropData? Drop, int Count,
    int Given, int Owned)
{
    /// <summary>How many pieces the player can donate: as many as he owns, but no more than are missing.</summary>
    public int Offer => Math.Min(Missing, Owned);

    public int Missing => Math.Max(0, Count - Given);

    public static List<ClanResearchIngredient> Of(ClanResearchScript research, int[] given) =>
        [.. research.Research.Needs.Index()
            .Select(one => Read(one.Item, one.Index < ClanResearch.ModPlaces, given[one.Index]))
        .OfType<ClanResearchIngredient>()];

    static ClanResearchIngredient? Read(ClanResearch.Ingredient ingredient, bool isMod, int given)
    {
        var (id, needed) = (ingredient.Id, ingredient.Count);
        if (isMod)
        {
            if (ModScript.GET(id) is not { } mod) return null;
            UserData.Instance.GetModCount(id, out int ownedMods);
            return new(id, true, mod.name, mod.GetNameWithColor(), mod.Drop, needed, given, ownedMods);
        }
        if (ItemScript.GET(id) is not { } item) return null;
        UserData.Instance.GetItemCount(id, out int ownedItems);
        return new(id, false, item.name, item.GetNameWithColor(), item.Drop, needed, given, ownedItems);
    }
}
