using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// List of the player's mails, the newest first. More are loaded when he pulls the list past its end, or when few are
/// left.
/// </summary>
public sealed class MailList : Component
{
    const int VisibleMails = 6; // If no more mails than this are left, the next page is loaded.
    const float HopSeconds = 0.3f; // Seconds until a mail disappears from the list after it was taken.
    const float HopInterval = 0.07f; // Seconds between two mails that disappear after all were taken.
    // The next page is loaded when the player pulls the list farther than this beyond its end.
    const float PullDistance = 10;

    readonly List<MessageData> mails = [];
    readonly HashSet<long> taken = [];
    readonly HashSet<long> waiting = []; // Taken mails that stay until it is their turn to disappear.
    bool isResting, isPulled, isWhole, isAsking;
    int opened;

    public required ScrollList View { get; set; }
    public required SceneObject NoMessage { get; set; }
    public required Portrait Bobbin { get; set; }
    public required Button ReceiveAll { get; set; }

    /// <summary>Number of loaded mails. The server may have more.</summary>
    internal int Count => mails.Count;

    /// <summary>Loads the list from its beginning. The known mails stay until the answer arrives.</summary>
    public void Load()
    {
        opened++;
        isPulled = false;
        isAsking = false;
        isResting = false; // The player may have left the page during the pause between two mails.
        waiting.Clear();
        Cancel(HopInTurn);
        Cancel(Load);
        RequestPage(0);
    }

    protected override void OnCreate()
    {
        View.Area.Moved = ListChangeHandler;
        ReceiveAll.Tapped = ClickGetAll;
        View.Show(mails, Fill);
    }

    /// <summary>
    /// Loads the next page of mails when the player pulls the list past its end. Each pull loads only one page.
    /// </summary>
    void ListChangeHandler()
    {
        float end = View.Area.Reach.Y, at = View.Area.Offset.Y;
        if (at < end + 1) isPulled = false;
        if (isPulled || mails.Count <= VisibleMails || at <= end + PullDistance) return;
        isPulled = true;
        AskMore();
    }

    void AskMore()
    {
        if (!isWhole && !isAsking && mails.Count > 0) RequestPage(mails[^1].seq);
    }

    void RequestPage(long last)
    {
        int asked = opened;
        isAsking = true;
        MessageList.Request(last, WhileAlive((MessageList reply) =>
        {
            if (asked != opened) return;
            isAsking = false;
            if (reply.IsSucceed()) Take(reply.message_list ?? [], isFirst: last == 0);
        }));
    }

    void Take(MessageData[] page, bool isFirst)
    {
        if (isFirst)
        {
            mails.Clear();
            taken.Clear();
        }
        mails.AddRange(page);
        isWhole = page.Length < PlayerLimits.MailsPerPage;
        if (isWhole) UIDataManager.Instance.messageCount = mails.Count - taken.Count;
        View.Show(mails, Fill, keepPlace: !isFirst);
        ShowEmpty();
    }

    void Fill(SceneObject row, MessageData mail) =>
        row.Get<Message>()!.SetData(mail, isResting || taken.Contains(mail.seq),
            taken.Contains(mail.seq) && !waiting.Contains(mail.seq), () => Take(mail));

    void Take(MessageData mail)
    {
        if (isResting) return;
        isResting = true;
        View.Refresh();
        After(MessageRecv.NextLetterDelay, () =>
        {
            isResting = false;
            View.Refresh();
        });
        MessageRecv.Request(mail, WhileAlive((MessageRecv reply) =>
        {
            if (reply.E == ErrorCode.LetterGone) // The mail has expired, or it was taken on another device.
            {
                UIDataManager.Instance.messageCount = Math.Max(0, UIDataManager.Instance.messageCount - 1);
                Remove(mail.seq);
            }
            if (!reply.IsSucceed()) return;
            taken.Add(mail.seq);
            View.Refresh();
            SoundManager.instance.PlayUISound(SoundManager.UISound.reward_get);
            After(HopSeconds, () => Remove(mail.seq));
        }));
    }

    void Remove(long seq)
    {
        mails.RemoveAll(mail => mail.seq == seq);
        taken.Remove(seq);
        View.Refresh();
        ShowEmpty();
        if (mails.Count <= VisibleMails) AskMore();
    }

    void ClickGetAll()
    {
        if (waiting.Count > 0 || mails.TrueForAll(mail => taken.Contains(mail.seq))) return;
        MessageRecvAll.Request([.. mails.Where(mail => !taken.Contains(mail.seq))], WhileAlive((MessageRecvAll reply) =>
        {
            if (!reply.IsSucceed()) return;
            SoundManager.instance.PlayUISound(SoundManager.UISound.reward_get);
            var effect = ReceiveAll.Object.Part("Effect");
            effect.Active = true;
            After(HopSeconds, () => effect.Active = false);
            // Mails whose gifts don't fit into the inventory stay in the list.
            waiting.UnionWith(mails.Select(mail => mail.seq).Except(reply.left).Except(taken));
            taken.UnionWith(waiting);
            if (reply.left.Length > 0) PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.NoRoom), true, null);
            HopInTurn();
        }));
    }

    /// <summary>
    /// Lets the taken mails disappear one after the other, then loads the list again, even if the player has left the
    /// page.
    /// </summary>
    void HopInTurn()
    {
        for (int i = 0; i < mails.Count; i++)
        {
            if (!waiting.Remove(mails[i].seq) || View.RowOf(i) == null) continue;
            View.Refresh();
            After(HopInterval, HopInTurn);
            return;
        }
        After(HopSeconds, Load);
    }

    void ShowEmpty()
    {
        bool isEmpty = mails.Count == 0 && isWhole;
        NoMessage.Active = isEmpty;
        Bobbin.Clip = isEmpty ? "cheer" : "show";
        ReceiveAll.Object.Active = !isEmpty;
    }
}
