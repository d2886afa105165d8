namespace Fablemarch.Lobby;

/// <summary>
/// The board on which the five are set up, as it will be in battle. It changes nothing itself: it tells what the player wants, and
/// always shows what the server has agreed to.
/// </summary>
public sealed class FormationPanel : Screen
{
    const int Cells = 35, Columns = 5, Foes = 3;

    /// <summary>For a finger that shows how it is done, from one cell to the other, and before it shows that again.</summary>
    const float ShownIn = 1.1f, ShownAgainAfter = 0.7f;

    /// <summary>The middle of the board belongs to the colossal that goes along.</summary>
    const int ColossalCell = 17;

    LineupManager.KIND lineupKind;
    int position;
    int dragged = -1, focused = -1;

    /// <summary>From where somebody has been carried away, until the server agrees.</summary>
    readonly HashSet<int> waiting = [];

    /// <summary>With his place in the lineup.</summary>
    public Action<int> OnHeroSelectEvent { get; set; } = _ => { };

    /// <summary>With his place in the lineup, and the cell.</summary>
    public Action<int, int> OnMoveFormationEvent { get; set; } = (_, _) => { };

    /// <summary>With the places in the lineup of the two who change.</summary>
    public Action<int, int> OnChangeFormationEvent { get; set; } = (_, _) => { };

    /// <summary>Another lineup goes to battle.</summary>
    public Action OnChangeFormationSlotUseEvent { get; set; } = () => { };

    public required LineupSlots FormationSlotList { get; set; }
    public required Layout GridPanel { get; set; }
    public required HeroFace DragHero { get; set; }
    public required SceneObject Enemies { get; set; }
    public required Button FormationSlotUse { get; set; }

    /// <summary>It carries somebody over the board, as the player's finger will.</summary>
    public required SceneObject Stick { get; set; }

    /// <summary>The server has agreed that somebody stands elsewhere since the player was asked to move him.</summary>
    public bool HasMoved { get; private set; }

    /// <summary>Which lineup is on the board; the one that goes to battle may be another.</summary>
    public int SelectedFormationSlotIndex => FormationSlotList.Shown;

    bool HasColossal => lineupKind == LineupManager.KIND.SUMMON;

    /// <param name="position">Who is marked.</param>
    public void SetData(LineupManager.KIND kind, int position)
    {
        (lineupKind, this.position) = (kind, position);
        Object.Active = true;
        FormationSlotList.SetData(kind, LineupManager.Instance.GetUseFormationSlot(kind));
        ShowEnemies();
        UpdateGrid();
    }

    /// <summary>Shows how somebody is moved, until the player has done it.</summary>
    public void AskForMove()
    {
        HasMoved = false;
        Start(ShowMove());
    }

    public void TellMoved() => HasMoved = true;

    /// <summary>Marks somebody else.</summary>
    public void Select(int position)
    {
        this.position = position;
        UpdateGrid();
    }

    /// <summary>The server has answered, or somebody was put into another place: the board shows what holds now.</summary>
    public void UpdateGrid()
    {
        if (!Object.Active) return;
        waiting.Clear();
        FormationSlotList.Draw();
        Draw();
    }

    public void OnClickFormationSlotUse() => LineupManager.Instance.FormationSlotUse(lineupKind, SelectedFormationSlotIndex, WhileAlive(() =>
    {
        UpdateGrid();
        OnChangeFormationSlotUseEvent();
    }));

    protected override void OnCreate()
    {
        FormationSlotList.Chosen = _ =>
        {
            position = 0;
            UpdateGrid();
            OnHeroSelectEvent(0);
        };
        var touch = GridPanel.Object.GetOrAdd<LineupDrag>();
        touch.OnClickAction = OnClickGrid;
        touch.OnDragStartAction = OnDragStart;
        touch.OnDragAction = OnDrag;
        touch.OnDragEndAction = OnDragEnd;
    }

    protected override void OnHide()
    {
        (dragged, focused) = (-1, -1);
        waiting.Clear();
        DragHero.Object.Active = Stick.Active = false;
    }

    static int CellOf(SceneObject? under) => under.OrNull()?.GetAbove<FormationGrid>()?.Index ?? -1;

    /// <summary>The place in the lineup of who stands there; -1 for nobody.</summary>
    int PositionAt(int cell)
    {
        if (cell < 0 || (HasColossal && cell == ColossalCell)) return -1;
        int position = Array.IndexOf(LineupManager.Instance.GetFormation(lineupKind, SelectedFormationSlotIndex), cell);
        return position >= 0 && HeroAt(position) != null ? position : -1;
    }

    HeroData? HeroAt(int position) => position < 0 ? null : LineupManager.Instance.GetLineup(lineupKind, SelectedFormationSlotIndex, position);

    void OnClickGrid(SceneObject? under)
    {
        if (PositionAt(CellOf(under)) is not (>= 0 and var at)) return;
        Select(at);
        OnHeroSelectEvent(at);
    }

    void OnDragStart(SceneObject? under)
    {
        int cell = CellOf(under), at = PositionAt(cell);
        if (at < 0) return;
        (dragged, position) = (cell, at);
        DragHero.SetData(HeroAt(at)!);
        DragHero.Object.Active = true;
        OnDrag(Vector2.Zero, under);
        Draw();
    }

    void OnDrag(Vector2 moved, SceneObject? under)
    {
        if (dragged < 0) return;
        DragHero.Object.Transform.Position = GridPanel.Object.Children[dragged].Transform.Position + new Vector3(moved, 0);
        int cell = CellOf(under);
        if (cell == focused) return;
        focused = cell;
        Draw();
    }

    void OnDragEnd(SceneObject? under)
    {
        if (dragged < 0) return;
        int from = dragged, to = CellOf(under), other = PositionAt(to);
        (dragged, focused) = (-1, -1);
        DragHero.Object.Active = false;
        if (to >= 0 && to != from && !(HasColossal && to == ColossalCell))
        {
            waiting.Add(from);
            if (other >= 0) OnChangeFormationEvent(position, other);
            else OnMoveFormationEvent(position, to);
        }
        Draw();
    }

    /// <summary>The sturdiest who is not there yet goes to the front.</summary>
    IEnumerator<Wait> ShowMove()
    {
        var cells = GridPanel.Object.Children;
        while (!HasMoved)
        {
            var places = LineupManager.Instance.GetFormation(lineupKind, SelectedFormationSlotIndex);
            int from = Enumerable.Range(0, Cells).MaxBy(cell => (HeroAt(PositionAt(cell))?.Hp ?? 0) * (cell % Columns == 0 ? 0.01f : 1));
            int to = Enumerable.Range(0, Cells).Where(cell => cell % Columns == 0 && !places.Contains(cell)).MinBy(cell => Math.Abs(cell - from));
            for (float t = 0; t < 1 + ShownAgainAfter / ShownIn && !HasMoved; t += Clock.Delta / ShownIn)
            {
                Stick.Active = dragged < 0; // His own finger needs no other.
                Stick.Transform.Position = Vector3.Lerp(cells[from].Transform.Position, cells[to].Transform.Position, Ease.Soft.At(MathF.Min(1, t)));
                yield return Wait.Frame;
            }
        }
        Stick.Active = false;
    }

    void Draw()
    {
        FormationSlotUse.Usable = SelectedFormationSlotIndex != LineupManager.Instance.GetUseFormationSlot(lineupKind); // Else they march already.
        GridPanel.Show(Enumerable.Range(0, Cells).ToArray(), DrawCell);
    }

    void DrawCell(SceneObject cell, int number)
    {
        var grid = cell.Get<FormationGrid>()!;
        grid.Index = number;
        // Who is carried goes to the ground under the finger, not to the head that rises before it.
        grid.HeroFaceImage.Object.GetOrAdd<Image>().Touchable = dragged < 0;
        if (HasColossal && number == ColossalCell)
        {
            grid.SetData(FormationGrid.State.Unselectable, StageUnitScript.GET(UserRecord.Instance.SummonID), null, isPale: false);
            return;
        }
        int at = PositionAt(number);
        var hero = at >= 0 ? HeroAt(at) : null;
        var state = hero == null
            ? number == focused ? FormationGrid.State.Focus : FormationGrid.State.Normal
            : at == position ? FormationGrid.State.HeroSelect : FormationGrid.State.Hero;
        grid.SetData(state, hero?.UNIT_SCRIPT, hero?.GetFace(), number == dragged || waiting.Contains(number));
    }

    /// <summary>Whom the five will meet, where that is known before.</summary>
    void ShowEnemies()
    {
        bool isTale = lineupKind == LineupManager.KIND.WORLD && !GameMaster.Instance.IsTombstone;
        string?[] faces = isTale && GameMaster.Instance.GetSelectedStageData() is { } stage && StageUnitScript.GET(stage.BossName)?.template is var boss
            ? [boss, .. HeroLineupController.GetWorldEnemys(stage).Where(face => face != boss)]
            : [];
        for (int i = 0; i < Foes; i++) Enemies.Children[i].Get<Portrait>()!.Figure = faces.ElementAtOrDefault(i) ?? "";
    }
}
