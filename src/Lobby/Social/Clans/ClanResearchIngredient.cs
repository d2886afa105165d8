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
        int owned;
        if (isMod) UserData.Instance.GetModCount(ingredient.Id, out owned);
        else UserData.Instance.GetItemCount(ingredient.Id, out owned);
        return isMod
            ? ModScript.GET(ingredient.Id) is { } mod
                ? new(ingredient.Id, true, mod.name, mod.GetNameWithColor(), mod.Drop, ingredient.Count, given, owned)
                : null
            : ItemScript.GET(ingredient.Id) is { } item
            ? new(ingredient.Id, false, item.name, item.GetNameWithColor(), item.Drop, ingredient.Count, given, owned)
            : null;
    }
}
