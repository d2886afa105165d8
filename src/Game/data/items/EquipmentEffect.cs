namespace Fablemarch.Game;

/// <summary>Marks the glow of a weapon or costume, so that the next one takes its place.</summary>
public sealed class EquipmentEffect : Component
{
    /// <summary>The node that holds its variants: one for each side.</summary>
    public string Side { get; set; } = "";
}
