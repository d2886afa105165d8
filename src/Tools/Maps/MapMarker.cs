/*
 * Defines the marks that can be set on a map as a table of functions. For each kind, Belongs tells
 * whether a map uses it, Places reads its positions from the map's data, and Put writes one. Put
 * overwrites the single position of a formation but appends a new entry for gates, supplies and
 * windows, which is why only those have a Remove. The functions alter the map directly, so an edit
 * has to run inside MapDocument.Change to be undoable.
 */
using BATTLE_TYPE = Fablemarch.Tools.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Tools;

/// <summary>
/// Kind of mark on a map, such as a gate or the position of a formation. It knows where the map's file stores the
/// positions.
/// </summary>
public sealed record MapMarker(string Key, string Icon, string Color, Func<MapDocument, bool> Belongs,
    Func<MapJsonManager.SaveFileClass, IEnumerable<Vector2>> Places, Action<MapJsonManager.SaveFileClass, Vector2> Put)
{
    /// <summary>
    /// Half of 0.8, so a mark leaves a rim of 0.1 free on each side of its cell of size 1.
    /// </summary>
    static Vector2 Cell => new(0.4f);

    /// <summary>Half the size of a formation, which has five columns and nine rows.</summary>
    static Vector2 Formation => new(2.5f, 4.5f);

    /// <summary>
    /// Both kinds of gate are stored in RL and differ only in C, so each entry filters the list by
    /// it.
    /// </summary>
    public static IReadOnlyList<MapMarker> All { get; } =
    [
        new("MAKING_BLUE", "icons/nav/formation", "blue", static sheet => sheet.Kind != BATTLE_TYPE.FORMATION,
            static map => [new(map.BFPX, map.BFPZ)],
            static (map, at) => (map.BFPX, map.BFPZ) = (at.X, at.Y)) { Half = Formation },
        new("MAKING_RED", "icons/nav/formation", "red", IsDuel, static map => [new(map.RFPX, map.RFPZ)],
            static (map, at) => (map.RFPX, map.RFPZ) = (at.X, at.Y)) { Half = Formation },
        new("MAKING_GATE", "icons/nav/exit", "red", IsDefence,
            static map => map.RL.Where(gate => !gate.C).Select(gate => new Vector2(gate.PX, gate.PZ)),
            static (map, at) => PutGate(map, at, isBoss: false)) { Remove = RemoveGate },
        new("MAKING_BOSS_GATE", "icons/nav/exit", "gold", IsDefence,
            static map => map.RL.Where(gate => gate.C).Select(gate => new Vector2(gate.PX, gate.PZ)),
            static (map, at) => PutGate(map, at, isBoss: true)) { Remove = RemoveGate },
        new("MAKING_SUPPLY", "icons/nav/gift", "blue",
            static sheet => sheet.Kind is BATTLE_TYPE.SUMMON or BATTLE_TYPE.DEFENCE,
            static map => map.SL.Select(box => new Vector2(box.PX, box.PZ)), PutSupply)
        {
            Remove = static (map, here) => map.SL.RemoveAll(box => here(new(box.PX, box.PZ))) > 0,
            Unit = StageUnitScript.SUPPLY_BOX_UNIT_ID,
        },
        new("MAKING_WINDOW", "icons/nav/search", "green",
            static sheet => sheet.Kind is BATTLE_TYPE.SUMMON or BATTLE_TYPE.WORLD || IsStones(sheet),
            static map => map.IL.Select(spot => new Vector2(spot.PX, spot.PZ)), PutWindow)
        {
            // Covers 2.4 in each direction, more than the cell in which the spot lies.
            Half = new(1.2f), Remove = static (map, here) => map.IL.RemoveAll(spot => here(new(spot.PX, spot.PZ))) > 0,
            Unit = MapSettingManager.InteractionObjectId,
        },
    ];

    /// <summary>
    /// Entries in All that set no size keep this one cell, as the initializer runs before their own
    /// assignments.
    /// </summary>
    public Vector2 Half { get; private init; } = Cell;

    /// <summary>Function that removes the mark at a position; null for marks that a map always has.</summary>
    public Func<MapJsonManager.SaveFileClass, Predicate<Vector2>, bool>? Remove { get; private init; }

    /// <summary>ID of the unit that shows the mark on the ground; 0 for none.</summary>
    public int Unit { get; private init; }

    /// <summary>
    /// Tombstone maps have no kind of their own: MapName.KindOf returns WORLD for them, so only the
    /// name tells them apart. Unlike there, case matters here.
    /// </summary>
    static bool IsStones(MapDocument sheet) => sheet.Name.StartsWith("tombstone", StringComparison.Ordinal);

    static bool IsDuel(MapDocument sheet) => sheet.Kind == BATTLE_TYPE.LEAGUE || IsStones(sheet);

    static bool IsDefence(MapDocument sheet) => sheet.Kind == BATTLE_TYPE.DEFENCE;

    /// <summary>
    /// The new ID is one above the highest, so IDs 1 and 4 are followed by 5 and gaps stay open.
    /// Append(0) keeps Max from throwing on an empty list and gives the first gate ID 1.
    /// </summary>
    static void PutGate(MapJsonManager.SaveFileClass map, Vector2 at, bool isBoss) =>
        map.RL.Add(new() { ID = map.RL.Select(gate => gate.ID).Append(0).Max() + 1, PX = at.X, PZ = at.Y, C = isBoss });

    /// <summary>
    /// A box also stores RY, which is worked out once from the position where it is put.
    /// </summary>
    static void PutSupply(MapJsonManager.SaveFileClass map, Vector2 at) =>
        map.SL.Add(new()
        {
            ID = map.SL.Select(box => box.ID).Append(0).Max() + 1,
            PX = at.X,
            PZ = at.Y,
            RY = StageField.Turn(at.X, at.Y, 0, 0),
        });

    /// <summary>
    /// IDs are counted within IL alone, so a window and a gate can have the same one.
    /// </summary>
    static void PutWindow(MapJsonManager.SaveFileClass map, Vector2 at) =>
        map.IL.Add(new() { ID = map.IL.Select(spot => spot.ID).Append(0).Max() + 1, PX = at.X, PZ = at.Y });

    /// <summary>
    /// Doesn't look at C, so it removes ordinary and boss gates alike wherever the predicate
    /// matches. The result is false if no gate was there.
    /// </summary>
    static bool RemoveGate(MapJsonManager.SaveFileClass map, Predicate<Vector2> here) =>
        map.RL.RemoveAll(gate => here(new(gate.PX, gate.PZ))) > 0;
}
