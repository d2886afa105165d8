using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// The character Joe (players: Captain Saffron) beside the road on the world map. He waits there until the player has
/// talked to him.
/// </summary>
public sealed class JoeOnWorldMap : Screen
{
    const float BurstTime = 0.4f; // Seconds for which an effect is shown before Joe disappears.

    public required SceneObject JoeButton { get; set; }
    public required SceneObject JoeEffect { get; set; }

    public void OnClickJoeButton() => TutorialManager.Instance.Want(SORT.FIRST_JOE);

    public void PlayJoeButtonOff()
    {
        if (JoeButton.Active) Start(Leave());
    }

    protected override void OnShow()
    {
        JoeButton.Active = !TutorialManager.IsComplete(SORT.FIRST_JOE);
        JoeEffect.Active = false;
    }

    IEnumerator<Wait> Leave()
    {
        JoeEffect.Active = true;
        yield return Wait.Seconds(BurstTime);
        JoeButton.Active = JoeEffect.Active = false;
    }
}
