namespace Fablemarch.Battle;

// Zoom of the main camera for chain attacks without film.
public partial class CameraManager
{
    bool ZoomInForChainAttack, ZoomOutForChainAttack;

    /// <summary>Whether the camera shows a chain attack, or is returning from it.</summary>
    protected bool IsAtChainAttack => ZoomInForChainAttack || ZoomOutForChainAttack;
    float ZoomTime, ChainAttackScale = 16, ZoomStartFieldOfView;
    Vector3 ChainAttackPos, ZoomStartPos;

    /// <summary>Field of view during a chain attack, for a target of normal size.</summary>
    protected float defaultChainAttackScale { get; set; } = 8;

    protected float chainCenterHeroCameraX { get; set; } = 8;

    protected float chainCenterHeroCameraZ { get; set; } = 8;

    /// <summary>
    /// Zooms in on the target of a chain attack and back. Each direction takes half a second of real time.
    /// </summary>
    public void playCameraZoomInForChainAttack(SceneObject target)
    {
        (ZoomInForChainAttack, ZoomOutForChainAttack) = (true, false);
        ChainAttackScale = defaultChainAttackScale * target.Transform.LocalScale.X;
        var way = target.Transform.Position - Transform.Position;
        ChainAttackPos = defaultCameraPos
            + new Vector3(way.X - chainCenterHeroCameraX, 0, way.Z - chainCenterHeroCameraZ);
        // The normal field of view would show only a small part of a colossal.
        if (target.Get<StageAnimationHandler>()?.IsSuperMonster() == true)
        {
            (ChainAttackPos, ChainAttackScale) = Moments.CloseUpOf(target);
            ChainAttackPos.Y = defaultCameraPos.Y;
        }
        RememberPose();
    }

    public void playCameraZoomOutForChainAttack()
    {
        (ZoomInForChainAttack, ZoomOutForChainAttack) = (false, true);
        RememberPose();
    }

    public void stopCameraZoomOutForChainAttack()
    {
        ZoomInForChainAttack = ZoomOutForChainAttack = false;
        RememberPose();
    }

    /// <summary>
    /// Moves the camera one frame towards a position and field of view, or continues the zoom of a chain attack.
    /// </summary>
    /// <param name="position">Relative to the rig.</param>
    protected void updateLerpMainCamera(Vector3 position, float fieldOfView)
    {
        float turn = 0.1f;
        if (ZoomInForChainAttack)
        {
            ZoomTime += Clock.RealDelta;
            float share = Math.Clamp(1 - MathF.Pow(2 * ZoomTime - 1, 6), 0, 1);
            SetView(Vector3.Lerp(ZoomStartPos, ChainAttackPos, share),
                float.Lerp(ZoomStartFieldOfView, ChainAttackScale, share));
        }
        else if (ZoomOutForChainAttack)
        {
            ZoomTime += Clock.Delta;
            float share = MathF.Min(1, 2 * ZoomTime);
            SetView(Vector3.Lerp(ZoomStartPos, position, share), float.Lerp(ZoomStartFieldOfView, fieldOfView, share));
            turn = 0.05f;
        }
        else MoveView(position, fieldOfView, Glide(0.1f));
        mainCamera.Transform.Rotation = Quaternion.Slerp(mainCamera.Transform.Rotation, defaultCameraRot, Glide(turn));
    }

    /// <summary>Stores the position from which the next movement starts.</summary>
    void RememberPose()
    {
        ZoomTime = 0;
        ZoomStartPos = mainCamera.Transform.LocalPosition;
        ZoomStartFieldOfView = mainCamera.FieldOfView;
    }
}
