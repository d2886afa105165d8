namespace Fablemarch.Tools;

/// <summary>Main screen of the map tool, in which developers place units and marks on the maps of battles.</summary>
public sealed partial class MapToolManager : Screen
{
    public enum ToolMode { Units, Marks, Waves, Lens }

    const string Folder = "map";

    readonly List<MapGridOverlay.Patch> flaws = [];
    MapGround ground = null!;
    string scene = "", saidBefore = "", status = "";
    int pointed = -1;
    bool asInBattle;

    public required MapPointerArea Table { get; set; }
    public required Label stageNameShow { get; set; }
    public required ToggleGroup Tabs { get; set; }
    public required Row SectionRow { get; set; }
    public required SceneObject Right { get; set; }
    public required SceneObject FIOStateTxt { get; set; }
    public required DefenceWaveManager WavePage { get; set; }
    public required MapToolCameraManager LensPage { get; set; }

    [NotCopied]
    public MapToolTileManager Tiles { get; private set; } = null!;

    public MapDocument Sheet => Tiles.Sheet;

    /// <summary>Index of the section that is shown, from 0.</summary>
    public int sectionNo => Tiles.Section;

    /// <summary>The selected cell; -1 for none.</summary>
    public int SelectedGrid { get; set; } = -1;

    /// <summary>Tool mode of the selected tab. The tabs are in the order of <see cref="ToolMode"/>.</summary>
    public ToolMode Doing
    {
        get
        {
            var tabs = Tabs.Object.Children;
            for (int i = 0; i < tabs.Count; i++)
                if (tabs[i].Get<Toggle>()!.On) return (ToolMode)i;
            return ToolMode.Units;
        }
    }

    /// <summary>
    /// The x at which the shown section of a stage begins, by which the camera is moved. 0 for maps of other modes.
    /// </summary>
    public float SectionStart => Sheet.Kind == MapToolTileManager.BATTLE_TYPE.WORLD ? Tiles.Grid.Corner.X : 0;

    int Sections => Sheet.Map.S.ES - Sheet.Map.S.SS + 1;

    /// <summary>Opens a map and shows its first section.</summary>
    public void Lay(MapDocument sheet)
    {
        SelectedGrid = -1;
        Held = null;
        HeldMark = null;
        scene = MapName.SceneOf(sheet.Name);
        Tiles.CreateMap(sheet, 0);
        ShowGround();
        SetDefaultCameraPosition();
        Refresh();
        ShowPalette();
        if (scene.StartsWith("stage_", StringComparison.Ordinal))
            Start(LoadSections(scene, sheet.Map.S.SS, sheet.Map.S.ES));
    }

    public void ShowBefore() => MoveSection(toTheRight: false);

    public void ShowNext() => MoveSection(toTheRight: true);

    public void MoveSection(bool toTheRight)
    {
        int next = sectionNo + (toTheRight ? 1 : -1);
        if (next >= 0 && next < Sections) SetSectionNumber(next);
    }

    public void SetSectionNumber(int section)
    {
        SelectedGrid = -1;
        Tiles.CreateMap(Sheet, section);
        ShowGround();
        SetDefaultCameraPosition();
        Refresh();
    }

    /// <summary>Shows the map on another ground.</summary>
    public void loadMap(string sceneName)
    {
        if (sceneName == scene) return;
        string before = scene;
        scene = sceneName;
        if (ShowGround()) return;
        scene = before;
        EditorFiles.Tell("MAKING_NO_GROUND");
    }

    /// <summary>Updates the grid, the figures and the panels after a change.</summary>
    public void Refresh()
    {
        if (sectionNo >= Sections) Tiles.CreateMap(Sheet, Sections - 1);
        Tiles.Refresh();
        stageNameShow.Text = Sheet.IsChanged ? $"{Sheet.Name} *" : Sheet.Name;
        SectionRow.Show([.. Enumerable.Range(0, Sections)], (page, section) =>
        {
            page.Name = $"Page{Sheet.Map.S.SS + section}";
            page.Part<Label>("Name").Show(Sheet.Map.S.SS + section, "0");
            page.Part("Select").Active = section == sectionNo;
            page.Get<Button>()!.Tapped = () => SetSectionNumber(section);
        });
        MarkFlaws();
        ShowSettings();
        ShowMarks();
        WavePage.Refresh();
        Draw();
    }

    protected override void OnCreate()
    {
        ground = new(new SceneObject("Place"));
        new SceneObject("Cam").Add<Camera>();
        Tiles = new SceneObject("Grid").Add<MapToolTileManager>();
    }

    protected override void OnShow() => Interface.KeyPressed += HandleKey;

    protected override void OnHide() => Interface.KeyPressed -= HandleKey;

    protected override void OnFrame()
    {
        var now = Table.Pointed;
        if (now == pointed) return;
        pointed = now;
        Draw();
    }

    /// <summary>
    /// Sets the camera as in the battle, or for editing, so that the whole field is visible between the panels.
    /// </summary>
    public void SetDefaultCameraPosition()
    {
        var camera = Loop.View.Main!;
        var preset = CameraPresets.Read(EditorFiles.Of(Loop), Sheet.Map.S.CT)
                ?? new()
                {
                    DefaultCameraPositionX = 12, DefaultCameraPositionY = 15, DefaultCameraPositionZ = -8,
                    DefaultCameraRotationX = 45, MaxCameraFOV = 51
                };
        if (Sheet.Kind == MapToolTileManager.BATTLE_TYPE.FORMATION)
        {
            camera.Transform.Position = new(2, 18, 4);
            camera.Transform.Euler = new(90, 90, 0);
            camera.FieldOfView = 45;
            return;
        }
        var pose = CameraPose.Of(preset, SectionStart);
        pose.Apply(camera);
        Tiles.Pencil.Limits = pose.Ground(Interface.Size.X / Interface.Size.Y);
        if (!asInBattle && Doing != ToolMode.Lens) LookFromAbove(camera);
    }

    /// <summary>Shows the units and the settings, or hides them while the camera is being edited.</summary>
    public void ShowSheet(bool on)
    {
        Tiles.Units.Active = Right.Active = on;
        SetDefaultCameraPosition();
        Refresh();
    }

    /// <summary>Changes between the battle's camera and the one for editing.</summary>
    public void SwitchView()
    {
        asInBattle = !asInBattle;
        SetDefaultCameraPosition();
    }

    /// <summary>
    /// Raises the battle's camera until all rows can be seen, and moves it away until the field fits between the
    /// panels.
    /// </summary>
    void LookFromAbove(Camera camera)
    {
        const float MinTilt = 38; // Least angle in degrees by which the camera looks down.
        const float PanelWidth = 600; // Width of the panels at both sides of the field, in interface units.
        const float DownShift = 0.06f; // Share of half the picture's height by which the field is shown lower.
        var (grid, eye) = (Tiles.Grid, camera.Transform);
        var field = new Vector2(grid.Field.Wide, grid.Field.Deep);
        var middle = grid.Corner + field / 2;
        eye.Euler = new(MathF.Max(MinTilt, eye.Euler.X), 0, 0);
        camera.FieldOfView = 45;
        float high = MathF.Tan(camera.FieldOfView * MathF.PI / 360),
            wide = high * (Interface.Size.X - PanelWidth) / Interface.Size.Y;
        float far = field.X / 2 / wide - eye.Forward.Z * -field.Y / 2; // The front edge is the longest visible one.
        eye.Position = new Vector3(middle.X, 0, middle.Y) - eye.Forward * far + eye.Up * (far * high * DownShift);
    }

    bool ShowGround() => ground.Show(scene, Sheet.Map.S.SS + sectionNo, Sheet.Name);

    /// <summary>
    /// Preloads the ground of the given sections, one per frame, so that switching between them takes no time.
    /// </summary>
    IEnumerator<Wait> LoadSections(string stage, int first, int last)
    {
        for (int section = first; section <= last; section++)
        {
            yield return Wait.Frame;
            Loop.Assets.Load<Stage>($"{stage}:{section}");
        }
    }

    /// <summary>
    /// Checks the map for faults that the content builder would refuse. Marks the units concerned and describes the
    /// first fault.
    /// </summary>
    void MarkFlaws()
    {
        flaws.Clear();
        string text = "";
        var (map, units) = (Sheet.Map, Sheet.Map.P);
        if (Sheet.Kind == MapToolTileManager.BATTLE_TYPE.WORLD)
            foreach (var flaw in MapFlaw.Find(
                [.. units.Select(unit => new MapFlaw.Stand(unit.S, unit.WN, unit.PX, unit.PZ, unit.DK))], map.S.SS,
                map.S.ES, map.S.WC, MapName.IsWaves(Sheet.Name)))
            {
                if (text == "")
                    text = flaw.Unit < 0
                        ? $"MAKING_FLAW_{flaw.Kind}|{flaw.Number}"
                        : $"MAKING_FLAW_{flaw.Kind}|unit_name_{units[flaw.Unit].ID}|{map.S.SS + units[flaw.Unit].S - 1}";
                if (flaw.Unit >= 0 && units[flaw.Unit].S == sectionNo + 1)
                    flaws.Add(
                        new(new(units[flaw.Unit].PX, units[flaw.Unit].PZ), new(0.55f), Interface.Palette["red"], 0.35f,
                            0.05f));
            }
        Say(text == "" ? status : text);
    }

    /// <summary>Shows a line at the bottom; an empty key hides it.</summary>
    void Say(string key)
    {
        if (key == saidBefore) return;
        saidBefore = key;
        FIOStateTxt.Active = key != "";
        FIOStateTxt.Part<Label>("Words").Key = key;
    }

    void Draw()
    {
        var patches = Tiles.Pencil.Patches;
        patches.Clear();
        foreach (var mark in MapMarker.All)
            if (mark.Belongs(Sheet))
                foreach (var at in mark.Places(Sheet.Map))
                    patches.Add(new(at, mark.Half, Interface.Palette[mark.Color], 0.16f, 0.05f));
        if (Doing == ToolMode.Waves) WavePage.Draw(patches);
        patches.AddRange(flaws);
        if (SelectedGrid >= 0)
            patches.Add(
                new(Tiles.Grid.PlaceOf(SelectedGrid), new(0.5f),
                    Interface.Palette[Doing == ToolMode.Waves ? "white" : "amber"], 0.4f, 0.05f));
        if (pointed >= 0)
            patches.Add(new(Tiles.Grid.PlaceOf(pointed), new(0.5f), Interface.Palette["cream"], 0.3f, 0.03f));
        Tiles.Hold(Doing == ToolMode.Units ? Held?.id : null, pointed);
    }

    // Opening and saving maps.
    public void CreateNewStage() => MapFileDialog.Open(this, MapFileDialog.FileAction.New);

    public void OpenLoadFile() => MapFileDialog.Open(this, MapFileDialog.FileAction.Load);

    public void OpenSaveFile() => MapFileDialog.Open(this, MapFileDialog.FileAction.Save);

    /// <summary>
    /// Opens a map. If there is none or its file is damaged, the current one stays, and this returns false.
    /// </summary>
    public bool LoadJsonfile(string name)
    {
        if (EditorFiles.Of(Loop).Read(Folder, name) is { } text && MapDocument.Read(name, text) is { } sheet)
        {
            status = $"MAKING_LOADED|{name}";
            Lay(sheet);
            return true;
        }
        EditorFiles.Tell("MAKING_NOT_READ");
        return false;
    }

    /// <summary>Creates a new map with the given name, and with the sections from first to last.</summary>
    public void OkCreateNewStage(string name, int first, int last) => Lay(MapDocument.New(name, first, last));

    /// <summary>Saves the map under a name. The next build uses it.</summary>
    public bool SaveFile(string name)
    {
        if (!EditorFiles.Of(Loop).Write(Folder, name, Sheet.Text)) return false;
        Sheet.Kept(name);
        status = $"MAKING_SAVED|{name}";
        Refresh();
        return true;
    }

    /// <summary>Runs an action. If the map has unsaved changes, asks the user first.</summary>
    public void IfNothingIsLost(Action then)
    {
        if (!Sheet.IsChanged) then();
        else
            PopupMessage.QUESTION(null, Lang.MSG("MAKING"), Lang.Format("MAKING_UNSAVED", Sheet.Name), "", modal: true,
                then, null);
    }

    public void EndTool() => IfNothingIsLost(() => Gallery.Start(Loop).Open());
}
