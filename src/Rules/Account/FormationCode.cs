namespace Fablemarch.Rules;

/// <summary>Encodes a formation (the cells of five heroes) as one number with five digits to the base 35.</summary>
public static class FormationCode
{
    public static int Encode(ReadOnlySpan<int> cells)
    {
        int number = 0;
        foreach (int cell in cells) number = number * PlayerLimits.BoardCells + cell;
        return number;
    }

    /// <summary>Returns the cells of the five heroes.</summary>
    /// <param name="number">0 stands for the formation that every player starts with.</param>
    public static int[] Decode(int number)
    {
        if (number <= 0) return [.. LoginLineupInfo.FirstFormation.Split(',').Select(int.Parse)];
        int[] cells = new int[PlayerLimits.LineupSize];
        for (int i = PlayerLimits.LineupSize - 1; i >= 0; i--, number /= PlayerLimits.BoardCells)
            cells[i] = number % PlayerLimits.BoardCells;
        return cells;
    }
}
