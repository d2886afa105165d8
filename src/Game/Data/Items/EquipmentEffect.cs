namespace Fablemarch.Game;

/// <summary>
/// Marker component for the glow effect of an item or skin. It identifies the effect that must be removed when another
/// one is attached.
/// </summary>
public sealed class EquipmentEffect : Component
{
    /// <summary>
    /// Name of the node that contains the variants of the glow. There is one such node for each side of the figure.
    /// </summary>
    public string Side { get; set; } = "";
}
