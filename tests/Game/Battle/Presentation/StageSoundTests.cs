/*
 * Tests when heroes speak in a battle, whether sounds end with the music, and whether spoken lines
 * fit into their bubble. The speech tests advance the loop and look for a bubble below the field's
 * BubbleUI. Heroes have to be landed with Land and the battle started before one can appear. The
 * tests of the text instead take a bubble themselves, fill it and place it over a hero.
 */
namespace Fablemarch.Game.Tests;

public sealed class StageSoundTests : BattleBed
{
    StageSoundManager Stage => Field.Object.Get<StageSoundManager>()!;

    [Test]
    public void Heroes_speak_now_and_then_and_never_the_same_one_twice_in_a_row()
    {
        // The heroes stand 4 apart, so that a bubble can be assigned to the nearest one without
        // doubt.
        foreach (var (id, x) in new[] { (2, 2), (3, 6), (5, 10), (7, 14), (42, 18) })
            Land(Place(id, isBlue: true, x, 7));
        Controller.isStart = true;
        var speakers = new List<SceneObject>();
        SceneObject? before = null;
        for (int i = 0; i < 5400; i++)
        {
            Loop.Advance(FrameTime);
            // The speaker is found by place: it is the hero whose point above the head is nearest
            // to the bubble in the picture.
            var now = Bubble.OrNull() is { } bubble
                ? Teams.getAll(false, [])
                    .MinBy(hero => Vector2.Distance(Flat(Over(hero)), Flat(bubble.Transform.Position)))
                : null;
            // Counts a speech only in the frame in which a bubble appears after a frame without
            // one, not in each frame that shows it.
            if (now != null && before == null) speakers.Add(now);
            before = now;
        }
        Assert.That(speakers, Has.Count.InRange(15, 60));
        Assert.That(speakers.Distinct().Count(), Is.EqualTo(5));
        // Pairs each speaker with the next one: A, B, C gives (A, B) and (B, C).
        Assert.That(speakers.Zip(speakers.Skip(1)).Any(pair => pair.First == pair.Second), Is.False);
    }

    [Test]
    public void Speech_begins_after_the_landing_ends_with_its_speaker_and_does_not_begin_after_the_battle()
    {
        var hero = Place(3, isBlue: true, 6, 7);
        Controller.isStart = true;
        // The battle runs, but the hero hasn't landed yet and must stay silent.
        Seconds(60);
        Assert.That(Bubble, Is.Null);

        Land(hero);
        // The moment of the first speech isn't fixed, so the test waits for it, at most 9000
        // frames.
        for (int i = 0; i < 9000 && Bubble == null; i++) Loop.Advance(FrameTime);
        Assert.That(Bubble!.GetBelow<Label>()!.Text, Is.Not.Empty);
        // A speaker who vanishes must take the bubble along within 0.1 s.
        hero.Active = false;
        Seconds(0.1f);
        Assert.That(Bubble, Is.Null);

        hero.Active = true;
        Seconds(8);
        Controller.isOver = true;
        Seconds(60);
        Assert.That(Bubble, Is.Null);
    }

    [Test]
    public void All_sounds_of_the_stage_end_with_the_music()
    {
        Stage.StartInteractionDestructionSound(); // Is repeated until something ends it.
        Seconds(10);
        Assert.That(Loop.Sounds.Playing.Length, Is.Positive);
        // The repeated sound isn't stopped by itself here: ending the music has to silence it,
        // too, within 1.5 s.
        SoundManager.instance.EndBGM();
        Seconds(1.5f);
        Assert.That(Loop.Sounds.Playing.Length, Is.Zero);
    }

    [Test]
    public void Hero_has_a_voice_for_each_occasion()
    {
        var hero = Place(3, isBlue: true, 6, 7);
        Seconds(0.1f);
        var voice = hero.Get<StageAnimationHandler>()!.soundHandler;
        var data = hero.Get<StageUnitStatus>()!.GetHeroData();
        // Each call returns the length of its sound, so a zero would reveal an occasion without a
        // voice.
        float[] lengths = [voice.Come(data), voice.Cheer(data), voice.Death(data), voice.GetHit(data),
            voice.Skill(data, SkillSlot.Fixed), voice.Shout(data)];
        Assert.That(lengths, Is.All.GreaterThan(0));
    }

    [Test]
    public void Every_line_of_a_hero_fits_into_its_speech_bubble([Values("ko", "en", "es", "zh", "ja")] string language)
    {
        // The language is chosen before the scripts are loaded, so that the lines read below are
        // in that language.
        InterfaceLanguage.Get(Loop).SetLanguage(language);
        ScriptManager.LoadAllScripts(isForGame: true);
        var speaker = Place(3, isBlue: true, 6, 7);
        var bubble = BubbleTalkHandler.Take(isEventScene: false)!;
        var text = bubble.bubbleText!;
        var rows = new List<Box>();
        // The query runs only when the assertion reads it. Each line is then put into the same
        // bubble, measured, and replaced by the next.
        var faulty =
            from hero in StageUnitScript.GET_LIST()
            where hero.kind == Unit.KIND.HERO
            from line in new[] { 1, 2, 3 }.Select(hero.GetHeroSpeech)
            where !IsShownWell(line)
            select line;
        Assert.That(faulty, Is.Empty);

        bool IsShownWell(string line)
        {
            bubble.SetBubbleText(line, isAbbreviation: true);
            bubble.PlaceOver(speaker);
            text.Cover(0, line.Length, rows);
            // If the first row is 300 wide, the last must be wider than 100. A single row is
            // compared with itself and passes.
            bool isEven = rows[^1].Width > rows[0].Width / 3; // No short word stands alone in the second row.
            // The text must be unchanged, because a line that is too long would be abbreviated and
            // then fit.
            return text.Text == line && rows.Count <= 2 && isEven && !text.RunsOver;
        }
    }

    [Test]
    public void Speech_bubble_shortens_a_text_that_needs_more_than_two_lines()
    {
        var bubble = BubbleTalkHandler.Take(isEventScene: false)!;
        // 170 characters, far more than two rows hold.
        bubble.SetBubbleText(string.Concat(Enumerable.Repeat("once upon a time ", 10)), isAbbreviation: true);
        bubble.PlaceOver(Place(3, isBlue: true, 6, 7));
        var text = bubble.bubbleText!;
        Assert.That((text.Lines, text.RunsOver), Is.EqualTo((2, false)));
        Assert.That(text.Text, Does.StartWith("once upon a time once upon").And.EndsWith("..."));
    }

    SceneObject? Bubble => Field.BubbleUI.GetBelow<BubbleTalkHandler>()?.Object;

    static Vector3 Over(SceneObject hero) =>
        BattleContext.Camera.getUICameraPos(hero.Transform.Position + new Vector3(0, 2, 0));

    /// <summary>
    /// Drops the depth, as only the distance within the picture matters.
    /// </summary>
    static Vector2 Flat(Vector3 point) => new(point.X, point.Y);

    /// <summary>Ends the state in which a hero waits for the battle.</summary>
    static void Land(SceneObject hero) => hero.Get<StageAnimationHandler>()!.SetState(ActorState.IDLE, []);
}
