namespace Fablemarch.Lobby;

/// <summary>Card with a hero's abilities, which stays above his figure on the formation board.</summary>
public sealed class LineupHeroInfo : Component
{
    const float BoxScale = 0.75f; // Size of the card on the board, as a multiple of the template's size.
    const int LevelForOverclock = 50; // Rank and tech level from which a hero can be overclocked.

    static readonly Vector2 SIMPLE_NORMAL_POSITION = new(55, 155), SIMPLE_TOP_POSITION = new(70, 20),
        FULL_NORMAL_POSITION = new(0, 175),
        FULL_TOP_POSITION = new(0, 60);

    HeroData heroData = null!;
    LineupManager.KIND lineupKind;
    SceneObject prtObject = null!, SimpleUI = null!, FullUI = null!, GoHeroViewUI = null!;
    bool isFullView;

    /// <summary>Shows the card of a hero.</summary>
    /// <param name="box">A copy of <c>lobby/march/herocard</c>. It is destroyed together with this component.</param>
    public void SetData(HeroData hero, LineupManager.KIND kind, SceneObject box)
    {
        heroData = hero;
        lineupKind = kind;
        prtObject = box;
        SimpleUI = box.Part("SimpleUI");
        FullUI = box.Part("FullUI");
        GoHeroViewUI = box.Part("GoHeroViewUI");
        box.Active = true;
        box.Transform.LocalScale = new(BoxScale);
        GoHeroViewUI.Part<Button>("GoHeroView").Tapped = onClickGoHeroView;
        Fill();
        ViewChange(false);
        UpdatePosition(false);
    }

    public void UpdatePosition(bool isTopView)
    {
        SimpleUI.Get<Rect>()!.Offset = isTopView ? SIMPLE_TOP_POSITION : SIMPLE_NORMAL_POSITION;
        FullUI.Get<Rect>()!.Offset =
            GoHeroViewUI.Get<Rect>()!.Offset = isTopView ? FULL_TOP_POSITION : FULL_NORMAL_POSITION;
        if (Interface.Get(Loop).FromWorld(Transform.Position) is { } place) prtObject.Get<Rect>()!.Offset = place;
    }

    public void ViewChange(bool isFull)
    {
        isFullView = isFull;
        GoHeroViewButtonVisible(false);
    }

    /// <summary>Shows either the button that opens the hero's screen, or the card with his abilities.</summary>
    public void GoHeroViewButtonVisible(bool isVisible)
    {
        GoHeroViewUI.Active = isVisible;
        SimpleUI.Active = !isVisible && !isFullView;
        FullUI.Active = !isVisible && isFullView;
    }

    public void onClickGoHeroView() =>
        UIViewManager.Instance.PushView(View.hero,
            HeroBookView.BuildInitData(heroData.ID, lineupKind, main_to_hero: false));

    protected override void OnDestroy()
    {
        if (prtObject != null) prtObject.Destroy();
    }

    void Fill()
    {
        var unit = heroData.UNIT_SCRIPT;
        SimpleUI.Part<Label>("Grid/Rank").Show(heroData.Rank);
        SimpleUI.Part<Label>("Grid/Tech").Show(heroData.Tech);
        GoHeroViewUI.Part<Label>("UpgradeText").Text = Lang.MSG(
            heroData.Rank >= LevelForOverclock && heroData.Tech >= LevelForOverclock ? "OVERCLOCK" : "UPGRADE");
        var card = FullUI.Part("HeroPRT_XL");
        card.Part<Label>("Grid/Rank").Show(heroData.Rank);
        card.Part<Label>("Grid/Tech").Show(heroData.Tech);
        card.Part<Label>("PatternName").Text = PatternScript.GET(unit.pattern_id)?.GetName() ?? "";
        for (int i = 0; i < 3; i++) card.Part($"ChainKind{i + 1}").Active = (int)unit.chain_kind == i + 1;
        for (int i = 0; i < 8; i++) card.Part($"Feature{i}").Active = (int)unit.feature == i;
        card.Part("AttackMelee").Active = unit.IsMelee();
        card.Part("AttackRange").Active = !unit.IsMelee();
    }
}
