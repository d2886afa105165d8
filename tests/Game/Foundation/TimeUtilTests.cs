/*
 * Checks how TimeUtil turns server times into local ones. The time zone is set to Tokyo, nine
 * hours ahead of UTC all year, so the expected values don't depend on the machine; it must be
 * given back after each test.
 */
namespace Fablemarch.Game.Tests;

public sealed class TimeUtilTests : GameBed
{
    TimeZoneOverride tokyo = null!;

    [SetUp]
    public void GoToTokyo() => tokyo = new("Asia/Tokyo");

    [TearDown]
    public void ComeHome() => tokyo.Dispose();

    [Test]
    public void Server_time_is_shown_as_local_time()
    {
        Assert.That(TimeUtil.ConverterServerTimeToDateTimeUTC("2020-01-01 00:00:00"),
            Is.EqualTo(new DateTime(2020, 1, 1, 9, 0, 0)));
        // 20:30 plus nine hours is 5:30 on the next day, but the date stays at the first day.
        Assert.That(TimeUtil.ConverterUTCToTimeDatetime(20, 30, 0), Is.EqualTo(new DateTime(1, 1, 1, 5, 30, 0)));
        Loop.Clock.Utc = new(2026, 3, 1, 12, 0, 0, DateTimeKind.Utc);
        Assert.That(TimeUtil.ConvertFromUnixTimestamp(TimeUtil.GetUnixTimestamp()), Is.EqualTo(Loop.Clock.Utc));
        // 3725.25 seconds are 1 hour, 2 minutes, 5 seconds and 250 milliseconds. A negative number
        // counts as zero.
        Assert.That(TimeUtil.ConverterSecondToTime(3725.25).TimeOfDay, Is.EqualTo(new TimeSpan(0, 1, 2, 5, 250)));
        Assert.That(TimeUtil.ConverterSecondToTime(-1).TimeOfDay, Is.EqualTo(TimeSpan.Zero));
    }

    /// <summary>
    /// A time that ends in Z is moved by nine hours, one without it is only reformatted. Text that
    /// is no time loses its tags, and tags without a partner stay.
    /// </summary>
    [TestCase("nothing here", "nothing here")]
    [TestCase("<time>2020-01-01T00:00:00Z</time> to <time>2020-01-02 08:05:00</time>", "2020.01.01 9:00 to 2020.01.02 8:05")]
    [TestCase("</time> soon <time>some day</time> <time>", "</time> soon some day <time>")]
    public void Times_in_a_notice_are_converted(string notice, string shown)
    {
        InterfaceLanguage.Get(Loop).SetLanguage("ja");
        Assert.That(TimeUtil.ConverterUTCToTime(notice), Is.EqualTo(shown));
    }
}
