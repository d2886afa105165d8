namespace Fablemarch.Game;

/// <summary>
/// A view of a place in the image beside it: <c>&lt;Vista of="templates/gate/valley"/&gt;</c>. The template has a camera, a stage and whoever
/// stands there; it is set up for one frame, drawn, and taken away again.
/// </summary>
public sealed class Vista : Widget
{
    /// <summary>The template of the place.</summary>
    public string Of
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (Running) Show();
        }
    } = "";

    protected override void OnShow() => Show();

    void Show() => Object.GetOrAdd<Image>().Sprite = Of == "" ? null : Vistas.Of(Loop).Still(Of, Rect.Size);
}
