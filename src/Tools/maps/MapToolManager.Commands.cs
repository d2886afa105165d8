namespace Fablemarch.Tools;

// What the maker does to the section before him.
public sealed partial class MapToolManager
{
    PlacementUnitData? copied;

    /// <summary>The unit that the panel, the keys and the buttons mean: who is seen in the chosen cell.</summary>
    int Current => SelectedGrid < 0 ? -1 : Tiles.ShownOf(SelectedGrid);

    /// <param name="cell">-1 for a press beside the grid.</param>
    public void Press(int cell)
    {
        if (Doing == ToolMode.Lens && cell >= 0) LensPage.Put(Tiles.Grid.PlaceOf(cell));
        else if (Doing == ToolMode.Units && Held is { } unit && cell >= 0) Sheet.Change(() => Tiles.PlaceUnit(unit.id, cell));
        else if (Doing == ToolMode.Marks && HeldMark is { } mark && cell >= 0) PutMark(mark, cell);
        (SelectedGrid, status) = (Doing == ToolMode.Lens ? -1 : cell, "");
        Refresh();
    }

    public void ChangeHeroLeft() => Leaf(-1);

    public void ChangeHeroRight() => Leaf(1);

    /// <summary>Turns whoever is chosen to the right, down, to the left or up the field.</summary>
    public void setUnitDirection(int direction) => Edit(unit => unit.RY = (90 * direction + 90) % 360);

    public void Copy()
    {
        if (Current >= 0) copied = Sheet.Map.P[Current].Clone();
    }

    public void Cut()
    {
        if (Current < 0) return;
        Copy();
        Delete();
    }

    /// <summary>Only into an empty cell.</summary>
    public void Paste()
    {
        if (copied is not { } unit || SelectedGrid < 0 || Current >= 0) return;
        Sheet.Change(() => Tiles.PlaceUnit(unit.Clone(), SelectedGrid));
        Refresh();
    }

    /// <summary>Takes away who is seen in the cell or, when nobody stands there, what is marked on it. Formations are always somewhere.</summary>
    public void Delete()
    {
        if (SelectedGrid < 0) return;
        if (Current is >= 0 and var unit) Sheet.Change(() => Sheet.Map.P.RemoveAt(unit));
        else Sheet.Change(() =>
        {
            foreach (var mark in MapMarker.All)
                if (mark.Remove?.Invoke(Sheet.Map, at => Tiles.GetGridId(at.X, at.Y) == SelectedGrid) == true) break;
        });
        Refresh();
    }

    public void Undo() => Change(() => Sheet.Undo());

    public void Redo() => Change(() => Sheet.Redo());

    /// <summary>Empties the maker's hands.</summary>
    /// <returns>False when they were empty.</returns>
    public bool Cancel()
    {
        if (Held == null && HeldMark == null && SelectedGrid < 0) return false;
        (Held, HeldMark, SelectedGrid) = (null, null, -1);
        Palette.Refresh();
        Refresh();
        return true;
    }

    void Hear(Key key)
    {
        if (PopupManager.Instance.IsAnyOpen) return;
        switch (key)
        {
            case Key.Delete or Key.Erase: Delete(); break;
            case Key.New: CreateNewStage(); break;
            case Key.Open: OpenLoadFile(); break;
            case Key.Save: OpenSaveFile(); break;
            case Key.Undo: Undo(); break;
            case Key.Redo: Redo(); break;
            case Key.Cut: Cut(); break;
            case Key.Copy: Copy(); break;
            case Key.Paste: Paste(); break;
        }
    }

    void Leaf(int on)
    {
        if (SelectedGrid < 0) return;
        var heap = Tiles.UnitsInCell(SelectedGrid);
        int next = heap.IndexOf(Current) + on;
        if (next < 0 || next >= heap.Count) return;
        Tiles.Choose(SelectedGrid, heap[next]);
        Refresh();
    }

    /// <summary>One of a kind in a cell is enough.</summary>
    void PutMark(MapMarker mark, int cell)
    {
        if (mark.Places(Sheet.Map).Any(at => Tiles.GetGridId(at.X, at.Y) == cell)) return;
        Sheet.Change(() => mark.Put(Sheet.Map, Tiles.Grid.PlaceOf(cell)));
    }

    void Edit(Action<PlacementUnitData> edit, string same = "")
    {
        if (Current is not (>= 0 and var unit)) return;
        Sheet.Change(() => edit(Sheet.Map.P[unit]), same == "" ? "" : $"{same} {unit}");
        Refresh();
    }
}
