/*
 * Tests the offsets that a hit, the start of a skill, low health and a fall add to a unit's
 * figure, and the line drawn from an attacker to its target. The window is opened before each
 * test. Most checks trigger a reaction and then call Peak, which itself lets a second of the
 * battle pass and returns the strongest value of each part of the posture. A second reading
 * therefore needs a new hit.
 */
using static Fablemarch.Battle.HitStrength;

namespace Fablemarch.Game.Tests;

/// <summary>How a unit's figure moves in a fight while the unit itself stays where it is.</summary>
public sealed class ReactionPoseTests : CombatBed
{
    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    static Figure Figure(SceneObject unit) => unit.Get<Figure>()!;

    /// <summary>Largest values of a unit's posture in one second: distance, lean, stretch, bend and pause.</summary>
    float[] Peak(SceneObject unit)
    {
        // The spread runs the query at once, so the loop has advanced by 120 steps before the
        // first maximum is looked for.
        PoseOffset[] seen = [.. Enumerable.Range(0, 120)
            .Select(_ => { Loop.Advance(1 / 120f); return Figure(unit).PoseOffset; })];
        return [Peak(pose => pose.Shift.X), Peak(pose => pose.Lean.X), Peak(pose => pose.Stretch),
            Peak(pose => pose.Bend), Peak(pose => pose.Late)];

        // Compares without the sign but returns the value with it: of 0.1 and -0.35 it gives
        // -0.35.
        float Peak(Func<PoseOffset, float> value) => seen.Select(value).MaxBy(MathF.Abs);
    }

    [TestCase(Plain, 0.2f, 0.05f)]
    [TestCase(Heavy, 0.36f, 0.1f)]
    [TestCase(Decisive, 0.46f, 0.13f)]
    public void Hit_pushes_the_target_and_stops_both_for_a_moment(HitStrength strength, float push,
        float stop)
    {
        ReactionPose.ReactToHit(Blue, Red, strength);
        // A figure larger than 1 is pushed less, a smaller one not more. A plain hit on size 1
        // gives a push of 0.2, a lean of 0.14, a stretch of -0.07 and a bend of -16.
        float far = push / MathF.Max(1, Figure(Red).Size);
        Assert.That(Peak(Red), Is.EqualTo(new[] { far, far * 0.7f, far * -0.35f, far * -80, stop }).Within(15).Percent);
        Assert.That(Figure(Red).PoseOffset, Is.EqualTo(new PoseOffset()), "the figure is back in its place");
        // The first reaction is over after the second that Peak has taken, so the attacker needs a
        // hit of its own.
        ReactionPose.ReactToHit(Blue, Red, strength);
        Assert.That(Peak(Blue), Is.EqualTo(new[] { 0.32f, 0.22f, 0, 0, stop }).Within(0.02f));
    }

    /// <summary>
    /// An empty array means that no line may be drawn: a plain hit has one at distance 2 but none
    /// at 4, where a heavy hit still has.
    /// </summary>
    [TestCase(Plain, 2, new[] { 0.7f })]
    [TestCase(Plain, 4, new float[0])]
    [TestCase(Heavy, 4, new[] { 1.4f })]
    public void Line_from_the_attacker_to_its_target_is_thicker_for_skills_and_missing_for_distant_normal_attacks(
        HitStrength strength, float distance, float[] sizes)
    {
        Blue.Transform.Position = Red.Transform.Position - new Vector3(distance, 0, 0);
        ReactionPose.ReactToHit(Blue, Red, strength);
        var lines = new List<AttackLineEffect>();
        Loop.Scenes.Root.CollectBelow(lines);
        Assert.That(lines.Select(line => (line.Target, line.Size)), Is.EqualTo(sizes.Select(size => (Red, size))));
    }

    [Test]
    public void Distant_attacker_is_drawn_at_its_real_position()
    {
        Blue.Transform.Position = new(6, 0, 7);
        ReactionPose.ReactToHit(Blue, Red, Heavy);
        Assert.That(Peak(Blue), Is.All.Zero);
    }

    [Test]
    public void Unit_breathes_in_before_a_skill()
    {
        Blue.Get<ReactionPose>()!.ShowSkillStart();
        Assert.That(Peak(Blue), Is.EqualTo(new[] { 0, 0, 0.1f, -12, 0 }).Within(0.1f));
    }

    [Test]
    public void Unit_with_little_health_stoops_until_it_is_healed()
    {
        var status = Blue.Get<StageUnitStatus>()!;
        // The limit lies between 29 and 31 percent. Full health comes last, to show that the
        // figure rises again.
        foreach (var (percent, bend) in (ReadOnlySpan<(int, float)>)[(31, 0), (29, 30), (100, 0)])
        {
            status.SetHP(status.GetBaseHP() * percent / 100);
            Seconds(0.6f);
            Assert.That(Figure(Blue).PoseOffset.Bend, Is.EqualTo(bend).Within(0.01f), $"at {percent} %");
        }
    }

    [Test]
    public void Large_unit_nods_when_it_is_hit_but_not_at_each_hit()
    {
        Figure(Red).Size = 2;
        ReactionPose.ReactToHit(Blue, Red, Plain);
        // The fourth value of Peak is the bend.
        float first = Peak(Red)[3];
        ReactionPose.ReactToHit(Blue, Red, Plain);
        // The first hit bends the figure the other way, by 13. The second gives the usual bend for
        // size 2: 0.2 / 2 * -80 = -8. Both deviations together must stay below 2.
        Assert.That((first, Peak(Red)[3]),
            Is.EqualTo((13f, -8f))
                .Using<(float, float)>((a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 2));
    }

    [Test]
    public void Labels_follow_the_head_of_a_unit_that_falls()
    {
        Vector3 Top() => Red.Get<ReactionPose>()!.Top;
        Seconds(0.5f);
        Assert.That(Top().Y, Is.EqualTo(VisualSize.Of(Red).Height).Within(10).Percent);
        KnockDown(Red, Blue);
        Seconds(0.8f);
        // Made relative to the unit, as Top is, so that the two can be compared.
        var head = Figure(Red).TopOfHead - Red.Transform.Position;
        Assert.That(Vector2.Distance(Top().OnGround(), head.OnGround()), Is.LessThan(0.1f));
        Assert.That(Top().Y, Is.EqualTo(0.45f * VisualSize.Of(Red).Height).Within(10).Percent);
    }

    [Test]
    public void Figure_turns_to_the_side_that_its_unit_faces()
    {
        Seconds(0.5f);
        Assert.That(Figure(Red).Side, Is.EqualTo(-1));
        Blue.Transform.LocalEuler = new(0, 10, 0);
        Seconds(0.5f);
        Assert.That(Figure(Blue).Side, Is.EqualTo(1), "a unit that faces the camera doesn't turn its figure");
        Blue.Transform.LocalEuler = new(0, 270, 0);
        Seconds(0.5f);
        Assert.That(Figure(Blue).Side, Is.EqualTo(-1));
    }
}
