/*
 * Checks how replies about letters and notices turn into game data. A PuppetServer is made before
 * each test, which also points the game at it; a test sets Reply, sends the request and waits with
 * Until for its callback.
 */
using System.Globalization;
using System.Text.Json;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>What the post says on the wire, and what the game makes of it.</summary>
public sealed class PostTests : OnlineBed
{
    PuppetServer server = null!;

    [SetUp]
    public void Listen()
    {
        server = new PuppetServer();
        UIDataManager.Instance.Init();
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    [Test]
    public void A_letter_comes_through_whole_and_what_it_does_not_name_is_nothing()
    {
        var written = new Rules.MessageData();
        int number = 0;
        // Each writable property gets a number of its own, so a field that is lost or swapped with
        // another spoils the comparison.
        foreach (var member in typeof(Rules.MessageData).GetProperties().Where(one => one.CanWrite))
            member.SetValue(written,
                member.PropertyType == typeof(string) ? $"{++number}" : Convert.ChangeType(++number, member.PropertyType, CultureInfo.InvariantCulture));
        server.Reply = $$"""{"message_list":[{{JsonSerializer.Serialize(written)}},{"seq":7}]}""";
        MessageList? page = null;
        MessageList.Request(0, reply => page = reply);
        Until(() => page != null, "the letters");
        // The count is that of the writable properties of MessageData, so a new one makes this
        // fail until the number here is raised.
        Assert.That(number, Is.EqualTo(32));
        Assert.That(page!.message_list, Is.EqualTo(new[] { written, new Rules.MessageData { seq = 7 } }));
    }

    [Test]
    public void Lists_of_ids_and_counts_pair_up()
    {
        server.Reply = """{"r_gold":5,"r_rare_mod_id":"12,13","r_rare_mod_count":"2,1","r_super_item_id":"","t_gold":5}""";
        bool isDone = false;
        MessageRecvAll.Request([], _ => isDone = true);
        Until(() => isDone, "all of them");
        var user = UserData.Instance;
        // The ids 12 and 13 pair with the counts 2 and 1, and the empty list of items adds
        // nothing. Gold ends at 5, not 10: r_gold and t_gold are not added up.
        Assert.That((user.GetModCount(12, out int first), first, user.GetModCount(13, out int second), second, user.Gold), Is.EqualTo((true, 2, true, 1, 5)));
    }

    [Test]
    public void Somebody_new_need_not_catch_up_with_all_notices()
    {
        string today = Loop.Clock.Utc.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        Ask([3, 2, 1]);
        // Of three unknown notices only the newest counts as unread.
        Assert.That(New(), Is.EqualTo("3"));
        RecordManager.Instance.SetNoticeRead(3);
        Ask([4, 3, 2, 1]);
        Assert.That(New(), Is.EqualTo("4"));
        Ask([9]);
        Assert.That(RecordManager.Instance.GetNoticeDataList().Select(notice => notice.number), Is.EqualTo(new[] { 9 }),
            "none of the others hangs there any more");

        static string New() => string.Join(' ', RecordManager.Instance.GetNoticeDataList().Where(notice => !notice.read).Select(notice => notice.number));

        void Ask(int[] numbers)
        {
            server.Reply = JsonSerializer.Serialize(new { numbers, titles = numbers.Select(number => $"No. {number}"), date = numbers.Select(_ => today),
                m_c = 2 });
            bool isDone = false;
            // Without this, the time check could hold back the second and third asking, which
            // follow at once.
            HttpAgent.INIT_TIME_CHECK();
            NoticeList.Request(_ => isDone = true);
            Until(() => isDone, "the wall");
        }
    }
}
