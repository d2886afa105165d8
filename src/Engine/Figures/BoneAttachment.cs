namespace Fablemarch.Engine;

/// <summary>A hand, or any other bone, of the figure above it. Nothing is worked out before somebody sees what it holds.</summary>
public sealed class BoneAttachment : Component
{
    public string Bone { get; set; } = "heldR";

    public Figure? Whose() => Object.GetAbove<Figure>();

    /// <summary>Where a point of the bone is in the world now.</summary>
    public Vector3 At(Vector3 offset) => Whose()?.At(Bone, offset) ?? Transform.Position;

    /// <summary>The same for a point of something below this object, wherever it lies in the hand.</summary>
    public Vector3 At(Transform thing, Vector3 offset) => Vector3.Transform(offset, Carry(thing));

    /// <summary>From the space of something below this object to the world, by way of the bone.</summary>
    internal Matrix4x4 Carry(Transform thing)
    {
        if (Whose() is not { Model: { } model } figure || !Matrix4x4.Invert(Transform.ToWorld, out var toHold)) return thing.ToWorld;
        return thing.ToWorld * toHold * Matrix4x4.CreateScale(-1, 1, 1) * figure.ToWorld(model.Skeleton.Find(Bone));
    }
}
