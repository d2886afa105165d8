namespace Fablemarch.Tools;

/// <summary>
/// Edits which cells of a map belong to which wave of enemies. The cells of a wave are called its area.
/// </summary>
public sealed class DefenceWaveSettting(Func<MapDocument> sheet, Func<MapGrid> grid)
{
    List<MapJsonManager.AreaData> Areas => sheet().Map.A;

    /// <summary>Number of the wave whose cells are being edited.</summary>
    public int curWave { get; set; }

    public IReadOnlyList<int> Waves => [.. Areas.Select(area => area.AreaIndex).Order()];

    MapJsonManager.AreaData? Current => Areas.Find(area => area.AreaIndex == curWave);

    /// <summary>Positions of a wave's cells, in the order in which they were added.</summary>
    public IReadOnlyList<Vector2> CellsOf(int wave) =>
        Areas.Find(area => area.AreaIndex == wave) is { } area
            ? [.. area.PX.Zip(area.PY, static (x, z) => new Vector2(x, z))]
            : [];

    /// <summary>Adds an area without cells for the lowest free wave number.</summary>
    public void AddWave()
    {
        int number = 0;
        while (Areas.Exists(area => area.AreaIndex == number)) number++;
        sheet().Change(() => Areas.Insert(Areas.Count(area => area.AreaIndex < number), new() { AreaIndex = number }));
        curWave = number;
    }

    public void DeleteWave()
    {
        sheet().Change(() => Areas.RemoveAll(area => area.AreaIndex == curWave));
        curWave = 0;
    }

    public void AddGrid(int cell)
    {
        if (cell < 0 || Current is not { } area || IndexOf(area, cell) >= 0) return;
        var at = grid().PlaceOf(cell);
        sheet().Change(() =>
        {
            area.PX.Add(at.X);
            area.PY.Add(at.Y);
        });
    }

    public void DeleteGrid(int cell)
    {
        if (cell < 0 || Current is not { } area || IndexOf(area, cell) is not (>= 0 and var index)) return;
        sheet().Change(() =>
        {
            area.PX.RemoveAt(index);
            area.PY.RemoveAt(index);
        });
    }

    int IndexOf(MapJsonManager.AreaData area, int cell)
    {
        for (int i = 0; i < Math.Min(area.PX.Count, area.PY.Count); i++)
            if (grid().CellAt(area.PX[i], area.PY[i]) == cell) return i;
        return -1;
    }
}
