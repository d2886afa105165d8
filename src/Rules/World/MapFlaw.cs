namespace Fablemarch.Rules;

/// <summary>
/// Error in the map file of a world stage that would spoil its battle, such as two units in the same place.
/// </summary>
/// <param name="Unit">Index in the list of all units, or -1 if the mistake isn't about one unit.</param>
/// <param name="Number">Number of the section or wave, or index of the other unit in the same place.</param>
public readonly record struct MapFlaw(MapFlaw.Kinds Kind, int Unit, int Number)
{
    /// <summary>
    /// Smallest allowed distance between two units. They are in the same place if both coordinates differ by less.
    /// </summary>
    public const float LeastDistance = 1.2f;

    /// <summary>Number of the entrance in which units climb down a vine. Several units can use the same vine.</summary>
    const int ByVine = 5;

    public enum Kinds { Outside, Crowded, NeverStarts, TooLong, Nobody }

    /// <summary>The place of a unit on a map.</summary>
    /// <param name="Wave">From 0.</param>
    /// <param name="Entrance">How the unit enters: the DK value of the map.</param>
    public readonly record struct Stand(int Section, int Wave, float X, float Z, int Entrance);

    /// <summary>Finds all errors in the placement of a map's units.</summary>
    /// <param name="waves">Number of sections or waves that the map declares.</param>
    /// <param name="isWaves">Whether units come in waves to one place.</param>
    public static IEnumerable<MapFlaw> Find(IReadOnlyList<Stand> units, int first, int last, int waves, bool isWaves)
    {
        if (units.Count == 0) yield break;
        for (int i = 0; i < units.Count; i++)
        {
            var unit = units[i];
            float x = unit.X - StageField.Length * (first + unit.Section - 2); // From the left edge of its section.
            if (!StageField.Contains(x, unit.Z, StageField.Length)) yield return new(Kinds.Outside, i, unit.Section);
            for (int j = 0; j < i; j++)
                if (AreCrowded(unit, units[j])) yield return new(Kinds.Crowded, i, j);
        }

        int NumberOf(Stand unit) => isWaves ? unit.Wave + 1 : unit.Section;
        int end = units.Max(NumberOf), started = isWaves ? waves - 1 : last - first + 1;
        if (end > started) yield return new(Kinds.NeverStarts, -1, started);
        if (last > StageField.Sections) yield return new(Kinds.TooLong, -1, StageField.Sections);
        for (int number = 1; number < end; number++)
            if (units.All(unit => NumberOf(unit) != number)) yield return new(Kinds.Nobody, -1, number);
    }

    static bool AreCrowded(Stand unit, Stand other)
    {
        if (other.Section != unit.Section || other.Wave != unit.Wave || unit.Entrance == ByVine) return false;
        return MathF.Abs(unit.X - other.X) < LeastDistance && MathF.Abs(unit.Z - other.Z) < LeastDistance;
    }
}
