/*
 * Moves units against their will or in a charge and checks where they end up, how long it takes
 * and what can prevent it. Blue starts at x = 8 and Red at x = 11 on the same line, so most
 * distances can be read from x alone. Each test starts a movement through the animation handler or
 * a buff, lets time pass and compares positions and states. Their AI stays paused, so a unit
 * doesn't walk by itself and spoil the measurement.
 */
namespace Fablemarch.Game.Tests;

public class ForcedMovementTests : CombatBed
{
    /// <summary>
    /// A distance of 0 asks for the usual one, which is 3.5 metres.
    /// </summary>
    [TestCase(0, 3.5f)]
    [TestCase(2, 2)]
    [TestCase(1, 0)] // Too short to be seen.
    public void Knock_back_moves_a_unit_by_its_distance(float asked, float way)
    {
        float start = Red.Transform.Position.X;
        AnimationHandler(Red).SendKnockBack(Blue, asked);
        Seconds(0.5f);
        Assert.That(Red.Transform.Position.X - start, Is.EqualTo(way).Within(0.01f));
    }

    [Test]
    public void Knocked_down_unit_is_thrown_lies_and_gets_up()
    {
        float start = Red.Transform.Position.X;
        KnockDown(Red, Blue, 4);
        Seconds(0.35f);
        Assert.That(Red.Transform.Position.X - start, Is.EqualTo(4).Within(0.01f));
        Assert.That(Field.chainAttackManager.blueChainAttackTargetStatus, Has.Member(Red.Get<StageUnitStatus>()),
            "the other team can start a chain attack");
        // Red has already been thrown its four metres and lies on the ground, so this blow must
        // leave its place unchanged.
        AnimationHandler(Red).SendKnockBack(Blue, 0);
        Seconds(0.3f);
        Assert.That(Red.Transform.Position.X - start, Is.EqualTo(4).Within(0.01f),
            "a unit on the ground isn't knocked back");
        Seconds(AnimationHandler(Red).aniDown!.Length);
        Assert.That(State(Red), Is.EqualTo(ActorState.IDLE_BATTLE));
    }

    [TestCase(ActorState.KNOCKDOWN)]
    [TestCase(ActorState.CHAINKNOCKDOWN)]
    public void Buff_changes_how_long_a_knocked_down_unit_lies(ActorState state)
    {
        // The time is measured once without and once with the buff, and only the difference is
        // checked, so the length of the clip doesn't matter. The buff's value of 1 must add one
        // second.
        float usual = TimeOnGround();
        Give(Red, Debuff(Unit.BUFF_KIND.BUFF_KNOCK_DOWN_TIME, 1, timer: 60));
        Assert.That(TimeOnGround() - usual, Is.EqualTo(1).Within(0.1f));

        float TimeOnGround()
        {
            if (state == ActorState.KNOCKDOWN) KnockDown(Red, Blue);
            else AnimationHandler(Red).SetState(state, []);
            Seconds(FrameTime);
            // A chain knockdown doesn't end before this flag is set, so without it the loop below
            // would run up to its limit.
            AnimationHandler(Red).IsPlayKnockDownInChainSkillEnd = true;
            float passed = 0;
            // The time is counted in whole frames, hence the tolerance of the caller. The limit of
            // 20 seconds ends the loop if the unit never gets up.
            for (; State(Red) == state && passed < 20; passed += FrameTime) Seconds(FrameTime);
            return passed;
        }
    }

    [Test]
    public void Chain_attack_target_stands_until_the_end_and_falls_then()
    {
        AnimationHandler(Red).SetState(ActorState.CHAINKNOCKDOWN, []);
        // This is longer than a whole fall, which shows that the unit waits for the flag and not
        // for a time to run out. An ordinary knockdown can't replace the state either.
        Seconds(AnimationHandler(Red).aniDown!.Length + 2);
        KnockDown(Red, Blue, 4);
        Assert.That((State(Red), AnimationHandler(Red).anim!.IsPlaying("idle")),
            Is.EqualTo((ActorState.CHAINKNOCKDOWN, true)));
        AnimationHandler(Red).IsPlayKnockDownInChainSkillEnd = true;
        Seconds(0.2f);
        Assert.That(AnimationHandler(Red).anim!.IsPlaying("idle"), Is.False);
        Seconds(AnimationHandler(Red).aniDown!.Length + 0.5f);
        Assert.That(State(Red), Is.EqualTo(ActorState.IDLE_BATTLE));
    }

    [Test]
    public void Charge_hits_each_enemy_once()
    {
        int before = HP(Red), blows = 0;
        // The charge may touch Red during many frames, but only one of them may cause damage.
        Red.Get<StageUnitStatus>()!.DamageHPEvent += _ => blows++;
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        AnimationHandler(Blue).chargeAttack(-1);
        Assert.That(AnimationHandler(Blue).isCharging);
        Seconds(1);
        Assert.That((AnimationHandler(Blue).isCharging, blows, HP(Red) < before), Is.EqualTo((false, 1, true)));
    }

    [Test]
    public void Pull_moves_its_target_unless_it_resists()
    {
        AnimationHandler(Blue).pulling(Red);
        Seconds(0.5f);
        Assert.That(Vector3.Distance(Blue.Transform.Position, Red.Transform.Position), Is.LessThan(2));
        // Red is set six metres away, so a pull that worked in spite of the full resistance would
        // be plain to see. The position must be exactly the same afterwards.
        Red.Transform.Position = new(14, 0, 7);
        Give(Red, Row(Unit.BUFF_KIND.BUFF_PULLING_RESIST, 100));
        AnimationHandler(Blue).pulling(Red);
        Seconds(0.5f);
        Assert.That(Red.Transform.Position.X, Is.EqualTo(14));
    }

    /// <summary>
    /// The values are added to 1 and then limited. 0.5 and 0.5 give 2; 3 would give 4 but is held
    /// at 2.5; -0.9 would give 0.1 but is held at 0.3.
    /// </summary>
    [TestCase(0.5f, 0.5f, 2)]
    [TestCase(3, 0, 2.5f)]
    [TestCase(-0.9f, 0, 0.3f)]
    public void Buffs_change_the_size_within_limits(float first, float second, float factor)
    {
        float size = Red.Transform.LocalScale.X;
        foreach (float value in (float[])[first, second])
            if (value != 0) Give(Red, Row(Unit.BUFF_KIND.BUFF_BODY_CHANGE, value));
        // The size changes gradually, so the test waits before it compares.
        Seconds(0.7f);
        Assert.That(Red.Transform.LocalScale.X, Is.EqualTo(size * factor).Within(0.001f));
        Red.Active = false;
        while (Buffs(Red).getBuffCount() > 0) Buffs(Red).doRemoveActiveBuff(0, Buffs(Red).buffList[0]);
        Assert.That(Red.Transform.LocalScale.X, Is.EqualTo(size).Within(0.001f), "a hidden unit changes at once");
    }

    [Test]
    public void Shrunken_winner_grows_back_while_the_fall_of_the_boss_is_shown_in_slow_motion()
    {
        float size = Blue.Transform.LocalScale.X;
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_BODY_CHANGE, -0.5f));
        Seconds(0.7f);
        Assert.That(Blue.Transform.LocalScale.X, Is.EqualTo(size / 2).Within(0.001f));
        // The end of the battle and the slow clock come before the removal of the buffs, so the
        // whole growth takes place under these conditions.
        BattleContext.Controller!.isOver = true;
        Loop.Clock.Scale = 0.05f;
        BattleContext.Field.buffmanager.removeAllBuff(Blue, false);
        Seconds(0.3f);
        Assert.That(Blue.Transform.LocalScale.X, Is.EqualTo(size).Within(0.001f));
    }

    [Test]
    public void Fear_makes_a_unit_run_from_its_cause()
    {
        // The fear lasts one second: Red still runs after 0.5 seconds and is back in its battle
        // stance after 1.2.
        AnimationHandler(Red).playFear(1, Blue);
        Seconds(0.5f);
        Assert.That((State(Red), Red.Transform.Position.X > 11), Is.EqualTo((ActorState.FEARRUN, true)));
        Seconds(0.7f);
        Assert.That(State(Red), Is.EqualTo(ActorState.IDLE_BATTLE));
    }

    [Test]
    public void Charge_ends_at_the_edge_of_the_section()
    {
        Blue.Transform.Position = new(8, 0, 2);
        // Turned by 180 degrees, Blue faces the lower z. From z = 2 a charge of 8 would end at -6,
        // far beyond the edge, so it has to stop near 0.5. The comparison allows a deviation of
        // less than 0.9, and only to one side.
        Blue.Transform.LocalEuler = new(0, 180, 0);
        AnimationHandler(Blue).chargeAttack(8);
        Seconds(1);
        Assert.That((AnimationHandler(Blue).isCharging, Blue.Transform.Position.Z),
            Is.EqualTo((false, 0.5f))
                .Using<(bool, float)>((a, b) => a.Item1 == b.Item1 && a.Item2 - b.Item2 is >= 0 and < 0.9f));
        // Blue turns towards the higher z. Four metres from the edge lead to about 4.5, so a
        // result above 4 means that nothing held it back.
        Blue.Transform.LocalEuler = default;
        AnimationHandler(Blue).chargeAttack(4);
        Seconds(1);
        Assert.That(Blue.Transform.Position.Z, Is.GreaterThan(4), "the way back isn't blocked");
    }

    [Test]
    public void Charging_unit_pushes_others_two_metres_out_of_its_way()
    {
        float start = Red.Transform.Position.X;
        AnimationHandler(Red).SendPush(Blue);
        Assert.That(AnimationHandler(Red).isPushing);
        Seconds(0.3f);
        // The pair is compared by hand so that the distance gets a tolerance while the flag must
        // match exactly.
        Assert.That((Red.Transform.Position.X - start, AnimationHandler(Red).isPushing),
            Is.EqualTo((2f, false)).Using<(float, bool)>(
                (a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.05f && a.Item2 == b.Item2));
    }

    [Test]
    public void Unit_that_dies_while_it_is_knocked_back_falls_where_it_is()
    {
        AnimationHandler(Red).SendKnockBack(Blue, 0);
        Seconds(0.1f);
        Kill(Red, Blue);
        float place = Red.Transform.Position.X;
        // A dead unit can't be pushed either. The place must be exactly the one where it died, so
        // the knock back has ended as well.
        AnimationHandler(Red).SendPush(Blue);
        Seconds(0.3f);
        Assert.That((Red.Transform.Position.X, AnimationHandler(Red).isPushing), Is.EqualTo((place, false)));
    }

    [TestCase(Unit.BUFF_KIND.BUFF_CHARGE, true)]
    [TestCase(Unit.BUFF_KIND.BUFF_CHARGE2, false)]
    [TestCase(Unit.BUFF_KIND.BUFF_CHARGE3, true)]
    [TestCase(Unit.BUFF_KIND.BUFF_COLLISION2, true)]
    public void Each_charge_breaks_things_on_its_way_but_not_all_hurt_the_target(Unit.BUFF_KIND kind, bool isHurt)
    {
        // The keg stands on the straight line from Blue at x = 4 to Red at x = 11, so each charge
        // has to pass it.
        var keg = Place(Keg, false, 7.5f, 7);
        Place(Mob, false, 20, 9); // Without another enemy the battle would be won.
        Blue.Transform.Position = new(4, 0, 7);
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        int before = HP(Red);
        // The buff itself starts the charge; chargeAttack isn't called here.
        Give(Blue, Row(kind));
        Seconds(1);
        Assert.That((keg == null, HP(Red) < before), Is.EqualTo((true, isHurt)));
    }

    [Test]
    public void Unit_outside_of_the_section_is_not_knocked_back()
    {
        // A negative z lies outside the section, and there the unit must not move at all.
        Red.Transform.Position = new(11, 0, -2);
        AnimationHandler(Red).SendKnockBack(Blue, 0);
        Seconds(0.3f);
        Assert.That(Red.Transform.Position, Is.EqualTo(new Vector3(11, 0, -2)));
    }

    [Test]
    public void Buff_can_pull_the_farthest_enemy()
    {
        // This monster is less than three metres from Blue and Red is seven metres away, so a pull
        // that chose the nearest enemy would move the wrong one.
        var near = Place(Mob, false, 10, 9);
        Red.Transform.Position = new(15, 0, 7);
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_PULLING2));
        Seconds(0.5f);
        Assert.That((Red.Transform.Position.X < 11, near.Transform.Position),
            Is.EqualTo((true, new Vector3(10, 0, 9))));
    }

    /// <summary>
    /// The second case is the counterpart: a debuff that doesn't hold the unit leaves the charge
    /// its full four metres.
    /// </summary>
    [TestCase(Unit.BUFF_KIND.BUFF_DONT_MOVE, 0)]
    [TestCase(Unit.BUFF_KIND.BUFF_RATE_ATK, 4)]
    public void Unit_that_is_held_does_not_charge(Unit.BUFF_KIND kind, float way)
    {
        // Red is moved aside so that it doesn't stand in the way of the charge along x.
        Red.Transform.Position = new(20, 0, 12);
        Give(Blue, Debuff(kind, 1));
        Blue.Transform.LocalEuler = new(0, 90, 0);
        AnimationHandler(Blue).chargeAttack(4);
        Seconds(0.5f);
        Assert.That(Blue.Transform.Position.X - 8, Is.EqualTo(way).Within(0.8f));
    }

    [Test]
    public void Unit_behind_the_field_walks_off_into_the_distance_and_disappears()
    {
        var leaver = Place(Mob, false, 8, 7);
        PauseAI(leaver);
        leaver.Transform.LocalEuler = new(0, 180, 0);
        var mind = leaver.Get<StageAIHandler>()!;
        // The AI is paused, so the walk is started by hand. It leads to a higher z although the
        // unit faced the other way, and x must not change.
        mind.Start(mind.Movement.WalkOff());
        Seconds(0.5f);
        Assert.That((leaver.Transform.Position.X, leaver.Transform.Position.Z > 7.2f), Is.EqualTo((8f, true)));
        // The wait is divided by the unit's own pace, so a slow unit gets more time to disappear.
        Seconds(10 / AnimationHandler(leaver).getMovingDistance());
        Assert.That(leaver == null);
    }
}
