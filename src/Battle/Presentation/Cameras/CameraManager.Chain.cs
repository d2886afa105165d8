namespace Fablemarch.Battle;

// Zoom of the main camera for chain attacks without film.
public partial class CameraManager
{
    bool isZoomingIn, isZoomingOut;
    float zoomTime; // Real seconds since the zoom has begun. Seconds of game time while the camera returns.
    CameraView zoomStart, chainAttackView;

    /// <summary>Field of view during a chain attack, for a target of normal size.</summary>
    protected float defaultChainAttackScale { get; set; } = 8;

    protected float chainCenterHeroCameraX { get; set; } = 8;

    protected float chainCenterHeroCameraZ { get; set; } = 8;

    /// <summary>
    /// Zooms in on the target of a chain attack and back. Each direction takes half a second of real time.
    /// </summary>
    public void playCameraZoomInForChainAttack(SceneObject target)
    {
        chainAttackView = FindChainAttackView(target);
        StartZoom(isIn: true, isOut: false);
    }

    public void playCameraZoomOutForChainAttack() => StartZoom(isIn: false, isOut: true);

    public void stopCameraZoomOutForChainAttack() => StartZoom(isIn: false, isOut: false);

    CameraView FindChainAttackView(SceneObject target)
    {
        // The normal field of view would show only a small part of a colossal.
        if (StageAnimationHandler.IsSuperMonster(target))
        {
            var (place, fieldOfView) = CloseUps.FindView(target);
            return new(place with { Y = defaultCameraPos.Y }, fieldOfView);
        }
        var way = target.Transform.Position - Transform.Position;
        var offset = new Vector3(way.X - chainCenterHeroCameraX, 0, way.Z - chainCenterHeroCameraZ);
        return new(defaultCameraPos + offset, defaultChainAttackScale * target.Transform.LocalScale.X);
    }

    void StartZoom(bool isIn, bool isOut)
    {
        isZoomingIn = isIn;
        isZoomingOut = isOut;
        zoomTime = 0;
        zoomStart = View;
    }

    /// <summary>
    /// Moves the camera one frame towards a position and field of view, or continues the zoom of a chain attack.
    /// </summary>
    /// <param name="position">Relative to the rig.</param>
    /// <param name="step">Share of the way, see <see cref="Glide"/>. Doesn't count for the zoom.</param>
    protected void updateLerpMainCamera(Vector3 position, float fieldOfView, float step = 0.1f)
    {
        float turn = 0.1f;
        if (isZoomingIn)
        {
            zoomTime += Clock.RealDelta;
            float share = Math.Clamp(1 - MathF.Pow(2 * zoomTime - 1, 6), 0, 1);
            View = CameraView.Lerp(zoomStart, chainAttackView, share);
        }
        else if (isZoomingOut)
        {
            zoomTime += Clock.Delta;
            View = CameraView.Lerp(zoomStart, new(position, fieldOfView), MathF.Min(1, 2 * zoomTime));
            turn = 0.05f;
        }
        else View = Calm(CameraView.Lerp(View, new(position, fieldOfView), Glide(step)));
        mainCamera.Transform.Rotation = Quaternion.Slerp(mainCamera.Transform.Rotation, defaultCameraRot, Glide(turn));
    }
}
