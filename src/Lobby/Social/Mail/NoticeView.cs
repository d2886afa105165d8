using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>List of notices. It shows those on the device at once and requests newer ones.</summary>
public sealed class NoticeView : Component
{
    Action read = delegate { };

    public required ScrollArea View { get; set; }
    public required Grid Content { get; set; }
    public required SceneObject NoNotice { get; set; }

    /// <summary>Shows the notices.</summary>
    /// <param name="notice">Number of a notice to open at once; empty for none.</param>
    /// <param name="refresh">Called when notices were loaded or read.</param>
    public void Open(string notice, Action refresh)
    {
        read = refresh;
        View.RelativeOffset = Vector2.Zero; // The newest notices are at the top.
        SetNoticeList();
        NoNotice.Active = false; // Only the server knows whether there is none.
        NoticeList.Request(WhileAlive((NoticeList _) =>
        {
            Refresh();
            if (int.TryParse(notice, CultureInfo.InvariantCulture, out int number)
                && RecordManager.Instance.GetNoticeDataList().Exists(one => one.number == number))
            {
                Read(number, WhileAlive(Refresh));
            }
        }));
    }

    void SetNoticeList()
    {
        var notices = RecordManager.Instance.GetNoticeDataList();
        NoNotice.Active = notices.Count == 0;
        Content.Show(notices,
            (row, notice) => row.Get<Notice>()!.SetData(notice, () => Read(notice.number, WhileAlive(Refresh))));
    }

    void Refresh()
    {
        SetNoticeList();
        read();
    }

    /// <summary>Opens a notice above whatever is shown, even a battle.</summary>
    internal static void Read(int number, [Owned] Action? known) => NoticeContent.Request(number, reply =>
    {
        if (reply.IsSucceed())
        {
            PopupMessageGM.SHOW(null, Lang.MSG("PlaceMessageAdmin"), TimeUtil.ConverterUTCToTime(reply.content), true,
                null, true);
            RecordManager.Instance.SetNoticeRead(number);
        }
        else if (reply.E == ErrorCode.NoAccount)
        {
            PopupMessageGM.SHOW(null, Lang.MSG("PlaceMessageAdmin"), Lang.MSG("NOTICE_IS_REMOVE"), true, null, true);
            RecordManager.Instance.RemoveNoticeData(number);
        }
        else return;
        known?.Invoke();
    });
}
