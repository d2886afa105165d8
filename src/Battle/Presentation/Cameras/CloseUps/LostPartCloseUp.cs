namespace Fablemarch.Battle;

/// <summary>
/// Moves the camera to a super monster that has lost a part. If the battle is over, the close-up of its end continues
/// instead.
/// </summary>
sealed class LostPartCloseUp(CameraCloseUps closeUps, SceneObject core) : CloseUp(closeUps)
{
    public IEnumerator<Wait> Play()
    {
        const float FlightSeconds = 0.3f, StaySeconds = 0.2f;
        if (Rig.isFix) yield break;
        yield return Wait.Frame; // Only then is it known whether the battle is over.
        if (BattleContext.IsOver) yield break;
        using var hold = Rig.Hold();
        var start = Rig.View;
        var view = FindView();
        for (float passed = 0; passed < FlightSeconds && !BattleContext.IsOver;)
        {
            passed += Clock.RealDelta;
            Rig.View = CameraView.Lerp(start, view, Ease.Soft.At(MathF.Min(1, passed / FlightSeconds)));
            yield return Wait.Frame;
        }
        for (float passed = 0; passed < StaySeconds && !BattleContext.IsOver; passed += Clock.RealDelta)
            yield return Wait.Frame;
    }

    CameraView FindView()
    {
        var place = core.Transform.Position - Rig.Transform.Position;
        float x = Math.Clamp(place.X, Rig.minHeroCameraX, Rig.maxHeroCameraX);
        float z = Math.Clamp(place.Z, Rig.minHeroCameraZ, Rig.maxHeroCameraZ);
        return new(Rig.Aim(x, x, z, z, out _), Rig.minHeroCameraFov / 2);
    }
}
