namespace Fablemarch.Tools;

/// <summary>The surface on which a map lies: hands on what the pointer does there.</summary>
public sealed class MapPointerArea : Widget, ITap
{
    MapToolManager Manager => Object.GetAbove<MapToolManager>()!;

    /// <summary>The cell under the pointer; -1 when something else lies over it.</summary>
    public int Pointed => Interface.Pointer.Under == Object ? Manager.Tiles.CellUnder(Interface, Interface.Pointer.At) : -1;

    void ITap.OnTap(Pointer pointer) => Manager.Press(Manager.Tiles.CellUnder(Interface, pointer.At));
}
