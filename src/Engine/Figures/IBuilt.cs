namespace Fablemarch.Engine;

/// <summary>Something whose mesh is worked out after it was loaded: beside the game when somebody looks, else never. Whoever needs it earlier waits.</summary>
public interface IBuilt : IAsset
{
    bool IsBuilt { get; }

    ReadOnlySpan<MeshVertex> Vertices { get; }
}
