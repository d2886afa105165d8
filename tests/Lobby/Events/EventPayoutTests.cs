/*
 * Plays through eight weeks of lobby events against a real server whose accounts live in one
 * database file. The test moves the clock day by day, restarts the server on the same file and
 * signs in again, so that all progress has to survive in the database. On playing days it reports
 * battles and lets Press work through each event page, where Awake finds the next enabled button.
 * Known and CountLetters read the database directly, which lets Press compare what the client
 * shows with what the server has stored.
 */
using System.Text.Json;
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Eight weeks of a player who comes each day, fights a little and presses every enabled button of the event pages.
/// </summary>
public sealed class EventPayoutTests : LongTermBed
{
    const int Days = 56;

    string file = "";

    /// <summary>
    /// The clock and the path must be set before the server starts. Later restarts pass the same
    /// path and so find the same account.
    /// </summary>
    [SetUp]
    public async Task KeepAccounts()
    {
        file = Path.Combine(FileInOutput.Folder, "accounts.db");
        Loop.Clock.Utc = new DateTime(2026, 5, 4, 7, 0, 0, DateTimeKind.Utc);
        await StartServer(file);
    }

    /// <summary>
    /// The query has no filter, so it relies on the test's guest being the account that comes back.
    /// </summary>
    Account Known()
    {
        using var accounts = BackedUpDatabaseFile.Connect(file);
        return JsonSerializer.Deserialize<Account>((string)accounts.Ask("SELECT state FROM account")!)!;
    }

    int CountLetters()
    {
        using var accounts = BackedUpDatabaseFile.Connect(file);
        // The boxed count is a long, and unboxing needs that exact type before it can be narrowed
        // to int.
        return (int)(long)accounts.Ask("SELECT count(*) FROM letter")!;
    }

    /// <summary>
    /// Joins the client's four progress records into one string, so that two states are compared by
    /// content.
    /// </summary>
    static string Counted() => JsonSerializer.Serialize(new { Words = EventRecord.Instance.event_word_completion_info,
        Blue = EventRecord.Instance.event_play_point_completion, Present = EventRecord.Instance.event_dazo_present,
        Tales = EventRecord.Instance.event_world_clear });

    [Test]
    public async Task Eight_weeks_of_events_pay_what_they_show_and_nothing_twice()
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        EventExhibit.OpenPopups();
        var taken = new HashSet<EVENT_KIND>();
        for (int day = 0; day < Days; day++)
        {
            if (day > 0)
            {
                // Date drops the hours that the test itself has used up, so each new day starts at
                // 07:00 again.
                Loop.Clock.Utc = Loop.Clock.Utc.Date.AddDays(1).AddHours(7);
                await StartServer(file); // The server is restarted each night.
                DiscardDataAndSignIn();
            }
            TimeUpdate? today = null;
            TimeUpdate.Request(reply => today = reply);
            Until(() => today != null, "the day");
            if (!EventRecord.Instance.ActiveEvents.Any()) Assert.Fail($"no event is running on day {day}");
            // Days 0, 1, 7, 8, 14 and so on pass, 16 in all. The others end here, after the
            // restart, the login and the check for a running event.
            if (day % 7 > 1) continue; // The player fights only on two days a week.

            // The playing days up to day 22 are lost, and those from day 28 on are won.
            for (int i = 0; i < 5; i++) ReportBattle(1, isWon: day >= 25);
            // These events only lead to the book and to the stages.
            foreach (var kind in EventRecord.Instance.ActiveEvents.Where(kind =>
                kind is not (EVENT_KIND.STRATEGY or EVENT_KIND.JPN_WORLD_CLEAR)).ToList())
                if (Press(kind)) taken.Add(kind);
            // The client counted these itself; after the login they come from the server, and both
            // must agree.
            string before = Counted();
            DiscardDataAndSignIn();
            Assert.That(Counted(), Is.EqualTo(before), $"day {day}: after a new login");
        }
        Assert.That(taken,
            Is.SupersetOf(
                (EVENT_KIND[])[EVENT_KIND.JPN_WORD, EVENT_KIND.JPN_DAZO_PRESENT, EVENT_KIND.BINGO, EVENT_KIND.WORD]));
    }

    /// <summary>Presses all enabled buttons of an event page until none is left. Each press must pay.</summary>
    bool Press(EVENT_KIND kind)
    {
        EventPopupManager.SetEvent(kind);
        Settle();
        bool any = false;
        while (Awake(kind) is { } button)
        {
            // The balances are taken anew for each button, since the previous press has changed
            // them.
            var before = Known();
            int letters = CountLetters(), counted = UIDataManager.Instance.messageCount;
            Ui.Click(button);
            Seconds(0.3f);
            if (Loop.Scenes.Find($"{kind}/RewardQuestionPanel") is { ActiveInScene: true })
                Ui.Click("RewardQuestionPanel/Box/Yes");
            else if (Loop.Scenes.Get<PopupMessage>() is { YesButton.Object.ActiveInScene: true })
                Ui.Click("Answers/Yes");
            Until(() => Loop.Scenes.Get<PopupMessageGM>() != null || PopupReward.IsOn(), $"{kind}: reward of {button}");
            Until(() => !PopupReward.IsOn(), "all rewards are opened");
            Settle();
            var after = Known();
            // A press pays either by mail or with exactly 15 mods: (2, 2, 0) and (0, 0, 15) pass,
            // (0, 0, 0) doesn't.
            Assert.That((UIDataManager.Instance.messageCount - counted, CountLetters() - letters,
                after.Mods.Values.Sum() - before.Mods.Values.Sum()) is (> 0, > 0, 0) or (0, 0, 15),
                $"{kind}: {button}");
            // The pattern above would accept (1, 2, 0), so the two mail counts are also compared
            // with each other.
            Assert.That(UIDataManager.Instance.messageCount - counted, Is.EqualTo(CountLetters() - letters),
                $"{kind}: {button}: number of mails");
            while (Loop.Scenes.Get<PopupMessageGM>() is { } letter) // A reward that comes as mail is taken at once.
            {
                Ui.Click(letter.Object.FindBelow("Ok")!);
                Settle();
                Seconds(0.7f); // Another mail may follow.
            }
            Assert.That((CountLetters(), UIDataManager.Instance.messageCount),
                Is.EqualTo((letters, counted)), $"{kind}: {button}: mail is gone after its reward was taken");
            any = true;
        }
        Ui.Click("EventPopup/Close");
        Settle();
        return any;
    }

    /// <summary>The path of an enabled button, or null if the page has none.</summary>
    string? Awake(EVENT_KIND kind)
    {
        var page = Loop.Scenes.Find($"Pages/{kind}")!;
        var all = new List<Button>();
        page.CollectBelow(all);
        var awake = all.Find(button => button.Usable && button.Object.ActiveInScene);
        if (awake == null) return null;
        string path = "";
        // Climbs from the button to the page and puts each name in front: Get below Row on the
        // BINGO page gives "BINGO/Row/Get".
        for (var at = awake.Object; at != page; at = at.Parent!) path = $"/{at.Name}{path}";
        return $"{kind}{path}";
    }

    /// <summary>Waits for responses and animations.</summary>
    void Settle()
    {
        int looks = 0;
        // The condition only counts how often it is asked and holds at the fourth time, which
        // keeps the game running for a few steps.
        Until(() => ++looks > 3, "responses", step: 0.2f);
    }
}
