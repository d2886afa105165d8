namespace Fablemarch.Tools;

/// <summary>Counts the boxes of a fight that hold something, and those that somebody has opened.</summary>
sealed class SupplyBoxObserver
{
    readonly HashSet<StageUnitStatus> boxes = [];
    readonly List<SceneObject> units = new(32);

    public int Seen => boxes.Count;

    /// <summary>Whoever opens one takes it from the field at once; what is left of it knows that it has been broken.</summary>
    public int Opened => boxes.Count(box => box.isDie());

    public void Look()
    {
        if (BattleContext.Controller is not { Destroyed: false, isStart: true }) return;
        units.Clear();
        BattleContext.Units.GetRedTeam(true, units);
        foreach (var unit in units)
            if (unit.Get<StageUnitStatus>() is { } status
                && status.getUnit() is { kind: Unit.KIND.OBJECT_DESTROY } box
                && box is not { drop_buff: 0, solo_drop_buff: 0 })
                boxes.Add(status);
    }
}
