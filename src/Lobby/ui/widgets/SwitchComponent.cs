namespace Fablemarch.Lobby;

/// <summary>Hides something else as soon as it is shown itself.</summary>
public sealed class SwitchComponent : Component
{
    public SceneObject? otherGo { get; set; }

    protected override void OnShow() => otherGo.OrNull()?.Active = false;
}
