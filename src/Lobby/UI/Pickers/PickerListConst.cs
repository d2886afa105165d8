namespace Fablemarch.Lobby;

/// <summary>A list whose entries all have the same height, so that a fixed number of them fits.</summary>
public sealed class PickerListConst : PickerList
{
    public int _iconCountOnePannel { get; set; } = 6;

    protected override void Fill(SceneObject entry, string text) =>
        entry.Get<Rect>()!.Size = new(EntryWidth, Rect.Size.Y / _iconCountOnePannel);
}
