namespace Fablemarch.Lobby;

/// <summary>
/// Board on which the player arranges a lineup. It only reports which hero the player selects and how he moves them.
/// <see cref="LineupView"/> then calls <see cref="Select"/>, and the board shows the formation that the server has
/// accepted.
/// </summary>
public sealed class FormationPanel : Screen
{
    const int Columns = 5; // Number of cells in each row.
    const float CellGap = 4; // Interface units between two cells.
    const int EnemyCount = 3; // Number of portraits that show the enemies of a stage.

    /// <summary>
    /// Seconds that the demonstration of a move takes (ShownIn), and seconds before it is repeated (ShownAgainAfter).
    /// </summary>
    const float ShownIn = 1.1f, ShownAgainAfter = 0.7f;

    LineupManager.KIND lineupKind;
    int position;
    int focused = -1; // Cell into which the dragged hero would be dropped; -1 if there is none.
    HeroData? dragged;

    /// <summary>Cells from which heroes are being moved away, while the server's answer is awaited.</summary>
    readonly HashSet<int> waiting = [];

    /// <summary>
    /// Cells in which the heroes of the lineup were shown last, by their IDs. Heroes slide from there when they are
    /// moved.
    /// </summary>
    Dictionary<int, int> shown = [];

    int shownSlot = -1; // Index of the lineup to which the cells in "shown" belong.
    (HeroData? Hero, Vector2 At) dropped; // The hero whom the player has dropped last, until he slides to his cell.

    /// <summary>Called with the lineup position of a selected hero.</summary>
    public Action<int> OnHeroSelectEvent { get; set; } = _ => { };

    /// <summary>Called to move a hero: with his position in the lineup and the new cell.</summary>
    public Action<int, int> OnMoveFormationEvent { get; set; } = (_, _) => { };

    /// <summary>Called to swap two heroes: with their positions in the lineup.</summary>
    public Action<int, int> OnChangeFormationEvent { get; set; } = (_, _) => { };

    /// <summary>Called when another lineup was chosen for battles.</summary>
    public Action OnChangeFormationSlotUseEvent { get; set; } = () => { };

    public required LineupSlots FormationSlotList { get; set; }
    public required Layout GridPanel { get; set; }
    public required HeroFace DragHero { get; set; }
    public required SceneObject Enemies { get; set; }
    public required Button FormationSlotUse { get; set; }

    /// <summary>Pointer that demonstrates how to drag a hero.</summary>
    public required SceneObject Stick { get; set; }

    /// <summary>Whether the server has accepted a move since <see cref="AskForMove"/> was called.</summary>
    public bool HasMoved { get; private set; }

    /// <summary>Index of the lineup that is shown on the board. Another one may be in use for battles.</summary>
    public int SelectedFormationSlotIndex => FormationSlotList.Shown;

    bool HasSuperMonster => lineupKind == LineupManager.KIND.SUMMON;

    /// <summary>Opens the panel for a kind of lineup.</summary>
    /// <param name="position">Lineup position of the marked hero.</param>
    public void SetData(LineupManager.KIND kind, int position)
    {
        (lineupKind, this.position) = (kind, position);
        Object.Active = true;
        FormationSlotList.SetData(kind, LineupManager.Instance.GetUseFormationSlot(kind));
        ShowEnemies();
        UpdateGrid();
    }

    /// <summary>Repeats a demonstration of how to move a hero, until the player has moved one.</summary>
    public void AskForMove()
    {
        HasMoved = false;
        Start(ShowMove());
    }

    public void MarkMoved() => HasMoved = true;

    /// <summary>Marks the hero at a lineup position as selected.</summary>
    public void Select(int position)
    {
        this.position = position;
        UpdateGrid();
    }

    /// <summary>Returns the lineup position of the hero at a point of the screen; null if there is none.</summary>
    public int? PositionAt(Vector2 point) => PositionAt(CellAt(point)) is >= 0 and var position ? position : null;

    /// <summary>Redraws the board after an answer of the server or a change of the lineup.</summary>
    public void UpdateGrid()
    {
        if (!Object.Active) return;
        waiting.Clear();
        if (dragged == null) DragHero.Object.Active = false;
        FormationSlotList.Refresh();
        Refresh();
        SlideHeroes();
    }

    public void OnClickFormationSlotUse() =>
        LineupManager.Instance.FormationSlotUse(lineupKind, SelectedFormationSlotIndex, WhileAlive(() =>
        {
            UpdateGrid();
            OnChangeFormationSlotUseEvent();
        }));

    protected override void OnCreate()
    {
        FormationSlotList.Chosen = _ => OnHeroSelectEvent(0);
        var touch = GridPanel.Object.GetOrAdd<LineupDrag>();
        touch.OnClickAction = OnClickGrid;
        touch.OnDragStartAction = OnDragStart;
        touch.OnDragAction = OnDrag;
        touch.OnDragEndAction = OnDragEnd;
    }

    protected override void OnHide()
    {
        StopDrag();
        waiting.Clear();
        dropped = default;
        shownSlot = -1;
        Stick.Active = false;
    }

    static int CellOf(SceneObject? under) => under.OrNull()?.GetAbove<FormationGrid>()?.Index ?? -1;

    /// <summary>
    /// Returns the cell at a position of the finger; -1 if there is none. The faces of heroes don't count, because they
    /// reach up into other cells.
    /// </summary>
    int CellAt(Vector2 finger)
    {
        var cells = GridPanel.Object.Children;
        for (int i = 0; i < cells.Count; i++)
            if (cells[i].Get<Rect>()!.ScreenBox().Inset(-CellGap / 2).Contains(finger)) return i;
        return -1;
    }

    /// <summary>Returns the lineup position of the hero in a cell; -1 if there is none.</summary>
    int PositionAt(int cell)
    {
        if (cell < 0 || (HasSuperMonster && cell == PlayerLimits.SuperMonsterCell)) return -1;
        int position = Array.IndexOf(LineupManager.Instance.GetFormation(lineupKind, SelectedFormationSlotIndex), cell);
        return position >= 0 && HeroAt(position) != null ? position : -1;
    }

    HeroData? HeroAt(int position) =>
        position < 0 ? null : LineupManager.Instance.GetLineup(lineupKind, SelectedFormationSlotIndex, position);

    void OnClickGrid(SceneObject? under)
    {
        if (PositionAt(CellOf(under)) is >= 0 and var at) OnHeroSelectEvent(at);
    }

    void OnDragStart(SceneObject? under)
    {
        int cell = CellOf(under), at = PositionAt(cell);
        if (at < 0) return;
        dragged = HeroAt(at)!;
        focused = cell; // Until the finger moves, even if it holds him by his head, which is above another cell.
        DragHero.SetData(dragged);
        DragHero.Object.Active = true;
        DragHero.Object.Transform.Position = new(Interface.Pointer.At, 0);
        OnHeroSelectEvent(at);
    }

    void OnDrag(Vector2 finger)
    {
        if (dragged == null) return;
        DragHero.Object.Transform.Position = new(finger, 0);
        int cell = CellAt(finger);
        if (cell == focused) return;
        focused = cell;
        Refresh();
    }

    void OnDragEnd()
    {
        if (dragged == null) return;
        // An answer of the server may have moved him meanwhile.
        int at = LineupManager.Instance.GetLineupIndex(lineupKind, SelectedFormationSlotIndex, dragged.ID);
        int to = focused;
        dropped = (dragged, Interface.Pointer.At);
        StopDrag();
        if (at >= 0) Drop(at, to);
        Refresh();
        if (waiting.Count == 0) SlideHeroes();
        else DragHero.Object.Active = true; // He stays where he was dropped until the server answers.
    }

    /// <summary>Lets heroes who have been moved or dropped slide to their cells.</summary>
    void SlideHeroes()
    {
        var before = shownSlot == SelectedFormationSlotIndex ? shown : [];
        (shown, shownSlot) = ([], SelectedFormationSlotIndex);
        var cells = GridPanel.Object.Children;
        for (int cell = 0; cell < PlayerLimits.BoardCells; cell++)
        {
            if (HeroAt(PositionAt(cell)) is not { } hero) continue;
            var from = CenterOf(before.GetValueOrDefault(hero.ID, cell));
            if (hero == dropped.Hero) from = dropped.At;
            if (from != CenterOf(cell))
                SlideIn.PlayFrom(cells[cell].Get<FormationGrid>()!.Hero, from - CenterOf(cell));
            shown[hero.ID] = cell;
        }
        dropped = default;

        Vector2 CenterOf(int cell) => cells[cell].Get<Rect>()!.ScreenBox().Center;
    }

    void StopDrag()
    {
        (dragged, focused) = (null, -1);
        DragHero.Object.Active = false;
    }

    void Drop(int at, int to)
    {
        int from = LineupManager.Instance.GetFormation(lineupKind, SelectedFormationSlotIndex)[at];
        if (to < 0 || to == from || (HasSuperMonster && to == PlayerLimits.SuperMonsterCell)) return;
        waiting.Add(from);
        if (PositionAt(to) is >= 0 and var other) OnChangeFormationEvent(at, other);
        else OnMoveFormationEvent(at, to);
    }

    /// <summary>Shows how the hero with the most health who is not in front is moved to the front.</summary>
    IEnumerator<Wait> ShowMove()
    {
        var cells = GridPanel.Object.Children;
        while (!HasMoved)
        {
            var places = LineupManager.Instance.GetFormation(lineupKind, SelectedFormationSlotIndex);
            var all = Enumerable.Range(0, PlayerLimits.BoardCells);
            int from = all.MaxBy(cell => HealthAt(cell) * (IsInFront(cell) ? 0.01f : 1));
            int to = all.Where(cell => IsInFront(cell) && !places.Contains(cell)).MinBy(cell => Math.Abs(cell - from));
            for (float t = 0; t < 1 + ShownAgainAfter / ShownIn && !HasMoved; t += Clock.Delta / ShownIn)
            {
                Stick.Active = dragged == null; // Hidden while the player drags a hero himself.
                Stick.Transform.Position = Vector3.Lerp(cells[from].Transform.Position, cells[to].Transform.Position,
                    Ease.Soft.At(MathF.Min(1, t)));
                yield return Wait.Frame;
            }
        }
        Stick.Active = false;

        float HealthAt(int cell) => HeroAt(PositionAt(cell))?.Hp ?? 0;
        static bool IsInFront(int cell) => cell % Columns == 0;
    }

    void Refresh()
    {
        // Disabled if this lineup is in use already.
        FormationSlotUse.Usable = SelectedFormationSlotIndex != LineupManager.Instance.GetUseFormationSlot(lineupKind);
        GridPanel.Show(Enumerable.Range(0, PlayerLimits.BoardCells).ToArray(), DrawCell);
    }

    void DrawCell(SceneObject cell, int number)
    {
        var grid = cell.Get<FormationGrid>()!;
        grid.Index = number;
        if (HasSuperMonster && number == PlayerLimits.SuperMonsterCell)
        {
            grid.SetData(FormationGrid.State.Unselectable, StageUnitScript.GET(UserRecord.Instance.SummonID), null,
                isPale: false);
            return;
        }
        int at = PositionAt(number);
        var hero = at >= 0 ? HeroAt(at) : null;
        FormationGrid.State state;
        if (hero != null) state = at == position ? FormationGrid.State.HeroSelect : FormationGrid.State.Hero;
        else state = number == focused ? FormationGrid.State.Focus : FormationGrid.State.Normal;
        bool isPale = waiting.Contains(number) || (hero != null && hero == dragged);
        grid.SetData(state, hero?.UNIT_SCRIPT, hero?.GetFace(), isPale);
    }

    /// <summary>Shows the enemies of a stage. In other modes they are not known beforehand.</summary>
    void ShowEnemies()
    {
        bool isStage = lineupKind == LineupManager.KIND.WORLD && !GameMaster.Instance.IsTombstone;
        string?[] faces = [];
        if (isStage && GameMaster.Instance.GetSelectedStageData() is { } stage)
        {
            string? boss = StageUnitScript.GET(stage.BossName)?.template;
            faces = [boss, .. HeroLineupController.GetWorldEnemys(stage).Where(face => face != boss)];
        }
        for (int i = 0; i < EnemyCount; i++)
            Enemies.Children[i].Get<Portrait>()!.Figure = faces.ElementAtOrDefault(i) ?? "";
    }
}
