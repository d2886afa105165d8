using System.Globalization;
using System.Text.Json;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>The format of letters and notices, and how the game reads them.</summary>
public sealed class MailFormatTests : OnlineBed
{
    FakeServer server = null!;

    [SetUp]
    public void Listen()
    {
        server = new FakeServer();
        UIDataManager.Instance.Init();
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    [Test]
    public void Letter_keeps_all_values_and_missing_ones_are_zero()
    {
        var written = new Rules.MessageData();
        int number = 0;
        foreach (var member in typeof(Rules.MessageData).GetProperties().Where(property => property.CanWrite))
            member.SetValue(written,
                member.PropertyType == typeof(string)
                    ? $"{++number}"
                    : Convert.ChangeType(++number, member.PropertyType, CultureInfo.InvariantCulture));
        server.Reply = $$"""{"message_list":[{{JsonSerializer.Serialize(written)}},{"seq":7}]}""";
        MessageList? page = null;
        MessageList.Request(0, reply => page = reply);
        Until(() => page != null, "the letters");
        Assert.That(number, Is.EqualTo(32));
        Assert.That(page!.message_list, Is.EqualTo(new[] { written, new Rules.MessageData { seq = 7 } }));
    }

    [Test]
    public void Lists_of_ids_and_counts_are_combined()
    {
        server.Reply =
            """{"r_gold":5,"r_rare_mod_id":"12,13","r_rare_mod_count":"2,1","r_super_item_id":"","t_gold":5}""";
        bool isDone = false;
        MessageRecvAll.Request([], _ => isDone = true);
        Until(() => isDone, "all replies");
        var user = UserData.Instance;
        Assert.That(
            (user.GetModCount(12, out int first), first, user.GetModCount(13, out int second), second, user.Gold),
            Is.EqualTo((true, 2, true, 1, 5)));
    }

    [Test]
    public void New_player_sees_only_the_newest_notice_as_unread()
    {
        string today = Loop.Clock.Utc.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        Ask([3, 2, 1]);
        Assert.That(New(), Is.EqualTo("3"));
        RecordManager.Instance.SetNoticeRead(3);
        Ask([4, 3, 2, 1]);
        Assert.That(New(), Is.EqualTo("4"));
        Ask([9]);
        Assert.That(RecordManager.Instance.GetNoticeDataList().Select(notice => notice.number), Is.EqualTo(new[] { 9 }),
            "notices that the server no longer lists are removed");

        static string New() =>
            string.Join(' ',
                RecordManager.Instance.GetNoticeDataList().Where(notice => !notice.read)
                    .Select(notice => notice.number));

        void Ask(int[] numbers)
        {
            server.Reply = JsonSerializer.Serialize(
                new { numbers, titles = numbers.Select(number => $"No. {number}"), date = numbers.Select(_ => today),
                    m_c = 2 });
            bool isDone = false;
            HttpAgent.INIT_TIME_CHECK();
            NoticeList.Request(_ => isDone = true);
            Until(() => isDone, "the notices");
        }
    }
}
