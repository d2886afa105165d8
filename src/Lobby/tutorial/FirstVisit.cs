namespace Fablemarch.Lobby;

/// <summary>Somebody explains this place when a player first sees it.</summary>
public sealed class FirstVisit : Component
{
    public TutorialScript.SORT Lesson { get; set; }

    protected override void OnShow() => LobbyCalls.WantTutorial(Lesson);
}
