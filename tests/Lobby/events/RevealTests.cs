/*
 * Checks the popup that opens rewards, mostly through the static calls of PopupReward. Open hands
 * it two callbacks: one adds to ends when the popup is over, the other is the offer of one more
 * round. The tests run frame by frame until a part shows or a button can be reached, then press,
 * and compare ends with IsOn. What counts is that a popup ends exactly once when the player leaves
 * it, and not at all when its owner closes it.
 */
using static Fablemarch.Lobby.PopupReward;

namespace Fablemarch.Lobby.Tests;

public sealed class RevealTests : GameBed
{
    int ends;

    [SetUp]
    public void Begin()
    {
        // NUnit uses one instance of the class for all its tests by default, so the count has to
        // be cleared before each.
        ends = 0;
        UIDataManager.Instance.Init();
    }

    /// <summary>Lets it run until something holds, and answers how long that took.</summary>
    float Until(Func<bool> holds, string what)
    {
        // Asks before each frame, so something that already holds takes 0 seconds. After 30
        // seconds of game time the test fails.
        float passed = 0;
        for (; !holds(); passed += FrameTime)
        {
            Assert.That(passed, Is.LessThan(30), $"still not: {what}");
            Seconds(FrameTime);
        }
        return passed;
    }

    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    /// <summary>
    /// Without next there is no "More" button, only the way out.
    /// </summary>
    PopupReward? Open(OpenType way, Action? next, params PopupRewardItem.Reward[] rewards) => OPEN(null, OpenKind.ball, way, "7", rewards, () => ends++, next);

    [Test]
    public void A_rare_book_holds_its_breath_while_plain_ones_lie_open_and_nobody_can_leave_before()
    {
        // The rare book lies in the middle, at place B, between two plain rewards at A and C.
        var panel = Open(OpenType.NormalOpen, null, new(ResourceType.gold, 4000), RevealExhibit.Sample(ResourceType.hero, true), new(ResourceType.ball, 3))!;
        Until(() => Shows("RewardItem3/A/Inside") && Shows("RewardItem3/C/Inside") && Shows("RewardItem3/B/SecretEffect"),
            "plain ones open, the rare one trembles");
        Assert.That(Loop.Scenes.Find("RewardItem3/A/Inside/Name/Value")!.Get<Label>()!.Shows, Is.EqualTo("4,000"));
        // A click while the book trembles must not shorten the wait: it still takes about 1.8 s
        // from here.
        panel.OnClick();
        Assert.That(Until(() => Shows("RewardItem3/B/Inside"), "it opens"), Is.EqualTo(1.8f).Within(0.1f));
        Until(() => Ui.Reaches("Again/Ok"), "a way out");
        Seconds(0.5f);
        Ui.Pointer.Down(new(30, 30));
        Ui.Pointer.Up(new(30, 30));
        Assert.That((ends, Shows("Again/More"), IsOn()), Is.EqualTo((0, false, true)), "a touch beside the button decides nothing");
        Ui.Click("Again/Ok");
        // The popup is already closed. A second click must not end it again, so ends stays 1.
        panel.OnClick();
        Assert.That((ends, IsOn()), Is.EqualTo((1, false)));
    }

    [Test]
    public void Whoever_taps_to_hurry_neither_shakes_the_stage_nor_opens_or_leaves_anything()
    {
        int asked = 0;
        // With the effector listening, a tap that reached the stage would change its scale, and
        // the check in the loop would see it.
        ButtonEffector.Listen(Ui);
        Open(OpenType.NormalOpen, () => asked++, new PopupRewardItem.Reward(ResourceType.gold, 1));
        Seconds(0.1f);
        var stage = Loop.Scenes.Find("PopupReward/Back")!.Transform;
        Until(() => Shows("Again"), "the buttons come up");
        var button = Loop.Scenes.Find("More/ReOpen")!.Get<Rect>()!;
        for (int taps = 0; taps < 8; taps++)
        {
            // The button is still on its way up, so its place is worked out again before each tap.
            // The eight taps hit it, and none may count.
            Ui.LayOutNow();
            Ui.Pointer.Down(button.ScreenBox().Center);
            Ui.Pointer.Up(button.ScreenBox().Center);
            Seconds(0.2f);
            Assert.That((asked, ends, stage.LocalScale), Is.EqualTo((0, 0, Vector3.One)));
        }
        Until(() => Ui.Reaches("More/ReOpen"), "he has come to rest");
        Ui.Click("More/ReOpen");
        Until(() => asked == 1, "one more");
    }

    /// <summary>One plain, three mixed, one rare: a series that changes its layout.</summary>
    [Test]
    public void Every_kind_is_opened_in_every_way_ends_once_and_leaves_nothing([Values] ResourceType kind,
        [Values(OpenType.NormalOpen, OpenType.AutoOpen, OpenType.CantClose, OpenType.SpeedOpen)] OpenType way)
    {
        var (plain, rare) = (RevealExhibit.Sample(kind, isRare: false), RevealExhibit.Sample(kind, isRare: true));
        // One, three and one rewards: the layout goes from RewardItem to RewardItem3 and back.
        var series = new Queue<PopupRewardItem.Reward[]>([[plain], [rare, plain, rare], [rare]]);
        Next();
        while (IsOn())
        {
            Seconds(0.1f);
            if (Shows("RewardItem") && Shows("RewardItem3")) Assert.Fail("two layouts at once");
            // Tried in each round. If it closed the popup, the series would break off and leave
            // rewards in the queue.
            if (way is OpenType.CantClose) PopupManager.Instance.ClosePopup();
            // "More" comes before "Ok", so the series goes on as long as there is something left;
            // the other order could leave early.
            foreach (string button in (string[])["More/ReOpen", "Again/Ok"])
                if (Ui.Reaches(button)) Ui.Click(button);
        }
        Seconds(0.5f);
        // Ended once, all three rounds used, nothing drawn any more, and no popup left to close.
        Assert.That((ends, series.Count, Ui.Draw().Pieces, PopupManager.Instance.ClosePopup()), Is.EqualTo((1, 0, 0, false)));

        void Next()
        {
            var rewards = series.Dequeue();
            // The last round gets no next, and so can only be left.
            Action? next = series.Count > 0 ? Next : null;
            // The speedy way takes no rewards, but the queue still counts its rounds.
            if (way == OpenType.SpeedOpen) OPEN_SPEED(null, OpenKind.ball, "7", () => ends++, next);
            else Open(way, next, rewards);
        }
    }

    [Test]
    public void A_touch_stops_what_opens_by_itself_and_an_answer_that_never_comes_shuts_nobody_in()
    {
        int asked = 0;
        var panel = Open(OpenType.AutoOpen, () => asked++, new PopupRewardItem.Reward(ResourceType.gold, 1))!;
        Seconds(0.3f);
        // Pressed before the popup goes on by itself. It stops that and does not close the popup:
        // asked stays 0 until the click.
        Ui.Press(Key.Back);
        Until(() => Ui.Reaches("More/ReOpen"), "the choice is the player's");
        Ui.Click("More/ReOpen");
        // The callback only counts and opens nothing, so the popup has to offer its way out again.
        Until(() => Ui.Reaches("Again/Ok"), "something to press though nothing came");
        Ui.Press(Key.Back);
        Seconds(0.5f);
        Assert.That((asked, ends, panel == null), Is.EqualTo((1, 1, true)));
    }

    [Test]
    public void Neither_none_nor_two_open_anything_and_what_is_closed_by_its_owner_tells_nobody()
    {
        // No reward and two rewards are both refused with null, and nothing stays open.
        Assert.That((Open(OpenType.NormalOpen, null), Open(OpenType.NormalOpen, null, new(ResourceType.gold, 1), new(ResourceType.gold, 2)), IsOn()),
            Is.EqualTo(((PopupReward?)null, (PopupReward?)null, false)));
        Open(OpenType.CantClose, () => { }, new PopupRewardItem.Reward(ResourceType.gold, 1));
        // Closing by the owner skips the end callback, even for a popup the player cannot close.
        // The next one opens at once and must not inherit that state.
        ClosePopup();
        Open(OpenType.NormalOpen, null, new PopupRewardItem.Reward(ResourceType.gold, 1));
        Until(() => Ui.Reaches("Again/Ok"), "it is a new one, and ends as it was told");
        Assert.That(ends, Is.Zero);
    }
}
