namespace Fablemarch.Battle;

/// <summary>Shows the canvases of a battle as a camera shows its world: those on its layers, and none while it is hidden.</summary>
public sealed class InterfaceCamera : Component
{
    readonly List<Canvas> canvases = [];

    /// <summary>What it looks at; null for the whole scene.</summary>
    public SceneObject? Shows { get; set; }

    /// <summary>What another one shows.</summary>
    public SceneObject? Leaves { get; set; }

    public int Layers
    {
        get;
        set
        {
            field = value;
            if (Running) Apply(); // A template that is only read hides nobody.
        }
    } = Engine.Layers.All;

    protected override void OnShow() => Apply();

    protected override void OnHide() => Apply();

    void Apply()
    {
        (Shows.OrNull() ?? Loop.Scenes.Root).CollectBelow(canvases, hiddenToo: true);
        foreach (var canvas in canvases)
            if (!canvas.Object.IsBelow(Loop.Scenes.Persistent) && (Leaves == null || !canvas.Object.IsBelow(Leaves)))
                canvas.Seen = Running && (Layers >> canvas.Object.Layer & 1) != 0;
        canvases.Clear(); // Whoever watches from outside the scene would keep the whole of it.
    }
}
