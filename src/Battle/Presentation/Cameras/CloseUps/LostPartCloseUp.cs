namespace Fablemarch.Battle;

/// <summary>
/// Moves the camera to a super monster that has lost a part. If this ends the battle, the camera stays there.
/// </summary>
sealed class LostPartCloseUp(CameraCloseUps closeUps, SceneObject core) : CloseUp(closeUps)
{
    public IEnumerator<Wait> Play()
    {
        if (Rig.isFix) yield break;
        using var hold = Rig.Hold();
        var start = Rig.View;
        var view = FindView();
        for (float t = 0; t < 1;)
        {
            const float Slowest = 0.1f;
            t += Clock.RealDelta * 10 * MathF.Max(MathF.Sin(t * MathF.PI / 2), Slowest);
            Rig.View = CameraView.Lerp(start, view, MathF.Min(1, t));
            yield return Wait.Frame;
        }
        yield return Wait.RealSeconds(0.2f);
    }

    CameraView FindView()
    {
        var place = core.Transform.Position - Rig.Transform.Position;
        float x = Math.Clamp(place.X, Rig.minHeroCameraX, Rig.maxHeroCameraX);
        float z = Math.Clamp(place.Z, Rig.minHeroCameraZ, Rig.maxHeroCameraZ);
        return new(Rig.Aim(x, x, z, z, out _), Rig.minHeroCameraFov / 2);
    }
}
