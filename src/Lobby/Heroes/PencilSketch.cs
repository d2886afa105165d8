/*
 * Sets the grey and flash values in each frame, so a model that appears later is drawn the same
 * way.
 */
namespace Fablemarch.Lobby;

/// <summary>Shows a live portrait as a pencil drawing, without its colours.</summary>
public sealed class PencilSketch : Widget
{
    public Color Paper { get; set; } = new(252, 240, 216, 140);

    protected override void OnFrame()
    {
        var figure = Object.Get<Portrait>()?.Model;
        if (figure != null) figure.Material = figure.Material with { Grey = 1, Flash = Paper };
    }

    /// <summary>
    /// Resets both values to 0 and default, whatever they were before.
    /// </summary>
    protected override void OnHide()
    {
        var figure = Object.Get<Portrait>()?.Model;
        if (figure != null) figure.Material = figure.Material with { Grey = 0, Flash = default };
    }
}
