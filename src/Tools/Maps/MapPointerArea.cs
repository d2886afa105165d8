namespace Fablemarch.Tools;

/// <summary>Part of the screen that shows the map. It passes taps and pointer positions to the map tool.</summary>
public sealed class MapPointerArea : Widget, ITap
{
    MapToolManager Manager => Object.GetAbove<MapToolManager>()!;

    /// <summary>The cell under the pointer; -1 if something covers it.</summary>
    public int Pointed =>
        Interface.Pointer.Under == Object ? Manager.Tiles.CellUnder(Interface, Interface.Pointer.At) : -1;

    void ITap.OnTap(Pointer pointer) => Manager.Press(Manager.Tiles.CellUnder(Interface, pointer.At));
}
