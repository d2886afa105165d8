namespace Fablemarch.Battle;

/// <summary>Base class of one kind of close-up, which moves the camera of a battle.</summary>
abstract class CloseUp(CameraCloseUps closeUps)
{
    const double Rounding = 1e-3; // Seconds by which sums of frame times may be too short.

    protected CameraCloseUps CloseUps { get; } = closeUps;

    protected CameraManager Rig => CloseUps.Rig;

    protected Clock Clock => CloseUps.Clock;

    /// <summary>Returns the clip with which a dead unit falls or lies on the ground. Null if none plays.</summary>
    public static ClipState? FindFallClip(SceneObject unit) =>
        unit.ActiveInScene && unit.Get<StageAnimationHandler>()?.Clips.Death is { On: true } fall ? fall : null;

    /// <summary>Whether a hero or an ally has died, and doesn't lie still yet.</summary>
    public static bool IsFallingHero(SceneObject unit)
    {
        if (unit.Get<StageUnitStatus>() is not { } status || !status.isDie()) return false;
        return Unit.isHeroDirectionKind(status.getUnit().kind)
            && FindFallClip(unit) is { } fall && fall.Time < fall.Length;
    }

    public static Vector3 GetTopOfHead(SceneObject unit) => unit.Get<Figure>()?.TopOfHead ?? unit.Transform.Position;

    /// <summary>Waits for some real seconds, in which the time while the battle is stopped doesn't count.</summary>
    /// <param name="show">Receives the progress from 0 to 1, at once and in each frame.</param>
    protected Wait Pass(float seconds, Action<float>? show = null)
    {
        double passed = 0;
        show?.Invoke(0);
        return Wait.Until(() =>
        {
            if (Clock.Scale > 0) passed += Clock.RealDelta;
            bool isOver = passed >= seconds - Rounding;
            show?.Invoke(isOver ? 1 : (float)(passed / seconds));
            return isOver;
        });
    }

    /// <summary>Adds heroes to those whom a close-up of an enemy shows.</summary>
    protected void AddHeroes(List<SceneObject> list, Predicate<SceneObject> isWanted)
    {
        using var heroes = CloseUps.Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        foreach (var hero in heroes)
            if (isWanted(hero) && !list.Contains(hero)) list.Add(hero);
    }
}
