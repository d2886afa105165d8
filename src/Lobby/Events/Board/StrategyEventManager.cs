namespace Fablemarch.Lobby;

/// <summary>
/// Page of the strategy event. Its button opens the hero book, which contains the reviews of other players.
/// </summary>
public sealed class StrategyEventManager : EventPage
{
    public void OnClickButton() =>
        Object.GetAbove<EventPopupManager>()!.Follow(static () => UIViewManager.Instance.GoView(View.book));
}
