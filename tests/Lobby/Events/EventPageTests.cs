/*
 * Opens event pages, their posters and the attendance calendar in prepared states and checks what
 * they display and how they react to clicks. Begin readies the data and popups before each test;
 * Show then puts one kind of event into a chosen state, and Seconds lets the interface catch up
 * before anything is read. Shown lists the active children of an object, Key finds untranslated
 * texts, and ClickAgain repeats a click where the pointer already is.
 */
using System.Text.RegularExpressions;
using static Fablemarch.Tools.EventExhibit;

namespace Fablemarch.Lobby.Tests;

public sealed partial class EventPageTests : GameBed
{
    [SetUp]
    public void Begin()
    {
        UIDataManager.Instance.Init();
        OpenPopups();
    }

    [Test]
    public void Every_event_page_has_all_texts_and_pictures_at_any_progress(
        [ValueSource(typeof(EventExhibit), nameof(Kinds))] EVENT_KIND kind, [Values("en", "ja")] string language)
    {
        // The language is set before the page is shown, so that its texts are looked up in it.
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        foreach (var state in Enum.GetValues<State>())
        {
            Show(Loop, kind, state);
            Seconds(0.3f);
            // Single also fails if no page or more than one is active.
            string shown = Shown("EventPopup/Pages").Single();
            // Two conditions are compared: the page of this kind must be shown in each state but
            // over, and in that state another page must have taken its place. The banners likewise
            // drop from 3 to 2.
            Assert.That(shown == kind.ToString(), Is.EqualTo(state != State.over), $"{state}: {shown}");
            Assert.That(Shown("EventPopup/BannerParent").Count, Is.EqualTo(state == State.over ? 2 : 3));
            var labels = new List<Label>();
            Loop.Scenes.Find("EventPopup")!.CollectBelow(labels);
            // A text that has no translation is recognized by showing its key, and Key matches the
            // form of such keys. Hidden labels are skipped.
            Assert.That(
                from label in labels where label.Object.ActiveInScene && Key().IsMatch(label.DisplayedText)
                    select label.DisplayedText,
                Is.Empty, $"{state}: missing texts");
            var icons = new List<Image>();
            Loop.Scenes.Find("EventPopup")!.CollectBelow(icons);
            // The two names are joined within the pattern, so the test for a missing sprite
            // applies to both Icon and Person.
            Assert.That(from image in icons
                where image.Object.ActiveInScene && image.Object.Name is "Icon" or "Person" && image.Sprite == null
                select $"{image.Object.Parent!.Name}/{image.Object.Name}",
                Is.Empty, $"{state}: missing pictures");
        }
    }

    [Test]
    public void Everybody_on_the_poster_of_an_event_is_inside_the_picture(
        [ValueSource(typeof(EventExhibit), nameof(Kinds))] EVENT_KIND kind)
    {
        var scene = Resources.Load<SceneObject>($"templates/lobby/event/windows/{kind}".ToLowerInvariant())!.Copy();
        scene.Active = true;
        Seconds(1);
        var projection = scene.GetBelow<Camera>()!.Projection(shape: 1.8f); // As in a window of 1280 x 720.
        var figures = new List<Figure>();
        scene.CollectBelow(figures);
        // Figures without a model have nothing to show and are dropped. The check that some remain
        // keeps the loop below from passing without having tested anything.
        figures.RemoveAll(static figure => figure.Model == null);
        Assert.That(figures, Is.Not.Empty);
        foreach (var figure in figures)
            foreach (var end in new[] { figure.Transform.Position, figure.TopOfHead })
            {
                // Dividing by W gives the place in the picture, whose edges are at -1 and 1. For
                // example, X = 3 with W = 4 gives 0.75, which is inside, and X = 5 gives 1.25,
                // which is outside.
                var point = Vector4.Transform(end, projection);
                Assert.That(new[] { point.X / point.W, point.Y / point.W }, Is.All.InRange(-1, 1), figure.Model!.Name);
            }
    }

    [Test]
    public void Event_popup_keeps_its_page_closes_after_the_last_event_and_calls_back_once()
    {
        int closed = 0;
        Show(Loop, EVENT_KIND.BINGO, State.half);
        Seconds(0.3f);
        Ui.Click("EventPopup/Close");
        // No kind is passed here, so the page that was open before must come back by itself.
        EventPopupManager.ShowWithCloseAction(() => closed++);
        Seconds(0.3f);
        Assert.That(Loop.Scenes.Find("Pages/BINGO")!.ActiveInScene);
        // Five days later no event is left. The open popup must close without a click and run its
        // callback once.
        Loop.Clock.Utc = Loop.Clock.Utc.AddDays(5);
        Seconds(0.1f);
        Assert.That((Loop.Scenes.Find("EventPopup")!.ActiveInScene, closed), Is.EqualTo((false, 1)));
        // No time passes between this call and the check, so the callback has to run within the
        // call itself.
        EventPopupManager.ShowWithCloseAction(() => closed++);
        Assert.That(closed, Is.EqualTo(2), "without events the popup closes at once");
    }

    [Test]
    public void Bingo_button_tells_how_many_patches_a_square_takes()
    {
        Show(Loop, EVENT_KIND.BINGO, State.fresh);
        // This replaces the progress that the exhibit has set up, so it must come after Show and
        // before the click that builds the message.
        Loop.Scenes.Get<BingoEventManager>()!.Show(new() { point = 5, use_point = 4, blank = "Y,Y,N,N,N,N,N,N,N" });
        Seconds(0.3f);
        Ui.Click("BINGO/RewardButton");
        Seconds(0.3f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Does.Contain("2"));
    }

    [Test]
    public void Each_quick_click_on_plus_counts_and_a_held_one_as_far_as_the_points_allow()
    {
        Show(Loop, EVENT_KIND.JOE_TRADE, State.ripe);
        Seconds(0.3f);
        Ui.Click("Wares/Ware0");
        // These clicks land where the ware was clicked, while the question is opening. They must
        // neither answer it nor change its count of 1.
        ClickAgain(3);
        var count = Loop.Scenes.Find("Box/RewardCountText")!.Get<Label>()!;
        var box = Loop.Scenes.Get<JoeTradeEventManager>()!.RewardQuestionPanel;
        Assert.That((box.Active, count.Text), Is.EqualTo((true, "1")),
            "the question that has just opened isn't answered");
        Ui.Click("Box/Plus");
        // One click and nine quick ones add ten to the initial 1, which gives 11. Ten clicks on
        // minus then lead back to 1 for the held button.
        ClickAgain(9);
        Assert.That(count.Text, Is.EqualTo("11"));
        for (int i = 0; i < 10; i++) Ui.Click("Box/Minus");
        var plus = Loop.Scenes.Find("Box/Plus")!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(plus);
        Seconds(1);
        Ui.Pointer.Up(plus);
        // Holding for a second adds 6 to 8 to the 1. The range leaves room for the timing of
        // frames, and the points don't limit it, as 11 was reached before.
        Assert.That(int.Parse(count.Text, System.Globalization.CultureInfo.InvariantCulture), Is.InRange(7, 9));
    }

    [Test]
    public void Attendance_is_stamped_once_with_its_sound()
    {
        var weeks = Enumerable.Range(1, 5)
            .Select(value => new AttendaceWeekReward { kind = "super_ball", value = value }).ToArray();
        UserRecord.Instance.UpdateAttendance(3, false, 7, weeks);
        bool Stamped() => Loop.Scenes.Find("Attendance/Days/3Day/Stamp")!.ActiveInScene;
        int closed = 0;
        PopupAttendance.SHOW(() => closed++);
        Seconds(0.3f);
        // The stamp must still be missing at first, so that its later appearance shows that it is
        // put on while the player watches.
        Assert.That(Stamped(), Is.False);
        Seconds(1);
        Assert.That((Stamped(), Loop.Scenes.Find("Attendance")!.Get<PopupAttendance>()!.BarGuage.Amount),
            Is.EqualTo((true, 10 / 35f)));
        Ui.Click("Attendance/Close");
        Seconds(0.5f);
        // The second opening passes no callback, so closed stays 1. The stamp must be there after
        // 0.1 seconds, sooner than the first time, because it isn't put on again.
        PopupAttendance.SHOW(null);
        Seconds(0.1f);
        Assert.That((closed, Stamped()), Is.EqualTo((1, true)));
    }

    /// <summary>Clicks at the same place, ten times a second.</summary>
    void ClickAgain(int times)
    {
        // The pointer isn't moved, so a Ui.Click on the target has to come first. The pause
        // precedes each click, which also separates the first one from that Ui.Click.
        for (int i = 0; i < times; i++)
        {
            Seconds(0.1f);
            Ui.Pointer.Down(Ui.Pointer.At);
            Ui.Pointer.Up(Ui.Pointer.At);
        }
        Seconds(0.5f);
    }

    List<string> Shown(string below)
    {
        var names = new List<string>();
        foreach (var child in Loop.Scenes.Find(below)!.Children)
            if (child.ActiveInScene) names.Add(child.Name);
        return names;
    }

    /// <summary>
    /// Matches a word with an underscore inside, such as EVENT_TITLE_3, but not plain words or
    /// numbers. A translated text that contains such a word would be reported as missing.
    /// </summary>
    [GeneratedRegex(@"\b[A-Za-z0-9]+_[A-Za-z0-9_]+\b")]
    private static partial Regex Key();
}
