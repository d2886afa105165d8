namespace Fablemarch.Lobby;

/// <summary>Sees how a battle ends, and stops before its result is told: there is no account that it counts for.</summary>
sealed class BattleObserver : Component
{
    readonly IdleUnitObserver idle = new();
    readonly SupplyBoxObserver boxes = new();
    readonly HitRateObserver reach = new();
    readonly ChainAttackObserver ending = new();
    BattleResult? result;
    bool isEndingOffered;

    public event Action<BattleResult> Ended = delegate { };

    /// <summary>Of whoever leads the fight; without one it is only watched.</summary>
    public SimulatedPlayer? Player { get; set; }

    /// <summary>Hears how the battle ends that is loaded next, on however many fields it is fought.</summary>
    /// <param name="settings">Say what the player does meanwhile.</param>
    public static void ObserveNext(Settings settings, Action<BattleResult> ended)
    {
        var (master, player) = (GameMaster.Instance, SimulatedPlayer.Of(settings));
        bool isCountingHits = settings.Text("hits") == "yes";
        master.SceneLoaded += Watch; // Until then the battle before may still lie there, and is over.

        void Watch(GameMaster.SceneType scene)
        {
            master.SceneLoaded -= Watch;
            var watch = new SceneObject("Watch", Loop.Current.Scenes.Persistent).Add<BattleObserver>();
            watch.Player = player;
            watch.Ended += ended;
            if (isCountingHits) Command.Sent += watch.reach.Hear; // That costs memory in every fight.
        }
    }

    protected override void OnLate()
    {
        if (BattleContext.IsOpen)
        {
            ending.Look();
            Player?.Reach().OrNull()?.Tap();
        }
        if (!BattleContext.IsOver) return;
        var controller = BattleContext.Controller!;
        result ??= Look(controller); // At once: afterwards all losers fall, whoever they are.
        if (CommandManager.Instance.commandMode != CommandManager.Mode.CLIENT) return; // The log is not complete.
        controller.StopAll();
        Object.Destroy(); // The scene may stay for the next battle, which has a watch of its own.
        Ended(result with { Log = UIDataManager.Instance.battleLog });
    }

    protected override void OnCreate()
    {
        Command.Sent += ending.Hear;
        Every(IdleUnitObserver.Pause, () =>
        {
            idle.Look();
            boxes.Look();
            isEndingOffered |= BattleContext.IsOpen
                && BattleContext.Controller is { Destroyed: false, isStart: true, isOver: false }
                && BattleContext.Field.chainAttackManager.IsOffered;
        });
    }

    protected override void OnDestroy()
    {
        Command.Sent -= ending.Hear;
        Command.Sent -= reach.Hear;
    }

    BattleResult Look(StagePlayController controller) => new(
        !controller.IsDefeated // Also by the clock, while nobody stands there between two waves.
            && (BattleContext.Heroes is LeagueHeroManager lineups
                ? lineups.CheckRedDefeat()
                : BattleMode.Current.IsSummon ? BattleContext.Units.GetSuperMonster()?.Get<StageUnitStatus>()!.isDie() != false : controller.isMobDefeat()),
        BattleContext.Clock.GetTime(),
        [.. from hero in BattleContext.Heroes.heroStatus let stat = hero.dmgStat
            select new BattleResult.Hero(hero.getUnit().id, hero.isEnd(), MathF.Min(1, (float)hero.GetCurrentHP() / hero.GetBaseHP()),
                stat.commonGiveDamage + stat.skillGiveDamage, stat.commonGetDamage + stat.skillGetDamage, stat.healPoint, stat.skillUseCount,
                stat.killCount)],
            idle.Found, "") { IsChainAttackOffered = isEndingOffered, Own = ending.Seen, Boxes = boxes.Seen, Opened = boxes.Opened, Skills = [.. reach.Skills] };
}
