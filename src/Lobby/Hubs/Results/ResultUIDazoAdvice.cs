using static Fablemarch.Lobby.DefeatAdvice;

namespace Fablemarch.Lobby;

/// <summary>
/// Page after a lost battle with advice from the character Rubadub, and a button that helps to follow it.
/// </summary>
public sealed class ResultUIDazoAdvice : Screen
{
    /// <summary>
    /// Space beside the text on the defeat page: with the button to the school (BesideSchool), and without it
    /// (MarginWithoutSchool).
    /// </summary>
    const float BesideSchool = 270, MarginWithoutSchool = 40;

    ADVICE_KIND adviceKind;

    /// <summary>
    /// Advice to lead the heroes, see <see cref="LeadingAdvice"/>. It replaces all other advice. Null if there is none.
    /// </summary>
    string? leading;

    LineupManager.KIND lineup;
    IReadOnlyList<HeroData> heroes = [], fighters = [];
    ResultUIData? advised;
    ResultUIAutoEquip dressing = null!;

    [NotCopied]
    public ResultUIManager Result { get; set; } = null!;

    public required ScenePreview LineupPreview { get; set; }

    /// <summary>Parent of the labels with the levels of the five heroes.</summary>
    public required SceneObject Levels { get; set; }

    public required Label DefeatHelpDesc { get; set; }
    public required Image Picture { get; set; }
    public required DefeatGains Gains { get; set; }

    /// <summary>Label with the seconds until the next battle of a series.</summary>
    public required Label Countdown { get; set; }

    public required SceneObject DefeatRewardRank { get; set; }
    public required SceneObject GoHeroButton { get; set; }
    public required SceneObject SchoolButton { get; set; }
    public required SceneObject AutoEquipButton { get; set; }
    public required SceneObject GoBookButton { get; set; }
    public required SceneObject LineupButton { get; set; }

    /// <summary>
    /// Small button that repeats the battle (Again), and the large one that replaces it if the player should do so
    /// (RetryButton).
    /// </summary>
    public required SceneObject Again { get; set; }

    public required SceneObject RetryButton { get; set; }

    /// <summary>
    /// Whether the page is open because the player has asked for it. After a defeat it also opens by itself.
    /// </summary>
    public bool IsAsked { get; private set; }

    bool CanImprove => heroes.Any(EquipmentAdvice.WouldImprove);

    public void InitUI(ResultUIData result, List<HeroData> fighters, ResultUIAutoEquip dressing)
    {
        heroes = [.. fighters.Take(LineupManager.MEMBEM_MAX)];
        this.fighters = fighters;
        this.dressing = dressing;
        lineup = BattleMode.Get(result.kind).Lineup;
        bool isKnown = advised == result;
        // After a defence, the page doesn't open by itself.
        IsAsked = isKnown || result.kind == GameMaster.SceneType.WARISLAND_DEFENCE;
        if (!isKnown)
        {
            advised = result;
            adviceKind = DefeatAdvice.Of(result.kind, fighters);
            leading = LeadingAdvice.Next(result.kind);
        }
        Gains.Show(result);
        DefeatRewardRank.Active = result.kind == GameMaster.SceneType.LEAGUE;
        DefeatRewardRank.GetBelow<Label>(hiddenToo: true)!.Text = result.GetWinPointString();
        ShowWay();
        for (int i = 0; i < LineupManager.MEMBEM_MAX; i++)
        {
            var plate = Levels.Children[i];
            plate.Active = i < heroes.Count;
            if (plate.Active)
                plate.Part<Label>("Text").Text =
                    $"{Lang.Format("HERO_RANK_NUMBER", heroes[i].Rank)}\n{Lang.Format("HERO_TECH_NUMBER", heroes[i].Tech)}";
        }
        // The tutorial explains the two numbers only after the first upgrade.
        Levels.Active = !ITutorial.Current.IsPlaying;
        LineupPreview.Preparing = place => Seat(place, heroes);
        Object.Active = IsAsked || adviceKind != ADVICE_KIND.RANK_TECH_UPGRADE || !IsBrief(result.kind)
            || (leading ?? DescribeReplacement(result.kind, heroes)) != null;
    }

    public void OnClickGoHeroView() => Result.OnClickGoHeroView();

    public void OnClickSchool() => GameMaster.Instance.SceneToUIFlow(View.click_school);

    public void OnClickGoBookView() => Result.OnClickGoBookView();

    public void OnClickLineup() => GameMaster.Instance.SceneToUIFlow(View.lineup, LineupView.BuildInitData(lineup));

    public void OnClickAutoEquip() => dressing.InitUI(heroes, () =>
    {
        // When all equipment is in use, upgrading heroes may help next.
        adviceKind = DefeatAdvice.Of(advised!.kind, fighters);
        ShowWay();
    });

    public void OnClickToUnit() => Result.GoUnitPanel();

    public void OnClickRetry() => Result.Retry();

    public void OnClickHome() => Result.ReturnMain();

    protected override void OnHide() => IsAsked = false;

    protected override void OnFrame()
    {
        Countdown.Text = Result.autoRetryText.Text; // This page covers the countdown of the result page.
        if (LineupPreview.Place.OrNull() is { ActiveInScene: true } place) PlaceLevels(place);
    }

    /// <summary>
    /// Moves the labels with the heroes' levels above their heads, where they cover neither hats nor weapons of any
    /// hero. The scene with the heroes exists until its picture is drawn.
    /// </summary>
    void PlaceLevels(SceneObject place)
    {
        const float AboveHead = 28; // Distance of the middle of a label from the highest point below it.
        const float BelowWords = 115; // Highest position of the label of the last hero, above whom Rubadub's words are.
        var camera = place.GetBelow<Camera>()!;
        var size = LineupPreview.Rect.Size;
        Span<(Vector2 Low, Vector2 High)> figures = stackalloc (Vector2 Low, Vector2 High)[heroes.Count];
        for (int i = 0; i < heroes.Count; i++)
        {
            var figure = place.Part<Figure>($"Seat{i}");
            var (low, high) = figure.MeasurePose();
            float depth = figure.Transform.Position.Z;
            figures[i] = (camera.ToPicture(low with { Z = depth }, size),
                camera.ToPicture(high with { Z = depth }, size));
        }
        for (int i = 0; i < heroes.Count; i++)
        {
            var label = Levels.Children[i].Get<Rect>()!;
            float middle = camera.ToPicture(place.Part($"Seat{i}").Transform.Position, size).X, top = figures[i].High.Y;
            foreach (var (low, high) in figures)
                if (MathF.Abs(middle - (low.X + high.X) / 2) < (label.Size.X + high.X - low.X) / 2)
                    top = MathF.Max(top, high.Y);
            float height = top + AboveHead;
            label.Offset = new(middle, i == LineupManager.MEMBEM_MAX - 1 ? MathF.Min(height, BelowWords) : height);
        }
    }

    /// <summary>
    /// Shows the figures of the heroes on the seats of the scene. Seats of missing heroes stay empty.
    /// </summary>
    static void Seat(SceneObject place, IReadOnlyList<HeroData> heroes)
    {
        for (int i = 0; i < LineupManager.MEMBEM_MAX; i++)
            HeroFigureSetup.Show(place.Part($"Seat{i}"), heroes.ElementAtOrDefault(i));
    }

    /// <summary>Shows the text of the advice and its button. Both change once the heroes are equipped.</summary>
    void ShowWay()
    {
        string? change = leading ?? DescribeReplacement(advised!.kind, heroes);
        string words = change ?? DescribeAdvice();
        var (way, picture) = FindButton(isLineupChange: change != null);
        foreach (var button in (ReadOnlySpan<SceneObject>)[RetryButton, SchoolButton, GoHeroButton, AutoEquipButton,
            GoBookButton, LineupButton])
        {
            button.Active = button == way;
        }
        Again.Active = way != RetryButton;
        Picture.Sprite = Resources.Load<Sprite>(picture);
        DefeatHelpDesc.Text = words;
        ShowBelow(words);
    }

    string DescribeAdvice() => adviceKind switch
    {
        ADVICE_KIND.RANK_TECH_UPGRADE => DescribeUpgrades(advised!.kind, heroes),
        ADVICE_KIND.MOD_ITEM_EQUIP =>
            Lang.MSG(CanImprove ? "DAZO_ADVICE_TO_WIN_BATTLE_1" : "DAZO_ADVICE_TO_WIN_BATTLE_2"),
        _ => DescribeStronger(heroes) ?? Lang.MSG("BATTLE_RESULT_DEFEAT_DESC6"),
    };

    /// <summary>Returns the button that helps to follow the advice, and the name of its picture.</summary>
    /// <param name="isLineupChange">Whether the advice is to change the lineup.</param>
    (SceneObject Button, string Picture) FindButton(bool isLineupChange)
    {
        if (leading != null) return (RetryButton, "nav/flag");
        if (isLineupChange) return (LineupButton, "nav/formation");
        switch (adviceKind)
        {
            case ADVICE_KIND.RANK_TECH_UPGRADE when GoldToFetch(advised!.kind, heroes) > 0:
                return (SchoolButton, "nav/school");
            case ADVICE_KIND.RANK_TECH_UPGRADE: return (GoHeroButton, "nav/upgrade");
            case ADVICE_KIND.MOD_ITEM_EQUIP when CanImprove: return (AutoEquipButton, "nav/item");
            case ADVICE_KIND.GO_BOOK_VIEW: return (GoBookButton, "nav/book");
            default: return (LineupButton, "nav/formation");
        }
    }

    /// <summary>
    /// Shows the text on the defeat page below, too, because the player sees it after closing this one, or sees it
    /// alone.
    /// </summary>
    void ShowBelow(string words)
    {
        var label = Result.DefeatPanel.FindBelow("Words")!.Get<Label>()!;
        var school = Result.DefeatPanel.FindBelow("School")!;
        label.Text = words;
        label.Rect.Extra = label.Rect.Extra with { X = SchoolButton.Active ? -BesideSchool : -MarginWithoutSchool };
        school.Active = SchoolButton.Active;
        school.Get<Button>()!.Tapped = OnClickSchool;
    }
}
