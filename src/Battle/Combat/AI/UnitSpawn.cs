using Way = Fablemarch.Battle.MobAppearDirection.DIRECTION_KIND;

namespace Fablemarch.Battle;

/// <summary>
/// Controls the entrance of a unit: its delay, its kind of movement, and how other units are informed.
/// </summary>
sealed class UnitSpawn(StageAIHandler mind)
{
    bool isAnnounced;
    double entrance; // Point in time of the entrance.

    public int Wave { get; private set; }
    public float Delay { get; private set; }

    /// <summary>Metres that the unit walks from its start to its position in the fight.</summary>
    public int Distance { get; private set; }

    /// <summary>Whether the unit is already visible at its position before its section begins.</summary>
    public bool IsEarly { get; private set; }

    public Way Entrance { get; set; } = Way.MOVE;

    /// <summary>Distance and height of a jump in metres, and its length in seconds.</summary>
    public (float Distance, float Height, float Time) Arc { get; private set; }

    /// <summary>Position on the ground at which the unit arrives if it jumps or falls into the fight.</summary>
    public Vector3 Landing
    {
        get
        {
            var place = mind.Transform.Position;
            if (!mind.Object.ActiveInScene) place += mind.Transform.Forward * Arc.Distance;
            return place with { Y = 0 };
        }
    }

    /// <summary>Whether the entrance was started. True even while its initial delay is still running.</summary>
    public bool HasBegun { get; private set; }

    public void Set(int wave, float delay, int distance, bool isEarly)
    {
        Wave = wave;
        Delay = delay;
        Distance = distance;
        IsEarly = isEarly;
    }

    public void SetArc(float distance, float height, float time) =>
        (Arc, Entrance) = ((distance, height, time), Way.PARABOLIC);

    /// <summary>Seconds until the unit appears, after <see cref="EnterLater"/>. 0 from its appearance on.</summary>
    public float SecondsToEntrance => (float)Math.Max(0, entrance - mind.Clock.Now);

    /// <summary>Starts the entrance after the unit's delay.</summary>
    public void EnterLater()
    {
        entrance = mind.Clock.Now + Delay;
        (HasBegun, mind.isPause) = (true, false);
        mind.After(Delay, Enter);
    }

    public void Enter()
    {
        (HasBegun, mind.isPause) = (true, false);
        BeginWalk();
        mind.Prepare();
        var way = Entrance switch
        {
            Way.VINE => mind.unit.GetSpecialMoveDirection(),
            Way.MOB_ITEM => Way.MOVE,
            _ => Entrance,
        };
        if (way == Way.MOVE && !Unit.isMovableKind(mind.unit.kind))
        {
            EndWalk();
            mind.startAI();
            return;
        }
        if (!mind.Object.ActiveInScene) return;
        var value = new MobAppearDirection.AppearValue
        {
            speed = mind.battleData.GetMovingSpeed(), dist = Entrance == Way.PARABOLIC ? Arc.Distance : Distance,
            height = Arc.Height, time = Arc.Time
        };
        mind.Start(BattleContext.Field.mobAppearDirection.StartAppearDirection(way, mind.Object, value, IsEarly));
    }

    /// <summary>Activates the unit for its entrance. It can't be hit until it has arrived.</summary>
    public void BeginWalk()
    {
        if (mind.Object.Get<PartsAnimationHandler>() is { isDiePart: true }) return;
        mind.Appear();
        mind.StartAIEvent();
        mind.Prepare();
        mind.Movement.StandAside();
        mind.aniHandler.SetCollider(false);
        mind.StartShadow();
    }

    public void EndWalk()
    {
        Announce();
        ShowHealth();
        // A giant may have been wounded in an earlier battle.
        if (mind.isSuperMonsterPart) BattleContext.Units.GetSuperMonster()?.Get<SuperMonsterController>()?.SetHP();
        mind.aniHandler.SetCollider(true);
    }

    /// <summary>
    /// Makes the unit a possible target and lets the heroes choose their targets again. Has an effect only once.
    /// </summary>
    public void Announce()
    {
        if (isAnnounced) return;
        isAnnounced = true;
        mind.Prepare();
        mind.aniHandler.SetCollider(true);
        if (!Unit.isAttackableKind(mind.unit.kind)) return;
        using var heroes = mind.Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        foreach (var hero in heroes) hero.Get<StageAIHandler>()!.retargeting();
    }

    public void ShowHealth()
    {
        mind.Prepare();
        mind.status.setCurHp();
        mind.status.UpdateHP();
        mind.Object.Get<HeroStateManager>()?.TurnOnHP();
        mind.StartShadow();
    }

    /// <summary>
    /// Shows an effect where a unit placed by the map joins the blue team, and lets its enemies choose their targets
    /// again.
    /// </summary>
    public void ShowHelper()
    {
        if (BattleContext.Field.AppearEffect.OrNull() is { } template)
        {
            var effect = template.Copy(null, mind.Transform.Position, template.Transform.Rotation);
            effect.Active = true;
            if (effect.Get<FxEffect>() is { _totalTime: not 0 } about) effect.DestroyAfter(about._totalTime);
        }
        using var foes = mind.Loop.RentList<SceneObject>();
        BattleContext.Targets.getEnemyTeam(mind.Object, foes);
        foreach (var foe in foes) foe.Get<StageAIHandler>()!.retargeting();
    }
}
