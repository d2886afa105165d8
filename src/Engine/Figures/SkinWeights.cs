namespace Fablemarch.Engine;

/// <summary>
/// Computes the bones, and their weights, that a point of a part follows. Along a chain of bones the weights blend
/// around each joint. A name without side, such as "leg", stands for the bone on the same side as the point, which
/// skirts need.
/// </summary>
sealed class SkinWeights
{
    readonly record struct Link(int Bone, Vector3 Joint, Vector3 Along);

    readonly Link[][] chains;
    readonly float soft;

    public SkinWeights(Skeleton bones, string[] chain, float soft)
    {
        this.soft = soft;
        bool sided = Array.Exists(chain, c => bones.Has(c) is false);
        chains = sided ? [Links(bones, chain, "L"), Links(bones, chain, "R")] : [Links(bones, chain, "")];
    }

    /// <summary>Finds the bones of a chain.</summary>
    static Link[] Links(Skeleton bones, string[] chain, string side)
    {
        var links = new Link[chain.Length];
        for (int i = 0; i < chain.Length; i++)
        {
            int bone = bones.Find(bones.Has(chain[i]) ? chain[i] : chain[i] + side);
            // Nothing blends at the first joint.
            var along = i == 0 ? default : DirectionOf(bones, bone, links[i - 1].Joint);
            links[i] = new(bone, bones.JointOf(bone), along);
        }
        return links;
    }

    /// <summary>
    /// Direction of a bone: towards the next joint, or away from the previous one if it is the last bone.
    /// </summary>
    static Vector3 DirectionOf(Skeleton bones, int bone, Vector3 previousJoint)
    {
        var joint = bones.JointOf(bone);
        int next = Array.FindIndex(bones.Bones, other => other.Parent == bone && other.Joint.LengthSquared() > 0.004f);
        return Vector3.Normalize(next >= 0 ? bones.JointOf(next) - joint : joint - previousJoint);
    }

    public uint At(Vector3 p)
    {
        var chain = chains.Length == 1 || p.X >= 0 ? chains[0] : chains[1];
        uint result = (uint)chain[0].Bone;
        for (int i = 1; i < chain.Length; i++)
        {
            float s = Math.Clamp((Vector3.Dot(p - chain[i].Joint, chain[i].Along) + soft) / (2 * soft), 0, 1);
            s = s * s * (3 - 2 * s);
            if (chains.Length > 1) s *= Math.Clamp(MathF.Abs(p.X) / 0.12f, 0, 1) * 0.85f;
            if (s <= 0) break;
            result = MeshVertex.PackBones((uint)chain[i].Bone, (uint)chain[i - 1].Bone, 1 - s);
        }
        return result;
    }
}
