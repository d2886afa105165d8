namespace Fablemarch.Tools;

/// <summary>
/// Manages the target in the show room: a straw dummy, a large monster, or a huge one. A defeated target comes back.
/// </summary>
public sealed class TargetManager(TestBattle battle, Vector2 place)
{
    const int TargetRank = 90; // Rank of the target, which determines its health.

    public static IReadOnlyList<int> Dummies { get; } = [202, 1005, 9400];

    int _selectedModel;
    SceneObject? target;
    bool isBlue;

    /// <summary>
    /// Whether the target is visible. It is hidden while the chain attack's camera shows the unit alone.
    /// </summary>
    public bool IsSeen { set { if (target != null) target.Active = value; } }

    [FixedName] public int Selected => _selectedModel;

    /// <summary>Returns the target with full health and at its original position.</summary>
    /// <param name="isBlue">The side on which it stands.</param>
    public SceneObject GetTarget(bool isBlue)
    {
        this.isBlue = isBlue;
        if (target == null || target.Get<StageUnitStatus>()!.isDie()
            || target.Get<StageAIHandler>()!.IsBlueTeam() != isBlue)
        {
            ChangeModel(_selectedModel);
        }
        target!.Get<StageUnitStatus>()!.setCurHp();
        target.Transform.Position = new(place.X, 0, place.Y);
        target.Transform.Euler = new(0, 270, 0);
        return target;
    }

    public void ChangeModel(int chosen)
    {
        if (target != null) battle.Remove(target);
        _selectedModel = chosen;
        target = battle.Place(Dummies[chosen], isBlue, place.X, place.Y, TargetRank);
        ModelManager.Wake(target);
    }
}
