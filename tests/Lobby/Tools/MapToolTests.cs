/*
 * Drives the map editor as a player would, with clicks, keys and presses on the ground, and checks
 * the edited map, its files and the battle built from them. Open starts the editor on map 3-2 with
 * a fresh temporary folder for saved files, and Sweep deletes that folder. Tests read the edited
 * state through Manager and Map, and reach the ground with Press, which turns a world position
 * into a place on the screen. Play leaves the editor: it builds the content together with the
 * saved files, puts the result in front of the loaded assets and opens the battle. After Play,
 * assertions must therefore use BattleContext and no longer the editor.
 */
using System.Text.Json;
using BATTLE_TYPE = Fablemarch.Tools.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Lobby.Tests;

/// <summary>The map editor: a battle is edited by clicks and keys, saved, built and played.</summary>
public sealed class MapToolTests : GameBed
{
    /// <summary>
    /// Where the editor saves. Each test gets a folder of its own, so no saved map can reach
    /// another test or the real content.
    /// </summary>
    string made = "";

    /// <summary>
    /// Looked up at each access, so it must not be used while another scene is open.
    /// </summary>
    MapToolManager Manager => Loop.Scenes.Get<MapToolManager>()!;

    MapJsonManager.SaveFileClass Map => Manager.Sheet.Map;

    [SetUp]
    public void Open()
    {
        // The map and the folder are set before the editor opens, so that it starts with them.
        Gallery.Settings.Add("map=3-2");
        EditorFiles.Of(Loop).Folder = made = Directory.CreateTempSubdirectory("made").FullName;
        Gallery.Open("maptool");
        Seconds(0.5f);
    }

    [TearDown]
    public void Sweep() => Directory.Delete(made, recursive: true);

    [Test]
    public void Every_map_is_saved_as_it_was_read()
    {
        string[] names = [.. Loop.Assets.Files.In("map").Select(file => file[..^".json".Length])];
        Assert.That(names, Has.Length.GreaterThanOrEqualTo(189));
        foreach (string name in names)
        {
            // The order matters: the sheet must be unchanged right after loading, before saving
            // could reset that.
            Assert.That(Manager.LoadJsonfile(name) && !Manager.Sheet.IsChanged && Manager.SaveFile(name), name);
            // Destroyed grounds may still be listed, so they are left out. If loading didn't
            // remove the previous ground, two would be counted.
            Assert.That(Loop.View.Stages.ToArray().Count(ground => ground is { Destroyed: false, Stage: not null }),
                Is.EqualTo(1), name);
            // Compared as text, so a changed order, number format or space fails too. The editor
            // ends its files with a line break, which the content lacks.
            Assert.That(File.ReadAllText(Path.Combine(made, "map", $"{name}.json")),
                Is.EqualTo(Loop.Assets.Text($"map/{name}.json") + "\n"), name);
        }
    }

    [Test]
    public void Every_cell_of_the_grid_is_found_at_its_position()
    {
        foreach (var kind in Enum.GetValues<BATTLE_TYPE>())
            foreach (int section in (int[])[1, 3])
            {
                var grid = new MapGrid(kind, section);
                // The pattern fits any position and serves to name it for the message.
                for (int cell = 0; cell < grid.Count; cell++)
                    if (grid.PlaceOf(cell) is var at && grid.CellAt(at.X, at.Y) != cell)
                        Assert.Fail($"{kind}, section {section}: {cell} lies at {at}");
                Assert.That(grid.CellAt(-99, 0), Is.EqualTo(-1));
            }
        // Sections are 24 apart, so the third one is shifted by 2 * 24 = 48.
        Assert.That(new MapGrid(BATTLE_TYPE.WORLD, 3).PlaceOf(20 * 64 + 20), Is.EqualTo(new Vector2(48, 0)));
        Assert.That(new MapGrid(BATTLE_TYPE.LEAGUE).CellAt(0, -0.5f), Is.EqualTo(2208));
    }

    [Test]
    public void Map_changes_can_be_undone_redone_saved_and_played()
    {
        string before = Manager.Sheet.Text;
        int units = Map.P.Count;

        // A unit from the palette is placed, turned, delayed and copied.
        Ui.Click("Palette/Content/snorehound");
        Press(30, 3);
        Ui.Press(Key.Back); // Deselects the unit.
        Assert.That(Map.P, Has.Count.EqualTo(units + 1));
        // After the deselection, the same press selects the unit that stands there and doesn't
        // place another.
        Press(30, 3);
        Ui.Click("Ways/ToLeft");
        // A click adds half a second, so three give the 1.5 expected below.
        for (int i = 0; i < 3; i++) Ui.Click("MAKING_DELAY/More");
        Ui.Press(Key.Copy);
        // The press chooses the cell for the copy, which keeps the angle and the delay.
        Press(34, 3);
        Ui.Press(Key.Paste);
        var placed = Map.P.Where(unit => unit.PZ == 3 && unit.S == 1).ToList();
        Assert.That(placed.Select(unit => (unit.PX, unit.RY, unit.T)),
            Is.EqualTo(new[] { (30f, 270f, 1.5f), (34f, 270f, 1.5f) }));

        // Moving the second section onto the third one replaces the units there.
        var second = Map.P.Where(unit => unit.S == 2).Select(unit => (unit.ID, unit.PX + 24, unit.PZ)).ToList();
        Ui.Press(Key.Back);
        // Both dials begin at 1, so one click gives section 2 as the source, and the two below
        // give section 3 as the target.
        Ui.Click("MAKING_MOVE_FROM/More");
        for (int i = 0; i < 2; i++) Ui.Click("MAKING_MOVE_TO/More");
        Ui.Click("MAKING_MOVE");
        // The expected list was made before the move, with 24 added to x for one section further.
        // ToList was needed there, since a lazy query would look at the units after the move.
        Assert.That(Map.P.Where(unit => unit.S == 3).Select(unit => (unit.ID, unit.PX, unit.PZ)), Is.EqualTo(second));
        Assert.That(Map.P.Any(unit => unit.S == 2), Is.False);

        string after = Manager.Sheet.Text;
        while (Manager.Sheet.CanUndo) Ui.Press(Key.Undo);
        // Undoing all steps must give the very text from the beginning, and redoing them the text
        // from the end.
        Assert.That(Manager.Sheet.Text, Is.EqualTo(before));
        while (Manager.Sheet.CanRedo) Ui.Press(Key.Redo);
        Assert.That(Manager.Sheet.Text, Is.EqualTo(after));

        // The battle couldn't cross the empty section, so the editor reports it. After Undo the map is valid and can be
        // saved.
        Seconds(0.1f);
        Assert.That(Manager.FIOStateTxt.GetBelow<Label>()!.DisplayedText, Does.StartWith("Nobody comes in 2"));
        // Takes back the move of the section alone. The two placed units stay and are saved.
        Ui.Press(Key.Undo);
        Ui.Press(Key.Save);
        Seconds(0.5f);
        // Saving asks for a confirmation first, and the waits give the popup time to open and
        // close.
        Ui.Click("Confirm");
        Seconds(0.5f);
        Assert.That(Manager.Sheet.IsChanged, Is.False);

        Play();
        // Shows that the edited delay passes through saving and building into the battle's units.
        Assert.That(
            BattleContext.Units.Placed.Where(unit => unit.Name == "snorehound")
                .Select(unit => unit.Get<StageAIHandler>()!.Delay), Has.Exactly(2).EqualTo(1.5f));
        // Without the edited file the build has to use the map of the content again, so its text
        // is the one from before the changes.
        File.Delete(Path.Combine(made, "map/3-2.json"));
        Assert.That(Build().Output.Files["map/3-2.json"], Is.EqualTo(before));
    }

    [Test]
    public void Saved_camera_shows_the_same_picture_in_a_battle()
    {
        var before = CameraPresets.Read(EditorFiles.Of(Loop), 0)!;
        Ui.Click("Tabs/Lens");
        Seconds(0.1f);
        // Three clicks raise the camera by 1.5, one tilts it by 1 degree and one narrows the view
        // by 1. Take then makes this the widest view, so MaxCameraFOV is the limit that changes.
        for (int i = 0; i < 3; i++) Ui.Click("MAKING_UP/More");
        Ui.Click("MAKING_TILT/More");
        Ui.Click("MAKING_VIEW/Less");
        Ui.Click("Widest/Take");
        // Remembered to restore the camera below, and to compare it with the camera of the battle.
        var seen = CameraPose.Of(Loop.View.Main!);
        Ui.Click("LensDials/MAKING_PRESET/More");
        Ui.Click("Widest/Look"); // The camera of preset 1, which is unchanged.
        Assert.That(Loop.View.Main!.Transform.Position.Y, Is.EqualTo(9));

        // Only the changed values are written. The others stay as in the preset.
        Ui.Click("LensDials/MAKING_PRESET/Less");
        // Looking at preset 1 has moved the camera, so it is put back before it is taken for
        // preset 0.
        seen.Apply(Loop.View.Main);
        Ui.Click("Widest/Take");
        Ui.Click("KeepPreset");
        var kept = CameraPresets.Read(EditorFiles.Of(Loop), 0)!;
        Assert.That(
            (kept.DefaultCameraPositionY, kept.DefaultCameraRotationX, kept.MaxCameraFOV, kept.MinCameraFOV,
                kept.ZoomInRadius),
                Is.EqualTo(
                    (before.DefaultCameraPositionY + 1.5f, before.DefaultCameraRotationX + 1, before.MaxCameraFOV - 1,
                    before.MinCameraFOV, before.ZoomInRadius)).Within(0.001f));

        Loop.View.HasWindow = true; // Without a window, the battle's camera doesn't move.
        Play();
        BattleContext.Camera.switchCameraFix();
        // The battle's camera gets time to come to rest before it is compared.
        Seconds(5);
        var camera = BattleContext.Camera.getMainCamera()!;
        Assert.That(Vector3.Distance(camera.Transform.Position, seen.Position), Is.LessThan(0.05f));
        Assert.That((camera.Transform.Euler.X, camera.FieldOfView), Is.EqualTo((seen.Turn.X, seen.View)).Within(0.1f));
    }

    [Test]
    public void Camera_preset_keeps_the_unit_position_relative_to_the_section()
    {
        float middle = CameraPresets.Read(EditorFiles.Of(Loop), 0)!.CenterUnitPositionX;
        Ui.Click("Tabs/Lens");
        Seconds(0.1f);
        // The next section moves the view. If the preset were saved with a position in the world,
        // the value would now be too large by the distance between sections.
        Manager.ShowNext();
        Seconds(0.1f);
        Ui.Click("KeepPreset");
        // Being above 0 rules out that both values are equal just because they are missing.
        Assert.That(CameraPresets.Read(EditorFiles.Of(Loop), 0)!.CenterUnitPositionX,
            Is.EqualTo(middle).And.GreaterThan(0));
    }

    [Test]
    public void Battle_saves_only_position_and_angle_of_its_camera_in_a_preset()
    {
        // Has to be set before Play, which opens the battle.
        Gallery.Settings.Add("camera=0");
        Play();
        var before = CameraPresets.Read(EditorFiles.Of(Loop), 0)!;
        Ui.Click("Sheet/Keep");
        var after = CameraPresets.Read(EditorFiles.Of(Loop), 0)!;
        // The battle has no dials for these values, so they must come through the saving
        // unchanged.
        Assert.That((after.MinCameraFOV, after.MaxCameraFOV, after.ZoomInRadius, after.CenterUnitPositionX),
            Is.EqualTo((before.MinCameraFOV, before.MaxCameraFOV, before.ZoomInRadius, before.CenterUnitPositionX)));
        Assert.That(after.DefaultCameraFOV, Is.EqualTo(BattleContext.Camera.getMainCamera()!.FieldOfView));
        // The camera is moved away first, so that Take has something to restore from the saved
        // preset.
        BattleContext.Camera.getMainCamera()!.Transform.Position += new Vector3(0, 3, 0);
        Ui.Click("Sheet/Take");
        Assert.That(BattleContext.Camera.getMainCamera()!.Transform.Position.Y,
            Is.EqualTo(after.DefaultCameraPositionY).Within(0.001f));
    }

    [Test]
    public void Units_in_one_cell_can_be_selected_one_by_one_and_waves_keep_their_numbers()
    {
        Ui.Click("Palette/Content/snorehound");
        // Two heaps of three units, in two cells near each other.
        for (int i = 0; i < 3; i++) Press(30, 3);
        for (int i = 0; i < 3; i++) Press(32, 3);
        Ui.Press(Key.Back);
        // A cell first shows the unit placed last, so the count begins at 3 / 3 and HeapLeft steps
        // down from there.
        Press(32, 3);
        Assert.That(Manager.CountT.DisplayedText, Is.EqualTo("3 / 3"));
        Ui.Click("HeapLeft");
        Assert.That(Manager.CountT.DisplayedText, Is.EqualTo("2 / 3"));
        Press(30, 3);
        // This cell starts at 3 / 3 too, whatever was selected in the other one, and two steps
        // lead to 1 / 3.
        for (int i = 0; i < 2; i++) Ui.Click("HeapLeft");
        Assert.That(Manager.CountT.DisplayedText, Is.EqualTo("1 / 3"));
        Ui.Press(Key.Delete);
        Assert.That(Manager.CountT.DisplayedText, Is.EqualTo("2 / 2"), "the last one that is left");
        Press(32, 3);
        Assert.That(Manager.CountT.DisplayedText, Is.EqualTo("2 / 3"), "another cell shows the same unit as before");
        Assert.That(Manager.FIOStateTxt.GetBelow<Label>()!.DisplayedText, Does.StartWith("Snoring Hound stands too close"));

        Assert.That(Manager.LoadJsonfile("war_defence"));
        Ui.Click("Tabs/Waves");
        Seconds(0.1f);
        // The new waves get the numbers 0, 1 and 2, and the last one stays selected, so the cell
        // below is added to wave 2.
        for (int i = 0; i < 3; i++) Ui.Click("AddWave");
        Press(3, 3);
        Ui.Click("AddGrid");
        Ui.Click("AddGrid"); // The second click must not add the cell again.
        Ui.Click("WaveList/Wave1");
        Ui.Click("DeleteWave");
        // Saved and loaded again, so that the numbers are checked as they are in the file.
        Assert.That(Manager.SaveFile("war_defence") && Manager.LoadJsonfile("war_defence"));
        // Deleting wave 1 leaves a gap, and wave 2 keeps its number and its single cell.
        Assert.That(Map.A.Select(area => (area.AreaIndex, area.PX.Count)), Is.EqualTo(new[] { (0, 0), (2, 1) }));
        Ui.Click("AddWave");
        // The new wave fills the gap with the lowest free number and is put in order between the
        // others.
        Assert.That(Map.A.Select(area => area.AreaIndex), Is.EqualTo(new[] { 0, 1, 2 }));

        // Going there and back shows that the setting appears for 6-1 and also disappears again.
        foreach (string stage in (string[])["3-2", "6-1", "3-2"])
        {
            Manager.LoadJsonfile(stage);
            Assert.That(Manager.Settings.Object.Find("MAKING_WAVE_COUNT") is { ActiveInScene: true },
                Is.EqualTo(stage == "6-1"), stage);
        }
    }

    [Test]
    public void Only_one_list_is_open_at_a_time_and_its_button_shows_the_selection()
    {
        var stages = Manager.Filter;
        var grounds = Manager.Settings.Object.Get<DropDown>("MAKING_GROUND/Choose")!;
        Ui.Click("Filter");
        Assert.That((stages.Open, grounds.Open), Is.EqualTo((true, false)));
        for (int i = 0; i < 2; i++) // The first click only closes the other list.
        {
            // The pointer is pressed at a place and not on a named object, so the open list can
            // catch the first press.
            var at = grounds.Rect.ScreenBox().Center;
            Ui.Pointer.Down(at);
            Ui.Pointer.Up(at);
            Seconds(0.5f);
        }
        Assert.That((stages.Open, grounds.Open), Is.EqualTo((false, true)));
        grounds.Close();

        var boxes = new ObjectComboBox<StageDataScript>(stages, static stage => stage.Name);
        StageDataScript? chosen = null;
        boxes.setList(StageDataScript.GET_LIST());
        // Set before an entry is selected by code, so that a wrong call would show in the
        // variable.
        boxes.Chosen = stage => chosen = stage;
        // Positions begin at 0 and IDs at 1, so position 4 is the stage with ID 5.
        boxes.SelectedItemIndex = 4;
        Assert.That((chosen, boxes.SelectedItem!.ID, stages.Object.Get<Label>("Label")!.DisplayedText),
            Is.EqualTo(((StageDataScript?)null, 5, StageDataScript.GET(5)!.Name)),
            "the callback is only for selections by the player");
        // Choosing in the list itself counts as a selection by the player, so the callback gets
        // the entry at position 2, with ID 3.
        stages.Chosen = 2;
        Assert.That((chosen!.ID, stages.Object.Get<Label>("Label")!.DisplayedText),
            Is.EqualTo((3, StageDataScript.GET(3)!.Name)));
        // An empty list has no selection, which is null with the position -1.
        boxes.setList([]);
        Assert.That((boxes.SelectedItem, boxes.SelectedItemIndex), Is.EqualTo(((StageDataScript?)null, -1)));
    }

    [Test]
    public void Formation_keeps_its_cells()
    {
        Ui.Press(Key.New);
        Seconds(0.5f);
        Ui.Click("FileName");
        Ui.Type("formation_a");
        Ui.Click("Confirm");
        Seconds(0.5f);
        Ui.Click("Palette/Content/siegfried"); // Only the position counts, not the unit.
        Press(3, 2);
        Press(0, 8);
        Assert.That(Manager.SaveFile("formation_a"));
        // The numbers fit rows of five cells: 2 * 5 + 3 = 13 and 8 * 5 + 0 = 40.
        Assert.That(File.ReadAllText(Path.Combine(made, "map/formation_a.json")),
            Is.EqualTo("{\"posArray\":[13,40]}\n"));
        // Another map is loaded in between, so the positions have to come from the file and not
        // from what the editor still holds.
        Assert.That(Manager.LoadJsonfile("3-2") && Manager.LoadJsonfile("formation_a"));
        Assert.That(Map.P.Select(unit => (unit.PX, unit.PZ)), Is.EqualTo(new[] { (3f, 2f), (0f, 8f) }));
        Assert.That(Build().Output.Files.Keys, Does.Not.Contain("map/formation_a.json"),
            "no battle uses a formation file");
    }

    [Test]
    public void Missing_ground_keeps_the_previous_one()
    {
        Manager.loadMap("stage_99");
        Assert.That(PopupManager.Instance.IsAnyOpen);
        Manager.loadMap("stage_7");
        Seconds(0.1f);
        // One name in the list also shows that the ground from before was removed.
        Assert.That(Loop.View.Stages.ToArray().Select(ground => ground.Stage!.Name), Is.EqualTo(new[] { "stage_7:2" }));
    }

    [Test]
    public void Changed_section_range_keeps_all_units_in_their_places()
    {
        // Without the first section the others move up by one number, but x is a position in the
        // world and stays.
        var stood = Map.P.Where(unit => unit.S > 1).Select(unit => (unit.ID, unit.S - 1, unit.PX)).ToList();
        float heroes = Map.BFPX;
        Ui.Click("MAKING_FIRST/More");
        Assert.That(Map.P.Select(unit => (unit.ID, unit.S, unit.PX)), Is.EqualTo(stood));
        // Sections 3 to 4 are 4 - 3 + 1 = 2 sections. The heroes start in the first one, so they
        // move on by 24.
        Assert.That((Map.S.SS, Map.S.ES, Map.S.WC, Map.BFPX), Is.EqualTo((3, 4, 2, heroes + 24)));
        var there = Shown();
        Ui.Press(Key.Undo);
        Assert.That(Shown(), Is.EqualTo(("stage_3:2", there.Grid - 24, there.Eye - 24)),
            "Undo restores section, grid and camera together");
        Ui.Press(Key.Redo);
        Assert.That(Shown(), Is.EqualTo(there));
        // Counted from 0: 1 is the last of the two sections, and 2 is the one added next.
        Manager.SetSectionNumber(1);
        var last = Shown();
        Ui.Click("MAKING_LAST/More");
        Manager.SetSectionNumber(2);
        Ui.Press(Key.Undo); // Removes the section that the view shows.
        // The view falls back to the last section that is left.
        Assert.That(Shown(), Is.EqualTo(last));
        string before = Manager.Sheet.Text;
        // A move replaces the units at its target, so here it could delete the very units it
        // moves.
        Ui.Click("MAKING_MOVE"); // Moves a section onto itself.
        Assert.That(Manager.Sheet.Text, Is.EqualTo(before));
    }

    [TestCase("{\"S\":{\"WC\":3", TestName = "Incomplete file")]
    [TestCase("{\"name\":\"somebody\"}", TestName = "File of another kind")]
    [TestCase(null, TestName = "Missing file")]
    public void Unreadable_map_changes_nothing_in_the_editor(string? text)
    {
        Directory.CreateDirectory(Path.Combine(made, "map"));
        if (text != null) File.WriteAllText(Path.Combine(made, "map/9-9.json"), text);
        // An unsaved change is made first, so the test would notice if the failed loading
        // discarded it.
        Ui.Click("MAKING_LAST/Less");
        string before = Manager.Sheet.Text;
        Assert.That(Manager.LoadJsonfile("9-9"), Is.False);
        Assert.That((Manager.Sheet.Name, Manager.Sheet.Text), Is.EqualTo(("3-2", before)));
        // The unreadable file itself must also stay as it is.
        Assert.That(text == null || File.ReadAllText(Path.Combine(made, "map/9-9.json")) == text);
    }

    [Test]
    public void Invalid_name_or_folder_saves_nothing()
    {
        // A map name has to be a plain file name. These are empty, contain a folder or a drive, or
        // lead out of the folder.
        foreach (string name in (string[])["../3-2", "/tmp/x", "a/b", "", "..", "c:x"])
            Assert.That(Manager.SaveFile(name), Is.False, name);
        ClosePopups();
        // A file with the name of the needed folder makes the saving itself fail, although the map
        // name is valid.
        File.WriteAllText(Path.Combine(made, "map"), "in the way");
        Ui.Click("MAKING_LAST/Less");
        Assert.That(Manager.SaveFile("3-2"), Is.False);
        Assert.That(Manager.Sheet.IsChanged, "the changes are kept");
        ClosePopups();
        Ui.Press(Key.Back);
        Assert.That(PopupManager.Instance.IsAnyOpen, "unsaved changes need a confirmation");
        Assert.That(Gallery.Shown!.Name, Is.EqualTo("maptool"));
    }

    /// <summary>The shown ground, and the x positions of grid and camera.</summary>
    (string Ground, float Grid, float Eye) Shown()
    {
        // Gives ground, grid and camera time to follow the last change. Single throws unless
        // exactly one ground is left.
        Seconds(0.1f);
        return (Loop.View.Stages.ToArray()
            .Single(ground => ground is { Destroyed: false, Stage: not null }).Stage!.Name, Manager.Tiles.Grid.Corner.X,
            Loop.View.Main!.Transform.Position.X);
    }

    void ClosePopups()
    {
        // Stops when ClosePopup finds nothing more to close. The limit of 9 ends the loop even if
        // a popup keeps coming back.
        for (int i = 0; i < 9 && PopupManager.Instance.ClosePopup(); i++) Seconds(0.5f);
    }

    void Press(float x, float z)
    {
        // The first frame brings the camera up to date, because the place on the screen is
        // computed from it. The last one lets the editor handle the press. The position must be in
        // front of the camera, or it has no place on the screen.
        Loop.Advance(FrameTime);
        var at = Ui.FromWorld(new(x, 0, z))!.Value;
        Ui.Pointer.Down(at);
        Ui.Pointer.Up(at);
        Loop.Advance(FrameTime);
    }

    /// <summary>Builds the content as the next start of the game does.</summary>
    Fablemarch.Content.Builder Build()
    {
        string content = FolderFiles.Find("content");
        var built = new Fablemarch.Content.Builder(content, Fablemarch.Content.Checks.Assets.Of(content), made: made);
        // Checked here for all callers: the build may report no faults and may leave out none of
        // the edited files.
        Assert.That(built.Faults.All.Concat(built.Made.LeftOut), Is.Empty);
        return built;
    }

    /// <summary>Plays a battle on the map that was built from the edited files.</summary>
    void Play()
    {
        // Lies inside the temporary folder, so Sweep removes it as well.
        string folder = Path.Combine(made, "built");
        Build().Output.WriteTo(folder);
        // The built files are found first, and the previous ones serve for whatever isn't built.
        Loop.Assets.Files = new LayeredFiles(new FolderFiles(folder), Loop.Assets.Files);
        // Assets that were loaded before would otherwise still be used, with the old map among
        // them.
        Loop.Assets.Forget();
        Gallery.Settings.Add("stage=3-2");
        Gallery.Open("battle");
        // Waits up to 300 * 0.1 = 30 seconds for the battle and then goes on without failing, so a
        // battle that didn't start shows up in the assertions of the caller.
        for (int i = 0; i < 300 && Loop.Scenes.Get<BattleObserver>() == null; i++) Seconds(0.1f);
        Seconds(0.5f);
    }
}
