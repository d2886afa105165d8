/*
 * Builds the formation board in 3D with five heroes on a diagonal and opens the details of the
 * middle one. Tiles hang below two nested panels, one for turning and one for tilting, which
 * FormationModel moves. A transparent image in the interface takes the touches and holds that
 * model. Stand puts a hero on a tile with his card on the screen, and ShowMore expands the card
 * when a tile is tapped.
 */
namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the three-dimensional formation board. No screen of the game uses this board at
/// present.
/// </summary>
public sealed class FormationExhibit : Exhibit
{
    const int Columns = 5;

    public override string About =>
        "the formation board with five heroes: tap a tile for the hero's card, and again for all details; view=top";

    public override float Moment => 2;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptManager.LoadAllScripts(true);
        bool isTop = settings.Text("view") == "top";
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(0, 0.4f, -13);
        var turning = new SceneObject("PanelY");
        turning.Transform.LocalScale = new(1 / 72f); // The board counts in units of the interface.
        var tilting = new SceneObject("PanelX", turning);
        var tiles = new SceneObject("TilePanel", tilting);
        // Lays the cells out in rows of five around the centre. Column 0 is at x = 2 and column 4
        // at x = -2; the whole-number divisions keep the tiles on whole positions.
        for (int i = 0; i < PlayerLimits.BoardCells; i++)
        {
            var tile = new SceneObject($"{i}", tiles);
            tile.Transform.LocalPosition =
                new(Columns / 2 - i % Columns, 0, PlayerLimits.BoardCells / Columns / 2 - i / Columns);
            tile.Add<Figure>().Model = loop.Assets.Load<Model>("tile");
        }

        var screen = new SceneObject("Screen").Add<Canvas>().Object;
        var glass = new SceneObject("Board", screen); // Receives the touches for the 3D board behind the interface.
        glass.Add<Rect>().AnchorTo(Anchor.Center, Vector2.Zero, new(3000, 720));
        glass.Add<Image>().Color = Color.None;
        var board = glass.Add<FormationModel>();
        // The three panels are assigned before OnDefaultView, which sets the first view of the
        // board.
        board.PanelX = tilting;
        board.PanelY = turning;
        board.TilePanel = tiles;
        board.OnDefaultView();

        var heroes = StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO).Take(Columns).ToArray();
        // Steps of 6 on a board of 5 columns move one row and one column at a time: tiles 5, 11,
        // 17, 23 and 29. The board therefore needs at least 30 cells. The last value alternates
        // between 49 and 50.
        foreach (var (i, unit) in heroes.Index())
            Stand(loop, tiles.Children[5 + i * 6], screen, new HeroData(unit.id, 50, 49 + i % 2));
        if (isTop) board.TopView();
        FormationModel.OnClickGridAction += (tile, _) => ShowMore(tile);
        // Waits a second, then places the cards for the chosen view and opens the third hero's,
        // whose tile is 5 + 2 * 6 = 17.
        board.After(1, () =>
        {
            foreach (var tile in tiles.Children)
                if (tile.GetBelow<LineupHeroInfo>() is { } info) info.UpdatePosition(isTop);
            ShowMore(tiles.Children[17]);
        });
    }

    /// <summary>
    /// The figure becomes a child of its tile, which is how ShowMore finds it, but the card is
    /// copied below the screen, since it belongs to the interface.
    /// </summary>
    static void Stand(Loop loop, SceneObject tile, SceneObject screen, HeroData hero)
    {
        var figure = new SceneObject(hero.GetFace(), tile);
        figure.Transform.LocalEuler = new(0, 180, 0);
        figure.Transform.LocalScale = new(0.6f);
        figure.Add<Figure>().Model = loop.Assets.Load<Model>(hero.GetFace());
        figure.Add<ClipPlayer>().Play("idle");
        figure.Add<LineupHeroInfo>()
            .SetData(hero, LineupManager.KIND.WORLD, Resources.Load<SceneObject>("lobby/march/herocard")!.Copy(screen));
    }

    static void ShowMore(SceneObject tile)
    {
        // A tile without a hero has no such component, so tapping it does nothing.
        if (tile.GetBelow<LineupHeroInfo>() is { } info) info.ViewChange(isFull: true);
    }
}
