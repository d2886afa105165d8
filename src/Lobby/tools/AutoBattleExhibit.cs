namespace Fablemarch.Lobby;

/// <summary>A scene that fights a battle to its end.</summary>
public abstract class AutoBattleExhibit : Exhibit
{
    public override bool IsGame => true;

    /// <summary>Null until the battle is over.</summary>
    public BattleResult? Result { get; protected set; }

    /// <summary>The last round held, or the share of a colossal's core that is gone.</summary>
    public float Reached { get; protected set; }
}
