/*
 * Tests how story scenes and their talk box behave over time in a battle of the first stage. Each
 * test first calls Open with rows built by Scene, because Box, Story and Controller are all
 * reached through the Arena that Open creates. From there a test either speaks through
 * Box.StartTalk directly, with a Direction.NO row in the table, or starts a moment with
 * Story.PlayEvent and lets the rows run. Seconds and RunWhile move the game clock between steps,
 * so most checks are about what is visible, or still running, after a given time.
 */
using Direction = Fablemarch.Game.StageEventScript.DIRECTION_KIND;
using Moment = Fablemarch.Game.StageEventScript.SECTION_KIND;
using Screen = Fablemarch.Game.StageEventScript.SCREEN_DIRECTION;
using Sort = Fablemarch.Game.StageEventScript.SORT;

namespace Fablemarch.Game.Tests;

/// <summary>The talk box, and what actors do besides speaking.</summary>
public sealed class TalkTests : StoryBed
{
    /// <summary>Speed factor of the actors in the rows of <see cref="StoryBed"/>.</summary>
    const int Pace = 9;

    /// <summary>
    /// Looked up through Story at every use, so it follows the Arena of the latest Open and cannot
    /// be used before it.
    /// </summary>
    TalkEvent Box => Story.talkevent!;

    /// <summary>
    /// With both flags 0, as in the third case, the left speaker alone is named, though both
    /// pictures must be bright. When the left side is NoSpeaker or silent, the name moves to the
    /// right.
    /// </summary>
    [TestCase("marigold", 0, "saffron", 1, "Marigold", "")]
    [TestCase("marigold", 1, "saffron", 0, "", "Saffron")]
    [TestCase("marigold", 0, "saffron", 0, "Marigold", "")]
    [TestCase(TalkEvent.NoSpeaker, 0, "saffron", 0, "", "Saffron")]
    [TestCase(TalkEvent.Player, 0, "saffron", 1, "Marigold", "")]
    [TestCase("marigold", 1, TalkEvent.SpeakerWithoutPicture, 0, "", "Saffron")]
    [TestCase(TalkEvent.NoSpeaker, 0, TalkEvent.NoSpeaker, 0, "", "")]
    public void Only_the_speaker_is_named_and_bright(string left, int isLeftSilent, string right, int isRightSilent,
        string nameOnTheLeft, string nameOnTheRight)
    {
        Open(Scene(Moment.END, Direction.NO));
        foreach (int part in (int[])[0, 1]) // First both speak, so that both are there.
        {
            // The factor switches the silence flags on in the second round: part 0 gives 0 and 0,
            // so both sides speak, and part 1 gives the flags of the case. A silent actor has
            // therefore been bright before and must be dimmed.
            Box.StartTalk(left, right, part * isLeftSilent, part * isRightSilent, "Marigold", "Saffron",
                TalkStyle.DESCRIPTION_TYPE.GENERAL, "Yes.");
            Seconds(1.5f);
        }
        Assert.That((Shown(Box.leftNameTxt!), Shown(Box.rightNameTxt!)), Is.EqualTo((nameOnTheLeft, nameOnTheRight)));
        Check(left, isLeftSilent, Box.Char_left!, Box.image_left!);
        Check(right, isRightSilent, Box.Char_right!, Box.image_right!);

        // An id of one character or none stands for nobody, whose stand must be inactive; its
        // colour is then not checked. For a visible actor white means speaking, and any other
        // colour means silent.
        static void Check(string who, int isSilent, Group stand, Image picture)
        {
            bool isSeen = who.Length > 1;
            Assert.That(stand.Object.Active, Is.EqualTo(isSeen), who);
            if (isSeen) Assert.That(picture.Color == Color.White, Is.EqualTo(isSilent == 0), who);
        }

        // A hidden label counts as empty, whatever text it still holds from an earlier line.
        static string Shown(Label name) => name.Object.Active ? name.Text : "";
    }

    /// <summary>
    /// The first line has to open the box, so it is not ready at once. The second keeps the speaker
    /// and the third changes it, and both must find the box open with the new name already in it.
    /// </summary>
    [Test]
    public void Next_speaker_appears_at_once_in_the_same_box()
    {
        Open(Scene(Moment.END, Direction.NO));
        // Taken once before the loop, so the later checks look at the same picture object through
        // the change of speaker.
        var picture = Box.image_left!.Object;
        List<bool> stays = [];
        foreach (string name in (string[])["Marigold", "Marigold", "Saffron"])
        {
            Box.StartTalk(name.ToLowerInvariant(), TalkEvent.NoSpeaker, 0, 0, name, "",
                TalkStyle.DESCRIPTION_TYPE.GENERAL, "Yes.");
            // Must be read before any time passes; after a second the box would be open in the
            // first round too, and the difference would be lost.
            stays.Add(Box.BottomBackground_buttonImage!.Object.Active && Box.leftNameTxt!.Text == name);
            Seconds(1);
            Assert.That((picture.Active, Box.leftNameTxt!.Text), Is.EqualTo((true, name)));
        }
        Assert.That(stays, Is.EqualTo([false, true, true]));
    }

    /// <summary>
    /// The first entrance is cut short by a tap, the second gets none. If the skip were remembered,
    /// the second would also be over in less than half a second.
    /// </summary>
    [Test]
    public void Tap_that_skips_an_entrance_does_not_skip_the_next_one()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.SCREEN, Screen.ENTER, $"{Actor}"),
            Scene(Moment.DIE_BOSS, Direction.SCREEN, Screen.ENTER, $"{OtherActor}"));
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        Seconds(0.2f);
        // Game time runs between Down and Up, so the pointer is really held for a while, unlike
        // the instant taps of the quick tap test.
        Ui.Pointer.Down(new(640, 300));
        Seconds(0.1f);
        Ui.Pointer.Up(new(640, 300));
        Assert.That(RunWhile(Story.IsEventPlaying, 20), Is.LessThan(0.5f));
        Seconds(2);
        Story.PlayEvent(0, Moment.DIE_BOSS);
        // The lower limit also proves that the second scene began: RunWhile returns 0 if nothing
        // is playing when it is called.
        Assert.That(RunWhile(Story.IsEventPlaying, 20), Is.GreaterThan(0.5f));
    }

    /// <summary>
    /// At fifty letters a second, 200 letters need four seconds, so the typer must still be busy
    /// after 1.5 seconds. SetFullText then ends the first text early, and the second round shows
    /// whether typing starts afresh.
    /// </summary>
    [Test]
    public void Text_is_typed_again_after_one_was_shown_at_once()
    {
        Open(Scene(Moment.END, Direction.NO));
        List<bool> typed = [];
        for (int i = 0; i < 2; i++)
        {
            Box.StartTalk("marigold", TalkEvent.NoSpeaker, 0, 0, "Marigold", "", TalkStyle.DESCRIPTION_TYPE.GENERAL,
                new string('x', 200));
            Seconds(1.5f);
            typed.Add(Box.textTyper!.isTyping);
            Box.textTyper!.SetFullText();
            Seconds(1);
        }
        Assert.That(typed, Is.EqualTo(new[] { true, true }));
    }

    [Test]
    public void Each_quick_tap_completes_a_text_at_once()
    {
        Open(Scene(Moment.END, Direction.NO));
        Box.SetKind(TalkEvent.KIND.EVENT_SCENE);
        // This tap comes before there is any text. If it were kept for later, the first text could
        // appear complete, and the wait for typing below would run to its limit.
        Tap();
        for (int i = 0; i < 3; i++)
        {
            Box.StartTalk("marigold", TalkEvent.NoSpeaker, 0, 0, "Marigold", "", TalkStyle.DESCRIPTION_TYPE.GENERAL,
                new string('x', 200));
            // Waits for the first sign of typing, since a tap before that would not test
            // completion. If typing never starts, the result reaches 2 and the check fails.
            Assert.That(RunWhile(() => !Box.textTyper!.isTyping, 2), Is.LessThan(2), "the text is being typed");
            Seconds(0.1f);
            Tap();
            // RunWhile counts whole frames, so the limit of 2.5 lets the typing last two frames
            // after the tap but not three.
            Assert.That(RunWhile(() => Box.textTyper!.isTyping, 1), Is.LessThan(2.5f * FrameTime));
        }

        // No frame runs between Down and Up. Code that looked only at whether the pointer is held
        // during a frame would miss such a tap.
        void Tap()
        {
            Ui.Pointer.Down(new(640, 300));
            Ui.Pointer.Up(new(640, 300));
        }
    }

    /// <summary>
    /// For the player the name column serves as a colour: "#ff8800" wraps the nickname in a colour
    /// tag, while the short "#ff8" and the plain word leave it untagged. Another speaker keeps the
    /// name from the row.
    /// </summary>
    [TestCase(TalkEvent.Player, "#ff8800", "<color=#ff8800>Tess</color>")]
    [TestCase(TalkEvent.Player, "#ff8", "Tess")]
    [TestCase(TalkEvent.Player, "Marigold", "Tess")]
    [TestCase(TalkEvent.SpeakerWithoutPicture, "Marigold", "Marigold")]
    public void Player_who_speaks_is_called_by_his_own_name_in_the_colour_of_the_row(string speaker, string name,
        string shown)
    {
        UserData.Instance.Nickname = "Tess";
        Open(Scene(Moment.END, Direction.MSG), Scene(Moment.END, Direction.MSG));
        // The loaded rows are changed in place, so this has to happen before PlayEvent. One row
        // speaks on the left and the other on the right, which covers both labels with one scene.
        var rows = StageEventScript.GET_LIST();
        rows[0].character_left = speaker;
        rows[0].character_left_name = name;
        rows[1].character_right = speaker;
        rows[1].character_right_name = name;
        Story.PlayEvent(0, Moment.END);
        // The order matches the rows: the left label belongs to the first line, the right one to
        // the second. Nobody taps, so the wait also covers the scene moving on by itself.
        foreach (var label in (Label[])[Box.leftNameTxt!, Box.rightNameTxt!])
        {
            RunWhile(() => !label.Object.Active, 5);
            Assert.That(label.Text, Is.EqualTo(shown));
        }
    }

    /// <summary>0.5 seconds pass before the first letter.</summary>
    [TestCase(TalkStyle.KIND.EVENT_SCENE, 2.5f)]
    [TestCase(TalkStyle.KIND.SYNOPSIS, 4.5f)]
    public void Fifty_letters_are_typed_in_a_second_and_half_as_many_in_a_synopsis(TalkStyle.KIND kind, float seconds)
    {
        Open(Scene(Moment.END, Direction.NO));
        Box.SetKind(kind);
        Box.playBack = false;
        // 98 letters at fifty a second take 1.96 seconds, with the initial half second 2.46; at
        // half that speed it is 3.92 and 4.42. Both lie within 0.2 of the expected values.
        Box.StartTalk(TalkEvent.NoSpeaker, TalkEvent.NoSpeaker, 0, 0, "", "", TalkStyle.DESCRIPTION_TYPE.GENERAL,
            new string('a', 98));
        // The empty text is part of the condition because isTyping alone could end the wait during
        // the pause before the first letter.
        Assert.That(RunWhile(() => Box.textTyper!.isTyping || Box.ChatTxt!.Text.Length == 0, 20),
            Is.EqualTo(seconds).Within(0.2f));
    }

    /// <summary>The hero of the battle stands at 6.</summary>
    [TestCase(true, 2, false)]
    [TestCase(true, 10, true)]
    [TestCase(false, 2, true)]
    public void Actor_leaves_to_the_right_unless_all_heroes_stand_there_after_the_battle(bool isOver, float x,
        bool isToTheRight)
    {
        Open(Scene(Moment.END, Direction.SCREEN, Screen.ENTER_AT_NEXT, $"{Actor}"));
        // The test relies on the scene using this same preloaded actor, so that the position set
        // below is where the walk begins.
        var actor = Story.PreloadingHero([Actor])[0];
        actor.Transform.LocalPosition = new(x, 0, 7);
        Controller.isOver = isOver;
        Story.PlayEvent(0, Moment.END);
        Seconds(0.5f);
        // The distance for half a second of walking, which is why the speed is halved. An actor at
        // 2 has the hero at 6 on his right and goes left after the battle; one at 10 goes right.
        float way = StageUnitScript.GET(Actor)!.hero_move_range_value * Pace / 2;
        Assert.That(actor.Transform.LocalPosition.X - x, Is.EqualTo(isToTheRight ? way : -way).Within(way / 10));
        RunWhile(() => actor.Active, 20);
        // Whichever way he went, he disappears 24 units from his start, hence the absolute value.
        Assert.That(MathF.Abs(actor.Transform.LocalPosition.X - x), Is.EqualTo(24).Within(0.1f));
    }

    /// <summary>
    /// DIE_BOSS has no row here, so asking for it must leave the running scene alone. Had it
    /// stopped the scene, the two lines would not fill five seconds.
    /// </summary>
    [Test]
    public void Only_a_moment_with_a_scene_of_its_own_interrupts_the_current_one()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.MSG), Scene(Moment.LOW_HP_BOSS, Direction.MSG));
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        Story.PlayEvent(0, Moment.DIE_BOSS);
        Assert.That(RunWhile(Story.IsEventPlaying, 20), Is.GreaterThan(5), "both lines are shown");
    }

    /// <summary>
    /// The second entrance is still to come when DIE_BOSS takes over after 0.1 seconds. If the old
    /// scene kept running, it would bring in OtherActor or hurry the new lines along.
    /// </summary>
    [Test]
    public void Interrupted_scene_does_not_go_on_during_the_next_one()
    {
        Open(Scene(Moment.LOW_HP_BOSS, Direction.SCREEN, Screen.ENTER, $"{Actor}"),
            Scene(Moment.LOW_HP_BOSS, Direction.SCREEN, Screen.ENTER, $"{OtherActor}"),
            Scene(Moment.DIE_BOSS, Direction.MSG), Scene(Moment.DIE_BOSS, Direction.MSG));
        var unseen = Story.PreloadingHero([OtherActor])[0];
        Story.PlayEvent(0, Moment.LOW_HP_BOSS);
        Seconds(0.1f);
        Story.PlayEvent(0, Moment.DIE_BOSS);
        Assert.That(RunWhile(Story.IsEventPlaying, 20), Is.GreaterThan(5), "its lines stay as long as usual");
        Assert.That(unseen.Active, Is.False);
    }

    [Test]
    public void Talk_box_is_hidden_while_an_actor_enters()
    {
        Open(Scene(Moment.END, Direction.MSG), Scene(Moment.END, Direction.SCREEN, Screen.ENTER, $"{Actor}"),
            Scene(Moment.END, Direction.SCREEN, Screen.OUT_DESTORY, $"{Actor}"));
        var actor = Story.PreloadingHero([Actor])[0];
        Story.PlayEvent(0, Moment.END);
        Seconds(1);
        Assert.That((Box.Object.Active, actor.Active), Is.EqualTo((true, false)));
        // The wait ends in the frame in which the actor becomes active, so the box is checked at
        // the very start of his entrance.
        RunWhile(() => !actor.Active, 10);
        Assert.That((Box.Object.Active, actor.Active), Is.EqualTo((false, true)));
        RunWhile(Story.IsEventPlaying, 10);
        Assert.That(actor.Active, Is.False, "the actor has left");
    }

    [TestCase(false)]
    [TestCase(true)]
    public void Scene_about_a_death_is_played_only_for_the_right_unit(bool isLeague)
    {
        const int Oven = 1004;
        // Has to be set before the battle opens, since league scenes exist only while a tutorial
        // is current.
        if (isLeague) ITutorial.Current = new PlayingTutorial();
        Open(isLeague ? GameMaster.SceneType.LEAGUE : GameMaster.SceneType.STAGE,
            isLeague
                ? Scene(Moment.DIE_FIRST_ENEMY, Direction.MSG, sort: Sort.LEAGUE)
                : Scene(Moment.DIE_BOSS, Direction.MSG));
        // This extra monster is never killed by the loop, so the enemy side does not become empty
        // when the others die.
        Arena.Place(Monster, isBlue: false, 20, 3);
        SceneObject other = Arena.Place(5, isBlue: true, 6, 3), monster = Arena.Place(Monster, isBlue: false, 18, 11),
            boss = Arena.Place(isLeague ? 7 : Oven, isBlue: false, 18, 7);
        Seconds(0.1f);
        // The unit that should start the scene comes last. Until then nothing may be playing, so a
        // scene from an earlier death cannot be mistaken for the right one.
        foreach (var unit in isLeague ? [other, boss] : (SceneObject[])[other, monster, boss])
        {
            unit.Get<StageUnitStatus>()!.SetHP(0);
            unit.Get<StageAnimationHandler>()!.checkDie(null);
            Seconds(0.2f);
            Assert.That(Story.IsEventPlaying(), Is.EqualTo(unit == boss), unit.Name);
        }
    }

    /// <summary>
    /// The table holds the same league row in both runs, so the tutorial alone decides whether the
    /// scene is found.
    /// </summary>
    [Test]
    public void League_scenes_are_played_only_in_the_tutorial([Values] bool isTutorial)
    {
        if (isTutorial) ITutorial.Current = new PlayingTutorial();
        Open(GameMaster.SceneType.LEAGUE, Scene(Moment.START_LEAGUE, Direction.MSG, sort: Sort.LEAGUE));
        Assert.That(Story.IsExistLeagueEvent(Moment.START_LEAGUE), Is.EqualTo(isTutorial));
    }
}
