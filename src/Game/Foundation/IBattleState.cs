namespace Fablemarch.Game;

/// <summary>
/// State of the current battle, as far as this project needs it. The battle project implements the interface.
/// </summary>
public interface IBattleState
{
    static IBattleState Current { get; internal set; } = null!;

    /// <summary>Whether the lobby is loaded, and no battle.</summary>
    bool IsLobby { get; }

    /// <summary>Whether a battle is loaded whose fight isn't over yet.</summary>
    bool IsFighting { get; }

    /// <summary>
    /// Runs an action as soon as the lobby is open: at once, or after the battle. Use it for messages that would cover
    /// a battle.
    /// </summary>
    void RunInLobby(Action tell);

    /// <summary>
    /// Whether the player has chosen a tombstone battle, which is fought against another player's lineup. For such a
    /// battle, the player's own lineup is the one for world stages.
    /// </summary>
    bool IsTombstoneSelected { get; }

    /// <summary>
    /// Whether power saving mode is on, in which a battle continues behind a dark screen without sound.
    /// </summary>
    bool IsPowerSaving { get; }

    /// <summary>Whether a battle is loaded whose fight is over, while its end is still shown.</summary>
    bool IsFightOver { get; }

    /// <summary>Name of the background music for the loaded scene.</summary>
    string Music { get; }

    /// <summary>Fades out all looping sounds of the battle.</summary>
    /// <param name="fadeOut">Called with each of them.</param>
    void EndLoopingSounds(Action<SoundChannel> fadeOut);

    /// <summary>Whether the running battle has a unit to which the card can be applied.</summary>
    bool HasTarget(DefenceBuffScript card);
}
