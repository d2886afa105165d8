namespace Fablemarch.Lobby;

/// <summary>
/// Diagram of a lineup's formation from above, with the front on the right. Small boards show pawns, large ones the
/// heroes' faces.
/// </summary>
public sealed class FormationBoard : Component
{
    const int Columns = 5; // Number of tiles in each row.
    const int TileCount = 35; // Number of all tiles.

    public required SceneObject Cells { get; set; }

    /// <summary>Distance from one cell to the next.</summary>
    public Vector2 Step { get; set; }

    /// <summary>
    /// Parent of the tiles, if the board's picture doesn't contain them. The first tile is copied for the others.
    /// </summary>
    public SceneObject? Tiles { get; set; }

    /// <summary>Called with the position of a touched hero in the lineup.</summary>
    [NotCopied]
    public Action<int> Tapped { get; set; } = delegate { };

    protected override void OnCreate()
    {
        if (Tiles == null) return;
        while (Tiles.Children.Count < TileCount) Tiles.Children[0].Copy(Tiles);
    }

    public void SetData(int[] cells, HeroData[] heroes)
    {
        for (int i = 0; i < Cells.Children.Count; i++)
        {
            var (piece, slot) = (Cells.Children[i], i);
            piece.Get<Rect>()!.Offset = new Vector2(Columns - 1 - cells[i] % Columns, -(cells[i] / Columns)) * Step;
            piece.Get<Portrait>("Face").OrNull()?.Figure = heroes[i].GetFace();
            piece.Get<Button>().OrNull()?.Tapped = () => Tapped(slot);
        }
    }
}
