namespace Fablemarch.Lobby;

/// <summary>Sees how a battle ends, and stops before its result is told: there is no account that it counts for.</summary>
sealed class BattleWatch : Component
{
    readonly IdleWatch idle = new();
    readonly BoxWatch boxes = new();
    readonly ReachWatch reach = new();
    readonly EndingWatch ending = new();
    BattleResult? result;
    bool isEndingOffered;

    public event Action<BattleResult> Ended = delegate { };

    /// <summary>Of whoever leads the fight; without one it is only watched.</summary>
    public Hand? Hand { get; set; }

    /// <summary>Hears how the battle ends that is loaded next, on however many fields it is fought.</summary>
    /// <param name="settings">Say what the player does meanwhile.</param>
    public static void OverNext(Settings settings, Action<BattleResult> ended)
    {
        var (master, hand) = (GameMaster.Instance, Hand.Of(settings));
        master.SceneLoaded += Watch; // Until then the battle before may still lie there, and is over.

        void Watch(GameMaster.SceneType scene)
        {
            master.SceneLoaded -= Watch;
            var watch = new SceneObject("Watch", Loop.Current.Scenes.Kept).Add<BattleWatch>();
            watch.Hand = hand;
            watch.Ended += ended;
        }
    }

    protected override void OnLate()
    {
        if (Battle.IsOpen)
        {
            ending.Look();
            Hand?.Reach().OrNull()?.Tap();
        }
        if (!Battle.IsOver) return;
        var controller = Battle.Controller!;
        result ??= Look(controller); // At once: afterwards all losers fall, whoever they are.
        if (CommandManager.Instance.commandMode != CommandManager.Mode.CLIENT) return; // The log is not complete.
        controller.StopAll();
        Object.Destroy(); // The scene may stay for the next battle, which has a watch of its own.
        Ended(result with { Log = UIDataManager.Instance.battleLog });
    }

    protected override void OnCreate()
    {
        Command.Sent += ending.Hear;
        if (FoughtExhibit.TellsSkills) Command.Sent += reach.Hear;
        Every(IdleWatch.Pause, () =>
        {
            idle.Look();
            boxes.Look();
            isEndingOffered |= Battle.IsOpen
                && Battle.Controller is { Destroyed: false, isStart: true, isOver: false }
                && Battle.Field.chainAttackManager.IsOffered;
        });
    }

    protected override void OnDestroy()
    {
        Command.Sent -= ending.Hear;
        Command.Sent -= reach.Hear;
    }

    BattleResult Look(StagePlayController controller) => new(
        !controller.IsDefeated // Also by the clock, while nobody stands there between two waves.
            && (Battle.Heroes is LeagueHeroManager lineups
                ? lineups.CheckRedDefeat()
                : BattleMode.Now.IsHunt ? Battle.Units.GetSuperMonster()?.Get<StageUnitStatus>()!.isDie() != false : controller.isMobDefeat()),
        Battle.Clock.GetTime(),
        [.. from hero in Battle.Heroes.heroStatus let stat = hero.dmgStat
            select new BattleResult.Hero(hero.getUnit().id, hero.isEnd(), MathF.Min(1, (float)hero.GetCurrentHP() / hero.GetBaseHP()),
                stat.commonGiveDamage + stat.skillGiveDamage, stat.commonGetDamage + stat.skillGetDamage, stat.healPoint, stat.skillUseCount,
                stat.killCount)],
            idle.Found, "") { IsEndingOffered = isEndingOffered, Own = ending.Seen, Boxes = boxes.Seen, Opened = boxes.Opened, Skills = [.. reach.Skills] };
}
