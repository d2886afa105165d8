/*
 * Drives the animation states and the AI of single units and checks which state, place or clip
 * they end up with. Tests act on a unit through its animation handler or through helpers such as
 * Kill and KnockDown, let time pass with Seconds, then read the result. Blue, Red and Controller
 * come from the base class, so each test first moves or configures them for its own case.
 */
namespace Fablemarch.Game.Tests;

/// <summary>States of units between two attacks.</summary>
public class StateTests : CombatBed
{
    const int Atalanta = 13;

    [Test]
    public void Archer_steps_back_after_three_shots_if_an_enemy_is_near()
    {
        var archer = Place(Atalanta, true, 12, 4);
        var foe = Place(Mob, false, 14, 4);
        Seconds(FrameTime);
        // With both AIs paused, the only shots that count are the attacks which the test itself
        // ends.
        foreach (var unit in (SceneObject[])[archer, foe]) PauseAI(unit);
        archer.Get<StageAIHandler>()!.setTarget(foe);
        for (int shot = 0; shot < 2; shot++) AnimationHandler(archer).endAttack();
        Assert.That(State(archer), Is.EqualTo(ActorState.IDLE));
        AnimationHandler(archer).endAttack();
        Assert.That(State(archer), Is.EqualTo(ActorState.ESCAPE));
        // The foe stands at x = 14 and the archer began at x = 12, so stepping back means going to
        // a smaller x, and a forward X of 1 means facing the foe.
        Seconds(3.2f);
        Assert.That((State(archer), archer.Transform.Position.X < 11, archer.Transform.Forward.X),
            Is.EqualTo((ActorState.IDLE_BATTLE, true, 1f))
                .Using<(ActorState, bool, float)>((a, b) =>
                    a.Item1 == b.Item1 && a.Item2 == b.Item2 && MathF.Abs(a.Item3 - b.Item3) < 0.01f),
            "the archer turns to the enemy again");
        // If the count went on after the escape, these would be the fourth and fifth shots; as it
        // starts at zero, they are only two and trigger nothing.
        for (int shot = 0; shot < 2; shot++) AnimationHandler(archer).endAttack();
        Assert.That(State(archer), Is.Not.EqualTo(ActorState.ESCAPE), "the shots are counted anew");
    }

    [Test]
    public void Frightened_unit_runs_along_the_edge_of_the_section()
    {
        (Blue.Transform.Position, Red.Transform.Position) = (new(11, 0, 3), new(11, 0, 0.8f));
        // Blue stands at a greater z, so straight flight would take Red over the near edge; it has
        // to give way along x instead.
        AnimationHandler(Red).playFear(4, Blue);
        Seconds(4);
        Assert.That(
            (Controller.IsInSectionRange(Red.Transform.Position), MathF.Abs(Red.Transform.Position.X - 11) > 0.4f),
            Is.EqualTo((true, true)), $"{Red.Transform.Position}");
    }

    [Test]
    public void Waiting_unit_looks_around_after_two_seconds()
    {
        AnimationHandler(Blue).playIdleBattle();
        Seconds(1.9f);
        Assert.That(AnimationHandler(Blue).anim!.IsPlaying("search"), Is.False);
        Seconds(0.2f);
        Assert.That(AnimationHandler(Blue).anim!.IsPlaying("search"));

        Loop.View.HasWindow = true;
        Seconds(2);
        new GesturingUnit(Blue, ["tell"]).Start("tell");
        Seconds(1);
        Assert.That(AnimationHandler(Blue).anim!.IsPlaying("search"), Is.False);
        Assert.That(AnimationHandler(Blue).anim!.IsPlaying("tell"), "a gesture goes on afterwards");
    }

    [Test]
    public void Knockdown_ends_at_the_edge_of_the_section()
    {
        (Blue.Transform.Position, Red.Transform.Position) = (new(11, 0, 6), new(11, 0, 3));
        // Blue stands at z = 6 and Red at z = 3, so the blow throws Red towards z = 0. Red must
        // move by at least 1 but not pass the edge.
        KnockDown(Red, Blue, 4);
        Seconds(0.5f);
        Assert.That(Red.Transform.Position.Z, Is.InRange(0, 2));
    }

    [Test]
    public void Dead_unit_plays_no_other_clip()
    {
        Kill(Red, Blue);
        Assert.That(Red.Get<Collider>()!.Enabled, Is.False, "nothing hits the body");
        // Both ways to another clip are tried, the ordinary call and a direct change that stops
        // all clips; neither may replace the death clip.
        AnimationHandler(Red).playIdle();
        AnimationHandler(Red).ChangeAnimation(AnimationHandler(Red).aniIdle, StopMode.All, 1);
        Assert.That((State(Red), AnimationHandler(Red).aniDeath!.On, AnimationHandler(Red).anim!.IsPlaying("idle")),
            Is.EqualTo((ActorState.DEATH, true, false)));
    }

    [TestCase("hero", true)]
    [TestCase("mob", false)]
    public void Pillar_is_destroyed_by_monsters_but_not_by_heroes(string tag, bool stands)
    {
        var pillar = new SceneObject("Pillar");
        pillar.Transform.Position = Blue.Transform.Position;
        pillar.Add<Collider>().Trigger = true;
        pillar.Add<DestructionObjectHandler>();
        Blue.Tag = tag;
        Seconds(0.2f);
        // The pillar counts as standing only if it still exists and its collider is on, so either
        // kind of removal passes as destruction.
        Assert.That(pillar != null && pillar.Get<Collider>()!.Enabled, Is.EqualTo(stands));
    }

    [Test]
    public void Unit_chooses_no_action_while_something_holds_it()
    {
        var mind = Blue.Get<StageAIHandler>()!;
        AnimationHandler(Blue).playIdleBattle();
        // All holds must be off at first, since each one is tested alone.
        mind.isPause = false;
        (string What, Action<bool> Hold)[] holds =
        [
            ("pause", isOn => mind.isPause = isOn),
            ("fight that hasn't begun", isOn => mind.isAIStart = !isOn),
            ("attack", isOn => mind.extensionAI.isAIRoutine = isOn),
            ("body of which it is a part", isOn => mind.isSuperMonsterPart = isOn),
            ("stun", isOn => Hold(Unit.BUFF_KIND.BUFF_STUN, isOn)),
            ("sleep", isOn => Hold(Unit.BUFF_KIND.BUFF_SLEEP, isOn)),
        ];
        // The check before each hold also proves that the previous one was released completely.
        foreach (var (what, hold) in holds)
        {
            Assert.That(mind.canUpdateAI(), $"before: {what}");
            hold(true);
            Assert.That(mind.canUpdateAI(), Is.False, what);
            hold(false);
        }
        // This comes last because nothing in the test takes it back.
        mind.setHeroEnd();
        Assert.That(mind.canUpdateAI(), Is.False, "the fight is over for it");

        void Hold(Unit.BUFF_KIND kind, bool isOn)
        {
            if (isOn) Give(Blue, Row(kind));
            else Buffs(Blue).removeAllBuff(false);
        }
    }
}
