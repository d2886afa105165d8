namespace Fablemarch.Lobby;

/// <summary>
/// Screen of the war island (players: Drumrock), from which defence, summon and conquest battles are opened. A bridge
/// shows one candle for each defence round that the player has held.
/// </summary>
public sealed class WarIslandView : Screen, IEarlyLoader
{
    /// <summary>
    /// Highest number of candles that are shown: one for each round of the defence that the player has won. More
    /// couldn't be told apart.
    /// </summary>
    const int MostCandles = 40;

    const int LastRoundWithoutRareDrops = 9; // Up to this round of a defence, enemies drop no super mods.

    /// <summary>The super monster that is shown. It may change on the page for summons.</summary>
    (int Id, int Rank, int Health) shown;

    public enum WIView { Main, Defence, Summon, Conquest, Competition }

    public required CandleEffect Candles { get; set; }
    public required SceneObject Giant { get; set; }
    public required Label DefenceText { get; set; }
    public required Label SummonText { get; set; }
    public required Label SummonState { get; set; }
    public required Image SummonImage { get; set; }

    /// <summary>Label with the highest rank at which the player can take part in conquests.</summary>
    public required Label ConquestText { get; set; }

    static UserRecord Record => UserRecord.Instance;

    static (int Id, int Rank, int Health) Current => (Record.SummonID, Record.SummonRank, Record.GetSummonCoreHP());

    static string Shut => Lang.Format("DRUMROCK_SHUT", SummonRanks.UnlockStage);

    UIView Pages => Object.Get<UIView>()!;

    /// <summary>
    /// Returns the remaining health of the player's super monster as text, or that it isn't summoned.
    /// </summary>
    public static string StateOf(UserRecord record) => record switch
    {
        { SummonRank: 0 } => Lang.MSG("SUMMON_INIT"),
        _ when record.GetSummonCoreHP() == 0 => Lang.MSG("SUMMON_RETRY"),
        _ => $"{Digits.Text(GameMaster.Instance.GetSummonHPRate())}{Lang.PERCENT}",
    };

    public void OnClickDefence() => Pages.PushView((int)WIView.Defence);

    /// <summary>Opens the summons. They and the conquests are unlocked by the same stage.</summary>
    public void OnClickSummon()
    {
        if (SubViewConquest.IsOpen) Pages.PushView((int)WIView.Summon);
        else ExplainLock("SUMMON");
    }

    public void OnClickConquest()
    {
        if (SubViewConquest.IsOpen) Pages.PushView((int)WIView.Conquest);
        else ExplainLock("CONQUEST");
    }

    /// <summary>Tells the player which stage unlocks a place.</summary>
    /// <param name="place">Name of what the stage unlocks.</param>
    static void ExplainLock(string place) =>
        TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_WARISLAND_SUMMON_NO_OPEN,
        [StageDataScript.GET(SummonRanks.UnlockStage)?.Name ?? "", Lang.MSG(place)]);

    /// <summary>Explains the conquest competition, which isn't open.</summary>
    public void OnClickCompetition() =>
        TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_CONQUEST_COMPETITION, []);

    bool IEarlyLoader.IsLoaded(string? data) =>
        StageUnitScript.GET(Record.SummonID) is not { } superMonster
        || Loop.Meshes.Prepare(Loop.Assets.Load<Model>(superMonster.template)!);

    protected override void OnCreate()
    {
        (Pages.InitAction, Pages.ReturnAction) = (Open, static () => { });
    }

    protected override void OnShow()
    {
        int held = Record.TotalDefenceRound;
        DefenceText.Text = Lang.Format("DEFENCE_LAST_ROUND", held);
        (Candles.Row, Candles.Object.Active) = (Math.Min(held, MostCandles), held > 0);
        ConquestText.Text = SubViewConquest.IsOpen
            ? Lang.Format("Grade",
                SubViewConquest.RANK_STR[Math.Clamp(Record.TotalConquestRank, 0, ConquestRanks.Highest)])
            : Shut;
        ShowSuperMonster();
    }

    protected override void OnFrame()
    {
        if (shown != Current) ShowSuperMonster();
    }

    void ShowSuperMonster()
    {
        shown = Current;
        var superMonster = StageUnitScript.GET(Record.SummonID);
        Giant.Active = superMonster != null;
        SummonText.Text = superMonster?.name ?? "--";
        SummonState.Text = SubViewConquest.IsOpen ? StateOf(Record) : Shut;
        if (superMonster == null) return;
        SummonImage.Sprite = Resources.Load<Sprite>($"icons/summon/{superMonster.template}_bt");
        Giant.Get<Figure>()!.Model = Loop.Assets.Load<Model>(superMonster.template);
        var animation = Giant.Get<AmbientAnimation>()!;
        (animation.Grey, animation.Pace) = Record.SummonRank == 0 ? (0.45f, 0.15f) : (0, 0.6f);
    }

    void Open(string? data)
    {
        if (data == "defence") OnClickDefence();
        else if (data == "summon") OnClickSummon();
        else if (data == "conquest") OnClickConquest();
    }

    /// <summary>
    /// Whether a higher chance of super mods can be bought for the defence. In its first rounds, no super mods drop.
    /// </summary>
    public static bool DefenceHasRareDrops => Record.TotalDefenceRound > LastRoundWithoutRareDrops;
}
