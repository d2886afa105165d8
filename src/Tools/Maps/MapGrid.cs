using BATTLE_TYPE = Fablemarch.Tools.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Tools;

/// <summary>
/// Grid of cells over the ground of a map: the battlefield and a margin around it. Each cell has the size 1, and
/// fighters stand in the middle of cells.
/// </summary>
/// <param name="Section">Section of a stage that it covers, from 1.</param>
public sealed record MapGrid(BATTLE_TYPE Kind, int Section = 1)
{
    const int Margin = 20; // Number of additional cells on each side of the battlefield.

    public (int Wide, int Deep) Field => Kind switch
    {
        BATTLE_TYPE.WORLD => (24, 15),
        BATTLE_TYPE.LEAGUE => (24, 29),
        BATTLE_TYPE.SUMMON or BATTLE_TYPE.DEFENCE => (40, 40),
        BATTLE_TYPE.FORMATION => (5, 9),
        _ => (0, 0),
    };

    public int Columns => Kind == BATTLE_TYPE.FORMATION ? 5 : Field.Wide + 2 * Margin;

    public int Rows => Kind == BATTLE_TYPE.FORMATION ? 9 : Field.Deep + 2 * Margin;

    public int Count => Columns * Rows;

    /// <summary>The corner of the battlefield with the lowest x and z.</summary>
    public Vector2 Corner => Kind switch
    {
        BATTLE_TYPE.LEAGUE => new(-12, -14.5f),
        BATTLE_TYPE.SUMMON or BATTLE_TYPE.DEFENCE => new(-18, -17),
        _ => new(Field.Wide * (Section - 1), 0),
    };

    Vector2 Origin => Kind == BATTLE_TYPE.FORMATION ? Corner : Corner - new Vector2(Margin);

    /// <summary>Returns the middle of a cell, as x and z.</summary>
    public Vector2 PlaceOf(int cell) => Origin + new Vector2(cell % Columns, cell / Columns);

    /// <summary>Returns the cell at a position; -1 outside the grid.</summary>
    public int CellAt(float x, float z)
    {
        var at = new Vector2(x, z) - Origin;
        int column = (int)MathF.Floor(at.X + 0.5f), row = (int)MathF.Floor(at.Y + 0.5f);
        bool isInside = column >= 0 && row >= 0 && column < Columns && row < Rows;
        return isInside ? row * Columns + column : -1;
    }
}
