/*
 * Checks how the picture is adjusted where units cover each other. Opacity makes a covering object
 * transparent, DepthBias decides who is drawn in front, PoseOffset and SideOffset move figures
 * apart, and outlines tell the sides. A test places units, lets time pass, since the adjustments
 * come about while frames run, and then reads these values or projects them to the screen. X runs
 * along the picture and Z into it, so a unit with a larger Z stands further back.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Units of the player stay visible. This changes only the picture, not the battle.</summary>
public sealed class OcclusionFaderTests : BattleBed
{
    /// <summary>
    /// Ids for Place. They don't determine the side, which is given by isBlue: Joan and Yeti appear
    /// on both.
    /// </summary>
    const int Joan = 3, Yeti = 7, Hrym = 5004, MouseKing = 9004, MouseGrenadier = 9001, Sphinx = 11005;

    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    [Test]
    public void Large_monster_is_transparent_while_it_covers_a_hero()
    {
        // The hero stands 3 behind the monster at the same X, and so is covered by it.
        Place(Joan, isBlue: true, 12, 10);
        var monster = Place(Sphinx, isBlue: false, 12, 7);
        var figure = monster.Get<Figure>()!;
        Seconds(0.05f); // The hero soon comes out from behind it.
        Assert.That(figure.Opacity, Is.LessThan(0.9f));
        monster.Transform.Position = new(4, 0, 7);
        Seconds(1);
        Assert.That(figure.Opacity, Is.EqualTo(1));
        // Back in front of the hero, so that the monster is transparent at the moment when it
        // leaves.
        monster.Transform.Position = new(12, 0, 7);
        Seconds(1);
        monster.Active = false; // A unit that leaves must be opaque when it returns.
        Seconds(1);
        Assert.That(figure.Opacity, Is.EqualTo(1));
    }

    /// <summary>
    /// The object must give way to fighters of either side.
    /// </summary>
    [TestCase(true)]
    [TestCase(false)]
    public void Object_to_which_heroes_can_be_sent_is_transparent_while_it_covers_a_fighter(bool isBlue)
    {
        var fighter = Place(Joan, isBlue, 12.4f, 8.5f);
        Field.SetInteractionManager();
        var thing = Field.placementmanager.InitInteraction(new HeroData(9370, 1, 0), new(12, 0, 7), 0)!;
        thing.Get<Figure>()!.Model = Loop.Assets.Load<Model>("keepsake_4");
        Field.interactionManager!.SetInteracionEffect();
        Seconds(1);
        Assert.That(thing.Get<Figure>()!.Opacity, Is.LessThan(0.7f));
        // Moves the fighter instead of the object, 7 to the side, where it no longer covers him.
        fighter.Transform.Position = new(5, 0, 8.5f);
        Seconds(1);
        Assert.That(thing.Get<Figure>()!.Opacity, Is.EqualTo(1));
    }

    [TestCase(1002, true, TestName = "Smaller enemy is drawn in front of the hero who strikes it down")]
    [TestCase(Hrym, false, TestName = "Larger enemy is drawn behind the hero who strikes it down")]
    public void Last_blow_hides_no_face(int id, bool isInFront)
    {
        // Both stand at the same depth, so that only the close-up can decide who is in front.
        var hero = Place(Yeti, isBlue: true, 11, 7);
        var enemy = Place(id, isBlue: false, 13, 7);
        Seconds(FrameTime);
        BattleContext.Camera.CloseUps.ShowFall(enemy, hero);
        Seconds(0.1f);
        // Equal values would count as behind, because the enemy needs the greater bias to be in
        // front.
        Assert.That(enemy.Get<Figure>()!.DepthBias > hero.Get<Figure>()!.DepthBias, Is.EqualTo(isInFront));
    }

    [Test]
    public void Hero_is_drawn_in_front_of_a_near_foe_and_even_more_so_during_a_skill()
    {
        SceneObject hero = Place(Joan, isBlue: true, 10, 8), foe = Place(MouseGrenadier, isBlue: false, 10.3f, 7);
        Seconds(0.1f);
        float usual = hero.Get<Figure>()!.DepthBias;
        // The foe stands 1 nearer to the camera, so the bias must be greater than 1 to bring the
        // hero in front of it.
        Assert.That(usual, Is.GreaterThan(1));
        var acts = hero.Get<StageAnimationHandler>()!;
        acts.commandPlaySkill3([10f, 0f, 8f, foe.Get<CommandName>()!.id]);
        Seconds(0.1f);
        Assert.That(hero.Get<Figure>()!.DepthBias, Is.GreaterThan(usual + 1));
        // A knockdown ends the advantage: neither of the two may keep a bias from the skill.
        acts.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        Seconds(0.1f);
        Assert.That((hero.Get<Figure>()!.DepthBias, foe.Get<Figure>()!.DepthBias), Is.EqualTo((0f, 0f)));
    }

    [Test]
    public void Death_of_a_large_monster_is_visible()
    {
        // The hero stands behind the monster, which would otherwise be a reason to make it
        // transparent. The fall must take precedence.
        Place(Joan, isBlue: true, 12, 10);
        var monster = Place(Hrym, isBlue: false, 12, 7);
        Seconds(1);
        monster.Get<StageUnitStatus>()!.SetHP(0);
        monster.Get<StageAnimationHandler>()!.checkDie(null);
        Seconds(0.3f);
        // Opacity alone would prove nothing if the monster were already gone, hence the check that
        // it's still in the scene.
        Assert.That((monster.ActiveInScene, monster.Get<Figure>()!.Opacity), Is.EqualTo((true, 1f)));
    }

    [Test]
    public void Paper_figure_of_a_skill_is_transparent_from_the_fall_of_a_hero_on()
    {
        SceneObject hero = Place(Joan, isBlue: true, 12, 7),
            paper = Resources.Load<SceneObject>("fx_paper_windmill")!.Copy();
        var figure = paper.FindInChildren<Figure>()!;
        paper.Active = true;
        Seconds(0.3f);
        // Checked before the fall, so that the change below can only come from the death of the
        // hero.
        Assert.That(figure.ShowsGround, Is.False);
        hero.Get<StageUnitStatus>()!.SetHP(0);
        hero.Get<StageAnimationHandler>()!.checkDie(null);
        Seconds(0.3f);
        Assert.That((figure.ShowsGround, figure.Opacity < 0.5f), Is.EqualTo((true, true)));
    }

    [Test]
    public void Units_behind_each_other_are_drawn_side_by_side_with_their_health_bars()
    {
        SceneObject front = Place(Joan, isBlue: true, 12, 7), back = Place(Yeti, isBlue: false, 12, 8),
            far = Place(Joan, isBlue: false, 18, 7);
        Seconds(1.5f);
        // Returns only how far the figure is drawn beside its unit, not its place.
        float Shown(SceneObject unit) => unit.Get<Figure>()!.PoseOffset.Shift.X;
        Assert.That(MathF.Abs(Shown(front) - Shown(back)), Is.GreaterThan(0.5f));
        // The places above the heads must move with the figures, or the bars would still cover
        // each other.
        Assert.That(MathF.Abs(BattleContext.Camera.OverHead(front).X - BattleContext.Camera.OverHead(back).X),
            Is.GreaterThan(20));
        // The unit that stands 6 away has nobody to avoid and isn't shifted. The positions in the
        // battle stay at 12, as only the drawing changes.
        Assert.That((Shown(far), front.Transform.Position.X, back.Transform.Position.X), Is.EqualTo((0f, 12f, 12f)));
    }

    [Test]
    public void Small_enemy_some_steps_behind_a_hero_is_drawn_beside_him()
    {
        SceneObject hero = Place(Yeti, isBlue: true, 12, 7), enemy = Place(MouseGrenadier, isBlue: false, 12, 10.5f);
        Seconds(1.5f);
        // Measured on the screen, because with 3.5 between them in depth, equal distances in the
        // arena don't look equal.
        Assert.That(MeasureGap(enemy, hero), Is.GreaterThan(0.8f));
    }

    [Test]
    public void Units_that_have_passed_each_other_are_drawn_on_their_new_sides()
    {
        SceneObject walking = Place(Joan, isBlue: true, 12, 7), other = Place(Yeti, isBlue: true, 12.3f, 7.5f);
        // The other one stands at 12.3, so the first place is to its left and the second to its
        // right.
        foreach (float place in (float[])[12, 12.9f])
        {
            walking.Transform.Position = new(place, 0, 7);
            Seconds(1);
            float Shown(SceneObject unit) => unit.Transform.Position.X + unit.Get<Figure>()!.PoseOffset.Shift.X;
            // The factor turns the sign so that the right order gives a positive number. At 12,
            // drawn places of 11.8 and 12.7 give -0.9 * -1 = 0.9, which passes; in the wrong order
            // the result would be negative.
            Assert.That((Shown(walking) - Shown(other)) * (place > 12.3f ? 1 : -1), Is.GreaterThan(0.8f),
                $"at {place}");
        }
    }

    [Test]
    public void Hero_in_front_of_a_boss_is_drawn_beside_it_also_after_the_boss_has_passed()
    {
        SceneObject hero = Place(Yeti, isBlue: true, 12, 7), boss = Place(Hrym, isBlue: false, 12.5f, 9);
        foreach (float place in (float[])[12.5f, 10.4f])
        {
            boss.Transform.Position = new(place, 0, 9);
            Seconds(2);
            // The hero's position stays at 12, so 12 plus the shift is where he is drawn. With the
            // boss at 12.5, he must appear left of 10.9 or right of 14.1; with the boss at 10.4,
            // left of 8.8 or right of 12.
            Assert.That(MathF.Abs(12 + hero.Get<Figure>()!.PoseOffset.Shift.X - place), Is.GreaterThan(1.6f),
                $"boss at {place}");
        }
    }

    [Test]
    public void Hero_far_behind_a_boss_is_drawn_beside_it_as_the_player_sees_them()
    {
        SceneObject boss = Place(Hrym, isBlue: false, 20, 2), hero = Place(Joan, isBlue: true, 22, 13);
        Place(Yeti, isBlue: true, 4, 7);
        Seconds(2);
        // The camera is read only after it had time to move, since the line of sight depends on
        // its place.
        var eye = BattleContext.Camera.getMainCamera()!.Transform.Position;
        var way = boss.Transform.Position - eye;
        // Extends the line from the camera through the boss to a depth of 13. With the camera at X
        // 10 and Z -10, the way to the boss is 10 along X and 12 along Z, so the hero would be put
        // at 10 + 10 * 23 / 12 = 29.2.
        hero.Transform.Position = new(eye.X + way.X * (13 - eye.Z) / way.Z, 0, 13); // Exactly behind the boss.
        Seconds(2);
        Assert.That(MeasureGap(hero, boss), Is.GreaterThan(0.9f));
    }

    /// <summary>
    /// Returns how far one figure appears beside another one, in units of length at the place of the other.
    /// </summary>
    static float MeasureGap(SceneObject one, SceneObject other)
    {
        // A point one unit beside the other figure gives the scale at its depth. If the figure is
        // at 500 on the screen, that point at 580, and the first figure at 420, the gap is 80 / 80
        // = 1.
        float place = Seen(other, 0), unit = Seen(other, 1) - place;
        return MathF.Abs(Seen(one, 0) - place) / unit;

        static float Seen(SceneObject unit, float aside)
        {
            // Adds the offset with which the unit is drawn, as its position alone doesn't show it.
            float offset = unit.Get<ReactionPose>()!.SideOffset + aside;
            return BattleContext.Camera.ToScreen(unit.Transform.Position + new Vector3(offset, 0, 0)).X;
        }
    }

    [Test]
    public void Unit_that_appears_in_the_place_of_another_keeps_both_visible()
    {
        SceneObject caller = Place(Joan, isBlue: true, 12, 7), called = Place(Yeti, isBlue: true, 12, 7);
        // The unit is there, but has no size yet, and stands exactly where the caller does.
        called.Transform.LocalScale = Vector3.Zero;
        Seconds(0.2f);
        called.Transform.LocalScale = Vector3.One;
        Seconds(1);
        // A distance or size of zero in a division would lead to infinity or NaN, which would make
        // a figure vanish; both must stay finite.
        Assert.That(
            (float.IsFinite(caller.Get<Figure>()!.PoseOffset.Shift.X),
                float.IsFinite(BattleContext.Camera.OverHead(called).X)), Is.EqualTo((true, true)));
    }

    [Test]
    public void Outline_colour_shows_the_side_and_a_small_boss_is_drawn_in_front()
    {
        // Own hero and foe share one id, so a difference in colour can only come from the side.
        Figure own = Place(Joan, isBlue: true, 12, 7).Get<Figure>()!,
            foe = Place(Joan, isBlue: false, 14, 7).Get<Figure>()!,
            king = Place(MouseKing, isBlue: false, 13, 8).Get<Figure>()!,
            monster = Place(Hrym, isBlue: false, 16, 8).Get<Figure>()!;
        Seconds(0.1f);
        Assert.That(
            (own.OutlineColor.A, foe.OutlineColor.A, foe.OutlineColor == own.OutlineColor,
                king.OutlineColor == foe.OutlineColor), Is.EqualTo(((byte)255, (byte)255, false, true)));
        // The small boss stands behind the foe and still gets a bias, while an ordinary foe and a
        // large monster get none.
        Assert.That((king.DepthBias > 0, foe.DepthBias, monster.DepthBias), Is.EqualTo((true, 0f, 0f)));
    }

    [Test]
    public void Last_servant_of_a_fallen_boss_is_drawn_in_front_of_the_heroes()
    {
        Place(Yeti, isBlue: true, 12, 7);
        Figure servant = Place(Joan, isBlue: false, 12, 8).Get<Figure>()!,
            other = Place(Joan, isBlue: false, 18, 8).Get<Figure>()!;
        (Controller.Ending.Boss, Controller.isOver) = (Place(Hrym, isBlue: false, 24, 8), true);
        // After the fall of the boss two servants are left, so none is the last. Only when the
        // other one falls too is the servant drawn in front.
        foreach (var (fallen, isLast) in new[] { (Controller.Ending.Boss, false), (other.Object, true) })
        {
            fallen.Get<StageUnitStatus>()!.SetHP(0);
            Seconds(0.1f);
            Assert.That((servant.DepthBias > 0, other.DepthBias), Is.EqualTo((isLast, 0f)));
        }
        BattleContext.Camera.CloseUps.ShowFall(Controller.Ending.Boss, null);
        Seconds(0.1f);
        Assert.That(servant.DepthBias, Is.Zero, "it doesn't cover the boss while its fall is shown");
    }

    [Test]
    public void Hero_who_falls_stands_out_and_is_in_the_picture_also_during_the_close_up_of_a_boss()
    {
        SceneObject hero = Place(Joan, isBlue: true, 6, 9), boss = Place(Hrym, isBlue: false, 18, 8);
        // Stands in front of the hero at the same X, so it would cover his fall if it didn't move
        // aside.
        var near = Place(Yeti, isBlue: true, 6, 7);
        Seconds(1);
        hero.Get<StageUnitStatus>()!.SetHP(0);
        hero.Get<StageAnimationHandler>()!.checkDie(null);
        // Starts after the fall, so that the close-up of the boss competes with the hero for the
        // picture.
        BattleContext.Camera.CloseUps.ShowBoss(boss);
        Seconds(0.5f);
        // The fallen hero has a brighter outline than the one beside him, although both are on the
        // same side.
        Assert.That((hero.Get<Figure>()!.OutlineColor, near.Get<Figure>()!.OutlineColor),
            Is.EqualTo((new Color(40, 150, 255), new Color(18, 40, 94))));
        Assert.That(hero.Get<Figure>()!.DepthBias, Is.Positive);
        Assert.That(MathF.Abs(near.Get<ReactionPose>()!.SideOffset), Is.GreaterThan(0.9f), "the other hero makes room");
        Assert.That(BattleContext.Camera.getUICameraPos(hero.Transform.Position).X,
            Is.InRange(0, Interface.Get(Loop).Size.X));
    }

    [Test]
    public void Gathered_hero_is_drawn_in_front_of_the_weapon_that_the_next_one_raises()
    {
        const float Behind = 1.3f;
        Figure raising = Place(Joan, isBlue: true, 12, 7).Get<Figure>()!,
            covered = Place(Yeti, isBlue: true, 10.5f, 7 + Behind).Get<Figure>()!;
        // The end of the battle is set by hand, since only the phase in which the heroes gather
        // matters here.
        Controller.isOver = true;
        Controller.Ending.MoveOn(EndingPhase.Gathering);
        Seconds(0.1f);
        // The covered hero stands 1.3 further back, so his bias must be larger by more than that
        // to put him in front.
        Assert.That(covered.DepthBias - raising.DepthBias, Is.GreaterThan(Behind));
        // This makes the distance along X 4.5 instead of 1.5.
        covered.Transform.Position -= new Vector3(3, 0, 0);
        Seconds(0.1f);
        Assert.That(covered.DepthBias, Is.Zero, "the weapon doesn't reach this far");
    }

    [Test]
    public void Hit_shows_who_caused_it()
    {
        SceneObject striker = Place(Joan, isBlue: true, 12, 7), target = Place(Yeti, isBlue: false, 13.5f, 7);
        Seconds(1);
        // The command carries the id of the striker, from which the picture learns who leans and
        // where the line starts.
        Command.send(target, Command.Type.commandDoDamageEvent, new DamageCommand(CommandName.IdOf(striker), 5));
        Seconds(0.1f);
        Assert.That(Strokes().Select(stroke => stroke.Target), Is.EqualTo(new[] { target }));
        // The target stands to the right, so leaning towards it is positive.
        Assert.That(striker.Get<Figure>()!.PoseOffset.Lean.X, Is.Positive, "the attacker leans forward");
        Seconds(0.5f);
        // Line and lean are brief: both must be gone without a trace 0.6 s after the hit.
        Assert.That((Strokes().Count, striker.Get<Figure>()!.PoseOffset.Lean), Is.EqualTo((0, Vector2.Zero)));

        // Reads the effects anew at each call, so that the second check doesn't see the list of
        // the first.
        List<AttackLineEffect> Strokes() => [.. Loop.View.Effects.ToArray().OfType<AttackLineEffect>()];
    }
}
