using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Page of an event, with its rules, the player's progress and the rewards.</summary>
public abstract class EventPage : Screen
{
    /// <summary>
    /// Numbers of the letters that this page has shown. If the player takes two rewards within a second, their letters
    /// have the same time.
    /// </summary>
    readonly HashSet<long> shown = [];

    public EVENT_KIND kind { get; set; }

    public required Label eventPeriodText { get; set; }

    /// <summary>Updates the page when it is opened. Subclasses also request data from the server here.</summary>
    protected virtual void SetEnableData() { }

    protected override void OnShow() => SetEnableData();

    protected override void OnFrame()
    {
        double left = EventRecord.Instance.TimeLeft(kind);
        if (left >= 0) eventPeriodText.Text = UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false);
        else EventPopupManager.RefreshUI();
    }

    /// <summary>Whether a player is signed in. Development scenes show event pages without one.</summary>
    protected static bool IsSignedIn => UserData.Instance.Nickname is { Length: > 0 };

    /// <summary>
    /// Shows the mails that have just arrived with the event's rewards, so that the player can take them at once.
    /// </summary>
    protected void PopupRewardMessage() => MessageList.Request(0, WhileAlive((MessageList reply) =>
    {
        var page = reply.message_list ?? [];
        var fresh = page.TakeWhile(letter => letter.send_date == page[0].send_date).ToArray();
        if (fresh.Length > 0) ShowLetter([.. fresh.Where(letter => shown.Add(letter.seq))], 0);
        else PopupMessage.MSG(null, "", Lang.MSG("CHECK_MESSAGE_REWARD"), true, null);
    }));

    void ShowLetter(MessageData[] letters, int now)
    {
        if (now == letters.Length) return;
        var letter = letters[now] with { sender = Lang.MSG($"Place{letters[now].Place}"),
            contents = Lang.MSG("EVENT_REWARD_HERE") };
        PopupMessageGM.SHOW(null, letter, true,
            () => MessageRecv.Request(letters[now], WhileAlive((MessageRecv reply) =>
            {
                if (!reply.IsSucceed()) return; // The reward stays in the mail.
                SoundManager.instance.PlayUISound(SoundManager.UISound.reward_get);
                After(MessageRecv.NextLetterDelay, () => ShowLetter(letters, now + 1));
            })), true);
    }
}
