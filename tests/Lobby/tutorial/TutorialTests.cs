/*
 * Drives a new player through the tutorial by clicks: straight through, with content still to be
 * fetched, with skips, with restarts, and with refused, empty or cut answers. A server and a
 * sign-in come first; Live then plays on until a condition holds, and Return restarts game and
 * server in between. The checks read the running game and, through Known, the account on the
 * server. Some tests serve without the first day and cover greetings and rewards that come
 * afterwards.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class TutorialTests : TutorialBed
{
    [Test]
    public async Task A_first_day_leads_through_a_match_and_a_march_to_the_square_and_comes_once()
    {
        await BeginAtGate();
        var lit = new HashSet<int>();
        double named = Loop.Clock.Now;
        // Look replaces Touch in both calls of Live, so lit gathers rows from before and after the
        // first fight begins.
        Live(() => IsFighting && BattleContext.Controller!.isStart, "to the first blow", Look);
        Assert.That(Loop.Clock.Now - named, Is.LessThan(90), "without the time to read, which doubles it");
        Live(() => IsOver, "to the end of the day", Look);
        Assert.That(lit, Has.Count.EqualTo(14));
        CheckWhatItBrought();
        // After this restart IsOver must hold without a single Touch, so the end of the day has to
        // outlive the running game.
        await Return();
        Until(() => GameMaster.Instance.isLoadingComplete, "the square");
        CloseGreetings();
        Assert.That((IsOver, UIViewManager.Instance.IsMain()), Is.EqualTo((true, true)));

        void Look()
        {
            // lit.Add is true only on the first visit to a row, so CheckLight runs once per row.
            // Touch must still follow, because Live calls Look in its place and the lesson would
            // otherwise stand still.
            if (Guide.tutorialCanvas is { Destroyed: false, IsReady: true, Light.IsOn: true } && lit.Add(Row)) CheckLight();
            Touch();
        }
    }

    [Test]
    public async Task With_pages_still_to_come_the_day_begins_at_once_and_they_are_fetched_before_the_result()
    {
        PagesTests.List([PagesTests.Pack("later", ("pictures/bar/new.png", PagesTests.Picture))]);
        await ServeFrom(Accounts, content: PagesTests.Shelf, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Gallery.Open("gamestart");
        Live(() => Row == 1020 && CanTouch, "to the green");
        // The picture of the pack is still missing here while the game is already in the tutorial,
        // so the start did not wait for it.
        Assert.That((Loop.Scenes.Current.Name, Resources.Load<Sprite>("bar/new")), Is.EqualTo(("TutorialFlow", default(Sprite))));
        Live(() => BattleContext.IsOver, "through the match");
        Until(() => Loop.Scenes.Find("PopupPatchYES") is { Destroyed: false, ActiveInScene: true }, "the question", step: 0.2f);
        Seconds(1);
        Ui.Click("PopupPatchYES");
        Live(() => Row == 1022 && CanTouch, "to what follows");
        // The same picture now loads with a width of 30 while the result is shown, so it was
        // fetched between the end of the match and this row.
        Assert.That((IsResultShown, Resources.Load<Sprite>("bar/new")?.Width), Is.EqualTo((true, 30)));
        Live(() => Row == 1031 && CanTouch, "to the map");
        Assert.That((Loop.Scenes.Current.Name, Known().Records.TotalLeague), Is.EqualTo(("MainUI", 1)));
    }

    [Test]
    public async Task Whoever_skips_all_that_can_be_skipped_has_five_companions_plays_his_match_and_is_let_go()
    {
        await Begin();
        // The first pass skips at row 1 and then plays on to 1020, where the second pass skips
        // again. The pattern covers both rows, and CanTouch applies to either.
        for (int i = 0; i < 2; i++)
        {
            Live(() => Row is 1 or 1020 && CanTouch, "to a row that can be skipped");
            Seconds(1);
            Ui.Click("SkipButtion");
            if (i == 0) Live(() => Row == 1020, "through the open book");
        }
        Live(() => Row == 1030 && CanTouch, "through the match to Marigold");
        Ui.Click("FocusArea");
        Seconds(1);
        Ui.Click("SkipButton");
        // Game and server learn of the end separately, so both are awaited before the account is
        // checked.
        Until(() => IsOver && Known().DueStep == 0, "the end of the day");
        Seconds(3);
        Assert.That((Known().Heroes.Count, Known().Records.TotalLeague, DailyPopupQueue.IsOn), Is.EqualTo((5, 1, true)), "the morning's greetings are made up for");
    }

    [Test]
    public async Task After_the_first_day_one_greets_at_a_time_and_the_next_when_the_player_has_been_away()
    {
        await ServeFrom(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        Visit();
        CloseGreetings();
        var greeted = new List<DailyPopupQueue.PopupKind>();
        // Does nothing until a greeting has been opened; from then on it closes the latest one
        // that is still open.
        Action leave = delegate { };
        // Each greeting is replaced by one that only notes its kind. Events closes within its own
        // call, the others stay open until leave() is called.
        foreach (var kind in Enum.GetValues<DailyPopupQueue.PopupKind>())
            DailyPopupQueue.Replace(kind, closed =>
            {
                greeted.Add(kind);
                if (kind == DailyPopupQueue.PopupKind.Events) closed(); // Nothing is on.
                else leave = closed;
            });
        Guide.EndDay();
        Assert.That((greeted.Count, DailyPopupQueue.IsOn), Is.EqualTo((1, true)));
        leave();
        UIViewManager.Instance.GoMain();
        Seconds(5);
        Assert.That((greeted.Count, DailyPopupQueue.IsOn), Is.EqualTo((1, false)), "he wants to march");
        // Makes one lesson count as waiting, so that the next visit brings the lesson and leaves
        // the number of greetings at 1. The list is cleared afterwards, or the lesson would stay
        // in the way.
        var lessons = TutorialManager.tutorialInfo!;
        lessons.complete_tutorial.Remove(TutorialScript.SORT.FIRST_RESEARCH_HERO);
        lessons.play_tutorial.Add((int)TutorialScript.SORT.FIRST_RESEARCH_HERO);
        Visit();
        Seconds(5);
        Assert.That((greeted.Count, Guide.isPlayTutorial()), Is.EqualTo((1, true)), "somebody speaks");
        lessons.play_tutorial.Clear();
        // leave() ends each visit, since an open greeting would hold up the next. In the end all
        // kinds must have come in the order of the enum.
        for (int visit = 0; visit < 2; visit++)
        {
            Visit();
            Seconds(5);
            leave();
        }
        Assert.That(greeted, Is.EqualTo(Enum.GetValues<DailyPopupQueue.PopupKind>()));

        void Visit()
        {
            GameMaster.Instance.SceneToUIFlow(View.main);
            Seconds(1);
            Until(() => GameMaster.Instance.isLoadingComplete, "the square");
        }
    }

    [Test]
    public async Task Broken_off_at_any_row_and_in_the_middle_of_a_battle_it_goes_on_there()
    {
        await Begin();
        var seen = new HashSet<string>();
        // Names the point where the game could be broken off. A fight goes by its scene, so it
        // counts once however long it lasts; otherwise it is the ball or the row. The text is
        // empty while nothing can be touched.
        string Now() => IsFighting ? $"{GameMaster.Instance.LoadedScene}" : IsRevealed ? "ball" : CanTouch ? $"{Row}" : "";
        while (true)
        {
            // Now() is read once into now, so the text that is tested is the one looked up in
            // seen. A point already seen is played past, which is why each one costs a single
            // restart and the loop comes to its end.
            Live(() => IsOver || (Now() is not "" and var now && !seen.Contains(now)), "to another row");
            if (IsOver) break;
            seen.Add(Now());
            await Return();
            Until(() => CanTouch || IsGiven, $"somebody goes on after {string.Join(' ', seen)}", step: 0.2f);
        }
        Assert.That(seen, Is.SupersetOf(new[] { "1", "1014", "LEAGUE", "1022", "STAGE", "1034", "1043", "1044", "1053", "ball", "1060" }));
        CheckWhatItBrought();
    }

    [Test]
    public async Task What_was_in_the_first_ball_is_shown_also_to_whoever_closes_the_game_while_it_unrolls()
    {
        await Begin();
        // Waits until the server also has step 1060 due, so that the restart falls after the
        // opening has been recorded.
        Live(() => BallSeries.IsOn && UIDataManager.Instance.SuperBallOpenCount > 0 && Known().DueStep == 1060, "to the first ball");
        // The second Return cuts off the reward of the first pass half a second after it appears.
        // The reward of the second pass is left to open fully.
        for (int tries = 0; tries < 2; tries++)
        {
            await Return();
            Until(() => PopupReward.IsOn(), "what was in it");
            Seconds(0.5f); // Still closed, and so is the game once more.
        }
        Until(() => Ui.Reaches("Again/Ok"), "all of it lies open");
        Assert.That(CanTouch, Is.False, "nobody speaks meanwhile");
        Ui.Click("Again/Ok");
        Live(() => IsOver, "to the end of the day");
        await Return();
        Until(() => GameMaster.Instance.isLoadingComplete, "the square");
        Seconds(1);
        Assert.That(PopupReward.IsOn(), Is.False, "once is enough");
    }

    [Test]
    public async Task A_new_friend_waits_for_an_answer_also_when_the_game_is_closed_before()
    {
        await ServeFrom(Accounts);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        // Only the click on Again/Ok takes the reward out of the queue: two restarts without it
        // show the hero again, the one after it shows nothing.
        RevealQueue.Add(PopupReward.OpenKind.fellowship, [PopupRewardItem.GET_REWARD(PopupReward.ResourceType.hero, HeroData.GET_HERO_DATAS()[0].ID, 1)]);
        for (int visits = 0; visits < 2; visits++)
        {
            await Return();
            Until(() => PopupReward.IsOn() && Ui.Reaches("Again/Ok"), "he is there");
        }
        Ui.Click("Again/Ok");
        await Return();
        Until(() => GameMaster.Instance.isLoadingComplete, "the square");
        Seconds(1);
        Assert.That(PopupReward.IsOn(), Is.False, "once is enough");
    }

    [Test]
    public async Task Each_answer_comes_late_and_is_first_refused_then_empty_and_then_cut()
    {
        await Begin();
        // The requests that are disturbed. Five of them are told apart by name alone, TutorialPlay
        // also by its content, so that each of its rows is disturbed separately.
        string[] watched = ["TutorialPlay", "LeagueStart", "LeagueEnd", "StageStart", "StageEnd", "BallOpen"];
        // Add returns true only for a new key, so each set lets its kind of trouble happen once
        // per key.
        HashSet<string> refused = [], emptied = [], cut = [];
        static string Name(string path) => path[(path.LastIndexOf('/') + 1)..];
        PuppetServer? line = null;
        // line is declared apart from held because the lambda in the initializer reads its
        // address; held only sees to the disposal.
        await using var held = line = new PuppetServer
        {
            Behind = Server.Address,
            Instead = (path, body) => watched.Contains(Name(path)) && refused.Add(Name(path) is "TutorialPlay" ? body : Name(path)) ? """{"E":"1"}""" : null,
            Spoil = (path, answer) =>
            {
                if (Name(path) == "version.json") return answer.Replace(Server.Address.AbsoluteUri, line!.Address); // The game goes on where that says.
                if (!watched.Contains(Name(path))) return answer;
                string one = Name(path) == "TutorialPlay" ? answer : Name(path);
                // The first answer for a key becomes empty, the second is cut to half, from 9
                // characters to 4, and later ones pass whole.
                return emptied.Add(one) ? "" : cut.Add(one) ? answer[..(answer.Length / 2)] : answer;
            },
        };
        Live(() => !IsTroubled() && IsOver, "to the end of the day", () =>
        {
            // Held is set before the touch, so that what the touch asks for waits 12 seconds for
            // its answer.
            line.Held = new();
            Touch();
            Seconds(12);
            line.Held.SetResult();
            line.Held = null;
        });
        Faults.RemoveAll(fault => fault.Text.StartsWith("Json", StringComparison.Ordinal)); // Half an answer is none.
        // The bound is 6 + 19 = 25, so each set needs at least 26 keys. At most five come from the
        // other requests, which leaves at least 21 for TutorialPlay.
        Assert.That(new[] { refused.Count, emptied.Count, cut.Count }, Has.All.GreaterThan(watched.Length + 19), "each row suffers it all");
        CheckWhatItBrought();

        // Whatever is said of it is answered; where the game begins anew, the player comes in again.
        bool IsTroubled()
        {
            // Runs as part of the condition of Live and so on each check. CanTouch is false while
            // a message is open, so the message has to be answered here or the day would not go
            // on.
            if (Loop.Scenes.Get<PopupMessage>() is { Destroyed: false } box)
            {
                if (!IgnoreClicks.isOn) Ui.Click(box.YesButton is { Destroyed: false, Object.ActiveInScene: true } ? "Answers/Yes" : "Answers/Ok");
                Seconds(0.5f);
                return true;
            }
            if (Loop.Scenes.Current.Name != "StartFlow") return false;
            if (Loop.Scenes.Find("SelectServerUI") is { Destroyed: false, ActiveInScene: true }) Ui.Click("SelectServerUI");
            return true;
        }
    }

    /// <summary>What is lit is the very button that is asked for, on narrow screens and wide ones, and the table knows where that is.</summary>
    void CheckLight()
    {
        var (lesson, control) = (Guide.tutorialCanvas!, TutorialActions.ControlOf(Guide.tutorialScript!)!()!);
        // The narrower width comes last, so the Touch that follows in Look clicks at 1280.
        foreach (int width in (ReadOnlySpan<int>)[1560, 1280])
        {
            Ui.Resize(width, 720);
            Seconds(0.2f);
            var box = control.Get<Rect>()!.ScreenBox();
            Assert.That(Vector2.Distance(lesson.ClickPoint.Object.Get<Rect>()!.ScreenBox().Center, box.Center), Is.LessThan(1),
                $"the light of row {Row} at {width}");
            // The light has been compared with the button by now; only the comparison with the
            // table is left out.
            if (BattleContext.IsOpen) continue; // The buttons of a result lie elsewhere with each language.
            Assert.That(box.Contains(lesson.BoxOf(Guide.tutorialScript!).Center),
                $"row {Row} at {width}: {control.Name} lies at {box}, not at {lesson.BoxOf(Guide.tutorialScript!)}");
        }
    }

    /// <summary>
    /// Reads the account on the server, where match and march must each count exactly once, even
    /// after restarts and repeated requests.
    /// </summary>
    static void CheckWhatItBrought()
    {
        var known = Known();
        Assert.That((known.Records.TotalLeague, known.Records.TotalWorld, known.DueStep), Is.EqualTo((1, 1, 0)));
        Assert.That((known.Heroes.Count >= 5, known.Heroes.Max(hero => hero.r) >= 2), Is.EqualTo((true, true)), "a ball may bring a sixth, or raise one again");
    }
}
