/*
 * Checks battle effects from their creation by FxEffectUtil to their return to the pool. Small
 * templates are read from text, units get a chest node for effects to hang on, and Seconds lets
 * the game's time pass between the checks. Shots carry the spark as their hit effect, so a hit can
 * be counted by the children of the struck unit's chest. The last test follows a paper figure that
 * stands up and lies down by itself.
 */
namespace Fablemarch.Game.Tests;

public sealed class BattleEffectTests : GameBed
{
    /// <summary>
    /// Inactive template from which the effects are made. It is read again before each test,
    /// because some tests change its FxEffect.
    /// </summary>
    SceneObject spark = null!;

    [SetUp]
    public void Prepare() =>
        spark = Loop.Templates.Read(
            "<object name='Spark' active='no' at='0 0.5 0'><FxEffect _node='ModelChest' _totalTime='1'/><BurstEffect length='0.3'/></object>");

    /// <summary>
    /// The effect's ModelChest leads to the object Chest, the third entry of the node list. A spark
    /// on a unit is therefore at a height of 1 for the chest plus 0.5 of its own.
    /// </summary>
    SceneObject NewUnit(Vector3 place)
    {
        var unit = Loop.Templates.Read(
            "<object name='Unit'><Collider radius='0.3'/><ActorNode _nodeList='Head; Head; Chest'/><object name='Head' at='0 2 0'/><object name='Chest' at='0 1 0'/></object>")
            .Copy();
        unit.Transform.Position = place;
        return unit;
    }

    /// <summary>Number of effects that were shown on a unit.</summary>
    static int Hits(SceneObject unit) => unit.Find("Chest")!.Children.Count;

    [Test]
    public void Effect_follows_its_node_until_its_time_is_over()
    {
        var unit = NewUnit(new(3, 0, 0));
        var effect = FxEffectUtil.MakeFxEffectAtActorNode(spark, unit, EffectLayerManager.LAYER.default_effect, 1)!;
        unit.Transform.Position = new(4, 0, 0);
        // The burst of 0.3 seconds is long over, but the total time of 1 second decides when the
        // effect is returned. After 1.1 seconds it is inactive, and the next request gets the same
        // object again.
        Seconds(0.9f);
        Assert.That((effect.Transform.Position, effect.Active), Is.EqualTo((new Vector3(4, 1.5f, 0), true)),
            "the effect is no longer visible, but not yet in the pool");
        Seconds(0.2f);
        Assert.That(
            (effect.Active,
                FxEffectUtil.MakeFxEffectAtActorNode(spark, unit, EffectLayerManager.LAYER.default_effect,
                    1) == effect), Is.EqualTo((false, true)));
        // A target without an ActorNode has no place for the effect, so none is made.
        Assert.That(
            FxEffectUtil.MakeFxEffectAtActorNode(spark, new SceneObject("Bare"),
                EffectLayerManager.LAYER.default_effect, 1), Is.Null);
        ObjectPool.Instance.isPooling = false;
        Assert.That(FxEffectUtil.MakeFxEffectAtActorNode(spark, unit, EffectLayerManager.LAYER.default_effect, 1),
            Is.Null);
    }

    [Test]
    public void Following_effect_stays_on_the_ground_and_ends_with_its_node()
    {
        var unit = NewUnit(new(3, 0, 0));
        // As a dummy the effect ignores the height of the chest and its own offset, and it stays
        // level although the unit is pitched by 30 degrees.
        spark.Get<FxEffect>()!.SetAsDummy = true;
        var effect = FxEffectUtil.MakeFxEffectAtActorNode(spark, unit, EffectLayerManager.LAYER.default_effect, 1)!;
        unit.Transform.Euler = new(30, 90, 0);
        Seconds(FrameTime);
        Assert.That((effect.Transform.Position.Y, effect.Transform.Euler.X), Is.EqualTo((0, 0)).Within(0.001));
    }

    /// <summary>
    /// Copies are spread in pairs of 45 and 90 degrees to both sides, where 315 stands for -45. An
    /// odd number adds one straight ahead. Six copies are no longer spread and all point forward.
    /// </summary>
    [TestCase(1, 0)]
    [TestCase(2, 45, 315)]
    [TestCase(3, 0, 45, 315)]
    [TestCase(4, 45, 90, 315, 270)]
    [TestCase(5, 0, 45, 90, 315, 270)]
    [TestCase(6, 0, 0, 0, 0, 0, 0)]
    public void Copies_of_an_effect_fan_out(int count, params int[] angles)
    {
        var copies = FxEffectUtil.MakeFxEffectAtActorNodeCount(spark, NewUnit(default), count)!;
        Assert.That(copies.Select(copy => MathF.Round(copy.Transform.LocalEuler.Y)), Is.EqualTo(angles));
    }

    [Test]
    public void Shot_hits_once_when_it_arrives()
    {
        var target = NewUnit(new(5, 0, 0));
        var template = Shot("<FxThrow/>");
        var shot = FxEffectUtil.MakeThrowFxEffect(template, new SceneObject("Bare"), target, false, 0, 0, false)!;
        // The checks take place 0.75, 0.9 and 1.05 seconds after the throw: in full flight, while
        // fading and after the arrival. The hit must not be counted before the last one.
        Seconds(0.75f);
        Assert.That((shot.Get<BoltEffect>()!.Opacity, Hits(target)), Is.EqualTo((1, 0)));
        Seconds(0.15f);
        Assert.That(shot.Get<BoltEffect>()!.Opacity, Is.EqualTo(0.5f).Within(0.2),
            "a shot that misses fades at its end");
        Seconds(0.15f);
        Assert.That((shot.Active, Hits(target)), Is.EqualTo((false, 1)));
    }

    [TestCase("yes", 3)]
    [TestCase("no", 1)]
    public void Shot_passes_through_all_targets_or_ends_at_the_first(string through, int struck)
    {
        var thrower = new SceneObject("Thrower");
        // The targets stand in a row along the x axis, so the thrower has to face that way. The
        // distance of 4 reaches beyond the last one at 3.
        thrower.Transform.Face(Vector3.UnitX);
        SceneObject[] targets = [NewUnit(new(1, 0, 0)), NewUnit(new(2, 0, 0)), NewUnit(new(3, 0, 0))];
        var template = Shot(
            $"<FxThrowNTarget isPenetration='{through}' distance='4' maintainTime='0.2'/><Collider trigger='yes' radius='0.2'/>");
        var shots = new HashSet<SceneObject>();
        // The second round gets the shot back from the pool. It must strike the same targets
        // again, so it may not remember whom it has hit in the first.
        for (int round = 1; round <= 2; round++)
        {
            shots.Add(FxEffectUtil.MakeThrowNTarget(template, thrower, targets, true, 0, 0, false)!);
            Seconds(1.2f);
            Assert.That(targets.Sum(Hits), Is.EqualTo(struck * round));
        }
        Assert.That(shots, Has.Count.EqualTo(1), "the shot was reused");
    }

    [Test]
    public void Paper_figure_pops_up_and_lies_down_again()
    {
        var thing = new SceneObject("Thing");
        var figure = thing.Add<Figure>();
        // The paper is inactive at first, so that its Thing is already set when it is activated.
        var paper = new SceneObject("Paper") { Active = false }.Add<PopUpPaper>();
        thing.SetParent(paper.Object);
        paper.Thing = thing;
        paper.Object.Active = true;
        var seen = new List<(float Angle, bool IsThere)>();
        float leastOpacity = 1;
        for (int i = 0; i < 4; i++)
        {
            // Samples are taken at 0, 0.3, 0.6 and 0.9 seconds: lying, upright, upright and gone.
            // The remainder makes a full turn of 360 count as 0.
            seen.Add((MathF.Round(thing.Transform.LocalEuler.X) % 360, thing.Active));
            leastOpacity = MathF.Min(leastOpacity, figure.Opacity);
            Seconds(0.3f);
        }
        Assert.That(seen.Select(one => one.IsThere), Is.EqualTo(new[] { true, true, true, false }));
        Assert.That((seen[0].Angle is 270 or -90, seen[1].Angle, seen[2].Angle), Is.EqualTo((true, 0f, 0f)));
        Assert.That(leastOpacity, Is.LessThan(0.5f), "fighters behind it stay visible");
    }

    SceneObject Shot(string parts)
    {
        var shot = Loop.Templates.Read(
            $"<object name='Shot' active='no'><FxEffect _totalTime='0'/>{parts}<BoltEffect length='0'/></object>");
        // This also finds an FxThrowNTarget, so both kinds of shot get their hit effect here.
        var kind = shot.Get<FxThrow>()!;
        kind.hitEffect = spark;
        // With a total time of 0 the sparks stay on the chest and Hits can add them up over
        // several rounds. After 1 second they would return to the pool and be used again for the
        // second round.
        spark.Get<FxEffect>()!._totalTime = 0;
        return shot;
    }
}
