using BATTLE_TYPE = Fablemarch.Tools.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Tools;

/// <summary>
/// Changes whole sections of a map (parts of a stage's road), with their units and interaction spots. Sections count
/// from 0 here.
/// </summary>
public static class MapSections
{
    /// <summary>
    /// Moves everything in a section to another one, where it replaces what is there. Units and spots keep their places
    /// within the section. A section without units isn't moved.
    /// </summary>
    public static void Move(MapDocument sheet, int from, int to)
    {
        if (from == to) return;
        float width = new MapGrid(sheet.Kind).Field.Wide;
        var units = sheet.Map.P;
        if (units.All(unit => unit.S != from + 1)) return;
        units.RemoveAll(unit => unit.S == to + 1);
        foreach (var unit in units.Where(unit => unit.S == from + 1))
            (unit.S, unit.PX) = (to + 1, unit.PX + width * (to - from));
        sheet.Map.IL.RemoveAll(spot => SectionAt(sheet, spot.PX) == to);
        foreach (var spot in sheet.Map.IL.Where(spot => SectionAt(sheet, spot.PX) == from))
            spot.PX += width * (to - from);
    }

    /// <summary>
    /// Changes the first and the last section of a map. Units stay where they are, and those outside are removed.
    /// </summary>
    public static void Resize(MapDocument sheet, int first, int last)
    {
        var (map, header) = (sheet.Map, sheet.Map.S);
        int on = header.SS - first;
        foreach (var unit in map.P) unit.S += on;
        map.P.RemoveAll(unit => unit.S < 1 || unit.S > last - first + 1);
        // The place where the heroes enter stays in the first section.
        map.BFPX -= new MapGrid(sheet.Kind).Field.Wide * on;
        if (sheet.Kind == BATTLE_TYPE.WORLD && !MapName.IsWaves(sheet.Name)) header.WC = last - first + 1;
        (header.SS, header.ES) = (first, last);
        map.IL.RemoveAll(spot => SectionAt(sheet, spot.PX) < 0 || SectionAt(sheet, spot.PX) > last - first);
    }

    /// <summary>Returns the section at a position. Only maps of stages have several sections.</summary>
    static int SectionAt(MapDocument sheet, float x) =>
        sheet.Kind != BATTLE_TYPE.WORLD
            ? 0
            : (int)MathF.Floor(x / new MapGrid(sheet.Kind).Field.Wide) + 1 - sheet.Map.S.SS;
}
