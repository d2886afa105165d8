namespace Fablemarch.Lobby;

/// <summary>Somebody explains this place when a player first sees it.</summary>
public sealed class FirstVisitTutorial : Component
{
    public TutorialScript.SORT Tutorial { get; set; }

    protected override void OnShow() => TutorialManager.Instance.Want(Tutorial);
}
