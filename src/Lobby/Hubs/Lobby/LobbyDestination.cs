namespace Fablemarch.Lobby;

/// <summary>Target of a button on the lobby's main screen: what it opens, and what unlocks it.</summary>
/// <param name="IsThere">Whether to show the button.</param>
/// <param name="Tutorial">The button is locked until this tutorial is complete. NONE for a button that is never
/// locked.</param>
/// <param name="Guide">Tutorial that explains to the player why the button is locked.</param>
/// <param name="UnlockStage">ID of the stage that unlocks the button. Its name appears in the explanation.</param>
public sealed record LobbyDestination(Func<bool> IsThere, Action Open,
    TutorialScript.SORT Tutorial = TutorialScript.SORT.NONE, TutorialScript.SORT Guide = TutorialScript.SORT.NONE,
    int UnlockStage = 0)
{
    public bool IsLocked => Tutorial != TutorialScript.SORT.NONE && !TutorialManager.IsComplete(Tutorial);
}
