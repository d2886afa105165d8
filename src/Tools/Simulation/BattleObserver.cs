namespace Fablemarch.Tools;

/// <summary>
/// Reports the result of a simulated battle, which isn't sent to the server, and stops the battle.
/// </summary>
sealed class BattleObserver : Component
{
    readonly IdleUnitObserver idle = new();
    readonly SupplyBoxObserver boxes = new();
    readonly HitRateObserver reach = new();
    readonly ChainAttackObserver ending = new();
    BattleResult? result;
    bool isEndingOffered;
    double loaded;

    public event Action<BattleResult> Ended = delegate { };

    /// <summary>The player who leads the battle; null if it is only watched.</summary>
    public SimulatedPlayer? Player { get; set; }

    /// <summary>
    /// Observes the next battle that is loaded, and reports its result. The battle may take place on several fields.
    /// </summary>
    /// <param name="settings">Options of the simulated player.</param>
    public static void ObserveNext(Settings settings, Action<BattleResult> ended)
    {
        var master = GameMaster.Instance;
        var player = SimulatedPlayer.Of(settings);
        var countsTargets = settings.Text("skills") == "yes";
        // Before that, the previous battle may still be open. It would count as the one to observe.
        master.SceneLoaded += Watch;

        void Watch(GameMaster.SceneType scene)
        {
            master.SceneLoaded -= Watch;
            var watch = new SceneObject("Watch", Loop.Current.Scenes.Persistent).Add<BattleObserver>();
            watch.Player = player;
            if (countsTargets) watch.CountTargets();
            watch.Ended += ended;
        }
    }

    /// <summary>
    /// Starts to count how often skills reach their targets, for <see cref="BattleResult.Skills"/>. This costs memory
    /// throughout the battle.
    /// </summary>
    public void CountTargets() => Command.Sent += reach.OnCommand;

    protected override void OnLate()
    {
        if (BattleContext.IsOpen)
        {
            BattleContext.Controller?.IsReported = false;
            ending.Update();
            Player?.Reach().OrNull()?.Tap();
        }
        if (!BattleContext.IsOver) return;
        var controller = BattleContext.Controller!;
        result ??= CreateResult(controller); // Before the losing side falls, because then all its units count as dead.
        if (CommandManager.Instance.commandMode != CommandManager.Mode.CLIENT) return; // The log isn't complete yet.
        controller.StopAll();
        Object.Destroy(); // The scene may stay for the next battle, which has an observer of its own.
        Ended(result with { Log = UIDataManager.Instance.battleLog });
    }

    protected override void OnCreate()
    {
        loaded = Clock.RealNow;
        Command.Sent += ending.OnCommand;
        Every(IdleUnitObserver.CheckInterval, () =>
        {
            idle.Update();
            boxes.Update();
            isEndingOffered |= BattleContext.IsOpen
                && BattleContext.Controller is { isStart: true, isOver: false }
                && BattleContext.Field.chainAttackManager.IsOffered;
        });
    }

    protected override void OnDestroy()
    {
        Command.Sent -= ending.OnCommand;
        Command.Sent -= reach.OnCommand;
    }

    BattleResult CreateResult(StagePlayController controller)
    {
        // The clock may also have decided, while nobody is there between two waves.
        bool isWon = !controller.IsDefeated && AreEnemiesDefeated(controller);
        BattleResult.Hero[] heroes = [.. BattleContext.Heroes.heroStatus.Select(Describe)];
        return new(isWon, BattleContext.Clock.GetTime(), heroes, idle.Found, "")
        {
            SecondsSinceLoading = Clock.RealNow - loaded,
            IsChainAttackOffered = isEndingOffered,
            Own = ending.Seen,
            Boxes = boxes.Seen,
            Opened = boxes.Opened,
            Skills = [.. reach.Skills],
        };
    }

    static bool AreEnemiesDefeated(StagePlayController controller)
    {
        if (BattleContext.Heroes is LeagueHeroManager lineups) return lineups.CheckRedDefeat();
        if (!BattleMode.Current.IsSummon) return controller.isMobDefeat();
        return BattleContext.Units.GetSuperMonster()?.Get<StageUnitStatus>()!.isDie() != false;
    }

    static BattleResult.Hero Describe(StageUnitStatus hero)
    {
        var stat = hero.dmgStat;
        float life = MathF.Min(1, (float)hero.GetCurrentHP() / hero.GetBaseHP());
        float damage = stat.commonGiveDamage + stat.skillGiveDamage;
        float suffered = stat.commonGetDamage + stat.skillGetDamage;
        return new(hero.getUnit().id, hero.isEnd(), life, damage, suffered, stat.healPoint, stat.skillUseCount,
            stat.killCount);
    }
}
