/*
 * Edits the camera preset of a map while reference figures stand on the field. OnShow builds the
 * parent object, the fixed figures and the three view rows and loads the map's preset; the dials
 * then move the live camera. A row's Take button hands the camera's values to `sheet`, and
 * SaveFile later writes them to the preset. Positions are kept relative to the shown section, so
 * SectionStart is subtracted when the camera is read and added when a pose is applied.
 */
using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>
/// Page of the map tool for the camera of a map. Reference figures mark the positions that the camera must show, and
/// three views can be saved.
/// </summary>
public sealed class MapToolCameraManager : Screen
{
    const string MovableFigure = "strawdouble"; // Figure that the user can move.

    /// <summary>
    /// Fixed reference figures: on the corner cells of the field, before its middle, and where a boss waits. Positions
    /// are shares of the field's size.
    /// </summary>
    static (string Figure, float Turn, float Across, float Deep)[] Fixed =>
    [
        ("siegfried", 180, 0, 0), ("siegfried", 180, 1, 0), ("siegfried", 180, 0, 1), ("siegfried", 180, 1, 1),
        ("xiangyu", 90, 7 / 23f, 2 / 7f), ("xiangyu", 90, 7 / 23f, 0.5f), ("xiangyu", 90, 7 / 23f, 5 / 7f),
        ("oldoven", 270, 1, 0.5f),
    ];

    /// <summary>
    /// Unit fills an entry when that figure is first needed. A null entry was never placed, and
    /// SaveFile passes no position for it.
    /// </summary>
    readonly SceneObject?[] units = new SceneObject?[5]; // The one in the middle, then the four beside it.
    readonly CameraPresetChanges sheet = new();
    readonly List<Action> shown = []; // Actions that update the displayed numbers of the three cameras.
    /// <summary>
    /// Parent of the reference figures, held at the section's start, so their local positions are
    /// relative to the section.
    /// </summary>
    SceneObject? stand;
    MapJsonManager.CameraData preset = new();
    /// <summary>
    /// `number` is the preset being edited and can differ from the map's own until SaveMapFile; a
    /// `selected` of -1 means no figure.
    /// </summary>
    int number, selected = -1;

    public required ToolSettingPanel LensDials { get; set; }
    public required SceneObject Widest { get; set; }
    public required SceneObject Usual { get; set; }
    public required SceneObject Closest { get; set; }
    public required Row Figures { get; set; }

    MapToolManager Manager => Object.GetAbove<MapToolManager>()!;

    Camera Camera => Loop.View.Main!;

    /// <summary>Moves the selected reference figure to a position.</summary>
    public void Put(Vector2 at)
    {
        if (selected >= 0) Unit(selected).Transform.Position = new(at.X, 0, at.Y);
    }

    /// <summary>Saves the camera preset. Views that weren't changed keep their values.</summary>
    public void SaveFile()
    {
        float left = Manager.SectionStart;
        Vector3? At(SceneObject? figure) => figure == null ? null : figure.Transform.Position - new Vector3(left, 0, 0);
        // OfType drops the nulls of figures that were never placed, so the array has up to four
        // entries and its indexes are not figure numbers: with only 1 and 3 placed, it holds two
        // positions.
        Vector3[] others = [.. units.Skip(1).Select(At).OfType<Vector3>()];
        preset = CameraPresets.Change(EditorFiles.Of(Loop), number, Manager.Sheet.Map.S.CT,
            kept => sheet.Write(kept, At(units[0]), others)) ?? preset;
    }

    /// <summary>Assigns this camera preset to the map.</summary>
    public void SaveMapFile()
    {
        Manager.Sheet.Change(() => Manager.Sheet.Map.S.CT = number);
        Manager.Refresh();
    }

    protected override void OnShow()
    {
        number = Manager.Sheet.Map.S.CT;
        stand = new SceneObject("Reference");
        // The parent has to be in place before the figures get their world positions below,
        // because moving it afterwards would shift them too.
        OnFrame();
        var grid = Manager.Tiles.Grid;
        foreach (var (figure, turn, across, deep) in Fixed)
        {
            // Half a cell leads to the middle of the first column, and a share of 1 to the middle
            // of the last. On a field 24 wide, 7/23 of 23 is 7, so the figure stands 7.5 from the
            // corner.
            float x = grid.Corner.X + 0.5f + across * (grid.Field.Wide - 1);
            float z = grid.Corner.Y + 0.5f + deep * (grid.Field.Deep - 1);
            Stand(figure, turn).Transform.Position = new(x, 0, z);
        }
        // ShowSheet resets the camera, so it comes before LoadFile, which applies the preset's
        // pose.
        Manager.ShowSheet(false);
        LoadFile(number);
        // The widest view looks at and takes a whole pose. The two rows after it change and take
        // only the field of view, leaving the camera where it stands.
        Keep(Widest, () => preset.MaxCameraFOV, () => CameraPose.Of(preset, Manager.SectionStart).Apply(Camera),
            () => sheet.SaveMaxCamera(Here()));
        Keep(Usual, () => preset.DefaultCameraFOV, () => Camera.FieldOfView = preset.DefaultCameraFOV,
            () => sheet.SaveDefaultCamera(Camera.FieldOfView));
        Keep(Closest, () => preset.MinCameraFOV, () => Camera.FieldOfView = preset.MinCameraFOV,
            () => sheet.SaveMinCamera(Camera.FieldOfView));
        LensDials.Show(Dials());
        ShowFigures();
    }

    /// <summary>Moves the reference figures to the section that is shown.</summary>
    protected override void OnFrame() => stand!.Transform.Position = new(Manager.SectionStart, 0, 0);

    protected override void OnHide()
    {
        if (stand != null) stand.Destroy();
        Array.Clear(units);
        // OnShow adds the rows' actions again, so old ones would pile up if they stayed here.
        shown.Clear();
        selected = -1;
        Manager.ShowSheet(true);
    }

    void LoadFile(int wanted)
    {
        number = wanted;
        preset = CameraPresets.Read(EditorFiles.Of(Loop), wanted) ?? new();
        // The written preset is dropped; the call matters only for its effect on `sheet` when
        // another preset is loaded.
        sheet.Write(new(), null, []);
        foreach (var show in shown) show();
        if (preset.MaxCameraFOV > 0) CameraPose.Of(preset, Manager.SectionStart).Apply(Camera);
        // An X of 0 or less counts as no stored position, and then the middle figure is neither
        // made nor moved.
        if (preset.CenterUnitPositionX > 0)
            Unit(0).Transform.LocalPosition =
                new(preset.CenterUnitPositionX, preset.CenterUnitPositionY, preset.CenterUnitPositionZ);
    }

    /// <summary>Returns the position of the camera relative to the section.</summary>
    CameraPose Here() =>
        CameraPose.Of(Camera) with { Position = Camera.Transform.Position - new Vector3(Manager.SectionStart, 0, 0) };

    /// <summary>Sets up a row that stores a value of the camera.</summary>
    void Keep(SceneObject row, Func<float> kept, Action look, Action take)
    {
        var value = row.Part<Label>("Value");
        shown.Add(() => value.Show(kept(), "0"));
        shown[^1]();
        row.Part<Button>("Look").Tapped = look;
        row.Part<Button>("Take").Tapped = () =>
        {
            take();
            // The label reads the camera here, not `kept`, because `preset` gets the new value
            // only in SaveFile.
            value.Show(Camera.FieldOfView, "0");
        };
    }

    IReadOnlyList<ToolSetting> Dials()
    {
        // Builds a dial that reads one part of the live camera's pose and writes it back with the
        // other parts unchanged. If the section starts at 24 and the camera is at X 36, the dial
        // shows 12, and setting 12.5 moves the camera to 36.5.
        ToolSetting Pose(string key, Func<CameraPose, float> value, Func<CameraPose, float, CameraPose> turn,
            float step, float from = -99, float to = 99) =>
            new(key, () => MathF.Round(value(Here()), 2), now => Apply(turn(Here(), now)))
            {
                Step = step, From = from, To = to
            };
        void Apply(CameraPose pose) =>
            (pose with { Position = pose.Position + new Vector3(Manager.SectionStart, 0, 0) }).Apply(Camera);
        // The turn dial shows angles over 180 as negative ones, so 350 appears as -10 and fits its
        // range.
        return
        [
            new("MAKING_PRESET", () => number, chosen => LoadFile((int)chosen)) { To = 99 },
            Pose("MAKING_VIEW", pose => pose.View, (pose, now) => pose with { View = now }, 1, 5, 100),
            Pose("MAKING_ACROSS", pose => pose.Position.X,
                (pose, now) => pose with { Position = pose.Position with { X = now } }, 0.5f),
            Pose("MAKING_UP", pose => pose.Position.Y,
                (pose, now) => pose with { Position = pose.Position with { Y = now } }, 0.5f, 1),
            Pose("MAKING_BACK", pose => pose.Position.Z,
                (pose, now) => pose with { Position = pose.Position with { Z = now } }, 0.5f),
            Pose("MAKING_TILT", pose => pose.Turn.X, (pose, now) => pose with { Turn = pose.Turn with { X = now } }, 1,
                1, 89),
            Pose("MAKING_TURN", pose => pose.Turn.Y > 180 ? pose.Turn.Y - 360 : pose.Turn.Y,
                (pose, now) => pose with { Turn = pose.Turn with { Y = now } }, 1, -180, 180),
        ];
    }

    void ShowFigures() => Figures.Show([0, 1, 2, 3, 4], (cell, figure) =>
    {
        cell.Part<Label>("Name").Text = figure == 0 ? "•" : figure.ToString(CultureInfo.InvariantCulture);
        cell.Part("Select").Active = figure == selected;
        cell.Get<Button>()!.Tapped = () =>
        {
            selected = selected == figure ? -1 : figure;
            // Makes the figure on first selection, so that it is visible before it is moved.
            if (selected >= 0) Unit(selected);
            ShowFigures();
        };
    });

    SceneObject Unit(int figure)
    {
        if (units[figure] is { Destroyed: false } there) return there;
        var made = units[figure] = Stand(MovableFigure, 180);
        // Odd figures go to the lower X and even ones to the higher. With the whole-number
        // division below, figures 0 to 4 stand at X 12, 10, 14, 8 and 16.
        int side = figure % 2 == 0 ? 1 : -1;
        made.Transform.LocalPosition = new(12 + (figure + 1) / 2 * 2 * side, 0, 7.5f);
        return made;
    }

    SceneObject Stand(string figure, float turn)
    {
        var unit = new SceneObject(figure, stand);
        unit.Transform.LocalEuler = new(0, turn, 0);
        unit.Add<Figure>().Model = Loop.Assets.Load<Model>(figure);
        unit.Add<ClipPlayer>().Play("idle");
        return unit;
    }
}
