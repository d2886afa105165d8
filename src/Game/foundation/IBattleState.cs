namespace Fablemarch.Game;

/// <summary>What this project asks of the battle project, which implements it once. <see cref="GameStartup"/> sets it.</summary>
public interface IBattleState
{
    static IBattleState Current { get; internal set; } = null!;

    /// <summary>Whether the lobby is loaded, and no battle.</summary>
    bool IsLobby { get; }

    /// <summary>Whether the player has chosen a tombstone battle. It uses the lineup of the world stages.</summary>
    bool IsTombstoneSelected { get; }

    /// <summary>Whether battles go on behind a dark and silent screen.</summary>
    bool IsPowerSaving { get; }

    /// <summary>Name of the music that belongs to the loaded scene.</summary>
    string Music { get; }

    /// <summary>Fades out the sounds that loop in a battle.</summary>
    /// <param name="fadeOut">Called with each of them.</param>
    void EndLoopingSounds(Action<SoundChannel> fadeOut);

    /// <summary>Whether the running battle has a unit that the card can be used on.</summary>
    bool HasTarget(DefenceBuffScript card);
}
