namespace Fablemarch.Engine;

/// <summary>An area around which agents walk.</summary>
public sealed class Obstacle : Area
{
    protected override void OnShow() => Loop.Navigation.Add(this);

    protected override void OnHide() => Loop.Navigation.Remove(this);
}
