namespace Fablemarch.Tools;

/// <summary>Where the ground lies under a point of the screen.</summary>
static class GroundRaycast
{
    /// <summary>Null where one looks into the sky.</summary>
    public static Vector3? Under(Interface ui, Vector2 at) =>
        ui.ScreenRay(at) is var (from, way) && way.Y < -0.01f ? from - way * (from.Y / way.Y) : null;
}
