namespace Fablemarch.Lobby;

/// <summary>
/// Shows a 3D model of one hero as he looks in battle, with his skin, spray and item. The player can turn it by
/// dragging.
/// </summary>
public sealed partial class Hero3DViewer : Screen
{
    int cheered; // ID of the model that has cheered already. The model itself is not stored, so that it can be freed.
    Outfit worn;
    int standing; // ID of the hero whose model is shown, or was shown last.
    string arrival = "on"; // Movement with which the next model appears.

    /// <summary>
    /// Levels that both a hero's rank and his tech must reach for each medal, from the lowest medal to the highest.
    /// </summary>
    public static IReadOnlyList<int> Medals { get; } = [10, 30, 50, 70];

    /// <summary>Portrait with the hero's model.</summary>
    public required Portrait HeroPlace { get; set; }

    public Image? FloorImage { get; set; }

    /// <summary>Name and levels, for screens that show them nowhere else.</summary>
    public Label? HeroDescLeft { get; set; }

    /// <summary>Text between name and levels. A line break if the label is too narrow for both.</summary>
    public string Separator { get; set; } = " · ";

    public Label? PowerText { get; set; }

    public Label? RankText { get; set; }

    public Label? TechText { get; set; }

    public Image? PatternImage { get; set; }

    public Label? PatternName { get; set; }

    public Label? PatternDesc { get; set; }

    public Image? HeroGrade { get; set; }

    public Image? Feature { get; set; }

    public Image? AttackType { get; set; }

    public Image? ChainKind { get; set; }

    TweenPlayer Entrance => HeroPlace.Object.GetOrAdd<TweenPlayer>();

    /// <summary>The shown hero.</summary>
    [NotCopied]
    public HeroData? LastUpdateHeroData { get; set; }

    /// <summary>
    /// Returns the index of the highest medal that a hero with this rank and tech has, from 0 to 3; -1 for none.
    /// </summary>
    public static int GradeOf(int rank, int tech) => Medals.Count(level => Math.Min(rank, tech) >= level) - 1;

    /// <summary>Shows a hero with his levels and grade.</summary>
    /// <param name="hero">Null to show the current hero again.</param>
    public void SetData(HeroData? hero)
    {
        if ((hero ?? LastUpdateHeroData) is not { } shown) return;
        bool isOther = shown != LastUpdateHeroData;
        if (isOther) // Speech and effects belong to the previous hero.
        {
            silentAt = 0;
            CloseEffect();
        }
        LastUpdateHeroData = shown;
        var unit = shown.UNIT_SCRIPT;
        var floor = FloorImage.OrNull()?.Object;
        var oldFloor = isOther && HeroPlace.ShowsFigure && floor != null ? Interface.Capture(floor) : null;
        if (FloorImage != null) FloorImage.Sprite = unit.GetFloorImage();
        Describe(shown, unit);
        if (oldFloor != null) Afterimage.FadeInFrontOf(floor!, oldFloor);
        worn = default;
    }

    public void UpdateRankTechText(int rank, int tech)
    {
        Write(RankText, $"{rank}");
        Write(TechText, $"{tech}");
    }

    /// <summary>Shows the hero's power.</summary>
    /// <param name="power">0 for the hero's own power.</param>
    public void UpdatePower(int power)
    {
        if (PowerText != null) PowerText.Show(power > 0 ? power : LastUpdateHeroData!.Power, "#,##0");
    }

    public void UpdateHeroGrade(int rank, int tech)
    {
        int grade = GradeOf(rank, tech);
        Mark(HeroGrade, grade < 0 ? null : $"wardrobe/grade_{grade}");
    }

    /// <summary>Shows the hero's model, or hides it while a panel needs the space.</summary>
    public void TurnActivePlace(bool on) => HeroPlace.Object.Active = on;

    /// <summary>Removes the figure that the template contains as a placeholder.</summary>
    protected override void OnCreate()
    {
        HeroPlace.Figure = "";
        Entrance.Tweens = Loop.Assets.Load<Tweens>("moves/hero_enter");
        HeroPlace.Replacing = Replace;
    }

    protected override void OnHide() => CloseEffect();

    /// <summary>
    /// Updates the model when the hero's skin, spray or item has changed. Each new model cheers once.
    /// </summary>
    protected override void OnLate()
    {
        if (LastUpdateHeroData is not { } hero || !GameMaster.Instance.isLoadingComplete) return;
        var outfit = Outfit.Tried(hero);
        if (outfit != worn)
        {
            (worn, cheered) = (outfit, 0);
            HeroPlace.Outfit = outfit;
        }
        var figure = HeroPlace.Model;
        if (figure == null || figure.Id == cheered) return;
        cheered = figure.Id;
        Entrance.Play(arrival);
        (standing, arrival) = (hero.ID, "on");
        PlayCheer();
    }

    /// <summary>
    /// Lets the previous hero leave, because the next one comes. If the hero has only changed his clothes, the previous
    /// ones fade.
    /// </summary>
    void Replace()
    {
        var place = HeroPlace.Object;
        if (standing == LastUpdateHeroData!.ID)
        {
            arrival = "changed";
            Afterimage.FadeInFrontOf(place, Interface.Capture(place));
            return;
        }
        arrival = "next";
        Afterimage.Leave(place, Loop.Assets.Load<Tweens>("moves/hero_leave")!);
    }

    static void Write(Label? label, string text)
    {
        if (label != null) label.Text = text;
    }

    /// <summary>Shows a mark, or hides it without a picture.</summary>
    static void Mark(Image? mark, string? sprite)
    {
        if (mark == null) return;
        mark.Object.Active = sprite != null;
        if (sprite != null) mark.Sprite = Resources.Load<Sprite>(sprite);
    }

    void Describe(HeroData hero, StageUnitScript unit)
    {
        UpdateRankTechText(hero.Rank, hero.Tech);
        UpdatePower(0);
        UpdateHeroGrade(hero.Rank, hero.Tech);
        string name = UIColor.OnDark(hero.GetName());
        Write(HeroDescLeft, hero.Level == "" ? name : name + Separator + hero.Level);
        var pattern = PatternScript.GET(unit.pattern_id);
        if (PatternImage != null) PatternImage.Sprite = pattern?.GetImage();
        Write(PatternName, pattern?.GetName() ?? "");
        Write(PatternDesc, pattern?.GetDesc() ?? "");
        Mark(Feature, $"feature/feature_{(int)unit.feature}");
        Mark(AttackType, unit.IsMelee() ? "mark/melee" : "mark/range");
        Mark(ChainKind, $"mark/chain_{(int)unit.chain_kind}");
    }
}
