namespace Fablemarch.Lobby;

/// <summary>The way to what other marchers have written.</summary>
public sealed class StrategyEventManager : EventPage
{
    public void OnClickButton()
    {
        Object.GetAbove<EventPopupManager>()!.Leave();
        UIViewManager.Instance.GoView(View.book);
    }
}
