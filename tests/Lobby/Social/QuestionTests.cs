/*
 * Plays a player who writes to the support and reads the replies, and compares the screen with the
 * questions stored for the account. Enter leads to the support view and clicks through the advice
 * shown there, Open changes to one of its pages, and Write fills in the form. A popup that follows
 * goes through Answer, which checks its text and closes it. Enter must come before Open, and the
 * writing page must be open before Write.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>Support letters on a real server, by clicks.</summary>
public sealed class QuestionTests : AccountBed
{
    static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>
    /// The panel beside the list of questions; it can be read only while that list is open.
    /// </summary>
    static QuestionAnswerPanel Letter => Loop.Current.Scenes.Get<QuestionListView>()!.Right;

    [Test]
    public async Task Question_to_the_support_is_sent_and_answered_within_an_hour()
    {
        await Begin();
        Enter();
        Open("Buttons/Write");
        foreach (string field in (string[])["When/Date", "When/Hour", "When/Minute", "Send/Right/Subject"]) Tap(field);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "fields that were only visited report no error");
        // The date is typed as year, month and day with two digits each, so 261340 asks for month
        // 13. The check runs when Write leaves the field.
        Write("Category", 4, "When/Date", "261340");
        Refused("INPUT_FORMAT_ERROR_MONTH");
        // Hours end at 23 and minutes at 59, so 24 and then 60 are the first values to be refused.
        Write("Category", 4, "When/Date", "261231", "When/Hour", "24");
        Refused("INPUT_FORMAT_ERROR_HOUR");
        Write("Category", 4, "When/Hour", "23", "When/Minute", "60");
        Refused("INPUT_FORMAT_ERROR_MINUTE");
        Write("Category", 4, "When/Minute", "59");
        Tap("Agree");
        Tap("Submit");
        // The date is valid by now, but subject and contents are still empty.
        Refused("INPUT_TEXT");
        // Entry 0 of the list stands for no choice and is refused at sending. The subject holds a
        // color tag and a placeholder, to show later that neither is interpreted.
        Write("Category", 0, "Send/Right/Subject", "<color=red>{0}", "Send/Right/Contents", "It hops.");
        Tap("Submit");
        Refused("SELECT_SORT_DESC");
        Write("Category", 4);
        Tap("Submit");
        Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG("QUESTION_COMPLETE"))));
        Seconds(1);

        Open("Buttons/Mine");
        Until(() => Letter.Letter.Active, "the letter");
        Assert.That(Letter.Subject.DisplayedText, Is.EqualTo("<color=red>{0}"), "the text is shown as written");
        // No answer is marked yet, and the three fields 261231, 23 and 59 have been stored as one
        // time.
        Assert.That(
            (Loop.Scenes.Get<QuestionListView>()!.View.RowOf(0)!.Find("State")!.Active,
                StoredEntries.ReadQuestions(Accounts, "ada")[0].run_time), Is.EqualTo((false, "26-12-31 23:59:00")));

        // The server answers by its clock, so an hour is skipped. The list is then left and opened
        // again to load the new state.
        Loop.Clock.Utc = Loop.Clock.Utc.AddHours(1);
        Time.Reach(Loop.Clock.Utc);
        Lobby.PopView();
        Seconds(1);
        Open("Buttons/Mine");
        Until(() => Loop.Scenes.Get<QuestionListView>()!.View.RowOf(0)?.Find("State")!.Active == true,
            "the list shows that there is an answer", 10);
        DiscardDataAndSignIn(); // The answer is still there after a restart.
        Enter();
        Open("Buttons/Mine");
        Until(() => Letter.Letter.Active && Letter.Answers.Object.Children[0].Active, "the answer");
        Assert.That(Loop.Scenes.Get<QuestionListView>()!.View.RowOf(0)!.Find("State")!.Active);
    }

    [Test]
    public async Task Many_questions_are_listed_page_by_page()
    {
        await Begin();
        StoredEntries.ChangeQuestions(Accounts, "ada", questions =>
        {
            // The numbers start at 1 but the titles at 0, so the newest of the 25 questions is No.
            // 24.
            for (int i = 0; i < 25; i++) questions.Add(new(i + 1, $"No. {i}", "again", 7, "", "", "", default));
        });
        Enter();
        Open("Buttons/Mine");
        var list = Loop.Scenes.Get<QuestionListView>()!.View;
        for (int row = 24; row >= 0; row--)
        {
            // The newest question is at the top: No. 24 is row 0 and No. 0 is row 24. Scrolling is
            // repeated in the wait because the page with that row may not be loaded yet.
            Until(() => { list.ScrollTo(24 - row); return list.RowOf(24 - row) != null; }, $"mail {row}");
            Assert.That(list.RowOf(24 - row)!.Get<Label>("Title")!.Text, Is.EqualTo($"No. {row}"));
        }

        Lobby.PopView();
        Seconds(1);
        Open("Buttons/SkillTip");
        var talk = Loop.Scenes.Get<QuestionSkillTipView>()!.Talk;
        int words = 0;
        foreach (string tab in (string[])["CONDITION", "STATE", "GENERAL"])
        {
            Tap($"Tabs/{tab}");
            foreach (var word in Loop.Scenes.Get<QuestionSkillTipView>()!.Content.Object.Children)
            {
                // Inactive entries are not on screen and would spoil the count.
                if (!word.Active) continue;
                Ui.Click(word);
                Assert.That(talk.Text, Does.Contain(word.Get<Label>("Label")!.Text));
                words++;
            }
        }
        // The three tabs together must offer as many words as the list has with a tab, so a
        // missing or repeated word is noticed.
        Assert.That(words, Is.EqualTo(BuffString.GET_LIST().Count(word => word.tab != BuffString.Tab.None)));
    }

    [Test]
    public async Task Refused_late_or_lost_request_keeps_the_text_of_a_question()
    {
        await Begin();
        foreach (string subject in (string[])["One", "Two"])
        {
            bool isSent = false;
            // Sent without the form, one after the other, so that "Two" is the newer question and
            // becomes row 0.
            CustomerWrite.Request(subject, $"{subject} it is.", 7, "", "", "", _ => isSent = true);
            Until(() => isSent, "the letter is sent");
            Ui.Click("Answers/Ok");
            Seconds(0.5f);
        }
        Enter();
        Open("Buttons/Mine");
        Until(() => Letter.Letter.Active && Letter.Subject.Text == "Two", "the newer letter");
        await using var between = new FakeServer { ForwardTo = Server.Address };
        ContentManager.SET_SERVER_URL("GAME1");

        var list = Loop.Scenes.Get<QuestionListView>()!.View;
        // Holds back the replies while two letters are chosen in quick succession, first "One" and
        // then "Two".
        between.ReplyGate = new();
        Ui.Click(list.RowOf(1)!);
        Seconds(0.3f);
        Assert.That(Letter.Letter.Active, Is.False, "no text of another letter");
        Ui.Click(list.RowOf(0)!);
        between.ReplyGate.SetResult();
        between.ReplyGate = null;
        Until(() => Letter.Letter.Active, "the open letter");
        Assert.That(Letter.Contents.Text, Is.EqualTo("Two it is."));
        // Waits on, because the reply for "One" might still arrive and must not replace the text
        // of the letter chosen last.
        Seconds(1);
        Assert.That(Letter.Contents.Text, Is.EqualTo("Two it is."), "the newest answer is shown");

        Lobby.PopView();
        Seconds(1);
        Open("Buttons/Write");
        Write("Category", 8, "Send/Right/Subject", "Three", "Send/Right/Contents", "Is lost.");
        Tap("Agree");
        between.ForwardTo = null;
        between.Reply = """{"E":"1"}""";
        Tap("Submit");
        Answer(_ => { });
        // The refused letter never reached the server, so two are stored, and the form keeps its
        // text for another try.
        Assert.That((Loop.Scenes.Get<QuestionSendView>()!.Contents.Text, StoredEntries.ReadQuestions(Accounts, "ada").Count),
            Is.EqualTo(("Is lost.", 2)));
        between.ForwardTo = Server.Address;
        // Sends again without filling in anything, which works only if the text, the category and
        // the agreement were kept.
        Tap("Submit");
        Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG("QUESTION_COMPLETE"))));
        Assert.That(StoredEntries.ReadQuestions(Accounts, "ada"), Has.Count.EqualTo(3));
    }

    [Test]
    public async Task Unfinished_question_stays_until_it_is_sent()
    {
        await Begin();
        Enter();
        Open("Buttons/Write");
        Write("Category", 8, "Send/Right/Subject", "Hat", "Send/Right/Contents", "Where is");
        // Leaves the form by way of another view; coming back must bring the unfinished text with
        // it.
        Tap("Right/YarnHouse");
        Until(() => Lobby.NowView() == View.relayStation && !Lobby.IsChangingView(), "the Yarn House", step: 0.1f);
        Tap("BackButton");
        Until(() => Lobby.NowView() == View.question && !Lobby.IsChangingView(), "the letter again", step: 0.1f);
        Assert.That(Shown(), Is.EqualTo((8, "Hat", "Where is")));

        Enter(); // The lobby is loaded again, as after a battle.
        Open("Buttons/Write");
        Assert.That(Shown(), Is.EqualTo((8, "Hat", "Where is")));
        Tap("Agree");
        Tap("Submit");
        Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG("QUESTION_COMPLETE"))));
        Seconds(1);
        Open("Buttons/Write");
        // Sending clears the draft, so a newly opened form has no category and no text.
        Assert.That(Shown(), Is.EqualTo((0, "", "")));

        // Finds the form anew at each call, because it may have been loaded again since the last
        // one.
        static (int, string, string) Shown()
        {
            var sheet = Loop.Current.Scenes.Get<QuestionSendView>()!;
            return (sheet.Category.Chosen, sheet.Subject.Text, sheet.Contents.Text);
        }
    }

    /// <summary>
    /// Doesn't sign in by itself; a test that needs a restart calls DiscardDataAndSignIn first.
    /// </summary>
    void Enter()
    {
        EnterView(View.main);
        if (!Loop.Scenes.Find("ETCContents")!.Active) Tap("ETC");
        Seconds(0.7f);
        Tap("Question");
        Until(() => Lobby.NowView() == View.question && !Lobby.IsChangingView(), "the support view", step: 0.1f);
        Until(() =>
        {
            // The advice has several steps, so each check clicks whatever it points at until the
            // tutorial has ended.
            if (TutorialManager.Instance.tutorialCanvas is { Destroyed: false, IsReady: true } word)
                Ui.Click(word.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea");
            return !TutorialManager.Instance.isPlayTutorial();
        }, "the advice has been read", step: 0.1f);
    }

    void Open(string button)
    {
        Tap(button);
        Until(() => !Loop.Scenes.Get<QuestionView>()!.Object.Get<UIView>()!.IsChangingView, "the page", step: 0.1f);
    }

    /// <summary>Fills in fields: name and value in turn. A number selects an entry of the list.</summary>
    void Write(params object[] fields)
    {
        // Names and values must come in pairs; an odd number of arguments would read past the end
        // of the array.
        var sheet = Loop.Scenes.Get<QuestionSendView>()!.Object;
        for (int i = 0; i < fields.Length; i += 2)
        {
            // The name beside a number is not used: the number goes to the drop-down list found
            // below the form.
            if (fields[i + 1] is int chosen) sheet.GetBelow<DropDown>()!.Chosen = chosen;
            else
            {
                // Emptied first so that the typed text doesn't follow an earlier value, as when
                // the hour 24 is corrected to 23.
                Loop.Scenes.Find((string)fields[i])!.Get<TextInput>()!.Text = "";
                Tap((string)fields[i]);
                Ui.Type((string)fields[i + 1]);
                // Leaving the field ends the input and sets off its check, so a refusal can appear
                // before the form is sent.
                Ui.Focus = null;
            }
        }
    }

    void Refused(string why) => Answer(box => Assert.That(box.Desc!.Text, Is.EqualTo(Lang.MSG(why))));

    void Answer(Action<PopupMessage> check)
    {
        // A popup that was just closed may still be found, so destroyed ones are passed over.
        Until(() => Loop.Scenes.Get<PopupMessage>() is { Destroyed: false }, "a popup", step: 0.1f);
        Seconds(0.5f);
        // Runs before the click, while the popup still has its text.
        check(Loop.Scenes.Get<PopupMessage>()!);
        Ui.Click("Answers/Ok");
        Seconds(0.5f);
    }
}
