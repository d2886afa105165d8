namespace Fablemarch.Engine;

/// <summary>
/// Makes the objects below its own follow a bone of the figure above it, such as a weapon in a hand. The bone's
/// position is computed only when it is read.
/// </summary>
public sealed class BoneAttachment : Component
{
    public string Bone { get; set; } = "heldR";

    public Figure? FindFigure() => Object.GetAbove<Figure>();

    /// <summary>World position of a point in the space of the bone.</summary>
    public Vector3 At(Vector3 offset) => FindFigure()?.At(Bone, offset) ?? Transform.Position;

    /// <summary>World position of a point that is given in the space of an object below this one.</summary>
    public Vector3 At(Transform thing, Vector3 offset) => Vector3.Transform(offset, Carry(thing));

    /// <summary>
    /// Matrix from the space of an object below this one to the world, with the bone's current position and rotation.
    /// </summary>
    internal Matrix4x4 Carry(Transform thing)
    {
        if (FindFigure() is not { Model: { } model } figure || !Matrix4x4.Invert(Transform.ToWorld, out var toHold))
            return thing.ToWorld;
        return thing.ToWorld * toHold * Matrix4x4.CreateScale(-1, 1, 1) * figure.ToWorld(model.Skeleton.Find(Bone));
    }
}
