namespace Fablemarch.Lobby;

/// <summary>
/// Page of the book about a hero or a lineup: on the left the heroes, on the right either skills and records or the
/// reviews.
/// </summary>
public sealed class BookHeroInfoView : Screen
{
    HeroData[] setups = [];
    HeroData? basic, shown;
    int nowHeroIndex;

    public required BookHeroLineupPanel HeroLineupPanel { get; set; }
    public required LineupCarousel LineupCarousel { get; set; }
    public required BookHeroRecordPanel HeroRecordPanel { get; set; }
    public required BookHeroCommentPanel HeroCommentPanel { get; set; }
    public required SceneObject JoinRecordButton { get; set; }
    public required SceneObject CommentInfoButton { get; set; }
    public required SceneObject CommentRegisterButton { get; set; }

    /// <summary>The selected hero with the equipment of the selected review, or without equipment.</summary>
    public HeroData? SelectedHeroData => setups.ElementAtOrDefault(nowHeroIndex);

    bool IsFive => setups.Length > 1;

    BookHeroLineupPanel LeftPage => IsFive ? LineupCarousel.Page : HeroLineupPanel;

    /// <summary>Opens the page of a hero.</summary>
    /// <param name="isFace">Whether the page opens with skills and records; else it opens with the reviews.</param>
    public void SetData(int hero_id, bool isFace, int skin_id)
    {
        Open([hero_id], isFace);
        HeroLineupPanel.SetHeroSkin(skin_id);
    }

    /// <summary>Opens the page of a lineup, with the middle hero in front.</summary>
    public void SetData(int[] lineup, bool isFace) => Open(lineup, isFace);

    public void OnClickJoinRecord() => ShowPage(isRecord: true);

    public void OnClickCommentInfo() => ShowPage(isRecord: false);

    public void OnClickCommentRegister() => HeroCommentPanel.OnClickCommentRegister();

    protected override void OnCreate()
    {
        HeroCommentPanel.OnChange = (heroes, formation) =>
        {
            setups = heroes;
            if (IsFive) LineupCarousel.SetData(heroes, formation, nowHeroIndex);
            ShowHero();
        };
        LineupCarousel.Stepped = index =>
        {
            nowHeroIndex = index;
            HeroCommentPanel.SetDataForLineup(index);
            ShowHero();
            SlideIn.Play(HeroRecordPanel.Object, HeroCommentPanel.Object);
        };
    }

    protected override void OnFrame()
    {
        CommentRegisterButton.Active = HeroCommentPanel.Object.Active && HeroCommentPanel.CanWrite;
        ShowNumbers();
    }

    void Open(int[] heroes, bool isFace)
    {
        nowHeroIndex = heroes.Length / 2;
        HeroLineupPanel.Object.Active = heroes.Length == 1;
        LineupCarousel.Object.Active = heroes.Length > 1;
        basic = shown = null;
        ShowPanels(isFace);
        HeroCommentPanel.SetData(heroes); // Shows the heroes without equipment until the reviews have arrived.
        ShowNumbers();
    }

    /// <summary>Hides the hero's values while the review that determines them is being loaded.</summary>
    void ShowNumbers() =>
        LeftPage.Numbers.Active = HeroRecordPanel.Object.Active || !HeroCommentPanel.IsLoading;

    void ShowPage(bool isRecord)
    {
        var (next, before) = isRecord
            ? (HeroRecordPanel.Object, HeroCommentPanel.Object)
            : (HeroCommentPanel.Object, HeroRecordPanel.Object);
        if (before.Active) Afterimage.Fade(before);
        ShowPanels(isRecord);
        ShowHero();
        SlideIn.Appear(next);
    }

    void ShowPanels(bool isRecord)
    {
        (HeroRecordPanel.Object.Active, CommentInfoButton.Active) = (isRecord, isRecord);
        (HeroCommentPanel.Object.Active, JoinRecordButton.Active) = (!isRecord, !isRecord);
    }

    /// <summary>
    /// Updates the page for the selected hero. On the tab with skills and records, he is shown without the equipment of
    /// a review.
    /// </summary>
    void ShowHero()
    {
        if (SelectedHeroData is not { } hero) return;
        bool isRecord = HeroRecordPanel.Object.Active;
        if (basic?.ID != hero.ID) basic = ReviewSubject.WithoutReview(hero.ID);
        var now = isRecord ? basic : hero;
        if (now == shown) return;
        shown = now;
        LeftPage.SetData(now);
        if (isRecord) HeroRecordPanel.SetData(now);
    }
}
