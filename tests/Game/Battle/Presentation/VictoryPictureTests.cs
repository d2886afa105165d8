namespace Fablemarch.Game.Tests;

/// <summary>
/// The picture behind the banner "Victory!": the heroes stand beside the boss that they have defeated.
/// </summary>
public sealed class VictoryPictureTests : BattleBed
{
    static readonly (int Hero, float X, float Z)[] lineup = [(3, 11, 5), (2, 14, 8), (58, 8, 4), (53, 19, 7),
        (42, 7, 10)];

    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    [Test]
    public void Defeated_boss_lies_whole_in_the_picture_and_nobody_covers_it([Range(1, 15)] int tale)
    {
        var heroes = Gather();
        var boss = Place(tale * 1000 + 4, isBlue: false, 15, 7);
        boss.Get<ShadowScript>()!.TurnOnShadow();
        Seconds(FrameTime);
        Kill(boss);
        for (int i = 0; i < 600 && !boss.Get<StageAnimationHandler>()!.CorpseRemoval.HasFallen; i++) Seconds(FrameTime);
        Assert.That(Controller.Ending.HaveGathered, Is.False, "the player sees the whole fall");
        Seconds(1.5f);
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        Assert.That(heroes.Select(hero => hero.Transform.Position.X), Is.All.Not.InRange(low.X, high.X),
            "they have run aside");
        AwaitWords();
        AssertPicture(boss, heroes);
        Assert.That((boss.Get<Figure>()!.Shadow, boss.Get<Figure>()!.ShadowDepth), Is.EqualTo((true, 1)),
            "it doesn't seem to float");
        Seconds(4);
        AssertPicture(boss, heroes);
        var result = new ResultUIData { isWin = true };
        result.initStage();
        Field.ResultUIManager.ResultOn(result, 0);
        Seconds(1);
        Assert.That(heroes.Append(boss).Select(one => one.ActiveInScene), Is.All.False,
            "they aren't visible beside the result page");
    }

    [Test]
    public void Hero_who_has_defeated_a_boss_is_visible_as_long_as_the_banner_names_the_hero(
        [Values(5, 8, 9, 14)] int tale)
    {
        SceneObject[] heroes = [.. lineup.Select((one, i) => Place(one.Hero, isBlue: true, 12 + i * 0.1f, 6 + i % 2))];
        var boss = Place(tale * 1000 + 4, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Strike(heroes[2], boss);
        int frames = 0;
        for (double start = Loop.Clock.RealNow; Loop.Clock.RealNow < start + 3; Seconds(FrameTime))
        {
            if (BattleContext.Camera.CloseUps.Striker != heroes[2] || Loop.Clock.RealNow < start + 0.8) continue;
            frames++;
            var (low, high) = Drawn(heroes[2]);
            foreach (var other in heroes.Where(other => other != heroes[2]).Append(boss))
            {
                var (left, right) = Drawn(other);
                float covered = MathF.Min(high, right) - MathF.Max(low, left);
                Assert.That(covered, Is.LessThan((high - low) / 2),
                    $"{other.Name} after {Loop.Clock.RealNow - start:0.0} s");
            }
        }
        Assert.That(frames, Is.GreaterThan(20));

        // The sides of the body, without wings and things in its hands.
        static (float Left, float Right) Drawn(SceneObject unit)
        {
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
        hero.Get<ReactionPose>()!.SideOffset = 12; // As after a chain attack.
        Strike(hero, boss);
        float nearest = float.MaxValue;
        for (; !Controller.Ending.HaveGathered; Seconds(FrameTime))
            nearest = MathF.Min(nearest,
                hero.Transform.Position.X + hero.Get<ReactionPose>()!.SideOffset - boss.Transform.Position.X);
        Assert.That(nearest, Is.GreaterThan(1.9f));
    }

    [Test]
    public void Close_up_of_a_falling_boss_cuts_nobody_off_at_its_edges([Values(1, 3, 5, 8, 9)] int tale)
    {
        SceneObject[] heroes = [.. lineup.Select(one => Place(one.Hero, isBlue: true, one.X, one.Z))];
        var boss = Place(tale * 1000 + 4, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Strike(heroes[2], boss);
        double start = Loop.Clock.RealNow;
        while (Loop.Clock.RealNow < start + 1.2) Seconds(FrameTime);
        for (; Loop.Clock.RealNow < start + 1.7; Seconds(FrameTime))
            foreach (var unit in heroes.Append(boss))
            {
                var (low, high) = unit.Get<Figure>()!.MeasurePose();
                float left = BattleContext.Camera.getUICameraPos(low with { Z = unit.Transform.Position.Z }).X,
                    right = BattleContext.Camera.getUICameraPos(high with { Z = unit.Transform.Position.Z }).X;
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
        float bottom = MathF.Min(low.Y, feet.Y) / Ui.Size.Y, top = MathF.Max(high.Y, head.Y) / Ui.Size.Y;
        Assert.That((top - bottom, bottom), Is.EqualTo((0.6f, 0.22f)).Using<(float, float)>(static (one, other) =>
            MathF.Abs(one.Item1 - other.Item1) < 0.07f && MathF.Abs(one.Item2 - other.Item2) < 0.07f));
    }

    [Test]
    public void Last_blow_is_held_until_the_slow_motion_is_over_and_the_picture_is_clear([Values(9, 13)] float x,
        [Values(2, 13)] float z)
    {
        SceneObject striker = Place(5, isBlue: true, 11, 7), other = Place(3, isBlue: true, 13, z),
            boss = Place(5004, isBlue: false, x, 7);
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Strike(striker, boss);
        Seconds(0.8f);
        var attack =
            striker.Get<StageAnimationHandler>()!.Clips.Skills.Find(static clip => clip is { On: true, Weight: 1 })!;
        Assert.That(BattleContext.Clock.isDeath ? attack : null, Is.Not.Null);
        Assert.That((striker.Transform.Forward.X * (x - 11) > 1, striker.Get<Figure>()!.Attention < 0.5f),
            Is.EqualTo((true, true)), "the hero aims at the boss");
        Assert.That(
            BattleContext.Camera.getUICameraPos(
                other.Transform.Position + new Vector3(other.Get<ReactionPose>()!.SideOffset, 0, 0)).X,
                Is.Not.InRange(0, Ui.Size.X));
        var fall = boss.Get<StageAnimationHandler>()!.Clips.Death!;
        Assert.That(fall.Time, Is.GreaterThan(fall.Length * 0.15f),
            "the boss tips over as soon as the slow motion is over");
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
        SceneObject hero = Place(shooter, isBlue: true, x, 3), last = Place(enemy, isBlue: false, 12, 9);
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Strike(hero, last);
        Seconds(0.2f);
        Assert.That(Loop.Scenes.Get<ProjectileEffect>() != null, "the missile flies");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<LastShotEffect>() is { Progress: < 1 } hit && hit.Target!.Object == last);
        var camera = BattleContext.Camera;
        Vector2 head = camera.ToScreen(hero.Get<Figure>()!.At("head")), feet = camera.ToScreen(last.Transform.Position),
            top = camera.ToScreen(last.Transform.Position + new Vector3(0, VisualSize.Of(last).Height, 0));
        foreach (var point in (Vector2[])[head, feet, top])
            Assert.That((point.X / Ui.Size.X, point.Y / Ui.Size.Y),
                Is.EqualTo((0.5f, 0.5f)).Using<(float, float)>(static (one, other) =>
                    MathF.Abs(one.Item1 - other.Item1) < 0.4f && MathF.Abs(one.Item2 - other.Item2) < 0.4f));
        Assert.That(MathF.Abs(head.X - feet.X), Is.GreaterThan(Ui.Size.X / 4), "the hero doesn't hide the enemy");
        while (BattleContext.Camera.CloseUps.Shot != null) Seconds(FrameTime);
        float beside = FindDistance(), farthest = 0;
        for (int i = 0; i < 30 && !Controller.Ending.HaveGathered; i++, Seconds(FrameTime))
            farthest = MathF.Max(farthest, MathF.Abs(FindDistance() - beside));
        Assert.That(farthest, Is.LessThan(0.1f), "the hero already stands beside the enemy");
        Seconds(0.5f);
        Assert.That(Vector3.Distance(hero.Transform.Position, last.Transform.Position), Is.LessThan(5));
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
        float hips = figure.At("hips").Y;
        if (isDown)
        {
            var actor = foe.Get<StageAnimationHandler>()!;
            actor.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
            while (actor.Clips.Down!.Time < actor.Clips.Down.Length * 0.4f) Seconds(FrameTime);
        }
        Kill(foe);
        Seconds(1.6f);
        var face = Vector3.Normalize(figure.At("head", Vector3.UnitZ) - figure.At("head"));
        Assert.That((figure.At("hips").Y < hips / 2, face.Z < -0.8f), Is.EqualTo((true, true)), $"{face}");
    }

    [TestCase(1, TestName = "Boss at the left end")]
    [TestCase(23, TestName = "Boss at the right end")]
    public void Boss_that_died_before_its_monsters_lies_in_the_picture_until_the_end(float x)
    {
        var heroes = Gather();
        var (boss, monster) = (Place(5004, isBlue: false, x, 7), Place(1001, isBlue: false, 12, 3));
        Seconds(FrameTime);
        Kill(boss);
        Seconds(5);
        Assert.That((Controller.isOver, Field.SkillImageUI.Get<Group>()!.Alpha, Teams.getAll(true, []).Contains(boss)),
            Is.EqualTo((false, 1, false)));
        AssertPicture(boss, []);
        Kill(monster);
        Seconds(1.2f);
        Assert.That(boss.Get<Figure>()!.Opacity, Is.EqualTo(0), "the close-up shows only the last enemy");
        AwaitWords();
        AssertPicture(boss, heroes);
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < boss.Transform.Position.X), Is.InRange(2, 3),
            "they stand at both sides");
    }

    [Test]
    public void Last_enemy_lies_between_the_heroes_if_no_boss_does([Values(1001, 8003)] int earlier,
        [Values] bool isCameraFixed)
    {
        if (isCameraFixed) BattleContext.Camera.switchCameraFix(); // Only during the fight.
        var heroes = Gather();
        SceneObject first = Place(earlier, isBlue: false, 8, 7), last = Place(1002, isBlue: false, 14, 7);
        Seconds(FrameTime);
        Kill(first);
        Seconds(3);
        Kill(last);
        AwaitWords();
        AssertPicture(last, heroes);
        Assert.That(first is { Destroyed: false, ActiveInScene: true } && first.Get<Figure>()!.Enabled, Is.False);
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < last.Transform.Position.X), Is.InRange(2, 3),
            "they stand at both sides");
    }

    [Test]
    public void Boss_of_the_last_wave_stays_visible_until_the_end_of_the_wave_is_counted()
    {
        ((TestStageController)Controller).IsInWaves = true;
        BattleContext.MapSettings.stage!.WC = 2; // The second wave is empty.
        var (boss, _) = (Place(5004, isBlue: false, 12, 7), Place(1001, isBlue: false, 12, 3));
        Gather();
        Seconds(FrameTime);
        Kill(boss);
        Seconds(5);
        AssertPicture(boss, []);
    }

    [Test]
    public void Boss_that_died_before_the_last_wave_unfolds_after_it()
    {
        BattleContext.MapSettings.stage!.WC = 2;
        var heroes = Gather();
        var (boss, monster) = (Place(5004, isBlue: false, 12, 7), Place(1001, isBlue: false, 12, 3));
        Seconds(FrameTime);
        Kill(boss);
        Seconds(5);
        Assert.That((Controller.isOver, boss.Get<Figure>()!.Enabled), Is.EqualTo((false, false)));
        BattleContext.MapSettings.stage.WC = 1;
        Kill(monster);
        AwaitWords();
        AssertPicture(boss, heroes);
    }

    [Test]
    public void Boss_that_has_won_stands_whole_in_the_picture()
    {
        var heroes = Gather();
        var boss = Place(8004, isBlue: false, 20, 12);
        Seconds(FrameTime);
        heroes.ForEach(Kill);
        AwaitWords(isWon: false);
        AssertPicture(boss, []);
        Seconds(4);
        AssertPicture(boss, []);
    }

    [Test]
    public void Winner_of_a_lost_battle_stands_beside_the_only_hero()
    {
        SceneObject hero = Place(2, isBlue: true, 3, 4), boss = Place(8004, isBlue: false, 20, 9);
        Seconds(FrameTime);
        Kill(hero);
        for (int i = 0; i < 600 && !Controller.Ending.HaveGathered; i++) Seconds(FrameTime);
        Assert.That(Vector3.Distance(boss.Transform.Position, hero.Transform.Position), Is.InRange(1, 6));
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
        float tall = figure.At("head").Y;
        while (actor.Clips.Down!.Time < actor.Clips.Down.Length * 0.4f) Seconds(FrameTime);
        Strike(striker, boss);
        Seconds(0.8f);
        Assert.That(figure.At("head").Y, Is.GreaterThan(tall * 0.7f));
        var death = actor.Clips.Death!;
        for (int i = 0; i < 90 && death.Time < death.Clip.StillFrom; i++) Seconds(FrameTime);
        Assert.That((figure.At("head").Y < tall * 0.7f, Controller.Ending.HaveGathered), Is.EqualTo((true, false)));
        Seconds(0.8f);
        Assert.That(Controller.Ending.HaveGathered, "the heroes don't wait until its clip ends");
    }

    [Test]
    public void Nobody_whom_the_player_sees_runs_past_the_fallen_boss()
    {
        SceneObject near = Place(2, isBlue: true, 12, 6), boss = Place(5004, isBlue: false, 14, 7);
        List<SceneObject> heroes = [near,
            .. lineup.Take(3).Select((one, i) => Place(one.Hero, isBlue: true, 1 + i, one.Z))];
        Seconds(FrameTime);
        Kill(boss);
        for (int i = 0; i < 600 && !Field.GetResultPopup(true)!.ActiveInScene; i++)
        {
            Seconds(FrameTime);
            Assert.That(near.Transform.Position.X, Is.LessThan(boss.Transform.Position.X));
        }
        Seconds(0.3f); // The camera arrives while the banner appears.
        AssertPicture(boss, heroes);
        Assert.That(heroes.Count(hero => hero.Transform.Position.X > boss.Transform.Position.X), Is.EqualTo(2));
    }

    [Test]
    public void Hero_who_dies_of_a_late_shot_after_the_victory_cheers_nevertheless([Values(1, 3)] int survivors)
    {
        SceneObject[] heroes = [.. lineup.Take(survivors).Select(one => Place(one.Hero, isBlue: true, one.X, one.Z))];
        var boss = Place(5004, isBlue: false, 15, 7);
        Seconds(FrameTime);
        Kill(boss);
        Seconds(1);
        Kill(heroes[0]);
        AwaitWords();
        Assert.That((heroes[0].Get<StageUnitStatus>()!.isDie(), heroes[0].ActiveInScene), Is.EqualTo((true, true)));
        Assert.That((IsCheering(heroes[0]), heroes[0].Get<StageAnimationHandler>()!.Clips.Death!.On),
            Is.EqualTo((true, false)));
    }

    [TestCase(6.5f)]
    [TestCase(7)]
    public void Only_survivor_runs_to_the_side_of_the_boss(float z)
    {
        var (hero, boss) = (Place(3, isBlue: true, 12, z), Place(5004, isBlue: false, 12, 7));
        Seconds(FrameTime);
        Kill(boss);
        float fastest = 0;
        for (int i = 0; i < 600 && !Field.GetResultPopup(true)!.ActiveInScene; i++)
        {
            var before = Drawn();
            Seconds(FrameTime);
            fastest = MathF.Max(fastest, Vector3.Distance(before, Drawn()) / FrameTime);
        }
        Assert.That(fastest, Is.InRange(1, 12));
        Seconds(0.3f); // The camera arrives while the banner appears.
        AssertPicture(boss, [hero]);

        Vector3 Drawn() =>
            hero.Transform.Position
            + new Vector3(hero.Get<ReactionPose>()!.SideOffset, 0, hero.Get<ReactionPose>()!.DepthOffset);
    }

    [Test]
    public void Winners_beside_a_boss_at_the_back_of_the_section_dont_stand_in_the_scenery()
    {
        SceneObject hero = Place(3, isBlue: true, 8, 9), helper = Place(1001, isBlue: true, 9, 9),
            boss = Place(5004, isBlue: false, 12, 14);
        Seconds(FrameTime);
        Kill(boss);
        AwaitWords();
        Assert.That(new[] { hero, helper }.Select(one => one.Transform.Position.Z), Is.All.LessThan(13.6f));
    }

    [Test]
    public void Two_heroes_far_apart_run_together_to_cheer()
    {
        SceneObject left = Place(3, isBlue: true, 6, 4), right = Place(5, isBlue: true, 18, 12),
            foe = Place(1001, isBlue: false, 12, 7);
        Seconds(FrameTime);
        Kill(foe);
        Controller.Ending.Boss = null; // As if it had burst. Otherwise they would run to its sides.
        for (int i = 0; i < 600 && !Field.GetResultPopup(true)!.ActiveInScene; i++)
        {
            var before = left.Transform.Position;
            Seconds(FrameTime);
            var step = left.Transform.Position - before;
            if (Controller.Ending.HaveGathered && step.Length() > 0.1f)
                Assert.That(Vector3.Dot(Vector3.Normalize(step), left.Transform.Forward), Is.GreaterThan(0.95f),
                    "he looks where he runs");
        }
        Assert.That(Vector3.Distance(left.Transform.Position, right.Transform.Position), Is.LessThan(5));
    }

    [TestCase(2)]
    [TestCase(12)]
    [TestCase(22)]
    public void Heroes_cheer_in_a_row_that_keeps_their_order_and_is_never_at_an_end_of_the_section(float middle)
    {
        SceneObject[] heroes = [.. lineup.Select((one, i) =>
            Place(one.Hero, isBlue: true, middle + (i - 2) * 0.7f, one.Z))];
        var foe = Place(1001, isBlue: false, 12, 7);
        Seconds(FrameTime);
        Kill(foe);
        Controller.Ending.Boss = null; // As if it had burst. Otherwise they would run to its sides.
        SceneObject[] seen = heroes; // From left to right, as the player sees them in the close-up of the last enemy.
        for (; !Controller.Ending.HaveGathered; Seconds(FrameTime))
            seen = [.. heroes.OrderBy(static hero => hero.Transform.Position.X + hero.Get<ReactionPose>()!.SideOffset)];
        AwaitWords();
        AssertApart([.. seen]);
        var row = seen.Select(static hero => hero.Transform.Position).ToList();
        Assert.That(row.Select(place => place.X), Is.All.InRange(4.6f, 19.4f));
        Assert.That(row.Select(place => place.Z), Is.All.InRange(6, 8.2f));
        var eye = BattleContext.Camera.mainCamera.Transform;
        Seconds(0.5f);
        var place = eye.Position;
        Seconds(5);
        Assert.That(heroes.Select(hero => hero.ActiveInScene && IsCheering(hero)), Is.All.True,
            "they stay until the result");
        Assert.That(Vector3.Distance(eye.Position, place), Is.LessThan(0.5f), "the camera stays, too");
    }

    [TestCase(5004, TestName = "Fallen heroes cheer beside a boss")]
    [TestCase(1001, TestName = "Fallen heroes cheer in the row")]
    public void Heroes_who_have_fallen_get_up_and_cheer_with_the_others(int enemy)
    {
        var heroes = Gather();
        foreach (var hero in heroes) BattleContext.Heroes.setHeros(hero, BattleContext.Heroes.heros.Count);
        var foe = Place(enemy, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Kill(heroes[0]);
        Kill(heroes[2]);
        Seconds(3);
        Assert.That(heroes.Count(hero => hero.ActiveInScene), Is.EqualTo(3));
        Kill(heroes[1]); // Still lies there when the others gather.
        Kill(foe);
        AwaitWords();
        if (enemy == 5004) AssertPicture(foe, heroes);
        AssertApart(heroes);
        Assert.That(heroes.Select(hero => hero.ActiveInScene && IsCheering(hero)), Is.All.True);
        Assert.That(heroes.Count(hero => hero.Get<StageUnitStatus>()!.isDie()), Is.EqualTo(3),
            "they still count as fallen");
    }

    [TestCase(7, 58, 53, 42, 27)]
    [TestCase(46, 2, 60, 10, 62)]
    public void Broad_heroes_beside_a_boss_cover_nobody(params int[] ids)
    {
        List<SceneObject> heroes = [.. ids.Select((id, i) => Place(id, isBlue: true, 6 + 3 * i, 5 + i))];
        var boss = Place(11004, isBlue: false, 12, 7);
        Seconds(FrameTime);
        Kill(boss);
        AwaitWords();
        AssertApart(heroes);
    }

    [TestCase(1001, TestName = "Defeat by small monsters")]
    [TestCase(3004, TestName = "Defeat by a boss")]
    public void After_a_defeat_one_winner_stands_clear_of_the_heroes_and_nobody_runs_past_it(int winner)
    {
        var heroes = Gather();
        bool isBoss = winner == 3004;
        var victor = Place(winner, isBlue: false, 12, 7);
        SceneObject[] others = [.. new[] { 6f, 9, 10 }.Select((x, i) => Place(1001, isBlue: false, x, i * 3))];
        var box = Place(301, isBlue: false, 10, 4);
        Seconds(FrameTime);
        heroes.ForEach(Kill);
        Dictionary<SceneObject, bool> sides = [];
        for (int i = 0; i < 600 && !Field.GetResultPopup(false)!.ActiveInScene; i++, Seconds(FrameTime))
            foreach (var other in others)
            {
                if (!other.Get<Figure>()!.Enabled || DrawnAt(other) is not (> 0 and var x) || x > Ui.Size.X)
                    sides.Remove(other);
                else
                    Assert.That(sides.TryAdd(other, x < DrawnAt(victor)) || sides[other] == x < DrawnAt(victor),
                        "nobody runs past the winner");
            }
        Seconds(1.8f);
        Assert.That(box.Get<Figure>()!.Enabled, Is.False);
        var row = heroes.Append(victor).OrderBy(DrawnAt).ToList();
        Assert.That(row.IndexOf(victor), Is.EqualTo(2));
        var friends = others.Where(other => other.Get<Figure>()!.Enabled).ToList();
        Assert.That(friends, Has.Count.GreaterThan(1));
        Assert.That(friends.TrueForAll(friend => IsCheering(friend)
            && friend.Transform.Position.Z > heroes.Max(hero => hero.Transform.Position.Z)), "they cheer behind the row");
        Assert.That(victor.Transform.Position.Z < heroes.Min(hero => hero.Transform.Position.Z), Is.EqualTo(!isBoss));
        Assert.That(row.Zip(row.Skip(1), (left, right) => right.Transform.Position.X - left.Transform.Position.X),
            Is.All.InRange(0.9f, 3.5f));
        Assert.That(row.Select(unit => unit.Transform.Forward.Z), Is.All.LessThan(-0.8f), "they look at the player");

        static float DrawnAt(SceneObject unit) =>
            BattleContext.Camera.getUICameraPos(
                unit.Transform.Position + new Vector3(unit.Get<ReactionPose>()!.SideOffset, 0, 0)).X;
    }

    [TestCase(1001, 12f, TestName = "Last hero is struck from the side")]
    [TestCase(1001, 19f, TestName = "Last hero is shot from afar")]
    [TestCase(3004, 19f, TestName = "Last hero falls far from a boss")]
    public void Last_hero_falls_beside_the_winner_and_both_stay_there_for_the_picture_of_the_defeat(int enemy, float x)
    {
        SceneObject first = Place(3, isBlue: true, 11, 7), last = Place(5, isBlue: true, 2, 7),
            foe = Place(enemy, isBlue: false, x, 7),
            other = Place(1002, isBlue: false, 10, 8); // Taller and nearer.
        ShowDeathsInSlowMotion();
        Seconds(FrameTime);
        Kill(first);
        Seconds(0.2f);
        Assert.That(other.Get<Figure>()!.Enabled);
        Kill(last, foe);
        Seconds(0.1f);
        Assert.That((BattleContext.IsOver, BattleContext.Camera.CloseUps.HasCast, other.Get<Figure>()!.Enabled),
            Is.EqualTo((false, true, false)));
        var hero = LastBlow.FindDrawnPlace(last);
        var (low, high) = foe.Get<Figure>()!.MeasurePose();
        float girth = VisualSize.Of(last).Girth;
        Assert.That((low.X < hero.X + girth, high.X > hero.X - girth), Is.EqualTo((true, true)),
            "the blow touches the hero");
        while (BattleContext.Clock.isDeath) Seconds(FrameTime);
        Seconds(0.3f); // The winner steps back.
        var winner = LastBlow.FindDrawnPlace(foe);
        Assert.That(MathF.Abs(winner.X - hero.X), Is.InRange(1, 4));
        for (int i = 0; i < 600 && !Field.GetResultPopup(false)!.ActiveInScene; i++, Seconds(FrameTime))
        {
            Assert.That(last.ActiveInScene);
            Assert.That(Vector3.Distance(LastBlow.FindDrawnPlace(last), hero), Is.LessThan(0.1f));
            // A small winner steps in front of the heroes.
            if (Controller.Ending.HaveGathered && enemy != 3004) continue;
            Assert.That(Vector3.Distance(LastBlow.FindDrawnPlace(foe), winner), Is.LessThan(0.1f));
        }
        Assert.That(first.ActiveInScene, "the others appear beside them");
    }

    [Test]
    public void Hero_runs_behind_the_fallen_boss_to_its_other_side()
    {
        SceneObject[] heroes = [Place(3, isBlue: true, 9, 7), Place(2, isBlue: true, 10, 6)];
        var boss = Place(5004, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Kill(boss);
        List<Vector3> way = [];
        for (int i = 0; i < 600 && !Field.GetResultPopup(true)!.ActiveInScene; i++)
        {
            Seconds(FrameTime);
            way.Add(heroes[1].Transform.Position);
        }
        Seconds(0.3f); // In which the banner unrolls.
        AssertPicture(boss, [.. heroes]);
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        var passing = way.Where(place => place.X > low.X && place.X < high.X).Select(place => place.Z).ToList();
        Assert.That(passing, Is.Not.Empty.And.All.GreaterThan(high.Z));
    }

    [TestCase(36, 27, 3)]
    [TestCase(36, 45, 2)]
    public void Heroes_cheer_at_the_nearer_side_of_the_boss(float x, float from, int atLeft)
    {
        BattleContext.MapSettings.stage!.SS = 2;
        Controller.SetStartSection();
        List<SceneObject> heroes = [.. lineup.Select((one, i) =>
            Place(one.Hero, isBlue: true, from + (i - 2) * 0.2f, one.Z))];
        var boss = Place(5004, isBlue: false, x, 7);
        Seconds(FrameTime);
        Kill(boss);
        AwaitWords();
        AssertPicture(boss, heroes);
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < low.X), Is.EqualTo(atLeft));
        Assert.That(heroes.Select(hero => hero.Transform.Position.Z), Is.All.InRange(low.Z, high.Z + 1.3f),
            "they stand beside it");
    }

    [TestCase(1, 2)]
    [TestCase(23, 14)]
    public void Boss_that_falls_in_a_corner_is_brought_between_the_heroes(float x, float z)
    {
        SceneObject[] heroes = [.. lineup.Select((one, i) =>
            Place(one.Hero, isBlue: true, x < 12 ? 3 + i : 21 - i, one.Z))];
        var boss = Place(5004, isBlue: false, x, z);
        Seconds(FrameTime);
        var before = heroes[0].Transform.Position - boss.Transform.Position;
        Kill(boss);
        while (!BattleContext.Camera.CloseUps.IsWatchingFall) Seconds(FrameTime);
        Seconds(1);
        Assert.That(Vector3.Distance(heroes[0].Transform.Position - boss.Transform.Position, before), Is.LessThan(0.1f),
            "the heroes move with it");
        AwaitWords();
        AssertPicture(boss, [.. heroes]);
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < boss.Transform.Position.X), Is.InRange(2, 3));
    }

    List<SceneObject> Gather() => [.. lineup.Select(one => Place(one.Hero, isBlue: true, one.X, one.Z))];

    static void ShowDeathsInSlowMotion()
    {
        var mode = FactoryManager.Instance!;
        mode.OnPlaySlowDeathEvent += mode.PlaySlowDeath;
    }

    /// <summary>Lets a hero defeat a boss.</summary>
    static void Strike(SceneObject hero, SceneObject boss)
    {
        boss.Get<StageUnitStatus>()!.SetHP(1);
        Command.send(boss, Command.Type.commandDoDamageEvent, new DamageCommand(CommandName.IdOf(hero), 99_999));
    }

    static void Kill(SceneObject unit) => Kill(unit, null);

    static void Kill(SceneObject unit, SceneObject? killer)
    {
        unit.Get<StageUnitStatus>()!.SetHP(0);
        unit.Get<StageAnimationHandler>()!.checkDie(killer);
    }

    /// <summary>
    /// Returns the lower left and the upper right corner of a unit on the screen, with everything that it holds.
    /// </summary>
    static (Vector3 Low, Vector3 High) FindOnScreen(SceneObject unit)
    {
        var camera = BattleContext.Camera;
        var (low, high) = camera.MeasureSeen(unit.Get<Figure>()!);
        float depth = (low.Z + high.Z) / 2;
        return (Project(low), Project(high));

        Vector3 Project(Vector3 corner) => camera.getUICameraPos(camera.FromSeen(corner with { Z = depth }));
    }

    void AwaitWords(bool isWon = true)
    {
        for (int i = 0; i < 600 && !Field.GetResultPopup(isWon)!.ActiveInScene; i++) Seconds(FrameTime);
        Assert.That(Field.GetResultPopup(isWon)!.ActiveInScene);
        Seconds(0.7f);
    }

    /// <summary>Whether a hero cheers, or waves to the player in between.</summary>
    static bool IsCheering(SceneObject hero) =>
        hero.Get<ClipPlayer>() is { } player && (player.IsPlaying("cheer") || player.IsPlaying("skill6"));

    /// <summary>
    /// Checks that neighbours hardly cover each other on the screen, with everything that they wear and hold.
    /// </summary>
    static void AssertApart(List<SceneObject> heroes)
    {
        const float Covered = 0.35f; // Largest covered share of the narrower one.
        var drawn = heroes.ConvertAll(static hero =>
        {
            var (low, high) = hero.Get<Figure>()!.MeasurePose();
            (low.Z, high.Z) = (hero.Transform.Position.Z, hero.Transform.Position.Z);
            return (hero.Name, Left: BattleContext.Camera.getUICameraPos(low).X,
                Right: BattleContext.Camera.getUICameraPos(high).X);
        }).OrderBy(static one => one.Left + one.Right).ToList();
        foreach (var (left, right) in drawn.Zip(drawn.Skip(1)))
            Assert.That((left.Right - right.Left) / MathF.Min(left.Right - left.Left, right.Right - right.Left),
                Is.LessThan(Covered), $"{left.Name}, {right.Name}");
    }

    void AssertPicture(SceneObject boss, List<SceneObject> heroes)
    {
        const float Ribbon = 540;
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        Assert.That((boss.Get<Figure>()!.Enabled, high.Y > 0.2f), Is.EqualTo((true, true)), "it isn't folded up");
        var (lowest, highest) = FindOnScreen(boss);
        AssertInside(lowest, boss);
        AssertInside(highest, boss);
        foreach (var hero in heroes)
        {
            AssertSeen(hero.Transform.Position, hero);
            Assert.That(hero.Transform.Position.X, Is.Not.InRange(low.X - 0.5f, high.X + 0.5f), hero.Name);
        }

        void AssertSeen(Vector3 point, SceneObject who) =>
            AssertInside(BattleContext.Camera.getUICameraPos(point), who);

        void AssertInside(Vector3 place, SceneObject who)
        {
            Assert.That(place.X, Is.InRange(0, Ui.Size.X), who.Name);
            Assert.That(place.Y, Is.InRange(0, Ribbon), who.Name);
        }
    }
}
