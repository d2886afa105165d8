namespace Fablemarch.Tools;

/// <summary>What the figure on the turntable costs, beside the frames that are shown.</summary>
public sealed class ShowRoomInfo : Widget
{
    public required FPSCounter Frames { get; set; }
    public required Label Mesh { get; set; }

    /// <param name="model">Null for nobody.</param>
    public void SetCharacter(Model? model) => Mesh.Key = $"MAKING_MESH|{model?.Vertices.Length ?? 0}|{(model?.Indices.Length ?? 0) / 3}";
}
