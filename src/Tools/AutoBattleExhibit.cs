namespace Fablemarch.Tools;

/// <summary>A scene that fights a battle to its end.</summary>
public abstract class AutoBattleExhibit : Exhibit
{
    public override bool IsGame => true;

    /// <summary>Null until the battle is over.</summary>
    public BattleResult? Result { get; protected set; }

    /// <summary>For a defence the last round that was held, for a summon the share of the monster's core that is gone.</summary>
    public float Reached { get; protected set; }
}
