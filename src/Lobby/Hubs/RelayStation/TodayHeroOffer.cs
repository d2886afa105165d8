using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Today's hero or one of his skins, for sale.</summary>
/// <param name="Skin">Null for the hero himself.</param>
sealed record TodayHeroOffer(HeroData Hero, SkinScript? Skin)
{
    public string Figure => Skin?.GetFace() ?? Hero.UNIT_SCRIPT.template;

    public string Name => Skin?.GetNameWithColor() ?? Hero.GetName(isUnitName: true);

    public bool IsOwned => Skin == null ? Hero.IsOwn : UserData.Instance.IsOwnSkin(Skin.ID);

    public int Price => Skin == null ? TodayHeroPrices.Hero : TodayHeroPrices.Costume((int)Skin.Rank);

    /// <summary>Today's offers, with the hero first. Empty if there is no hero today.</summary>
    public static List<TodayHeroOffer> Today()
    {
        if (HeroData.GET(UIDataManager.Instance.TodayHeroID) is not { } hero) return [];
        var skins = SkinScript.GET_LIST_FROM_HERO(hero.ID).Where(skin => skin.SpecialDrop == 0);
        return [new(hero, null), .. skins.Select(skin => new TodayHeroOffer(hero, skin))];
    }
}
