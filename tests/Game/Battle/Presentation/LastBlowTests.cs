/*
 * Checks the pictures of the end of a battle: who is visible in the close-up, how the last blow
 * and the fall are timed, and where the heroes stand afterwards. Each test places its units, lets
 * a frame pass, then ends the fight with Strike or Kill and steps on to the moment that it
 * measures. Where a unit is drawn can differ from where it stands, because ReactionPose.SideOffset
 * shifts it, so many checks use drawn or projected places. Times are short and follow each other,
 * so a changed wait shifts all later checks of that test.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The close-up of the last blow, and of the boss or the last enemy who falls.</summary>
public sealed class LastBlowTests : LastPictureBed
{
    [Test]
    public void Hero_who_has_defeated_a_boss_is_visible_as_long_as_the_banner_names_the_hero(
        [Values(5, 8, 9, 14)] int tale)
    {
        // The heroes stand only 0.1 apart, so they would hide each other if nothing moved them
        // aside.
        SceneObject[] heroes = [.. Lineup.Select((one, i) => Place(one.Hero, isBlue: true, 12 + i * 0.1f, 6 + i % 2))];
        var boss = Place(tale * 1000 + 4, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Strike(heroes[2], boss);
        int frames = 0;
        // Counts real time, so a slowed clock doesn't stretch the three seconds.
        for (double start = Loop.Clock.RealNow; Loop.Clock.RealNow < start + 3; Seconds(FrameTime))
        {
            // The first 0.8 s are left free for the figures to move apart. Frames in which the
            // close-up has another striker, or none, don't count.
            if (BattleContext.Camera.CloseUps.Striker != heroes[2] || Loop.Clock.RealNow < start + 0.8) continue;
            frames++;
            var (low, high) = Drawn(heroes[2]);
            foreach (var other in heroes.Where(other => other != heroes[2]).Append(boss))
            {
                var (left, right) = Drawn(other);
                // Length of the shared stretch, negative if the two are apart. With the hero from
                // 10 to 12, another from 11.5 to 13 covers 0.5 and passes; one from 10.8 on covers
                // 1.2 and fails.
                float covered = MathF.Min(high, right) - MathF.Max(low, left);
                Assert.That(covered, Is.LessThan((high - low) / 2),
                    $"{other.Name} after {Loop.Clock.RealNow - start:0.0} s");
            }
        }
        // Makes sure that enough frames were checked, since the loop may skip them all.
        Assert.That(frames, Is.GreaterThan(20));

        // The sides of the body, without wings and things in its hands.
        static (float Left, float Right) Drawn(SceneObject unit)
        {
            // The offset gives the drawn place. Half the width is at most 2, so a huge boss counts
            // as no more than 4 wide.
            float middle = unit.Transform.Position.X + unit.Get<ReactionPose>()!.SideOffset,
                girth = MathF.Min(VisualSize.Of(unit).Girth * 0.75f, 2);
            return (middle - girth, middle + girth);
        }
    }

    [Test]
    public void Winner_who_is_drawn_on_the_other_side_of_the_boss_stays_there([Values(1, 3)] int tale)
    {
        SceneObject hero = Place(3, isBlue: true, 7, 7), boss = Place(tale * 1000 + 4, isBlue: false, 13, 7);
        Seconds(FrameTime);
        // The hero stands at 7 but is drawn at 19, beyond the boss at 13.
        hero.Get<ReactionPose>()!.SideOffset = 12; // As after a chain attack.
        Strike(hero, boss);
        float nearest = float.MaxValue;
        // The distance keeps its sign, so a hero who crosses to the left of the boss makes it
        // negative and fails the test.
        for (; !Controller.Ending.HaveGathered; Seconds(FrameTime))
            nearest = MathF.Min(nearest,
                hero.Transform.Position.X + hero.Get<ReactionPose>()!.SideOffset - boss.Transform.Position.X);
        Assert.That(nearest, Is.GreaterThan(1.9f));
    }

    [Test]
    public void Close_up_of_a_falling_boss_cuts_nobody_off_at_its_edges([Values(1, 3, 5, 8, 9)] int tale)
    {
        SceneObject[] heroes = [.. Lineup.Select(one => Place(one.Hero, isBlue: true, one.X, one.Z))];
        var boss = Place(tale * 1000 + 4, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Strike(heroes[2], boss);
        double start = Loop.Clock.RealNow;
        while (Loop.Clock.RealNow < start + 1.2) Seconds(FrameTime);
        // Checks only the stretch from 1.2 to 1.7 s after the blow.
        for (; Loop.Clock.RealNow < start + 1.7; Seconds(FrameTime))
            foreach (var unit in heroes.Append(boss))
            {
                // Both corners get the depth of the unit itself, so that perspective doesn't make
                // one side of the figure wider than the other.
                var (low, high) = unit.Get<Figure>()!.MeasurePose();
                float left = BattleContext.Camera.getUICameraPos(low with { Z = unit.Transform.Position.Z }).X,
                    right = BattleContext.Camera.getUICameraPos(high with { Z = unit.Transform.Position.Z }).X;
                // A sixth of the width may cross an edge. A figure 300 wide may reach 50 beyond
                // the screen, or show 50 if it is otherwise outside.
                float hidden = (right - left) / 6; // Leaves and plumes.
                bool isOutside = right < hidden || left > Ui.Size.X - hidden,
                    isInside = left > -hidden && right < Ui.Size.X + hidden;
                Assert.That(isOutside || isInside, $"{unit.Name}: {left:0} to {right:0}");
            }
    }

    [Test]
    public void Last_enemy_and_the_hero_fill_most_of_the_height_of_the_close_up(
        [Values(1004, 3004, 5004, 6004, 8001, 11001)] int enemy)
    {
        SceneObject hero = Place(18, isBlue: true, 11, 5), last = Place(enemy, isBlue: false, 13, 8);
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Strike(hero, last);
        Seconds(0.8f);
        var ((low, high), (feet, head)) = (FindOnScreen(hero), FindOnScreen(last));
        // The lower of the two feet and the higher of the two heads bound the pair, as shares of
        // the screen's height.
        float bottom = MathF.Min(low.Y, feet.Y) / Ui.Size.Y, top = MathF.Max(high.Y, head.Y) / Ui.Size.Y;
        // Both values may be off by almost 0.07: a height of 0.55 with the bottom at 0.27 still
        // passes.
        Assert.That((top - bottom, bottom), Is.EqualTo((0.6f, 0.22f)).Using<(float, float)>(static (one, other) =>
            MathF.Abs(one.Item1 - other.Item1) < 0.07f && MathF.Abs(one.Item2 - other.Item2) < 0.07f));
    }

    [Test]
    public void Last_blow_is_held_until_the_slow_motion_is_over_and_the_picture_is_clear([Values(9, 13)] float x,
        [Values(2, 13)] float z)
    {
        // The boss stands 2 to the left or to the right of the striker at 11, and the other hero
        // in front or behind.
        SceneObject striker = Place(5, isBlue: true, 11, 7), other = Place(3, isBlue: true, 13, z),
            boss = Place(5004, isBlue: false, x, 7);
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Strike(striker, boss);
        Seconds(0.8f);
        var attack =
            striker.Get<StageAnimationHandler>()!.Clips.Skills.Find(static clip => clip is { On: true, Weight: 1 })!;
        // Joins two conditions: the death is being shown, and a skill clip of the striker is still
        // on at full weight.
        Assert.That(BattleContext.Clock.isDeath ? attack : null, Is.Not.Null);
        // The factor is 2 or -2, so the hero has to look more than 0.5 towards the side of the
        // boss, whichever it is.
        Assert.That((striker.Transform.Forward.X * (x - 11) > 1, striker.Get<Figure>()!.Attention < 0.5f),
            Is.EqualTo((true, true)), "the hero aims at the boss");
        // The other hero has to be drawn beyond the left or right edge, so that the picture is
        // clear.
        Assert.That(
            BattleContext.Camera.getUICameraPos(
                other.Transform.Position + new Vector3(other.Get<ReactionPose>()!.SideOffset, 0, 0)).X,
                Is.Not.InRange(0, Ui.Size.X));
        var fall = boss.Get<StageAnimationHandler>()!.Clips.Death!;
        Assert.That(fall.Time, Is.GreaterThan(fall.Length * 0.15f),
            "the boss tips over as soon as the slow motion is over");
        // Follows the weight of the attack for 72 frames and keeps its largest drop in one frame.
        // A sudden end would drop from 1 to 0 at once; a clip that is off counts as 0.
        float shown = 1, fastest = 0;
        for (int i = 0; i < 72; i++)
        {
            Seconds(FrameTime);
            float now = attack.On ? attack.Weight : 0;
            (shown, fastest) = (now, MathF.Max(fastest, shown - now));
        }
        Assert.That((shown, fastest < 0.2f), Is.EqualTo((0f, true)), "the hero leaves the pose smoothly");
    }

    [Test]
    public void Shot_that_decides_a_tale_shows_the_hero_in_front_of_the_last_enemy(
        [Values(13, 34, 58, 60)] int shooter, [Values(1001, 5004, 9004)] int enemy, [Values(2, 11, 22)] float x)
    {
        // The shooter starts far left, close by or far right of the enemy at 12.
        SceneObject hero = Place(shooter, isBlue: true, x, 3), last = Place(enemy, isBlue: false, 12, 9);
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Strike(hero, last);
        // At 0.2 s the missile is still under way; 0.5 s later it has hit, and the hit effect has
        // to belong to the last enemy.
        Seconds(0.2f);
        Assert.That(Loop.Scenes.Get<ProjectileEffect>() != null, "the missile flies");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<LastShotEffect>() is { Progress: < 1 } hit && hit.Target!.Object == last);
        var camera = BattleContext.Camera;
        Vector2 head = camera.ToScreen(hero.Get<Figure>()!.At("head")), feet = camera.ToScreen(last.Transform.Position),
            top = camera.ToScreen(last.Transform.Position + new Vector3(0, VisualSize.Of(last).Height, 0));
        // Each point may be up to 0.4 from the middle, so it lies between 0.1 and 0.9 of the
        // screen in both directions.
        foreach (var point in (Vector2[])[head, feet, top])
            Assert.That((point.X / Ui.Size.X, point.Y / Ui.Size.Y),
                Is.EqualTo((0.5f, 0.5f)).Using<(float, float)>(static (one, other) =>
                    MathF.Abs(one.Item1 - other.Item1) < 0.4f && MathF.Abs(one.Item2 - other.Item2) < 0.4f));
        Assert.That(MathF.Abs(head.X - feet.X), Is.GreaterThan(Ui.Size.X / 4), "the hero doesn't hide the enemy");
        while (BattleContext.Camera.CloseUps.Shot != null) Seconds(FrameTime);
        // Taken once the shot's close-up is over. From then on the drawn distance may hardly
        // change, so the hero doesn't walk or jump to the enemy in view.
        float beside = FindDistance(), farthest = 0;
        for (int i = 0; i < 30 && !Controller.Ending.HaveGathered; i++, Seconds(FrameTime))
            farthest = MathF.Max(farthest, MathF.Abs(FindDistance() - beside));
        Assert.That(farthest, Is.LessThan(0.1f), "the hero already stands beside the enemy");
        Seconds(0.5f);
        // Until here the drawn places counted; now the real positions have to be close as well.
        Assert.That(Vector3.Distance(hero.Transform.Position, last.Transform.Position), Is.LessThan(5));
        // The direction of the view has to agree with the main camera's own again.
        Assert.That(Vector3.Distance(camera.ViewForward, camera.mainCamera.Transform.Forward), Is.LessThan(0.01f));

        float FindDistance() => LastBlow.FindDrawnPlace(hero).X - LastBlow.FindDrawnPlace(last).X;
    }

    [TestCase(5004, 3.5f, TestName = "Boss out of the weapon's reach")]
    [TestCase(1002, 2.5f, TestName = "Ordinary enemy")]
    public void Weapon_touches_the_last_enemy_while_time_is_slow(int enemy, float distance)
    {
        SceneObject hero = Place(3, isBlue: true, 11, 7), foe = Place(enemy, isBlue: false, 11 + distance, 7);
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Strike(hero, foe);
        Seconds(0.6f);
        var (low, high) = FindOnScreen(foe);
        // The tip is searched towards positive x, where the foe stands, and has to lie within the
        // foe's box on the screen.
        var tip = BattleContext.Camera.getUICameraPos(hero.Get<Figure>()!.FindTip(Vector3.UnitX));
        Assert.That((tip.X > low.X, tip.X < high.X, tip.Y > low.Y, tip.Y < high.Y),
            Is.EqualTo((true, true, true, true)), $"{tip} in {low} to {high}");
    }

    [Test]
    public void Last_enemy_sits_there_and_shows_its_face([Values(1004, 5001, 15004)] int enemy, [Values] bool isDown)
    {
        SceneObject hero = Place(3, isBlue: true, 11, 7), foe = Place(enemy, isBlue: false, 12.5f, 7);
        Seconds(FrameTime);
        foe.Transform.Face(-Vector3.UnitX);
        var figure = foe.Get<Figure>()!;
        // The height while standing, read before the fall as the measure for sitting.
        float hips = figure.At("hips").Y;
        // Lets 40 % of the knockdown clip pass, so that the death begins from a lying pose.
        if (isDown)
        {
            var actor = foe.Get<StageAnimationHandler>()!;
            actor.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
            while (actor.Clips.Down!.Time < actor.Clips.Down.Length * 0.4f) Seconds(FrameTime);
        }
        Kill(foe);
        Seconds(1.6f);
        // The direction from the head to a point in front of it. The foe was turned to negative x,
        // so a z below -0.8 shows that it has turned its face.
        var face = Vector3.Normalize(figure.At("head", Vector3.UnitZ) - figure.At("head"));
        Assert.That((figure.At("hips").Y < hips / 2, face.Z < -0.8f), Is.EqualTo((true, true)), $"{face}");
    }

    [Test]
    public void Boss_that_lies_is_upright_during_the_last_blow_and_falls([Values(5004, 9004)] int id)
    {
        SceneObject striker = Place(5, isBlue: true, 11, 7), boss = Place(id, isBlue: false, 13, 7);
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        var actor = boss.Get<StageAnimationHandler>()!;
        actor.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        var figure = boss.Get<Figure>()!;
        // Read before a frame of the knockdown has passed, so it serves as the standing height.
        float tall = figure.At("head").Y;
        while (actor.Clips.Down!.Time < actor.Clips.Down.Length * 0.4f) Seconds(FrameTime);
        Strike(striker, boss);
        Seconds(0.8f);
        Assert.That(figure.At("head").Y, Is.GreaterThan(tall * 0.7f));
        var death = actor.Clips.Death!;
        // Waits until the death clip comes to rest, but at most 90 frames, so a clip that hangs
        // fails below instead of looping on.
        for (int i = 0; i < 90 && death.Time < death.Clip.StillFrom; i++) Seconds(FrameTime);
        // The boss has to be down before the heroes have gathered, and they have to be together
        // 0.8 s later.
        Assert.That((figure.At("head").Y < tall * 0.7f, Controller.Ending.HaveGathered), Is.EqualTo((true, false)));
        Seconds(0.8f);
        Assert.That(Controller.Ending.HaveGathered, "the heroes don't wait until its clip ends");
    }
}
