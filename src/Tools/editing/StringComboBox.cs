namespace Fablemarch.Tools;

/// <summary>A drop-down of words.</summary>
public sealed class StringComboBox(DropDown box) : ObjectComboBox<string>(box, static word => word);
