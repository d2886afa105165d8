/*
 * Tests the map editor from the single cell to the finished build. Open gives each test its own
 * temporary folder for saved maps and starts the editor on map 3-2; Sweep deletes the folder
 * again. The tests look at the sheet in memory, at the files in that folder, and at what Built
 * makes of them. Press turns a place on the battlefield into a click, so clicks and map data can
 * be compared in the same coordinates.
 */
using System.Text.Json;
using BATTLE_TYPE = Fablemarch.Lobby.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Lobby.Tests;

/// <summary>A battle is laid out by clicks and keys, kept, built and played.</summary>
public sealed class MapmakerTests : GameBed
{
    string made = "";

    MapToolManager Manager => Loop.Scenes.Get<MapToolManager>()!;

    MapJsonManager.SaveFileClass Map => Manager.Sheet.Map;

    [SetUp]
    public void Open()
    {
        Gallery.Settings.Add("map=3-2");
        Workshop.Of(Loop).Folder = made = Directory.CreateTempSubdirectory("made").FullName;
        Gallery.Open("mapmaker");
        Seconds(0.5f);
    }

    [TearDown]
    public void Sweep() => Directory.Delete(made, recursive: true);

    [Test]
    public void Every_map_is_kept_as_it_was_read()
    {
        string[] names = [.. Loop.Assets.Files.In("map").Select(file => file[..^".json".Length])];
        Assert.That(names, Has.Length.GreaterThanOrEqualTo(189));
        foreach (string name in names)
        {
            Assert.That(Manager.LoadJsonfile(name) && !Manager.Sheet.IsChanged && Manager.SaveFile(name), name);
            // The saved file differs from the one read by nothing but a line break at its end.
            Assert.That(File.ReadAllText(Path.Combine(made, "map", $"{name}.json")), Is.EqualTo(Loop.Assets.Text($"map/{name}.json") + "\n"), name);
        }
    }

    [Test]
    public void Every_cell_lies_where_it_is_found()
    {
        foreach (var kind in Enum.GetValues<BATTLE_TYPE>())
            foreach (int section in (int[])[1, 3])
            {
                // Both ways are tried against each other: the place of a cell, looked up again,
                // must give the same cell.
                var grid = new MapGrid(kind, section);
                for (int cell = 0; cell < grid.Count; cell++)
                    if (grid.PlaceOf(cell) is var at && grid.CellAt(at.X, at.Y) != cell) Assert.Fail($"{kind}, section {section}: {cell} lies at {at}");
                // A place outside the grid gives -1 and not the nearest cell.
                Assert.That(grid.CellAt(-99, 0), Is.EqualTo(-1));
            }
        // Cell 1300 is row 20, column 20 in rows of 64. Sections lie 24 apart, so in the third it
        // stands at 2 * 24 = 48.
        Assert.That(new MapGrid(BATTLE_TYPE.WORLD, 3).PlaceOf(20 * 64 + 20), Is.EqualTo(new Vector2(48, 0)));
        Assert.That(new MapGrid(BATTLE_TYPE.LEAGUE).CellAt(0, -0.5f), Is.EqualTo(2208));
    }

    [Test]
    public void What_is_laid_out_by_clicks_is_undone_done_again_kept_and_played()
    {
        string before = Manager.Sheet.Text;
        int units = Map.P.Count;

        // Somebody out of the palette is put there, turned, made to come late, and doubled.
        Ui.Click("Palette/Content/snorehound");
        Press(30, 3);
        Ui.Press(Key.Back); // Empty hands.
        Assert.That(Map.P, Has.Count.EqualTo(units + 1));
        // With empty hands the same click picks up the unit that stands there instead of placing
        // another.
        Press(30, 3);
        Ui.Click("Ways/ToLeft");
        // Three clicks make the delay of 1.5 checked below, 0.5 for each.
        for (int i = 0; i < 3; i++) Ui.Click("MAKING_DELAY/More");
        Ui.Press(Key.Copy);
        Press(34, 3);
        Ui.Press(Key.Paste);
        var placed = Map.P.Where(unit => unit.PZ == 3 && unit.S == 1).ToList();
        Assert.That(placed.Select(unit => (unit.PX, unit.RY, unit.T)), Is.EqualTo(new[] { (30f, 270f, 1.5f), (34f, 270f, 1.5f) }));

        // The second section moves on into the third, in whose place it stands there.
        var second = Map.P.Where(unit => unit.S == 2).Select(unit => (unit.ID, unit.PX + 24, unit.PZ)).ToList();
        Ui.Press(Key.Back);
        // One click brings the source to section 2, two bring the target to section 3.
        Ui.Click("MAKING_MOVE_FROM/More");
        for (int i = 0; i < 2; i++) Ui.Click("MAKING_MOVE_TO/More");
        Ui.Click("MAKING_MOVE");
        // The expected places were reckoned before the move, with 24 added to x. That they are all
        // there is in section 3 shows that its former units have gone.
        Assert.That(Map.P.Where(unit => unit.S == 3).Select(unit => (unit.ID, unit.PX, unit.PZ)), Is.EqualTo(second));
        Assert.That(Map.P.Any(unit => unit.S == 2), Is.False);

        string after = Manager.Sheet.Text;
        while (Manager.Sheet.CanUndo) Ui.Press(Key.Undo);
        Assert.That(Manager.Sheet.Text, Is.EqualTo(before));
        while (Manager.Sheet.CanRedo) Ui.Press(Key.Redo);
        Assert.That(Manager.Sheet.Text, Is.EqualTo(after));

        // Such a gap no battle would cross: the table says so. One step back it is whole, and kept.
        Seconds(0.1f);
        Assert.That(Manager.FIOStateTxt.GetBelow<Label>()!.Shows, Does.StartWith("Nobody comes in 2"));
        // A single step takes back the whole move, while the two placed units stay and are saved.
        Ui.Press(Key.Undo);
        Ui.Press(Key.Save);
        Seconds(0.5f);
        Ui.Click("Confirm");
        Seconds(0.5f);
        Assert.That(Manager.Sheet.IsChanged, Is.False);

        Assert.That(Built().P.Select(unit => (unit.ID, unit.PX, unit.PZ, unit.T)), Does.Contain((placed[0].ID, 30f, 3f, 1.5f)));
        // Without the saved file the build falls back on the map in the content folder, which must
        // be as it was at the start.
        File.Delete(Path.Combine(made, "map/3-2.json"));
        Assert.That(JsonSerializer.Serialize(Built()), Is.EqualTo(before));
    }

    void Press(float x, float z)
    {
        // A frame passes before the place is looked up on the screen, and another after the click,
        // so that the next step finds it dealt with.
        Loop.Advance(FrameTime);
        var at = Ui.FromWorld(new(x, 0, z))!.Value;
        Ui.Pointer.Down(at);
        Ui.Pointer.Up(at);
        Loop.Advance(FrameTime);
    }

    /// <summary>The map as the next build makes it.</summary>
    MapJsonManager.SaveFileClass Built()
    {
        // Saved maps in the temporary folder go before those of the content. Any fault, or
        // anything left out of what was made, fails the test here.
        string content = FolderFiles.Find("content");
        var built = new Fablemarch.Content.Builder(content, Fablemarch.Content.Checks.Assets.Of(content), made: made);
        Assert.That(built.Faults.All.Concat(built.Made.LeftOut), Is.Empty);
        return MapJsonManager.GetSaveJsonToObject(built.Output.Files["map/3-2.json"]);
    }
}
