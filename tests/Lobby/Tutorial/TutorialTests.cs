/*
 * Plays the first day of the tutorial from start to end in different ways: by guided clicks, by
 * constant tapping, with the back key, by skipping, with restarts and with a faulty server. Most
 * tests begin as a new guest and let PlayUntil click until a condition holds, often with an action
 * of their own instead of Touch. Numbers such as 1020 or 1060 are rows of the tutorial, compared
 * with StepId in the game or with DueStep in the account on the server. Tests that complete the
 * day end with CheckWhatItBrought, which reads that account and so finds out whether matches were
 * counted twice or steps got lost.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class TutorialTests : TutorialBed
{
    /// <summary>
    /// Names of the controls that the player has to press during the first day's tutorial. If several are visible, the
    /// one that comes first in this list covers the others.
    /// </summary>
    static readonly string[] aims = ["ResumeButton", "Again/Ok", "More/Leave", "ClickPoint", "OkButton",
        "LeftHeroImage"];

    /// <summary>
    /// Goes the whole way from the title, and checks the highlight once in each row that has one.
    /// After a restart, the tutorial must not begin again.
    /// </summary>
    [Test]
    public async Task Tutorial_leads_through_a_match_and_a_battle_to_the_lobby_and_appears_once()
    {
        await BeginAtTitle();
        // The rows whose highlight has been checked.
        var lit = new HashSet<int>();
        double named = Loop.Clock.Now;
        PlayUntil(() => IsFighting && BattleContext.Controller!.isStart, "to the first blow", Look);
        Assert.That(Loop.Clock.Now - named, Is.LessThan(90), "seconds without reading time, which doubles them");
        // The full time is still left when the battle starts.
        Assert.That(BattleContext.Clock.GetRemainTime(), Is.EqualTo(300), "the clock has waited for the guides");
        PlayUntil(() => IsOver, "to the end of the day", Look);
        // A row that gains or loses its highlight changes this number.
        Assert.That(lit, Has.Count.EqualTo(14));
        CheckWhatItBrought();
        await Restart();
        Until(() => GameMaster.Instance.isLoadingComplete, "the main view");
        CloseDailyPopups();
        Assert.That((IsOver, UIViewManager.Instance.IsMain()), Is.EqualTo((true, true)));

        // Replaces Touch. The check comes before the click, because the click leads on to another
        // row. Add returns false for a row that is already in the set, so no row is checked twice.
        void Look()
        {
            if (Tutorial.tutorialCanvas is { Destroyed: false, IsReady: true, Light.IsOn: true } && lit.Add(StepId))
                CheckLight();
            Touch();
        }
    }

    /// <summary>
    /// The player never stops tapping. He moves the pointer only to what the guide shows, and rests in battles.
    /// </summary>
    [Test]
    public async Task First_day_can_be_tapped_through([Values(2, 3, 5)] int clicksPerSecond)
    {
        await Begin();
        // Until the first control is found, the taps go to the middle of the screen.
        Ui.Pointer.Move(Ui.Size / 2);
        // The condition is also the player: each time it is evaluated, he taps once. With 5 clicks
        // per second, it is evaluated every 0.2 seconds. He rests while the game loads and while a
        // battle runs.
        Until(() =>
        {
            if (!IsOver && !IsFighting && GameMaster.Instance.isLoadingComplete) TapOn();
            return IsOver;
        }, "the end of the first day", step: 1f / clicksPerSecond);
        CheckWhatItBrought();

        void TapOn()
        {
            // Takes the first name in the list that can be reached and isn't a disabled button. A
            // control without a Button passes too, since only a Button with Usable false is left
            // out.
            string? aim = Array.Find(aims,
                name => Ui.Reaches(name) && Loop.Scenes.Find(name)!.Get<Button>() is not { Usable: false });
            // Without an aim, the pointer stays where it was and taps there again, even if
            // something else has appeared under it.
            if (aim != null) Ui.Pointer.Move(Loop.Scenes.Find(aim)!.Get<Rect>()!.ScreenBox().Center);
            Ui.Pointer.Down(Ui.Pointer.At);
            Ui.Pointer.Up(Ui.Pointer.At);
        }
    }

    /// <summary>
    /// The back key goes on in texts, leaves results and closes rewards. Where there is nothing to close, the game asks
    /// whether to quit.
    /// </summary>
    [Test]
    public async Task Back_key_leads_through_the_first_day_where_no_decision_is_needed()
    {
        await Begin();
        // Sorted and without duplicates, so neither the order of the questions nor a repeated one
        // matters in the comparison below.
        var asked = new SortedSet<int>();
        PlayUntil(() => IsOver, "to the end of the day", () =>
        {
            // The question about skipping is a real decision, so it is answered with a click and
            // not with the back key.
            if (!IsSkipQuestionShown)
            {
                Ui.Press(Key.Back);
                Seconds(0.6f);
                // If the game doesn't ask about quitting, the key has done something else, and
                // PlayUntil looks at the new state. Otherwise the row is noted, the second press
                // withdraws the question, and a click leads on.
                if (!GameEnd.IsAsked) return;
                asked.Add(StepId);
                Ui.Press(Key.Back);
                Seconds(0.6f);
            }
            Touch();
        });
        // If a row is missing here, the back key now goes on by itself there. If one is added, the
        // key no longer does.
        Assert.That(string.Join(" ", asked),
            Is.EqualTo("1003 1010 1011 1012 1013 1014 1021 1031 1032 1033 1040 1041 1042 1043 1050 1052 1053"),
            "choices of heroes and buttons that lead on");
        CheckWhatItBrought();
    }

    [Test]
    public async Task Buttons_of_the_first_results_work_before_the_guide_speaks()
    {
        await Begin();
        // The match ends in row 1022 with the button Exit, the battle in row 1034 with the button
        // Home.
        foreach (var (row, button) in ((int, string)[])[(1022, "Exit"), (1034, "Home")])
        {
            // This stops as soon as the row is reached, without waiting for CanTouch, so the guide
            // need not be ready yet.
            PlayUntil(() => StepId == row && BattleContext.IsOver, "to a result");
            // Exactly one of the three buttons may be active, and it must be the expected one.
            Assert.That(new[] { "Start", "Exit", "Home" }.Where(name => Loop.Scenes.Find($"Buttons/{name}")!.Active),
                Is.EqualTo(new[] { button }));
            Seconds(0.1f);
            var at = Loop.Scenes.Find($"Buttons/{button}")!.Get<Rect>()!.ScreenBox().Center;
            Ui.Pointer.Down(at);
            Ui.Pointer.Up(at);
            Until(() => !BattleContext.IsOpen, "the result closes", 3);
        }
    }

    /// <summary>
    /// A pack with a new picture waits on the server. The game may only ask for it after the first
    /// match, and must then continue at the result. If the pack also holds a table, the game
    /// restarts later on.
    /// </summary>
    [Test]
    public async Task Tutorial_begins_before_new_packs_are_downloaded([Values] bool hasTables)
    {
        List<(string, object)> files = [("pictures/bar/new.png", ContentPackTests.Picture)];
        // The game restarts after the result.
        if (hasTables) files.Add(("tables/banner.csv", Loop.Assets.Text("tables/banner.csv")!));
        ContentPackTests.List([ContentPackTests.Pack("later", [.. files])]);
        await StartServer(Accounts, content: ContentPackTests.Shelf, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Gallery.Open("gamestart");
        PlayUntil(() => StepId == 1020 && CanTouch, "to the green");
        // The tutorial has begun, and the new picture isn't there yet.
        Assert.That((Loop.Scenes.Current.Name, Resources.Load<Sprite>("bar/new")),
            Is.EqualTo(("TutorialFlow", default(Sprite))));
        PlayUntil(() => BattleContext.IsOver, "through the match");
        Until(() => Loop.Scenes.Find("PopupPatchYES") is { Destroyed: false, ActiveInScene: true }, "the question",
            step: 0.2f);
        Seconds(1);
        Assert.That((Loop.View.Cameras.Length, Loop.View.Stages.Length), Is.EqualTo((1, 1)),
            "the field isn't visible behind the page");
        Ui.Click("PopupPatchYES");
        PlayUntil(() => StepId == 1022 && CanTouch, "to what follows");
        // After the download, the result is still open and the new picture can be loaded.
        Assert.That((IsResultShown, Resources.Load<Sprite>("bar/new")?.Width), Is.EqualTo((true, 30)));
        // Kept in order to recognize a restart, which replaces this instance.
        var match = GameMaster.Instance;
        PlayUntil(() => StepId == 1031 && CanTouch, "to the map");
        // The match was counted once, even if the game has restarted since.
        Assert.That((Loop.Scenes.Current.Name, ReadAccount().Records.TotalLeague), Is.EqualTo(("MainUI", 1)));
        Assert.That(GameMaster.Instance != match, Is.EqualTo(hasTables), "the game has restarted");
    }

    [Test]
    public async Task Skipped_tutorial_still_gives_five_heroes_and_the_first_match()
    {
        await Begin();
        // The first round skips at row 1, the second at row 1020.
        for (int i = 0; i < 2; i++)
        {
            PlayUntil(() => StepId is 1 or 1020 && CanTouch, "to a row that can be skipped");
            Seconds(1);
            Ui.Click("SkipButtion");
            // The heroes must still be chosen in the book. Going on to row 1020 here also keeps
            // the second round from stopping at row 1 again.
            if (i == 0) PlayUntil(() => StepId == 1020, "through the open book");
        }
        PlayUntil(() => StepId == 1030 && CanTouch, "through the match to Marigold");
        Ui.Click("FocusArea");
        Seconds(1);
        Ui.Press(Key.Back); // Answers the question whether to be shown round with no.
        // Both sides have to agree: the game has no lesson open, and the account on the server has
        // no step due.
        Until(() => IsOver && ReadAccount().DueStep == 0, "the end of the tutorial");
        SecondsOnline(3);
        Assert.That((ReadAccount().Heroes.Count, ReadAccount().Records.TotalLeague, DailyPopupQueue.IsOn),
            Is.EqualTo((5, 1, true)), "the daily popups appear now");
        // Equality also means that no other lesson is marked as explained.
        Assert.That(ReadAccount().Explained,
            Is.EqualTo([(int)TutorialScript.SORT.FIRST_RESEARCH_HERO, (int)TutorialScript.SORT.FIRST_SEAL]),
            "whoever goes on alone isn't led through the research later, nor held up at the seal");
        Assert.That(TutorialManager.IsComplete(TutorialScript.SORT.FIRST_RESEARCH_HERO));
    }

    /// <summary>
    /// Replaces each daily popup with one that only notes its kind. The test then decides when it
    /// closes and counts how many appear in each visit to the main view.
    /// </summary>
    [Test]
    public async Task Popups_after_the_tutorial_appear_one_per_visit()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Visit();
        CloseDailyPopups();
        var greeted = new List<DailyPopupQueue.PopupKind>();
        // Closes the popup shown last. It does nothing until one has been shown.
        Action leave = delegate { };
        // The kind Events reports itself closed at once, so it doesn't hold up the queue. The
        // others stay open until the test calls leave.
        foreach (var kind in Enum.GetValues<DailyPopupQueue.PopupKind>())
            DailyPopupQueue.Replace(kind, closed =>
            {
                greeted.Add(kind);
                if (kind == DailyPopupQueue.PopupKind.Events) closed(); // There are no events.
                else leave = closed;
            });
        Tutorial.EndDay();
        // The end of the day shows the first popup, and it is still open.
        Assert.That((greeted.Count, DailyPopupQueue.IsOn), Is.EqualTo((1, true)));
        leave();
        UIViewManager.Instance.GoMain();
        Seconds(5);
        // Closing it ends the queue for this visit. The next kind must not follow on the same
        // occasion.
        Assert.That((greeted.Count, DailyPopupQueue.IsOn), Is.EqualTo((1, false)),
            "no popup when the player leaves the main view");
        // Makes one lesson open again, so that the next visit starts it. The popups have to give
        // way to it.
        var lessons = TutorialManager.tutorialInfo!;
        lessons.complete_tutorial.Remove(TutorialScript.SORT.FIRST_RESEARCH_HERO);
        lessons.play_tutorial.Add((int)TutorialScript.SORT.FIRST_RESEARCH_HERO);
        Visit();
        Seconds(5);
        Assert.That((greeted.Count, Tutorial.isPlayTutorial()), Is.EqualTo((1, true)),
            "a tutorial is open instead of a popup");
        // With no lesson waiting, the visits below show popups again.
        lessons.play_tutorial.Clear();
        for (int visit = 0; visit < 2; visit++)
        {
            Visit();
            Seconds(5);
            leave();
        }
        // The kinds must have come in the order of the enum, each of them once, although one visit
        // showed none.
        Assert.That(greeted, Is.EqualTo(Enum.GetValues<DailyPopupQueue.PopupKind>()));

        void Visit()
        {
            GameMaster.Instance.SceneToUIFlow(View.main);
            Seconds(1);
            Until(() => GameMaster.Instance.isLoadingComplete, "the main view");
        }
    }

    /// <summary>
    /// Closes and restarts the game in each new state that can be reached, and expects the tutorial
    /// to go on from there. The test ends when the whole day has been completed with all these
    /// interruptions.
    /// </summary>
    [Test]
    public async Task Tutorial_interrupted_at_any_step_or_in_a_battle_continues_there()
    {
        await Begin();
        var seen = new HashSet<string>();
        // Names the present state: the scene during a battle, "ball" while its content is shown,
        // otherwise the number of the row. It is empty while nothing can be clicked, and such
        // moments are passed over.
        string Now() =>
            IsFighting
                ? $"{GameMaster.Instance.LoadedScene}"
                : IsBallContentShown ? "ball" : CanTouch ? $"{StepId}" : "";
        while (true)
        {
            // The pattern stores the name, so that the check for empty and the lookup use the same
            // call.
            PlayUntil(() => IsOver || (Now() is not "" and var now && !seen.Contains(now)), "to another row");
            if (IsOver) break;
            // Without this, the same state would be found again after the restart, and the loop
            // would never end.
            seen.Add(Now());
            await Restart();
            Until(() => GameMaster.Instance.isLoadingComplete, "the lobby");
            // Taken as soon as loading is complete, and compared once the tutorial can be clicked.
            // A detour through the main view would make the two differ.
            var first = UIViewManager.Instance.NowView();
            Until(() => CanTouch || IsRewardShown, $"the tutorial continues after {string.Join(' ', seen)}",
                step: 0.2f);
            Assert.That(UIViewManager.Instance.NowView(), Is.EqualTo(first),
                "no other screen was visible for a moment");
        }
        // Only a selection of the states is required, so a new row in between doesn't break the
        // test. It makes sure that both battles and the ball were interrupted.
        Assert.That(seen,
            Is.SupersetOf(
                new[] { "1", "1014", "LEAGUE", "1022", "STAGE", "1034", "1043", "1044", "1053", "ball", "1060" }));
        CheckWhatItBrought();
    }

    [Test]
    public async Task Content_of_the_first_ball_is_shown_even_after_closing_the_game()
    {
        await Begin();
        // The ball must be counted in the game and step 1060 saved on the server, otherwise the
        // restart would lead back to before the ball.
        PlayUntil(() =>
            BallSeries.IsOn && UIDataManager.Instance.SuperBallOpenCount > 0 && ReadAccount().DueStep == 1060,
            "to the first ball");
        // Closes the game twice before the reward is confirmed. Being shown once must not count as
        // having been seen.
        for (int tries = 0; tries < 2; tries++)
        {
            await Restart();
            Until(() => PopupReward.IsOn(), "the content of the ball");
            Seconds(0.5f); // The balls aren't open yet, and the game is closed again.
        }
        Until(() => Ui.Reaches("Again/Ok"), "all rewards are visible");
        Assert.That(CanTouch, Is.False, "no dialogue meanwhile");
        // This confirms the reward, so the last restart must not show it again.
        Ui.Click("Again/Ok");
        PlayUntil(() => IsOver, "to the end of the day");
        await Restart();
        Until(() => GameMaster.Instance.isLoadingComplete, "the main view");
        Seconds(1);
        Assert.That(PopupReward.IsOn(), Is.False, "shown only once");
    }

    [Test]
    public async Task New_hero_is_shown_again_until_the_player_has_confirmed()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        // A hero is queued without any ball or purchase, so only the queue can bring the reward
        // back after a restart.
        RevealQueue.Add(PopupReward.OpenKind.fellowship,
            [PopupRewardItem.GET_REWARD(PopupReward.ResourceType.hero, HeroData.GET_HERO_DATAS()[0].ID, 1)]);
        // Without a confirmation, the hero has to appear after each restart.
        for (int visits = 0; visits < 2; visits++)
        {
            await Restart();
            Until(() => PopupReward.IsOn() && Ui.Reaches("Again/Ok"), "the new hero is shown");
        }
        Ui.Click("Again/Ok");
        await Restart();
        Until(() => GameMaster.Instance.isLoadingComplete, "the main view");
        Seconds(1);
        Assert.That(PopupReward.IsOn(), Is.False, "shown only once");
    }

    /// <summary>
    /// The server refuses the first start of the battle. After the message is confirmed, the same
    /// step must send the request once more and open the battle.
    /// </summary>
    [Test]
    public async Task Battle_that_was_refused_begins_with_the_next_press()
    {
        await Begin();
        int asked = 0;
        await using var server = new FakeServer
        {
            ForwardTo = Server.Address,
            CreateReply = (path, _) => path == "/Game/StageStart" && ++asked == 1 ? """{"E":"1"}""" : null,
        };
        PlayUntil(() => asked == 1, "to the first battle of the tale");
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal");
        Tap("Answers/Ok");
        PlayUntil(() => asked == 2 && BattleContext.IsOpen, "to the battle");
    }

    /// <summary>
    /// Sends the game through the day with a server whose replies come late, as errors, empty or
    /// cut in half. It must recover each time, and nothing may be counted twice in the account.
    /// </summary>
    [Test]
    public async Task Tutorial_survives_late_refused_empty_and_damaged_replies()
    {
        await Begin();
        string[] watched = ["TutorialPlay", "LeagueStart", "LeagueEnd", "StageStart", "StageEnd", "BallOpen"];
        // Each set remembers what has already had its kind of error, so each error strikes only
        // once and a repeated attempt succeeds in the end.
        HashSet<string> refused = [], emptied = [], cut = [];
        // Returns what follows the last slash: "/Game/StageStart" becomes "StageStart". A path
        // without a slash stays whole, since -1 + 1 is 0.
        static string Name(string path) => path[(path.LastIndexOf('/') + 1)..];
        // Declared before the server is created, because the function below needs the address of
        // the server that it belongs to.
        FakeServer? line = null;
        await using var held = line = new FakeServer
        {
            ForwardTo = Server.Address,
            CreateReply = (path, body) =>
                watched.Contains(Name(path)) && refused.Add(Name(path) is "TutorialPlay" ? body : Name(path))
                    ? """{"E":"1"}"""
                    : null,
            ChangeReply = (path, answer) =>
            {
                // The game continues at the address in this file, so it must be the proxy's.
                if (Name(path) == "version.json") return answer.Replace(Server.Address.AbsoluteUri, line!.Address);
                if (!watched.Contains(Name(path))) return answer;
                // TutorialPlay is sent for many steps, so its errors are told apart by the text of
                // the answer. The other requests have one entry each.
                string text = Name(path) == "TutorialPlay" ? answer : Name(path);
                // The first answer becomes empty, the second is cut in half, and later ones pass
                // unchanged. The real server has already handled these requests, so a repetition
                // meets an account that may have moved on.
                return emptied.Add(text) ? "" : cut.Add(text) ? answer[..(answer.Length / 2)] : answer;
            },
        };
        // IsTroubled comes first because it also answers the popups and signs in again. The day
        // isn't over while it has something to do.
        PlayUntil(() => !IsTroubled() && IsOver, "to the end of the day", () =>
        {
            // The gate holds back the replies for 12 seconds after the click. It is opened before
            // the field is cleared, since afterwards nothing here could release what still waits
            // for it.
            line.ReplyGate = new();
            Touch();
            Seconds(12);
            line.ReplyGate.SetResult();
            line.ReplyGate = null;
        });
        // An incomplete response is no valid JSON.
        Faults.RemoveAll(fault => fault.Text.StartsWith("Json", StringComparison.Ordinal));
        // Each count must be at least 13. The five requests other than TutorialPlay add at most
        // five, so at least eight different steps of the tutorial had the error.
        Assert.That(new[] { refused.Count, emptied.Count, cut.Count }, Has.All.GreaterThan(2 * watched.Length),
            "most steps had each kind of error");
        CheckWhatItBrought();

        // Answers error popups. After a restart of the game, signs in again.
        bool IsTroubled()
        {
            if (Loop.Scenes.Get<PopupMessage>() is { Destroyed: false } box)
            {
                // While clicks are ignored, the popup is left alone, but the answer is still true,
                // so the player keeps waiting for it.
                if (!IgnoreClicks.isOn)
                    Ui.Click(
                        box.YesButton is { Destroyed: false, Object.ActiveInScene: true }
                            ? "Answers/Yes"
                            : "Answers/Ok");
                Seconds(0.5f);
                return true;
            }
            // In any other scene the game is running normally. In this one it is starting, so it
            // counts as troubled until the sign-in is through.
            if (Loop.Scenes.Current.Name != "StartFlow") return false;
            if (Loop.Scenes.Find("SelectServerUI") is { Destroyed: false, ActiveInScene: true })
                Ui.Click("SelectServerUI");
            return true;
        }
    }

    /// <summary>
    /// The highlight must be at the button that the lesson asks for, on narrow and wide screens, and also at the
    /// position in the table.
    /// </summary>
    void CheckLight()
    {
        // Only called while the light is on, and relies on the row having a control to press.
        var lesson = Tutorial.tutorialCanvas!;
        var control = TutorialActions.ControlOf(Tutorial.tutorialScript!)!()!;
        // The narrow width comes last, so the tutorial continues at 1280 by 720 after the check.
        foreach (int width in (ReadOnlySpan<int>)[1560, 1280])
        {
            Ui.Resize(width, 720);
            Seconds(0.2f);
            var box = control.Get<Rect>()!.ScreenBox();
            // The highlight that is shown may be off by less than one pixel.
            Assert.That(Vector2.Distance(lesson.ClickPoint.Object.Get<Rect>()!.ScreenBox().Center, box.Center),
                Is.LessThan(1), $"highlight of row {StepId} at {width}");
            // In the result of a battle, the positions of the buttons depend on the language.
            if (BattleContext.IsOpen) continue;
            // The position from the table only has to lie within the button, not at its centre.
            Assert.That(box.Contains(lesson.BoxOf(Tutorial.tutorialScript!).Center),
                $"row {StepId} at {width}: {control.Name} lies at {box}, not at {lesson.BoxOf(Tutorial.tutorialScript!)}");
        }
    }

    /// <summary>
    /// Reads the account from the server, not the state of the game. One match and one battle must
    /// be counted, no more even after repeated requests, and no step may be due.
    /// </summary>
    static void CheckWhatItBrought()
    {
        var known = ReadAccount();
        Assert.That((known.Records.TotalLeague, known.Records.TotalWorld, known.DueStep), Is.EqualTo((1, 1, 0)));
        Assert.That((known.Heroes.Count >= 5, known.Heroes.Max(hero => hero.r) >= 2), Is.EqualTo((true, true)),
            "a ball may contain a sixth hero or upgrade one");
    }
}
