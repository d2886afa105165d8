/*
 * Moves units about a battlefield and checks what the battle camera makes of it, mostly through
 * the places at which units appear on the screen. A typical test stands units up, calls
 * Rig.playGameCamera(), lets time pass with Seconds and then compares Eye's pose or field of view,
 * or a projected point, with a limit. Units have to stand before the waiting begins, because the
 * camera frames what is there while frames pass. Later tests cover holds, clips, the fixed camera,
 * battery saving, shaking, the glowing edge and the return from a chain attack.
 */
namespace Fablemarch.Game.Tests;

public sealed class CameraTests : CameraBed
{
    /// <summary>
    /// Goes from the world to the interface and back: the unit's place becomes an interface point,
    /// the ray through that point is followed down to the ground, and it has to end at the unit.
    /// Checking after each of 30 frames catches a projection that lags behind the moving camera.
    /// </summary>
    [Test]
    public void Interface_position_over_a_unit_is_right_while_the_camera_moves()
    {
        var unit = Place(3, isBlue: true, 4, 3);
        Rig.playGameCamera();
        for (int i = 0; i < 30; i++)
        {
            Seconds(FrameTime);
            var on = Rig.getUICameraPos(unit.Transform.Position);
            var (from, way) = Ui.ScreenRay(new(on.X, on.Y))!.Value;
            // Follows the ray to height 0. With from.Y = 10 and way.Y = -0.5 the factor from.Y /
            // way.Y is -20, so the point lies 20 lengths of way ahead, at 10 - 20 * 0.5 = 0.
            var ground = from - way * (from.Y / way.Y);
            Assert.That(Vector3.Distance(ground, unit.Transform.Position), Is.LessThan(0.01f));
        }
        // A plain projection would mirror a point behind the camera into the picture. A negative X
        // lets callers recognise it as outside.
        Assert.That(Rig.getUICameraPos(Eye.Transform.Position - Eye.Transform.Forward * 5).X, Is.LessThan(0),
            "a point behind the camera isn't on the screen");
    }

    /// <summary>
    /// The same two heroes stand 2 units apart and then 23 units apart, so the field of view has to
    /// reach both of its limits, the smallest and the largest.
    /// </summary>
    [Test]
    public void Camera_shows_a_small_group_closely_and_a_large_one_completely()
    {
        var (left, right) = (Stand(3, 11, 7), Stand(5, 13, 8));
        Rig.playGameCamera();
        Seconds(3);
        Assert.That(Eye.FieldOfView, Is.EqualTo(Preset.MinCameraFOV).Within(0.1f));

        (left.Transform.Position, right.Transform.Position) = (new(0.5f, 0, 0.5f), new(23.5f, 0, 14.5f));
        Seconds(3);
        Assert.That(Eye.FieldOfView, Is.EqualTo(Preset.MaxCameraFOV).Within(0.1f));
        foreach (var unit in new[] { left, right })
            Assert.That(Rig.getUICameraPos(unit.Transform.Position).X, Is.InRange(0, Ui.Size.X), unit.Name);

        (left.Active, right.Active) = (false, false);
        // Taken after the units are switched off but before another frame runs, so even the first
        // frame without units may not move the camera.
        var pose = Eye.Transform.Position;
        Seconds(1);
        Assert.That(Eye.Transform.Position, Is.EqualTo(pose), "without units the camera doesn't move");
    }

    /// <summary>
    /// The heroes alone would give the narrowest view, so a wider one after a second can only come
    /// from the entering monster.
    /// </summary>
    [Test]
    public void Camera_shows_where_a_monster_enters_only_until_it_has_entered()
    {
        Stand(3, 11, 7);
        Stand(5, 13, 8);
        Rig.playGameCamera();
        var monster = Place(1002, isBlue: false, 27, 7);
        monster.Get<StageAIHandler>()!.Spawn.Set(wave: 0, delay: 0, distance: 6, isEarly: false);
        monster.Get<StageAIHandler>()!.Spawn.Enter();
        Seconds(1);
        Assert.That(Eye.FieldOfView, Is.GreaterThan(Preset.MinCameraFOV + 0.1f));
        Seconds(10);
        // Takes the monster out of the scene, so that the last measurement depends on the two
        // heroes alone.
        monster.Active = false;
        Seconds(3);
        Assert.That(Eye.FieldOfView, Is.EqualTo(Preset.MinCameraFOV).Within(0.1f));
    }

    [Test]
    public void Camera_comes_nearer_when_few_are_left()
    {
        var (left, right) = (Stand(3, 9, 6), Stand(5, 14, 8));
        var others = new[] { 10, 11, 12, 13, 14 }.Select(x => Stand(5, x, 7)).ToList();
        Rig.playGameCamera();
        Seconds(5);
        // Apparent height of the left hero on the screen, from feet to the point over the head. It
        // grows when the camera approaches and when the view narrows, so the test doesn't depend
        // on which of them the camera uses.
        float Height() => Rig.OverHead(left).Y - Rig.ToScreen(left.Transform.Position).Y;
        float among = Height();
        foreach (var other in others) other.Active = false;
        Seconds(0.2f);
        // Two limits on the same value: if the hero was 100 high among the others, he may be at
        // most 105 high after 0.2 s but has to exceed 110 after 6 s more.
        Assert.That(Height(), Is.LessThan(among * 1.05f), "it doesn't jump");
        Seconds(6);
        Assert.That(Height(), Is.GreaterThan(among * 1.1f));
        foreach (var unit in new[] { left, right })
            Assert.That(Rig.ToScreen(unit.Transform.Position).X, Is.InRange(40, Ui.Size.X - 40), unit.Name);
    }

    [TestCase(1002, false, TestName = "Ally left behind may leave the picture")]
    [TestCase(3, true, TestName = "Hero left behind stays in the picture")]
    public void Camera_waits_for_heroes_only(int id, bool isShown)
    {
        // Five heroes at x = 16 to 20 form the group, and the last unit stands 15 units to the
        // left of it. Only the id of that unit differs between the cases.
        for (int x = 16; x < 21; x++) Stand(5, x, 7);
        var last = Stand(id, 1, 7);
        Rig.playGameCamera();
        Seconds(4);
        Assert.That(Rig.ToScreen(last.Transform.Position).X > 0, Is.EqualTo(isShown));
        // Once the straggler has come within 3 units of the group, it has to be visible in both
        // cases, so leaving the picture isn't final.
        last.Transform.Position = new(13, 0, 7);
        Seconds(3);
        Assert.That(Rig.ToScreen(last.Transform.Position).X, Is.GreaterThan(0));
    }

    /// <summary>
    /// The first group has five members, the hero and four foes. The other has the ally and its
    /// foes: 2 members if foes is 1, and 5 if it is 4, which makes the groups equal.
    /// </summary>
    [TestCase(1002, 1, false, TestName = "Small group far from the others leaves the picture")]
    [TestCase(3, 1, true, TestName = "Hero far from the others stays in the picture")]
    [TestCase(1002, 4, true, TestName = "Two groups of the same size stay in the picture")]
    public void Camera_shows_the_larger_group(int ally, int foes, bool isShown)
    {
        var hero = Stand(3, 4, 6);
        for (int x = 5; x < 9; x++) Stand(1002, x, 7, isBlue: false);
        var other = Stand(ally, 21, 7);
        for (int i = 0; i < foes; i++) Stand(1002, 22, 6 + i, isBlue: false);
        Rig.playGameCamera();
        Seconds(1.5f);
        // After 1.5 s the far unit has to be visible even in the case in which it leaves later.
        // The decision is read only after 8 s more.
        Assert.That(Rig.ToScreen(other.Transform.Position).X, Is.LessThan(Ui.Size.X), "it doesn't jump");
        Seconds(8);
        Assert.That(Rig.ToScreen(other.Transform.Position).X < Ui.Size.X, Is.EqualTo(isShown));
        // Brings the far unit beside the first group, after which both have to be in the picture
        // whatever was decided before.
        other.Transform.Position = new(9, 0, 6);
        Seconds(5);
        foreach (var unit in new[] { hero, other })
            Assert.That(Rig.ToScreen(unit.Transform.Position).X, Is.InRange(0, Ui.Size.X), unit.Name);
    }

    [TestCase(14, 7, TestName = "Foe beside the group isn't cut by the edge of the picture")]
    [TestCase(7, 0.5f, TestName = "Foe in front of the group isn't covered by the hero cards")]
    public void Camera_shows_foes_near_the_largest_group(float x, float z)
    {
        Stand(3, 4, 10);
        for (int i = 5; i < 9; i++) Stand(1002, i, 11, isBlue: false);
        var foe = Stand(1002, x, z, isBlue: false);
        Rig.playGameCamera();
        Seconds(10);
        // Limits in interface units: feet have to be higher than Row, since Y grows upwards from
        // the hero cards, and at least Beside away from the right edge.
        const float Row = 136, Beside = 40;
        var feet = Rig.ToScreen(foe.Transform.Position);
        Assert.That(feet.Y, Is.GreaterThan(Row));
        Assert.That(feet.X, Is.LessThan(Ui.Size.X - Beside));
    }

    [Test]
    public void Foe_does_not_fall_behind_the_hero_cards()
    {
        Stand(3, 11, 10);
        Stand(5, 13, 11);
        // The foe stands 9 units nearer to the viewer than the closest hero, so it appears low in
        // the picture, where the cards are.
        var foe = Stand(1002, 12, 1, isBlue: false);
        Rig.playGameCamera();
        Seconds(5);
        foe.Get<StageUnitStatus>()!.SetHP(0);
        foe.Get<StageAnimationHandler>()!.checkDie(null);
        Seconds(1);
        const float Row = 136;
        Assert.That(Rig.ToScreen(foe.Transform.Position).Y, Is.GreaterThan(Row));
    }

    /// <summary>
    /// The first quarter of a second may bring less than a third of the way covered in 1.5 s. If
    /// the camera moves 6 units in all, it may have gone less than 2 by then; a jump would have
    /// covered everything at once. The newcomer nevertheless has to be visible at the end.
    /// </summary>
    [Test]
    public void Camera_moves_softly_when_a_unit_appears_far_away()
    {
        Stand(3, 3, 5);
        Stand(5, 5, 6);
        Rig.playGameCamera();
        Seconds(3);
        var start = Eye.Transform.Position;
        var other = Stand(3, 23, 7);
        Seconds(0.25f);
        float early = Vector3.Distance(start, Eye.Transform.Position);
        Seconds(1.25f);
        Assert.That(early, Is.LessThan(Vector3.Distance(start, Eye.Transform.Position) / 3));
        Assert.That(Rig.getUICameraPos(other.Transform.Position).X, Is.InRange(0, Ui.Size.X));
    }

    [Test]
    public void Camera_follows_at_once_when_a_boss_falls_out_of_the_picture()
    {
        const int TenthSun = 14004;
        Stand(3, 12, 7);
        Stand(5, 14, 6);
        var boss = Stand(TenthSun, 5, 3, isBlue: false);
        boss.GetOrAdd<HeroStateManager>().InitHpGauge(HeroStateManager.HP_GAUGE_TYPE.BOSS);
        // Turns the boss towards the heroes at greater x, so that his back is to the left edge,
        // the one that the last assertion checks.
        boss.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);
        Rig.playGameCamera();
        Seconds(3);
        boss.Get<StageAnimationHandler>()!.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        Seconds(0.3f);
        Assert.That(Rig.ToScreen(boss.Get<Figure>()!.TopOfHead).X, Is.GreaterThan(40));
    }

    [Test]
    public void Camera_returns_softly_to_the_fight_after_a_close_up()
    {
        var hero = Stand(3, 3, 5);
        Stand(5, 5, 6);
        Rig.playGameCamera();
        Seconds(3);
        // 12 units away from the pose that suits the fight. Snapping back on release would exceed
        // the 3 units allowed 0.2 s later.
        var start = Eye.Transform.Position + new Vector3(12, 0, 0);
        // The hold lasts until the end of the block. Without it the camera would go on following
        // the fight and overwrite the position set here.
        using (Rig.Hold())
        {
            Eye.Transform.Position = start;
            Seconds(0.1f);
        }
        Seconds(0.2f);
        Assert.That(Vector3.Distance(Eye.Transform.Position, start), Is.LessThan(3));
        Seconds(1);
        Assert.That(Rig.getUICameraPos(hero.Transform.Position).X, Is.InRange(0, Ui.Size.X));
    }

    [TestCase(203, false, TestName = "Keg left behind is not included")]
    [TestCase(3, true, TestName = "Summoned hero is included")]
    public void Camera_includes_a_summoned_unit_only_if_it_can_move(int id, bool isCast)
    {
        var owner = Stand(3, 11, 7);
        var called = Field.placementmanager.InitSummonObject(id, new(20, 0, 2), Quaternion.Identity, owner, owner)!;
        // Asks the teams for their cast directly and lets no time pass, so the result depends on
        // the kind of unit and not on any movement of the camera.
        Assert.That(Teams.GetCast([]).Contains(called), Is.EqualTo(isCast));
    }

    /// <summary>
    /// The first hero stands close to the front edge of the field, at z = 1 or 0.5, and the second
    /// one forces the view to widen or to shift in a different direction in each case.
    /// </summary>
    [TestCase(10, 1, 14, 3)]
    [TestCase(9, 1, 12, 12)]
    [TestCase(2, 0.5f, 22, 14)]
    public void Hero_slots_never_cover_a_hero(float x, float z, float otherX, float otherZ)
    {
        var near = Stand(3, x, z);
        Stand(5, otherX, otherZ);
        Rig.playGameCamera();
        Seconds(3);
        const float Row = 136;
        Assert.That(Rig.getUICameraPos(near.Transform.Position).Y, Is.GreaterThan(Row));
    }

    [Test]
    public void Fixed_camera_keeps_its_place_and_returns_to_the_last_requested_mode()
    {
        var (left, right) = (Stand(3, 11, 7), Stand(5, 13, 8));
        Rig.playWaveCamera();
        // Works as a toggle: this call fixes the camera and the second one below releases it.
        Rig.switchCameraFix();
        Seconds(3);
        var pose = (Eye.Transform.LocalPosition, Eye.FieldOfView);
        // Both requests come while the camera is fixed and mustn't move it. The first is
        // remembered nevertheless: after the release the camera has to frame the two heroes, now 3
        // units apart, with the narrowest view.
        Rig.playGameCamera();
        Rig.StartPartsDieCameraAnimation(right);
        (left.Transform.Position, right.Transform.Position) = (new(1, 0, 2), new(4, 0, 3));
        Seconds(1);
        Assert.That(Eye.Transform.LocalPosition, Is.EqualTo(pose.LocalPosition));
        Assert.That(Eye.FieldOfView, Is.EqualTo(pose.FieldOfView).Within(0.01f));
        Assert.That(GameMaster.Instance.isBattleCameraFix, Is.True, "the option applies to later battles, too");

        Rig.switchCameraFix();
        Seconds(3);
        Assert.That(Eye.FieldOfView, Is.EqualTo(Preset.MinCameraFOV).Within(0.1f));
    }

    /// <summary>
    /// The order of the three requests matters: the wave camera stands for the way, the default
    /// camera for the arrival, and the game camera for the fight. At 0.9 s the camera still has to
    /// be at its default X, and at 2.9 s more than 1 unit to the left of it.
    /// </summary>
    [Test]
    public void Camera_moves_back_for_a_second_after_the_way_to_a_section()
    {
        var unit = Stand(3, 7, 6);
        Rig.playWaveCamera();
        Rig.playDefaultCamera();
        Rig.playGameCamera();
        Seconds(0.9f);
        Assert.That(Eye.Transform.LocalPosition.X, Is.EqualTo(Preset.DefaultCameraPositionX).Within(0.01f));
        Seconds(2);
        Assert.That(Eye.Transform.LocalPosition.X, Is.LessThan(Preset.DefaultCameraPositionX - 1));
        Assert.That(unit.ActiveInScene, Is.True);
    }

    [Test]
    public void Heroes_on_the_way_to_a_section_stay_visible()
    {
        var (first, last) = (Stand(3, 30, 7), Stand(5, 24, 4));
        Rig.playWaveCamera();
        // Moves the whole rig to a section that begins at x = 24. The heroes stand at its very
        // start and 6 units into it.
        Rig.Transform.Position = new(24, 0, 0);
        Seconds(1);
        foreach (var unit in new[] { first, last })
            Assert.That(Rig.getUICameraPos(unit.Transform.Position).X, Is.InRange(30, Ui.Size.X - 30), unit.Name);
    }

    [Test]
    public void Camera_clip_plays_to_its_end_and_a_missing_one_blocks_nothing()
    {
        // The track leads from x = 5 to x = 9 within one second, so the clip's camera has to be
        // near 5 + 0.5 * 4 = 7 after half a second, although the game camera is requested
        // meanwhile.
        var clip = new Clip("flight",
            1) { Tracks = [new Track("SkillCamera", TrackProperty.Move,
                [(0, new(5, 5, 5, 0)), (1, new(9, 5, 5, 0))])] };
        var playing = Rig.Start(Rig.blendingCameraAnimation(clip, isBlending: true));
        Seconds(0.5f);
        Rig.playGameCamera();
        Assert.That((Rig.getMainCamera() != Eye, Rig.getMainCamera()!.Transform.Position.X),
            Is.EqualTo((true, 7f))
                .Using<(bool, float)>((a, b) => a.Item1 == b.Item1 && MathF.Abs(a.Item2 - b.Item2) < 0.2f));
        // 1.7 s have passed by then, more than the clip's single second, so the main camera has to
        // be Eye again, in its default place.
        Seconds(1.2f);
        Assert.That((playing.Ended, Rig.getMainCamera() == Eye, Rig.isPlayCameraAni()),
            Is.EqualTo((true, true, false)));
        Assert.That(Vector3.Distance(Eye.Transform.LocalPosition,
            new(Preset.DefaultCameraPositionX, Preset.DefaultCameraPositionY, Preset.DefaultCameraPositionZ)),
            Is.LessThan(0.01f));

        // A routine without a clip has to end at once on its start; a caller that waits for it
        // would otherwise be stuck.
        Assert.That(Rig.Start(Rig.blendingCameraAnimation(null, isBlending: true)).Ended, Is.True);
    }

    [Test]
    public void End_of_one_camera_hold_does_not_release_another()
    {
        var boss =
            Place(StageUnitScript.GET_LIST().First(unit => unit.kind == Unit.KIND.BOSS).id, isBlue: false, 18, 7);
        // Two holds overlap here, that of the entering boss and that of the hero's close-up.
        // cameraNotUpdate has to stay set until the longer one ends, too.
        Rig.Start(Rig.StartBossAppearCameraAnimation(boss, new(16, 99, -4), 16));
        Rig.CloseUps.ShowBoss(Stand(3, 12, 7));
        Seconds(1);
        Assert.That(Rig.cameraNotUpdate, "the skill has ended, but the boss is still entering");
        Seconds(6);
        Assert.That(Rig.cameraNotUpdate, Is.False);
    }

    [Test]
    public void Battery_saving_mode_draws_almost_nothing()
    {
        var (unit, popup) = (Place(3, isBlue: true, 6, 7), Field.popupCanvas.Get<Canvas>()!);
        // Kept to prove that leaving the mode restores exactly the former layers and doesn't just
        // make the unit visible.
        int layers = Eye.Layers;
        Rig.onSavingMode(true);
        Seconds(0.1f);
        Assert.That((Eye.Sees(unit), Field.BattleUICanvas.Seen, popup.Seen), Is.EqualTo((false, false, true)));
        Rig.onSavingMode(false);
        Seconds(0.1f);
        Assert.That((Eye.Layers, Eye.Sees(unit), Field.BattleUICanvas.Seen), Is.EqualTo((layers, true, true)));
    }

    [Test]
    public void Picture_shakes_without_jumps_when_a_super_monster_strikes()
    {
        const float Smallest = 0.002f, Largest = 0.03f; // Movements in one frame. 1 is half the picture's height.
        Rig.shakeCameraForSuperMonster();
        // Starting from zero makes the first frame's offset count as a movement, too. The loop
        // advances single frames because a longer step would hide a jump between two of them.
        var last = Vector2.Zero;
        float fastest = 0;
        for (float passed = 0; passed < 0.5f; passed += 1 / 60f)
        {
            Loop.Advance(1 / 60f);
            fastest = MathF.Max(fastest, Vector2.Distance(last, Rig.mainCamera.Jar));
            last = Rig.mainCamera.Jar;
        }
        Assert.That(fastest, Is.InRange(Smallest, Largest));
        // The shake has to be over within half a second and to leave no offset behind, or the
        // picture would stay displaced.
        Assert.That(last, Is.EqualTo(Vector2.Zero));
    }

    [Test]
    public void Edge_of_the_picture_glows_for_a_moment_when_a_hero_dies()
    {
        var camera = new SceneObject("Eye").Add<Camera>();
        var glow = camera.Object.Add<CameraEffectManager>();
        glow.init();
        glow.playEffect(Unit.RACE.MYTHOLOGY);
        var seen = new List<float>();
        foreach (float pause in (float[])[0.4f, 0.2f, 0.8f, 0.6f, 0.7f])
        {
            Seconds(pause);
            seen.Add(camera.Rim);
        }
        // The samples are taken 0.4, 0.6, 1.4, 2.0 and 2.7 s after the start. The glow is still
        // dark at the first, full at the second and third, half gone at the fourth and dark at the
        // last.
        Assert.That(seen, Is.EqualTo(new[] { 0, 0.4f, 0.4f, 0.2f, 0 }).Within(0.03f));
        Assert.That(camera.RimColor, Is.EqualTo(Interface.Get(Loop).Palette["mythology"]));
    }

    [Test]
    public void Field_and_interface_are_visible_again_after_a_chain_attack()
    {
        SceneObject?[] hidden = [Rig.mainCamera.Object, Rig.UICameraObject, Rig.PopupCameraObject];
        foreach (var camera in hidden.OfType<SceneObject>()) camera.Active = false;
        Rig.stopCameraChainAttack();
        // Missing cameras are dropped by OfType, so the three expected values also prove that all
        // three exist.
        Assert.That(hidden.OfType<SceneObject>().Select(camera => camera.Active),
            Is.EqualTo(new[] { true, true, true }));
        // Accepts both a chain camera that doesn't exist and one that is switched off.
        Assert.That(Rig.chainCameraObject.OrNull()?.Active, Is.Not.True);
    }
}
