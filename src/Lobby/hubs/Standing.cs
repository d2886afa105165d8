namespace Fablemarch.Lobby;

/// <summary>Heroes who stand in a screen's own world.</summary>
static class Standing
{
    /// <summary>One of whom all is known: he has on whatever he fights in.</summary>
    /// <param name="place">With a figure; it hides while nobody has it.</param>
    /// <param name="model">His, if somebody has built it already.</param>
    public static void Dress(SceneObject place, HeroData? hero, Model? model = null)
    {
        place.Active = hero != null;
        if (hero == null) return;
        var outfit = Outfit.Of(hero);
        place.Get<Figure>()!.Model = model ?? place.Loop.Assets.Load<Model>(outfit.Figure);
        outfit.Show(place);
    }

    /// <summary>A stranger, of whom no more is told.</summary>
    /// <param name="skin">0 for what he always wears.</param>
    public static void Dress(SceneObject place, int hero, int skin)
    {
        place.Active = StageUnitScript.GET(hero) != null;
        if (place.Active)
            place.Get<Figure>()!.Model = place.Loop.Assets.Load<Model>(skin > 0 && SkinScript.GET(skin) is { } worn
                ? worn.GetFace()
                : StageUnitScript.GET(hero)!.template);
    }
}
