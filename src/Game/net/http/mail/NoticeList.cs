namespace Fablemarch.Game.Net.Http;

/// <summary>What hangs on the wall, and how many letters wait.</summary>
public sealed class NoticeList : HttpHandler
{
    const float Pause = 180;

    public int[]? numbers { get; set; }

    public string[]? titles { get; set; }

    public string[]? date { get; set; }

    public int m_c { get; set; }

    protected override string[] Needed => ["m_c"];

    /// <param name="callback">One that comes too soon is told so, and shows what the device knows.</param>
    public static void Request(Action<NoticeList>? callback) => Ask(new { num = RecordManager.Instance.GetNewestNoticeNumber() }, callback, Pause);

    /// <summary>Nobody has to know: what the device keeps is shown, and the next time it is asked again.</summary>
    public override bool OfferRetry() => true;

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
                if (isFirst && i > 0) records.SetNoticeRead(numbers[i]); // Somebody new need not catch up.
            }
        records.SaveData(RecordData.Kind.Notice);
    }
}
