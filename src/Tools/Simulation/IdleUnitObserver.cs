namespace Fablemarch.Tools;

/// <summary>
/// Finds units that do nothing although there are enemies and nothing holds them: they stand still, or walk and never
/// arrive.
/// </summary>
sealed class IdleUnitObserver
{
    /// <summary>Seconds between two checks.</summary>
    public const float CheckInterval = 0.2f;

    /// <summary>Greatest distance that a unit may have to walk to a target that it can strike.</summary>
    const float LongestWay = 60;

    const float MaxIdleSeconds = 8; // Seconds for which a unit may stand still before it is reported.
    const float MinMovement = 0.3f; // Metres. A unit that moves less between two checks counts as standing still.

    readonly Dictionary<SceneObject, Idling> still = new(32);
    readonly List<SceneObject> units = new(32), enemies = new(32);
    readonly List<string> found = [];

    public IReadOnlyList<string> Found => found;

    /// <summary>Where a unit has stood or walked since its last attack.</summary>
    /// <param name="Time">Seconds for which it has stood still at its place.</param>
    /// <param name="Way">Distance that it has walked to its target.</param>
    readonly record struct Idling(Vector3 Place, SceneObject? Target, float Time = 0, float Way = 0);

    public void Update()
    {
        if (BattleContext.Controller is not { isOver: false, isPlayingSection: false,
            isAllArrive: true, isEvent: false })
        {
            still.Clear();
        }
        else
        {
            units.Clear();
            foreach (var unit in BattleContext.Units.getAll(true, units)) Update(unit);
        }
    }

    void Update(SceneObject unit)
    {
        var mind = unit.Get<StageAIHandler>()!;
        var place = unit.Transform.Position;
        // The unit attacks, can't move, isn't in a fight, or waits in an ambush.
        if (mind.isLineOut || !mind.canUpdateAI() || mind.pattern!.action != PatternScript.ACTION.NORMAL_ATTACK
            || !HasEnemies(mind))
        {
            still.Remove(unit);
        }
        else if (!still.TryGetValue(unit, out var since)) still[unit] = new(place, mind.target);
        else if (since.Time < MaxIdleSeconds && since.Way < LongestWay)
        {
            still[unit] = Continue(since, place, mind.target);
        }
        else
        {
            found.Add(
                FormattableString.Invariant(
                    $"{mind.unit.template} {mind.aniHandler.GetNowState()} at {place.X:0.0} {place.Z:0.0} until {BattleContext.Clock.GetTime():0} s, target {(mind.target == null ? "none" : mind.target.Name)}"));
            still[unit] = new(place, mind.target);
        }
    }

    static Idling Continue(Idling since, Vector3 place, SceneObject? target)
    {
        float way = since.Target == target ? since.Way : 0;
        float moved = Vector3.Distance(since.Place, place);
        if (moved > MinMovement) return new(place, target, Time: 0, way + moved);
        return new(since.Place, target, since.Time + CheckInterval, way);
    }

    bool HasEnemies(StageAIHandler mind)
    {
        enemies.Clear();
        if (mind.IsBlueTeam()) BattleContext.Units.GetRedTeamTarget(mind.Object, true, false, enemies);
        else BattleContext.Units.GetBlueTeamTarget(mind.Object, true, false, enemies);
        return enemies.Count > 0;
    }
}
