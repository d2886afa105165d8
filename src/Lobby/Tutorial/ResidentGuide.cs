namespace Fablemarch.Lobby;

/// <summary>
/// Hides a screen's portrait of a guide while the same guide speaks in a tutorial or on a popup, so that he is never
/// visible twice.
/// </summary>
public sealed class ResidentGuide : Component
{
    protected override void OnFrame()
    {
        string who = Object.Get<Portrait>()!.Figure;
        Object.GetOrAdd<Group>().Alpha =
            TutorialManager.Instance.Shows(who) || (Object.Get<PopupGuide>() == null && PopupGuide.Is(who)) ? 0 : 1;
    }
}
