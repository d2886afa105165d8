/*
 * Checks the close-ups that interrupt the normal view: bosses who enter, fall, revive or use a
 * skill, and actors who talk. Close-ups run as routines started with Rig.Start or through
 * Rig.CloseUps, and while one holds the camera, Rig.cameraNotUpdate is true. The tests sample the
 * picture during the close-up and then make sure that the camera, and for entering bosses the
 * speed of time, return to normal. Positions on the screen are in interface units, with Y growing
 * upwards.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The camera shows bosses, and actors who speak.</summary>
public sealed class CloseUpTests : CameraBed
{
    [TestCase(1004)]
    [TestCase(10004)]
    [TestCase(15004)]
    public void Head_of_a_dead_boss_is_always_visible(int id)
    {
        var boss = Place(id, isBlue: false, 13, 9);
        Seconds(0.5f);
        boss.Get<StageUnitStatus>()!.SetHP(0);
        boss.Get<StageAnimationHandler>()!.checkDie(null);
        Seconds(0.4f);
        Assert.That(Field.SkillImageUI.Get<Group>()!.Alpha, Is.Zero, "no text covers the boss");
        var death = boss.Get<StageAnimationHandler>()!.aniDeath!;
        // Stops 0.1 s before the end of the death animation, when the body has almost come to
        // rest. The limit of 300 frames keeps the test from hanging if the animation stands still.
        for (int i = 0; i < 300 && death.Time < death.Length - 0.1f; i++) Seconds(FrameTime);
        var head = Rig.getUICameraPos(boss.Get<ActorNode>()!.GetTransformFromNode(ActorNode.Type.ModelHead)!.Position);
        Assert.That(head.X, Is.InRange(100, 1180));
        Assert.That(head.Y, Is.InRange(130, 634), "between hero slots and title");
        Seconds(4);
        Assert.That(Loop.View.FlashesPass, Is.False);
    }

    /// <summary>
    /// Both flags have to return to normal even if the boss is destroyed in the middle of his
    /// entrance. Otherwise the battle would go on with a held camera and altered time.
    /// </summary>
    [TestCase(false)]
    [TestCase(true)]
    public void Battle_continues_after_the_close_up_of_a_boss(bool heVanishes)
    {
        var boss =
            Place(StageUnitScript.GET_LIST().First(unit => unit.kind == Unit.KIND.BOSS).id, isBlue: false, 18, 7);
        Rig.Start(Rig.StartBossAppearCameraAnimation(boss, new(16, 99, -4), 16));
        Seconds(1);
        Assert.That((Rig.cameraNotUpdate, Field.gameTimeManager.IsDefaultTimeScale(), Eye.FieldOfView),
            Is.EqualTo((true, false, 16f)));
        // The height of 99 passed above is ignored: the camera takes X and Z from the given place
        // but keeps the default Y.
        Assert.That(Eye.Transform.LocalPosition, Is.EqualTo(new Vector3(16, Preset.DefaultCameraPositionY, -4)));
        if (heVanishes) boss.Destroy();
        Seconds(6);
        Assert.That((Rig.cameraNotUpdate, Field.gameTimeManager.IsDefaultTimeScale()), Is.EqualTo((false, true)));
        if (boss != null)
            Assert.That(boss.Transform.Euler.Y, Is.EqualTo(270).Within(0.01f), "the boss looks at the heroes again");
    }

    [TestCase(9004)]
    [TestCase(13004)]
    [TestCase(15004)]
    public void Scenery_is_visible_behind_a_boss_that_enters(int id)
    {
        var boss = Place(id, isBlue: false, 18, 7);
        // Lets the close-up choose its own view for this boss, so that bosses of different kinds
        // are held to the same composition.
        var (place, fieldOfView) = Rig.CloseUps.FindView(boss);
        Rig.Start(Rig.StartBossAppearCameraAnimation(boss, place, fieldOfView));
        Seconds(1);
        // Compares heights as shares of the picture. In one 1000 units high, the feet have to be
        // at 260 to 320 and the far end of the floor, at z = 17, at 500 to 640, which leaves
        // scenery above it.
        var (feet, floorEnd) = (Rig.ToScreen(boss.Transform.Position), Rig.ToScreen(new(18, 0, 17)));
        Assert.That((feet.Y / Ui.Size.Y, floorEnd.Y / Ui.Size.Y),
            Is.EqualTo((0.29f, 0.57f)).Using<(float, float)>((a, b) =>
                MathF.Abs(a.Item1 - b.Item1) < 0.03f && MathF.Abs(a.Item2 - b.Item2) < 0.07f));
    }

    [Test]
    public void Camera_returns_from_a_small_boss_without_approaching_the_heroes()
    {
        var boss = Place(9004, isBlue: false, 18, 7);
        Stand(3, 5, 7);
        Rig.playGameCamera();
        Seconds(2);
        var (place, fieldOfView) = Rig.CloseUps.FindView(boss);
        Rig.Start(Rig.StartBossAppearCameraAnimation(boss, place, fieldOfView));
        Seconds(1);
        // Z grows towards the field, so this is how near the close-up has come. On the way back
        // the camera may pass it by less than 3 units in each of the 150 frames.
        float nearest = Eye.Transform.LocalPosition.Z;
        for (int i = 0; i < 150; i++)
        {
            Seconds(FrameTime);
            Assert.That(Eye.Transform.LocalPosition.Z, Is.LessThan(nearest + 3));
        }
    }

    [Test]
    public void Boss_that_is_revived_stays_in_the_picture()
    {
        var boss = Place(9004, isBlue: false, 13, 7);
        var hero = Stand(3, 2, 7);
        Rig.playGameCamera();
        Seconds(0.5f);
        boss.Get<StageUnitStatus>()!.SetHP(0);
        Command.send(boss, Command.Type.commandRevival, new RevivalCommand("null", IsSupport: false, 50));
        // One frame lets the command take effect. The loop below ends as soon as the state isn't
        // REVIVAL, so the revival has to have begun by then.
        Seconds(FrameTime);
        var place = boss.Transform.Position;
        for (int i = 0; i < 300 && boss.Get<StageAnimationHandler>()!.GetNowState() == ActorState.REVIVAL; i++)
            Seconds(FrameTime);
        // Makes sure that the boss has really moved and lives; without a change of place the check
        // of the picture would prove little.
        Assert.That((boss.Transform.Position != place, boss.Get<StageUnitStatus>()!.isDie()), Is.EqualTo((true, false)),
            "the boss gets up elsewhere");
        foreach (var unit in new[] { boss, hero })
            Assert.That(Rig.getUICameraPos(unit.Transform.Position).X, Is.InRange(60, Ui.Size.X - 60), unit.Name);
    }

    /// <summary>
    /// Unlike an entrance, these close-ups happen amid a fight. All three units therefore have to
    /// stay at least 20 units inside the edges at each of 20 samples over two seconds.
    /// </summary>
    [Test]
    public void Fight_stays_in_the_picture_while_a_boss_falls_or_uses_its_last_skill([Values] bool isFall)
    {
        var boss = Place(9004, isBlue: false, 13, 7);
        var foe = Place(1002, isBlue: false, 4, 9);
        var hero = Stand(3, 2, 7);
        Rig.playGameCamera();
        Seconds(1);
        if (isFall) Rig.CloseUps.ShowFall(boss, null);
        else Rig.CloseUps.ShowBoss(boss);
        for (int i = 0; i < 20; i++)
        {
            Seconds(0.1f);
            foreach (var unit in new[] { boss, foe, hero })
                Assert.That(Rig.getUICameraPos(unit.Transform.Position).X, Is.InRange(20, Ui.Size.X - 20), unit.Name);
        }
    }

    [Test]
    public void Camera_shows_the_speaker_in_any_section_and_returns()
    {
        var unit = Stand(3, 30, 7);
        Rig.Transform.Position = new(24, 0, 0);
        Seconds(2);
        // The local position is compared, since the rig has been moved to the section at x = 24
        // and the camera has to return to its place within it.
        var before = Eye.Transform.LocalPosition;
        Rig.Start(Rig.updateMainCameraZoomIn(unit));
        Seconds(1.5f);
        // Aims at half the height of the figure, because the middle of the body and not the feet
        // belongs in the centre.
        var at = Rig.getUICameraPos(unit.Transform.Position + new Vector3(0, VisualSize.Of(unit).Height / 2, 0));
        Assert.That(Vector2.Distance(new(at.X, at.Y), Ui.Size / 2), Is.LessThan(20), "in the middle of the screen");
        Rig.Start(Rig.updateMainCameraZoomOut());
        Seconds(1.2f);
        Assert.That((Vector3.Distance(Eye.Transform.LocalPosition, before) < 0.1f, Rig.cameraNotUpdate),
            Is.EqualTo((true, false)));
    }

    [Test]
    public void Actor_who_speaks_in_a_tree_behind_the_winners_is_shown_large()
    {
        // Puts the winners in front at x = 8.4, 9, 9.4 and 15.2, on both sides of the speaker, who
        // is 18 units behind them and 7 above the ground. A view that had to include them would
        // show him small.
        foreach (int hero in (int[])[2, 5, 7, 36]) Place(hero, isBlue: true, 8 + hero / 5f, 1);
        var speaker = Stand(3, 12, 19);
        speaker.Transform.Position += new Vector3(0, 7, 0);
        BattleContext.Controller!.isOver = true;
        Rig.Start(Rig.updateMainCameraZoomIn(speaker, 2));
        Seconds(1.9f);
        var place = speaker.Transform.Position;
        float feet = Rig.getUICameraPos(place).Y,
            head = Rig.getUICameraPos(place + new Vector3(0, VisualSize.Of(speaker).Height, 0)).Y;
        // Feet and head have to be inside the picture, and the figure has to fill more than a
        // quarter of its height.
        Assert.That((feet > 0, head < Ui.Size.Y, (head - feet) / Ui.Size.Y > 0.25f), Is.EqualTo((true, true, true)));
    }

    [Test]
    public void Camera_approaches_an_actor_who_speaks_after_the_battle_and_draws_back_for_others()
    {
        foreach (float x in (float[])[5, 8, 10, 14, 17]) Place(2, isBlue: true, x, 7);
        var speaker = Stand(3, 12, 7);
        BattleContext.Controller!.isOver = true;
        Rig.Start(Rig.updateMainCameraZoomIn(speaker));
        Seconds(2);
        // Each round starts from the view that the last one left, so approaching and drawing back
        // are both tested from a real state, and the approach also a second time.
        foreach (bool isActor in (bool[])[true, false, true])
        {
            Rig.Talk.Attend(isActor);
            List<float> views = [Eye.FieldOfView];
            // The value is added after each frame, so views holds the start and 240 later values.
            for (int i = 0; i < 240; i++, views.Add(Eye.FieldOfView)) Seconds(FrameTime);
            // From a view of 20 degrees, an actor has to bring it below 19 and anyone else above
            // 21, while one frame may change it by no more than 3 percent.
            Assert.That(views[^1] / views[0], isActor ? Is.LessThan(0.95f) : Is.GreaterThan(1.05f));
            Assert.That(views.Zip(views.Skip(1), static (before, after) => after / before),
                Is.All.InRange(0.97f, 1.03f), "without jerks");
        }
    }
}
