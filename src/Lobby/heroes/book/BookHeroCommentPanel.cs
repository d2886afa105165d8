/*
 * Shows the reviews of one hero page by page, lets the player vote, write and delete, and displays
 * the equipment of the chosen review. SetData and the two sort buttons start over through Load;
 * Ask then requests one page and Take appends it, after which scrolling near the end calls Ask
 * again. The load counter ties a page reply to the list it was requested for. ShowSetup records
 * the chosen note and ShowNote reads it to mark the row, so the rows must be redrawn after a new
 * choice.
 */
using Fablemarch.Game.Net.Http;
using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>What others write about a hero, and how the writer of the chosen note dresses him.</summary>
public sealed class BookHeroCommentPanel : Screen
{
    /// <summary>
    /// Values of a vote as sent and as kept in note.recommend, where 0 means no vote.
    /// BookHeroInfoComment compares with the same numbers.
    /// </summary>
    const int Up = 1, Down = 2;
    const float NearEnd = 0.9f;

    readonly List<ReviewInfo> commentList = [];
    ReviewInfo? beforeCommentData;
    CommentSort sort;
    /// <summary>
    /// The page is the last one received, 0 before the first reply.
    /// </summary>
    int heroId, page, load;
    bool reqAdd, pageMax;

    enum CommentSort { Recommend, New }

    public required SceneObject UserCommentRecommendRegister { get; set; }
    public required SceneObject UserCommentNewRegister { get; set; }
    public required ScrollList UserCommentScrollView { get; set; }
    public required SceneObject NotEnoughData { get; set; }
    public required HeroSlots Setup { get; set; }
    public required Label ModNickname { get; set; }

    /// <summary>Another setup is shown.</summary>
    [NotCopied]
    public Action<HeroData> OnChangeHeroInfo { get; set; } = delegate { };

    /// <summary>Whether the player has this hero and knows him well; in the weeks of strategy everybody is asked to write.</summary>
    public bool CanWrite => HeroData.GET(heroId) is { IsOwn: true } hero && (HeroNote.MayWrite(hero) || EventRecord.Instance.CheckEventTime(EVENT_KIND.STRATEGY));

    public static bool IsOwn(ReviewInfo note) => note.nickname == UserData.Instance.Nickname;

    public void SetData(int hero)
    {
        heroId = hero;
        Load(CommentSort.Recommend);
        // Clears the previous hero's equipment at once; the first page of reviews then chooses a
        // note.
        ShowSetup(null);
    }

    public void OnClickRecommendRegister() => Load(CommentSort.Recommend);

    public void OnClickNewRegister() => Load(CommentSort.New);

    public void OnClickComment(ReviewInfo note)
    {
        ShowSetup(note);
        UserCommentScrollView.Refresh();
    }

    public void OnClickUp(ReviewInfo note) => Vote(note, Up);

    public void OnClickDown(ReviewInfo note) => Vote(note, Down);

    public void OnClickDeleteComment(ReviewInfo note) =>
        PopupMessage.QUESTION(null, "", Lang.MSG("COMMENT_DELETE_QUESTION"), "", true, () => AnalyticsHeroReviewDelete.Request(note.seq, reply =>
        {
            if (!reply.IsSucceed()) return;
            // Remove finds nothing if the list was reloaded while the request ran; the current
            // choice then stays as it is.
            if (commentList.Remove(note)) ShowList(commentList.FirstOrDefault());
            PopupMessage.MSG(null, "", Lang.MSG("COMMENT_DELETE_OK"), true, null);
        }), null);

    public void OnClickCommentRegister()
    {
        var hero = HeroData.GET(heroId)!;
        if (!HeroNote.MayWrite(hero)) PopupMessage.MSG_WARNING(null, Lang.MSG("REGISTER_HERO_COMMMENT_ERROR"), true, null);
        else BookCommentRegisterPopup.SHOW(heroId, (text, close) => HeroNote.Send(hero, text, () =>
        {
            // Runs only after a successful reply, so a refused text stays open in the popup for
            // correction.
            close();
            PopupMessage.MSG(null, "", Lang.FILLED("REGISTER_HERO_COMMMENT_OK2", hero.UNIT_SCRIPT.name), true, null);
            // The panel may have moved on to another hero before the reply came.
            if (hero.ID == heroId) Load(CommentSort.Recommend);
            ChattingPopupManager.Instance.AddReview(hero.ID);
        }));
    }

    protected override void OnCreate()
    {
        Setup.Open(weapon: false, bookmark: null);
        UserCommentScrollView.Area.Moved += () =>
        {
            if (!pageMax && !reqAdd && UserCommentScrollView.Area.Share.Y > NearEnd) Ask();
        };
    }

    /// <summary>From the first page on. Whatever was asked before comes too late.</summary>
    void Load(CommentSort order)
    {
        (sort, page, pageMax) = (order, 0, false);
        load++;
        commentList.Clear();
        UserCommentScrollView.Show(commentList, ShowNote);
        NotEnoughData.Active = false;
        Mark(UserCommentRecommendRegister, order == CommentSort.Recommend);
        Mark(UserCommentNewRegister, order == CommentSort.New);
        Ask();
    }

    void Ask()
    {
        int asked = load;
        reqAdd = true;
        AnalyticsHeroReviewList.Request(page + 1, (int)sort, heroId, reply =>
        {
            // Must come before reqAdd is reset: a late reply would otherwise unlock scrolling
            // while the newer request is still running.
            if (asked != load) return;
            reqAdd = false;
            // On failure the page number stays, so the next scroll near the end asks for the same
            // page again.
            if (reply.IsSucceed()) Take(reply);
        });
    }

    void Take(AnalyticsHeroReviewList reply)
    {
        // Judged by the raw reply, because the filter below drops notes on unknown heroes and
        // could empty a page that isn't the last.
        pageMax = reply.list.Length == 0;
        // The player's own note comes only with the first page, and goes on top.
        if (page++ == 0 && reply.mine != null) commentList.Add(reply.mine);
        commentList.AddRange(reply.list.Where(note => StageUnitScript.GET(note.hero_info.id) != null));
        if (page == 1) ShowList(commentList.FirstOrDefault());
        else UserCommentScrollView.Refresh();
    }

    void ShowList(ReviewInfo? chosen)
    {
        NotEnoughData.Active = chosen == null;
        ShowSetup(chosen);
        UserCommentScrollView.Show(commentList, ShowNote);
    }

    void ShowNote(SceneObject row, ReviewInfo note) => row.Get<BookHeroInfoComment>()!.SetData(note, note == beforeCommentData);

    /// <param name="note">None for the hero as he comes.</param>
    void ShowSetup(ReviewInfo? note)
    {
        beforeCommentData = note;
        var hero = note == null ? new HeroData(heroId, 0, 0) : new HeroData(note.hero_info, false);
        ModNickname.Text = note == null ? "" : Lang.FILLED("USER_MOD_NICKNAME", note.nickname);
        Setup.SetData(hero, hero.Tech);
        Explain("ItemSlot", hero.Item == null ? null : $"{hero.Item.GetNameWithColor()}\n\n{hero.Item.GetAbilityText(false)}");
        for (int i = 0; i < HeroData.MOD_MAX; i++) Explain($"Mods/ModSlot{i}", ModScript.GET(hero.ModID[i]) is { } mod ? $"{mod.GetNameWithColor()}\n\n{mod.GetBuffStrings()}" : null);
        OnChangeHeroInfo(hero);
    }

    /// <summary>What a thing is good for shows while it is held.</summary>
    void Explain(string slot, string? words)
    {
        var tip = Setup.Object.Get<ToolTipGenerator>(slot)!;
        tip.Enabled = words != null;
        tip.SetContent(words == null ? null : UIColor.OnDark(words));
    }

    void Vote(ReviewInfo note, int vote)
    {
        if (IsOwn(note) || (note.recommend != 0 && note.recommend != vote)) return;
        // A repeated vote withdraws itself, and the opposite one must be withdrawn first. With 7
        // likes and recommend 1, Up gives next 0, more -1, and so 6 likes; Down is ignored.
        int next = note.recommend == vote ? 0 : vote;
        AnalyticsHeroReviewRecommend.Request(note.seq, next, reply =>
        {
            // Two quick taps send the same vote twice; the second reply finds it already entered
            // and doesn't count it again.
            if (!reply.IsSucceed() || note.recommend == next) return;
            int more = next == 0 ? -1 : 1;
            (note.like, note.unlike, note.recommend) = vote == Up ? (note.like + more, note.unlike, next) : (note.like, note.unlike + more, next);
            UserCommentScrollView.Refresh();
        });
    }

    void Mark(SceneObject order, bool isChosen)
    {
        order.Find("Line")!.Active = isChosen;
        order.Get<Label>()!.Color = Interface.Palette[isChosen ? "redD" : "ink2"];
    }
}
