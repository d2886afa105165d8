namespace Fablemarch.Battle;

/// <summary>
/// Base class for one kind of battle, such as a league match: how it is started, its rules and its result texts. Has no
/// state of its own.
/// </summary>
public abstract class BattleMode
{
    /// <summary>All battle modes, in the order of <see cref="GameMaster.SceneType"/>.</summary>
    static readonly IReadOnlyList<BattleMode> all =
        [new NoBattle(), new WorldMode(), new LeagueMode(), new SummonMode(), new DefenceMode(), new FriendlyMode(),
            new ConquestMode(), new TombstoneMode()];

    // Number of battles that every player can start in a row, if enough attempts are left.
    const int MinSeriesLimit = 10;

    /// <summary>
    /// Mode of the loaded scene. Outside of battles this is <see cref="NoBattle"/>, for which all rules are false.
    /// </summary>
    public static BattleMode Current => Get(GameMaster.Instance.LoadedScene);

    public abstract GameMaster.SceneType Type { get; }

    // How it is started and left.

    public abstract LineupManager.KIND Lineup { get; }

    /// <summary>Whether a battle can only be started with five heroes.</summary>
    public virtual bool NeedsFullLineup => false;

    /// <summary>Name of the scene with the battlefield.</summary>
    public abstract string Scene { get; }

    /// <summary>Key of the text that asks whether the player wants to pay for a single battle.</summary>
    public virtual string Question => "";

    /// <summary>Message that explains why the battle can't be started now. Null if it can be started.</summary>
    public virtual string? BlockedReason => null;

    /// <summary>Name of the music during the battle.</summary>
    public virtual string Music => "BGM_War";

    /// <summary>Largest number of battles that the player can start in a row.</summary>
    public virtual int MaxSeriesLength => MinSeriesLimit;

    /// <summary>Whether the player has used up all attempts of the day.</summary>
    public virtual bool IsOverForToday => false;

    /// <summary>
    /// Key of the text that tells what becomes of a running battle if the player leaves it for a conquest.
    /// </summary>
    public virtual string WhatLeavingCosts => "CONQUEST_LEAVES_BATTLE";

    // Rules.

    /// <summary>Whether the battle has a title, story scenes and an entrance of the boss.</summary>
    public virtual bool HasStory => false;

    /// <summary>Whether two lineups of heroes fight each other.</summary>
    public virtual bool IsDuel => false;

    /// <summary>
    /// Whether monsters come in waves to one place. Otherwise the heroes walk from one section of the stage to the
    /// next.
    /// </summary>
    public virtual bool HasWaves => false;

    /// <summary>
    /// Whether the heroes defend one place against waves of monsters, round by round. Dead heroes can then be revived.
    /// </summary>
    public virtual bool IsDefence => false;

    /// <summary>
    /// Factor for the size at which units are drawn. Larger than 1 where enemies come from all sides, because the
    /// camera then stays far away.
    /// </summary>
    public float FigureScale => IsDefence ? 1.18f : 1;

    /// <summary>
    /// Whether the battle is won by destroying the core of a super monster (giant boss made of parts).
    /// </summary>
    public virtual bool IsSummon => false;

    /// <summary>Whether the rewards come with the result of the battle.</summary>
    public virtual bool RewardsImmediately => true;

    // Result.

    /// <summary>Whether the battle is rated with points that are compared with those of other players.</summary>
    public virtual bool IsRanked => false;

    /// <summary>Whether each result changes the player's position in a ranking.</summary>
    public virtual bool HasRanking => false;

    /// <summary>Title of the result. May have two lines.</summary>
    protected virtual string ResultTitle => "";

    /// <summary>Title of the current battle in one line.</summary>
    public string Name => ResultTitle.Replace('\n', ' ');

    public static BattleMode Get(GameMaster.SceneType type) => all[Math.Max(0, (int)type)];

    /// <summary>Returns the mode of a battle that would be started now with this lineup.</summary>
    public static BattleMode Get(LineupManager.KIND lineup) => Get(lineup, GameMaster.Instance.IsTombstone);

    /// <summary>Returns the mode that uses a kind of lineup.</summary>
    /// <param name="isTomb">True for a tombstone battle, which uses the lineup of the world stages.</param>
    public static BattleMode Get(LineupManager.KIND lineup, bool isTomb) =>
        lineup == LineupManager.KIND.WORLD && isTomb
            ? Get(GameMaster.SceneType.TOMBSTONE)
            : all.FirstOrDefault(mode => mode.Lineup == lineup, all[0]);

    /// <summary>Price in gold of several battles in a row, multiplied by the discount factor: 0.9 saves 10 %.</summary>
    /// <param name="discount">Factor from 0 to 1 that the clan's research gives.</param>
    public virtual int Price(int count, float discount) => 0;

    /// <summary>
    /// Saves the player's choices, to offer them again next time. Called when the player starts the battle.
    /// </summary>
    public virtual void SaveChoices() { }

    /// <summary>
    /// Requests the battle from the server and stores the reply in <see cref="SelectedBattle"/>. The callback receives
    /// null if the battle can't start.
    /// </summary>
    /// <param name="run">Number of battles that the player starts in a row. 0 if this battle follows another
    /// automatically.</param>
    public abstract void Request(int run, [Owned] Action<BattlePreview?> answered);

    public abstract BattleLoader.Loader CreateLoader();

    /// <summary>Returns to the screen on which the player has chosen the battle.</summary>
    public abstract void Leave();

    /// <summary>Collider of the wall around the battlefield that this mode uses.</summary>
    public virtual Collider Wall(StageResourceManager field) => field.worldWall;

    /// <summary>Factors for the strength of a unit in this mode.</summary>
    public virtual Handicap HandicapOf(HeroData unit, bool isBlue) => Handicap.None;

    /// <summary>
    /// Largest number of battles in a row, which depends on the player's sync rate (account progress), the super pass
    /// and the clan's research.
    /// </summary>
    protected int SeriesBySync()
    {
        var player = UserData.Instance;
        int most = player.GetSyncRate(player.Exp) switch { < 50 => 10, < 99 => 15, _ => 20 };
        return most + (player.ValidSuperPassTime() ? 10 : 0) + ClanData.Instance.GetSerialCountUpValue(Lineup);
    }

    protected static int GetSeriesLength(int most, int left) => Math.Min(Math.Max(MinSeriesLimit, most), left);

    /// <summary>
    /// Title and text of the result banner if a defence was lost after some rounds were won. Null otherwise.
    /// </summary>
    internal virtual (string Title, string Comfort)? ConsolationTexts => null;

    internal virtual ResultHeader CreateHeader(ResultUIData result) =>
        new(result.isWin ? ResultHeader.End.Won : ResultHeader.End.Lost, ResultTitle, Lang.MSG("BATTLE_START"),
            IsBothSides: IsDuel);

    /// <summary>Page of the ranking that shows with which lineups other players have won this battle.</summary>
    public virtual LineupRankingPage Page(ResultUIData result) => new(1, 0, 0);

    /// <summary>Mode for the lobby and all scenes before it, where no battle runs.</summary>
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
