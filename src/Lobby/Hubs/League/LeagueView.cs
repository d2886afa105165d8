using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// The screen of the league (players: the Long Green): the player's grade and boxes, the three best players, and pages
/// such as the ranking.
/// </summary>
public sealed class LeagueView : Screen
{
    const int PodiumPlaces = 3; // Number of players whose crates are shown.
    const float JumpSeconds = 0.25f; // Duration of the best players' jump to the upper edge of a page.
    const float FallSeconds = 0.12f; // Duration of their way back. They arrive when the page has faded.

    /// <summary>
    /// Offset that raises the figures of the best players while a page is open, so that they are visible above its
    /// upper edge.
    /// </summary>
    static readonly Vector3 overTheEdge = new(0, 1.8f, 0);

    Coroutine jump; // Movement of the best players.

    /// <summary>Nickname of the player whose lineup is shown. Empty at first.</summary>
    string shown = "";

    bool isLastWeek;

    /// <summary>Whether the server has sent the player's rank and boxes, which are unknown after the login.</summary>
    bool isOwnKnown;

    /// <summary>Number of the newest request. Replies to older requests are ignored.</summary>
    int wish;

    public required SceneObject Boxs { get; set; }
    public required SceneObject Platform { get; set; }
    public required SceneObject RankList { get; set; }
    public required SceneObject Rules { get; set; }
    public required SceneObject Analysis { get; set; }
    public required SceneObject PointRecord { get; set; }
    public required SceneObject Best { get; set; }
    public required SceneObject Lineup { get; set; }
    public required SceneObject Posts { get; set; }
    public required Label TitleText { get; set; }
    public required Image MyGrade { get; set; }
    public required Label MyRankText { get; set; }
    public required Label Points { get; set; }
    public required Label WinningPointText { get; set; }
    public required UserBanner OwnBanner { get; set; }
    public required UserBanner OtherBanner { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }
    public required LeagueRankingPanel Table { get; set; }
    public required LeagueBoxPanel Basket { get; set; }

    static UserRecord Record => UserRecord.Instance;

    /// <summary>Returns to the first page, with the player's own data.</summary>
    public void OnClickMyRank()
    {
        Show(Boxs, Lang.MSG("HEROES_LEAGUE"));
        OwnBanner.SetDataByNickName(UserData.Instance.Nickname ?? "");
    }

    public void OnClickRankList() => LeagueRankList.Request(Newest<LeagueRankList>(reply =>
    {
        if (reply.IsSucceed())
            ShowTable(
                Table.ThisWeek =
                    LeagueRankingPanel.RowsOf(reply.rank, reply.nickname, reply.clanname, reply.wp, reply.banner),
                    isLast: false);
    }), _ => ShowTable(Table.ThisWeek, isLast: false));

    public void OnClickLastWeekRankList() => LeagueLastWeekRankList.Request(Newest<LeagueLastWeekRankList>(reply =>
    {
        if (reply.IsSucceed())
            ShowTable(
                Table.LastWeek = LeagueRankingPanel.RowsOf(reply.rank, reply.nickname, reply.clanname, reply.wp, null),
                isLast: true);
    }), _ => ShowTable(Table.LastWeek, isLast: true));

    public void OnClickRules() => Show(Rules, Lang.MSG("HELP_TITLE"));

    public void OnClickPointRecord() => LeagueBattleLogList.Request(Newest<LeagueBattleLogList>(reply =>
    {
        if (!reply.IsSucceed()) return;
        reply.info.Reverse(); // Newest first.
        PointRecord.Get<LeagueMatchHistory>()!.Show(reply.info);
        Show(PointRecord, Lang.MSG("BATTLE_RECORD"));
    }), _ => Show(PointRecord, Lang.MSG("BATTLE_RECORD")));

    /// <summary>
    /// Analyses the lineup that is shown, for gold. Offers an earlier analysis of this player if there is one.
    /// </summary>
    public void OnClickAnalysis()
    {
        if (Analysis.Active) return;
        if (!Platform.Active || shown == "" || shown == UserData.Instance.Nickname)
            ShowMessage("LEAGUE_ANALYSIS_NOTICE");
        else if (isLastWeek) ShowMessage("LEAGUE_ANALISYS_ERROR");
        else if (RecordManager.Instance.GetAnalysis(shown) is { } known)
            PopupMessage.QUESTION(null, "", Lang.MSG("LEAGUE_ANALYSIS_OLD"), "", modal: true,
                () => ShowAnalysis(known.hero_info, known.date), Read);
        else Read();
    }

    /// <summary>Returns from the analysis to the lineup.</summary>
    public void OnClickAnalysisText() => Show(Platform, TitleText.Text);

    protected override void OnCreate()
    {
        Object.GetOrAdd<UIView>();
        // Hidden until the server has sent the best players.
        foreach (var leader in Best.Children) leader.Active = false;
        for (int i = 0; i < PodiumPlaces; i++) Boxs.Children[i].Active = false;
    }

    protected override void OnShow()
    {
        HttpAgent.TIME_CHECK_CLEAR<LeagueMain>();
        HttpAgent.TIME_CHECK_CLEAR<LeagueRankList>();
        HttpAgent.TIME_CHECK_CLEAR<LeagueBattleLogList>();
        shown = "";
        Lineup.Active = false;
        HeroLineupController.SetData(LineupManager.KIND.LEAGUE);
        OnClickMyRank();
        PlaceBest(default);
        ShowOwn();
        HttpHandler.Applied += ShowOwn;
        LeagueMain.Request(WhileAlive<LeagueMain>(ShowMain));
    }

    protected override void OnHide()
    {
        wish++; // A page that is still being loaded doesn't open any more.
        HttpHandler.Applied -= ShowOwn;
        TopPanel.SetBackActionForOnce(null);
        NotificationBadges.SeeLeagueBoxes();
    }

    /// <summary>
    /// Returns a player's position in the ranking as text. The first three positions have their own colours.
    /// </summary>
    internal static string Place(int rank) => rank switch
    {
        1 => "<color=#FFD002FF>TOP.1</color>",
        2 => "<color=#F5F6F7FF>TOP.2</color>",
        3 => "<color=#C98A45FF>TOP.3</color>",
        _ => Lang.Format("LEAGUE_RANK", rank),
    };

    static void ShowMessage(string key) => PopupMessage.MSG(null, "", Lang.MSG(key), modal: true, null);

    void ShowMain(LeagueMain reply)
    {
        isOwnKnown = true;
        ShowOwn();
        if (!reply.IsSucceed()) return;
        ShowPodium(reply);
        LineupManager.Instance.SetLeagueRest(reply.r_h);
        HeroLineupController.SetRestHeroForLeague(reply.r_h);
        HeroLineupController.ShowRestHeroes(Boxs.Active);
        if (Object.ActiveInScene) Start(ShowLastSeason(reply));
    }

    /// <summary>Shows the result of the last season as soon as the screen has opened.</summary>
    static IEnumerator<Wait> ShowLastSeason(LeagueMain reply)
    {
        yield return Wait.Until(static () =>
            GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsTurning);
        if (GameMaster.Instance.isLoadingComplete && !TutorialManager.Instance.isPlayTutorial()
            && TutorialManager.IsComplete(TutorialScript.SORT.FIRST_LOGIN))
        {
            LeagueBeforeRankPanel.ShowOncePerSeason(reply);
        }
    }

    /// <summary>Shows the best players, each with a hero.</summary>
    void ShowPodium(LeagueMain reply)
    {
        // Heroes that already stand on the screen. No hero is shown twice.
        List<int> standing = [.. LineupManager.Instance.GetLineupInfo(LineupManager.KIND.LEAGUE)?.line_up ?? []];
        bool isFull = reply.nickname.Length == PodiumPlaces && reply.clanname.Length == PodiumPlaces
            && reply.wp.Length == PodiumPlaces;
        for (int i = 0; i < PodiumPlaces; i++)
        {
            var (crate, rank) = (Boxs.Children[i], i + 1);
            string name = isFull && reply.nickname[i].Length > 1 ? reply.nickname[i] : "?";
            crate.Part<Label>("RankText").ShowVerbatim(name);
            crate.Part<Label>("ClanText").ShowVerbatim(isFull ? reply.clanname[i] : "");
            int points = isFull ? reply.wp[i] : 0;
            crate.Active = true;
            crate.Get<Button>()!.Enabled = name != "?";
            crate.Get<Button>()!.Tapped = () =>
                ShowLineup(name, points, Lang.Format("LEAGUE_PLAYER_INFO", Place(rank)), isLast: false);
            var leader = Best.Children[i];
            if (name == "?") continue;
            LeagueLineup.Request(name,
                WhileAlive((LeagueLineup lineup) => ShowLeader(leader, name, lineup, standing)));
        }
    }

    /// <summary>Shows the first hero of a lineup who isn't on the screen yet.</summary>
    /// <param name="standing">Heroes on the screen. The new one is added.</param>
    static void ShowLeader(SceneObject place, string name, LeagueLineup lineup, List<int> standing)
    {
        int[] heroes = lineup.hero_id;
        if (heroes.Length == 0 || heroes.Length != lineup.hero_skin.Length) return;
        int first = Math.Max(0, Array.FindIndex(heroes, hero => hero > 0 && !standing.Contains(hero)));
        standing.Add(heroes[first]);
        HeroFigureSetup.Show(place, name, heroes[first], lineup.hero_skin[first]);
    }

    /// <summary>Updates the player's points. Any reply can contain new ones, because won defences bring some.</summary>
    void ShowOwn(HttpHandler reply) => ShowOwn();

    void ShowOwn()
    {
        Basket.BoxText.Object.Parent!.Active = isOwnKnown || Record.LeagueBox > 0;
        Basket.Refresh();
        MyGrade.Sprite = UserRecord.LEAGUE_GRADE_XS(Record.LeagueWP);
        string without = isOwnKnown ? "--" : "";
        MyRankText.Text = Record.LeagueWP > 0 && Record.LeagueRank > 0
            ? Lang.Format("LEAGUE_RANK", UIDefine.POINT_WITH_K(Record.LeagueRank))
            : without;
        Points.Text = Lang.Format("BATTLE_RESULT_POINT", Record.LeagueWP);
    }

    void ShowTable(IReadOnlyList<LeagueRankingPanel.Row> rows, bool isLast)
    {
        Table.Show(rows,
            row =>
                ShowLineup(row.Nickname, row.Points,
                    Lang.Format(isLast ? "LEAGUE_LAST_WEEK_PLAYER_INFO" : "LEAGUE_PLAYER_INFO", Place(row.Rank)),
                    isLast));
        Show(RankList, Lang.MSG(isLast ? "LEAGUE_LAST_WEEK_RANK_LIST" : "RANK_TOP"));
    }

    void ShowLineup(string nickname, int points, string title, bool isLast)
    {
        if (Platform.Active && shown == nickname && isLastWeek == isLast) return;
        if (isLast)
            LeagueLastWeekRankInfo.Request(nickname,
                Newest<LeagueLastWeekRankInfo>(reply => Arrive(reply.hero_id, reply.hero_skin)));
        else LeagueLineup.Request(nickname, Newest<LeagueLineup>(reply => Arrive(reply.hero_id, reply.hero_skin)));

        void Arrive(int[] heroes, int[] skins)
        {
            if (heroes.Length != Lineup.Children.Count || skins.Length != heroes.Length || !Running) return;
            for (int i = 0; i < heroes.Length; i++)
                HeroFigureSetup.Show(Lineup.Children[i], nickname, heroes[i], skins[i]);
            (shown, isLastWeek) = (nickname, isLast);
            WinningPointText.Text = Lang.Format("BATTLE_RESULT_POINT", points);
            OtherBanner.SetDataByNickName(nickname);
            Show(Platform, title);
        }
    }

    /// <summary>Wraps a callback so that it only runs if the player has opened nothing else since.</summary>
    [return: Owned]
    Action<T> Newest<T>(Action<T> show)
    {
        int own = ++wish;
        return WhileAlive((T reply) =>
        {
            if (own == wish) show(reply);
        });
    }

    void Read()
    {
        string rival = shown;
        if (UserData.Instance.Gold < LeagueLineupAnalysis.C_GOLD)
            PopupMessage.NOT_ENOUGH_GOLD(LeagueLineupAnalysis.C_GOLD);
        else
            PopupMessage.RESOURCE_GOLD(LeagueLineupAnalysis.C_GOLD, null,
                Lang.Format("LEAGUE_ANALYSIS_QUESTION", Lang.Escape(rival)), "", modal: true,
                () => LeagueLineupAnalysis.Request(rival, WhileAlive((LeagueLineupAnalysis reply) =>
        {
            if (!reply.IsSucceed()) return; // The player has already seen the error.
            if (reply.hero_info.Length != LineupManager.MEMBEM_MAX) ShowMessage("LEAGUE_ANALYSIS_NOTHING");
            else if (rival == shown) ShowAnalysis(reply.hero_info, null);
        })));
    }

    void ShowAnalysis(HeroInfo[] heroes, DateTime? read)
    {
        Analysis.Get<LeagueLineupAnalysisPanel>()!.Show(shown, heroes, read);
        Show(Analysis, TitleText.Text, behind: Platform);
    }

    /// <summary>
    /// Shows one page of the league screen and hides the others, except a page that stays visible behind it. On all
    /// pages except the first, the back button returns to the first.
    /// </summary>
    void Show(SceneObject page, string title, SceneObject? behind = null)
    {
        wish++;
        bool isOther = !page.Active;
        var resting = HeroLineupController.EnemyLineupButton;
        bool hasShownResting = resting.Active;
        var before = Interface.Capture(Boxs, Platform, resting);
        if (isOther && (Lineup.Active || page == Platform)) Afterimage.FadeWorld(Loop);
        foreach (var one in (ReadOnlySpan<SceneObject>)[Boxs, Platform, RankList, Rules, Analysis, PointRecord])
            one.Active = one == page || one == behind;
        if (isOther && before.Pieces > 0) Afterimage.FadeInFrontOf(Boxs, before);
        if (isOther && (page == Boxs || page == Platform)) SlideIn.Appear(page);
        bool isFive = page == Platform;
        Lineup.Active = isFive;
        bool isBestVisible = Best.Active;
        Best.Active = behind == null && !isFive;
        Posts.Active = page == Boxs;
        var place = page == Boxs ? default : overTheEdge;
        if (isBestVisible && Running) LetBestJump(place);
        else PlaceBest(place);
        HeroLineupController.ShowRestHeroes(page == Boxs); // On the other pages there is no room for them.
        if (resting.Active && !hasShownResting) SlideIn.Appear(resting);
        TitleText.Text = title;
        TopPanel.SetBackActionForOnce(page == Boxs ? null : OnClickMyRank);
    }

    void PlaceBest(Vector3 place)
    {
        jump.Stop();
        Best.Transform.LocalPosition = place;
    }

    void LetBestJump(Vector3 to)
    {
        jump.Stop();
        jump = Start(Jump());

        IEnumerator<Wait> Jump()
        {
            var from = Best.Transform.LocalPosition;
            bool isUp = to.Y > from.Y;
            yield return Wait.Over(isUp ? JumpSeconds : FallSeconds,
                share => Best.Transform.LocalPosition = Vector3.Lerp(from, to, share), isUp ? Ease.Back : Ease.Fall);
        }
    }
}
