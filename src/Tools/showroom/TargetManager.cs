namespace Fablemarch.Tools;

/// <summary>Who stands there to be struck: somebody of straw, somebody large, or somebody huge. He never falls for good.</summary>
public sealed class TargetManager(TestBattle battle, Vector2 place)
{
    const int Rank = 90;

    public static IReadOnlyList<int> Dummies { get; } = [202, 1005, 9400];

    int _selectedModel;
    SceneObject? target;
    bool isBlue;

    /// <summary>Whoever films does not want him in the picture.</summary>
    public bool IsSeen { set { if (target != null) target.Active = value; } }

    [FixedName] public int Selected => _selectedModel;

    /// <summary>Whole again, and back in his place.</summary>
    /// <param name="isBlue">For whom he stands there.</param>
    public SceneObject GetTarget(bool isBlue)
    {
        this.isBlue = isBlue;
        if (target == null || target.Get<StageUnitStatus>()!.isDie() || target.Get<StageAIHandler>()!.IsBlueTeam() != isBlue) ChangeModel(_selectedModel);
        target!.Get<StageUnitStatus>()!.setCurHp();
        target.Transform.Position = new(place.X, 0, place.Y);
        target.Transform.Euler = new(0, 270, 0);
        return target;
    }

    public void ChangeModel(int chosen)
    {
        if (target != null) battle.Remove(target);
        _selectedModel = chosen;
        target = battle.Place(Dummies[chosen], isBlue, place.X, place.Y, Rank);
        ModelManager.Wake(target);
    }
}
