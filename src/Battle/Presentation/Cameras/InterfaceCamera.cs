namespace Fablemarch.Battle;

/// <summary>
/// Camera for the user interface. Shows only canvases on its render layers, and none while it is inactive. Message
/// boxes are always visible, because the game may wait for the answer.
/// </summary>
public sealed class InterfaceCamera : Component
{
    readonly List<Canvas> canvases = [];

    /// <summary>Object whose canvases the camera shows. Null for the whole scene.</summary>
    public SceneObject? Shows { get; set; }

    /// <summary>Object whose canvases the camera leaves out, because another camera shows them.</summary>
    public SceneObject? Leaves { get; set; }

    public int Layers
    {
        get;
        set
        {
            field = value;
            if (Running) Apply(); // Templates that are only loaded must not hide anything.
        }
    } = Engine.Layers.All;

    protected override void OnShow() => Apply();

    protected override void OnHide() => Apply();

    void Apply()
    {
        (Shows.OrNull() ?? Loop.Scenes.Root).CollectBelow(canvases, hiddenToo: true);
        foreach (var canvas in canvases)
            if (!canvas.Object.IsBelow(Loop.Scenes.Persistent) && (Leaves == null || !canvas.Object.IsBelow(Leaves))
                && canvas.Object.Get<MessageBox>() == null)
                canvas.Seen = Running && (Layers >> canvas.Object.Layer & 1) != 0;
        // Otherwise, a reference to this camera from outside of the scene would keep the whole scene in memory.
        canvases.Clear();
    }
}
