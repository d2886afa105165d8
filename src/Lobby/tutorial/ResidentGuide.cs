namespace Fablemarch.Lobby;

/// <summary>Whoever lives in a screen steps out of it while he explains something himself or comes up with a box: nobody is seen twice.</summary>
public sealed class ResidentGuide : Component
{
    protected override void OnFrame()
    {
        string who = Object.Get<Portrait>()!.Figure;
        Object.GetOrAdd<Group>().Alpha = TutorialManager.Instance.Shows(who) || (Object.Get<PopupGuide>() == null && PopupGuide.Is(who)) ? 0 : 1;
    }
}
