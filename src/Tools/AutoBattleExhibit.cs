namespace Fablemarch.Tools;

/// <summary>Base class of development scenes that simulate a battle to its end.</summary>
public abstract class AutoBattleExhibit : Exhibit
{
    public override bool IsGame => true;

    /// <summary>Result of the battle. Null until it is over.</summary>
    public BattleResult? Result { get; protected set; }

    /// <summary>
    /// Progress in the battle: for a defence the last round that was held, for a summon the share of the monster's core that is
    /// destroyed.
    /// </summary>
    public float Reached { get; protected set; }
}
