namespace Fablemarch.Battle;

/// <summary>
/// One kind of battle and all that sets it apart: the way in, its rules, and what is said of it
/// afterwards. Who wants to know in which one he is asks <see cref="Current"/>.
/// It keeps nothing itself: what lasts longer than a question belongs to the battle or to the account.
/// </summary>
public abstract class BattleMode
{
    /// <summary>In the order of <see cref="GameMaster.SceneType"/>.</summary>
    static readonly IReadOnlyList<BattleMode> all =
        [new NoBattle(), new WorldMode(), new LeagueMode(), new SummonMode(), new DefenceMode(), new FriendlyMode(), new ConquestMode(), new TombstoneMode()];

    const int ShortRun = 10;

    /// <summary>That of the loaded scene; outside of battles one that says no to everything.</summary>
    public static BattleMode Current => Get(GameMaster.Instance.LoadedScene);

    public abstract GameMaster.SceneType Type { get; }

    // The way in and out.

    public abstract LineupManager.KIND Lineup { get; }

    /// <summary>Nobody sets out with an empty place.</summary>
    public virtual bool NeedsFullLineup => false;

    /// <summary>The scene with its field.</summary>
    public abstract string Scene { get; }

    /// <summary>The text that asks for the price of a single battle.</summary>
    public virtual string Question => "";

    /// <summary>What the player is told when it may not begin.</summary>
    public virtual string? BlockedReason => null;

    /// <summary>What plays while it lasts.</summary>
    public virtual string Music => "BGM_War";

    /// <summary>How many may be fought in a row.</summary>
    public virtual int MaxSeriesLength => ShortRun;

    /// <summary>No try is left until tomorrow.</summary>
    public virtual bool IsOverForToday => false;

    // Its rules.

    /// <summary>It has a name, a story, and a boss who shows himself.</summary>
    public virtual bool HasStory => false;

    /// <summary>Two lineups against each other.</summary>
    public virtual bool IsDuel => false;

    /// <summary>Enemies come wave by wave to one place; else the heroes go to them, section by section.</summary>
    public virtual bool HasWaves => false;

    /// <summary>A place is held: later waves stand about already, with their bosses among them, and the fallen may return.</summary>
    public virtual bool IsDefence => false;

    /// <summary>Against one colossal: only its core's death ends it.</summary>
    public virtual bool IsSummon => false;

    /// <summary>What a battle brings comes with its result; else later, or never.</summary>
    public virtual bool RewardsImmediately => true;

    // What is said of it.

    /// <summary>Its points are compared with those of others.</summary>
    public virtual bool IsRanked => false;

    /// <summary>Won or lost, it moves the player in a table.</summary>
    public virtual bool HasRanking => false;

    /// <summary>What its result says above the heroes.</summary>
    protected virtual string ResultTitle => "";

    /// <summary>The same of the battle that is fought now, in one line.</summary>
    public string Name => ResultTitle.Replace('\n', ' ');

    public static BattleMode Get(GameMaster.SceneType type) => all[Math.Max(0, (int)type)];

    /// <summary>That into which such a lineup would set out now.</summary>
    public static BattleMode Get(LineupManager.KIND lineup) => Get(lineup, GameMaster.Instance.IsTombstone);

    /// <param name="isTomb">The five of the tales march to the Quiet Stones.</param>
    public static BattleMode Get(LineupManager.KIND lineup, bool isTomb) =>
        lineup == LineupManager.KIND.WORLD && isTomb ? Get(GameMaster.SceneType.TOMBSTONE) : all.FirstOrDefault(mode => mode.Lineup == lineup, all[0]);

    /// <summary>The gold for so many battles in a row.</summary>
    /// <param name="discount">What is left of it thanks to the company's research, from 0 to 1.</param>
    public virtual int Price(int count, float discount) => 0;

    /// <summary>The player wants it: what he has chosen for the next time is kept.</summary>
    public virtual void SaveChoices() { }

    /// <summary>Asks the server for the battle, keeps all that it answers, and says what the loading screen shows; null when there will be none.</summary>
    /// <param name="run">How many battles the player begins; 0 for one that follows by itself.</param>
    public abstract void Request(int run, [Owned] Action<BattlePreview?> answered);

    public abstract BattleLoader.Loader CreateLoader();

    /// <summary>Back to where it was chosen.</summary>
    public abstract void Leave();

    /// <summary>Where its field ends.</summary>
    public virtual Collider Wall(StageResourceManager field) => field.worldWall;

    /// <summary>How much of itself a unit brings into it.</summary>
    public virtual Handicap HandicapOf(HeroData unit, bool isBlue) => Handicap.None;

    /// <summary>Whoever knows the tales well may fight more of them in a row.</summary>
    protected int SeriesBySync()
    {
        var player = UserData.Instance;
        int most = player.GetSyncRate(player.Exp) switch { < 50 => 10, < 99 => 15, _ => 20 };
        return most + (player.ValidSuperPassTime() ? 10 : 0) + ClanData.Instance.GetSerialCountUpValue(Lineup);
    }

    protected static int SeriesByTries(int most, int left) => Math.Min(Math.Max(ShortRun, most), left);

    /// <summary>Where an end is no defeat, for all that was held before: what the ribbon says then.</summary>
    internal virtual (string Title, string Comfort)? ConsolationTexts => null;

    internal virtual ResultHeader Head(ResultUIData result) =>
        new(result.isWin ? ResultHeader.End.Won : ResultHeader.End.Lost, ResultTitle, Lang.MSG("BATTLE_START"), IsBothSides: IsDuel);

    /// <summary>Where the book shows with whom others have won it.</summary>
    public virtual LineupRankingPage Page(ResultUIData result) => new(1, 0, 0);

    /// <summary>The lobby, and whatever comes before it.</summary>
    sealed class NoBattle : BattleMode
    {
        public override GameMaster.SceneType Type => GameMaster.SceneType.UIFLOW;

        public override LineupManager.KIND Lineup => LineupManager.KIND.MAX;

        public override string Scene => "MainUI";

        public override string Music => "BGM_UI_Stereo";

        public override void Request(int run, [Owned] Action<BattlePreview?> answered) => answered(null);

        public override BattleLoader.Loader CreateLoader() => throw new InvalidOperationException("This is no battle.");

        public override void Leave() { }
    }
}
