namespace Fablemarch.Lobby;

/// <summary>Where a button of the square leads.</summary>
/// <param name="IsThere">Else the button is hidden.</param>
/// <param name="Lesson">Until the player has it behind him the door is locked.</param>
/// <param name="Guide">The lesson that tells whoever rattles at the lock what he needs.</param>
/// <param name="Tale">The one that opens it.</param>
public sealed record Door(Func<bool> IsThere, Action Open, TutorialScript.SORT Lesson = TutorialScript.SORT.NONE,
    TutorialScript.SORT Guide = TutorialScript.SORT.NONE, int Tale = 0)
{
    public bool IsLocked => Lesson != TutorialScript.SORT.NONE && !Upstairs.IsTutorialComplete(Lesson);
}
