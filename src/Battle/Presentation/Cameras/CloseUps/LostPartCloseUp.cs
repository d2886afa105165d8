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

    /// <summary>Returns a view from near that shows the part and the monster's head below the title bar.</summary>
    CameraView FindView((Vector3 Middle, float Half) part)
    {
        const float BelowTitle = 0.66f; // Highest place (0: middle, 1: upper edge).
        const float Aside = 3.5f; // Metres by which the part flies to the side until it lands.
        var place = core.Transform.Position - Rig.Transform.Position;
        float x = Math.Clamp(place.X, Rig.minHeroCameraX, Rig.maxHeroCameraX);
        float z = Math.Clamp(place.Z, Rig.minHeroCameraZ, Rig.maxHeroCameraZ);
        float fieldOfView = Rig.minHeroCameraFov / 2;
        var finder = Rig.CreateFraming(fieldOfView, above: BelowTitle);
        var foot = part.Middle - new Vector3(0, part.Half, 0) - Rig.Transform.Position;
        var way = new Vector3(foot.X < place.X ? -Aside : Aside, 0, 0);
        finder.Add(foot, new(part.Half, part.Half * 2));
        finder.Add(foot + way, new(part.Half, part.Half * 2));
        finder.Add(GetTopOfHead(core) - Rig.Transform.Position, default);
        return new(finder.Nearest(Rig.Aim(x, x, z, z, out _)), fieldOfView);
    }
}
