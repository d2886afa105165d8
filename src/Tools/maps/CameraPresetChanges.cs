namespace Fablemarch.Tools;

/// <summary>What has been looked up for a camera since its preset was read. Only that is written into it.</summary>
public sealed class CameraPresetChanges
{
    CameraPose? widest;
    float? usual, closest;

    /// <summary>The widest picture brings the place and turn of all three.</summary>
    public void SaveMaxCamera(CameraPose pose) => widest = pose;

    public void SaveDefaultCamera(float view) => usual = view;

    public void SaveMinCamera(float view) => closest = view;

    /// <param name="centre">Where the figure in the middle stands, if somebody has put it there.</param>
    /// <param name="sides">The same for the four beside it: whoever fights among them is seen from closest by.</param>
    public void Write(MapJsonManager.CameraData preset, Vector3? centre, IReadOnlyList<Vector3> sides)
    {
        if (closest is { } near) preset.MinCameraFOV = near;
        if (usual is { } view) preset.DefaultCameraFOV = view;
        if (widest is { } pose)
        {
            pose.Write(preset);
            preset.MaxCameraFOV = pose.View;
        }
        if (centre is { } middle) (preset.CenterUnitPositionX, preset.CenterUnitPositionY, preset.CenterUnitPositionZ) = (middle.X, middle.Y, middle.Z);
        if (sides.Count == 4)
            preset.ZoomInRadius = new Vector2(sides.Max(at => at.X) - sides.Min(at => at.X), sides.Max(at => at.Z) - sides.Min(at => at.Z)).Length() / 2;
        (widest, usual, closest) = (null, null, null);
    }
}
