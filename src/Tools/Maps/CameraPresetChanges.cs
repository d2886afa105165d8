namespace Fablemarch.Tools;

/// <summary>Collects changes to a camera preset. Only changed values are written into the preset.</summary>
public sealed class CameraPresetChanges
{
    CameraPose? widest;
    float? usual, closest;

    /// <summary>
    /// Stores a new widest view. Its position and rotation also apply to the default view and to the closest one.
    /// </summary>
    public void SaveMaxCamera(CameraPose pose) => widest = pose;

    public void SaveDefaultCamera(float view) => usual = view;

    public void SaveMinCamera(float view) => closest = view;

    /// <summary>Writes the changed values into a preset.</summary>
    /// <param name="centre">Position of the figure in the middle; null if it hasn't been placed.</param>
    /// <param name="sides">Positions of the four figures beside it. They enclose the area in which the camera zooms
    /// in.</param>
    public void Write(MapJsonManager.CameraData preset, Vector3? centre, IReadOnlyList<Vector3> sides)
    {
        if (closest is { } near) preset.MinCameraFOV = near;
        if (usual is { } view) preset.DefaultCameraFOV = view;
        if (widest is { } pose)
        {
            pose.Write(preset);
            preset.MaxCameraFOV = pose.View;
        }
        if (centre is { } middle)
        {
            preset.CenterUnitPositionX = middle.X;
            preset.CenterUnitPositionY = middle.Y;
            preset.CenterUnitPositionZ = middle.Z;
        }
        if (sides.Count == 4)
        {
            float width = sides.Max(at => at.X) - sides.Min(at => at.X);
            float depth = sides.Max(at => at.Z) - sides.Min(at => at.Z);
            preset.ZoomInRadius = new Vector2(width, depth).Length() / 2;
        }
        widest = null;
        usual = null;
        closest = null;
    }
}
