namespace Fablemarch.Lobby;

/// <summary>Starts a tutorial when the player sees this object for the first time.</summary>
public sealed class FirstVisitTutorial : Component
{
    public TutorialScript.SORT Tutorial { get; set; }

    protected override void OnShow() => TutorialManager.Instance.Want(Tutorial);
}
