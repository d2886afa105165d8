using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Reviews of a hero or a lineup, and the equipment that the author of the selected review uses.</summary>
public sealed class BookHeroCommentPanel : Screen
{
    const int VoteUp = 1, VoteDown = 2; // Votes in favour and against, as in the message to the server.
    // The next page is requested when so much of the list was scrolled: 1 is its end.
    const float NextPageOffset = 0.9f;
    // Seconds for which taps are ignored after the player has begun to copy the equipment.
    const float IgnoreTapsSeconds = 1;
    const float CopySeconds = 1.2f; // Seconds for which the copying of the equipment is shown.

    readonly List<Review> commentList = [];
    ReviewSubject? subject;
    Review? beforeCommentData, behindCopy;
    HeroData[] shown = [];
    CommentSort sort;
    int page, load, slot;
    bool reqAdd, pageMax;

    enum CommentSort { Recommend, New }

    public required SceneObject Sort { get; set; }
    public required SceneObject UserCommentRecommendRegister { get; set; }
    public required SceneObject UserCommentNewRegister { get; set; }
    public required ScrollList UserCommentScrollView { get; set; }
    public required SceneObject NotEnoughData { get; set; }
    public required BookHeroInfoComment ScanComment { get; set; }
    public required HeroEquipmentSlots Setup { get; set; }
    public required Label ModNickname { get; set; }
    public required SceneObject HeroScanButton { get; set; }
    public required SceneObject ScanInfoButton { get; set; }
    public required SceneObject HeroInfoButton { get; set; }
    public required SceneObject ScanMask { get; set; }

    /// <summary>Called when other equipment is shown, with the equipped heroes and their formation.</summary>
    [NotCopied]
    public Action<HeroData[], int> OnChange { get; set; } = delegate { };

    public bool CanWrite => subject is { CanWrite: true };

    /// <summary>Whether the first reviews of other heroes were requested and haven't arrived yet.</summary>
    public bool IsLoading { get; private set; }

    public static bool IsOwn(Review review) => review.nickname == UserData.Instance.Nickname;

    public void SetData(params int[] heroes)
    {
        (subject, slot) = (ReviewSubject.Of(heroes), heroes.Length / 2);
        (IsLoading, Setup.Object.Active) = (true, false);
        Load(CommentSort.Recommend);
        ShowSetup(null);
    }

    /// <summary>Shows the equipment of one hero of the lineup.</summary>
    public void SetDataForLineup(int index)
    {
        slot = index;
        ShowThings();
    }

    public void OnClickRecommendRegister() => Load(CommentSort.Recommend);

    public void OnClickNewRegister() => Load(CommentSort.New);

    public void OnClickComment(Review review)
    {
        ShowSetup(review);
        UserCommentScrollView.Refresh();
    }

    public void OnClickUp(Review review) => Vote(review, VoteUp);

    public void OnClickDown(Review review) => Vote(review, VoteDown);

    public void OnClickDeleteComment(Review review) =>
        PopupMessage.QUESTION(null, "", Lang.MSG("COMMENT_DELETE_QUESTION"), "", true,
            () => subject!.Delete(review.seq, WhileAlive((HttpHandler reply) =>
            {
                if (!reply.IsSucceed()) return;
                if (commentList.Remove(review)) ShowList(commentList.FirstOrDefault());
                PopupMessage.MSG(null, "", Lang.MSG("COMMENT_DELETE_OK"), true, null);
            })), null);

    public void OnClickCommentRegister()
    {
        var about = subject!;
        if (!about.CanWrite) PopupMessage.MSG_WARNING(null, Lang.MSG("REGISTER_HERO_COMMMENT_ERROR"), true, null);
        else BookCommentRegisterPopup.SHOW(about, () =>
        {
            PopupMessage.MSG(null, "", about.Thanks(asks: false), true, null);
            if (about == subject) Load(CommentSort.Recommend);
        });
    }

    /// <summary>Copies the equipment of the selected review.</summary>
    public void OnClickScan()
    {
        if (beforeCommentData is not { } review)
            TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_IMPOSSIBLE_SCAN, []);
        else Start(Copy(subject!, review));
    }

    public void OnClickScanInfo()
    {
        var about = subject!;
        if (about.Copy is not { } copy)
        {
            TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_NO_SCAN_INFO, []);
            return;
        }
        int asked = load;
        about.RequestReview(copy.comment_seq, WhileAlive((ReviewReply reply) =>
        {
            if (reply.E == ErrorCode.NotThere) about.Forget();
            if (asked == load && reply.IsSucceed()) ShowCopy(reply.Note);
        }));
    }

    /// <summary>Shows the equipment of the selected review again, instead of the copied one.</summary>
    public void OnClickHeroInfo()
    {
        ShowCopy(null);
        ShowSetup(beforeCommentData);
    }

    protected override void OnCreate()
    {
        Setup.Open(canChangeItem: false, openMod: null);
        UserCommentScrollView.Area.Moved += () =>
        {
            if (!pageMax && !reqAdd && UserCommentScrollView.Area.RelativeOffset.Y > NextPageOffset) RequestPage();
        };
    }

    protected override void OnShow() => ScanMask.Active = false;

    IEnumerator<Wait> Copy(ReviewSubject about, Review review)
    {
        IgnoreClicks.ON(IgnoreTapsSeconds);
        ScanMask.Active = true;
        SoundManager.instance.PlayUISound(SoundManager.UISound.research_item);
        yield return Wait.Seconds(CopySeconds);
        ScanMask.Active = false;
        if (about.IsOwned)
        {
            about.Keep(review);
            PopupMessage.MSG(null, Lang.MSG("NOTICE"), Lang.MSG("SCAN_COMPLETE"), true, null);
        }
        else PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.HeroNotHere), true, null);
    }

    /// <summary>Loads the reviews from the first page on. Answers to earlier requests are ignored.</summary>
    void Load(CommentSort order)
    {
        sort = order;
        page = 0;
        pageMax = false;
        load++;
        commentList.Clear();
        ShowCopy(null);
        UserCommentScrollView.Show(commentList, ShowNote);
        NotEnoughData.Active = false;
        Mark(UserCommentRecommendRegister, order == CommentSort.Recommend);
        Mark(UserCommentNewRegister, order == CommentSort.New);
        RequestPage();
    }

    void RequestPage()
    {
        int asked = load;
        reqAdd = true;
        subject!.RequestReviews(page + 1, (int)sort, WhileAlive((IReadOnlyList<Review>? list, Review? mine) =>
        {
            if (asked != load) return;
            reqAdd = IsLoading = false;
            Setup.Object.Active = true;
            if (list != null) AddPage(list, mine);
        }));
    }

    void AddPage(IReadOnlyList<Review> list, Review? mine)
    {
        pageMax = list.Count == 0;
        if (page++ == 0 && mine != null) commentList.Add(mine);
        // New reviews and votes move the others, so that a page can repeat some of the previous one.
        commentList.AddRange(list.Where(review =>
            IsShowable(review) && commentList.TrueForAll(known => known.seq != review.seq)));
        if (page == 1) ShowList(commentList.FirstOrDefault());
        else UserCommentScrollView.Refresh();
    }

    bool IsShowable(Review review) =>
        review.Heroes.Length == subject!.Heroes.Length
        && review.Heroes.All(hero => StageUnitScript.GET(hero.id) != null);

    void ShowList(Review? chosen)
    {
        NotEnoughData.Active = chosen == null;
        ShowSetup(chosen);
        UserCommentScrollView.Show(commentList, ShowNote);
    }

    void ShowNote(SceneObject row, Review review) =>
        row.Get<BookHeroInfoComment>()!.SetData(review, review == beforeCommentData, isScanInfo: false);

    /// <summary>Shows either the list of reviews, or the copied equipment.</summary>
    /// <param name="review">The review from which the player has copied the equipment; null to show the list.</param>
    void ShowCopy(Review? review)
    {
        behindCopy = review;
        bool isCopy = review != null;
        ScanComment.Object.Active = isCopy;
        Sort.Active = !isCopy;
        UserCommentScrollView.Object.Active = !isCopy;
        ShowButtons();
        if (review == null) return;
        NotEnoughData.Active = false;
        ScanComment.SetData(review, isSelected: true, isScanInfo: true);
        Show(review);
    }

    void ShowButtons()
    {
        HeroInfoButton.Active = behindCopy != null;
        HeroScanButton.Active =
            ScanInfoButton.Active = behindCopy == null && beforeCommentData != null && subject!.CanCopy;
    }

    /// <summary>Shows the equipment of a review.</summary>
    /// <param name="review">The review whose equipment is shown; null for heroes without equipment.</param>
    void ShowSetup(Review? review)
    {
        beforeCommentData = review;
        ShowButtons();
        Show(review);
    }

    void Show(Review? review)
    {
        shown = review == null
            ? [.. subject!.Heroes.Select(ReviewSubject.WithoutReview)]
            : [.. review.Heroes.Select(hero => new HeroData(hero, false))];
        ModNickname.Text = review == null ? "" : Lang.Format("USER_MOD_NICKNAME", review.nickname);
        ShowThings();
        OnChange(shown, review?.Formation ?? 0);
    }

    void ShowThings()
    {
        var hero = shown[slot];
        Setup.SetData(hero, hero.Tech);
    }

    void Vote(Review review, int vote)
    {
        if (IsOwn(review) || (review.recommend != 0 && review.recommend != vote)) return;
        int next = review.recommend == vote ? 0 : vote;
        subject!.Vote(review.seq, next, WhileAlive((HttpHandler reply) =>
        {
            if (!reply.IsSucceed() || review.recommend == next) return;
            int more = next == 0 ? -1 : 1;
            (review.like, review.unlike, review.recommend) =
                vote == VoteUp ? (review.like + more, review.unlike, next) : (review.like, review.unlike + more, next);
            UserCommentScrollView.Refresh();
        }));
    }

    void Mark(SceneObject order, bool isChosen)
    {
        order.Part("Line").Active = isChosen;
        order.Get<Label>()!.Color = Interface.Palette[isChosen ? "redD" : "ink2"];
    }
}
