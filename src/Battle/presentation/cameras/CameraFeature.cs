namespace Fablemarch.Battle;

/// <summary>Something that the cameras of a battle can do, and remember for it.</summary>
public abstract class CameraFeature : Component
{
    /// <summary>Whose cameras they are.</summary>
    protected CameraManager Rig { get; private set; } = null!;

    internal static T Of<T>(CameraManager rig) where T : CameraFeature, new()
    {
        var work = rig.Object.Add<T>();
        work.Rig = rig;
        return work;
    }
}
