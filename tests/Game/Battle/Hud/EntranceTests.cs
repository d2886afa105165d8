/*
 * Checks the ways in which monsters enter a battle: walking, jumping, falling, after a camera
 * scene or behind a fence. Monster places and starts a unit and returns it with its AI handler;
 * the test then sets the kind of entrance and begins it with playMobMove. The entrance counts as
 * finished when isAIStart turns true, which Until waits for.
 */
namespace Fablemarch.Game.Tests;

public sealed class EntranceTests : BattleBed
{
    const int Gingerbread = 211, Oven = 1004, Gate = 303;

    [Test]
    public void Monster_that_walks_in_can_be_hit_only_after_it_has_arrived()
    {
        var (mob, mind) = Monster(Gingerbread, x: 26);
        // The distance is walked towards lower x, from 26 to 26 - 4 = 22. Until then the collider
        // is off, so nothing can hit the monster.
        mind.SetData(1, 0, startDis: 4, preloading: true);
        mind.playMobMove();
        Assert.That(mob.Get<Collider>()!.Enabled, Is.False);
        Until(() => mind.isAIStart);
        Assert.That(mob.Transform.Position.X, Is.EqualTo(22).Within(0.01f));
        Assert.That((mob.Get<Collider>()!.Enabled, mob.Get<Figure>()!.Shadow), Is.EqualTo((true, true)));
    }

    [Test]
    public void Jumping_monster_is_highest_halfway()
    {
        var (mob, mind) = Monster(Gingerbread, x: 20);
        // A jump of 6 units, 2 high, in one second: from x 20 it passes 17 at height 2 after half
        // a second and lands at 14. The looser tolerance halfway allows for the frame at which it
        // is read.
        mind.SetParabolicValue(d: 6, h: 2, t: 1);
        mind.playMobMove();
        Seconds(0.5f);
        Assert.That((mob.Transform.Position - new Vector3(17, 2, 7)).Length(), Is.LessThan(0.25f));
        Until(() => mind.isAIStart);
        Assert.That((mob.Transform.Position - new Vector3(14, 0, 7)).Length(), Is.LessThan(0.01f));
    }

    [Test]
    public void Falling_monster_lands_on_the_ground()
    {
        var (mob, mind) = Monster(Gingerbread, x: 20);
        mind.SetData(1, 0, startDis: 5, preloading: false);
        // With SetJump the start distance of 5 is a height, so the monster hangs at y 5 before the
        // first frame.
        mind.SetJump();
        mind.playMobMove();
        Assert.That(mob.Transform.Position.Y, Is.EqualTo(5));
        Until(() => mind.isAIStart);
        Assert.That(mob.Transform.Position.Y, Is.Zero);
    }

    [Test]
    public void Boss_starts_to_fight_after_the_camera_has_shown_it()
    {
        var (boss, mind) = Monster(Oven, x: 20);
        var camera = BattleContext.Camera;
        // While this flag is set the boss neither moves nor fights; clearing it lets the fight
        // begin within 0.2 seconds.
        camera.cameraNotUpdate = true;
        mind.playMobMove();
        Seconds(2);
        Assert.That((mind.isAIStart, boss.Transform.Position.X), Is.EqualTo((false, 20f)));
        camera.cameraNotUpdate = false;
        Seconds(0.2f);
        Assert.That(mind.isAIStart, Is.True);
    }

    [Test]
    public void Monsters_behind_a_fence_wait_until_it_is_destroyed([Values] bool vanishes)
    {
        var (mob, mind) = Monster(Gingerbread, x: 20);
        var gate = Place(Gate, isBlue: false, 18, 7);
        gate.Get<StageAnimationHandler>()!.doStart();
        // Monster and gate join the same fence group before SetFenceGroup is called and the
        // entrance starts.
        Teams.AddFence(mob, 1);
        Teams.AddFence(gate, 1);
        mind.SetFenceGroup();
        mind.playMobMove();
        Seconds(1);
        Assert.That(mind.isAIStart, Is.False);
        // A gate that is removed must free the monsters just like one whose health drops to zero.
        if (vanishes) gate.Destroy();
        else gate.Get<StageUnitStatus>()!.SetHP(0);
        // They don't start at once: nothing after 0.4 seconds, but all is running after 0.6.
        Seconds(0.4f);
        Assert.That(mind.isAIStart, Is.False);
        Seconds(0.2f);
        Assert.That(mind.isAIStart, Is.True);
    }

    [Test]
    public void Monster_that_dies_during_its_entrance_stays_dead()
    {
        var (mob, mind) = Monster(Gingerbread, x: 20);
        mind.SetData(1, 0, startDis: 4, preloading: true);
        mind.playMobMove();
        Seconds(0.2f);
        // Death comes in the middle of the walk, and the rest of the entrance must not switch the
        // AI on afterwards.
        mob.Get<StageUnitStatus>()!.SetHP(0);
        Seconds(5);
        Assert.That((mind.isAIStart, mob.Get<StageUnitStatus>()!.isDie()), Is.EqualTo((false, true)));
    }

    (SceneObject, StageAIHandler) Monster(int id, float x)
    {
        var mob = Place(id, isBlue: false, x, 7);
        mob.Get<StageAnimationHandler>()!.doStart();
        return (mob, mob.Get<StageAIHandler>()!);
    }

    void Until(Func<bool> happens)
    {
        // The condition is tested before each frame, so nothing advances if it holds already. The
        // limit of 300 frames turns a hang into a failed assertion.
        for (int i = 0; i < 300 && !happens(); i++) Loop.Advance(FrameTime);
        Assert.That(happens(), "this should happen within ten seconds");
    }
}
