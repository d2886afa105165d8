using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Today's hero or one of his skins, for sale.</summary>
/// <param name="Costume">Null for the hero himself.</param>
sealed record TodayHeroOffer(HeroData Hero, SkinScript? Costume)
{
    public string Figure => Costume?.GetFace() ?? Hero.UNIT_SCRIPT.template;

    public string Name => Costume?.GetNameWithColor() ?? Hero.GetName(isUnitName: true);

    public bool IsOwned => Costume == null ? Hero.IsOwn : UserData.Instance.IsOwnSkin(Costume.ID);

    public int Price => Costume == null ? TodayHeroPrices.Hero : TodayHeroPrices.Costume((int)Costume.Rank);

    /// <summary>Today's offers, with the hero first. Empty if there is no hero today.</summary>
    public static List<TodayHeroOffer> Today() => HeroData.GET(UIDataManager.Instance.TodayHeroID) is not { } hero ? []
        : [new(hero, null), .. SkinScript.GET_LIST_FROM_HERO(hero.ID).Where(skin => skin.SpecialDrop == 0).Select(skin => new TodayHeroOffer(hero, skin))];
}
