namespace Fablemarch.Rules;

/// <summary>A formation in one number, where there is room for no more: its five cells are the digits of it.</summary>
public static class FormationCode
{
    const int Cells = 35, Slots = 5;

    public static int Of(ReadOnlySpan<int> cells)
    {
        int number = 0;
        foreach (int cell in cells) number = number * Cells + cell;
        return number;
    }

    /// <param name="number">0 for the one in which everybody begins.</param>
    public static int[] CellsOf(int number)
    {
        if (number <= 0) return [.. LoginLineupInfo.FirstFormation.Split(',').Select(int.Parse)];
        int[] cells = new int[Slots];
        for (int i = Slots - 1; i >= 0; i--, number /= Cells) cells[i] = number % Cells;
        return cells;
    }
}
