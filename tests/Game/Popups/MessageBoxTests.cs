namespace Fablemarch.Game.Tests;

public sealed class MessageBoxTests : StateBed
{
    readonly List<string> said = [];

    [SetUp]
    public void Begin()
    {
        said.Clear();
        Lang.Instance.init();
    }

    Action Say(string what) => () => said.Add(what);

    static SceneObject EnterLobby()
    {
        GameMaster.Instance.LoadedScene = GameMaster.SceneType.UIFLOW;
        return Resources.Load<SceneObject>("lobby/ui/popups")!.Copy();
    }

    [Test]
    public void Message_box_is_answered_once_and_closes_even_during_a_pause()
    {
        Loop.Clock.Scale = 0;
        var box = PopupMessage.QUESTION(null, "", "Leave?", "", true, Say("yes"), Say("no"));
        Assert.That(box.Back!.Color.A, Is.Zero);
        Seconds(0.25f);
        Assert.That((int)box.Back.Color.A, Is.EqualTo(178), "the background is darkened by 70 %");
        Assert.That((box.Title!.Text, box.Desc!.Text), Is.EqualTo((Lang.MSG("NOTICE"), "Leave?")));
        Ui.Click("Answers/Yes");
        Assert.That((said, box != null, Ui.Reaches("Answers/No")), Is.EqualTo((new[] { "yes" }, true, false)));
        Seconds(0.25f);
        Assert.That(box == null);
    }

    [Test]
    public void Answered_message_boxes_are_forgotten()
    {
        Answer();
        int before = Size();
        for (int i = 0; i < 5; i++) Answer();
        Assert.That(Size(), Is.EqualTo(before), "bytes of all objects that the game still knows");

        void Answer()
        {
            PopupMessage.MSG_TOP_PARENT("", "A word", true, null);
            Seconds(0.25f);
            Ui.Press(Key.Back);
            Seconds(0.5f);
        }

        int Size() => ObjectCounter.MeasureSizes(Loop)[$"{typeof(SceneObject)}"];
    }

    [Test]
    public void Back_key_closes_the_newest_message_box_unless_it_has_just_appeared()
    {
        EnterLobby();
        PopupMessage.MSG_TOP_PARENT("", "First", true, Say("first"));
        PopupMessage.QUESTION_TOP_PARENT("", "Second", "Sure?", true, Say("yes"), Say("no"));
        Assert.That(IgnoreClicks.isOn);
        Ui.Press(Key.Back);
        Assert.That(said, Is.Empty);
        Seconds(0.25f);
        Assert.That(IgnoreClicks.isOn, Is.False);
        PopupManager.Instance.ClosePopup();
        Seconds(0.25f);
        Ui.Press(Key.Back);
        Seconds(0.25f);
        Assert.That((said, PopupManager.Instance.ClosePopup()), Is.EqualTo((new[] { "no", "first" }, false)));
    }

    [Test]
    public void Newest_input_block_decides_and_none_remains_after_the_lobby()
    {
        var lobby = EnterLobby();
        IgnoreClicks.ON(5);
        IgnoreClicks.ON(0.1f);
        Seconds(0.15f);
        Assert.That(IgnoreClicks.isOn, Is.False);
        IgnoreClicks.ON(5);
        lobby.DestroyNow();
        Assert.That(IgnoreClicks.isOn, Is.False);
    }

    [TestCase(999, false)]
    [TestCase(1000, true)]
    public void Purchase_cannot_be_confirmed_without_enough_gold(int owned, bool isEnough)
    {
        UserData.Instance.SetResources(owned, 0, 0, 0);
        var box = PopupMessage.RESOURCE_GOLD(1000, null, "Buy it?", "", true, Say("paid"));
        var price = box.ResourcePrice[0];
        Assert.That((price.Text, price.Color),
            Is.EqualTo(("1,000", isEnough ? PopupMessage.NORMAL_COLOR : PopupMessage.NOT_ENOUGH_COLOR)));
        Seconds(0.3f);
        Ui.Click("Answers/Yes");
        Assert.That(said, Has.Count.EqualTo(isEnough ? 1 : 0));
    }

    [TestCase(500, 0, "ERROR_12")]
    [TestCase(0, 5, "ERROR_11")]
    [TestCase(500, 5, "NOT_ENOUGH_GOLD_AND_CHIP")]
    public void Missing_resources_are_shown_above_everything_until_confirmed(int gold, int chip, string text)
    {
        var box = PopupMessage.NOT_ENOUGH_GOLD_CHIP(gold, chip);
        var canvas = box.Object.Parent!;
        Assert.That((box.Desc!.Text, box.Resource[0].Active, box.Resource[1].Active, canvas.Get<Canvas>()!.Order),
            Is.EqualTo((Lang.MSG(text), gold > 0, chip > 0, 10_000)));
        Loop.Scenes.Load("StartFlow");
        Seconds(0.1f);
        Assert.That(box != null);
        Ui.Press(Key.Back);
        Seconds(0.3f);
        Assert.That((box == null, canvas == null), Is.EqualTo((true, true)));
    }

    [Test]
    public void Message_box_above_everything_closes_at_a_restart()
    {
        var box = PopupMessage.MSG_WARNING(null, "Oh", true, GameEndAfresh);
        Ui.Click("Answers/Ok");
        Seconds(0.1f);
        Assert.That(box == null);
        static void GameEndAfresh() => GameEnd.DestorySingletonAndGameStart(false);
    }

    [Test]
    public void Do_not_ask_again_today_applies_only_to_a_yes()
    {
        Loop.Clock.Utc = new DateTime(2026, 5, 1, 22, 0, 0, DateTimeKind.Utc);
        foreach (string answer in (string[])["No", "Yes"])
        {
            Assert.That(Ask(), Is.Not.Null, $"before {answer}");
            Seconds(0.3f);
            Ui.Click("Today");
            Ui.Click($"Answers/{answer}");
            Seconds(0.3f);
        }
        Assert.That((Ask(), said), Is.EqualTo(((PopupMessage?)null, new[] { "yes", "yes" })));
        Loop.Clock.Utc = new DateTime(2026, 5, 2, 0, 0, 1, DateTimeKind.Utc);
        Assert.That(Ask(), Is.Not.Null, "a new day has begun");

        PopupMessage? Ask() => PopupMessage.QUESTION_TODAY(null, "march", "", "March?", "", true, Say("yes"), null);
    }

    [Test]
    public void Typed_text_is_passed_on_with_the_yes()
    {
        PopupMessage.MSG_INPUT(null, "", "A name?", "two letters", true, said.Add);
        Seconds(0.3f);
        Ui.Click("Box/Field");
        Ui.Type("Mio");
        Ui.Click("Answers/Yes");
        Assert.That(said, Is.EqualTo(new[] { "Mio" }));
    }

    [Test]
    public void Letter_shows_its_lines_and_rewards_in_order()
    {
        var mail = new MessageData
        {
            sender = "Marigold", contents = "One\r\n\r\nThree" + new string('\n', 40), spray_id = 1, spray_count = 3,
            legendary_mod_id = 3,
            legendary_mod_count = 2, gold = 500
        };
        var box = PopupMessageGM.SHOW(null, mail, true, Say("taken"), false);
        Seconds(0.3f);
        var lines = Shown(box.ScrollContent!);
        Assert.That(lines[..3].Select(line => line.Get<Label>()!.Text), Is.EqualTo(new[] { "One", "", "Three" }));
        var rewards = Shown(box.ResourcesGroup!).Select(row => row.Get<RecordCell>()!.Text!.Text).ToList();
        Assert.That(rewards, Has.Count.EqualTo(3));
        Assert.That((rewards[0].Contains("500"), rewards[1].Contains(">2<")), Is.EqualTo((true, true)),
            string.Join(" ", rewards));
        Assert.That(box.ScrollContent!.Parent!.Get<ScrollArea>()!.RelativeOffset.Y, Is.Zero);
        Ui.Pointer.Down(new(5, 5));
        Ui.Pointer.Up(new(5, 5));
        Assert.That(said, Is.Empty, "a tap outside the box does nothing");
        Ui.Press(Key.Back);
        Assert.That(said, Is.EqualTo(new[] { "taken" }));
    }

    static List<SceneObject> Shown(SceneObject parent)
    {
        var shown = new List<SceneObject>();
        foreach (var child in parent.Children)
            if (child.Active) shown.Add(child);
        return shown;
    }
}
