/*
 * Checks how units walk, enter and summon, and that a running fight allocates no memory. The first
 * tests call the StageAnimationHandler of Blue directly and read its state, while the minds are
 * paused by CombatBed. The last two count the bytes allocated by the current thread around single
 * frames or a run of them, after a warm-up in which one-time allocations may happen.
 */
namespace Fablemarch.Game.Tests;

public class MoveTests : CombatBed
{
    /// <summary>
    /// At 0.8 the animation keeps pace; at 1.2 it plays at 1 and at 2 only at 1.5.
    /// </summary>
    [TestCase(0.8f, 0.8f)]
    [TestCase(2, 1.5f)]
    [TestCase(1.2f, 1)]
    public void Fast_feet_keep_behind_the_speed(float speed, float shown)
    {
        Acts(Blue).playMove(speed);
        Assert.That(Acts(Blue).aniMove!.Speed, Is.EqualTo(shown));
    }

    [Test]
    public void Who_is_held_stays_unless_the_stage_itself_moves_him()
    {
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_STUN, timer: 1));
        Acts(Blue).playMove(1);
        Assert.That((State(Blue), Acts(Blue).isDebuffAttack()), Is.EqualTo((ActorState.IDLE, true)));
        // playMove gives way to the stun, but playDoMove goes through in spite of it.
        Acts(Blue).playDoMove(1);
        Assert.That(State(Blue), Is.EqualTo(ActorState.MOVE));
        Tick(Blue, 11);
        Assert.That(Acts(Blue).debuffMove, Is.False);
    }

    [Test]
    public void An_entrance_takes_as_long_as_it_shall()
    {
        var (acts, come) = (Acts(Blue), Acts(Blue).aniCome!);
        float size = Blue.Transform.LocalScale.X;
        // The tuple is evaluated from left to right, so playComeScale has already run when speed
        // and scale are read. Twice the length means half the speed, and the unit starts at scale
        // 0.
        Assert.That((acts.playComeScale(2 * come.Length), come.Speed, Blue.Transform.LocalScale.X), Is.EqualTo((2 * come.Length, 0.5f, 0f)));
        Seconds(2 * FrameTime);
        Assert.That(Blue.Transform.LocalScale.X, Is.EqualTo(size));
        // A duration of 0 stands for the clip's own length, and the speed goes back to 1.
        Assert.That((acts.playCome(0), come.Speed), Is.EqualTo((come.Length, 1f)));
    }

    [Test]
    public void The_summoned_stand_apart_and_whoever_they_stand_on_is_held()
    {
        // TARGET_RANDOM places the summoned around the target of Blue's mind, so one must be set
        // first.
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        var three = Acts(Blue).playSummon(Mob, 3, (int)Unit.BUFF_POSITION.TARGET_RANDOM, Blue);
        Assert.That(three, Has.Count.EqualTo(3));
        foreach (var one in three)
        {
            Assert.That(Vector3.Distance(one.Transform.Position, Red.Transform.Position), Is.InRange(0.9f, 4.1f));
            Assert.That(three.TrueForAll(other => other == one || Vector3.Distance(one.Transform.Position, other.Transform.Position) > 0.99f));
        }
        // With TARGET a single summoned unit is enough to hold Blue, whose count isCantMove rises
        // to 1.
        Acts(Blue).playSummon(Mob, 1, (int)Unit.BUFF_POSITION.TARGET, Blue);
        Assert.That((Acts(Blue).isCantMove, Acts(Blue).isDebuffMove()), Is.EqualTo((1, true)));
    }

    [Test]
    public void A_quiet_fight_leaves_no_garbage()
    {
        for (int i = 0; i < 10; i++) Ready(Place(Siegfried, i % 2 == 0, 3 + i * 2, 3));
        Seconds(1);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 60; i++) Loop.Advance(FrameTime);
        Assert.That(GC.GetAllocatedBytesForCurrentThread() - before, Is.Zero);
    }

    [Test]
    public void A_fierce_fight_leaves_none_either()
    {
        int[] cast = [1, 2, 3, 5, 42, 53];
        // Both sides get the same six units, in two columns with z from 2 to 12.
        for (int i = 0; i < 12; i++) Place(cast[i % 6], i < 6, i < 6 ? 5 : 14, 2 + i % 6 * 2);
        StageUnitStatus[] all = [.. Teams.Placed.Select(unit => unit.Get<StageUnitStatus>()!)];
        Arena.Preload();
        Fight();
        // The result is ignored: this minute only lets pools and caches grow to the size the fight
        // needs.
        Rage(60);
        GC.Collect(); // The runtime forgets what it knows of types, and whoever asks it again pays.
        float dealt = all.Sum(one => one.dmgStat.commonGiveDamage);
        Assert.That(Rage(30), Is.LessThan(4), "frames of 900 with garbage: only when more is shown at once than ever before");
        Assert.That(all.Sum(one => one.dmgStat.commonGiveDamage), Is.GreaterThan(dealt), "they should still be at it");

        int Rage(int seconds)
        {
            int spoilt = 0;
            for (int i = 0; i < seconds / FrameTime; i++)
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                Seconds(FrameTime);
                // The counter of a thread only rises, so a frame counts once however much it
                // allocated.
                if (GC.GetAllocatedBytesForCurrentThread() > before) spoilt++;
                // Health is set anew after every frame so that the fight lasts. This stands behind
                // the measurement, and what it allocates is not counted.
                foreach (var one in all) one.setCurHp();
                Command.resetGamePlay(); // Or its log would grow without end.
            }
            return spoilt;
        }
    }
}
