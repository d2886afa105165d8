namespace Fablemarch.Rules;

/// <summary>Encodes a formation (the cells of five heroes) as one number with five digits to the base 35.</summary>
public static class FormationCode
{
    const int Cells = 35; // Number of cells on which a hero can stand.
    const int Slots = 5; // Number of heroes in a formation.

    public static int Encode(ReadOnlySpan<int> cells)
    {
        int number = 0;
        foreach (int cell in cells) number = number * Cells + cell;
        return number;
    }

    /// <summary>Returns the cells of the five heroes.</summary>
    /// <param name="number">0 stands for the formation that every player starts with.</param>
    public static int[] Decode(int number)
    {
        if (number <= 0) return [.. LoginLineupInfo.FirstFormation.Split(',').Select(int.Parse)];
        int[] cells = new int[Slots];
        for (int i = Slots - 1; i >= 0; i--, number /= Cells) cells[i] = number % Cells;
        return cells;
    }
}
