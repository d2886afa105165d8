namespace Fablemarch.Game;

// Ways of the main camera that leave the fight for a while.
public partial class CameraManager
{
    CameraHold? listening;

    /// <summary>From so far away the story looks at who speaks.</summary>
    protected float zoomInDistance { get; set; } = 25.8f;

    protected float zoomInCameraFov { get; set; } = 16;

    /// <summary>Goes to somebody who speaks, and stays there until <see cref="updateMainCameraZoomOut"/>.</summary>
    public IEnumerator<Wait> updateMainCameraZoomIn(SceneObject unit)
    {
        listening ??= Hold();
        RememberPose();
        for (float time = 0; time < 1 && unit != null; time += Clock.Delta)
        {
            Approach(unit.Transform.Position - Transform.Position - mainCamera.Transform.Forward * zoomInDistance, zoomInCameraFov, time);
            yield return Wait.Frame;
        }
    }

    public IEnumerator<Wait> updateMainCameraZoomOut()
    {
        for (float time = 0; time < 1; time += Clock.Delta)
        {
            Approach(ZoomStartPos, ZoomStartFieldOfView, time);
            yield return Wait.Frame;
        }
        listening?.Dispose();
        listening = null;
    }

    /// <summary>Shows where a giant has lost a part; after the last one the camera rests there.</summary>
    public void StartPartsDieCameraAnimation(SceneObject core) => Start(Moments.PlayPartsDieCameraAnimation(core));

    internal void Stand(Vector3 place, float fieldOfView) => (mainCamera.Transform.LocalPosition, mainCamera.FieldOfView) = (place, fieldOfView);

    /// <summary>A glide is always late: of whom it must not lose, the camera sees all at once.</summary>
    internal void CatchUp(in Viewfinder finder) =>
        Approach(finder.Nearest(mainCamera.Transform.LocalPosition), mainCamera.FieldOfView, Glide(0.3f));

    internal void Approach(Vector3 place, float fieldOfView, float share) =>
        Stand(Vector3.Lerp(mainCamera.Transform.LocalPosition, place, share), float.Lerp(mainCamera.FieldOfView, fieldOfView, share));
}
