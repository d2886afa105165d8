namespace Fablemarch.Lobby;

/// <summary>Heroes who stand in a screen's own world.</summary>
static class HeroFigureSetup
{
    /// <summary>One of whom all is known: he has on whatever he fights in.</summary>
    /// <param name="place">With a figure; it hides while nobody has it.</param>
    /// <param name="model">His, if somebody has built it already.</param>
    public static void Show(SceneObject place, HeroData? hero, Model? model = null)
    {
        place.Active = hero != null;
        if (hero == null) return;
        var outfit = Outfit.From(hero);
        place.Get<Figure>()!.Model = model ?? place.Loop.Assets.Load<Model>(outfit.Figure);
        outfit.Show(place);
    }

    /// <summary>One of somebody's five: of strangers no more is told than their costumes.</summary>
    /// <param name="skin">0 for what he always wears.</param>
    public static void Show(SceneObject place, string nickname, int hero, int skin)
    {
        if (nickname == UserData.Instance.Nickname && HeroData.GET(hero) is { IsOwn: true } own && own.GetSkinID() == skin)
        {
            Show(place, own);
            return;
        }
        place.Active = StageUnitScript.GET(hero) != null;
        if (!place.Active) return;
        HandAttachments.RestoreDefault(place);
        place.Get<Figure>()!.Model = place.Loop.Assets.Load<Model>(SkinScript.GET(skin)?.GetFace() ?? StageUnitScript.GET(hero)!.template);
    }
}
