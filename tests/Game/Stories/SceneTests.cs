/*
 * Plays the story scenes of battles and checks that they block, interrupt and release the fight as
 * they should. Most tests build table rows with Scene or OneOfEach, pass them to Open, start them
 * through Story and then let the time run. RunWhile returns the seconds that passed until its
 * condition became false, or stops at the given limit, so a stuck scene shows up as a number that
 * is too large. Other tests run real stages through WorldBattleTests or StoryExhibit. Rows and
 * scene type must be given to Open before anything is played, and a test that needs a story told
 * only once calls TellOnce first.
 */
using Direction = Fablemarch.Game.StageEventScript.DIRECTION_KIND;
using Moment = Fablemarch.Game.StageEventScript.SECTION_KIND;
using Screen = Fablemarch.Game.StageEventScript.SCREEN_DIRECTION;
using Sort = Fablemarch.Game.StageEventScript.SORT;

namespace Fablemarch.Game.Tests;

public sealed class SceneTests : StoryBed
{
    const int Boss = 1004, TenthSun = 14004;

    [Test]
    public void Section_continues_whatever_its_story_contains(
        [Values(Moment.START_FIRST_HERO, Moment.END, Moment.LOW_HP_BOSS, Moment.DIE_BOSS,
            Moment.START_FIRST_HERO_IN_BATTLE, Moment.START_LAST_MOB_APPEAR)] Moment moment)
    {
        // One row of each kind is played for the same moment, so a kind that never reports its end
        // would hold up the whole scene.
        Open(OneOfEach(moment));
        Controller.SetEventState(true);
        Story.PlayEvent(0, moment);
        // The section goes on once isEventEnd is true, so it has to be false as long as the scene
        // plays.
        Assert.That(Story.IsEventPlaying() && !Controller.isEventEnd, "the scene blocks the section");

        // The limit of 100 lies above the accepted 60, so a scene that hangs fails the comparison
        // instead of running forever.
        Assert.That(RunWhile(() => !Controller.isEventEnd, 100), Is.LessThan(60));
        // After a line, the scene of the last monster returns to the previous scene. Its other rows are left.
        bool isLineLeft = moment == Moment.START_LAST_MOB_APPEAR;
        Assert.That((Story.IsEventPlaying(), Story.isEventExist(0, moment)), Is.EqualTo((false, isLineLeft)),
            "all rows were played");
    }

    [Test]
    public void Heroes_enter_after_the_opening_story()
    {
        Open(Scene(Moment.START_FIRST_HERO, Direction.MSG), Scene(Moment.START_FIRST_HERO, Direction.MSG));
        Controller.StartBattleScene();
        Story.Play(Moment.START_FIRST_HERO); // The title disappears before the first line.
        // These three requests come while the opening is already under way. They must not use up
        // its rows or open the talk box early, which the next assertion checks.
        Story.PlayEvent(0, Moment.START_FIRST_HERO);
        Story.PlayEvent(0, Moment.END);
        Story.PlayEventDelay(0, Moment.START_LAST_MOB_APPEAR, 5, isFirst: false);
        Assert.That(Story.isEventExist(0, Moment.START_FIRST_HERO) && !Story.talkevent!.Object.ActiveInScene);
        // The lower bound is 6 seconds: one for the title and 2.5 for each of the two lines. A
        // lost line would start the fight too early.
        Assert.That(RunWhile(() => !Controller.isStart, 30), Is.InRange(1 + 2 * 2.5f, 9));
    }

    [Test]
    public void Heroes_are_shown_from_near_and_beside_the_speaker_before_the_fight()
    {
        Open(Scene(Moment.START_FIRST_HERO, Direction.MSG, speaker: "marigold"));
        Loop.View.HasWindow = true;
        Controller.StartBattleScene();
        // The areas are only meaningful once the line is being typed. The further 1.5 seconds let
        // the camera and the box come to rest.
        RunWhile(() => !Story.talkevent!.textTyper!.isTyping, 10);
        Seconds(1.5f);
        var (hero, rig) = (BattleContext.Heroes.heros[0]!, BattleContext.Camera);
        var (head, feet) = (rig.OverHead(hero), rig.ToScreen(hero.Transform.Position));
        // AddAreas adds the screen areas that the dialog covers. The count is checked first,
        // because an empty list would pass the test for overlaps.
        List<Box> covered = [];
        Story.talkevent!.AddAreas(covered);
        Assert.That(covered, Has.Count.EqualTo(2), "the speaker and the box are there");
        Assert.That(covered.Exists(area => area.Contains(head) || area.Contains(feet)), Is.False);
        // The hero must fill more than a fifth of the picture's height, for example more than 144
        // in a picture 720 high.
        Assert.That(head.Y - feet.Y, Is.GreaterThan(0.2f * Ui.Size.Y));
    }

    [Test]
    public void Line_stays_for_two_seconds_or_until_a_tap()
    {
        Open(Scene(Moment.END, Direction.MSG), Scene(Moment.END, Direction.MSG));
        Story.PlayEvent(0, Moment.END);
        var typer = Story.talkevent!.textTyper!;
        // The two waits pass the start and the end of the first line. The time until typing starts
        // again is then the pause between the lines.
        RunWhile(() => !typer.isTyping, 5);
        RunWhile(() => typer.isTyping, 5);
        Assert.That(RunWhile(() => !typer.isTyping, 5), Is.EqualTo(2).Within(0.1f));
        RunWhile(() => typer.isTyping, 5);
        // The tap comes 0.7 seconds into the pause of two. Without it the scene would last another
        // 1.3 seconds, far above the accepted 0.15.
        Seconds(0.7f);
        Ui.Pointer.Down(new(640, 300));
        Ui.Pointer.Up(new(640, 300));
        Assert.That(RunWhile(Story.IsEventPlaying, 5), Is.LessThan(0.15f));
    }

    [TestCase(Moment.START_LAST_MOB_APPEAR)]
    [TestCase(Moment.START_FIRST_HERO_IN_BATTLE)]
    public void Line_interrupted_by_a_chain_attack_is_shown_afterwards(Moment moment)
    {
        Open(Scene(moment, Direction.MSG));
        Arena.Place(Monster, isBlue: false, 12, 7);
        Story.PlayEvent(0, moment);
        var (endings, words) = (Arena.Field.chainAttackManager, Story.talkevent!);
        // The attack has to come after the typing has begun, otherwise it would delay the line and
        // not interrupt it.
        RunWhile(() => !words.textTyper!.isTyping, 5);
        endings.PlayChainAttackForTest();
        Seconds(0.2f);
        // The talk box gives way while the chain attack is shown, although its scene is not
        // finished.
        Assert.That((endings.IsShown, words.Object.ActiveInScene), Is.EqualTo((true, false)));
        RunWhile(() => endings.IsShown, 20);
        Assert.That(endings.IsShown, Is.False);
        // Typing starts once more after the attack, so the interrupted line is shown again from
        // its beginning.
        Assert.That(RunWhile(() => !words.textTyper!.isTyping, 5), Is.LessThan(2));
        Assert.That(Story.IsBossSpeaking, Is.EqualTo(moment == Moment.START_LAST_MOB_APPEAR),
            "the camera shows the boss only if the boss speaks");
        Assert.That(RunWhile(Story.IsEventPlaying, 10), Is.LessThan(5));
    }

    [Test]
    public void Hero_panel_closes_when_somebody_speaks()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG));
        var hero = BattleContext.Heroes.heros[0]!;
        BattleContext.Display!.SetHero(hero, hero.Get<StageUnitStatus>()!.GetHeroData(), 0);
        var slot = BattleContext.Display!.Object.FindInChildren<BattleSlot>()!;
        BattleContext.Display!.openHeroInfo(0);
        // The panel must be open before the scene starts, or the check that speech closes it would
        // prove nothing.
        Assert.That(slot.battleHeroInfo.isActive);
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        Assert.That(slot.battleHeroInfo.isActive, Is.False);
        // Closing happens at once with PlayEvent, but the refusal to open is checked when the
        // speech has really begun.
        RunWhile(() => !Story.SpeaksDuringFight, 5);
        BattleContext.Display!.openHeroInfo(0);
        Assert.That(slot.battleHeroInfo.isActive, Is.False, "the panel stays closed while somebody speaks");
        // Switches the running line from the small box beside the fight to the large one, to show
        // that the refusal holds for both.
        Story.talkevent!.IsAside = false;
        BattleContext.Display!.openHeroInfo(0);
        Assert.That(slot.battleHeroInfo.isActive, Is.False, "the large talk box would be covered, too");
    }

    [Test]
    public void Camera_shows_a_speaker_before_or_after_a_fight_but_not_during_it()
    {
        // Uses the real tables and not rows made here, so a change to the story data of this stage
        // can break the test.
        ScriptManager.LoadAllScripts(true);
        List<StageEventScript> rows = [];
        StageEventScript.GetAllCurrentEvents(1, 1, rows);
        // The comparison also fixes the number: one row that moves the camera to a speaker, and it
        // belongs to the end of the battle.
        Assert.That(rows.Where(row => row.direction_kind == Direction.MSG_AND_SCREEN).Select(row => row.section_kind),
            Is.EqualTo([Moment.END]));
    }

    /// <summary>The last sub-stage is a challenge, which has no story.</summary>
    [Test]
    public void Fight_begins_the_same_with_and_without_its_story([Range(1, 15)] int stage,
        [Values("1", "2", "3", "c1")] string page, [Values] bool isTouchedAway)
    {
        // From here on a story is told only the first time. The order of the two calls below
        // therefore matters: the first battle has the story, the second has none.
        EventSceneHandler.TellOnce();
        var told = Begin(isTouchedAway);
        var untold = Begin(false);
        Assert.That(told.Units, Is.EqualTo(untold.Units));
        // The difference is the time the story takes before the fight. It is zero for the
        // challenge, and shorter when the player taps it away, but not zero even then.
        Assert.That(told.Seconds - untold.Seconds,
            page == "c1" ? Is.Zero : isTouchedAway ? Is.InRange(0.5f, 4) : Is.InRange(2.5f, 25),
            "a repeated battle shows no story");

        (float Seconds, (string, Vector3)[] Units) Begin(bool touch)
        {
            // The second battle is opened while the first may still exist. Its controller has
            // already started, so without this comparison the measured time would be zero.
            var last = BattleContext.IsOpen ? BattleContext.Controller : null;
            WorldBattleTests.Open(Loop, $"{stage}-{page}", "1");
            // The challenge is reached through the user data: the player's position is set to the
            // fifth sub-stage of this stage.
            if (page == "c1") UserData.Instance.SetStageNow(stage, 5);
            RunWhile(() =>
                !BattleContext.IsOpen || BattleContext.Controller == null
                || ReferenceEquals(BattleContext.Controller, last), 60);
            float seconds = RunWhile(() =>
            {
                // Called once for each step, so presses and releases alternate as long as the
                // story holds up the start.
                if (touch) Touch(Loop);
                return BattleContext.Controller is not { isStart: true };
            }, 60);
            Assert.That(Actors(stage), Is.Empty, "no actors remain during the fight");
            // Names and positions are compared between both battles, so a story that moves, adds
            // or removes a unit is noticed.
            return (seconds, [.. BattleContext.Units.Placed.Select(unit => (unit.Name, unit.Transform.Position))]);
        }
    }

    [Test]
    public void Story_is_played_to_its_end_and_all_actors_leave([Range(1, 15)] int stage, [Values] bool isTouchedAway)
    {
        var settings = new Settings();
        settings.Add($"stage={stage}");
        var story = new StoryExhibit();
        story.Open(Loop, settings);
        // Keeps the largest number of actors seen at one time. If nobody had ever appeared, the
        // final check that they are gone would pass without meaning.
        int acted = 0;
        Assert.That(story.Run(Loop, before: loop =>
        {
            if (isTouchedAway) Touch(loop);
            acted = Math.Max(acted, Actors(stage).Count);
        }));
        Assert.That(acted, Is.Positive);
        // The whole battle with its story has an upper limit, which is much lower if every line is
        // tapped away.
        Assert.That(Loop.Clock.Now, Is.LessThan(isTouchedAway ? 45 : 130));
        // Gives the actors time to walk out of the picture before they are counted.
        Seconds(6);
        Assert.That(Actors(stage), Is.Empty);
    }

    [Test]
    public void Dead_boss_is_hidden_before_its_actor_appears_in_the_story([Values] bool isTouchedAway)
    {
        Open(Scene(Moment.END, Direction.SCREEN, Screen.ENTER_AT_BOSS_POS, $"{Boss}"));
        // The story asks the units for their boss to find the place where the actor enters, so the
        // placed unit is registered there as well.
        var fallen = BattleContext.Units.boss = Arena.Place(Boss, isBlue: false, 15, 7);
        Seconds(0.5f);
        fallen.Get<StageUnitStatus>()!.SetHP(0);
        fallen.Get<StageAnimationHandler>()!.checkDie(null);
        // The actor stands beside the field under its id and becomes active when the story shows
        // it. Taps bring it in within half a second; otherwise the fall is shown for at least one
        // second.
        Assert.That(RunWhile(() =>
        {
            if (isTouchedAway) Touch(Loop);
            return Arena.Field.Object.Parent!.Find($"{Boss}") is not { Active: true };
        }, 10), isTouchedAway ? Is.LessThan(0.5f) : Is.InRange(1, 5));
        // Any of three states counts as hidden: destroyed, inactive, or with its figure switched
        // off. Otherwise the boss would be seen twice.
        Assert.That(fallen == null || !fallen.ActiveInScene || !fallen.Get<Figure>()!.Enabled);
    }

    [TestCase(Boss)]
    [TestCase(Monster, TestName = "Boss was somebody else")]
    [TestCase(TenthSun, TestName = "Boss was smaller")]
    public void Whoever_gets_up_after_the_battle_stays_between_the_heroes(int id)
    {
        Loop.View.HasWindow = true;
        Open(Scene(Moment.END, Direction.SCREEN, Screen.ENTER_AT_BOSS_POS, $"{id}"),
            Scene(Moment.END, Direction.SCREEN, Screen.ZOOM_IN, $"{id}"), Scene(Moment.END, Direction.MSG),
            Scene(Moment.END, Direction.SCREEN, Screen.SKILL_PLAY, $"{id}"),
            Scene(Moment.END, Direction.SCREEN, Screen.ENTER_AT_NEXT, $"{id}"));
        // The heroes stand at x 12 to 15, in depths 3 and 4 by turns, and the first has the same x
        // as the boss. Somebody must step aside for the actor to be seen.
        List<SceneObject> heroes = [.. new[] { 2, 5, 60, 36 }.Select((hero, i) =>
            Arena.Place(hero, isBlue: true, 12 + i, 3 + i % 2))];
        var fallen = BattleContext.Units.boss = Arena.Place(Boss, isBlue: false, 12, 7);
        Seconds(0.5f);
        fallen.Get<StageUnitStatus>()!.SetHP(0);
        fallen.Get<StageAnimationHandler>()!.checkDie(null);
        var actor = Arena.Field.Object.Parent!.Find($"{id}")!;
        // The actor is still hidden at this phase. The heroes must have left its place already, or
        // they would be seen running through it.
        RunWhile(() => BattleContext.Controller!.Ending.Phase < EndingPhase.Speech, 12);
        Assert.That(heroes.Select(hero => MathF.Abs(hero.Transform.Position.X - actor.Transform.Position.X)),
            Is.All.GreaterThan(0.5f), "they run before");
        // Checked only a tenth of a second after the actor appears, so the camera must have been
        // ready before and cannot correct the picture later.
        RunWhile(() => !actor.ActiveInScene, 12);
        Seconds(0.1f);
        Assert.That(BattleContext.Camera.OverHead(actor).Y, Is.LessThan(Interface.Get(Loop).Size.Y * 0.95f),
            "whole from the beginning");
        RunWhile(() => !Story.IsSpeaking, 12);
        Seconds(1);
        // The pose is measured and not taken from the position, since the width that the heroes
        // must keep free depends on how the actor is standing.
        var (low, high) = actor.Get<Figure>()!.MeasurePose();
        Assert.That((Story.IsSpeaking, BattleContext.Display!.IsDisplayShown), Is.EqualTo((true, false)));
        var cast = BattleContext.Camera.CloseUps.Cast;
        Assert.That(heroes.Count(cast.Contains), Is.AtLeast(2), "the nearest heroes are in the picture");
        // Whoever the camera counts as part of the close-up must really be inside the left and
        // right edges.
        Assert.That(cast.Select(one => BattleContext.Camera.getUICameraPos(one.Transform.Position).X),
            Is.All.InRange(0, Interface.Get(Loop).Size.X));
        Assert.That(heroes.Select(hero => hero.Transform.Position.X), Is.All.Not.InRange(low.X, high.X),
            "nobody stands in front of the speaker");
        // Both corners get the x of the actor, so the difference of their heights on the screen is
        // not distorted by the width of the pose. It must be neither tiny nor larger than the
        // picture.
        Assert.That(BattleContext.Camera.getUICameraPos(high with { X = actor.Transform.Position.X }).Y
            - BattleContext.Camera.getUICameraPos(low with { X = actor.Transform.Position.X }).Y, Is.InRange(150, 620),
            "a close picture");

        RunWhile(() => Story.IsSpeaking, 12);
        // The rows after the speech, a gesture and a last entrance, must not hold up the result
        // for longer than 0.7 seconds.
        Assert.That(RunWhile(() => !Arena.Field.GetResultPopup(true)!.ActiveInScene, 20), Is.LessThan(0.7f),
            "the last gesture accompanies the banner");
        Seconds(3);
        var clips = actor.Get<ClipPlayer>()!;
        // Not every actor has a clip named "listen"; one without it stands in "idle".
        Assert.That((actor.ActiveInScene, clips.IsPlaying(clips["listen"] == null ? "idle" : "listen")),
            Is.EqualTo((true, true)));
        // An angle of 180 degrees looks towards the camera, and up to 10 degrees of deviation are
        // accepted.
        Assert.That(heroes.Append(actor).Select(one => MathF.Abs(one.Transform.Euler.Y - 180)), Is.All.LessThan(10),
            "all of them face the spectator");
        // The actor is still visible here, so the fallen boss must not have come back beside it.
        Assert.That(fallen == null || !fallen.Get<Figure>()!.Enabled);
    }

    [Test]
    public void Unit_in_the_tree_has_hidden_when_others_speak_about_it()
    {
        Loop.View.HasWindow = true;
        Open(Scene(Moment.END, Direction.MSG_AND_SCREEN), Scene(Moment.END, Direction.MSG));
        var watcher = Arena.Field.Object.Parent!.Find($"{Monster}")!;
        var fallen = Arena.Place(Monster, isBlue: false, 12, 7);
        Seconds(0.5f);
        fallen.Get<StageUnitStatus>()!.SetHP(0);
        fallen.Get<StageAnimationHandler>()!.checkDie(null);
        var words = Story.talkevent!.ChatTxt!.Object;
        // The waits follow the text through its first appearance, its disappearance and its second
        // appearance. Only then does the second row speak, for which the watcher has to be gone.
        RunWhile(() => !words.ActiveInScene, 12);
        Assert.That(watcher.ActiveInScene, "it speaks");
        RunWhile(() => words.ActiveInScene, 12);
        RunWhile(() => !words.ActiveInScene, 12);
        Assert.That(watcher.ActiveInScene, Is.False);
        Seconds(1);
        Assert.That(BattleContext.Camera.CloseUps.IsInPicture(BattleContext.Heroes.heros[0]!));
    }

    [Test]
    public void Words_about_a_boss_leave_the_fight_visible_and_end_with_the_battle([Values] bool isSaidByBoss)
    {
        Loop.View.HasWindow = true;
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG, speaker: isSaidByBoss ? "oldoven" : "marigold"));
        var (hero, camera) = (Arena.Place(2, isBlue: true, 6.5f, 2), BattleContext.Camera);
        var boss = BattleContext.Units.boss = Arena.Place(Boss, isBlue: false, 12, 7);
        BattleContext.Display!.ShowBoss(boss.Get<StageUnitStatus>()!);
        // The camera gets time to settle on the two units, because the size measured next is the
        // reference for the size during the speech.
        Seconds(2);
        float before = Measure();
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        Seconds(1.5f);
        // The bars of the heroes stay fully visible, unlike in a scene that takes over the whole
        // picture.
        Assert.That((Story.IsSpeaking, Arena.Field.HeroHPUI.Get<Group>()!.Alpha), Is.EqualTo((true, 1)));
        Assert.That(Measure() / before, Is.InRange(0.8f, 1.2f), "the hero keeps its size in the picture");
        var text = Story.talkevent!.BottomBackground_buttonImage!.Rect.ScreenBox();
        Assert.That(text.Contains(camera.OverHead(hero)), Is.False);
        // Heights on the screen grow upwards. If the boss speaks, the box has to lie above both
        // heads; otherwise it stays to the left of the boss.
        if (isSaidByBoss)
            Assert.That(MathF.Max(camera.OverHead(hero).Y, camera.OverHead(boss).Y), Is.LessThan(text.Bottom));
        else Assert.That(camera.ToScreen(boss.Transform.Position).X, Is.GreaterThan(text.Right));
        boss.Get<StageUnitStatus>()!.SetHP(0);
        boss.Get<StageAnimationHandler>()!.checkDie(null);
        Seconds(1.2f);
        Assert.That(Story.IsSpeaking, Is.False, "the boss has fallen");

        float Measure() => camera.OverHead(hero).Y - camera.ToScreen(hero.Transform.Position).Y;
    }

    [Test]
    public void Words_about_low_health_are_left_out_if_the_boss_dies_while_they_wait()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG));
        var hero = Arena.Place(2, isBlue: true, 6.5f, 2);
        var boss = BattleContext.Units.boss = Arena.Place(Boss, isBlue: false, 12, 7);
        // Another enemy remains, so the death of the boss alone does not leave the field without
        // monsters.
        Arena.Place(Monster, isBlue: false, 16, 7);
        BattleContext.Camera.CloseUps.ShowFall(boss, hero); // The story waits as long as the banner names the hero.
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        boss.Get<StageUnitStatus>()!.SetHP(0);
        Seconds(4);
        // The striker must be null, which shows that the banner is over. The line had its chance
        // to start and was really dropped, not just still waiting.
        Assert.That((BattleContext.Camera.CloseUps.Striker, Story.IsSpeaking, Story.IsEventPlaying()),
            Is.EqualTo(((SceneObject?)null, false, false)));
    }

    [TestCase("oldoven", false, TestName = "Speaker who falls while speaking doesn't repeat the words")]
    [TestCase("marigold", true, TestName = "Words that the fall of somebody else interrupts are shown afterwards")]
    public void Words_after_a_fall(string speaker, bool isRepeated)
    {
        // The unit with the id Boss speaks as "oldoven". In the first case the speaker and the
        // fallen unit are therefore the same, in the second they are not.
        Open(Scene(Moment.START_LAST_MOB_APPEAR, Direction.MSG, speaker: speaker));
        var hero = Arena.Place(2, isBlue: true, 6.5f, 2);
        var boss = Arena.Place(Boss, isBlue: false, 12, 7);
        Arena.Place(Monster, isBlue: false, 16, 7);
        Story.PlayEvent(0, Moment.START_LAST_MOB_APPEAR);
        Seconds(1.5f);
        Assert.That(Story.IsSpeaking);
        BattleContext.Camera.CloseUps.ShowFall(boss, hero);
        boss.Get<StageUnitStatus>()!.SetHP(0);
        Seconds(0.5f);
        Assert.That(Story.IsSpeaking, Is.False, "the camera shows the fall");
        // The words can only return after the camera has finished with the fall, so the result is
        // read half a second later.
        RunWhile(() => BattleContext.Camera.CloseUps.Striker != null, 10);
        Seconds(0.5f);
        Assert.That((Story.IsSpeaking, Story.IsEventPlaying()), Is.EqualTo((isRepeated, isRepeated)));
    }

    [Test]
    public void Words_of_the_last_monsters_are_left_out_if_the_battle_ends_before_they_come()
    {
        Open(Scene(Moment.START_LAST_MOB_APPEAR, Direction.MSG));
        Arena.Place(Monster, isBlue: false, 12, 7);
        // The line is due after one second, but the battle ends right after this call. The wait of
        // 1.5 seconds goes beyond the due time.
        Story.PlayEventDelay(0, Moment.START_LAST_MOB_APPEAR, 1, isFirst: false);
        Controller.DefeatBlueTeam();
        Seconds(1.5f);
        Assert.That(Story.IsSpeaking, Is.False);
    }

    /// <summary>
    /// Presses the pointer on one call and releases it on the next, so a full tap takes two calls.
    /// </summary>
    static void Touch(Loop loop)
    {
        var pointer = Interface.Get(loop).Pointer;
        if (pointer.Held) pointer.Up(new(640, 300));
        else pointer.Down(new(640, 300));
    }

    /// <summary>Ids of the actors in a stage who are visible now.</summary>
    static List<int> Actors(int stage) =>
        [.. Enumerable.Range(1, 3).SelectMany(page => StageEventScript.FindHeros(stage, page)).SelectMany(ids => ids)
            .Where(id => BattleContext.Field.Object.Parent!.Find($"{id}") is { Active: true })];

    [Test]
    public void Dialog_box_during_a_fight_keeps_its_size_and_has_room_for_the_longest_name()
    {
        var battle = WorldBattleTests.Open(Loop, "13-2", "1", "rank=45"); // This boss has the longest name.
        // Looks the box up again at each call, because neither the battle nor its story exists
        // until the stage has loaded.
        TalkEvent? Box() => BattleContext.IsOpen ? BattleContext.Field.stageEvent?.talkevent : null;
        RunWhile(() => battle.Result == null && Box() is not { IsAside: true, Object.ActiveInScene: true }, 100);
        var (sheet, name) = (Box()!.BottomBackground_buttonImage!, Box()!.rightNameTxt!);
        RunWhile(() => !sheet.Object.ActiveInScene, 2);
        var size = sheet.Rect.Size;
        // The loop ends when the box disappears or changes its size. The assertion then demands
        // that it is inactive, which rules out the change of size.
        RunWhile(() => sheet.Object.ActiveInScene && sheet.Rect.Size == size, 10);
        Assert.That((sheet.Object.ActiveInScene, size.X < 700, name.Measure().X < name.Rect.Size.X),
            Is.EqualTo((false, true, true)));
    }

    /// <summary>The name is shown in the same place as the dialog.</summary>
    [Test]
    public void Boss_speaks_only_after_its_introduction([Values("1-3", "5-3")] string page)
    {
        var battle = WorldBattleTests.Open(Loop, page, "1", "rank=30");
        bool isNamed = false, speaks = false;
        RunWhile(() =>
        {
            // Steps before the second wave are passed over, since neither the story nor the
            // introduction is read until a controller is running.
            if (!BattleContext.IsOpen || BattleContext.Controller is not { isStart: true } controller
                || controller.getWave() < 2)
            {
                return true;
            }
            isNamed |= controller.isPlayingBossDirection;
            speaks = BattleContext.Field.stageEvent?.SpeaksDuringFight == true;
            // Checked at every step, since an overlap might last only for a moment.
            Assert.That(speaks && controller.isPlayingBossDirection, Is.False);
            return battle.Result == null && !speaks;
        }, 100);
        // Both must have happened. If either were missing, the two could not overlap and the check
        // in the loop would say nothing.
        Assert.That((isNamed, speaks), Is.EqualTo((true, true)));
    }

    [Test]
    public void Boss_stands_in_the_middle_of_the_picture_while_its_name_is_shown()
    {
        Loop.View.HasWindow = true;
        var battle = WorldBattleTests.Open(Loop, "7-3", "1", "rank=30");
        List<float> places = [];
        RunWhile(() =>
        {
            // The name counts as shown only when the opening movement of the card has ended, so
            // the time measured is the time in which it can be read.
            bool isNamed = BattleContext.IsOpen && BattleContext.Field.bossAppearUI.OrNull() is { Active: true } card
                && card.Get<TweenPlayer>() is { State: "on", Ended: true };
            // The place is a fraction of the picture's width: 0.5 is the middle.
            if (isNamed) places.Add(BattleContext.Camera.OverHead(BattleContext.Units.boss!).X / Ui.Size.X);
            // Runs until the first steps with the name have been collected and the name has gone
            // again, so a later card would not be mixed in.
            return battle.Result == null && (isNamed || places.Count == 0);
        }, 100);
        // The number of steps times their length gives the time. At 60 steps per second, more than
        // 54 steps are needed.
        Assert.That(places.Count * FrameTime, Is.GreaterThan(0.9f), "the player can read the name");
        Assert.That(places, Is.All.InRange(0.2f, 0.8f)); // The camera still approaches in the first frames.
    }

    /// <summary>At these ranks no hero can perform a chain attack alone.</summary>
    [TestCase("1-3", 4, 1)]
    [TestCase("3-3", 13, 4)]
    [TestCase("6-3", 29, 12)]
    public void Chain_attack_on_the_last_boss_of_an_early_stage_waits_for_the_player_at_each_try(string page, int rank,
        int tech)
    {
        EventSceneHandler.TellOnce();
        // The story is told only at the first try, but the battle has to wait for the player at
        // the second one, too.
        for (int tries = 0; tries < 2; tries++)
        {
            var battle = WorldBattleTests.Open(Loop, page, "2", $"rank={rank}", $"tech={tech}", "gear=2");
            // The loop also ends with the battle. If the button never came, the click below would
            // find no chain attack to start.
            RunWhile(() => battle.Result == null && !Ui.Reaches("Chain/Button"), 150);
            Seconds(0.5f);
            // Two seconds pass in the loop while the clock of the battle may advance by less than
            // 0.1.
            float held = BattleContext.Clock.GetTime();
            Seconds(2);
            Assert.That(BattleContext.Clock.GetTime() - held, Is.LessThan(0.1f), "the battle is paused");
            Ui.Click("Chain/Button");
            Seconds(0.5f);
            Assert.That(BattleContext.Field.chainAttackManager.currentChainAttackerFirst, Is.Not.Null);
            RunWhile(() => battle.Result == null, 150);
            Assert.That(battle.Result!.IsWon);
        }
    }

    [Test]
    public void Repeated_stage_plays_only_the_sounds_of_its_story()
    {
        // The progress of the player is set before the battle opens, so that the story counts as
        // one already passed.
        UserData.Instance.SetStageNow(1, 2);
        Open(Scene(Moment.END, Direction.MSG), Scene(Moment.END, Direction.SCREEN, Screen.ENTER, $"{Actor}"),
            Scene(Moment.END, Direction.SOUND));
        Controller.SetEventState(true);
        Story.PlayEvent(0, Moment.END);
        // No time passes between the call and this check: the line and the entrance are skipped at
        // once, and none of the rows is left over.
        Assert.That((Controller.isEventEnd, Story.isEventExist(0, Moment.END)), Is.EqualTo((true, false)));
    }

    [Test]
    public void Hidden_line_does_not_block_the_battle()
    {
        Open(Scene(Moment.END, Direction.MSG));
        Controller.SetEventState(true);
        Story.PlayEvent(0, Moment.END);
        // The text can't finish in a hidden box. A time limit has to end the scene, and the
        // section must be released soon after a minute.
        Story.talkevent!.Object.Active = false;
        Assert.That(RunWhile(() => !Controller.isEventEnd, 100), Is.LessThan(65));
    }

    [Test]
    public void New_scene_replaces_one_that_is_closing()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG), Scene(Moment.DIE_BOSS, Direction.MSG));
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        RunWhile(Story.IsEventPlaying, 10);
        // The first scene has ended, but its box is still closing. The new scene must not be
        // hidden by that leftover movement.
        Seconds(0.6f);
        Story.PlayEvent(0, Moment.DIE_BOSS);
        // The second line gets its full time: about two seconds of pause and the typing before it.
        Assert.That(RunWhile(Story.IsEventPlaying, 10), Is.InRange(2.4f, 4));
        Assert.That(RunWhile(() => Story.talkevent!.Object.Active, 3), Is.LessThan(1.2f));
    }

    [Test]
    public void Defence_scenes_end_whatever_they_contain()
    {
        Open(GameMaster.SceneType.WARISLAND_DEFENCE,
            [.. OneOfEach(Moment.START_LAST_MOB_APPEAR, Sort.DEFENCE),
                Scene(Moment.END, Direction.MSG, sort: Sort.DEFENCE, card: 77)]);
        // The ids are taken from the loaded table, so the list plays every row, and all[^2] is the
        // row before the last.
        int[] all = [.. StageEventScript.GET_LIST().Select(row => row.ID)];
        (string What, Action Play, float Least, float Most)[] scenes =
        [
            ("a list", () => Story.PlayEvent(all), 15, 50),
            ("a card", () => Story.PlayEvent(StageEventScript.DEFENCE_KIND.BUFF_SELECT_START, 77), 2.5f, 4),
            ("a card without words", () => Story.PlayEvent(StageEventScript.DEFENCE_KIND.BUFF_SELECT_START, 78), 0, 0),
            ("a wave", () => Story.PlayEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT, all[^2]), 2.5f, 4),
            ("an empty list", () => Story.PlayEvent([]), 0, 0),
            ("a list of nobody's", () => Story.PlayEvent([999]), 0, 0),
            ("after the end",
                () => { Controller.isOver = true; Story.PlayEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT, all[^2]); },
                0, 0),
        ];
        // The order matters for the last entry: it sets isOver, which is not reset, so a scene
        // added behind it would not play.
        foreach (var scene in scenes)
        {
            Controller.SetEventState(true);
            scene.Play();
            Assert.That(RunWhile(Story.IsEventPlaying, 100), Is.InRange(scene.Least, scene.Most), scene.What);
            // Has to hold even where nothing was played, as for the empty list or the unknown id
            // 999. Otherwise the section would wait for a scene that doesn't exist.
            Assert.That(Controller.isEventEnd, scene.What);
        }
    }

    [Test]
    public void League_tutorial_ends_whatever_it_contains(
        [Values(Moment.START_LEAGUE, Moment.DIE_FIRST_ENEMY, Moment.END_CHAIN_ATTACK)] Moment moment)
    {
        // The tutorial is put in place before the battle opens, since these league scenes belong
        // to it.
        ITutorial.Current = new PlayingTutorial();
        Open(GameMaster.SceneType.LEAGUE, OneOfEach(moment, Sort.LEAGUE));
        // The two calls are evaluated from left to right, and asking is not without effect: for
        // DIE_FIRST_ENEMY the first answer is true and the second false.
        Assert.That((Story.IsExistLeagueEvent(moment), Story.IsExistLeagueEvent(moment)),
            Is.EqualTo((true, moment != Moment.DIE_FIRST_ENEMY)), "the first death is reported only once");
        Controller.SetEventState(true);
        Story.PlayLeagueEvent(moment);
        Assert.That(RunWhile(() => !Controller.isEventEnd, 100), Is.InRange(15, 60));
    }

    [TestCase(5000)]
    [TestCase(5001)]
    public void Battle_lost_by_time_or_by_the_death_of_an_ally_says_so_and_ends(int row)
    {
        Open(Scene(Moment.START_FIRST_HERO, Direction.MSG, sort: Sort.ALL, id: row));
        Arena.Place(Monster, isBlue: false, 20, 7);
        var friend = Arena.Place(Friend, isBlue: true, 4, 7);
        var clock = Arena.Field.gameTimeManager;
        // The clock only counts if something calls its UpdateTime, so the test connects it to the
        // clock's own event.
        clock.UpdateTimeEvent += clock.UpdateTime;
        // With row 5000 the time runs out after 2 seconds. With 5001 the limit is far away, so
        // only the death of the friend can lose the battle.
        clock.SetTimeLimit(row == 5000 ? 2 : 100);
        clock.StartBattle();
        Controller.StartPlay(0);
        Seconds(0.5f);
        if (row == 5001)
        {
            friend.Get<StageUnitStatus>()!.SetHP(0);
            friend.Get<StageAnimationHandler>()!.checkDie(null);
        }
        Assert.That(RunWhile(() => !Story.talkevent!.Object.Active, 10), Is.LessThan(5), "a line is shown");
        // Result can be null while the battle is undecided. Comparing with false keeps waiting for
        // a defeat and doesn't stop at a missing result.
        Assert.That(RunWhile(() => ((TestStageController)Controller).Result != false, 30), Is.LessThan(15));
        Assert.That(RunWhile(() => Story.talkevent!.Object.Active, 10), Is.LessThan(5));
    }

    [Test]
    public void Nobody_speaks_after_the_text_that_the_time_is_over(
        [Values(GameMaster.SceneType.STAGE, GameMaster.SceneType.LEAGUE,
            GameMaster.SceneType.FRIENDLY, GameMaster.SceneType.TOMBSTONE, GameMaster.SceneType.WARISLAND_SUMMON,
            GameMaster.SceneType.CONQUEST)]
            GameMaster.SceneType scene)
    {
        EventSceneHandler.TellOnce();
        // Uses the whole real story table, so any row that could be triggered after the end gets
        // its chance.
        Open(scene, Loop.Assets.Text("tables/stage_event.csv")!.TrimEnd());
        var clock = Arena.Field.gameTimeManager;
        clock.UpdateTimeEvent += clock.UpdateTime;
        clock.SetTimeLimit(2);
        clock.StartBattle();
        Controller.StartPlay(0);
        // Goes far beyond the limit of 2 seconds, to leave time for a late line. Only row 5000 may
        // have been shown by then.
        Seconds(20);
        Assert.That((GameMaster.Instance.ShownStoryRows, Story.IsSpeaking), Is.EqualTo((new[] { 5000 }, false)));
    }

    [Test]
    public void League_match_begins_after_its_tutorial_scene()
    {
        ITutorial.Current = new PlayingTutorial();
        Open(GameMaster.SceneType.LEAGUE, Scene(Moment.START_LEAGUE, Direction.MSG, kind: 2, sort: Sort.LEAGUE));
        Assert.That(Story.IsBeforeMatch);
        Story.PlayLeagueEvent(Moment.START_LEAGUE);
        // The call only starts the scene. The match has to wait for its end and must not begin in
        // the same step.
        Assert.That((Controller.isStart, Story.IsBeforeMatch), Is.EqualTo((false, true)));
        RunWhile(() => !Controller.isStart, 10);
        Assert.That((Controller.isStart, Story.IsBeforeMatch), Is.EqualTo((true, false)));
    }

    [Test]
    public void Stuck_scene_before_a_match_does_not_hold_its_clock()
    {
        ITutorial.Current = new PlayingTutorial();
        string scene = Scene(Moment.START_LEAGUE, Direction.MSG, sort: Sort.LEAGUE);
        Open(GameMaster.SceneType.LEAGUE, scene, Scene(Moment.START_LEAGUE, Direction.MSG, sort: Sort.LEAGUE));
        Story.PlayLeagueEvent(Moment.START_LEAGUE);
        Story.talkevent!.Object.Active = false; // The scene can no longer reach the end of its text.
        // The scene is given up after about 60 seconds. Without that limit RunWhile would return
        // about 100 and the match would never begin.
        Assert.That(RunWhile(() => !Controller.isStart, 100), Is.InRange(59, 61));
        Assert.That(Story.IsBeforeMatch, Is.False);
    }

    [Test]
    public void Actors_walk_in_one_behind_the_other_and_stop_at_their_places()
    {
        Open(Scene(Moment.END, Direction.SCREEN, Screen.CENTER_LEFT_PREV_TO_NEXT_SECTION_AND_MSG, "1;2;3"),
            Scene(Moment.END, Direction.SCREEN, Screen.CENTER_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG, "7"));
        Story.PlayEvent(0, Moment.END);
        var walkers = new[] { "1", "2", "3", "7" }.Select(name => Arena.Field.Object.Parent!.Find(name)!.Transform)
            .ToArray();
        // The three from one row start 4 apart, at -12, -16 and -20, and share the depth 8.5. The
        // single one from the other row starts at -12 in the depth 6.5.
        Assert.That(walkers.Select(walker => (walker.LocalPosition.X, walker.LocalPosition.Z)),
            Is.EqualTo(new[] { (-12, 8.5f), (-16, 8.5f), (-20, 8.5f), (-12, 6.5f) }));

        RunWhile(() => Bubble() == null, 5);
        Seconds(0.3f);
        // A bubble without a group can't be transparent, so a missing group is accepted as well as
        // a full alpha.
        Assert.That(Bubble()!.GetBelow<TweenPlayer>()!.Object.Get<Group>() is null or { Alpha: 1 },
            "what they say can be seen");

        var seen = new List<Vector3>();
        // The condition is evaluated at each step and collects the reported places on the way,
        // until the scene ends.
        RunWhile(() => { Story.GetInCameraUnitPositions(seen); return Story.IsEventPlaying(); }, 10);
        Assert.That(walkers.Select(walker => walker.LocalPosition.X), Is.All.EqualTo(36));
        // The walkers go from as far as -20 to 36, but only places between 0.5 and 23.5 may be
        // reported. The list must not be empty, or the range would prove nothing.
        Assert.That(seen, Is.Not.Empty.And.All.Matches<Vector3>(place => place.X is >= 0.5f and <= 23.5f));

        Story.ClearHero();
        // The actors are looked up only after one more step, when their removal has taken effect.
        Loop.Advance(FrameTime);
        Assert.That(Arena.Field.Object.Parent!.Find("2"), Is.Null);

        // Returns the first visible child with a BubbleTalkHandler, or null. Other children of
        // BubbleUI and inactive bubbles are passed over.
        static SceneObject? Bubble()
        {
            foreach (var one in BattleContext.Field.BubbleUI!.Children)
                if (one.ActiveInScene && one.Get<BubbleTalkHandler>() != null) return one;
            return null;
        }
    }
}
