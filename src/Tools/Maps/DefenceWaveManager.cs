namespace Fablemarch.Tools;

/// <summary>
/// Page of the map tool that assigns areas of the ground to waves of enemies. Each wave has its own colour.
/// </summary>
public sealed class DefenceWaveManager : Screen
{
    DefenceWaveSettting areas = null!;

    public required Grid WaveList { get; set; }
    public required ScrollList WaveCells { get; set; }

    MapToolManager Manager => Object.GetAbove<MapToolManager>()!;

    public void AddWave() => ChangeAndRefresh(areas.AddWave);

    public void DeleteWave() => ChangeAndRefresh(areas.DeleteWave);

    public void AddGrid() => ChangeAndRefresh(() => areas.AddGrid(Manager.SelectedGrid));

    public void DeleteGrid() => ChangeAndRefresh(() => areas.DeleteGrid(Manager.SelectedGrid));

    public static string SetColor(int wave) =>
        wave switch { 1 => "blue", 2 => "sky", 3 => "stone", 4 => "green", 5 => "red", 6 => "gold", _ => "ink" };

    public void Refresh()
    {
        if (!Object.ActiveInScene) return;
        WaveList.Show(areas.Waves, (cell, wave) =>
        {
            cell.Name = $"Wave{wave}";
            cell.Part<Image>("Colour").Color = Interface.Palette[SetColor(wave)];
            cell.Part<Label>("Name").Show(wave);
            cell.Part("Select").Active = wave == areas.curWave;
            cell.Get<Button>()!.Tapped = () => ChangeAndRefresh(() => areas.curWave = wave);
        });
        var grid = Manager.Tiles.Grid;
        WaveCells.Show([.. areas.CellsOf(areas.curWave).Select(at => grid.CellAt(at.X, at.Y))], (row, cell) =>
        {
            row.Part<Label>("Name").Show(cell);
            row.Get<Button>()!.Tapped = () => ChangeAndRefresh(() => Manager.SelectedGrid = cell);
        }, keepPlace: true);
    }

    /// <summary>
    /// Adds the coloured cells of all waves to a list. A cell that belongs to two waves has the colour of the later
    /// one.
    /// </summary>
    public void Draw(List<MapGridOverlay.Patch> patches)
    {
        foreach (int wave in areas.Waves)
            foreach (var at in areas.CellsOf(wave))
                patches.Add(new(at, new(0.5f), Interface.Palette[SetColor(wave)], 0.65f, 0.04f));
    }

    protected override void OnCreate() => areas = new(() => Manager.Sheet, () => Manager.Tiles.Grid);

    protected override void OnShow() => Manager.Refresh();

    void ChangeAndRefresh(Action what)
    {
        what();
        Manager.Refresh();
    }
}
