namespace Fablemarch.Tools;

/// <summary>A drop-down list of texts.</summary>
public sealed class StringComboBox(DropDown box) : ObjectComboBox<string>(box, static word => word);
