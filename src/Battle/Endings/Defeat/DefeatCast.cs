namespace Fablemarch.Battle;

/// <summary>
/// Finds those whom the picture of a defeat shows: the enemy who stands for all winners, and who has fallen.
/// </summary>
static class DefeatCast
{
    /// <summary>Distance up to which an ordinary enemy stands beside the last hero who falls.</summary>
    const float NearHero = 4;

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>Fallen heroes who still lie in the picture.</summary>
    public static IEnumerable<SceneObject> Fallen =>
        BattleContext.Heroes.Own.Where(static hero => hero is { Destroyed: false, ActiveInScene: true });

    /// <summary>The ally whose fall has lost the battle. Null if there is none.</summary>
    public static SceneObject? FallenAlly
    {
        get
        {
            if (Controller.Ending.LastHero != null) return null;
            if (BattleContext.Units.GetLinkUnit() is not { ActiveInScene: true } ally) return null;
            return ally.Get<StageUnitStatus>()!.isDie() ? ally : null;
        }
    }

    /// <summary>
    /// Chooses the enemy who stands for all winners, and keeps to this choice: a boss, or else the one who has struck
    /// the last hero, or else the tallest of those beside the hero, or else the nearest one. Null if none is left.
    /// </summary>
    public static SceneObject? ChooseVictor(List<SceneObject> foes, SceneObject? killer = null)
    {
        if (Controller.Ending.Victor is { } chosen)
        {
            bool isInLastFall = Controller.Ending.LastHero != null && IsHere(chosen);
            if (isInLastFall || IsStanding(chosen)) return chosen;
        }
        SceneObject[] fallen = FallenAlly.OrNull() is { } ally ? [ally] : [.. Fallen];
        var standing = foes.FindAll(static foe => IsStanding(foe) && (CanWalk(foe) || IsBoss(foe)));
        return Controller.Ending.Victor = standing.MaxBy(foe => (IsBoss(foe), foe == killer, Rate(foe)));

        float Rate(SceneObject foe) =>
            BelongsTo(foe, fallen) ? VisualSize.Of(foe).Height : -DistanceOf(foe, fallen);
    }

    /// <summary>
    /// Returns the ally whose fall has lost the battle, or else the hero who has fallen last, or else the nearest one.
    /// </summary>
    public static List<SceneObject> FindFallen(SceneObject victor)
    {
        var one = FallenAlly.OrNull() ?? Controller.Ending.LastHero
            ?? Fallen.MinBy(hero => Vector3.Distance(hero.Transform.Position, victor.Transform.Position));
        return one == null ? [] : [one];
    }

    /// <summary>Whether an enemy is neither an object, nor a trap, nor a super monster.</summary>
    public static bool CanWalk(SceneObject foe) =>
        foe.Get<StageUnitStatus>()?.getUnit() is { hero_move_speed: > 0 } unit && !Unit.isObject(unit.kind)
        && unit.kind is not (Unit.KIND.SUPERMONSTER or Unit.KIND.SUPERMONSTER_PARTS);

    /// <summary>Whether an enemy stands beside falling heroes, or is a boss, who can be anywhere.</summary>
    static bool BelongsTo(SceneObject foe, IReadOnlyCollection<SceneObject> heroes) =>
        IsBoss(foe) || DistanceOf(foe, heroes) < NearHero;

    static float DistanceOf(SceneObject foe, IReadOnlyCollection<SceneObject> heroes) =>
        heroes.Select(hero => Vector3.Distance(hero.Transform.Position, foe.Transform.Position)).DefaultIfEmpty().Min();

    static bool IsBoss(SceneObject foe) =>
        foe.Get<StageUnitStatus>()?.getUnit().kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS
            or Unit.KIND.SUPERMONSTER;

    /// <summary>Whether an enemy hasn't fallen, too, shortly after the last hero.</summary>
    public static bool IsStanding(SceneObject foe) => IsHere(foe) && foe.Get<StageUnitStatus>()?.isDie() != true;

    public static bool IsHere(SceneObject foe) => foe is { Destroyed: false, ActiveInScene: true };
}
