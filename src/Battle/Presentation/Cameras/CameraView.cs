namespace Fablemarch.Battle;

/// <summary>Position and field of view of the main camera.</summary>
/// <param name="Position">Relative to the camera rig.</param>
/// <param name="FieldOfView">Vertical, in degrees.</param>
readonly record struct CameraView(Vector3 Position, float FieldOfView)
{
    /// <summary>Half the height of the picture at a distance of 1 from the camera.</summary>
    public float HalfHeight => MathF.Tan(FieldOfView * (MathF.PI / 360));

    public static CameraView Lerp(CameraView from, CameraView to, float share) =>
        new(Vector3.Lerp(from.Position, to.Position, share), float.Lerp(from.FieldOfView, to.FieldOfView, share));
}
