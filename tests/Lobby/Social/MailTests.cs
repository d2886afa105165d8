/*
 * Drives the lobby's mail view through clicks against a real server and compares what the screen
 * shows with what the server has stored. A test usually prepares the account with Change,
 * ChangeMail or Put, then calls Enter to sign in, OpenBox to reach the letters and Take to collect
 * one. Preparation comes before Enter, because signing in is what brings the changed account to
 * the client. The view lists letters newest first, so the last stored letter is row 0. Refused and
 * Answer close the popup that a failed request leaves behind, so that later clicks reach the view
 * again.
 */
using System.Text.Json;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The mail view on a real server, by clicks.</summary>
public sealed class MailTests : AccountBed
{
    /// <summary>
    /// Full is the amount at which a mod or item has no more room, so the hundredth copy has to
    /// wait in the mail.
    /// </summary>
    const int Bookmark = 2, Full = 99;

    static UIViewManager Lobby => UIViewManager.Instance;

    static UserData User => UserData.Instance;

    /// <summary>
    /// The client's number of waiting letters. It can exceed Rows, because the list loads its
    /// letters in pages of 20: with 50 letters left, Count is 50 while Rows is 20.
    /// </summary>
    static int Count => UIDataManager.Instance.messageCount;

    static ScrollList List => Loop.Current.Scenes.Get<MailList>()!.View;

    [Test]
    public async Task Footprint_of_the_day_leads_to_its_present()
    {
        await Begin();
        Enter();
        PopupAttendance.SHOW(null);
        Seconds(2);
        // The day to click depends on how often the account has attended, so its name is built
        // from the record.
        Ui.Click($"Attendance/Days/{UserRecord.Instance.AttendanceCount}Day");
        Until(() => List.RowOf(0) is { ActiveInScene: true }, "the letters");
        Assert.That(List.RowOf(0)!.Get<Message>()!.Title.Text, Is.EqualTo($"[{Lang.MSG("PlaceAttendance")}]"));
    }

    [Test]
    public async Task Hundredth_copy_waits_in_the_mail_until_there_is_room_and_is_in_the_history()
    {
        await Begin();
        var content = GameContent.Find();
        ChangeMail(mail => mail.Clear());
        // With every mod and item at 99, whatever mod the balls hold finds no room and is sent as
        // a letter.
        Change(account =>
        {
            foreach (int id in content.ModRanks.Keys) account.Mods.Put(id, Full);
            foreach (int id in content.Items.Keys) account.Items.Put(id, Full);
        });
        Enter();
        Lobby.PushView(View.relayStation);
        Until(() => !Lobby.IsChangingView(), "the ball view", step: 0.1f);
        Seconds(1);
        Tap("NormalBall/Basket");
        Tap("Till/AutoButton");
        Tap("Till/OpenButton");
        Until(() => User.Ball == 0, "all balls are opened", step: 0.1f);
        // A common mod, because the test takes apart only common ones.
        var letter = ReadMail().Last(one => one.normal_mod_id > 0 && content.ModRanks[one.normal_mod_id] == 0);

        Enter();
        int waiting = ReadMail().Count;
        Until(() => Count == waiting && NotificationBadges.HasBadge("Message"), "the badge of the mail button");
        OpenBox();
        // Turns the stored order round to get the row on screen: of five stored letters, index 4
        // is row 0 and index 0 is row 4.
        int row = ReadMail().AsEnumerable().Reverse().ToList().FindIndex(one => one.seq == letter.seq);
        Take(row);
        Assert.That(List.RowOf(row)!.Get<Message>()!.Title.Text, Is.EqualTo($"[{Lang.MSG("PlaceBall")}]"),
            "a single ball");
        Refused(ErrorCode.NoRoom);
        // The refused letter must still be stored. The same row number is used again below, which
        // works only while the mailbox is unchanged.
        Assert.That(ReadMail(), Has.Count.EqualTo(waiting));

        // Makes room by converting common mods to chips. This is why the letter was chosen among
        // mods of rank 0.
        Lobby.GoMain();
        Until(() => Lobby.IsMain() && !Lobby.IsChangingView(), "the main view", step: 0.1f);
        ToChipMixPopup.SHOW(ToChipYield.Kind.Mod);
        Seconds(1);
        Tap("Ranks/Normal"); // The first press selects the common mods, the second one adds them all.
        Tap("Ranks/Normal");
        Unravel();
        // Either the mod is no longer owned at all, or fewer than 99 copies are left; both make
        // room for the one in the letter.
        Until(() => !User.GetModCount(letter.normal_mod_id, out int left) || left < Full,
            "some mods are converted to chips");
        Seconds(1);
        Loop.Scenes.Get<ToChipMixPopup>()!.GoBack();

        Enter();
        OpenBox();
        // Counted before the letter is taken, so that exactly one new entry can be expected after
        // the next sign-in.
        int told = RecordManager.Instance.History.Count;
        Take(row);
        Until(() => Count == waiting - 1, "the reward");
        Enter(); // Signs in again, as after a restart.
        Assert.That(RecordManager.Instance.History, Has.Count.EqualTo(told + 1));
        Assert.That(ReadMail().Exists(one => one.seq == letter.seq), Is.False);
    }

    [Test]
    public async Task Mailed_hero_who_is_owned_becomes_super_balls_and_an_empty_mailbox_says_so()
    {
        await Begin();
        // The hero comes second and is therefore row 0; the gold stays behind for the button that
        // takes everything. An owned hero is picked so that super balls are paid in its place.
        Put(
            [new MessageData { gold = 500 },
                new MessageData { hero_id = HeroData.HEROES_LIST.First(hero => hero.IsOwn).ID }]);
        Enter();
        int balls = User.BallSuper;
        OpenBox();
        Take(0);
        Until(() => Count == 1 && User.BallSuper == balls + TodayHeroPrices.Hero, "the super ball");
        Tap("Letters/ReceiveAll");
        Until(() => Loop.Scenes.Find("Letters/Left/NoMessage") is { ActiveInScene: true } && Count == 0,
            "the text of the empty mailbox");
    }

    [Test]
    public async Task All_taken_letters_disappear_in_turn_and_no_news_covers_them()
    {
        await Begin();
        Put([.. Enumerable.Range(0, 4).Select(_ => new MessageData { gold = 10 })]);
        Enter();
        OpenBox();
        var toast = TopPanel.Instance.ChattingAlarm.Get<ChattingAlarm>()!;
        // Sent while the letters are open: the news must stay hidden there, or it would cover
        // them.
        toast.Show(new() { nickname = "Momo", contents = "found a very long and very golden thing" });
        Assert.That(toast.Object.Active, Is.False);
        Ui.Click("Letters/ReceiveAll");
        var left = new HashSet<int>();
        // Add returns false for a number seen before, so the wait ends at the moment when 0 is
        // counted for the first time. The short step is needed to catch each number on the way
        // down.
        Until(() => left.Add(Enumerable.Range(0, 4).Count(i => !IsTaken(i))) && left.Contains(0), "the last letter",
            step: 0.02f);
        // Letters that vanished together would jump from 4 to 0 and leave 3, 2 and 1 out of the
        // set.
        Assert.That(left, Is.SupersetOf([3, 2, 1]));

        // A row that is gone gives null, which differs from false and so counts as taken, like a
        // row whose effect is running.
        static bool IsTaken(int row) => List.RowOf(row)?.Get<Message>()!.ReceiveEffect.Active != false;
    }

    [Test]
    public async Task Taken_letters_are_gone_when_the_player_returns_from_another_screen()
    {
        await Begin();
        Put([.. Enumerable.Range(0, 4).Select(_ => new MessageData { gold = 10 })]);
        Enter();
        OpenBox();
        Tap("Letters/ReceiveAll");
        // Checks at frame steps, so that the view is left right after the reply, when letters may
        // still be disappearing.
        Until(() => Count == 0, "the reply", step: FrameTime);
        Lobby.PushView(View.hero);
        Until(() => Lobby.NowView() == View.hero && !Lobby.IsChangingView(), "the heroes", step: 0.1f);
        Lobby.PopView();
        Until(() => Lobby.NowView() == View.message && !Lobby.IsChangingView(), "the letters", step: 0.1f);
        Until(() => Loop.Scenes.Find("Letters/Left/NoMessage")!.ActiveInScene, "the empty box", step: 0.1f);
    }

    [Test]
    public async Task All_of_250_letters_can_be_scrolled_to_and_those_without_room_stay()
    {
        await Begin();
        // Every fifth letter holds a mod, which makes 50 mods and 200 letters of 10 gold, 2000
        // gold in all.
        Put([.. Enumerable.Range(0, 250)
            .Select(i =>
                i % 5 == 0
                    ? new MessageData { normal_mod_id = Bookmark, normal_mod_count = 1 }
                    : new MessageData { gold = 10 })]);
        // Fills up just the difference to 99, so that none of the 50 mod letters can be taken.
        Change(account => account.Mods.Put(Bookmark, Full - account.Mods.GetValueOrDefault(Bookmark)));
        Enter();
        int gold = User.Gold;
        OpenBox();
        Assert.That(Count, Is.EqualTo(250));
        // Runs through 20, 40 and so on up to 240. Each round turns the wheel until more rows than
        // that are loaded; the last one needs a row beyond 240.
        for (int shown = 20; shown < 250; shown = Math.Min(250, shown + 20))
        {
            Until(() =>
            {
                Ui.Pointer.Move(Loop.Scenes.Find("Letters/Right/View")!.Get<Rect>()!.ScreenBox().Center);
                Ui.Pointer.Wheel(-3);
                return Rows > shown;
            }, $"more than {shown}");
        }
        List.ScrollTo(123);
        // Row 123 is the stored letter 249 - 123 = 126. As 126 % 5 is 1, it holds gold and not a
        // mod.
        Take(123);
        Until(() => Count == 249 && User.Gold == gold + 10, "one mail from the middle of the list");
        Seconds(1);
        Tap("Letters/ReceiveAll");
        // Counted from before the single letter: its 10 gold and the 1990 of the other 199 letters
        // make 2000.
        Until(() => User.Gold == gold + 2000, "the gold of all mails");
        Refused(ErrorCode.NoRoom);
        // The list starts over with its first page, although 50 letters remain.
        Until(() => Rows == 20, "the remaining mails, from the first one");
        Assert.That(
            (Count, ReadMail().Count, ReadAccount().Gold,
                ReadMail().TrueForAll(letter => letter.normal_mod_id == Bookmark)),
                Is.EqualTo((50, 50, User.Gold, true)));
    }

    [Test]
    public async Task Gifts_are_as_large_when_the_mail_is_opened_again()
    {
        await Begin();
        Put([new MessageData { gold = 10, chip = 5 }]);
        Enter();
        // The second visit matters: a scale left over from the first opening would show only then.
        for (int visit = 0; visit < 2; visit++)
        {
            OpenBox();
            Seconds(1);
            Assert.That(List.RowOf(0)!.Get<Message>()!.Gifts.Transform.LocalScale.X, Is.EqualTo(1), $"visit {visit}");
            Lobby.GoMain();
            Until(() => Lobby.IsMain() && !Lobby.IsChangingView(), "the main view", step: 0.1f);
        }
    }

    [Test]
    public async Task Letters_of_the_next_page_follow_when_the_first_ones_are_taken_one_by_one()
    {
        await Begin();
        // Three letters more than a page of 20. After 20 are taken, Rows can stay above zero only
        // if the next page has been loaded.
        Put([.. Enumerable.Range(0, 23).Select(_ => new MessageData { gold = 10 })]);
        Enter();
        OpenBox();
        // Stops with one letter left, because the wait also asks for a row to be there.
        for (int left = 22; left > 0; left--)
        {
            Take(0);
            Until(() => Count == left && Rows > 0, $"{left} letters are left, and the next one is there", step: 0.1f);
        }
    }

    [Test]
    public async Task Letters_expire_and_old_notices_are_removed()
    {
        await Begin();
        Put([new MessageData { gold = 500 }, new MessageData { gold = 7 }]);
        // An account without a start date gets no mails for new players.
        ChangeMail(mail => mail[0].delete_date = MessageTime.Write(Loop.Clock.Utc.Date.AddDays(1)));
        Change(account => account.Begun = default);
        Enter();
        OpenBox();
        Tap("Tabs/Row/Notice");
        Until(() => Loop.Scenes.Find("Notices/Left/View/Content/Notice") is { ActiveInScene: true }, "a notice",
            step: 0.1f);
        var oldest = RecordManager.Instance.GetNoticeDataList().MinBy(notice => notice.number)!;
        // Remembered before the clock moves, because the list on screen still has the old rows
        // when the last of them is clicked below.
        int notices = RecordManager.Instance.GetNoticeDataList().Count;
        // Nine days are longer than any event or season. After the first step the server may still take its clock for
        // wrong.
        foreach (int days in (int[])[8, 1])
        {
            Loop.Clock.Utc = Loop.Clock.Utc.AddDays(days);
            Time.Reach(Loop.Clock.Utc);
            // Sends a request after each step so that the server meets the new time before the
            // next one.
            Fablemarch.Game.Net.Http.SessionCheck.Request();
            WaitForReplies();
        }
        Ui.Click(Loop.Scenes.Find("Notices/Left/View/Content")!.Children[notices - 1]);
        Until(() => Loop.Scenes.Get<PopupMessageGM>() != null, "a popup about the removed notice");
        Assert.That(RecordManager.Instance.GetNoticeDataList().Exists(notice => notice.number == oldest.number),
            Is.False);
        Loop.Scenes.Get<PopupMessageGM>()!.close();
        Seconds(1);
        Tap("Tabs/Row/Message");
        Until(() => Rows == 1, "one mail has expired");
        // The days have moved on, so the earlier stamp no longer counts as today's. Without a new
        // one, signing in could add an attendance letter and spoil the count of one.
        Change(Stamp);
        Enter();
        OpenBox();
        Assert.That((Rows, Count), Is.EqualTo((1, 1)));
    }

    [Test]
    public async Task Letter_shows_its_remaining_time_in_any_time_zone()
    {
        // Tokyo is nine hours ahead of UTC, so a date wrongly read as local time would show up as
        // a different remaining time. The override ends with the test.
        using var tokyo = new TimeZoneOverride("Asia/Tokyo");
        await Begin();
        Put([new MessageData { gold = 500 }]);
        Enter();
        OpenBox();
        double left = (MessageTime.Read(ReadMail()[0].delete_date) - Loop.Clock.Utc).TotalSeconds;
        Assert.That(List.RowOf(0)!.Get<Label>("Time")!.Text,
            Is.EqualTo(UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false)));
    }

    [Test]
    public async Task Refused_late_or_lost_mail_request_changes_nothing()
    {
        await Begin();
        Put([new MessageData { gold = 500 }, new MessageData { gold = 7 }]);
        Enter();
        OpenBox();
        // Put between client and server after the letters are open, so the sign-in and the first
        // list are not affected by it.
        await using var between = new FakeServer { ForwardTo = Server.Address };
        ContentManager.SET_SERVER_URL("GAME1");
        int gold = User.Gold;

        (between.ForwardTo, between.Reply) = (null, """{"E":"1"}""");
        Take(0);
        Refused(ErrorCode.Unclear);
        Tap("Letters/ReceiveAll");
        Refused(ErrorCode.Unclear);
        Tap("Tabs/Row/Notice");
        Ui.Click(Loop.Scenes.Find("Notices/Left/View/Content")!.Children[0]);
        Refused(ErrorCode.Unclear);
        Tap("Tabs/Row/Message");
        Seconds(1);
        Assert.That((Rows, Count, User.Gold), Is.EqualTo((2, 2, gold)));

        between.ForwardTo = Server.Address;
        // The gate holds back the reply until SetResult. It is then removed so that later replies
        // pass at once.
        between.ReplyGate = new();
        Take(0);
        Seconds(1);
        between.ReplyGate.SetResult();
        between.ReplyGate = null;
        // Row 0 is the letter stored last, the one with 7 gold.
        Until(() => User.Gold == gold + 7, "the reward");
        Until(() => Rows == 1 && Count == 1, "one mail is left", step: 0.1f);

        // Changing tabs asks for the letters again. That request is lost, and the list has to keep
        // what it already knew.
        between.AbortsRequests = true;
        Tap("Tabs/Row/Record");
        Tap("Tabs/Row/Message");
        Answer();
        Assert.That((Rows, Count), Is.EqualTo((1, 1)), "the known mails stay in the list");
    }

    [Test]
    public async Task Welcome_letter_comes_on_the_first_day_in_the_language_of_the_last_login()
    {
        await Begin();
        // Without the stamp, the attendance reward would be a second letter beside the welcome
        // letter.
        Change(Stamp);
        Enter();
        Assert.That(Count, Is.EqualTo(1));
        OpenBox();
        Seconds(0.7f);
        int gold = User.Gold;
        Ui.Click(List.RowOf(0)!.Part("ShowButton"));
        Until(() => Loop.Scenes.Get<PopupMessageGM>() != null, "the letter");
        Assert.That(Loop.Scenes.Get<PopupMessageGM>()!.Sender!.Text, Is.EqualTo("The Wardens"));
        // Closing the letter after reading also takes its reward; no other button is pressed
        // before the mailbox is empty.
        PopupManager.Instance.ClosePopup();
        Until(() => Count == 0 && User.Gold == gold + GameContent.Find().Events.letters["first"].gold,
            "the reward of all mails");

        Change(account => account.AddAdminLetter("last", GameContent.Find(), Loop.Clock.Utc));
        // Set before signing in, because the letter is shown in the language of the last login.
        SettingManager.Instance.settingData.local = (int)Lang.Language.jpn;
        Enter();
        OpenBox();
        Assert.That(List.RowOf(0)!.Get<Label>("Title")!.Text, Is.EqualTo("最後のページのあと"));
    }

    [Test]
    public async Task Letter_taken_with_all_others_can_still_be_read()
    {
        await Begin();
        Change(Stamp);
        Enter();
        OpenBox();
        string title = List.RowOf(0)!.Get<Label>("Title")!.Text;
        Tap("Letters/ReceiveAll");
        Until(() => Count == 0, "all are taken");
        Enter(); // Signs in again, as after a restart.
        // OpenBox can't be used here: it waits for at least one row, and the mailbox is empty now.
        if (!Loop.Scenes.Find("ETCContents")!.Active) Tap("ETC");
        Seconds(0.7f);
        Tap("Message");
        Until(() => Lobby.NowView() == View.message && !Lobby.IsChangingView(), "the mail view", step: 0.1f);
        Tap("Tabs/Row/Record");
        Until(() => Loop.Scenes.Get<Record>() != null, "the history", step: 0.1f);
        Tap("Content/Record/Read");
        Until(() => Loop.Scenes.Get<PopupMessageGM>() != null, "the letter");
        // The letter can be read from the history, but without its gifts, since they have been
        // given.
        Assert.That(
            (Loop.Scenes.Get<PopupMessageGM>()!.Sender!.Text,
                Loop.Scenes.Get<PopupMessageGM>()!.ResourcesGroup!.Active), Is.EqualTo((title, false)));
    }

    /// <summary>
    /// The rows loaded so far, not the number of letters in the mailbox.
    /// </summary>
    static int Rows => Loop.Current.Scenes.Get<MailList>()!.Count;

    /// <summary>
    /// Drops what the client knows and signs in anew, so it serves both as the first start and as a
    /// restart.
    /// </summary>
    void Enter()
    {
        DiscardDataAndSignIn();
        EnterView(View.main);
    }

    /// <summary>
    /// Starts from the main view and needs a mailbox with letters, or the wait for the first row
    /// fails. The menu button is pressed only if the menu is closed.
    /// </summary>
    void OpenBox()
    {
        if (!Loop.Scenes.Find("ETCContents")!.Active) Tap("ETC");
        Seconds(0.7f);
        Tap("Message");
        Until(() => Lobby.NowView() == View.message && !Lobby.IsChangingView() && Rows > 0, "the letters", step: 0.1f);
    }

    /// <summary>
    /// Scrolls first, because a row outside the visible part may have no object to click. It
    /// doesn't wait for the reply; the caller waits for the reward or the refusal.
    /// </summary>
    void Take(int row)
    {
        List.ScrollTo(row);
        Seconds(0.7f);
        Ui.Click(List.RowOf(row)!.Part("GetButton"));
    }

    /// <summary>Holds the button until everything is taken apart.</summary>
    void Unravel()
    {
        var at = Loop.Scenes.Find("ExcuteManager/Hold")!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(at);
        Seconds(2.1f);
        Ui.Pointer.Up(at);
    }

    /// <summary>
    /// Compares the popup with the text for this code and then closes it, so that the next refusal
    /// can't be mistaken for this one.
    /// </summary>
    void Refused(ErrorCode code)
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, $"refusal {code}", step: 0.1f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.ERROR_MSG(code)));
        Answer();
    }

    void Answer()
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup", step: 0.1f);
        Seconds(0.5f);
        Ui.Click("Answers/Ok");
        Seconds(0.5f);
    }

    /// <summary>Marks today's attendance as given. Its reward would be another mail.</summary>
    void Stamp(Account account) => account.Attendance.Date = DateOnly.FromDateTime(Loop.Clock.Utc);

    /// <summary>
    /// Replaces the whole mailbox; the last letter of the array becomes row 0. Call it before
    /// Enter.
    /// </summary>
    void Put(MessageData[] letters)
    {
        ChangeMail(mail => mail.Clear());
        Change(account =>
        {
            Stamp(account);
            foreach (var letter in letters)
            {
                var written = account.AddLetter(new(RewardPlace.StageRandomBall), Loop.Clock.Utc);
                // AddLetter has just appended a letter with a valid number, kind and expiry date.
                // It is swapped for the wanted contents, and those three values are carried over.
                account.NewLetters[^1] = letter with { seq = written.seq, kind = written.kind,
                    delete_date = written.delete_date };
            }
        });
    }
}
