namespace Fablemarch.Tools;

/// <summary>Shows the frame rate and the size of the figure's mesh.</summary>
public sealed class ShowRoomInfo : Widget
{
    public required FPSCounter Frames { get; set; }
    public required Label Mesh { get; set; }

    /// <summary>Shows the size of a model.</summary>
    /// <param name="model">Null for no figure.</param>
    public void SetCharacter(Model? model) =>
        Mesh.Key = $"MAKING_MESH|{model?.Vertices.Length ?? 0}|{(model?.Indices.Length ?? 0) / 3}";
}
