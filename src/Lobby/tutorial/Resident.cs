namespace Fablemarch.Lobby;

/// <summary>Whoever lives in a screen steps out of it while he explains something himself: nobody is seen twice.</summary>
public sealed class Resident : Component
{
    protected override void OnFrame() => Object.GetOrAdd<Group>().Alpha = TutorialManager.Instance.Shows(Object.Get<Portrait>()!.Figure) ? 0 : 1;
}
