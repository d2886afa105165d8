namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the operators' current notices, and for the number of unread letters.</summary>
public sealed class NoticeList : BackgroundRequest
{
    const float RequestInterval = 180; // Least seconds between two requests. The game sends none sooner.

    public int[]? numbers { get; set; }

    public string[]? titles { get; set; }

    public string[]? date { get; set; }

    public int m_c { get; set; }

    protected override string[] Needed => ["m_c"];

    /// <param name="callback">Gets <see cref="ErrorCode.TooSoon"/> if the last request was recent. The notices on the
    /// device are up to date then.</param>
    public static void Request(Action<NoticeList>? callback) =>
        Ask(new { num = RecordManager.Instance.GetNewestNoticeNumber() }, callback, RequestInterval);

    /// <summary>
    /// Ignores a failure: the notices stored on the device are shown, and the next request tries again.
    /// </summary>
    public override bool MayGetLost => true;

    public override void Succeed()
    {
        UIDataManager.Instance.messageCount = m_c;
        var records = RecordManager.Instance;
        bool isFirst = records.GetNoticeDataList().Count == 0;
        records.CheckOldNotice(numbers ?? []);
        if (numbers != null && titles != null && date != null)
            for (int i = 0; i < numbers.Length; i++)
            {
                records.AddNoticeTitle(numbers[i], titles[i], date[i]);
                if (isFirst && i > 0) records.SetNoticeRead(numbers[i]); // A new player needn't read old notices.
            }
        records.SaveData(RecordData.Kind.Notice);
    }
}
