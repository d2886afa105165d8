namespace Fablemarch.Rules;

/// <summary>
/// Sources from which an item, mod or spray can be won, read from seven cells of its table row. Cells for stages,
/// monsters and ranks can contain several values, separated by ';'.
/// </summary>
public sealed class DropSources
{
    /// <summary>Value of a cell that stands for every stage, every monster or every kind of ball.</summary>
    public const int Everywhere = 9999;

    const int MaxSources = 5; // A mod, item or spray that has more sources is refused as a mistake in the table.

    public DropSources(int ball, string stages, int league, int defence, string summon, string conquest, int research)
    {
        Ball = ball;
        Stages = stages.Split(';');
        League = league;
        Defence = defence;
        Research = research;
        (Summon, SummonRanks) = WithRanks(summon);
        (Conquest, ConquestRanks) = WithRanks(conquest);
    }

    /// <param name="row">A row of the table "item", "mod" or "spray".</param>
    public DropSources(TableReader row)
        : this(row.Int("drop_ball"), row.Text("drop_stages"), row.Int("drop_league"), row.Int("drop_defence"),
            row.Text("drop_summon"), row.Text("drop_conquest"), row.Int("drop_research"))
    {
    }

    public int Ball { get; }

    /// <summary>Ids of the world stages that can drop the equipment; "0" for none.</summary>
    public string[] Stages { get; }

    public int League { get; }
    public int Defence { get; }
    public int Summon { get; }
    public string[] SummonRanks { get; }
    public int Conquest { get; }
    public string[] ConquestRanks { get; }
    public int Research { get; }

    public bool IsInWorld => Stages.Any(stage => stage != "0");

    /// <summary>
    /// Whether the equipment can be won in the world, the league, a defence before round 50, or from a super monster up
    /// to rank B.
    /// </summary>
    public bool IsInBattles
    {
        get
        {
            if (IsInWorld || League > 0 || Defence is > 0 and < 50 || Summon == Everywhere) return true;
            return Summon > 0 && SummonRanks.Any(rank => rank is "E" or "D" or "C" or "B");
        }
    }

    public bool IsAtStage(int id)
    {
        return Stages.Any(IsThis);

        bool IsThis(string stage) => stage != "0" && Cell.ToInt(stage) is var at && (at == id || at == Everywhere);
    }

    /// <summary>
    /// Checks the cells. Returns the reason why their combination is invalid, or null if it is valid.
    /// </summary>
    /// <param name="inTombs">Whether it can also be won at tombstones.</param>
    public string? Fault(bool inTombs, Func<int, bool> isStage, Func<int, bool> isUnit)
    {
        foreach (string stage in Stages)
            if (stage != "0" && Cell.ToInt(stage) is not Everywhere and var id && !isStage(id))
                return $"there is no stage {stage}";
        if (Summon is > 0 and not Everywhere && !isUnit(Summon)) return $"there is no colossal {Summon}";
        bool[] places = [inTombs, Ball > 0, Stages[0] != "0", League > 0, Defence > 0, Summon > 0, Research > 0];
        return places.Count(place => place) > MaxSources ? $"found in more than {MaxSources} places" : null;
    }

    /// <summary>Reads a cell with an ID and the ranks of difficulty.</summary>
    static (int Id, string[] Ranks) WithRanks(string cell)
    {
        string[] parts = cell.Split(';');
        return (Cell.ToInt(parts[0]), parts[1..]);
    }
}
