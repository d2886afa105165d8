namespace Fablemarch.Game;

/// <summary>Marks the glow of an item or skin, so that the next one can replace it.</summary>
public sealed class EquipmentEffect : Component
{
    /// <summary>Name of the node that contains the glow's variants. There is one for each side.</summary>
    public string Side { get; set; } = "";
}
