/*
 * Plays the letter box by clicks against a server whose stored accounts the tests can read and
 * change: full stocks, long lists, letters that run out, time zones, languages, and answers that
 * are wrong, late or lost. A test mostly prepares the account with Put or Change, calls Enter to
 * sign in anew so that the client learns of it, then OpenBox and Take. Known gives the server's
 * side, while Count, Rows and User give the client's, and several tests compare the two. Refused
 * and Answer clear away the message boxes, which must be gone before the next tap.
 */
using System.Text.Json;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The post before a true server, by clicks.</summary>
public sealed class MailTests : KeptBed
{
    const int Bookmark = 2, Full = 99;

    static UIViewManager Lobby => UIViewManager.Instance;

    static UserData User => UserData.Instance;

    static int Count => UIDataManager.Instance.messageCount;

    static ScrollList List => Loop.Current.Scenes.Get<MailList>()!.View;

    [Test]
    public async Task The_hundredth_copy_waits_until_some_are_unravelled_and_the_history_tells_it()
    {
        await Begin();
        var content = GameContent.Find();
        // Every mod and item is filled up to 99, so that what the balls hold finds no room and
        // goes into the mail instead.
        Change(account =>
        {
            account.Mail.Clear();
            foreach (int id in content.ModRanks.Keys) account.Mods.Put(id, Full);
            foreach (int id in content.Items.Keys) account.Items.Put(id, Full);
        });
        Enter();
        Lobby.PushView(View.relayStation);
        Until(() => !Lobby.IsChangingView(), "the Yarn House", step: 0.1f);
        Seconds(1);
        Tap("NormalBall/Basket");
        Tap("Till/AutoButton");
        Tap("Till/OpenButton");
        Until(() => User.Ball == 0, "all balls are unrolled", step: 0.1f);
        // A plain one, as are those that are unravelled.
        var letter = Known().Mail.Last(one => one.normal_mod_id > 0 && content.ModRanks[one.normal_mod_id] == 0);

        Enter();
        // Read after signing in and before anything is taken: the later checks for the same
        // number, and for one less, rest on it.
        int waiting = Known().Mail.Count;
        Until(() => Count == waiting && NotificationBadges.HasBadge("Message"), "the mark on the letter box");
        OpenBox();
        // The box lists the newest first while the account keeps the oldest first, so the mail is
        // turned round to find the row. Of three letters, the one at index 2 in the mail is row 0.
        int row = Known().Mail.AsEnumerable().Reverse().ToList().FindIndex(one => one.seq == letter.seq);
        Take(row);
        Refused(ErrorCode.NoRoom);
        // The refusal must leave the letter on the server too, not just on the screen.
        Assert.That(Known().Mail, Has.Count.EqualTo(waiting));

        Lobby.GoMain();
        Until(() => Lobby.IsMain() && !Lobby.IsChangingView(), "the square", step: 0.1f);
        ToChipMixPopup.SHOW(ToChipYield.Kind.Mod);
        Seconds(1);
        Tap("Ranks/Normal"); // Shows them; once more takes all.
        Tap("Ranks/Normal");
        Unravel();
        // A false answer means that none is left, which is room as well.
        Until(() => !User.GetModCount(letter.normal_mod_id, out int left) || left < Full, "some are buttons now");
        Seconds(1);
        Loop.Scenes.Get<ToChipMixPopup>()!.GoHome();

        Enter();
        OpenBox();
        int told = RecordManager.Instance.History.Count;
        // The same row still fits, as no letter has come or gone since the refusal.
        Take(row);
        Until(() => Count == waiting - 1, "it has come");
        Enter(); // After a restart.
        Assert.That(RecordManager.Instance.History, Has.Count.EqualTo(told + 1));
        Assert.That(Known().Mail.Exists(one => one.seq == letter.seq), Is.False);
    }

    [Test]
    public async Task Whoever_is_here_already_comes_as_golden_yarn_and_an_empty_box_waves()
    {
        await Begin();
        // The hero is written last and is therefore the newest, at row 0; the gold is left for
        // ReceiveAll.
        Put([new MessageData { gold = 500 }, new MessageData { hero_id = HeroData.HEROES_LIST.First(hero => hero.IsOwn).ID }]);
        Enter();
        int balls = User.BallSuper;
        OpenBox();
        Take(0);
        Until(() => Count == 1 && User.BallSuper == balls + TodayHeroPrices.Hero, "golden yarn");
        Tap("Letters/ReceiveAll");
        Until(() => Loop.Scenes.Find("Letters/Left/NoMessage") is { ActiveInScene: true } && Count == 0, "Bobbin waves");
    }

    [Test]
    public async Task All_of_250_letters_are_reached_by_the_wheel_and_what_has_no_room_stays()
    {
        await Begin();
        // Every fifth letter, beginning with the first, holds a bookmark: 50 of them, and 200 with
        // 10 gold each, 2000 in all.
        Put([.. Enumerable.Range(0, 250)
            .Select(i => i % 5 == 0 ? new MessageData { normal_mod_id = Bookmark, normal_mod_count = 1 } : new MessageData { gold = 10 })]);
        // What is missing is added to what is there, so the count ends at exactly 99: 3 bookmarks
        // would get 96 more.
        Change(account => account.Mods.Put(Bookmark, Full - account.Mods.GetValueOrDefault(Bookmark)));
        Enter();
        int gold = User.Gold;
        OpenBox();
        Assert.That(Count, Is.EqualTo(250));
        // The rows are awaited in steps of 20. The last round, at 240, asks for more than 240
        // rows; then Math.Min makes shown 250 and the loop ends.
        for (int shown = 20; shown < 250; shown = Math.Min(250, shown + 20))
        {
            Until(() =>
            {
                // The pointer is put over the list and the wheel turned at each try, so the
                // scrolling goes on until enough rows are there.
                Ui.Pointer.Move(Loop.Scenes.Find("Letters/Right/View")!.Get<Rect>()!.ScreenBox().Center);
                Ui.Pointer.Wheel(-3);
                return Rows > shown;
            }, $"more than {shown}");
        }
        List.ScrollTo(123);
        // Counted from the newest, row 123 is the letter written with i = 249 - 123 = 126. As 126
        // % 5 is 1, it holds gold and not a bookmark.
        Take(123);
        Until(() => Count == 249 && User.Gold == gold + 10, "one from the middle");
        Seconds(1);
        Tap("Letters/ReceiveAll");
        // The total is measured from before the single letter: its 10 and the 1990 of the other
        // 199 gold letters make 2000.
        Until(() => User.Gold == gold + 2000, "all the gold");
        Refused(ErrorCode.NoRoom);
        // After taking all, the list begins again with its first 20 rows, although 50 letters are
        // left.
        Until(() => Rows == 20, "the rest, from the start");
        Assert.That((Count, Known().Mail.Count, Known().Gold, Known().Mail.TrueForAll(one => one.normal_mod_id == Bookmark)),
            Is.EqualTo((50, 50, User.Gold, true)));
    }

    [Test]
    public async Task Letters_run_out_and_notices_are_taken_down()
    {
        await Begin();
        // The letter with 500 gold becomes Mail[0] and is made to run out at the next midnight by
        // the game's clock; the one with 7 keeps its date.
        Put([new MessageData { gold = 500 }, new MessageData { gold = 7 }]);
        // Nobody writes to him as to a newcomer.
        Change(account => (account.Mail[0].delete_date, account.Begun) = (DailyProgress.Text(Loop.Clock.Utc.Date.AddDays(1)), default));
        Enter();
        OpenBox();
        Tap("Tabs/Row/Notice");
        Until(() => Loop.Scenes.Find("Notices/Left/View/Content/Notice") is { ActiveInScene: true }, "a notice", step: 0.1f);
        // The oldest notice and the number of notices are noted before the clock moves, since
        // afterwards the client's list no longer holds that notice.
        var oldest = RecordManager.Instance.GetNoticeDataList().MinBy(notice => notice.number)!;
        int notices = RecordManager.Instance.GetNoticeDataList().Count;
        // The days add up to nine. After each jump a request is made and its answers taken in
        // before the clock moves again.
        foreach (int days in (int[])[8, 1]) // No event and no season lasts that long. On the first day the clock may be wrong.
        {
            Loop.Clock.Utc = Loop.Clock.Utc.AddDays(days);
            Time.Reach(Loop.Clock.Utc);
            Fablemarch.Game.Net.Http.SessionCheck.Request();
            TakeAnswers();
        }
        Loop.Scenes.Find("Notices/Left/View/Content")!.Children[notices - 1].Get<Button>()!.Tap();
        Until(() => Loop.Scenes.Get<PopupMessageGM>() != null, "it is gone");
        Assert.That(RecordManager.Instance.GetNoticeDataList().Exists(notice => notice.number == oldest.number), Is.False);
        Loop.Scenes.Get<PopupMessageGM>()!.close();
        Seconds(1);
        Tap("Tabs/Row/Message");
        Until(() => Rows == 1, "one has run out");
        // The clock stands nine days later than when Put stamped the account, so the stamp has to
        // be renewed before signing in, or a further letter would spoil the count of 1.
        Change(Stamp);
        Enter();
        OpenBox();
        Assert.That((Rows, Count), Is.EqualTo((1, 1)));
    }

    [Test]
    public async Task In_Tokyo_too_a_letter_tells_how_long_it_lies_there()
    {
        // The time zone holds until the end of the test. The remaining time is reckoned from the
        // delete date and the UTC clock, so the label must not shift by Tokyo's hours.
        using var tokyo = new Abroad("Asia/Tokyo");
        await Begin();
        Put([new MessageData { gold = 500 }]);
        Enter();
        OpenBox();
        double left = (DailyProgress.Read(Known().Mail[0].delete_date) - Loop.Clock.Utc).TotalSeconds;
        Assert.That(List.RowOf(0)!.Get<Label>("Time")!.Text, Is.EqualTo(UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false)));
    }

    [Test]
    public async Task What_is_refused_late_or_lost_changes_nothing()
    {
        await Begin();
        Put([new MessageData { gold = 500 }, new MessageData { gold = 7 }]);
        Enter();
        OpenBox();
        // Stands between client and server: with Behind set, requests reach the real server; with
        // Behind null, the client gets the text in Reply.
        await using var between = new PuppetServer { Behind = Server.Address };
        ContentManager.SET_SERVER_URL("GAME1");
        int gold = User.Gold;

        (between.Behind, between.Reply) = (null, """{"E":"1"}""");
        Take(0);
        Refused(ErrorCode.Unclear);
        Tap("Letters/ReceiveAll");
        Refused(ErrorCode.Unclear);
        Tap("Tabs/Row/Notice");
        Loop.Scenes.Find("Notices/Left/View/Content")!.Children[0].Get<Button>()!.Tap();
        Refused(ErrorCode.Unclear);
        Tap("Tabs/Row/Message");
        Seconds(1);
        // After three unclear answers both letters are still there and the gold is as before.
        Assert.That((Rows, Count, User.Gold), Is.EqualTo((2, 2, gold)));

        between.Behind = Server.Address;
        between.Held = new();
        // Row 0 is the newer letter, with 7 gold. Its answer is held back until the tab has been
        // left, so the gold must arrive without the letter list being on show.
        Take(0);
        Tap("Tabs/Row/Record"); // Whoever does not wait for it has it all the same.
        between.Held.SetResult();
        between.Held = null;
        Until(() => User.Gold == gold + 7, "it has come");
        Tap("Tabs/Row/Message");
        Until(() => Rows == 1 && Count == 1, "one is left", step: 0.1f);

        // Now the connection breaks while the letters are asked for again. After the box is
        // answered, the list must still show the one letter known before.
        between.Dies = true;
        Tap("Tabs/Row/Record");
        Tap("Tabs/Row/Message");
        Answer();
        Assert.That((Rows, Count), Is.EqualTo((1, 1)), "what is known stays");
    }

    [Test]
    public async Task The_Wardens_write_on_the_first_day_in_the_language_of_the_last_login()
    {
        await Begin();
        // The mail is not cleared here, and the stamp keeps the day's own letter away, so the one
        // counted below is the Wardens'.
        Change(Stamp);
        Enter();
        Assert.That(Count, Is.EqualTo(1));
        OpenBox();
        Seconds(0.7f);
        int gold = User.Gold;
        List.RowOf(0)!.Get<Button>("ShowButton")!.Tap();
        Until(() => Loop.Scenes.Get<PopupMessageGM>() != null, "the letter");
        Assert.That(Loop.Scenes.Get<PopupMessageGM>()!.Sender!.Text, Is.EqualTo("The Wardens"));
        // Closing the opened letter is what takes it: the 1000 gold comes without a tap on
        // GetButton.
        PopupManager.Instance.ClosePopup();
        Until(() => Count == 0 && User.Gold == gold + 1000, "their present");

        // The letter is written before the language is changed, and the sign-in in Enter comes
        // after it. The Japanese title thus shows that the words follow the login and not the time
        // of writing.
        Change(account => account.WriteAsAdmin("last", GameContent.Find(), Loop.Clock.Utc));
        SettingManager.Instance.settingData.local = (int)Lang.Language.jpn;
        Enter();
        OpenBox();
        Assert.That(List.RowOf(0)!.Get<Label>("Title")!.Text, Is.EqualTo("最後のページのあと"));
    }

    [Test]
    public async Task A_letter_that_went_with_all_the_others_can_still_be_read()
    {
        await Begin();
        Change(Stamp);
        Enter();
        OpenBox();
        // The title is noted while the letter is still in the box, because it is compared with the
        // one read from the history at the end.
        string title = List.RowOf(0)!.Get<Label>("Title")!.Text;
        Tap("Letters/ReceiveAll");
        Until(() => Count == 0, "all are taken");
        Enter(); // After a restart.
        // OpenBox can't be used here: it waits for at least one row, and the box is empty.
        if (!Loop.Scenes.Find("ETCContents")!.Active) Tap("ETC");
        Seconds(0.7f);
        Tap("Message");
        Until(() => Lobby.NowView() == View.message && !Lobby.IsChangingView(), "the post", step: 0.1f);
        Tap("Tabs/Row/Record");
        Until(() => Loop.Scenes.Get<Record>() != null, "what has come", step: 0.1f);
        Tap("Content/Record/Read");
        Until(() => Loop.Scenes.Get<PopupMessageGM>() != null, "the letter");
        // Read from the history, the letter hides its group of resources, as its contents were
        // taken already.
        Assert.That((Loop.Scenes.Get<PopupMessageGM>()!.Sender!.Text, Loop.Scenes.Get<PopupMessageGM>()!.ResourcesGroup!.Active), Is.EqualTo((title, false)));
    }

    static int Rows => Loop.Current.Scenes.Get<MailList>()!.Count;

    void Enter()
    {
        SignInAnew();
        EnterView(View.main);
    }

    /// <summary>
    /// Needs at least one letter in the box, or the wait for Rows never comes true.
    /// </summary>
    void OpenBox()
    {
        if (!Loop.Scenes.Find("ETCContents")!.Active) Tap("ETC");
        Seconds(0.7f);
        Tap("Message");
        Until(() => Lobby.NowView() == View.message && !Lobby.IsChangingView() && Rows > 0, "the letters", step: 0.1f);
    }

    void Take(int row)
    {
        // Scrolling comes first, so that a row far down the list, such as 123, can be reached and
        // tapped.
        List.ScrollTo(row);
        Seconds(0.7f);
        List.RowOf(row)!.Get<Button>("GetButton")!.Tap();
    }

    /// <summary>Held until it has burnt down.</summary>
    void Unravel()
    {
        var at = Loop.Scenes.Find("ExcuteManager/Hold")!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(at);
        Seconds(2.1f);
        Ui.Pointer.Up(at);
    }

    /// <summary>
    /// Compares the text of the box with the one for this code, then closes it through Answer, so
    /// that callers can go on tapping at once.
    /// </summary>
    void Refused(ErrorCode code)
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, $"refusal {code}", step: 0.1f);
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text, Is.EqualTo(Lang.ERROR_MSG(code)));
        Answer();
    }

    void Answer()
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a box", step: 0.1f);
        Seconds(0.5f);
        Loop.Scenes.Get<PopupMessage>()!.clickOk();
        Seconds(0.5f);
    }

    /// <summary>Today's footprint would be another letter.</summary>
    void Stamp(Account account) => account.Attendance.Date = DateOnly.FromDateTime(Loop.Clock.Utc);

    /// <summary>
    /// Each letter is first written the server's way, which gives it number, kind and delete date,
    /// and is then replaced by one with the wanted contents and those three values. The mail is
    /// cleared beforehand, so the given letters are the only ones and the last given is the newest.
    /// </summary>
    void Put(MessageData[] letters) => Change(account =>
    {
        account.Mail.Clear();
        Stamp(account);
        foreach (var letter in letters)
        {
            account.Write(new((RewardPlace)RewardPlace.StageRandomBall), Loop.Clock.Utc);
            account.Mail[^1] = letter with { seq = account.Mail[^1].seq, kind = account.Mail[^1].kind, delete_date = account.Mail[^1].delete_date };
        }
    });
}
