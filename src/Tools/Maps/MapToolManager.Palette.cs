namespace Fablemarch.Tools;

// The units that can be put on the map, and the marks on it.
public sealed partial class MapToolManager
{
    IReadOnlyList<StageUnitScript> unitList = [];
    ObjectComboBox<StageDataScript?> stageSort = null!;

    public required ScrollList Palette { get; set; }
    public required DropDown Filter { get; set; }
    public required Column MarkList { get; set; }

    /// <summary>Kind of unit that the user has selected for placing. It follows the pointer.</summary>
    [NotCopied]
    public StageUnitScript? Held { get; private set; }

    [NotCopied]
    public MapMarker? HeldMark { get; private set; }

    /// <summary>Selects a unit of the palette by its index, or deselects it.</summary>
    public void SetUnit(int index)
    {
        var wanted = unitList[index];
        bool isThere = Loop.Assets.Load<Model>(wanted.template) != null;
        Held = Held == wanted || !isThere ? null : wanted;
        HeldMark = null;
        SelectedGrid = -1;
        if (!isThere) EditorFiles.Tell($"MAKING_NO_FIGURE|{wanted.template}");
        Palette.Refresh();
        Refresh();
    }

    void ShowPalette()
    {
        stageSort = new(Filter,
            stage => stage == null ? "MAKING_EVERYWHERE" : $"{stage.ID}. {stage.Name}") { Chosen = _ =>
                ChangeStageValue() };
        stageSort.setList([null, .. StageDataScript.GET_LIST()]);
        int own = StageDataScript.GET_LIST().ToList().FindIndex(stage => stage.ID == MapName.StageOf(Sheet.Name));
        if (Sheet.Kind == MapToolTileManager.BATTLE_TYPE.WORLD && own >= 0) stageSort.SelectedItemIndex = own + 1;
        ChangeStageValue();
        foreach (var way in Ways.Object.Children) way.Get<Button>()!.Tapped = () => setUnitDirection(way.SiblingIndex);
    }

    /// <summary>
    /// Shows the units of the selected stage in the palette: monsters before bosses, and each kind sorted by ID.
    /// </summary>
    void ChangeStageValue()
    {
        int stage = stageSort.SelectedItem?.ID ?? 0;
        var units = StageUnitScript.GET_LIST()
            .Where(unit => unit.stage == stage && unit.kind != Unit.KIND.SUPERMONSTER_PARTS);
        unitList = [.. units.OrderBy(unit => unit.kind).ThenBy(unit => unit.id)];
        Palette.Show([.. Enumerable.Range(0, unitList.Count)], (cell, index) =>
        {
            var unit = unitList[index];
            cell.Name = unit.template;
            cell.Part<Image>("Face").Sprite = Resources.Load<Sprite>($"face/f_{unit.template}");
            cell.Part<Label>("Name").Text = unit.name;
            cell.Part("Select").Active = unit == Held;
            cell.Get<Button>()!.Tapped = () => SetUnit(index);
        });
    }

    void ShowMarks() => MarkList.Show([.. MapMarker.All.Where(mark => mark.Belongs(Sheet))], (row, mark) =>
    {
        row.Name = mark.Key;
        row.Part<Label>("Name").Key = mark.Key;
        row.Part<Image>("Icon").Sprite = Loop.Assets.Load<Sprite>(mark.Icon);
        row.Part<Label>("Count").Show(mark.Places(Sheet.Map).Count(), "0");
        row.Part("Select").Active = mark == HeldMark;
        row.Get<Button>()!.Tapped = () =>
        {
            HeldMark = HeldMark == mark ? null : mark;
            Held = null;
            SelectedGrid = -1;
            Palette.Refresh();
            Refresh();
        };
    });
}
