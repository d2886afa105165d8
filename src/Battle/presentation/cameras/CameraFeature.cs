namespace Fablemarch.Battle;

/// <summary>Base class for one group of functions of <see cref="CameraManager"/>, with its own state.</summary>
public abstract class CameraFeature : Component
{
    /// <summary>Manager that this object belongs to.</summary>
    protected CameraManager Rig { get; private set; } = null!;

    internal static T Of<T>(CameraManager rig) where T : CameraFeature, new()
    {
        var work = rig.Object.Add<T>();
        work.Rig = rig;
        return work;
    }
}
