namespace Fablemarch.Tools;

/// <summary>Position of a camera, its rotation in degrees, and its field of view.</summary>
public readonly record struct CameraPose(Vector3 Position, Vector3 Turn, float View)
{
    public static CameraPose Of(Camera camera) =>
        new(camera.Transform.Position, camera.Transform.Euler, camera.FieldOfView);

    /// <summary>
    /// Creates the pose for the widest view of a camera preset, moved to the section that begins at the given x.
    /// </summary>
    /// <param name="left">The x at which the section begins.</param>
    public static CameraPose Of(MapJsonManager.CameraData preset, float left = 0) => new(
        new(preset.DefaultCameraPositionX + left, preset.DefaultCameraPositionY, preset.DefaultCameraPositionZ),
        new(preset.DefaultCameraRotationX, preset.DefaultCameraRotationY, preset.DefaultCameraRotationZ),
        preset.MaxCameraFOV);

    public void Apply(Camera camera)
    {
        camera.Transform.Position = Position;
        camera.Transform.Euler = Turn;
        camera.FieldOfView = View;
    }

    /// <summary>
    /// Returns the corners of the ground that the camera sees in a picture of the given aspect ratio, as x and z. The
    /// distance is limited, because units far away can hardly be recognised.
    /// </summary>
    /// <param name="shape">Width of the picture divided by its height.</param>
    public Vector2[] Ground(float shape)
    {
        const float MaxDistance = 40; // Distance in metres from the camera up to which the ground counts as seen.
        var turn = Angles.ToRotation(Turn);
        var place = Position;
        var high = MathF.Tan(View * MathF.PI / 360);
        return [.. new Vector2[] { new(-1, -1), new(1, -1), new(1, 1), new(-1, 1) }.Select(corner =>
        {
            var way = Vector3.Transform(new(corner.X * high * shape, corner.Y * high, 1), turn);
            var at = place + way * (way.Y < 0 ? MathF.Min(place.Y / -way.Y, MaxDistance) : MaxDistance);
            return new Vector2(at.X, at.Z);
        })];
    }

    /// <summary>Writes position and rotation into a preset.</summary>
    public void Write(MapJsonManager.CameraData preset)
    {
        preset.DefaultCameraPositionX = Position.X;
        preset.DefaultCameraPositionY = Position.Y;
        preset.DefaultCameraPositionZ = Position.Z;
        preset.DefaultCameraRotationX = Turn.X;
        preset.DefaultCameraRotationY = Turn.Y;
        preset.DefaultCameraRotationZ = Turn.Z;
    }
}
