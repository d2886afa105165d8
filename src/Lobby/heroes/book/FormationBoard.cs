namespace Fablemarch.Lobby;

/// <summary>How five stand, seen from above; who stands at the right is met first. Small it has pawns, large their faces.</summary>
public sealed class FormationBoard : Component
{
    const int Columns = 5, All = 35;

    public required SceneObject Cells { get; set; }

    /// <summary>The way from one place to the next.</summary>
    public Vector2 Step { get; set; }

    /// <summary>The places themselves, where they are not painted on the board; the first is the pattern.</summary>
    public SceneObject? Tiles { get; set; }

    /// <summary>Somebody was touched: his slot.</summary>
    [NotCopied]
    public Action<int> Tapped { get; set; } = delegate { };

    protected override void OnCreate()
    {
        if (Tiles == null) return;
        while (Tiles.Children.Count < All) Tiles.Children[0].Copy(Tiles);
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
