namespace Fablemarch.Lobby;

/// <summary>The poster of one event: what counts, how far the player is, and what he gets.</summary>
public abstract class EventPage : Screen
{
    public EVENT_KIND kind { get; set; }

    public required Label eventPeriodText { get; set; }

    /// <summary>For what only the server knows; the rest a page shows each frame as it is.</summary>
    protected virtual void SetEnableData() { }

    protected override void OnShow() => SetEnableData();

    protected override void OnFrame()
    {
        double left = EventRecord.Instance.TimeLeft(kind);
        if (left >= 0) eventPeriodText.Text = UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false);
        else EventPopupManager.RefreshUI();
    }

    /// <summary>Else there is nobody to ask: pages are also looked at alone.</summary>
    protected static bool IsSignedIn => UserData.Instance.Nickname is { Length: > 0 };

    /// <summary>What the server sends lies in the mailbox.</summary>
    protected static void PopupRewardMessage() => PopupMessage.MSG(null, "", Lang.MSG("CHECK_MESSAGE_REWARD"), true, null);
}
