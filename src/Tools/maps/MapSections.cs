using BATTLE_TYPE = Fablemarch.Tools.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Tools;

/// <summary>The sections of a map as a whole: who stands in one goes with it. They count from 0 here.</summary>
public static class MapSections
{
    /// <summary>Puts all who stand in one section into another, in place of those there, each where he stood within it.</summary>
    public static void Move(MapDocument sheet, int from, int to)
    {
        if (from == to) return;
        float width = new MapGrid(sheet.Kind).Field.Wide;
        var units = sheet.Map.P;
        if (units.All(unit => unit.S != from + 1)) return;
        units.RemoveAll(unit => unit.S == to + 1);
        foreach (var unit in units.Where(unit => unit.S == from + 1)) (unit.S, unit.PX) = (to + 1, unit.PX + width * (to - from));
    }

    /// <summary>Gives the map other ends. Everybody stays where he stands; who is no longer on it leaves.</summary>
    public static void Resize(MapDocument sheet, int first, int last)
    {
        var (map, header) = (sheet.Map, sheet.Map.S);
        int on = header.SS - first;
        foreach (var unit in map.P) unit.S += on;
        map.P.RemoveAll(unit => unit.S < 1 || unit.S > last - first + 1);
        map.BFPX -= new MapGrid(sheet.Kind).Field.Wide * on; // Where the heroes come in stays in the first section.
        if (sheet.Kind == BATTLE_TYPE.WORLD && !MapName.IsWaves(sheet.Name)) header.WC = last - first + 1;
        (header.SS, header.ES) = (first, last);
    }
}
