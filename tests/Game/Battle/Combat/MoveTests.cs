/*
 * Checks how units walk, enter the stage and summon others, and that a running battle hardly
 * allocates memory. The movement tests call the animation handler directly and then read states,
 * clip speeds and positions. The two allocation tests first let the battle run to warm up, then
 * compare the thread's allocated bytes around the measured frames.
 */
namespace Fablemarch.Game.Tests;

public class MoveTests : CombatBed
{
    /// <summary>
    /// Up to 1 the clip follows the unit's speed. Above that it lags behind: 1.2 is shown as 1, and
    /// 2 as 1.5.
    /// </summary>
    [TestCase(0.8f, 0.8f)]
    [TestCase(2, 1.5f)]
    [TestCase(1.2f, 1)]
    public void Walking_clip_speeds_up_less_than_the_unit(float speed, float shown)
    {
        AnimationHandler(Blue).playMove(speed);
        Assert.That(AnimationHandler(Blue).aniMove!.Speed, Is.EqualTo(shown));
    }

    [Test]
    public void Stunned_unit_cannot_move_unless_the_stage_moves_it()
    {
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_STUN, timer: 1));
        AnimationHandler(Blue).playMove(1);
        Assert.That((State(Blue), AnimationHandler(Blue).isDebuffAttack()), Is.EqualTo((ActorState.IDLE, true)));
        // playMove above was refused because of the stun, whereas playDoMove sets the state in
        // spite of it.
        AnimationHandler(Blue).playDoMove(1);
        Assert.That(State(Blue), Is.EqualTo(ActorState.MOVE));
        // One tick is enough to end a timer of 0.1 in SkillTests, so eleven outlast this timer of
        // 1.
        Tick(Blue, 11);
        Assert.That(AnimationHandler(Blue).debuffMove, Is.False);
    }

    [Test]
    public void Entrance_takes_the_requested_time()
    {
        var (acts, come) = (AnimationHandler(Blue), AnimationHandler(Blue).aniCome!);
        // Must be read before playComeScale, which sets the scale to 0 until the entrance begins.
        float size = Blue.Transform.LocalScale.X;
        // The tuple is evaluated from left to right, so the call has changed speed and scale
        // before they are read. Twice the clip's length needs half its speed.
        Assert.That((acts.playComeScale(2 * come.Length), come.Speed, Blue.Transform.LocalScale.X),
            Is.EqualTo((2 * come.Length, 0.5f, 0f)));
        Seconds(2 * FrameTime);
        Assert.That(Blue.Transform.LocalScale.X, Is.EqualTo(size));
        // A requested time of 0 means the clip's own length at normal speed.
        Assert.That((acts.playCome(0), come.Speed), Is.EqualTo((come.Length, 1f)));
    }

    [Test]
    public void Summoned_units_keep_a_distance_and_hold_a_unit_they_stand_on()
    {
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        var three = AnimationHandler(Blue).playSummon(Mob, 3, (int)Unit.BUFF_POSITION.TARGET_RANDOM, Blue);
        Assert.That(three, Has.Count.EqualTo(3));
        foreach (var one in three)
        {
            Assert.That(Vector3.Distance(one.Transform.Position, Red.Transform.Position), Is.InRange(0.9f, 4.1f));
            // Summoned units stand about 1 apart. The limit of 0.99 leaves room for rounding.
            Assert.That(
                three.TrueForAll(other =>
                    other == one || Vector3.Distance(one.Transform.Position, other.Transform.Position) > 0.99f));
        }
        AnimationHandler(Blue).playSummon(Mob, 1, (int)Unit.BUFF_POSITION.TARGET, Blue);
        Assert.That((AnimationHandler(Blue).isCantMove, AnimationHandler(Blue).isDebuffMove()), Is.EqualTo((1, true)));
    }

    [Test]
    public void Boss_stays_where_it_is_when_it_calls_guards()
    {
        const int OldMotherOven = 1004;
        var boss = Place(OldMotherOven, false, 14, 7);
        Seconds(0.5f);
        // The AI must rest before the place is noted, or the boss could walk off by itself and
        // fail the check.
        PauseAI(boss);
        var place = boss.Transform.Position;
        AnimationHandler(boss).playSummon(Mob, 5, (int)Unit.BUFF_POSITION.ATTACKER_RANDOM, boss);
        Seconds(0.2f);
        Assert.That(Vector3.Distance(boss.Transform.Position, place), Is.LessThan(0.3f));
    }

    [Test]
    public void Calm_battle_allocates_nothing()
    {
        for (int i = 0; i < 10; i++) PauseAI(Place(Siegfried, i % 2 == 0, 3 + i * 2, 3));
        // Both sides get the same six heroes in rows 2 to 12. For example, i = 7 places hero 2 of
        // the red side at x = 14, z = 4.
        Seconds(1);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 60; i++) Loop.Advance(FrameTime);
        Assert.That(GC.GetAllocatedBytesForCurrentThread() - before, Is.Zero);
    }

    [Test]
    public void Intense_battle_allocates_almost_nothing()
    {
        int[] cast = [1, 2, 3, 5, 42, 53];
        for (int i = 0; i < 12; i++) Place(cast[i % 6], i < 6, i < 6 ? 5 : 14, 2 + i % 6 * 2);
        StageUnitStatus[] all = [.. Teams.Placed.Select(unit => unit.Get<StageUnitStatus>()!)];
        Arena.Preload();
        Fight();
        // The result is dropped: this minute lets lists and caches grow before the measured run.
        Rage(60);
        GC.Collect(); // A garbage collection empties caches of the runtime. Their next use allocates.
        float dealt = all.Sum(status => status.dmgStat.commonGiveDamage);
        Assert.That(Rage(30), Is.LessThan(4), "of 900 frames, only those may allocate that show more than any before");
        // Guards against a false success, since a battle that had stopped would allocate nothing
        // either.
        Assert.That(all.Sum(status => status.dmgStat.commonGiveDamage), Is.GreaterThan(dealt), "the units still fight");

        int Rage(int seconds)
        {
            int spoilt = 0;
            for (int i = 0; i < seconds / FrameTime; i++)
            {
                // The bytes are compared before the upkeep below runs, so what the upkeep
                // allocates is not counted against the frame.
                long before = GC.GetAllocatedBytesForCurrentThread();
                Seconds(FrameTime);
                if (GC.GetAllocatedBytesForCurrentThread() > before) spoilt++;
                // Restores the hit points after each frame, so that the units survive and the
                // fight keeps its strength.
                foreach (var status in all) status.setCurHp();
                Command.resetGamePlay(); // Otherwise the log would grow and allocate.
            }
            return spoilt;
        }
    }
}
