namespace Fablemarch.Battle;

/// <summary>The button that sends heroes to the things on the field. It shows one of them, and when they come into reach
/// an eye that looks at the fight is led from there to it.</summary>
public sealed class InteractionPrompt : Component
{
    public AttentionMarker AttentionMarker { get; set; } = null!;

    public Image Picture { get; set; } = null!;

    /// <summary>Before the fight: a portrait takes a while to paint.</summary>
    public void SetPicture(Sprite? thing) => Picture.Sprite = AttentionMarker.Object.Part<Image>("Sign").Sprite = thing;

    public void Lead()
    {
        if (!Loop.View.HasWindow || !BattleContext.IsOpen || BattleContext.Field.interactionManager.OrNull() is not { } things) return;
        if (things.FindHere().OrNull() is { } thing) AttentionMarker.Lead(thing.Object, Transform);
    }

    protected override void OnShow() => Lead();
}
