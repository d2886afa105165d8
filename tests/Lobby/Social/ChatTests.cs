/*
 * Tests the chat panel, its lists of lines and the notices about other players. Two tests play
 * through a battle and the lobby against a running server, where the connection, reports and
 * shared lines matter. The others load a sample account and feed messages to the game through
 * Hear, which builds the JSON that a server would send and handles it at once. Results are read
 * twice over: from the lists of the chat manager, and from the slips that the panel shows.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;
using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby.Tests;

public sealed class ChatTests : OnlineBed
{
    static ChattingPopupManager Talk => ChattingPopupManager.Instance;

    static ChattingPopupPanel Board => Talk.ChattingPopupPanel!;

    /// <summary>
    /// Needs a loaded battle, because FactoryManager.Instance is dereferenced without a check.
    /// </summary>
    static float BattleTime => FactoryManager.Instance!.ResourceManager.gameTimeManager.GetTime();

    [Test]
    public async Task Chat_works_during_a_battle_and_after_a_lost_connection()
    {
        // Both servers of this test open the same file, so the second one still knows the player
        // and the chat.
        string accounts = Path.Combine(FileInOutput.Folder, "accounts.db");
        await StartServer(accounts);
        SignIn(() => new GuestLoginHandler().register("Talker"));
        GameMaster.Instance.SetSelectedStage(1);
        GameMaster.Instance.SceneToWorldWithQuestion();
        Until(() =>
            GameMaster.Instance.LoadedScene == GameMaster.SceneType.STAGE && GameMaster.Instance.isLoadingComplete,
            "the battle");
        Until(() => Nets.IsOpenGameChatting && Talk.AllChatDataList.Count > 0, "the chat history");
        Until(() => BattleTime > 1, "the fight");
        // Taken before the chat opens; a larger value half a second later proves that the fight
        // wasn't paused.
        float before = BattleTime;

        Ui.Click("Menu/Chat");
        Seconds(0.5f);
        Assert.That(BattleTime, Is.GreaterThan(before), "the battle continues behind the chat");
        Ui.Click("Menu/Pause"); // Otherwise the battle could end before the server of a busy machine responds.
        // Needs a hero with an item in the first place of the world lineup.
        Board.ShowItemInfo(LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, true)![0]!.Item!.ID);
        var weapon = Board.Object.GetBelow<ItemDetail>()!;
        Ui.Click(weapon, "OnClickHero");
        Seconds(0.1f);
        // Own heroes come first. Pressing one doesn't leave the battle.
        Ui.Click(weapon.HeroListGroup.Object.Children[0]);
        Ui.Click(Board, "OnClickCloseInfo");
        // The tags must come out as plain characters, so the slip is compared with the whole typed
        // text.
        Write("Who is <b>awake</b>?");
        // From here on the number of own lines marks the progress: 1 typed line, 2 with the
        // phrase, 3 with the found item, 4 with the phrase said offline and 5 with the finished
        // sentence.
        Until(() => Own().Length == 1, "the own line");
        Assert.That(LastSlip(), Is.EqualTo("Who is <b>awake</b>?"));

        Ui.Click("Foot/Macro");
        Seconds(0.1f);
        Ui.Click("MacroChattingContent/Phrase");
        Until(() => Own().Length == 2, "the line with the phrase");

        UserData.Instance.IncResouce(RewardPlace.Ball,
            new AddResourceData().AddHero(LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, true)![0]!.ID), "",
            false);
        Until(() => Own().Length == 3, "the line about a found item");
        Assert.That(Own()[2].kind, Is.EqualTo(Kind.Looting));

        Type("\U0001F389");
        Ui.Click("Foot/Send");
        Seconds(0.6f);
        Assert.That(Board.ChattingInput.Text, Is.EqualTo("\U0001F389"),
            "a character without a glyph isn't sent and stays in the field");
        Ui.Click("Answers/Ok");
        Seconds(0.6f);
        // The refused character is still in the field and would otherwise stand before the next
        // text.
        Board.ChattingInput.Text = "";

        Type("This is not yet");
        // Read before the server is disposed, because the new server must listen on the same port
        // for the game to find it again.
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        Until(() => !Nets.IsOpenGameChatting, "the connection is lost");
        // Without a connection a typed line stays in the field, while a phrase is put among the
        // lines to wait. The test needs both: the text is completed later, and the phrase goes out
        // by itself.
        Ui.Click("Foot/Send");
        Ui.Click("Foot/Macro");
        Seconds(0.1f);
        Ui.Click("MacroChattingContent/Phrase");
        Seconds(0.6f);
        // Own()[1] is the same phrase, sent earlier while online, so its text is what the waiting
        // slip has to show.
        Assert.That(LastSlip(), Is.EqualTo(Own()[1].contents), "the phrase waits among the lines");
        Seconds(5);
        await StartServer(accounts, port);
        Until(() => Nets.IsOpenGameChatting, "the connection");
        Until(() => Own().Length == 4, "the phrase");
        // Typing adds to what is still in the field: "This is not yet" becomes "This is not yet
        // the end.", which is then sent as one line.
        Type(" the end.");
        Ui.Press(Key.Enter);
        Until(() => Own().Length == 5, "each line once");
        Assert.That((Own()[4].contents, Board.ChattingInput.Text), Is.EqualTo(("This is not yet the end.", "")));
        Ui.Press(Key.Back);
        Seconds(0.5f);
        Assert.That(Board.Object.Active, Is.False);
    }

    [Test]
    public void Chat_in_the_lobby_shows_others_and_can_report_them()
    {
        // Tomorrow at 18:00 local time.
        Loop.Clock.Utc = Loop.Clock.Utc.Date.AddHours(42)
            - TimeProvider.System.LocalTimeZone.GetUtcOffset(Loop.Clock.Utc);
        // The clock now stands 42 hours after the last UTC midnight, less the local offset: with
        // two hours of offset that is 16:00 UTC on the next day. Time is moved to the same moment.
        Time.Reach(Loop.Clock.Utc);
        SignIn(() => new GuestLoginHandler().register("Mio"));
        EnterView(View.main);
        Until(() => Talk.NormalChatDataList.Count > 2, "the history of the chat", step: 0.1f);

        Ui.Click("Right/Chat");
        Seconds(0.5f);
        Assert.That(Board.View.RelativeOffset.Y, Is.EqualTo(1).Within(0.01), "the newest line is visible");
        Ui.Type("Tea");
        Assert.That(Board.ChattingInput.Text, Is.EqualTo("Tea"), "the player can write at once");
        Board.ChattingInput.Text = "";
        Ui.Click("Tabs/Normal");
        Seconds(0.2f);
        var slip = Slips().Last();
        // Kept for the end of the test, where no later line may come from this reported player.
        string rude = slip.Name.Text;
        Tap(slip.Name);
        Seconds(0.1f);
        var button = slip.Declare.Get<Rect>()!;
        // Remembered before another line arrives, since a button that moved could make the player
        // press the wrong one.
        var place = button.ScreenBox().Center;
        Hear("NormalChat", new { nickname = "Sindbad", msg = "Tea?", time = (int)TimeUtil.GetUnixTimestamp() });
        Seconds(1);
        Assert.That(button.ScreenBox().Center, Is.EqualTo(place), "a new line doesn't move the button");
        Tap(slip.Declare.Get<Button>()!);
        Seconds(0.5f);
        Ui.Click("Answers/Yes");
        Until(() => Loop.Scenes.Get<PopupMessage>() is { } box && box.Desc!.Text == Lang.MSG("CHATTING_DECLARE_OK"),
            "a popup: the report is sent");
        Seconds(0.5f);
        // Back is pressed twice: first for the popup that lies over the chat, then for the chat
        // itself.
        Ui.Press(Key.Back);
        Seconds(0.5f);
        Ui.Press(Key.Back);
        Seconds(0.5f);
        Assert.That(Board.Object.Active, Is.False);

        int weapon = LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, true)![0]!.Item!.ID;
        Talk.AddItemInfo(weapon);
        Seconds(0.5f);
        Ui.Click("Tabs/System");
        // The player hasn't said anything in this test before, so the shared item is the first own
        // line and the review below is the second.
        Until(() => Own().Length == 1, "the shared line");
        Seconds(1);
        Tap(Slips().Last().Contents);
        Seconds(0.2f);
        Assert.That(Board.Object.GetBelow<ItemDetail>()!.TargetItemPanel.Script!.ID, Is.EqualTo(weapon));
        Ui.Click("InfoPanel/CloseInfo");
        Seconds(0.2f);
        Assert.That(Board.InfoPanel.Active, Is.False);
        Ui.Press(Key.Back);
        Seconds(0.5f);

        Talk.AddReview(3); // The game calls AddReview after the player has written a review.
        Until(() => Own().Length == 2, "the message");
        Ui.Click("Right/Chat");
        Seconds(1);
        Tap(Slips().Last().Contents);
        // Both conditions are needed, because the new view may already be the current one while
        // the change is still running.
        Until(() => UIViewManager.Instance.NowView() == View.book && !UIViewManager.Instance.IsChangingView(),
            "the book", step: 0.1f);
        Assert.That((Loop.Scenes.Get<BookHeroInfoView>()!.Object.ActiveInScene, Board.Object.Active),
            Is.EqualTo((true, false)));

        // Marks where the new lines begin. Skip(heard) below leaves out the older ones, among
        // which the reported player's line may stand.
        int heard = Talk.AllChatDataList.Count;
        Time.Reach(Loop.Clock.Utc += TimeSpan.FromMinutes(50));
        Until(() => Loop.Scenes.Get<ChattingAlarm>() != null, "a message about other players");
        Until(() => Talk.NormalChatDataList.Count(line => !line.isRecent) > 2, "the new line");
        Assert.That(Talk.AllChatDataList.Skip(heard).Select(line => line.nickname), Has.None.EqualTo(rude));
    }

    [TestCase("ko")]
    [TestCase("en")]
    [TestCase("es")]
    [TestCase("zh")]
    [TestCase("ja")]
    public void Every_kind_of_chat_news_has_a_text(string language)
    {
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        ScreensExhibit.LoadSampleAccount();
        // A text that still contains "{" has a placeholder that wasn't filled in. Normal lines are
        // left out, because their text comes from a player and not from the language.
        foreach (var (kind, nickname, about) in ChatExhibit.Samples().Where(sample => sample.Kind != Kind.Normal))
            Assert.That(MAKE_CHAT_DATA(kind, nickname, Lang.Instance.Encode(about), 5, false)?.contents,
                Is.Not.Null.And.Not.Empty.And.Not.Contains("{"), $"{kind}");
    }

    [Test]
    public void Invalid_chat_line_hides_no_other_and_the_length_depends_on_the_device([Values(0, 1, 2)] int graphic)
    {
        ScreensExhibit.LoadSampleAccount();
        // Set before any line arrives, since the number of lines that are kept depends on it.
        SettingManager.Instance.settingData.graphic = graphic;
        int now = (int)TimeUtil.GetUnixTimestamp();
        // Eight entries go in and three remain, so a bad one is dropped alone and doesn't end the
        // reading of the history. In a raw string literal backslashes stay in the text, so the
        // data of kind 8 holds them before its quotes.
        Hear("NormalConnect", new
        {
            t_h = new object[]
            {
                new { nickname = "Momo", kind = 0, msg = "old", time = now - 7200 },
                new { nickname = "Momo", kind = 0, msg = "<b>", time = now - 7199 },
                new { nickname = "Momo", kind = 1, msg = "999", time = now },
                new { nickname = "Momo", kind = 7, data = "%%", time = now },
                new { nickname = "Momo", kind = 7, data = Encoded("""{"item_id":-1}"""), time = now },
                new { nickname = "Momo", kind = -3, time = now },
                new { nickname = "Momo", kind = 8, data = Encoded("""{\"item_id\":1001}"""), time = now },
                new { nickname = "Momo", kind = 1, msg = "1", time = now },
            },
        });
        Assert.That(Talk.AllChatDataList.Select(line => line.kind),
            Is.EqualTo(new[] { Kind.Normal, Kind.Info, Kind.Normal }));
        Talk.OnChattingPanel();
        for (int i = 0; i < 1000; i++) Hear("NormalChat", new { nickname = "Momo", msg = $"{i}", time = now });
        // The limit for each graphic setting: with 1, for example, 60 of the 1000 lines remain.
        // The last slip must be "999", so the newest line isn't the one that is dropped.
        int most = new[] { 30, 60, 100 }[graphic];
        Assert.That((Talk.AllChatDataList.Count, Talk.NormalChatDataList.Count, LastSlip()),
            Is.EqualTo((most, most, "999")));
        Seconds(1);
        Assert.That(Board.View.RelativeOffset.Y, Is.EqualTo(1).Within(0.01), "the newest line is visible");
        // This history has n_h but no t_h. The normal list therefore gets one line, and the list
        // of all lines becomes empty instead of keeping its old content.
        Hear("NormalConnect", new { n_h = new[] { new { nickname = "Momo", kind = 0, msg = "again", time = now } } });
        Assert.That((Talk.AllChatDataList.Count, Talk.NormalChatDataList.Count), Is.EqualTo((0, 1)),
            "the history replaces all lines");
    }

    [Test]
    public void Refused_line_returns_to_the_field_and_lines_of_a_second_keep_their_order()
    {
        ScreensExhibit.LoadSampleAccount();
        int now = (int)TimeUtil.GetUnixTimestamp();
        // 29 lines are one fewer than the smallest limit of 30, so none is dropped. All have the
        // same time, which leaves only the order of arrival to sort them by.
        object[] history = [.. Enumerable.Range(0, 29)
            .Select(i => new { nickname = "Momo", kind = 0, msg = $"{i}", time = now })];
        Hear("NormalConnect", new { t_h = history });
        Assert.That(Talk.AllChatDataList.Select(line => line.contents),
            Is.EqualTo(Enumerable.Range(0, 29).Select(i => $"{i}")));

        Talk.OnChattingPanel();
        Seconds(0.5f);
        // A popup lies over it, because the notices can't be requested without a server.
        Ui.Focus = Board.ChattingInput;
        Talk.Say("Too fast", toClan: false); // Without a connection, the panel sends nothing.
        // A reply with an error code and no content stands for the server's refusal. It must bring
        // "Too fast" back into the field.
        MessageJson.Read<WebSocketHandler>(MessageJson.Write(new { H = "NormalChat", E = ErrorCode.TooFast }))!.handle(
            delegate { });
        Ui.Type("?"); // The message about the refusal has the keyboard until it is answered.
        Ui.Press(Key.Back);
        Ui.Type("!");
        // The "?" went to the popup and is missing here, while the "!" typed after Back follows
        // the returned text.
        Assert.That((Board.ChattingInput.Text, Talk.Draft), Is.EqualTo(("Too fast!", "Too fast!")));
    }

    [Test]
    public void Reminder_stays_between_older_and_newer_lines_of_the_clan_after_a_reconnect()
    {
        ScreensExhibit.LoadSampleAccount();
        int now = (int)TimeUtil.GetUnixTimestamp();
        ClanData.Instance.SetClanJoinWaitCount(2);
        // The two lines lie a minute before and after the present. The reminder isn't among them,
        // so the game has to add it itself.
        Hear("Connect", new
        {
            c_w = 2, c_m_l = Array.Empty<string>(),
            c_h = new[] { new { nickname = "Momo", kind = 0, msg = "old", time = now - 60 },
                new { nickname = "Momo", kind = 0, msg = "new", time = now + 60 } },
        });
        // The reminder has the time of its making, hence 0 between -60 and 60. One second of
        // tolerance covers a clock that ticks on after now was read.
        foreach (var lines in (List<ChatData>[])[Talk.ClanChatDataList, Talk.AllChatDataList])
            Assert.That(lines.Select(line => line.time - now), Is.EqualTo([-60, 0, 60]).Within(1));
    }

    [Test]
    public void News_of_other_players_are_shown_for_three_seconds()
    {
        ScreensExhibit.LoadSampleAccount();
        UserData.Instance.Nickname = "Mio";
        ScreensExhibit.Copy(Loop, "square");
        // The notice is inactive until there is news, so a search for visible objects alone
        // wouldn't find it.
        var toast = Loop.Scenes.Get<ChattingAlarm>(hiddenToo: true)!;
        ILobby.Current.MoveChatToast(toast.Object);
        News("Mio");
        Assert.That(toast.Object.Active, Is.False, "own messages aren't announced");
        News("Momo");
        Seconds(2);
        News("Kesto");
        Seconds(2);
        // Four seconds after Momo's news and two after Kesto's. The first would have ended at
        // three, so the second has started the time anew.
        Assert.That((toast.Object.Active, toast.AlramText.Text.Contains("Kesto")), Is.EqualTo((true, true)),
            "the second message replaces the first");
        Ui.Click("ChattingAlarm/Slip");
        Assert.That(Talk.ChattingPopupPanel!.Object.Active, "a touch opens the chat");
        // Together with the two seconds above, 3.2 seconds have passed since Kesto's news, just
        // over the three it is shown.
        Seconds(1.2f);
        Assert.That(toast.Object.Active, Is.False);
        Talk.OnClickAlram(); // As the switch in the chat does.
        News("Momo");
        Assert.That(toast.Object.Active, Is.False, "announcements are switched off");

        void News(string nickname) =>
            Hear("SystemChat", new { kind = 7, nickname, data = Encoded("""{"place":4,"hero_id":3}"""), time = 5 });
    }

    /// <summary>Handles a message as if the server had sent it.</summary>
    static void Hear(string message, object payload) =>
        MessageJson.Read<WebSocketHandler>(
            MessageJson.Write(new { H = message, C = MessageJson.Write(payload) }))!.handle(delegate { });

    static string Encoded(string text) => Lang.Instance.Encode(text);

    void Write(string text)
    {
        Type(text);
        Ui.Click("Foot/Send");
    }

    /// <summary>
    /// Clicks the field first to give it the keyboard, and keeps the text that is already there.
    /// </summary>
    void Type(string text)
    {
        Ui.Click("Foot/ChattingInput");
        Ui.Type(text);
    }

    /// <summary>
    /// Keeps the order of the list, which is why tests may pick a line by its index, such as
    /// Own()[2] for the third.
    /// </summary>
    static ChatData[] Own() => [.. Talk.AllChatDataList.Where(line => line.IsOwn)];

    /// <summary>
    /// Lets the game run briefly so that the panel can show new lines. It throws if there is no
    /// slip at all.
    /// </summary>
    string LastSlip()
    {
        Seconds(0.1f);
        return Slips().Last().Contents.Text;
    }

    static List<GameChat> Slips()
    {
        var all = new List<GameChat>();
        Board.Content.Object.CollectBelow(all);
        return all;
    }

    /// <summary>
    /// Presses at the middle of the widget on the screen. This serves slips, which are found by
    /// searching the panel and not by a fixed path.
    /// </summary>
    void Tap(Widget shown)
    {
        var at = shown.Rect.ScreenBox().Center;
        Ui.Pointer.Down(at);
        Ui.Pointer.Up(at);
    }
}
