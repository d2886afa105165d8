namespace Fablemarch.Rules;

/// <summary>What would spoil a fight on a map of the world, and by whom.</summary>
/// <param name="Unit">The place in the list of all units; -1 when nobody stands wrong.</param>
/// <param name="Number">The section or wave that it is about, or the other unit on that spot.</param>
public readonly record struct MapFlaw(MapFlaw.Kinds Kind, int Unit, int Number)
{
    /// <summary>Nearer than this, in both directions, two stand on one spot.</summary>
    public const float Apart = 1.2f;

    /// <summary>Who climbs down a vine stands where it hangs.</summary>
    const int ByVine = 5;

    public enum Kinds { Outside, Crowded, NeverStarts, TooLong, Nobody }

    /// <param name="Wave">Counted from 0.</param>
    /// <param name="Entrance">How it comes: the DK of a map.</param>
    public readonly record struct Stand(int Section, int Wave, float X, float Z, int Entrance);

    /// <param name="waves">How many sections or waves the map counts.</param>
    /// <param name="isWaves">Whether they come wave by wave to one place.</param>
    public static IEnumerable<MapFlaw> Find(IReadOnlyList<Stand> units, int first, int last, int waves, bool isWaves)
    {
        if (units.Count == 0) yield break;
        for (int i = 0; i < units.Count; i++)
        {
            var unit = units[i];
            if (!StageField.Holds(unit.X - StageField.Length * (first + unit.Section - 2), unit.Z, StageField.Length))
                yield return new(Kinds.Outside, i, unit.Section);
            for (int j = 0; j < i; j++)
                if (units[j] is var other && other.Section == unit.Section && other.Wave == unit.Wave && unit.Entrance != ByVine
                    && MathF.Abs(unit.X - other.X) < Apart && MathF.Abs(unit.Z - other.Z) < Apart) yield return new(Kinds.Crowded, i, j);
        }

        int NumberOf(Stand unit) => isWaves ? unit.Wave + 1 : unit.Section;
        int end = units.Max(NumberOf), started = isWaves ? waves - 1 : last - first + 1;
        if (end > started) yield return new(Kinds.NeverStarts, -1, started);
        if (last > StageField.Sections) yield return new(Kinds.TooLong, -1, StageField.Sections);
        for (int number = 1; number < end; number++)
            if (units.All(unit => NumberOf(unit) != number)) yield return new(Kinds.Nobody, -1, number);
    }
}
