namespace Fablemarch.Lobby;

/// <summary>Turns a live portrait into a pencil drawing: its lines stay, its colours go.</summary>
public sealed class PencilSketch : Widget
{
    public Color Paper { get; set; } = new(252, 240, 216, 140);

    protected override void OnFrame()
    {
        var figure = Object.Get<Portrait>()?.Model;
        if (figure != null) figure.Material = figure.Material with { Grey = 1, Flash = Paper };
    }

    protected override void OnHide()
    {
        var figure = Object.Get<Portrait>()?.Model;
        if (figure != null) figure.Material = figure.Material with { Grey = 0, Flash = default };
    }
}
