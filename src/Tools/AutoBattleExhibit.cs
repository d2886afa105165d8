namespace Fablemarch.Tools;

/// <summary>Base class of development scenes that simulate a battle to its end.</summary>
public abstract class AutoBattleExhibit : Exhibit
{
    public override bool IsGame => true;

    /// <summary>Result of the battle. Null until it is over.</summary>
    public BattleResult? Result { get; protected set; }

    /// <summary>
    /// Progress in the battle. For a defence: number of the most recent round that was won. For a summon: destroyed
    /// share of the monster's core, from 0 to 1.
    /// </summary>
    public float Reached { get; protected set; }

    /// <summary>Points with which each round of a defence has ended, in their order.</summary>
    public IReadOnlyList<int> RoundPoints { get; protected set; } = [];

    /// <summary>
    /// Log of each round of a defence that was reported, and the real seconds from the end of loading until then.
    /// </summary>
    public IReadOnlyList<(string Log, double Seconds)> RoundReports { get; protected set; } = [];
}
