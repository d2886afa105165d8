/*
 * Fills the panel at the right with dials for the selected unit or, if there is none, for the map.
 * ShowSettings picks one of two cached lists, which stay valid when the selection changes because
 * the dials fetch their values through callbacks. Edits to units and to the map's header go
 * through Edit or Change to the document, after which the display is refreshed. Change also
 * decides whether the section must be shown anew.
 */
namespace Fablemarch.Tools;

// The panel at the right, with settings of the selected unit or of the map.
public sealed partial class MapToolManager
{
    /// <summary>
    /// Null means that the list must be built when it is next shown.
    /// </summary>
    List<ToolSetting>? unitDials, mapDials;
    (MapToolTileManager.BATTLE_TYPE Kind, bool IsWaves) dialsFor;
    /// <summary>
    /// Offsets from the map's first section, not section numbers: if the map starts at section 3,
    /// choosing 5 stores 2.
    /// </summary>
    int moveFrom, moveTo;

    public required ToolSettingPanel Settings { get; set; }
    public required SceneObject UnitHead { get; set; }
    public required SceneObject MapHead { get; set; }
    public required Image Picture { get; set; }
    public required Label UnitName { get; set; }
    public required Label CountT { get; set; }
    public required SceneObject Heap { get; set; }
    public required Label MapTitle { get; set; }
    public required Label MapAbout { get; set; }
    public required Row Ways { get; set; }
    public required SceneObject Deeds { get; set; }

    /// <summary>
    /// DK holds an index into this list. Enum.GetNames orders the names by value, not by
    /// declaration.
    /// </summary>
    static IReadOnlyList<string> Entrances =>
        [.. Enum.GetNames<MobAppearDirection.DIRECTION_KIND>().Select(kind => $"MAKING_ENTER_{kind}")];

    /// <summary>
    /// Without a selection this is a new, empty unit, so reading a dial can't index the list with
    /// -1. A value set on it would be lost, which is why the setters use Edit.
    /// </summary>
    PlacementUnitData Shown => Current is >= 0 and var unit ? Sheet.Map.P[unit] : new();

    void ShowSettings()
    {
        var kind = (Sheet.Kind, MapName.IsWaves(Sheet.Name));
        // The choice of dials depends on both values, so a map of another kind needs new lists.
        if (dialsFor != kind)
        {
            unitDials = null;
            mapDials = null;
            dialsFor = kind;
        }
        bool isUnit = Current >= 0;
        // Follows the cell, not the unit, so it is also active when an empty cell is selected.
        Deeds.Active = SelectedGrid >= 0 && Doing != ToolMode.Waves;
        UnitHead.Active = isUnit;
        MapHead.Active = !isUnit;
        Ways.Object.Active = isUnit;
        Settings.Show(isUnit ? unitDials ??= UnitDials() : mapDials ??= MapDials());
        if (isUnit) ShowUnit();
        else
        {
            MapTitle.Text = Sheet.Kind == MapToolTileManager.BATTLE_TYPE.WORLD
                ? StageDataScript.GET(MapName.StageOf(Sheet.Name))?.Name ?? Sheet.Name
                : Sheet.Name;
            MapAbout.Key = $"MAKING_COUNTS|{Count(Unit.KIND.MOB)}|{Count(Unit.KIND.MIDDLEBOSS)}";
        }
    }

    void ShowUnit()
    {
        var heap = Tiles.UnitsInCell(SelectedGrid);
        // A unit whose ID has no row is shown by its number and without a picture.
        var row = StageUnitScript.GET(Shown.ID);
        UnitName.Text = row?.name ?? $"{Shown.ID}";
        Picture.Sprite = row == null ? null : Resources.Load<Sprite>($"face/f_{row.template}");
        CountT.Text = $"{heap.IndexOf(Current) + 1} / {heap.Count}";
        Heap.Active = heap.Count > 1;
    }

    /// <summary>
    /// Units whose ID has no row count towards no kind, since null equals none of them.
    /// </summary>
    int Count(Unit.KIND kind) => Sheet.Map.P.Count(unit => StageUnitScript.GET(unit.ID)?.kind == kind);

    List<ToolSetting> UnitDials()
    {
        // The key goes to Edit, which adds the unit's index, so changing the delay of unit 3 is
        // tagged "MAKING_DELAY 3".
        ToolSetting Number(string key, Func<PlacementUnitData, float> value, Action<PlacementUnitData, float> set,
            float step = 1, float to = 99) =>
            new(key, () => value(Shown), now => Edit(unit => set(unit, now), key)) { Step = step, To = to };
        // The turn dial reaches 15 degrees past both ends so that a step can wrap around: 345 plus
        // 15 is 360 and becomes 0, while 0 minus 15 becomes 345.
        var settings = new List<ToolSetting>
        {
            Number("MAKING_TURN", unit => unit.RY, (unit, now) => unit.RY = (now + 360) % 360, 15, 375)
                with { From = -15 },
            Number("MAKING_DELAY", unit => unit.T, (unit, now) => unit.T = now, 0.5f),
            ToolSetting.Choice("MAKING_ENTER", Entrances, () => Shown.DK, now => Edit(unit => unit.DK = now)),
            Number("MAKING_DISTANCE", unit => unit.DD, (unit, now) => unit.DD = (int)now),
            Number("MAKING_HEIGHT", unit => unit.DH, (unit, now) => unit.DH = now, 0.5f),
            Number("MAKING_TIME", unit => unit.DT, (unit, now) => unit.DT = now, 0.1f),
            Number("MAKING_FENCE", unit => unit.FN, (unit, now) => unit.FN = (int)now),
            ToolSetting.Switch("MAKING_LINE_OUT", () => Shown.LO, now => Edit(unit => unit.LO = now)),
            ToolSetting.Switch("MAKING_PRELOAD", () => Shown.PL, now => Edit(unit => unit.PL = now)),
        };
        // Index 2 puts the wave between the delay and the entrance, so it depends on the order of
        // the list above.
        if (MapName.IsWaves(Sheet.Name))
            settings.Insert(2, Number("MAKING_WAVE", unit => unit.WN, (unit, now) => unit.WN = (int)now));
        return settings;
    }

    List<ToolSetting> MapDials()
    {
        ToolSetting Header(string key, Func<MapJsonManager.StageData, int> value,
            Action<MapJsonManager.StageData, int> set) =>
            new(key, () => value(Sheet.Map.S), now => Change(() => set(Sheet.Map.S, (int)now), key));
        // Taken once per list. The ground dial uses indexes into this array, and -1 stands for a
        // scene that isn't in it.
        string[] scenes = [.. MapGround.Scenes(Loop)];
        var settings = new List<ToolSetting>();
        if (Sheet.Kind == MapToolTileManager.BATTLE_TYPE.WORLD)
        {
            settings.Add(
                new("MAKING_FIRST", () => Sheet.Map.S.SS, setStartSection) { From = 1, To = StageField.Sections });
            settings.Add(
                new("MAKING_LAST", () => Sheet.Map.S.ES, setEndSection) { From = 1, To = StageField.Sections });
        }
        if (MapName.IsWaves(Sheet.Name))
        {
            settings.Add(Header("MAKING_WAVE_COUNT", header => header.WC, static (header, now) => header.WC = now));
            settings.Add(Header("MAKING_WAVE_TIME", header => header.WT, static (header, now) => header.WT = now));
        }
        settings.Add(
            Header("MAKING_PRESET", header => header.CT, static (header, now) => header.CT = now) with { To = 99 });
        // Changes only the ground on display; loadMap doesn't touch the document.
        settings.Add(
            ToolSetting.Choice("MAKING_GROUND", scenes, () => Array.IndexOf(scenes, scene),
                chosen => loadMap(scenes[chosen])));
        if (Sheet.Kind != MapToolTileManager.BATTLE_TYPE.WORLD) return settings;
        // This dial and the next only set the offsets. Units move when the button after them is
        // pressed.
        settings.Add(
            new("MAKING_MOVE_FROM", () => Sheet.Map.S.SS + moveFrom,
                now => moveFrom = (int)now - Sheet.Map.S.SS) { From = 1, To = StageField.Sections });
        settings.Add(
            new("MAKING_MOVE_TO", () => Sheet.Map.S.SS + moveTo, now => moveTo = (int)now - Sheet.Map.S.SS) { From = 1,
                To = StageField.Sections });
        settings.Add(ToolSetting.CreateButton("MAKING_MOVE", SectionCopy));
        return settings;
    }

    /// <summary>
    /// Raises the last section if needed so that the range can't be reversed: with sections 2 to 4,
    /// a first section of 6 gives 6 to 6.
    /// </summary>
    void setStartSection(float first) =>
        Change(() => MapSections.Resize(Sheet, (int)first, Math.Max((int)first, Sheet.Map.S.ES)), "");

    /// <summary>
    /// Lowers the first section in the same way: with sections 2 to 4, a last section of 1 gives 1
    /// to 1.
    /// </summary>
    void setEndSection(float last) =>
        Change(() => MapSections.Resize(Sheet, Math.Min((int)last, Sheet.Map.S.SS), (int)last), "");

    /// <summary>Moves all units of a section to another one. Despite its name, it leaves no copy behind.</summary>
    public void SectionCopy()
    {
        // The dials offer all sections of a stage, but the map may have fewer. If it starts at 3,
        // choosing 1 gives -2, and nothing is moved.
        if (moveFrom < 0 || moveTo < 0 || moveFrom >= Sections || moveTo >= Sections) return;
        Change(() => MapSections.Move(Sheet, moveFrom, moveTo), "");
        SetSectionNumber(moveTo);
    }

    void Change(Action change, string same) => Change(() => Sheet.Change(change, same));

    /// <summary>
    /// Runs a change to the map and updates the display. If the first section or the camera preset has changed, the
    /// section is shown anew.
    /// </summary>
    void Change(Action step)
    {
        // Compared after the step, so undo and redo are covered as well as direct edits.
        var header = (Sheet.Map.S.SS, Sheet.Map.S.CT);
        step();
        // If the map has shrunk below the shown section, the last one is shown: index 3 becomes 1
        // when two sections are left. SetSectionNumber also clears the selected cell, which
        // Refresh keeps.
        if (header != (Sheet.Map.S.SS, Sheet.Map.S.CT) || sectionNo >= Sections)
            SetSectionNumber(Math.Min(sectionNo, Sections - 1));
        else Refresh();
    }
}
