namespace Fablemarch.Tools;

/// <summary>
/// Stress test that removes random units during a battle. The battle must nevertheless come to its end.
/// </summary>
sealed class RandomUnitRemoval : Component
{
    readonly VisualDice dice = new(1);
    readonly List<SceneObject> units = [];

    /// <summary>Average number of seconds between two removals.</summary>
    public float Pause { get; set; } = 2;

    protected override void OnLate()
    {
        if (Clock.Delta <= 0 || dice.Between(0, Pause) > Clock.Delta || !BattleContext.IsOpen) return;
        units.Clear();
        if (BattleContext.Units.getAll(true, units).Count > 0) units[dice.Below(units.Count)].Destroy();
    }
}
