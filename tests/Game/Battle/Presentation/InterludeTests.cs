/*
 * Plays whole battles and checks what happens between the waves: the heroes' interlude, their
 * gestures while they run, and how the camera changes its distance. Begin opens an exhibit and
 * waits until the battle has started, and FellEnemies clears waves until a condition holds. Both
 * rest on Until, which steps frame by frame and fails the test if the moment doesn't come. Results
 * are read from the static BattleContext, so they belong to the battle that is open at that time.
 */
namespace Fablemarch.Game.Tests;

public sealed class InterludeTests : GameBed
{
    const float Longest = 60; // Seconds after which a battle should have reached any moment that a test waits for.

    static Interlude Interlude => BattleContext.Field.Object.Get<Interlude>()!;

    /// <summary>
    /// Evaluated anew at each use, so it follows changes in the line-up. Empty places are skipped.
    /// </summary>
    static IEnumerable<ReactionPose> Heroes =>
        from hero in BattleContext.Heroes.heros where hero != null select hero.Get<ReactionPose>()!;

    [Test]
    public void Heroes_draw_together_between_two_waves_and_stand_at_their_real_places_when_enemies_enter()
    {
        Begin("stage=6-3");
        FellEnemies(static () => Interlude.IsOn);
        Seconds(2.5f);
        Assert.That(Interlude.IsOn, Is.True);
        Assert.That(Heroes.Where(static hero => Interlude.IsBusy(hero.Object)), Is.Not.Empty);
        // Stroll is added because it shifts where a hero is drawn without changing the real
        // position. Sorted places such as 3, 5 and 7.2 give gaps of 2 and 2.2, which pass.
        float[] row = [.. Heroes.Select(static hero => hero.Transform.Position.X + hero.Stroll.X).Order()];
        Assert.That(row.Zip(row.Skip(1), static (left, right) => right - left), Is.All.InRange(1.5f, 2.5f));

        Until(static () => !Interlude.IsOn);
        // With almost no stroll left, the heroes are drawn where they really stand.
        Assert.That(Heroes.Select(static hero => hero.Stroll.Length()), Is.All.LessThan(0.01f));
        Seconds(0.3f);
        Assert.That(Heroes.Where(static hero => Interlude.IsBusy(hero.Object)), Is.Empty);
    }

    [Test]
    public void Heroes_make_gestures_while_they_run_to_the_next_section()
    {
        Begin("stage=9-3");
        FellEnemies(static () => BattleContext.Controller!.isScroll);
        Until(static () => Heroes.Any(static hero => Interlude.IsBusy(hero.Object)));
        Assert.That(BattleContext.Controller!.isScroll, Is.True);
        // The gesture has to go along with the running clip, not replace it.
        Assert.That(Heroes.Select(static hero => hero.Object.Get<ClipPlayer>()!.IsPlaying("move")), Is.All.True);
    }

    [Test]
    public void Camera_moves_back_slowly_before_the_next_enemies_enter()
    {
        const int Window = 15; // Frames of half a second.
        Begin("stage=9-3");
        FellEnemies(static () => BattleContext.Controller!.isScroll);
        var heights = new List<float>();
        // Until asks before it steps, so the first height is from the start of the scroll and the
        // last from the frame in which enemies are there.
        Until(() =>
        {
            heights.Add(PictureHeight);
            return !BattleContext.Controller!.isScroll && BattleContext.Units.GetCast([]).Exists(IsEnemy);
        });
        Assert.That(heights[^1], Is.GreaterThan(heights[0] * 1.3f), "the enemies are in the picture");
        // Compares each height with the one 15 frames later. From 4 to 5.6 is a factor of 1.4 and
        // passes; from 4 to 6 is 1.5 and fails.
        var changes = heights.Zip(heights.Skip(Window), static (before, after) => after / before);
        Assert.That(changes, Is.All.LessThan(1.45f));
    }

    [Test]
    public void Camera_keeps_its_distance_on_the_bridge_while_enemies_are_there()
    {
        Begin("auto=1", new DefenceExhibit());
        Until(static () => BattleContext.Units.GetCast([]).Exists(IsEnemy));
        Seconds(1);
        // Over 10 s, each height is compared with the greatest one before it. After 10, a height
        // of 8.5 gives 0.85 and passes, while 7.5 means that the camera came too close.
        float widest = 0, least = 1;
        for (int i = 0; i < 20; i++)
        {
            widest = MathF.Max(widest, PictureHeight);
            Seconds(0.5f);
            least = MathF.Min(least, PictureHeight / widest);
        }
        Assert.That(least, Is.GreaterThan(0.8f));
    }

    [Test]
    public void Camera_shows_the_first_enemies_on_the_bridge_also_if_no_story_opens_the_defence()
    {
        const float AboveCards = 0.19f; // Upper edge of the hero cards as a share of the screen's height.
        Begin("round=3", new DefenceExhibit());
        Until(static () => BattleContext.Units.GetCast([]).Exists(IsEnemy));
        Seconds(1.5f);
        foreach (var enemy in BattleContext.Units.GetCast([]).FindAll(IsEnemy))
        {
            // As a share of the screen, so the limits hold for any resolution.
            var place = BattleContext.Camera.ToScreen(enemy.Transform.Position) / Ui.Size;
            Assert.That(place.X, Is.InRange(0, 1), enemy.Name);
            Assert.That(place.Y, Is.InRange(AboveCards, 1), enemy.Name);
        }
    }

    /// <summary>Height of the picture on the ground, in any unit.</summary>
    static float PictureHeight
    {
        get
        {
            var eye = BattleContext.Camera.mainCameraObject!.Get<Camera>()!;
            // Half the field of view in degrees becomes radians by PI / 360. A camera at height 10
            // with 60 degrees gives about 5.8. Only ratios of such values mean anything.
            return eye.Transform.LocalPosition.Y * MathF.Tan(eye.FieldOfView * (MathF.PI / 360));
        }
    }

    /// <summary>
    /// Without a given exhibit, an ordinary battle opens. Returns only when the controller reports
    /// the start, so tests can use BattleContext at once.
    /// </summary>
    void Begin(string option, AutoBattleExhibit? battle = null)
    {
        Loop.View.HasWindow = true;
        var settings = new Settings();
        settings.Add(option);
        (battle ?? new BattleExhibit()).Open(Loop, settings);
        Until(static () => BattleContext.IsOpen && BattleContext.Controller is { isStart: true });
    }

    /// <summary>Fells all enemies who enter, until the condition is met.</summary>
    void FellEnemies(Func<bool> isEnough)
    {
        var units = new List<SceneObject>();
        // Waits for the first enemy, so that the condition isn't asked before there was anyone to
        // fell.
        Until(() => BattleContext.Units.GetCast(units).Exists(IsEnemy));
        Until(() =>
        {
            // Repeated in each frame, so enemies who enter later fall too. The blow is sent in the
            // name of the first hero.
            foreach (var unit in BattleContext.Units.GetCast(units).FindAll(IsEnemy))
                Command.send(unit, Command.Type.commandDoDamageEvent,
                    new DamageCommand(CommandName.IdOf(Heroes.First().Object), 99_999));
            return isEnough();
        });
    }

    static bool IsEnemy(SceneObject unit) => unit.Get<StageAIHandler>()!.IsRedTeam();

    void Until(Func<bool> isThere)
    {
        // Asks before the first frame, so no time passes if the condition already holds.
        for (float passed = 0; !isThere(); passed += FrameTime)
        {
            Assert.That(passed, Is.LessThan(Longest));
            Frame();
        }
    }
}
