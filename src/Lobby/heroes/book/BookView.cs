using System.Text.Json;

namespace Fablemarch.Lobby;

/// <summary>The book of heroes: an album with everybody in it, and the page of whoever is opened.</summary>
public sealed class BookView : Screen
{
    HeroFace? beforeSelectFace;

    /// <param name="heroId">0 for the album.</param>
    /// <param name="skinId">What he wears at first; 0 for his own clothes.</param>
    /// <param name="showCommentView">Whether his page opens with what he can do, else with what is written about him.</param>
    public sealed record InitData(int heroId, int skinId, bool showCommentView);

    public required Layout HistoryContent { get; set; }
    public required Layout MythlogyContent { get; set; }
    public required Layout LiteratureContent { get; set; }
    public required SceneObject ListView { get; set; }
    public required BookHeroInfoView HeroInfoView { get; set; }

    public static string BuildInitData(int hero_id, bool showCommentView, int skin_id) => JsonSerializer.Serialize(new InitData(hero_id, skin_id, showCommentView));

    public void InitAction(string? data)
    {
        if (string.IsNullOrEmpty(data) || JsonSerializer.Deserialize<InitData>(data) is not { } opened || StageUnitScript.GET(opened.heroId) is not { kind: Unit.KIND.HERO }) return;
        Turn(isPage: true);
        HeroInfoView.SetData(opened.heroId, opened.showCommentView, opened.skinId);
    }

    /// <summary>The way back leads to the album, where his stamp is still marked.</summary>
    public void OnClickFace(HeroFace face)
    {
        if (beforeSelectFace != face) beforeSelectFace.OrNull()?.Deselected();
        beforeSelectFace = face;
        Turn(isPage: true);
        HeroInfoView.SetData(face.heroData!.ID, isFace: true, 0);
        TopPanel.SetBackActionForOnce(() => Turn(isPage: false));
    }

    protected override void OnCreate()
    {
        if (Object.Get<UIView>() is { } view) view.InitAction = InitAction;
    }

    /// <summary>Whoever has come since is in colour now.</summary>
    protected override void OnShow()
    {
        Turn(isPage: false);
        Fill(HistoryContent, Unit.RACE.HISTORY);
        Fill(MythlogyContent, Unit.RACE.MYTHOLOGY);
        Fill(LiteratureContent, Unit.RACE.LITERATURE);
    }

    protected override void OnHide() => TopPanel.SetBackActionForOnce(null);

    [Attaches]
    static void Attach()
    {
        GameMaster.Made += master => master.HandOffs[nameof(View.book)] = (page, row) => page == "hero" ? BuildInitData(row, showCommentView: false, 0) : null;
        ChattingPopupManager.ReviewOpened += heroes =>
        {
            if (heroes is [var hero]) UIViewManager.Instance.PushView(View.book, BuildInitData(hero, showCommentView: false, 0));
        };
    }

    void Turn(bool isPage) => (ListView.Active, HeroInfoView.Object.Active) = (!isPage, isPage);

    void Fill(Layout album, Unit.RACE race) =>
        album.Show(Array.FindAll(HeroData.HEROES_LIST, hero => hero.UNIT_SCRIPT.race == race), (stamp, hero) => stamp.Get<BookStamp>()!.SetData(hero, OnClickFace));
}
