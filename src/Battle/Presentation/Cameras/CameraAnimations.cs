namespace Fablemarch.Battle;

/// <summary>
/// Plays recorded camera movements with a separate camera, the skill camera. The main camera is hidden meanwhile.
/// </summary>
public sealed class CameraAnimations : CameraFeature
{
    // Seconds in which the camera returns to its usual position after the opening movement.
    const float BlendTime = 0.5f;
    const float ClipFrame = 1 / 30f; // Seconds until the first frame of a clip has been applied.

    ClipPlayer player = null!;

    /// <summary>Whether a recorded camera movement is running. The camera doesn't follow the fight meanwhile.</summary>
    public bool IsFlying { get; private set; }

    /// <summary>
    /// Camera movement at the start of the battle. Without one, the battle starts at the default position.
    /// </summary>
    public Clip? Opening { get; private set; }

    public void LoadOpening(string name) =>
        Opening = Resources.Load<Clip>($"clips/cameras/BattleCameraAnimation_{name}");

    /// <summary>
    /// Plays a recorded camera movement. The main camera stays hidden until a camera mode is requested.
    /// </summary>
    public IEnumerator<Wait> playCameraAnimation(Clip? clip)
    {
        if (clip == null)
        {
            StandAtDefault();
            yield break;
        }
        yield return PlayClip(clip);
        IsFlying = false;
    }

    /// <summary>
    /// Plays a recorded camera movement, from whose end the main camera continues. With <paramref name="isBlending"/>,
    /// it then moves to the default position.
    /// </summary>
    public IEnumerator<Wait> blendingCameraAnimation(Clip? clip, bool isBlending)
    {
        if (clip == null)
        {
            StandAtDefault();
            yield break;
        }
        yield return PlayClip(clip);
        ContinueWithMainCamera();
        if (isBlending) yield return Wait.For(Blend());
        IsFlying = false;
    }

    public IEnumerator<Wait> playBlendingToDefault()
    {
        IsFlying = true;
        ContinueWithMainCamera();
        yield return Wait.For(Blend());
        IsFlying = false;
    }

    /// <summary>
    /// Plays a recorded camera movement, relative to the position and direction of an actor, in real time.
    /// </summary>
    [FixedName] public void playCameraAniClipForActor(Clip clip, Vector3 position, Quaternion rotation)
    {
        var stand = player.Object.Parent!.Transform;
        PlaceClip();
        (stand.Position, stand.Rotation) = (position, rotation);
        IsFlying = true;
        player.Add(clip);
        player[clip.Name]!.Speed = 1 / Clock.Scale;
        player.Play(clip.Name, StopMode.All);
    }

    [FixedName] public void stopCameraAniClipForActor()
    {
        if (player.PlayingOn(0) is { } playing) player.Remove(playing.Name);
        player.Stop();
    }

    /// <summary>
    /// Moves the main camera to the first position of the opening movement, where it waits for the next clip.
    /// </summary>
    public IEnumerator<Wait> SetCameraAnimationFirstFrame()
    {
        if (Opening is not { } clip) yield break;
        PlaceClip();
        if (!player.Has(clip.Name)) player.Add(clip);
        player.Play(clip.Name, StopMode.All);
        yield return Wait.Seconds(ClipFrame);
        IsFlying = true;
        CopyPoseToMainCamera();
        player.Stop();
    }

    /// <summary>Starts a clip. Returns a wait for its length.</summary>
    Wait PlayClip(Clip clip)
    {
        PlaceClip();
        player.Add(clip);
        player.Play(clip.Name, StopMode.All);
        IsFlying = true;
        Rig.skillCamera.Object.Active = true;
        Rig.mainCamera.Object.Active = false;
        return Wait.Seconds(clip.Length);
    }

    void PlaceClip()
    {
        for (var part = Rig.skillCamera.Object; part != null && part != player.Object.Parent; part = part.Parent)
            (part.Transform.LocalPosition, part.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        var stand = player.Object.Parent!.Transform;
        (stand.Position, stand.Rotation) = (Vector3.Zero, Quaternion.Identity);
    }

    void CopyPoseToMainCamera()
    {
        Rig.mainCamera.Transform.Position = Rig.skillCamera.Transform.Position;
        Rig.mainCamera.Transform.Rotation = Rig.skillCamera.Transform.Rotation;
        Rig.mainCamera.FieldOfView = Rig.skillCamera.FieldOfView;
    }

    void ContinueWithMainCamera()
    {
        CopyPoseToMainCamera();
        Rig.ShowMainCamera();
    }

    /// <summary>Puts the main camera back to its first position.</summary>
    void StandAtDefault()
    {
        Rig.ShowMainCamera();
        Rig.mainCamera.Transform.LocalPosition = Rig.defaultCameraPos;
        Rig.mainCamera.Transform.Rotation = Rig.defaultCameraRot;
        Rig.mainCamera.FieldOfView = Rig.defaultCameraFov;
        IsFlying = false;
    }

    IEnumerator<Wait> Blend()
    {
        var eye = Rig.mainCamera.Transform;
        var place = eye.LocalPosition;
        var turn = eye.Rotation;
        var view = Rig.mainCamera.FieldOfView;
        yield return Wait.Over(BlendTime, share =>
        {
            if (Rig.cameraNotUpdate) return; // A close-up has begun, for example because a weak colossal falls already.
            share *= share * (3 - 2 * share);
            var goal = Rig.FindStart(); // In each frame, because the units already walk.
            eye.LocalPosition = Vector3.Lerp(place, goal.Position, share);
            eye.Rotation = Quaternion.Lerp(turn, Rig.defaultCameraRot, share);
            Rig.mainCamera.FieldOfView = float.Lerp(view, goal.FieldOfView, share);
        });
    }

    protected override void OnCreate() => player = Loop.Scenes.Find("CameraAni")!.Get<ClipPlayer>()!;
}
