/*
 * Tests the picture after a victory: where the fallen enemy lies, where the heroes run, and that
 * they cheer there until the result. A typical test places the units, advances one frame, kills
 * the enemy, waits with AwaitWords or until the popup is active, and then calls AssertPicture or
 * AssertApart, all on one running battle. Units must be placed before the kill, because the death
 * of the last enemy starts the ending. Controller.Ending tells whether the heroes have gathered,
 * and MeasurePose gives the corners of the space that a lying body takes.
 */
namespace Fablemarch.Game.Tests;

/// <summary>
/// The picture behind the banner "Victory!": the heroes stand beside the boss that they have defeated.
/// </summary>
public sealed class VictoryPictureTests : LastPictureBed
{
    [Test]
    public void Defeated_boss_lies_whole_in_the_picture_and_nobody_covers_it([Range(1, 15)] int tale)
    {
        var heroes = Gather();
        // The number of the boss follows from the tale: 5 gives 5004.
        var boss = Place(tale * 1000 + 4, isBlue: false, 15, 7);
        boss.Get<ShadowScript>()!.TurnOnShadow();
        Seconds(FrameTime);
        Kill(boss);
        // Waits for the end of the fall, at most 600 frames. The heroes must not have gathered
        // before it.
        for (int i = 0; i < 600 && !boss.Get<StageAnimationHandler>()!.CorpseRemoval.HasFallen; i++) Seconds(FrameTime);
        Assert.That(Controller.Ending.HaveGathered, Is.False, "the player sees the whole fall");
        Seconds(1.5f);
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        // No hero may stand within the width of the lying body, even before the banner appears.
        Assert.That(heroes.Select(hero => hero.Transform.Position.X), Is.All.Not.InRange(low.X, high.X),
            "they have run aside");
        AwaitWords();
        AssertPicture(boss, heroes);
        Assert.That((boss.Get<Figure>()!.Shadow, boss.Get<Figure>()!.ShadowDepth), Is.EqualTo((true, 1)),
            "it doesn't seem to float");
        // Checks the same picture again later, as neither the boss nor the heroes may vanish while
        // the banner is shown.
        Seconds(4);
        AssertPicture(boss, heroes);
        var result = new ResultUIData { isWin = true };
        result.initStage();
        Field.ResultUIManager.ResultOn(result, 0);
        Seconds(1);
        Assert.That(heroes.Append(boss).Select(one => one.ActiveInScene), Is.All.False,
            "they aren't visible beside the result page");
    }

    [TestCase(1, TestName = "Boss at the left end")]
    [TestCase(23, TestName = "Boss at the right end")]
    public void Boss_that_died_before_its_monsters_lies_in_the_picture_until_the_end(float x)
    {
        var heroes = Gather();
        // The monster outlives the boss, so the fight goes on after the boss has died.
        var (boss, monster) = (Place(5004, isBlue: false, x, 7), Place(1001, isBlue: false, 12, 3));
        Seconds(FrameTime);
        Kill(boss);
        Seconds(5);
        // The fight isn't over, its interface is still fully visible, and the boss no longer
        // counts as an enemy although it still lies there.
        Assert.That((Controller.isOver, Field.SkillImageUI.Get<Group>()!.Alpha, Teams.getAll(true, []).Contains(boss)),
            Is.EqualTo((false, 1, false)));
        // Without heroes in the list, only the boss is checked. They are still fighting.
        AssertPicture(boss, []);
        Kill(monster);
        // The boss must be invisible during the close-up of the monster and be back when the words
        // appear.
        Seconds(1.2f);
        Assert.That(boss.Get<Figure>()!.Opacity, Is.EqualTo(0), "the close-up shows only the last enemy");
        AwaitWords();
        AssertPicture(boss, heroes);
        // Gather places five heroes, so a fair split leaves two or three at the left.
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < boss.Transform.Position.X), Is.InRange(2, 3),
            "they stand at both sides");
    }

    /// <summary>
    /// Both enemies with both camera settings give four runs.
    /// </summary>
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
        // It is enough that the first enemy is destroyed, inactive or has its figure switched off.
        // It only must not be seen beside the last one.
        Assert.That(first is { Destroyed: false, ActiveInScene: true } && first.Get<Figure>()!.Enabled, Is.False);
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < last.Transform.Position.X), Is.InRange(2, 3),
            "they stand at both sides");
    }

    [Test]
    public void Boss_of_the_last_wave_stays_visible_until_the_end_of_the_wave_is_counted()
    {
        ((TestStageController)Controller).IsInWaves = true;
        BattleContext.MapSettings.stage!.WC = 2; // The second wave is empty.
        // The monster stays alive, so the first wave isn't finished while the boss lies there.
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
        // With a wave still to come, the figure of the boss is switched off after 5 s, but the
        // battle isn't over.
        Assert.That((Controller.isOver, boss.Get<Figure>()!.Enabled), Is.EqualTo((false, false)));
        // Makes the current wave the last one, so that the death of the monster ends the battle.
        BattleContext.MapSettings.stage.WC = 1;
        Kill(monster);
        AwaitWords();
        AssertPicture(boss, heroes);
    }

    [Test]
    public void Nobody_whom_the_player_sees_runs_past_the_fallen_boss()
    {
        // This hero is already near the left side of the boss and must stay there.
        SceneObject near = Place(2, isBlue: true, 12, 6), boss = Place(5004, isBlue: false, 14, 7);
        // The other three start far to the left, at 1, 2 and 3. Two of them have to get to the
        // right side, which gives two at each side.
        List<SceneObject> heroes = [near,
            .. Lineup.Take(3).Select((one, i) => Place(one.Hero, isBlue: true, 1 + i, one.Z))];
        Seconds(FrameTime);
        Kill(boss);
        // Checked in each frame until the banner is there, because a look at the end would miss a
        // hero who ran past and came back.
        for (int i = 0; i < 600 && !Field.GetResultPopup(true)!.ActiveInScene; i++)
        {
            Seconds(FrameTime);
            Assert.That(near.Transform.Position.X, Is.LessThan(boss.Transform.Position.X));
        }
        Seconds(0.3f); // The camera arrives while the banner appears.
        AssertPicture(boss, heroes);
        Assert.That(heroes.Count(hero => hero.Transform.Position.X > boss.Transform.Position.X), Is.EqualTo(2));
    }

    /// <summary>
    /// With one survivor the late shot kills the only hero, with three it leaves others to cheer.
    /// </summary>
    [Test]
    public void Hero_who_dies_of_a_late_shot_after_the_victory_cheers_nevertheless([Values(1, 3)] int survivors)
    {
        SceneObject[] heroes = [.. Lineup.Take(survivors).Select(one => Place(one.Hero, isBlue: true, one.X, one.Z))];
        var boss = Place(5004, isBlue: false, 15, 7);
        Seconds(FrameTime);
        Kill(boss);
        // The shot comes one second after the death of the boss, when the victory is already
        // decided.
        Seconds(1);
        Kill(heroes[0]);
        AwaitWords();
        // The hero still counts as dead but remains in the scene, and the clip of the death must
        // have given way to the cheering.
        Assert.That((heroes[0].Get<StageUnitStatus>()!.isDie(), heroes[0].ActiveInScene), Is.EqualTo((true, true)));
        Assert.That((IsCheering(heroes[0]), heroes[0].Get<StageAnimationHandler>()!.Clips.Death!.On),
            Is.EqualTo((true, false)));
    }

    [TestCase(6.5f)]
    [TestCase(7)]
    public void Only_survivor_runs_to_the_side_of_the_boss(float z)
    {
        // Hero and boss share the same X, so the hero would lie under or stand in the body if he
        // didn't run aside.
        var (hero, boss) = (Place(3, isBlue: true, 12, z), Place(5004, isBlue: false, 12, 7));
        Seconds(FrameTime);
        Kill(boss);
        float fastest = 0;
        for (int i = 0; i < 600 && !Field.GetResultPopup(true)!.ActiveInScene; i++)
        {
            var before = Drawn();
            Seconds(FrameTime);
            // Speed in units per second. The lower limit below proves that he runs at all, the
            // upper one that he never jumps to his place.
            fastest = MathF.Max(fastest, Vector3.Distance(before, Drawn()) / FrameTime);
        }
        Assert.That(fastest, Is.InRange(1, 12));
        Seconds(0.3f); // The camera arrives while the banner appears.
        AssertPicture(boss, [hero]);

        // The place where the figure is seen: the unit's position plus the offsets of its pose. A
        // jump in either of them would show.
        Vector3 Drawn() =>
            hero.Transform.Position
            + new Vector3(hero.Get<ReactionPose>()!.SideOffset, 0, hero.Get<ReactionPose>()!.DepthOffset);
    }

    [Test]
    public void Winners_beside_a_boss_at_the_back_of_the_section_dont_stand_in_the_scenery()
    {
        // The boss dies at a depth of 14, but the winners must stay in front of 13.6. The helper
        // has the number of a monster but belongs to the heroes' team.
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
        // They start about 14.4 apart, from 12 in X and 8 in Z, and must end less than 5 apart.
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
            // Shorter steps are left out, as their direction says little and a step of zero can't
            // be normalized. A result above 0.95 allows about 18 degrees between the step and the
            // hero's view.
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
        // Places the five heroes 0.7 apart around the middle: for 2 they stand from 0.6 to 3.4,
        // close to the left end.
        SceneObject[] heroes = [.. Lineup.Select((one, i) =>
            Place(one.Hero, isBlue: true, middle + (i - 2) * 0.7f, one.Z))];
        var foe = Place(1001, isBlue: false, 12, 7);
        Seconds(FrameTime);
        Kill(foe);
        Controller.Ending.Boss = null; // As if it had burst. Otherwise they would run to its sides.
        SceneObject[] seen = heroes; // From left to right, as the player sees them in the close-up of the last enemy.
        // Sorts them anew in each frame until they have gathered, so the last order that the
        // player saw counts. The offset belongs to it, because figures may be drawn beside their
        // units.
        for (; !Controller.Ending.HaveGathered; Seconds(FrameTime))
            seen = [.. heroes.OrderBy(static hero => hero.Transform.Position.X + hero.Get<ReactionPose>()!.SideOffset)];
        AwaitWords();
        AssertApart([.. seen]);
        var row = seen.Select(static hero => hero.Transform.Position).ToList();
        // The row must keep away from the ends even if the heroes started at 0.6 or at 23.4.
        Assert.That(row.Select(place => place.X), Is.All.InRange(4.6f, 19.4f));
        Assert.That(row.Select(place => place.Z), Is.All.InRange(6, 8.2f));
        var eye = BattleContext.Camera.mainCamera.Transform;
        // Lets the camera settle before its place is noted. In the next 5 s it may move by less
        // than 0.5.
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
        // Registers each hero at the index that equals the current number, which is read anew for
        // each one.
        foreach (var hero in heroes) BattleContext.Heroes.setHeros(hero, BattleContext.Heroes.heros.Count);
        var foe = Place(enemy, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Kill(heroes[0]);
        Kill(heroes[2]);
        Seconds(3);
        // After 3 s the two fallen heroes are gone from the scene, which leaves three of five.
        Assert.That(heroes.Count(hero => hero.ActiveInScene), Is.EqualTo(3));
        Kill(heroes[1]); // Still lies there when the others gather.
        Kill(foe);
        AwaitWords();
        // Only a boss stays as the centre of the picture. With the other enemy the heroes cheer in
        // a row, and it is enough that they stand apart.
        if (enemy == 5004) AssertPicture(foe, heroes);
        AssertApart(heroes);
        Assert.That(heroes.Select(hero => hero.ActiveInScene && IsCheering(hero)), Is.All.True);
        // Three were killed. Getting up changes how they look, not their state.
        Assert.That(heroes.Count(hero => hero.Get<StageUnitStatus>()!.isDie()), Is.EqualTo(3),
            "they still count as fallen");
    }

    [TestCase(7, 58, 53, 42, 27)]
    [TestCase(46, 2, 60, 10, 62)]
    public void Broad_heroes_beside_a_boss_cover_nobody(params int[] ids)
    {
        // Spreads them from (6, 5) to (18, 9), on both sides of the boss at 12.
        List<SceneObject> heroes = [.. ids.Select((id, i) => Place(id, isBlue: true, 6 + 3 * i, 5 + i))];
        var boss = Place(11004, isBlue: false, 12, 7);
        Seconds(FrameTime);
        Kill(boss);
        AwaitWords();
        AssertApart(heroes);
    }

    [Test]
    public void Hero_runs_behind_the_fallen_boss_to_its_other_side()
    {
        // Both stand left of the boss, so one of them has to pass it to fill the other side.
        SceneObject[] heroes = [Place(3, isBlue: true, 9, 7), Place(2, isBlue: true, 10, 6)];
        var boss = Place(5004, isBlue: false, 13, 7);
        Seconds(FrameTime);
        Kill(boss);
        // Records the way of the second hero until the banner appears, since his final place
        // doesn't tell how he got there.
        List<Vector3> way = [];
        for (int i = 0; i < 600 && !Field.GetResultPopup(true)!.ActiveInScene; i++)
        {
            Seconds(FrameTime);
            way.Add(heroes[1].Transform.Position);
        }
        Seconds(0.3f); // In which the banner unrolls.
        AssertPicture(boss, [.. heroes]);
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        // Keeps the depths only of the moments when he was level with the body. There must be
        // some, or he never crossed, and they must lie behind its far edge.
        var passing = way.Where(place => place.X > low.X && place.X < high.X).Select(place => place.Z).ToList();
        Assert.That(passing, Is.Not.Empty.And.All.GreaterThan(high.Z));
    }

    /// <summary>
    /// Five heroes can't be split evenly, so the third one goes to the side from which they come:
    /// left if they start at 27, right if they start at 45.
    /// </summary>
    [TestCase(36, 27, 3)]
    [TestCase(36, 45, 2)]
    public void Heroes_cheer_at_the_nearer_side_of_the_boss(float x, float from, int atLeft)
    {
        // The positions of this test lie in a later section, so the start section is set before
        // anything is placed.
        BattleContext.MapSettings.stage!.SS = 2;
        Controller.SetStartSection();
        List<SceneObject> heroes = [.. Lineup.Select((one, i) =>
            Place(one.Hero, isBlue: true, from + (i - 2) * 0.2f, one.Z))];
        var boss = Place(5004, isBlue: false, x, 7);
        Seconds(FrameTime);
        Kill(boss);
        AwaitWords();
        AssertPicture(boss, heroes);
        var (low, high) = boss.Get<Figure>()!.MeasurePose();
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < low.X), Is.EqualTo(atLeft));
        // They may stand up to 1.3 behind the body, but not in front of it.
        Assert.That(heroes.Select(hero => hero.Transform.Position.Z), Is.All.InRange(low.Z, high.Z + 1.3f),
            "they stand beside it");
    }

    /// <summary>
    /// The boss dies at the front left or at the back right.
    /// </summary>
    [TestCase(1, 2)]
    [TestCase(23, 14)]
    public void Boss_that_falls_in_a_corner_is_brought_between_the_heroes(float x, float z)
    {
        // The heroes start on the inner side of the boss: from 3 to 7 if it is at the left, from
        // 21 down to 17 if it is at the right.
        SceneObject[] heroes = [.. Lineup.Select((one, i) =>
            Place(one.Hero, isBlue: true, x < 12 ? 3 + i : 21 - i, one.Z))];
        var boss = Place(5004, isBlue: false, x, z);
        Seconds(FrameTime);
        // Their distance before the death. Boss and heroes are moved by the same amount while the
        // camera watches the fall, so it must not change.
        var before = heroes[0].Transform.Position - boss.Transform.Position;
        Kill(boss);
        while (!BattleContext.Camera.CloseUps.IsWatchingFall) Seconds(FrameTime);
        Seconds(1);
        Assert.That(Vector3.Distance(heroes[0].Transform.Position - boss.Transform.Position, before), Is.LessThan(0.1f),
            "the heroes move with it");
        AwaitWords();
        AssertPicture(boss, [.. heroes]);
        // In its corner the boss had all heroes on one side. Now it must have some on both.
        Assert.That(heroes.Count(hero => hero.Transform.Position.X < boss.Transform.Position.X), Is.InRange(2, 3));
    }
}
