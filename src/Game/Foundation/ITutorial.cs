namespace Fablemarch.Game;

/// <summary>
/// State of the tutorial, for the projects below the lobby project. The lobby project implements the interface.
/// </summary>
public interface ITutorial
{
    static ITutorial Current { get; set; } = null!;

    /// <summary>
    /// Whether a tutorial is running: a step is shown, or waits for a battle or a choice of the player.
    /// </summary>
    bool IsPlaying { get; }

    /// <summary>Whether a tutorial step is shown.</summary>
    bool IsShown { get; }

    /// <summary>Whether a tutorial step waits for a battle or a choice of the player.</summary>
    bool IsPaused { get; }

    /// <summary>Whether a tutorial step will be played as soon as the lobby is shown.</summary>
    bool IsDue { get; }

    /// <summary>Number of the tutorial step that waits for a battle; 0 for none.</summary>
    int PausedRow { get; }

    /// <summary>
    /// Display of the player's sync (a progress that all heroes share): 0 hides it, 1 and 2 show its first two levels,
    /// other numbers the real value.
    /// </summary>
    int SyncStep { get; }

    /// <summary>Whether the player has completed a tutorial. Always true before the player has signed in.</summary>
    bool IsComplete(TutorialScript.SORT sort);

    /// <summary>
    /// Handles the back key like a tap on the tutorial. Returns false if the current step waits for something else.
    /// </summary>
    bool HandleBack();
}
