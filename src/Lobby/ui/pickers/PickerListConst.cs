namespace Fablemarch.Lobby;

/// <summary>One whose entries are all of one size, so many to its height.</summary>
public sealed class PickerListConst : PickerList
{
    public int _iconCountOnePannel { get; set; } = 6;

    protected override void Fill(SceneObject entry, string text) => entry.Get<Rect>()!.Size = new(EntryWidth, Rect.Size.Y / _iconCountOnePannel);
}
