namespace Fablemarch.Tools;

/// <summary>Finds the point of the ground under a point of the screen.</summary>
static class GroundRaycast
{
    /// <summary>
    /// Returns the point of the ground under a point of the screen. Null if the line of sight doesn't meet the ground.
    /// </summary>
    public static Vector3? Under(Interface ui, Vector2 at) =>
        ui.ScreenRay(at) is var (from, way) && way.Y < -0.01f ? from - way * (from.Y / way.Y) : null;
}
