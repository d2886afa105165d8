/*
 * Samples the units of a running fight and notes those that stay idle too long. Look() goes
 * through them all and hands each to Look(unit), which keeps two timers for it and adds a line to
 * Found when either runs out. The timers count looks, not real time, so Look() has to be called
 * every Pause seconds, as BattleWatch does.
 */
namespace Fablemarch.Lobby;

/// <summary>Finds who does nothing in a fight, although there are enemies and nothing holds him: he stands about, or walks and never gets there.</summary>
sealed class IdleWatch
{
    /// <summary>Seconds between two looks.</summary>
    public const float Pause = 0.2f;

    /// <summary>
    /// Longest and LongestWay are seconds, 8 being about 40 looks; Step is a distance.
    /// </summary>
    const float Longest = 8, LongestWay = 20, Step = 0.3f;

    /// <summary>
    /// Place moves only after more than Step, so slow creeping adds up: 0.2 and again 0.2 the same
    /// way counts as a move. That resets Still, while Walking goes on.
    /// </summary>
    readonly Dictionary<SceneObject, (Vector3 Place, float Still, float Walking)> still = new(32);
    readonly List<SceneObject> units = new(32), enemies = new(32);
    readonly List<string> found = [];

    public IReadOnlyList<string> Found => found;

    public void Look()
    {
        // A break in the fight forgets all timers, so waiting between sections is not counted.
        if (Battle.Controller is not { Destroyed: false, isOver: false, isPlayingSection: false, isAllArrive: true, isEvent: false }) still.Clear();
        else
        {
            units.Clear();
            foreach (var unit in Battle.Units.getAll(true, units)) Look(unit);
        }
    }

    void Look(SceneObject unit)
    {
        var mind = unit.Get<StageAIHandler>()!;
        var place = unit.Transform.Position;
        // Striking, held, at peace, or behind something and waiting for whoever comes near.
        if (mind.isLineOut || !mind.canUpdateAI() || mind.pattern!.action != PatternScript.ACTION.NORMAL_ATTACK || !HasEnemies(mind)) still.Remove(unit);
        else if (!still.TryGetValue(unit, out var since)) still[unit] = (place, 0, 0);
        else if (since.Still < Longest && since.Walking < LongestWay)
            still[unit] = Vector3.Distance(since.Place, place) > Step
                ? (place, 0, since.Walking + Pause)
                : (since.Place, since.Still + Pause, since.Walking + Pause);
        else
        {
            found.Add(
                FormattableString.Invariant(
                    $"{mind.unit.template} {mind.aniHandler.GetNowState()} at {place.X:0.0} {place.Z:0.0} until {Battle.Clock.GetTime():0} s, target {(mind.target == null ? "none" : mind.target.Name)}"));
            // Starts afresh, so a unit that remains idle is noted again after another full span,
            // not at each look.
            still[unit] = (place, 0, 0);
        }
    }

    bool HasEnemies(StageAIHandler mind)
    {
        enemies.Clear();
        if (mind.IsBlueTeam()) Battle.Units.GetRedTeamTarget(mind.Object, true, false, enemies);
        else Battle.Units.GetBlueTeamTarget(mind.Object, true, false, enemies);
        return enemies.Count > 0;
    }
}
