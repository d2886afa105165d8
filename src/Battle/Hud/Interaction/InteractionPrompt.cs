namespace Fablemarch.Battle;

/// <summary>
/// Button that opens the panel for sending heroes to interaction objects, which give a buff when destroyed. When such
/// objects come into reach, an icon flies from one of them to the button.
/// </summary>
public sealed class InteractionPrompt : Component
{
    public AttentionMarker AttentionMarker { get; set; } = null!;

    public Image Picture { get; set; } = null!;

    /// <summary>
    /// Sets the picture of an interaction object on the button. Must be called before the fight, because drawing it
    /// takes a while.
    /// </summary>
    public void SetPicture(Sprite? thing) => Picture.Sprite = AttentionMarker.Object.Part<Image>("Sign").Sprite = thing;

    public void ShowObject()
    {
        if (!Loop.View.HasWindow || !BattleContext.IsOpen
            || BattleContext.Field.interactionManager is not { } things)
        {
            return;
        }
        if (things.FindHere().OrNull() is { } pickup) AttentionMarker.FlyToButton(pickup.Object, Transform);
    }

    protected override void OnShow() => ShowObject();
}
