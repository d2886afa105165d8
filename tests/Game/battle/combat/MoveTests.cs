namespace Fablemarch.Game.Tests;

public class MoveTests : CombatBed
{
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
        Assert.That((acts.playComeScale(2 * come.Length), come.Speed, Blue.Transform.LocalScale.X), Is.EqualTo((2 * come.Length, 0.5f, 0f)));
        Seconds(2 * FrameTime);
        Assert.That(Blue.Transform.LocalScale.X, Is.EqualTo(size));
        Assert.That((acts.playCome(0), come.Speed), Is.EqualTo((come.Length, 1f)));
    }

    [Test]
    public void The_summoned_stand_apart_and_whoever_they_stand_on_is_held()
    {
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        var three = Acts(Blue).playSummon(Mob, 3, (int)Unit.BUFF_POSITION.TARGET_RANDOM, Blue);
        Assert.That(three, Has.Count.EqualTo(3));
        foreach (var one in three)
        {
            Assert.That(Vector3.Distance(one.Transform.Position, Red.Transform.Position), Is.InRange(0.9f, 4.1f));
            Assert.That(three.TrueForAll(other => other == one || Vector3.Distance(one.Transform.Position, other.Transform.Position) > 0.99f));
        }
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
    public void In_a_fierce_fight_most_frames_leave_no_garbage_either()
    {
        for (int i = 0; i < 6; i++) Place(Siegfried, i % 2 == 0, 8 + i, 3 + i, rank: 40);
        Fight();
        Seconds(10);
        long[] garbage = new long[300];
        foreach (ref long frame in garbage.AsSpan())
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            Loop.Advance(1 / 60f);
            frame = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(garbage);
        Assert.That((garbage[150], garbage[^1] > 0), Is.EqualTo((0, true)), "blows fall in some frames, and only there");
    }
}
