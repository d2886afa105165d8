/*
 * Drives the panel that opens rewards, without a server: Open shows given rewards, the tests tap
 * or press the back key, and Until runs the game frame by frame. The panel reports through two
 * callbacks. One is counted in ends and tells that the panel was finished; the other asks for
 * another ball and, if null, leaves the panel without a button for it. The tests check the order
 * of opening, the labels, ignored taps, and that the end is reported just once.
 */
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby.Tests;

public sealed class PopupRewardTests : GameBed
{
    /// <summary>
    /// How often a panel has reported its end in the current test.
    /// </summary>
    int ends;

    [SetUp]
    public void Begin()
    {
        // NUnit uses one instance for all tests of a class by default, so the count of the
        // previous test would remain.
        ends = 0;
        UIDataManager.Instance.Init();
    }

    /// <summary>Runs the game until the condition holds. Returns the seconds that this took.</summary>
    float Until(Func<bool> holds, string what)
    {
        float passed = 0;
        // Checks before the first frame, so a condition that already holds returns 0. The time is
        // game time, and 30 seconds of it fail the test.
        for (; !holds(); passed += FrameTime)
        {
            Assert.That(passed, Is.LessThan(30), $"hasn't happened yet: {what}");
            Seconds(FrameTime);
        }
        return passed;
    }

    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    /// <summary>
    /// Returns null if the panel refuses the rewards. With next set to null, the series ends with
    /// this panel.
    /// </summary>
    PopupReward? Open(OpenType way, Action? next, params PopupRewardItem.Reward[] rewards) =>
        OPEN(null, OpenKind.ball, way, "7", rewards, () => ends++, next);

    /// <summary>
    /// Presses and releases near a corner of the screen, away from the panel's buttons.
    /// </summary>
    void TapBeside()
    {
        Ui.Pointer.Down(new(30, 30));
        Ui.Pointer.Up(new(30, 30));
    }

    [Test]
    public void Rare_reward_opens_after_the_others_and_the_panel_cannot_be_closed_before()
    {
        Open(OpenType.NormalOpen, null, new(ResourceType.gold, 4000), RevealExhibit.Sample(ResourceType.hero, true),
            new(ResourceType.ball, 3));
        // The rewards fill A, B and C in the given order, so the rare hero lies in B, between two
        // common ones.
        Until(() =>
            Shows("RewardItem3/A/Inside") && Shows("RewardItem3/C/Inside") && Shows("RewardItem3/B/SecretEffect"),
            "common rewards are open, the rare one is still closed");
        Assert.That(Loop.Scenes.Find("RewardItem3/A/Inside/Name/Value")!.Get<Label>()!.DisplayedText, Is.EqualTo("4,000"));
        TapBeside();
        // The tap just before must not shorten the wait: the rare reward needs 1.7 to 1.9 seconds
        // from here.
        Assert.That(Until(() => Shows("RewardItem3/B/Inside"), "the rare reward opens"), Is.EqualTo(1.8f).Within(0.1f));
        Until(() => Ui.Reaches("Again/Ok"), "the button that closes the rewards");
        Seconds(0.5f);
        TapBeside();
        Assert.That((ends, Shows("Again/More"), IsOn()), Is.EqualTo((0, false, true)),
            "a tap next to the button does nothing");
        Ui.Click("Again/Ok");
        TapBeside();
        // The second tap meets a closed panel and must not report the end again.
        Assert.That((ends, IsOn()), Is.EqualTo((1, false)));
    }

    [Test]
    public void Amount_says_what_it_counts()
    {
        // A single reward explains itself in About, while three rewards have just the short line
        // in Brief.
        Open(OpenType.NormalOpen, null, new PopupRewardItem.Reward(ResourceType.chip, 1));
        Until(() => Shows("RewardItem/Card/Inside/About"), "the explanation of a single reward");
        Assert.That(Text("RewardItem/Card/Inside/About/Kind"), Is.EqualTo("Buttons"));
        ClosePopup();
        Open(OpenType.NormalOpen, null, new(ResourceType.gold, 5000), new(ResourceType.chip, 40),
            new(ResourceType.ball, 3));
        Until(() => Shows("RewardItem3/C/Inside/Brief"), "the last of three rewards");
        Assert.That("ABC".Select(book => Text($"RewardItem3/{book}/Inside/Brief/Line")),
            Is.EqualTo(new[] { "Gold", "Buttons", "Yarn balls" }.Select(static name => $"<color=amberL>{name}</color>")));

        string Text(string path) => Loop.Scenes.Find(path)!.Get<Label>()!.DisplayedText;
    }

    [Test]
    public void Impatient_taps_neither_open_nor_close_anything()
    {
        int asked = 0;
        ButtonEffector.Listen(Ui);
        Open(OpenType.NormalOpen, () => asked++, new PopupRewardItem.Reward(ResourceType.gold, 1));
        Until(() => Ui.Reaches("More/ReOpen"), "the button for another ball");
        // Measured on a first panel, because the taps on the second one begin before its button
        // exists.
        var place = Loop.Scenes.Find("More/ReOpen")!.Get<Rect>()!.ScreenBox().Center;
        ClosePopup();
        Open(OpenType.NormalOpen, () => asked++, new PopupRewardItem.Reward(ResourceType.gold, 1));
        Seconds(0.1f);
        var stage = Loop.Scenes.Find("PopupReward/Back")!.Transform;
        // Counts just the taps made while the buttons are visible. Tapping starts earlier and goes
        // on every 0.2 seconds until eight taps in a row have met the buttons without effect.
        for (int late = 0; late < 8; late += Shows("Again") ? 1 : 0)
        {
            Tap(0.2f);
            // The scale shows whether a tap has set off a press effect on the panel.
            Assert.That((asked, ends, stage.LocalScale), Is.EqualTo((0, 0, Vector3.One)));
        }
        // The button accepts a tap only after the player has stopped tapping for a while.
        Seconds(1.5f);
        Tap(0);
        Assert.That(Shows("Again"), Is.False, "after a pause, the button answers at once");
        Until(() => asked == 1, "a request for another ball");

        void Tap(float pause)
        {
            Ui.Pointer.Down(place);
            Ui.Pointer.Up(place);
            Seconds(pause);
        }
    }

    /// <summary>
    /// The series has one common reward, then three mixed ones, then one rare: its layout changes each time.
    /// </summary>
    [Test]
    public void Every_kind_of_reward_opens_in_every_way_and_leaves_nothing_behind([Values] ResourceType kind,
        [Values(OpenType.NormalOpen, OpenType.AutoOpen, OpenType.CantClose, OpenType.SpeedOpen)] OpenType way)
    {
        var plain = RevealExhibit.Sample(kind, isRare: false);
        var rare = RevealExhibit.Sample(kind, isRare: true);
        // Each opening takes one entry, so the count goes 3, 2, 1, 0, and the last panel gets no
        // callback for another ball.
        var series = new Queue<PopupRewardItem.Reward[]>([[plain], [rare, plain, rare], [rare]]);
        Next();
        while (IsOn())
        {
            Seconds(0.1f);
            if (Shows("RewardItem") && Shows("RewardItem3")) Assert.Fail("both layouts are visible");
            // In this mode, the back key is pressed at every turn and must not cut the series
            // short.
            if (way is OpenType.CantClose) PopupManager.Instance.ClosePopup();
            // The button for another ball comes first; pressing Ok while it is offered would leave
            // entries in the series.
            foreach (string button in (string[])["More/ReOpen", "Again/Ok"])
                if (Ui.Reaches(button)) Ui.Click(button);
        }
        Seconds(0.5f);
        // One end for the whole series, no entry left, nothing drawn and no popup left for the
        // back key.
        Assert.That((ends, series.Count, Ui.Draw().Pieces, PopupManager.Instance.ClosePopup()),
            Is.EqualTo((1, 0, 0, false)));

        void Next()
        {
            var rewards = series.Dequeue();
            Action? next = series.Count > 0 ? Next : null;
            // This way of opening takes no rewards; the entry taken above just counts the opening.
            if (way == OpenType.SpeedOpen) OPEN_SPEED(null, OpenKind.ball, "7", () => ends++, next);
            else Open(way, next, rewards);
        }
    }

    /// <summary>
    /// The callback only counts and opens nothing, which stands for a reply that never comes.
    /// </summary>
    [Test]
    public void Back_key_stops_automatic_opening_and_a_missing_reply_blocks_nothing()
    {
        int asked = 0;
        var panel = Open(OpenType.AutoOpen, () => asked++, new PopupRewardItem.Reward(ResourceType.gold, 1))!;
        Seconds(0.3f);
        Ui.Pointer.Down(new(100, Ui.Size.Y / 2));
        Ui.Pointer.Up(new(100, Ui.Size.Y / 2));
        Assert.That(Shows("Series"), "a tap beside the rewards doesn't stop it");
        // The first back key just ends the automatic series; the panel stays and offers its
        // buttons.
        PopupManager.Instance.ClosePopup();
        Until(() => Ui.Reaches("More/ReOpen"), "the button for another ball");
        Ui.Click("More/ReOpen");
        Until(() => Ui.Reaches("Again/Ok"), "a button, although no reward has come");
        PopupManager.Instance.ClosePopup();
        Seconds(0.5f);
        // The variable still refers to the panel, so the comparison with null holds only because
        // the type's own operator treats a closed panel as null.
        Assert.That((asked, ends, panel == null), Is.EqualTo((1, 1, true)));
    }

    [Test]
    public void Reward_panel_needs_one_or_three_rewards_and_reports_nothing_if_closed_by_its_owner()
    {
        // None and two rewards are refused: Open returns null, and no panel appears.
        Assert.That(
            (Open(OpenType.NormalOpen, null),
                Open(OpenType.NormalOpen, null, new(ResourceType.gold, 1), new(ResourceType.gold, 2)), IsOn()),
                Is.EqualTo(((PopupReward?)null, (PopupReward?)null, false)));
        // Even a panel that the player can't close goes away when its owner closes it, and ends
        // stays 0.
        Open(OpenType.CantClose, () => { }, new PopupRewardItem.Reward(ResourceType.gold, 1));
        ClosePopup();
        Open(OpenType.NormalOpen, null, new PopupRewardItem.Reward(ResourceType.gold, 1));
        Until(() => Ui.Reaches("Again/Ok"), "a new reward panel");
        Assert.That(ends, Is.Zero);
    }
}
