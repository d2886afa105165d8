using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The poster of one event: what counts, how far the player is, and what he gets.</summary>
public abstract class EventPage : Screen
{
    /// <summary>The server takes no two letters in a shorter time.</summary>
    const float Rest = 0.65f;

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

    /// <summary>What the server sends lies in the mailbox. All that has just come is handed over here, so that nobody need go there for it.</summary>
    protected void PopupRewardMessage() => MessageList.Request(0, WhileAlive((MessageList reply) =>
    {
        var page = reply.message_list ?? [];
        var fresh = page.TakeWhile(letter => letter.send_date == page[0].send_date).ToArray();
        if (fresh.Length > 0) HandOver(fresh, 0);
        else PopupMessage.MSG(null, "", Lang.MSG("CHECK_MESSAGE_REWARD"), true, null);
    }));

    void HandOver(MessageData[] letters, int now)
    {
        if (now == letters.Length) return;
        var letter = letters[now] with { sender = Lang.MSG($"Place{letters[now].Place}"), contents = Lang.MSG("CHECK_MESSAGE_REWARD") };
        PopupMessageGM.SHOW(null, letter, true, () => MessageRecv.Request(letters[now], WhileAlive((MessageRecv reply) =>
        {
            if (!reply.IsSucceed()) return; // It waits in the box.
            SoundManager.instance.PlayUISound(SoundManager.UISound.reward_get);
            After(Rest, () => HandOver(letters, now + 1));
        })), true);
    }
}
