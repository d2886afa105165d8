namespace Fablemarch.Lobby;

/// <summary>Where a button of the square leads.</summary>
/// <param name="IsThere">Else the button is hidden.</param>
/// <param name="Tutorial">Until the player has it behind him the door is locked.</param>
/// <param name="Guide">The lesson that tells whoever rattles at the lock what he needs.</param>
/// <param name="UnlockStage">The one that opens it.</param>
public sealed record LobbyDestination(Func<bool> IsThere, Action Open, TutorialScript.SORT Tutorial = TutorialScript.SORT.NONE,
    TutorialScript.SORT Guide = TutorialScript.SORT.NONE, int UnlockStage = 0)
{
    public bool IsLocked => Tutorial != TutorialScript.SORT.NONE && !TutorialManager.IsComplete(Tutorial);
}
