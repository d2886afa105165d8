namespace Fablemarch.Battle;

/// <summary>
/// Base class for a component that implements one group of <see cref="CameraManager"/>'s functions, such as close-ups.
/// </summary>
public abstract class CameraFeature : Component
{
    /// <summary>Camera manager to which this component belongs.</summary>
    protected internal CameraManager Rig { get; private set; } = null!;

    internal static T AddTo<T>(CameraManager rig) where T : CameraFeature, new()
    {
        var work = rig.Object.Add<T>();
        work.Rig = rig;
        return work;
    }
}
