namespace Fablemarch.Tools;

/// <summary>The part of the screen that shows the map. It passes on what the pointer does there.</summary>
public sealed class MapPointerArea : Widget, ITap
{
    MapToolManager Manager => Object.GetAbove<MapToolManager>()!;

    /// <summary>The cell under the pointer; -1 if something covers it.</summary>
    public int Pointed => Interface.Pointer.Under == Object ? Manager.Tiles.CellUnder(Interface, Interface.Pointer.At) : -1;

    void ITap.OnTap(Pointer pointer) => Manager.Press(Manager.Tiles.CellUnder(Interface, pointer.At));
}
