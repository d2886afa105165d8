namespace Fablemarch.Battle;

/// <summary>
/// Finds the largest group of units that fight each other. The camera slowly leaves out those who are far away from it,
/// so that the others don't become small.
/// </summary>
sealed class FightFocus
{
    // How much each unit counts, from 0 to 1, its place, and the way back to where the camera expects it after a leap.
    readonly Dictionary<SceneObject, (float Share, Vector3 Place, Vector3 Back)> followed = new(64);
    readonly List<SceneObject> open = new(32);
    List<SceneObject> group = new(32), candidate = new(32), best = new(32);
    Vector3 middle; // Of the units that count.

    /// <summary>
    /// Largest extent of the group along the z axis, in metres, up to which units beside it are added. Unlimited by
    /// default.
    /// </summary>
    public float Deepest { get; init; } = float.MaxValue;

    /// <summary>Chooses the group, and moves the units into the picture or out of it by one frame.</summary>
    /// <param name="near">Largest distance in metres to the next unit of the group. 0 if all units count.</param>
    public void Update(List<SceneObject> units, float seconds, float near)
    {
        const float Slow = 4, Fast = 1; // Seconds for the way of one unit. Fast: if all of them return.
        const float Patience = 0.4f; // Share above 1, so that a unit only leaves if it stays away for a while.
        const float MetresPerSecond = 6;
        float change = seconds / (near > 0 ? Slow : Fast), step = near > 0 ? MetresPerSecond * seconds : float.MaxValue;
        if (near > 0) ChooseGroup(units, near);
        else group.Clear();
        var (sum, weight) = (Vector3.Zero, 0f);
        foreach (var unit in units)
        {
            bool isShown = group.Count == 0 || group.Contains(unit);
            var place = unit.Transform.Position;
            var (share, before, back) = followed.GetValueOrDefault(unit, (1 + Patience, place, Vector3.Zero));
            share = EffectMath.Approach(share, isShown ? 1 + Patience : 0, change);
            back += before - place;
            float missing = back.Length();
            back = missing > step ? back * (1 - step / missing) : Vector3.Zero;
            followed[unit] = (share, place, back);
            share = MathF.Min(1, share);
            sum += (place + back) * share;
            weight += share;
        }
        if (weight > 0) middle = sum / weight;
    }

    /// <summary>
    /// Returns the way from a unit to the place that the camera shows instead. It leads to the middle of the fight if
    /// the camera leaves the unit out.
    /// </summary>
    public Vector3 FindShift(SceneObject unit)
    {
        if (!followed.TryGetValue(unit, out var now)) return Vector3.Zero;
        if (now.Share >= 1) return now.Back with { Y = 0 };
        return Vector3.Lerp(middle - unit.Transform.Position, now.Back, Ease.Soft.At(now.Share)) with { Y = 0 };
    }

    /// <summary>
    /// Chooses the group with the most units of both teams. It is empty if no enemy is near a hero, or if too many
    /// units fight elsewhere.
    /// </summary>
    void ChooseGroup(List<SceneObject> units, float near)
    {
        const float Majority = 0.6f; // Least share of all units.
        open.Clear();
        open.AddRange(units);
        best.Clear();
        float most = 0;
        while (open.Count > 0)
        {
            float size = TakeGroup(near);
            if (size <= most) continue;
            most = size;
            (best, candidate) = (candidate, best);
        }
        if (best.Count > 0)
        {
            AddHeroes(units);
            AddOpponents(units);
            AddNeighbours(units);
        }
        if (Count(best) < Count(units) * Majority) best.Clear();
        (group, best) = (best, group);
    }

    /// <summary>
    /// Adds the player's living heroes to the group that has just been found. The player always sees them.
    /// </summary>
    void AddHeroes(List<SceneObject> units)
    {
        var heroes = BattleContext.Heroes.heros;
        for (int i = 0; i < heroes.Count && i < LineupManager.MEMBEM_MAX; i++)
            if (heroes[i] is { Destroyed: false } hero && units.Contains(hero) && !best.Contains(hero)
                && hero.Get<StageUnitStatus>()?.isDie() == false)
            {
                best.Add(hero);
            }
    }

    /// <summary>Adds the units who fight a member of the group at close range.</summary>
    void AddOpponents(List<SceneObject> units)
    {
        const float Close = 3.6f; // Metres.
        int count = best.Count;
        foreach (var unit in units)
        {
            if (best.Contains(unit)) continue;
            for (int i = 0; i < count; i++)
            {
                if (Vector3.Distance(best[i].Transform.Position, unit.Transform.Position) > Close) continue;
                best.Add(unit);
                break;
            }
        }
    }

    /// <summary>
    /// Adds the nearest other units to the group while all of them fit into a picture with large figures. Otherwise,
    /// the edge of the picture or a hero's panel would cover a part of them.
    /// </summary>
    void AddNeighbours(List<SceneObject> units)
    {
        const float Widest = 15, Longer = 1.5f; // Metres. Longer: addition for units of the present group.
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var unit in best) Widen(unit);
        while (true)
        {
            SceneObject? next = null;
            float least = float.MaxValue;
            foreach (var unit in units)
            {
                if (best.Contains(unit)) continue;
                var place = FindPlace(unit);
                var missing = Vector3.Max(Vector3.Zero, Vector3.Max(low - place, place - high));
                var size = high - low + missing - new Vector3(group.Contains(unit) ? Longer : 0);
                if (missing.X > 0 && size.X > Widest || missing.Z > 0 && size.Z > Deepest) continue;
                if (missing.X < least) (next, least) = (unit, missing.X);
            }
            if (next == null) return;
            best.Add(next);
            Widen(next);
        }

        void Widen(SceneObject unit)
        {
            var place = FindPlace(unit);
            (low, high) = (Vector3.Min(low, place), Vector3.Max(high, place));
        }

        static Vector3 FindPlace(SceneObject unit) =>
            unit.Transform.Position + MatchSpacing.FindOffset(unit.Transform.Position);
    }

    /// <summary>
    /// Moves a unit, and all who are connected with it, from the open ones to the candidate. Returns how much they
    /// count: 0 if they are all on one side.
    /// </summary>
    float TakeGroup(float near)
    {
        const float Longer = 1.5f; // Metres by which two units of the present group may be farther apart.
        candidate.Clear();
        candidate.Add(open[^1]);
        open.RemoveAt(open.Count - 1);
        float size = 0;
        bool hasHero = false, hasEnemy = false;
        for (int i = 0; i < candidate.Count; i++)
        {
            var unit = candidate[i];
            bool isEnemy = unit.Get<StageAIHandler>()?.IsRedTeam() == true;
            hasEnemy |= isEnemy;
            hasHero |= !isEnemy;
            size += Count(unit);
            bool isMember = group.Contains(unit);
            for (int k = open.Count - 1; k >= 0; k--)
            {
                float limit = near + (isMember && group.Contains(open[k]) ? Longer : 0);
                if (Vector3.Distance(open[k].Transform.Position, unit.Transform.Position) > limit) continue;
                candidate.Add(open[k]);
                open.RemoveAt(k);
            }
        }
        return hasHero && hasEnemy ? size : 0;
    }

    float Count(List<SceneObject> units)
    {
        float sum = 0;
        foreach (var unit in units) sum += Count(unit);
        return sum;
    }

    /// <summary>
    /// Returns for how many units one counts. Those of the present group count more, so that the camera doesn't swing
    /// to and fro.
    /// </summary>
    float Count(SceneObject unit)
    {
        const float Boss = 3, Loyalty = 1.3f;
        bool isBoss = unit.Get<StageUnitStatus>()?.getUnit().kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS;
        return (isBoss ? Boss : 1) * (group.Contains(unit) ? Loyalty : 1);
    }
}
