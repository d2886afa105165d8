namespace Fablemarch.Game;

/// <summary>What the lower projects ask of the tutorial. The lobby project implements it once, and <see cref="GameStartup"/> sets it.</summary>
public interface ITutorial
{
    static ITutorial Current { get; set; } = null!;

    /// <summary>Whether a row of the tutorial is shown, or waits for a battle or a choice.</summary>
    bool IsPlaying { get; }

    /// <summary>Whether a row of the tutorial is shown.</summary>
    bool IsShown { get; }

    /// <summary>Whether a row waits for a battle or a choice.</summary>
    bool IsPaused { get; }

    /// <summary>Whether a row is to be played as soon as the lobby is shown.</summary>
    bool IsDue { get; }

    /// <summary>Number of the row that waits for a battle; 0 for none.</summary>
    int PausedRow { get; }

    /// <summary>How much of the player's sync may be seen: 0 hides it, 1 and 2 show the first two steps, any other number the true one.</summary>
    int SyncStep { get; }

    /// <summary>Whether the player has completed the tutorial. True for all before anybody has signed in.</summary>
    bool IsComplete(TutorialScript.SORT sort);

    /// <summary>Uses the back key as a touch. False where the tutorial waits for something else.</summary>
    bool HandleBack();
}
