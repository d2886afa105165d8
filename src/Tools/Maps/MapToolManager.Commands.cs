namespace Fablemarch.Tools;

// Commands that change the shown section.
public sealed partial class MapToolManager
{
    PlacementUnitData? copied;

    /// <summary>Index of the selected unit, which is the visible one in the selected cell; -1 for none.</summary>
    int Current => SelectedGrid < 0 ? -1 : Tiles.ShownOf(SelectedGrid);

    /// <summary>Uses the current tool on a cell.</summary>
    /// <param name="cell">The cell that was pressed; -1 for a press outside the grid.</param>
    public void Press(int cell)
    {
        if (Doing == ToolMode.Lens && cell >= 0) LensPage.Put(Tiles.Grid.PlaceOf(cell));
        else if (Doing == ToolMode.Units && Held is { } unit && cell >= 0)
            Sheet.Change(() => Tiles.PlaceUnit(unit.id, cell));
        else if (Doing == ToolMode.Marks && HeldMark is { } mark && cell >= 0) PutMark(mark, cell);
        (SelectedGrid, status) = (Doing == ToolMode.Lens ? -1 : cell, "");
        Refresh();
    }

    public void ChangeHeroLeft() => SelectNextInCell(-1);

    public void ChangeHeroRight() => SelectNextInCell(1);

    /// <summary>
    /// Turns the selected unit: 0 to the right, 1 towards the camera, 2 to the left, 3 away from the camera.
    /// </summary>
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

    /// <summary>Adds the copied unit to the selected cell if the cell is empty.</summary>
    public void Paste()
    {
        if (copied is not { } unit || SelectedGrid < 0 || Current >= 0) return;
        Sheet.Change(() => Tiles.PlaceUnit(unit.Clone(), SelectedGrid));
        Refresh();
    }

    /// <summary>
    /// Removes the selected unit, or else a mark in the selected cell. Marks that a map always has stay.
    /// </summary>
    public void Delete()
    {
        if (SelectedGrid < 0) return;
        if (Current is >= 0 and var unit) Sheet.Change(() => Tiles.RemoveUnit(unit, SelectedGrid));
        else Sheet.Change(() =>
        {
            foreach (var mark in MapMarker.All)
                if (mark.Remove?.Invoke(Sheet.Map, at => Tiles.GetGridId(at.X, at.Y) == SelectedGrid) == true) break;
        });
        Refresh();
    }

    public void Undo() => Change(() => Sheet.Undo());

    public void Redo() => Change(() => Sheet.Redo());

    /// <summary>Deselects the cell, and the unit or mark that was to be placed.</summary>
    /// <returns>False if nothing was selected.</returns>
    public bool Cancel()
    {
        if (Held == null && HeldMark == null && SelectedGrid < 0) return false;
        Held = null;
        HeldMark = null;
        SelectedGrid = -1;
        Palette.Refresh();
        Refresh();
        return true;
    }

    void HandleKey(Key key)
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

    void SelectNextInCell(int on)
    {
        if (SelectedGrid < 0) return;
        var heap = Tiles.UnitsInCell(SelectedGrid);
        int next = heap.IndexOf(Current) + on;
        if (next < 0 || next >= heap.Count) return;
        Tiles.Choose(SelectedGrid, next);
        Refresh();
    }

    /// <summary>Places a mark in a cell, unless the cell already has a mark of this kind.</summary>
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
