/*
 * Tests the prop that a skill of Blue sends at Red. The setup opens the window, keeps Red from
 * acting, starts the skill and waits until the prop exists, so each test begins with it in the
 * scene.
 */
namespace Fablemarch.Game.Tests;

public sealed class StrikingPropTests : CombatBed
{
    StrikingProp? Prop => Loop.Scenes.Root.GetBelow<StrikingProp>();

    [SetUp]
    public void StartBalmung()
    {
        Loop.View.HasWindow = true;
        PauseAI(Red);
        AnimationHandler(Blue).Skills.PlayAlone(isFix: true);
        Until(() => Prop != null, "the sword");
    }

    [Test]
    public void Prop_reaches_the_target_when_the_skill_hits()
    {
        int before = HP(Red);
        Until(() => HP(Red) < before, "the hit");
        // Loss of health marks the moment of the hit, and the prop must then be about 0.45 s old.
        Assert.That(Prop!.Age, Is.EqualTo(0.45f).Within(0.04f));
        Assert.That(Prop.Thing!.Active);
        Seconds(1);
        Assert.That(Prop, Is.Null, "it has gone back to the pool");
    }

    [Test]
    public void Prop_disappears_if_its_attacker_is_knocked_down_before_the_hit()
    {
        Seconds(0.1f);
        Assert.That(Prop!.Thing!.Active);
        KnockDown(Blue, Red);
        Seconds(FrameTime * 2);
        Assert.That(Prop == null || !Prop.Thing!.Active);
    }

    /// <summary>
    /// Waits at most 300 frames, then fails with the given words if the condition still doesn't
    /// hold.
    /// </summary>
    void Until(Func<bool> isSo, string what)
    {
        for (int i = 0; i < 300 && !isSo(); i++) Seconds(FrameTime);
        Assert.That(isSo(), what);
    }
}
