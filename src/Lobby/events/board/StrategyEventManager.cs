namespace Fablemarch.Lobby;

/// <summary>Page that leads to the reviews of other players.</summary>
public sealed class StrategyEventManager : EventPage
{
    public void OnClickButton()
    {
        Object.GetAbove<EventPopupManager>()!.Leave();
        UIViewManager.Instance.GoView(View.book);
    }
}
