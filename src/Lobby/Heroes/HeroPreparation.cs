namespace Fablemarch.Lobby;

/// <summary>
/// Begins to load the figure of a hero when the player presses his face in a list, so that he appears as soon as the
/// player lets go.
/// </summary>
public sealed class HeroPreparation : Component, IPress
{
    void IPress.OnPress(Pointer pointer)
    {
        var face = Object.Get<HeroFace>()!;
        bool isShown = face == Object.GetAbove<HeroListForPanel>()!.SelectedHeroFace;
        if (!isShown && face.heroData is { } hero) Portraits.Of(Loop).Prepare(Outfit.From(hero).Figure);
    }

    void IPress.OnRelease(Pointer pointer) { }
}
