/*
 * Checks that the battle's picture is changed so that units stay visible, while their places on
 * the field stay as they were. Each test places units by id, side and ground coordinates, lets
 * time run with Seconds and then reads what the picture made of it: opacity, pose offset, outline,
 * depth bias or effects. The tests never call the presentation themselves; it acts as the loop
 * advances, so a check needs some time to pass first.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Nobody of the player's gets lost in the picture, and the battle knows nothing of it.</summary>
public sealed class OcclusionFaderTests : BattleBed
{
    const int Joan = 3, Yeti = 7, Hrym = 5004, MouseKing = 9004;

    [SetUp]
    public void Watch() => Loop.View.HasWindow = true;

    [Test]
    public void One_looks_through_a_giant_while_he_stands_before_a_hero()
    {
        // Both stand at x 12, the hero at depth 10 and the giant at 7; the lower depth is the one
        // nearer to the viewer.
        Place(Joan, isBlue: true, 12, 10);
        var monster = Place(Hrym, isBlue: false, 12, 7);
        var figure = monster.Get<Figure>()!;
        Seconds(1);
        Assert.That(figure.Opacity, Is.LessThan(0.7f));
        monster.Transform.Position = new(4, 0, 7);
        Seconds(1);
        Assert.That(figure.Opacity, Is.EqualTo(1));
        // He has to fade once more, or the last check would only find the opacity of 1 that he had
        // already.
        monster.Transform.Position = new(12, 0, 7);
        Seconds(1);
        monster.Active = false; // Whoever leaves is whole when he comes back.
        Seconds(1);
        Assert.That(figure.Opacity, Is.EqualTo(1));
    }

    [Test]
    public void A_giant_s_fall_is_seen()
    {
        Place(Joan, isBlue: true, 12, 10);
        var monster = Place(Hrym, isBlue: false, 12, 7);
        // The living giant is seen through by now, as in the test above, so an opacity of 1 at the
        // end shows that dying takes the fading back.
        Seconds(1);
        monster.Get<StageUnitStatus>()!.SetHP(0);
        monster.Get<StageAnimationHandler>()!.checkDie(null);
        Seconds(0.3f);
        Assert.That((monster.ActiveInScene, monster.Get<Figure>()!.Opacity), Is.EqualTo((true, 1f)));
    }

    [Test]
    public void Who_stand_behind_each_other_are_shown_side_by_side_with_their_gauges()
    {
        SceneObject front = Place(Joan, isBlue: true, 12, 7), back = Place(Yeti, isBlue: false, 12, 8), far = Place(Joan, isBlue: false, 18, 7);
        Seconds(1.5f);
        float Shown(SceneObject unit) => unit.Get<Figure>()!.PoseOffset.Shift.X;
        Assert.That(MathF.Abs(Shown(front) - Shown(back)), Is.GreaterThan(0.5f));
        Assert.That(MathF.Abs(BattleContext.Camera.OverHead(front).X - BattleContext.Camera.OverHead(back).X), Is.GreaterThan(20));
        // The third unit is 6 away and gets no shift. The pair keeps x 12 on the field, so only
        // the drawn figures have moved apart.
        Assert.That((Shown(far), front.Transform.Position.X, back.Transform.Position.X), Is.EqualTo((0f, 12f, 12f)));
    }

    [Test]
    public void Who_unfolds_where_another_stands_takes_nobody_out_of_the_picture()
    {
        SceneObject caller = Place(Joan, isBlue: true, 12, 7), called = Place(Yeti, isBlue: true, 12, 7);
        // With the same place and no size, a division by distance or scale would give NaN or
        // infinity; IsFinite catches both.
        called.Transform.LocalScale = Vector3.Zero;
        Seconds(0.2f);
        called.Transform.LocalScale = Vector3.One;
        Seconds(1);
        Assert.That((float.IsFinite(caller.Get<Figure>()!.PoseOffset.Shift.X), float.IsFinite(BattleContext.Camera.OverHead(called).X)), Is.EqualTo((true, true)));
    }

    [Test]
    public void Sides_are_told_by_their_ink_and_a_small_boss_is_not_hidden_by_a_knot()
    {
        // The first two share an id and differ in side, so only the side can make their inks
        // differ.
        Figure own = Place(Joan, isBlue: true, 12, 7).Get<Figure>()!, foe = Place(Joan, isBlue: false, 14, 7).Get<Figure>()!,
            king = Place(MouseKing, isBlue: false, 13, 8).Get<Figure>()!, monster = Place(Hrym, isBlue: false, 16, 8).Get<Figure>()!;
        Seconds(0.1f);
        Assert.That((own.OutlineColor.A, foe.OutlineColor.A, foe.OutlineColor == own.OutlineColor, king.OutlineColor == foe.OutlineColor),
            Is.EqualTo(((byte)255, (byte)255, false, true)));
        Assert.That((king.DepthBias > 0, foe.DepthBias, monster.DepthBias), Is.EqualTo((true, 0f, 0f)));
    }

    [Test]
    public void A_blow_shows_from_whom_it_comes()
    {
        // The target stands 1.5 to the right of the striker, which is why the lean must be
        // positive.
        SceneObject striker = Place(Joan, isBlue: true, 12, 7), target = Place(Yeti, isBlue: false, 13.5f, 7);
        Seconds(1);
        Command.send(target, Command.Type.commandDoDamageEvent, new DamageCommand(CommandName.IdOf(striker), 5));
        Seconds(0.1f);
        Assert.That(Strokes().Select(stroke => stroke.Target), Is.EqualTo(new[] { target }));
        Assert.That(striker.Get<Figure>()!.PoseOffset.Lean.X, Is.Positive, "he leans into it");
        Seconds(0.5f);
        Assert.That((Strokes().Count, striker.Get<Figure>()!.PoseOffset.Lean), Is.EqualTo((0, Vector2.Zero)));

        List<AttackLineEffect> Strokes() => [.. Loop.View.Effects.ToArray().OfType<AttackLineEffect>()];
    }
}
