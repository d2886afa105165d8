namespace Fablemarch.Lobby;

/// <summary>
/// Title bar of a screen. In the lobby it is hidden, and <see cref="TopPanel"/> shows its title instead.
/// </summary>
public sealed class TitleBar : Component
{
    public required Label Title { get; set; }

    bool IsInLobby => UIViewManager.IsOpen && Object.IsBelow(UIViewManager.Instance.Views);

    protected override void OnCreate()
    {
        if (!IsInLobby) return;
        Object.Get<Image>()!.Enabled = false;
        foreach (var part in Object.Children) part.Active = false;
    }

    protected override void OnShow()
    {
        if (IsInLobby) TopPanel.Instance.Titles.Add(this);
    }

    protected override void OnHide()
    {
        if (TopPanel.IsThere) TopPanel.Instance.Titles.Remove(this);
    }
}
