namespace Fablemarch.Engine;

/// <summary>What agents walk round.</summary>
public sealed class Obstacle : Area
{
    protected override void OnShow() => Loop.Navigation.Add(this);

    protected override void OnHide() => Loop.Navigation.Remove(this);
}
