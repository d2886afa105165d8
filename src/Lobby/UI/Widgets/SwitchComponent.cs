namespace Fablemarch.Lobby;

/// <summary>Hides another object when it is shown itself.</summary>
public sealed class SwitchComponent : Component
{
    public SceneObject? otherGo { get; set; }

    protected override void OnShow() => otherGo.OrNull()?.Active = false;
}
