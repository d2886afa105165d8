/*
 * Plays recorded camera clips on the skill camera and hands the picture back to the main camera.
 * PlayClip anchors and starts a clip, swaps the cameras and returns a wait for its length. The
 * coroutine that yields this wait then either leaves the main camera hidden or calls TakeOver,
 * which copies the last pose, and may Blend to the default place. isCameraAni marks this time.
 * Clips for an actor run on the same player, but the caller ends them through
 * stopCameraAniClipForActor.
 */
namespace Fablemarch.Game;

// Recorded movements: the skill camera plays them while the main camera is hidden.
public partial class CameraManager
{
    const float BlendTime = 0.5f, ClipFrame = 1 / 30f;

    /// <summary>A clip has the cameras.</summary>
    protected bool isCameraAni { get; set; }

    protected ClipPlayer cameraAnimation { get; private set; } = null!;

    /// <summary>How the battle opens; without one it begins at the default place.</summary>
    protected Clip? battleCameraAnimation { get; private set; }

    /// <summary>Where clips are anchored.</summary>
    protected Vector3 pos { get; set; }

    public bool isPlayCameraAni() => isCameraAni;

    public void playBattleCameraAnimation() => Start(playCameraAnimation(battleCameraAnimation));

    public IEnumerator<Wait> playBlendingBattleCameraAnimation(bool isBlending)
    {
        yield return Wait.For(blendingCameraAnimation(battleCameraAnimation, isBlending));
        SetCameraType();
        // A fixed camera doesn't enter the game mode here; the mode is only noted as the one
        // before.
        if (isFix) beforeCameraMode = CAMERA_MODE.CAMERA_MODE_GAME;
        else playGameCamera();
    }

    /// <summary>The main camera stays hidden until somebody asks for it.</summary>
    public IEnumerator<Wait> playCameraAnimation(Clip? clip)
    {
        if (clip == null)
        {
            StandAtDefault();
            yield break;
        }
        yield return PlayClip(clip);
        isCameraAni = false;
    }

    public IEnumerator<Wait> blendingCameraAnimation(Clip? clip, bool isBlending)
    {
        if (clip == null)
        {
            StandAtDefault();
            yield break;
        }
        yield return PlayClip(clip);
        TakeOver();
        if (isBlending) yield return Wait.For(Blend());
        isCameraAni = false;
    }

    public IEnumerator<Wait> playBlendingToDefault()
    {
        isCameraAni = true;
        TakeOver();
        yield return Wait.For(Blend());
        isCameraAni = false;
    }

    /// <summary>Follows an actor, in real time.</summary>
    public void playCameraAniClipForActor(Clip clip, Vector3 position, Quaternion rotation)
    {
        var stand = cameraAnimation.Object.Parent!.Transform;
        // PlaceClip sets the stand to pos, so the actor's place must be written after it.
        PlaceClip();
        (stand.Position, stand.Rotation) = (position, rotation);
        isCameraAni = true;
        cameraAnimation.Add(clip);
        // Cancels the slow motion of the battle: at a scale of 0.25 the clip runs at speed 4. The
        // scale is read once, so a later change isn't followed.
        cameraAnimation[clip.Name]!.Speed = 1 / Clock.Scale;
        cameraAnimation.Play(clip.Name, GiveWay.All);
    }

    public void stopCameraAniClipForActor()
    {
        if (cameraAnimation.PlayingOn(0) is { } playing) cameraAnimation.Remove(playing.Name);
        cameraAnimation.Stop();
    }

    protected void LoadOpening(string name) => battleCameraAnimation = Resources.Load<Clip>($"clips/cameras/BattleCameraAnimation_{name}");

    /// <summary>The battle waits at the first picture of its opening.</summary>
    protected IEnumerator<Wait> SetCameraAnimationFirstFrame()
    {
        if (battleCameraAnimation is not { } clip) yield break;
        PlaceClip();
        if (!cameraAnimation.Has(clip.Name)) cameraAnimation.Add(clip);
        cameraAnimation.Play(clip.Name, GiveWay.All);
        // Gives the player a thirtieth of a second to pose the skill camera before TakePose copies
        // it. isCameraAni stays true afterwards.
        yield return Wait.Seconds(ClipFrame);
        isCameraAni = true;
        TakePose();
        cameraAnimation.Stop();
    }

    /// <summary>Starts it and answers how long it takes.</summary>
    Wait PlayClip(Clip clip)
    {
        PlaceClip();
        cameraAnimation.Add(clip);
        cameraAnimation.Play(clip.Name, GiveWay.All);
        isCameraAni = true;
        skillCamera.Object.Active = true;
        mainCamera.Object.Active = false;
        // The cameras are already swapped at the call; only this wait lasts as long as the clip,
        // so the caller must yield it.
        return Wait.Seconds(clip.Length);
    }

    void PlaceClip()
    {
        // Clears offsets left on the skill camera and its parents up to the player's stand, which
        // alone carries the anchor.
        for (var part = skillCamera.Object; part != null && part != cameraAnimation.Object.Parent; part = part.Parent)
            (part.Transform.LocalPosition, part.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        var stand = cameraAnimation.Object.Parent!.Transform;
        (stand.Position, stand.Rotation) = (pos, Quaternion.Identity);
    }

    void TakePose()
    {
        (mainCamera.Transform.Position, mainCamera.Transform.Rotation) = (skillCamera.Transform.Position, skillCamera.Transform.Rotation);
        mainCamera.FieldOfView = skillCamera.FieldOfView;
    }

    void TakeOver()
    {
        // The pose is copied first, so that the main camera appears where the clip has left the
        // skill camera.
        TakePose();
        ShowMainCamera();
    }

    void StandAtDefault()
    {
        ShowMainCamera();
        (mainCamera.Transform.LocalPosition, mainCamera.Transform.Rotation, mainCamera.FieldOfView) = (defaultCameraPos, defaultCameraRot, defaultCameraFov);
        isCameraAni = false;
    }

    IEnumerator<Wait> Blend()
    {
        var eye = mainCamera.Transform;
        var (place, turn, view) = (eye.LocalPosition, eye.Rotation, mainCamera.FieldOfView);
        for (float t = 0; t < 1;)
        {
            t += Clock.Delta / BlendTime;
            // The last step may overshoot: frames of 0.2 s give t = 0.4, 0.8 and 1.2, and the
            // clamp ends the blend exactly at the default pose.
            float share = MathF.Min(1, t);
            eye.LocalPosition = Vector3.Lerp(place, defaultCameraPos, share);
            eye.Rotation = Quaternion.Lerp(turn, defaultCameraRot, share);
            mainCamera.FieldOfView = float.Lerp(view, defaultCameraFov, share);
            yield return Wait.Frame;
        }
    }
}
