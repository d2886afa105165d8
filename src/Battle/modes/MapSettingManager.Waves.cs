/*
 * Brings units into a running battle. Both loading routines ask settingManager for the placements
 * of a wave, let it create each unit, and then pause the red team. LoadingActor finishes one unit
 * before the next, while LoadingActorAsync starts one per frame. Supply boxes bypass
 * settingManager and are set moving at once.
 */
namespace Fablemarch.Game;

// Who comes while the battle goes on.
public sealed partial class MapSettingManager
{
    const int SupplyBox = 9305;

    public IEnumerator<Wait> LoadingActor(int wave)
    {
        // With null, StageSettingManager's own GetDoDataList returns an empty list, so a mode
        // brings units here only if it overrides that method.
        var placements = settingManager.GetDoDataList(null, wave);
        if (placements.Count == 0) yield break; // All stand there already, and some of them fight.
        foreach (var placement in placements) yield return Wait.For(settingManager.LoadingActor(placement, wave));
        PauseRedTeam();
    }

    /// <summary>One a frame, without waiting until each of them stands.</summary>
    [Named] public IEnumerator<Wait> LoadingActorAsync(int wave)
    {
        var placements = settingManager.GetDoDataList(null, wave);
        if (placements.Count == 0) yield break;
        foreach (var placement in placements)
        {
            Start(settingManager.LoadingActor(placement, wave));
            yield return Wait.Frame;
        }
        PauseRedTeam();
    }

    /// <summary>Gives a monster what it has to say to the heroes, unless it is on their side.</summary>
    public void SetDialog(SceneObject unit, PlacementUnitData placement)
    {
        var script = unit.Get<StageUnitStatus>()!.getUnit();
        if (Unit.isMobKind(script.kind) && !unit.Get<StageAIHandler>()!.isMobItem && DialogScript.GET(script.hero_dec_group) is { } dialog)
            unit.Add<MobDialog>().SetData(dialog);
    }

    /// <summary>One at a time.</summary>
    public void CreateSupplyBox()
    {
        if (Battle.Units.IsExistSupplyBox()) return;
        var spot = GetRandomSupplyBoxPosition();
        var placement = new PlacementUnitData { ID = SupplyBox, S = 1, PX = spot.PX, PZ = spot.PZ, RY = spot.RY };
        // Without a unit there is nothing to start, and the effect is skipped as well.
        if (Battle.Field.placementmanager.InitMobObject(placement, 0, new HeroData(SupplyBox, 0, 0)) is not { } box) return;
        box.Get<StageAnimationHandler>()!.doStart();
        box.Get<StageBuffHandler>()!.init();
        box.Get<StageAIHandler>()!.startMobMove();
        if (Battle.Field.AppearEffect is not { Destroyed: false } template) return;
        var effect = template.Copy(null, box.Transform.Position, template.Transform.Rotation);
        effect.Active = true;
        // Without an FxEffect, or with a total time of 0, no removal is scheduled here.
        if (effect.Get<FxEffect>() is { _totalTime: not 0 } about) effect.DestroyAfter(about._totalTime);
    }

    /// <summary>
    /// With no save, or no spots in it, the box gets a new location object's default values.
    /// </summary>
    MapJsonManager.SupplyBoxLocationData GetRandomSupplyBoxPosition() =>
        save is { SL: { Count: > 0 } spots } ? spots[Rolls.Below(spots.Count)] : new();

    /// <summary>
    /// Sets isPause on all that GetRedTeam puts in the list, not just on the units of the latest
    /// wave.
    /// </summary>
    static void PauseRedTeam()
    {
        var units = new List<SceneObject>();
        Battle.Units.GetRedTeam(true, units);
        foreach (var unit in units) unit.Get<StageAIHandler>()!.isPause = true;
    }
}
