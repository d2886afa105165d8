namespace Fablemarch.Tools;

/// <summary>Shows the grid over the ground, and the units of the selected section as animated figures.</summary>
public sealed class MapToolTileManager : Component
{
    const float HeldUnitHeight = 0.7f; // Height above the ground at which the unit to be placed is shown, in metres.

    readonly List<(int Unit, int Id, SceneObject Figure)> stands = [];

    /// <summary>
    /// For cells with several units, the place of the visible one among them. It stays valid when other cells change.
    /// </summary>
    readonly Dictionary<int, int> chosen = [];

    readonly List<SceneObject> things = [];
    SceneObject? held;

    [NotCopied]
    public MapDocument Sheet { get; private set; } = MapDocument.New("", 1, 5);

    /// <summary>Index of the section that is shown, from 0.</summary>
    public int Section { get; private set; }

    public MapGrid Grid => Pencil.Grid;

    /// <summary>Parent of all figures. While it is inactive, only the grid is visible.</summary>
    public SceneObject Units => Object.Find("Units") ?? new SceneObject("Units", Object);

    public MapGridOverlay Pencil => Object.GetOrAdd<MapGridOverlay>();

    /// <summary>Shows the grid and the units of a section.</summary>
    public void CreateMap(MapDocument sheet, int section)
    {
        (Sheet, Section) = (sheet, section);
        Pencil.Grid = new(sheet.Kind, sheet.Map.S.SS + section);
        chosen.Clear();
        Refresh();
    }

    public int GetGridId(float x, float z) => Grid.CellAt(x, z);

    /// <summary>Indices of the units in a cell, in the order of the map.</summary>
    public List<int> UnitsInCell(int cell)
    {
        var (heap, units) = (new List<int>(), Sheet.Map.P);
        for (int i = 0; i < units.Count; i++)
            if (units[i].S == Section + 1 && GetGridId(units[i].PX, units[i].PZ) == cell) heap.Add(i);
        return heap;
    }

    /// <summary>
    /// Index of the visible unit in a cell: the one that the user has chosen, or else the last one in the map's list.
    /// -1 for an empty cell.
    /// </summary>
    public int ShownOf(int cell)
    {
        var heap = UnitsInCell(cell);
        if (heap.Count == 0) return -1;
        return heap[Math.Min(chosen.GetValueOrDefault(cell, heap.Count), heap.Count - 1)];
    }

    /// <summary>Shows another unit of a cell.</summary>
    /// <param name="place">Its place among the units of the cell, from 0.</param>
    public void Choose(int cell, int place)
    {
        chosen[cell] = place;
        Refresh();
    }

    /// <summary>Removes a unit from the map. Its cell then shows the last one that is left.</summary>
    /// <param name="unit">Index of the unit in the map.</param>
    public void RemoveUnit(int unit, int cell)
    {
        Sheet.Map.P.RemoveAt(unit);
        chosen.Remove(cell);
    }

    /// <summary>Adds a unit to the map, in the middle of a cell.</summary>
    public int PlaceUnit(int id, int cell) => PlaceUnit(new PlacementUnitData { ID = id, RY = 180 }, cell);

    /// <summary>
    /// Adds a unit with all its settings to the map. Objects are listed before monsters, because a monster that climbs
    /// down a vine must find the vine.
    /// </summary>
    /// <returns>Index of the unit in the map.</returns>
    public int PlaceUnit(PlacementUnitData unit, int cell)
    {
        var at = Grid.PlaceOf(cell);
        unit.S = Section + 1;
        unit.PX = at.X;
        unit.PZ = at.Y;
        var kind = StageUnitScript.GET(unit.ID)!.kind;
        if (kind == Unit.KIND.SUPERMONSTER && Sheet.Kind == BATTLE_TYPE.SUMMON)
            (unit.PX, unit.PZ) = (0, unit.PZ < 1 ? 0 : unit.PZ);
        var units = Sheet.Map.P;
        int place = Unit.isObject(kind) ? units.FindIndex(IsMonsterHere) : -1;
        if (place < 0) place = units.FindLastIndex(other => other.S <= unit.S) + 1;
        units.Insert(place, unit);
        chosen.Remove(cell);
        return place;

        bool IsMonsterHere(PlacementUnitData other) =>
            other.S == unit.S && !Unit.isObject(StageUnitScript.GET(other.ID)?.kind ?? kind);
    }

    /// <summary>
    /// Returns the cell under the pointer: that of the figure which the pointer touches, or else the one on the ground.
    /// -1 outside the grid.
    /// </summary>
    public int CellUnder(Interface ui, Vector2 pointer)
    {
        if (ui.ScreenRay(pointer) is not var (from, way)) return -1;
        var (nearest, cell) = (float.MaxValue, -1);
        foreach (var (unit, _, figure) in stands)
        {
            if (!figure.ActiveInScene || !Touches(from, way, figure, out float far) || far >= nearest) continue;
            var stand = Sheet.Map.P[unit];
            (nearest, cell) = (far, GetGridId(stand.PX, stand.PZ));
        }
        if (cell >= 0) return cell;
        return GroundRaycast.Under(ui, pointer) is { } ground ? GetGridId(ground.X, ground.Z) : -1;
    }

    /// <summary>Shows the unit to be placed above a cell; null hides it.</summary>
    public void Hold(int? id, int cell)
    {
        if (held != null && held.Name != $"{id}") held.Destroy();
        if (id is not { } wanted || cell < 0)
        {
            if (held != null) held.Active = false;
            return;
        }
        if (held == null) held = Make(wanted);
        if (held == null) return;
        var at = Grid.PlaceOf(cell);
        (held.Active, held.Transform.Position) = (true, new(at.X, HeldUnitHeight, at.Y));
        held.Transform.Euler = new(0, 180, 0);
    }

    /// <summary>Shows the current state of the map. Figures that exist already are only moved.</summary>
    public void Refresh()
    {
        var before = stands.ToList();
        stands.Clear();
        var units = Sheet.Map.P;
        for (int i = 0; i < units.Count; i++)
        {
            if (units[i].S != Section + 1) continue;
            int known = before.FindIndex(stand => stand.Id == units[i].ID);
            var figure = known >= 0 ? before[known].Figure : Make(units[i].ID);
            if (known >= 0) before.RemoveAt(known);
            if (figure != null) stands.Add((i, units[i].ID, figure));
        }
        foreach (var (_, _, figure) in before) figure.Destroy();
        ShowThings();
        foreach (var (i, _, figure) in stands)
        {
            var unit = units[i];
            figure.Active = ShownOf(GetGridId(unit.PX, unit.PZ)) == i;
            figure.Transform.Position = new(unit.PX,
                StageUnitScript.GET(unit.ID)!.template == PlacementManager.Vine ? PlacementManager.VineHeight : 0,
                unit.PZ);
            figure.Transform.Euler = new(0, unit.RY, 0);
        }
    }

    /// <summary>Creates figures for marks that become units in the battle, such as supply boxes and windows.</summary>
    void ShowThings()
    {
        foreach (var thing in things) thing.Destroy();
        things.Clear();
        foreach (var mark in MapMarker.All)
        {
            if (mark.Unit == 0 || !mark.Belongs(Sheet)) continue;
            foreach (var at in mark.Places(Sheet.Map))
                if (Make(mark.Unit) is { } thing)
                {
                    (thing.Transform.Position, thing.Transform.Euler) = (new(at.X, 0, at.Y), new(0, 180, 0));
                    things.Add(thing);
                }
        }
    }

    /// <summary>
    /// Creates the figure of a unit. Returns null if the unit has no model, such as a part of a large monster.
    /// </summary>
    SceneObject? Make(int id)
    {
        if (StageUnitScript.GET(id) is not { } row || Loop.Assets.Load<Model>(row.template) is not { } model)
            return null;
        var figure = new SceneObject($"{id}", Units);
        figure.Add<Figure>().Model = model;
        figure.Add<ClipPlayer>().Play("idle");
        return figure;
    }

    /// <summary>Whether a line of sight meets a figure, whose shape is simplified to a cylinder.</summary>
    static bool Touches(Vector3 from, Vector3 way, SceneObject figure, out float far)
    {
        var size = VisualSize.Of(figure);
        var feet = figure.Transform.Position - from;
        float flat = way.X * way.X + way.Z * way.Z;
        far = (feet.X * way.X + feet.Z * way.Z) / flat;
        var nearest = way * far - feet;
        if (far <= 0 || new Vector2(nearest.X, nearest.Z).Length() >= size.Girth) return false;
        return nearest.Y > 0 && nearest.Y < size.Height;
    }

    public enum BATTLE_TYPE { NONE, WORLD, LEAGUE, SUMMON, DEFENCE, FORMATION }
}
