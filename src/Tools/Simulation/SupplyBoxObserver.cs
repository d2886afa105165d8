namespace Fablemarch.Tools;

/// <summary>Counts the supply boxes of a battle that hold something, and those that were opened.</summary>
sealed class SupplyBoxObserver
{
    readonly HashSet<StageUnitStatus> boxes = [];
    readonly List<SceneObject> units = new(32);

    public int Seen => boxes.Count;

    /// <summary>
    /// Number of opened boxes. An opened box is removed from the field at once, but its status still says that it was
    /// destroyed.
    /// </summary>
    public int Opened => boxes.Count(box => box.isDie());

    public void Update()
    {
        if (BattleContext.Controller is not { isStart: true }) return;
        units.Clear();
        BattleContext.Units.GetRedTeam(true, units);
        foreach (var unit in units)
            if (unit.Get<StageUnitStatus>() is { } status
                && status.getUnit() is { kind: Unit.KIND.OBJECT_DESTROY } box
                && box is not { drop_buff: 0, solo_drop_buff: 0 })
            {
                boxes.Add(status);
            }
    }
}
