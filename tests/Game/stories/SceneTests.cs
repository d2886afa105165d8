/*
 * Plays story scenes in and around battles and checks that they end, give control back and leave
 * nobody behind on the stage. Many tests open an arena with rows made by Scene or OneOfEach and
 * start them through Story; others open whole world battles or the story exhibit. RunWhile lets
 * the game run while its condition holds and returns the seconds that passed; its last argument is
 * a limit that stops a hanging run, so the range asserted on the result lies below it.
 * Controller.isEventEnd and isStart show whether the section and the fight may go on.
 */
using Direction = Fablemarch.Game.StageEventScript.DIRECTION_KIND;
using Moment = Fablemarch.Game.StageEventScript.SECTION_KIND;
using Screen = Fablemarch.Game.StageEventScript.SCREEN_DIRECTION;
using Sort = Fablemarch.Game.StageEventScript.SORT;

namespace Fablemarch.Game.Tests;

public sealed class SceneTests : StoryBed
{
    [Test]
    public void Whatever_a_scene_holds_the_section_goes_on([Values(Moment.START_FIRST_HERO, Moment.END, Moment.LOW_HP_BOSS, Moment.DIE_BOSS,
        Moment.START_FIRST_HERO_IN_BATTLE, Moment.START_LAST_MOB_APPEAR)] Moment moment)
    {
        Open(OneOfEach(moment));
        Controller.SetEventState(true);
        Story.PlayEvent(0, moment);
        // Checked before any time passes. If the scene had not taken hold, the wait below would
        // end at once and prove nothing.
        Assert.That(Story.IsEventPlaying() && !Controller.isEventEnd, "the scene holds the section");

        Assert.That(RunWhile(() => !Controller.isEventEnd, 100), Is.LessThan(60));
        bool isLineLeft = moment == Moment.START_LAST_MOB_APPEAR; // After a line, the last monster gives the word back to the scene before his.
        Assert.That((Story.IsEventPlaying(), Story.isEventExist(0, moment)), Is.EqualTo((false, isLineLeft)), "every row had its turn");
    }

    [Test]
    public void The_heroes_enter_when_the_opening_has_been_told()
    {
        Open(Scene(Moment.START_FIRST_HERO, Direction.MSG), Scene(Moment.START_FIRST_HERO, Direction.MSG));
        Controller.StartBattleScene();
        Story.Play(Moment.START_FIRST_HERO); // The title fades before the first word.
        // There are no rows for this moment nor for the next one. Asking for them in the middle of
        // the opening must neither cut it short nor let the heroes in early.
        Story.PlayEvent(0, Moment.END);
        Story.PlayEventDelay(0, Moment.START_LAST_MOB_APPEAR, 5, isFirst: false);
        // The least time is 1 + 2 * 2.5 = 6 seconds: one for the title and two and a half for each
        // of the two lines.
        Assert.That(RunWhile(() => !Controller.isStart, 30), Is.InRange(1 + 2 * 2.5f, 9));
    }

    [Test]
    public void A_line_stands_two_seconds_or_until_a_tap()
    {
        Open(Scene(Moment.END, Direction.MSG), Scene(Moment.END, Direction.MSG));
        Story.PlayEvent(0, Moment.END);
        var typer = Story.talkevent!.textTyper!;
        RunWhile(() => !typer.isTyping, 5);
        RunWhile(() => typer.isTyping, 5);
        // Typing of the first line has just ended, so this measures how long the full line stands
        // until the second begins to be typed.
        Assert.That(RunWhile(() => !typer.isTyping, 5), Is.EqualTo(2).Within(0.1f));
        RunWhile(() => typer.isTyping, 5);
        // The second line is fully typed and has stood for 0.7 of its 2 seconds, so an end within
        // 0.15 seconds can only come from the tap.
        Seconds(0.7f);
        Ui.Pointer.Down(new(640, 300));
        Ui.Pointer.Up(new(640, 300));
        Assert.That(RunWhile(Story.IsEventPlaying, 5), Is.LessThan(0.15f));
    }

    [TestCase(Moment.START_LAST_MOB_APPEAR)]
    [TestCase(Moment.START_FIRST_HERO_IN_BATTLE)]
    public void What_is_said_amid_a_fight_is_heard_after_an_ending_that_comes_over_it(Moment moment)
    {
        Open(Scene(moment, Direction.MSG));
        Arena.Place(Monster, isBlue: false, 12, 7);
        Story.PlayEvent(0, moment);
        var (endings, words) = (Arena.Field.chainAttackManager, Story.talkevent!);
        RunWhile(() => !words.textTyper!.isTyping, 5);
        endings.PlayChainAttackForTest();
        Seconds(0.2f);
        // The ending hides the talk box while the scene is still unfinished. The waits below then
        // check that the line is typed again within two seconds after the ending has gone, and
        // that the scene comes to its close.
        Assert.That((endings.IsShown, words.Object.ActiveInScene), Is.EqualTo((true, false)));
        RunWhile(() => endings.IsShown, 20);
        Assert.That(endings.IsShown, Is.False);
        Assert.That(RunWhile(() => !words.textTyper!.isTyping, 5), Is.LessThan(2));
        Assert.That(RunWhile(Story.IsEventPlaying, 10), Is.LessThan(5));
    }

    [Test]
    public void A_hero_s_panel_makes_way_for_whoever_speaks()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG));
        var hero = BattleContext.Heroes.heros[0]!;
        BattleContext.Display.SetHero(hero, hero.Get<StageUnitStatus>()!.GetHeroData(), 0);
        var slot = BattleContext.Display.Object.FindInChildren<BattleSlot>()!;
        BattleContext.Display.openHeroInfo(0);
        Assert.That(slot.battleHeroInfo.isActive);
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        Assert.That(slot.battleHeroInfo.isActive, Is.False);
        // The panel is asked for again only once the speech is under way; an earlier call would
        // not test the refusal.
        RunWhile(() => !Story.SpeaksDuringFight, 5);
        BattleContext.Display.openHeroInfo(0);
        Assert.That(slot.battleHeroInfo.isActive, Is.False, "nor does it come back while he speaks");
    }

    [Test]
    public void The_camera_looks_at_a_speaker_before_or_after_a_fight_and_never_during_one()
    {
        // Loads the game's own scripts instead of rows made here, so this test guards the data: a
        // camera row added to another section of this stage breaks it.
        ScriptManager.LoadAllScripts(true);
        List<StageEventScript> rows = [];
        StageEventScript.GetAllCurrentEvents(1, 1, rows);
        Assert.That(rows.Where(row => row.direction_kind == Direction.MSG_AND_SCREEN).Select(row => row.section_kind), Is.EqualTo([Moment.END]));
    }

    /// <summary>The last is told again, at night: there everybody knows the story.</summary>
    [Test]
    public void A_fight_begins_as_it_would_without_its_story([Range(1, 15)] int stage, [Values("1", "2", "3", "c1")] string page, [Values] bool isTouchedAway)
    {
        EventSceneHandler.TellOnce();
        // The order matters: after TellOnce the first beginning tells the story and the second
        // does not. The difference in seconds is therefore the length of the story, and the units
        // must stand in the same places both times. For page c1 neither beginning may spend time
        // on a story.
        var told = Begin(isTouchedAway);
        var untold = Begin(false);
        Assert.That(told.Units, Is.EqualTo(untold.Units));
        Assert.That(told.Seconds - untold.Seconds, page == "c1" ? Is.Zero : isTouchedAway ? Is.InRange(0.5f, 4) : Is.InRange(2.5f, 25),
            "who tries once more is told nothing twice");

        (float Seconds, (string, Vector3)[] Units) Begin(bool touch)
        {
            // Remembers the controller of the battle before. Without it the second beginning could
            // find that old one, already started, and measure zero seconds.
            var last = BattleContext.IsOpen ? BattleContext.Controller : null;
            WorldBattleTests.Open(Loop, $"{stage}-{page}", "1");
            if (page == "c1") UserData.Instance.SetStageNow(stage, 5);
            RunWhile(() => !BattleContext.IsOpen || BattleContext.Controller == null || ReferenceEquals(BattleContext.Controller, last), 60);
            float seconds = RunWhile(() =>
            {
                if (touch) Touch(Loop);
                // A controller that is missing counts as not started, so the run goes on through a
                // change of scene.
                return BattleContext.Controller.OrNull() is not { isStart: true };
            }, 60);
            // Whoever acted in the opening must have left by the moment the fight starts, or he
            // would stand among the fighters.
            Assert.That(Actors(stage), Is.Empty, "nobody acts while others fight");
            return (seconds, [.. BattleContext.Units.Placed.Select(unit => (unit.Name, unit.Transform.Position))]);
        }
    }

    [Test]
    public void A_tale_is_told_to_its_end_and_everybody_goes_home([Range(1, 15)] int stage, [Values] bool isTouchedAway)
    {
        var settings = new Settings();
        settings.Add($"stage={stage}");
        var story = new StoryExhibit();
        story.Open(Loop, settings);
        int acted = 0;
        Assert.That(story.Run(Loop, before: loop =>
        {
            if (isTouchedAway) Touch(loop);
            // Keeps the greatest number of actors seen at once. Without it, a tale in which nobody
            // appeared would also pass the check for an empty stage at the end.
            acted = Math.Max(acted, Actors(stage).Count);
        }));
        Assert.That(acted, Is.Positive);
        Assert.That(Loop.Clock.Now, Is.LessThan(isTouchedAway ? 45 : 130));
        // Leaves the actors time to walk off after the tale has ended.
        Seconds(6);
        Assert.That(Actors(stage), Is.Empty);
    }

    [Test]
    public void Nobody_gets_up_while_he_himself_still_lies_there([Values] bool isTouchedAway)
    {
        const int Boss = 1004;
        // The row brings in a figure with the same id as the boss who falls, so for a while two of
        // them could be seen at one place.
        Open(Scene(Moment.END, Direction.SCREEN, Screen.ENTER_AT_BOSS_POS, $"{Boss}"));
        var fallen = BattleContext.Units.boss = Arena.Place(Boss, isBlue: false, 15, 7);
        Seconds(0.5f);
        // The health must be zero before checkDie is called, for that call is to find him dead.
        fallen.Get<StageUnitStatus>()!.SetHP(0);
        fallen.Get<StageAnimationHandler>()!.checkDie(null);
        // Measures how long the newcomer, found by his id as a name, stays away: one to five
        // seconds while the body lies there, under half a second when the player taps.
        Assert.That(RunWhile(() =>
        {
            if (isTouchedAway) Touch(Loop);
            return Arena.Field.Object.Parent!.Find($"{Boss}") is not { Active: true };
        }, 10), isTouchedAway ? Is.LessThan(0.5f) : Is.InRange(1, 5));
        // At the moment the newcomer appears, the fallen one must be gone, inactive or have his
        // figure switched off.
        Assert.That(fallen == null || !fallen.ActiveInScene || !fallen.Get<Figure>()!.Enabled);
    }

    static void Touch(Loop loop)
    {
        var pointer = Interface.Get(loop).Pointer;
        // One call presses and the next releases, so a tap takes two calls. It is meant to be
        // called again and again while the game runs, at one spot so that no drag comes of it.
        if (pointer.Held) pointer.Up(new(640, 300));
        else pointer.Down(new(640, 300));
    }

    /// <summary>Those of a tale who stand on the stage now.</summary>
    static List<int> Actors(int stage) =>
        [.. Enumerable.Range(1, 3).SelectMany(page => StageEventScript.FindHeros(stage, page)).SelectMany(ids => ids)
            .Where(id => BattleContext.Field.Object.Parent!.Find($"{id}") is { Active: true })];

    [Test]
    public void What_a_boss_says_in_a_fight_comes_on_a_sheet_that_keeps_its_size_and_has_room_for_his_name()
    {
        var battle = WorldBattleTests.Open(Loop, "13-2", "1", "rank=45"); // Nobody's name is longer than his.
        // Asked anew at each use, since battle, stage event and talk box may not exist yet; null
        // stands for any of these.
        TalkEvent? Box() => BattleContext.IsOpen ? BattleContext.Field.stageEvent.OrNull()?.talkevent : null;
        RunWhile(() => battle.Result == null && Box() is not { IsAside: true, Object.ActiveInScene: true }, 100);
        var (sheet, name) = (Box()!.BottomBackground_buttonImage!, Box()!.rightNameTxt!);
        RunWhile(() => !sheet.Object.ActiveInScene, 2);
        var size = sheet.Rect.Size;
        // Stops when the sheet hides or its size changes. A changed size leaves the sheet active,
        // so the assertion that it is hidden also proves that the size held to the end.
        RunWhile(() => sheet.Object.ActiveInScene && sheet.Rect.Size == size, 10);
        Assert.That((sheet.Object.ActiveInScene, size.X < 700, name.Measure().X < name.Rect.Size.X), Is.EqualTo((false, true, true)));
    }

    /// <summary>His name stands where his words would.</summary>
    [Test]
    public void A_boss_speaks_when_he_has_been_named([Values("1-3", "5-3")] string page)
    {
        var battle = WorldBattleTests.Open(Loop, page, "1", "rank=30");
        bool isNamed = false, speaks = false;
        RunWhile(() =>
        {
            // Returning true only lets the game run on: nothing is judged before the fight has
            // started and its second wave has come.
            if (!BattleContext.IsOpen || BattleContext.Controller is not { Destroyed: false, isStart: true } controller || controller.getWave() < 2) return true;
            // Remembers that he was ever named, whereas speaks holds for the current moment and
            // ends the run. As both at once is forbidden, a true isNamed at the end proves that
            // the naming came first.
            isNamed |= controller.isPlayingBossDirection;
            speaks = BattleContext.Field.stageEvent.OrNull()?.SpeaksDuringFight == true;
            Assert.That(speaks && controller.isPlayingBossDirection, Is.False);
            return battle.Result == null && !speaks;
        }, 100);
        Assert.That((isNamed, speaks), Is.EqualTo((true, true)));
    }

    /// <summary>Long before his heroes can tell an ending alone.</summary>
    [TestCase("1-3", 4, 1)]
    [TestCase("3-3", 13, 4)]
    [TestCase("6-3", 28, 9)]
    public void The_last_boss_of_an_early_tale_is_the_player_s_to_end_at_each_try(string page, int rank, int tech)
    {
        EventSceneHandler.TellOnce();
        for (int tries = 0; tries < 2; tries++)
        {
            var battle = WorldBattleTests.Open(Loop, page, "1", $"rank={rank}", $"tech={tech}", "gear=2");
            RunWhile(() => battle.Result == null && !Ui.Reaches("Chain/Button"), 150);
            Seconds(0.5f);
            // The clock of the battle is compared with two seconds of the game: it may move by
            // less than 0.1 while the button waits for the player. The half second before lets the
            // fight come to rest.
            float held = BattleContext.Clock.GetTime();
            Seconds(2);
            Assert.That(BattleContext.Clock.GetTime() - held, Is.LessThan(0.1f), "the fight holds its breath");
            Ui.Click("Chain/Button");
            Seconds(0.5f);
            // Shows that the click itself began the ending, so that the victory below is not won
            // by ordinary blows alone.
            Assert.That(BattleContext.Field.chainAttackManager.currentChainAttackerFirst, Is.Not.Null);
            RunWhile(() => battle.Result == null, 150);
            Assert.That(battle.Result!.IsWon);
        }
    }

    [Test]
    public void Who_comes_back_hears_the_sounds_alone()
    {
        // Marks the player as one who has already passed this part, and must precede the scene.
        // The line and the entrance are then skipped.
        UserData.Instance.SetStageNow(1, 2);
        Open(Scene(Moment.END, Direction.MSG), Scene(Moment.END, Direction.SCREEN, Screen.ENTER, $"{Actor}"), Scene(Moment.END, Direction.SOUND));
        Controller.SetEventState(true);
        Story.PlayEvent(0, Moment.END);
        // No time is allowed to pass between the call and this check: the section must be over at
        // once, with no row left.
        Assert.That((Controller.isEventEnd, Story.isEventExist(0, Moment.END)), Is.EqualTo((true, false)));
    }

    [Test]
    public void A_line_that_is_lost_does_not_hold_the_battle()
    {
        Open(Scene(Moment.END, Direction.MSG));
        Controller.SetEventState(true);
        Story.PlayEvent(0, Moment.END);
        // Switches off the talk box from outside, so the line cannot finish by itself. The scene
        // must let go after a time of its own, below 65 seconds.
        Story.talkevent!.Object.Active = false;
        Assert.That(RunWhile(() => !Controller.isEventEnd, 100), Is.LessThan(65));
    }

    [Test]
    public void A_new_scene_takes_the_word_from_one_that_closes()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG), Scene(Moment.DIE_BOSS, Direction.MSG));
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        RunWhile(Story.IsEventPlaying, 10);
        // This pause lands while the box of the first scene is still closing. The new line must
        // nevertheless stand its full time, and the old closing must not take the box away beneath
        // it.
        Seconds(0.6f);
        Story.PlayEvent(0, Moment.DIE_BOSS);
        Assert.That(RunWhile(Story.IsEventPlaying, 10), Is.InRange(2.4f, 4));
        Assert.That(RunWhile(() => Story.talkevent!.Object.Active, 3), Is.LessThan(1.2f));
    }

    [Test]
    public void A_defence_hears_its_scenes_to_the_end_whatever_they_hold()
    {
        Open(GameMaster.SceneType.WARISLAND_DEFENCE,
            [.. OneOfEach(Moment.START_LAST_MOB_APPEAR, Sort.DEFENCE), Scene(Moment.END, Direction.MSG, sort: Sort.DEFENCE, card: 77)]);
        // Ids of all rows, for the list and for the two waves, which use the last but one. Card 77
        // has a row and card 78 has none. Entries with 0 and 0 must end without any time passing.
        int[] all = [.. StageEventScript.GET_LIST().Select(row => row.ID)];
        (string What, Action Play, float Least, float Most)[] scenes =
        [
            ("a list", () => Story.PlayEvent(all), 15, 50),
            ("a card", () => Story.PlayEvent(StageEventScript.DEFENCE_KIND.BUFF_SELECT_START, 77), 2.5f, 4),
            ("a card without words", () => Story.PlayEvent(StageEventScript.DEFENCE_KIND.BUFF_SELECT_START, 78), 0, 0),
            ("a wave", () => Story.PlayEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT, all[^2]), 2.5f, 4),
            ("an empty list", () => Story.PlayEvent([]), 0, 0),
            ("a list of nobody's", () => Story.PlayEvent([999]), 0, 0),
            ("after the end", () => { Controller.isOver = true; Story.PlayEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT, all[^2]); }, 0, 0),
        ];
        // The entries share one controller, and the last sets isOver, which stays set; an entry
        // added after it would be played in a battle that is over. Even when nothing is told,
        // isEventEnd must be true, or the defence would wait for ever.
        foreach (var scene in scenes)
        {
            Controller.SetEventState(true);
            scene.Play();
            Assert.That(RunWhile(Story.IsEventPlaying, 100), Is.InRange(scene.Least, scene.Most), scene.What);
            Assert.That(Controller.isEventEnd, scene.What);
        }
    }

    [Test]
    public void A_lesson_of_the_league_ends_whatever_it_holds([Values(Moment.START_LEAGUE, Moment.DIE_FIRST_ENEMY, Moment.END_CHAIN_ATTACK)] Moment moment)
    {
        ITutorial.Current = new PlayingTutorial();
        Open(GameMaster.SceneType.LEAGUE, OneOfEach(moment, Sort.LEAGUE));
        // The same question is put twice, from left to right. For the first enemy to fall, asking
        // uses up the answer, so the second is false; the lesson must still play when it is called
        // for below.
        Assert.That((Story.IsExistLeagueEvent(moment), Story.IsExistLeagueEvent(moment)), Is.EqualTo((true, moment != Moment.DIE_FIRST_ENEMY)),
            "the first to fall is asked about once");
        Controller.SetEventState(true);
        Story.PlayLeagueEvent(moment);
        Assert.That(RunWhile(() => !Controller.isEventEnd, 100), Is.InRange(15, 60));
    }

    [TestCase(5000)]
    [TestCase(5001)]
    public void A_battle_that_is_lost_by_the_clock_or_with_a_friend_says_so_and_ends(int row)
    {
        Open(Scene(Moment.START_FIRST_HERO, Direction.MSG, sort: Sort.ALL, id: row));
        Arena.Place(Monster, isBlue: false, 20, 7);
        var friend = Arena.Place(Friend, isBlue: true, 4, 7);
        var clock = Arena.Field.gameTimeManager;
        clock.UpdateTimeEvent += clock.UpdateTime;
        // Two seconds let the clock lose the battle in the one case; a hundred keep it out of the
        // way in the other, where the friend's death must decide.
        clock.SetTimeLimit(row == 5000 ? 2 : 100);
        clock.StartBattle();
        Controller.StartPlay(0);
        Seconds(0.5f);
        if (row == 5001)
        {
            friend.Get<StageUnitStatus>()!.SetHP(0);
            friend.Get<StageAnimationHandler>()!.checkDie(null);
        }
        Assert.That(RunWhile(() => !Story.talkevent!.Object.Active, 10), Is.LessThan(5), "somebody tells it");
        // The result is null until it is decided, so this waits for an actual defeat and would run
        // to its limit after a victory.
        Assert.That(RunWhile(() => ((Referee)Controller).Result != false, 30), Is.LessThan(15));
        Assert.That(RunWhile(() => Story.talkevent!.Object.Active, 10), Is.LessThan(5));
    }

    [Test]
    public void The_league_begins_after_its_lesson_even_if_that_fades_out()
    {
        ITutorial.Current = new PlayingTutorial();
        Open(GameMaster.SceneType.LEAGUE, Scene(Moment.START_LEAGUE, Direction.MSG, kind: 2, sort: Sort.LEAGUE));
        Assert.That(Story.IsExistLeagueEvent(Moment.START_LEAGUE));
        Story.PlayLeagueEvent(Moment.START_LEAGUE);
        // The lesson has just begun and holds the league back. The assertion after the wait is
        // needed because RunWhile also returns when its limit is reached.
        Assert.That(Controller.isStart, Is.False);
        RunWhile(() => !Controller.isStart, 10);
        Assert.That(Controller.isStart);
    }

    [Test]
    public void A_column_comes_in_one_behind_the_other_and_stops_in_one_place()
    {
        Open(Scene(Moment.END, Direction.SCREEN, Screen.CENTER_LEFT_PREV_TO_NEXT_SECTION_AND_MSG, "1;2;3"),
            Scene(Moment.END, Direction.SCREEN, Screen.CENTER_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG, "7"));
        Story.PlayEvent(0, Moment.END);
        var walkers = new[] { "1", "2", "3", "7" }.Select(name => Arena.Field.Object.Parent!.Find(name)!.Transform).ToArray();
        // Seen before any frame has run: 1, 2 and 3 stand four apart at -12, -16 and -20 in one
        // lane, and 7 starts at -12 in another.
        Assert.That(walkers.Select(walker => (walker.LocalPosition.X, walker.LocalPosition.Z)),
            Is.EqualTo(new[] { (-12, 8.5f), (-16, 8.5f), (-20, 8.5f), (-12, 6.5f) }));

        RunWhile(() => Bubble() == null, 5);
        // Gives the bubble time to fade in. A bubble without a group has no transparency and
        // counts as visible.
        Seconds(0.3f);
        Assert.That(Bubble()!.GetBelow<TweenPlayer>()!.Object.Get<Group>() is null or { Alpha: 1 }, "what they say can be seen");

        var seen = new List<Vector3>();
        // The condition also gathers positions at each turn while the scene plays. The walkers
        // come from below zero and end at 36, yet only places from 0.5 to 23.5 may be reported;
        // the check for a list that is not empty keeps this from passing on nothing.
        RunWhile(() => { Story.GetInCameraUnitPositions(seen); return Story.IsEventPlaying(); }, 10);
        Assert.That(walkers.Select(walker => walker.LocalPosition.X), Is.All.EqualTo(36));
        Assert.That(seen, Is.Not.Empty.And.All.Matches<Vector3>(place => place.X is >= 0.5f and <= 23.5f));

        Story.ClearHero();
        // One frame is run so that the removal has taken effect before the search by name.
        Loop.Advance(FrameTime);
        Assert.That(Arena.Field.Object.Parent!.Find("2"), Is.Null);

        // Gives the first visible child that has a bubble handler, or null while nobody speaks,
        // which is what the wait above relies on.
        static SceneObject? Bubble()
        {
            foreach (var one in BattleContext.Field.BubbleUI!.Children) if (one.ActiveInScene && one.Get<BubbleTalkHandler>() != null) return one;
            return null;
        }
    }
}
