namespace Fablemarch.Lobby;

/// <summary>Heroes who stand in a screen's own world.</summary>
static class Standing
{
    /// <param name="place">With a figure; it hides while nobody has it.</param>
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
