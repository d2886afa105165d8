/*
 * Walks through the lobby's views by pushes, clicks and the back key, and checks that navigation
 * loses nothing. Each test signs in, opens the lobby, waits until it has loaded and closes the
 * daily popups before it moves on, since a message on top would change what is read or take the
 * back key. ViewPaths supplies the ways into the views, with the buttons to tap and the number of
 * back steps expected. Read turns the screen into text, so that two visits can be compared, and
 * Difference shortens a mismatch for the report.
 */
using System.Text.RegularExpressions;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// For each way to open a view of the lobby: opening another view and coming back leaves it unchanged, and the back key
/// leads out step by step.
/// </summary>
public sealed partial class ViewNavigationTests : NavigationBed
{
    [Test]
    public void Every_view_is_unchanged_after_a_return_and_closes_step_by_step()
    {
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        // Nor may the popup for the new league season appear.
        RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.LEAGUE_BEFORE_RANK,
            (int)TimeUtil.GetUnixTimestamp());
        // Mismatches are collected and asserted after the loop, so one run names all failing paths
        // and not just the first.
        var wrong = new List<string>();
        foreach (var door in ViewPaths)
        {
            Lobby.PushView(door.View, door.Data);
            Settle();
            // Taps holds button names separated by spaces, clicked from left to right. An empty
            // text gives no clicks. The screen is read anew for each button, because the click
            // before may have changed it.
            foreach (string button in door.Taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                if (new ScreenReader(Loop).Find(button) is { } control) Ui.Click(Control.PathOf(control.Object));
                else wrong.Add($"{door}: no {button} among {string.Join(' ', new ScreenReader(Loop).Controls())}");
                Settle();
            }
            int steps = 0;
            // Counts the back presses needed to reach the main view. A path that is two steps deep
            // ends with steps at 2, because the main view is tested before each round. The limit
            // of five ends the loop when the back key leads nowhere.
            for (; steps < 5 && !Lobby.IsMain(); steps++)
            {
                string left = Read();
                // The detour has to lead to another view than the one the path began with, so
                // paths into the missions go through the research view instead.
                Lobby.PushView(door.View == View.mission ? View.research : View.mission);
                Settle();
                GameMaster.Instance.GoBack();
                Settle();
                string found = Read();
                if (found != left)
                    wrong.Add($"{door}: after {steps} steps back not as it was left:\n{Difference(left, found)}");
                // GoBack has only undone the detour. This press takes the real step out of the
                // view being tested.
                Ui.Press(Key.Back);
                Settle();
            }
            if (steps != door.Steps) wrong.Add($"{door}: {steps} steps back, not {door.Steps}");
            // After the limit was reached the lobby is still inside some view, and the next path
            // must start from the main view.
            if (Lobby.IsMain()) continue;
            Lobby.GoMain();
            Settle();
        }
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));

        Lobby.PushView(View.lineup, LineupView.BuildInitData(LineupManager.KIND.WORLD));
        Settle();
        Ui.Click("LineupView/Left/ToUpgrade");
        Settle();
        Ui.Press(Key.Back);
        Settle();
        Assert.That(Lobby.NowView(), Is.EqualTo(View.lineup),
            "one step leads back from the upgrade view to the line-up");
        Lobby.GoMain();
        Settle();
        Lobby.PushView(View.hero, HeroBookView.HubInitData);
        Settle();
        var heroes = Loop.Scenes.Get<HeroBookView>()!;
        // The cast gives the null a type, without which the expected tuple would have none.
        Assert.That((heroes.SubPanel, heroes.HeroList.ShownLineup),
            Is.EqualTo((HeroScreenLayout.Scene.Rest, (LineupManager.KIND?)null)),
            "from the main view, all heroes are listed");

        Lobby.GoMain();
        Settle();
        Ui.Press(Key.Back);
        PopupAttendance.SHOW(null); // A popup can open by itself behind the question whether to quit.
        Settle();
        Assert.That(GameEnd.IsAsked);
        // Two things are open now, the question and the popup behind it. This press may close only
        // the question, hence the expected pair of false and true.
        Ui.Press(Key.Back);
        Settle();
        Assert.That((GameEnd.IsAsked, PopupManager.Instance.IsAnyOpen), Is.EqualTo((false, true)),
            "the back key closes what the player sees");
    }

    [Test]
    public void Link_to_the_view_that_is_open_shows_its_target()
    {
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        // Each entry is a view with two different targets. The book, for example, opens with 18
        // and is then linked to 5 while it is still open.
        foreach (var (view, first, second) in ((View, string, string)[])
        [
            (View.book, BookView.BuildInitData(18, showCommentView: true, 0),
                BookView.BuildInitData(5, showCommentView: true, 0)),
            (View.message, "message", "notice"),
            (View.weekly_reward, WeeklyRewardView.BuildInitData(0, (int)WeeklyRewardScript.CONTENT_KIND.Normal, 0),
                WeeklyRewardView.BuildInitData((int)WeeklyRewardView.REWARD_SORT.MONTHLY,
                    (int)WeeklyRewardScript.CONTENT_KIND.LEAGUE, 0)),
            (View.hero, HeroBookView.BuildInitData(18, LineupManager.KIND.MAX, main_to_hero: false),
                HeroBookView.BuildInitData(5, LineupManager.KIND.MAX, main_to_hero: false)),
        ])
        {
            Open(view, second); // Some pages explain themselves at the first visit.
            Lobby.GoMain();
            Settle();
            // The second target is pushed while the view still shows the first. The texts must
            // differ, or the link was ignored, and a single back press must reach the main view,
            // so a link adds no step of its own. Opening the second target afresh must then read
            // the same as the link did.
            string before = Open(view, first), linked = Open(view, second);
            Ui.Press(Key.Back);
            Settle();
            Assert.That((Lobby.IsMain(), linked != before), Is.EqualTo((true, true)), $"{view}");
            Assert.That(Open(view, second), Is.EqualTo(linked), $"{view}");
            Lobby.GoMain();
            Settle();
        }
        Open(View.book, null);
        Ui.Click("Right/YarnHouse");
        Settle();
        Assert.That(Lobby.NowView(), Is.EqualTo(View.relayStation), "the top bar leads there from everywhere");

        // Lets one more second pass after the view has settled, so that content which comes late
        // is part of the text.
        string Open(View view, string? data)
        {
            Lobby.PushView(view, data);
            Settle();
            Seconds(1);
            return Read();
        }
    }

    [Test]
    public void Quick_player_opens_what_he_presses([Values(0, 0.05f, 0.15f, 0.25f)] float pause)
    {
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        Until(() => !PopupAlarm.IsAnyShown, "all messages are closed", step: 0.5f);
        foreach (var (button, view) in ((string, View)[])
            [("Missions", View.mission), ("Heroes", View.hero), ("Book", View.book), ("Missions", View.mission)])
        {
            // Time advances by single frames, so the click falls on the first frame in which the
            // button can be reached. A larger step would add an unknown delay to the tested pause.
            Until(() => Ui.Reaches(button), button, step: FrameTime);
            Seconds(pause);
            Ui.Click(button);
            Until(() => Lobby.NowView() == view && !Lobby.IsLoading, $"{view}", 1, step: FrameTime);
            Seconds(pause);
            Ui.Press(Key.Back);
        }
        Settle();
        Assert.That(Lobby.IsMain());
    }

    [Test]
    public void No_view_stays_subscribed_to_an_event_after_it_was_left()
    {
        SignInAs("OwlAtNoon");
        Gallery.Open("lobby");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete, "the main view", step: 0.1f);
        CloseDailyPopups();
        // The first round creates what is built once and then kept, so its handlers belong to the
        // count before. Only what a second round adds is reported.
        Visit();
        var before = EventHandlers.Count(Components());
        Visit();
        Assert.That(EventHandlers.FindGrowth(before, EventHandlers.Count(Components())), Is.Empty);

        void Visit()
        {
            foreach (var path in ViewPaths.DistinctBy(path => path.View))
            {
                Lobby.PushView(path.View, path.Data);
                Settle();
                Lobby.GoMain();
                Settle();
            }
            // A request still under way could hold handlers for a moment and be counted as growth.
            Until(() => Loop.Scenes.Get<HttpAgent>() == null && !PopupAlarm.IsAnyShown,
                "all responses have come and all messages are closed", step: 0.1f);
        }

        // Hidden components are collected too, since a view that was left may live on hidden with
        // its handlers.
        List<Component> Components()
        {
            List<Component> all = [];
            Loop.Scenes.Root.CollectBelow(all, hiddenToo: true);
            return all;
        }
    }

    /// <summary>All texts and buttons on the screen, with running timers masked.</summary>
    string Read() => Clocks().Replace(new ScreenReader(Loop).Read(), "#:#");

    /// <summary>
    /// Compares the lines as sets and shows at most six from each side. "A, B" against "A, C" gives
    /// B as gone and C as new, while a mere change of order or a repeated line shows nothing.
    /// </summary>
    static string Difference(string left, string found)
    {
        string[] before = left.Split('\n'), after = found.Split('\n');
        return $"  gone: {string.Join(" | ", before.Except(after).Take(6))}\n  new: {string.Join(" | ", after.Except(before).Take(6))}";
    }

    /// <summary>
    /// Matches digits followed by one or more groups of a colon and digits. Both "1:05" and
    /// "12:30:59" become "#:#", while a count such as "3/5" stays readable.
    /// </summary>
    [GeneratedRegex(@"\d+(:\d+)+")]
    private static partial Regex Clocks();
}
