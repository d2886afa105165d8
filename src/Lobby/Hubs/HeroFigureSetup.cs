namespace Fablemarch.Lobby;

/// <summary>Sets up the 3D figures of heroes in the scene of a lobby screen.</summary>
static class HeroFigureSetup
{
    /// <summary>
    /// Shows a hero whose data is complete, with skin, spray and item. Hides the object if there is no hero.
    /// </summary>
    /// <param name="place">Object with a <see cref="Figure"/>.</param>
    /// <param name="model">Model of the hero, if it is built already. Null to load it.</param>
    public static void Show(SceneObject place, HeroData? hero, Model? model = null)
    {
        place.Active = hero != null;
        if (hero == null) return;
        var outfit = Outfit.From(hero);
        place.Get<Figure>()!.Model = model ?? place.Loop.Assets.Load<Model>(outfit.Figure);
        outfit.Show(place);
    }

    /// <summary>
    /// Shows a hero from the lineup of any player. Other players' heroes carry the default weapon, because the server
    /// sends only their skins.
    /// </summary>
    /// <param name="skin">0 for the hero's default appearance.</param>
    public static void Show(SceneObject place, string nickname, int hero, int skin)
    {
        if (nickname == UserData.Instance.Nickname && HeroData.GET(hero) is { IsOwn: true } own
            && own.GetSkinID() == skin)
        {
            Show(place, own);
            return;
        }
        place.Active = StageUnitScript.GET(hero) != null;
        if (!place.Active) return;
        HandAttachments.RestoreDefault(place);
        place.Get<Figure>()!.Model =
            place.Loop.Assets.Load<Model>(SkinScript.GET(skin)?.GetFace() ?? StageUnitScript.GET(hero)!.template);
    }
}
