namespace Fablemarch.Tools;

/// <summary>The grid over a ground with everybody who stands on the section that is shown: living figures, in the places that the map gives them.</summary>
public sealed class MapToolTileManager : Component
{
    const float HeldHeight = 0.7f;

    readonly List<(int Unit, int Id, SceneObject Figure)> stands = [];
    readonly Dictionary<int, int> chosen = []; // Who of a heap is seen, by its cell.
    readonly List<SceneObject> things = [];
    SceneObject? held;

    [NotCopied]
    public MapDocument Sheet { get; private set; } = MapDocument.New("", 1, 5);

    /// <summary>From 0.</summary>
    public int Section { get; private set; }

    public MapGrid Grid => Pencil.Grid;

    /// <summary>Everybody who stands there. Hidden, the bare grid is left.</summary>
    public SceneObject Units => Object.Find("Units") ?? new SceneObject("Units", Object);

    public MapGridOverlay Pencil => Object.GetOrAdd<MapGridOverlay>();

    /// <summary>Lays the grid over a section of a map.</summary>
    public void CreateMap(MapDocument sheet, int section)
    {
        (Sheet, Section) = (sheet, section);
        Pencil.Grid = new(sheet.Kind, sheet.Map.S.SS + section);
        chosen.Clear();
        Refresh();
    }

    public int GetGridId(float x, float z) => Grid.CellAt(x, z);

    /// <summary>Who stands in a cell, by his place in the map, the first who was put there first.</summary>
    public List<int> UnitsInCell(int cell)
    {
        var (heap, units) = (new List<int>(), Sheet.Map.P);
        for (int i = 0; i < units.Count; i++)
            if (units[i].S == Section + 1 && GetGridId(units[i].PX, units[i].PZ) == cell) heap.Add(i);
        return heap;
    }

    /// <summary>Who of a heap is seen: the last who came, until somebody leafs through it. -1 for an empty cell.</summary>
    public int ShownOf(int cell)
    {
        var heap = UnitsInCell(cell);
        return heap.Count == 0 ? -1 : heap.Contains(chosen.GetValueOrDefault(cell, -1)) ? chosen[cell] : heap[^1];
    }

    public void Choose(int cell, int unit)
    {
        chosen[cell] = unit;
        Refresh();
    }

    /// <summary>Adds a unit to the map, in the middle of a cell.</summary>
    public int PlaceUnit(int id, int cell) => PlaceUnit(new PlacementUnitData { ID = id, RY = 180 }, cell);

    /// <summary>The same with all that it brings along. Things come before monsters: who climbs down a vine looks for it.</summary>
    /// <returns>Its place in the map.</returns>
    public int PlaceUnit(PlacementUnitData unit, int cell)
    {
        var at = Grid.PlaceOf(cell);
        (unit.S, unit.PX, unit.PZ) = (Section + 1, at.X, at.Y);
        var kind = StageUnitScript.GET(unit.ID)!.kind;
        if (kind == Unit.KIND.SUPERMONSTER && Sheet.Kind == BATTLE_TYPE.SUMMON) (unit.PX, unit.PZ) = (0, unit.PZ < 1 ? 0 : unit.PZ);
        var units = Sheet.Map.P;
        int place = Unit.isObject(kind)
            ? units.FindIndex(other => other.S == unit.S && !Unit.isObject(StageUnitScript.GET(other.ID)?.kind ?? kind))
            : units.FindLastIndex(other => other.S <= unit.S) + 1;
        if (place < 0) place = units.FindLastIndex(other => other.S <= unit.S) + 1;
        units.Insert(place, unit);
        chosen.Clear(); // It counted by places.
        return place;
    }

    /// <summary>The cell that the pointer means: that of whoever it touches, else the one on the ground. -1 beside the grid.</summary>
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
        return cell >= 0 ? cell : GroundRaycast.Under(ui, pointer) is { } ground ? GetGridId(ground.X, ground.Z) : -1;
    }

    /// <summary>Shows somebody over a cell, held by his collar; null lets go.</summary>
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
        (held.Active, held.Transform.Position) = (true, new(at.X, HeldHeight, at.Y));
        held.Transform.Euler = new(0, 180, 0);
    }

    /// <summary>Shows what the map says now. Who stands there already only moves.</summary>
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
            figure.Transform.Position = new(unit.PX, StageUnitScript.GET(unit.ID)!.template == PlacementManager.Vine ? PlacementManager.VineHeight : 0,
                unit.PZ);
            figure.Transform.Euler = new(0, unit.RY, 0);
        }
    }

    /// <summary>Boxes and windows are marks, and seen as what they will be.</summary>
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

    /// <summary>Null for somebody who has no figure, as the parts of a colossal.</summary>
    SceneObject? Make(int id)
    {
        if (StageUnitScript.GET(id) is not { } row || Loop.Assets.Load<Model>(row.template) is not { } model) return null;
        var figure = new SceneObject($"{id}", Units);
        figure.Add<Figure>().Model = model;
        figure.Add<ClipPlayer>().Play("idle");
        return figure;
    }

    /// <summary>Whether a line of sight meets a figure, as if it were a pillar.</summary>
    static bool Touches(Vector3 from, Vector3 way, SceneObject figure, out float far)
    {
        var size = VisualSize.Of(figure);
        var feet = figure.Transform.Position - from;
        float flat = way.X * way.X + way.Z * way.Z;
        far = (feet.X * way.X + feet.Z * way.Z) / flat;
        var nearest = way * far - feet;
        return far > 0 && new Vector2(nearest.X, nearest.Z).Length() < size.Girth && nearest.Y > 0 && nearest.Y < size.Height;
    }

    public enum BATTLE_TYPE { NONE, WORLD, LEAGUE, SUMMON, DEFENCE, FORMATION }
}
