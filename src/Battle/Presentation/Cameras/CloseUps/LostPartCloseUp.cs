namespace Fablemarch.Battle;

/// <summary>
/// Moves the camera to the place at which a super monster has lost a part. Ends early if something else needs the
/// camera: the end of the battle, a chain attack, another close-up, or the player who fixes it.
/// </summary>
/// <param name="piece">Piece of the monster's figure that shows the part. Null if there is none.</param>
sealed class LostPartCloseUp(CameraCloseUps closeUps, SceneObject core, string? piece) : CloseUp(closeUps)
{
    bool MustEnd => Rig.isFix || BattleContext.IsOver || BattleContext.Clock.isChain || CloseUps.IsBossOnView;

    public IEnumerator<Wait> Play()
    {
        const float FlightSeconds = 0.4f, StaySeconds = 1;
        if (!CloseUps.Loop.View.HasWindow) yield break;
        var part = FindPart();
        yield return Wait.Frame; // Only then is it known whether the battle is over.
        if (MustEnd) yield break;
        using var hold = Rig.Hold();
        var (start, view) = (Rig.View, FindView(part));
        for (float passed = 0; passed < FlightSeconds && !MustEnd;)
        {
            passed += Clock.RealDelta;
            Rig.View = CameraView.Lerp(start, view, Ease.Soft.At(MathF.Min(1, passed / FlightSeconds)));
            yield return Wait.Frame;
        }
        for (float passed = 0; passed < StaySeconds && !MustEnd; passed += Clock.RealDelta) yield return Wait.Frame;
    }

    /// <summary>Returns the middle of the part and its half height, in the world.</summary>
    (Vector3 Middle, float Half) FindPart()
    {
        if (piece == null || core.Get<Figure>() is not { } figure) return (core.Transform.Position, 0);
        var (middle, lowest) = figure.MeasurePiece(piece);
        return (middle, middle.Y - lowest);
    }

    /// <summary>
    /// Returns a view from near that shows the part until it lies on the ground, the monster's head, and all heroes.
    /// </summary>
    CameraView FindView((Vector3 Middle, float Half) part)
    {
        const float Nearer = 8; // Largest distance in metres by which the camera approaches.
        var middle = part.Middle - Rig.Transform.Position;
        var size = new VisualSize(part.Half, part.Half * 2);
        var finder = Rig.CreateFraming(Rig.View.FieldOfView);
        finder.Add(middle - new Vector3(0, part.Half, 0), size);
        finder.Add((middle + BrokenPart.FindWay(part.Middle, core.Transform.Position)) with { Y = 0 }, size);
        finder.Add(GetTopOfHead(core) - Rig.Transform.Position, default);
        using var heroes = CloseUps.Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        foreach (var hero in heroes) Rig.Show(ref finder, hero);
        return Rig.View with
        {
            Position = finder.Nearest(Rig.View.Position + Rig.ViewForward * Nearer, isCentred: true),
        };
    }
}
