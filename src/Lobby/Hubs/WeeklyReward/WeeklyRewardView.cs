using System.Text.Json;
using Fablemarch.Game.Net.Http;
using static Fablemarch.Game.WeeklyRewardScript;

namespace Fablemarch.Lobby;

/// <summary>
/// The weekly and monthly rankings (players: Drum Contest). Shows the best players of the selected ranking, and the
/// lineup of one of them.
/// </summary>
public sealed class WeeklyRewardView : Screen
{
    public enum REWARD_SORT { WEEKLY, MONTHLY }

    /// <summary>Seconds for which the speech bubble with a comment about the selected ranking is shown.</summary>
    const float SpeechSeconds = 7;

    const int SpeechCount = 3; // Number of texts from which the comment is drawn.

    /// <summary>
    /// Replies of the server since the screen was opened, so that each ranking is requested only once.
    /// </summary>
    readonly Dictionary<(REWARD_SORT, int), RewardInfoHandler> tables = [];

    readonly Dictionary<(REWARD_SORT, int, string), RewardBannerHandler> fives = [];

    /// <summary>Whether the player's current places were requested and the reply hasn't arrived yet.</summary>
    bool isAsking;

    REWARD_SORT selectedRewardSort;
    int selectedID;
    int[] selectedLineup = [];
    IntroducedWeeklyRewards? greeted;

    public required SceneObject Lineup { get; set; }
    public required SceneObject Speech { get; set; }
    public required WeeklyRewardKindPanel Kinds { get; set; }
    public required WeeklyRewardRankingPanel Ranking { get; set; }
    public required WeeklyRewardInfoPanel Board { get; set; }
    public required UserBanner Banner { get; set; }
    public required Label PointText { get; set; }
    public required Label Sort { get; set; }
    public required Button Weekly { get; set; }
    public required Button Monthly { get; set; }
    public required Button Reward { get; set; }

    static UserData Player => UserData.Instance;

    bool IsWeekly => selectedRewardSort == REWARD_SORT.WEEKLY;

    bool IsEnableGetReward => IsWeekly ? Player.weekly_reward : Player.monthly_reward;

    /// <summary>Creates the parameter for opening the view.</summary>
    /// <param name="id">ID of the weekly reward, or 0 for the first of its kind.</param>
    public static string BuildInitData(int sort, int kind, int id) =>
        JsonSerializer.Serialize(new InitData(sort, kind, id));

    public void OnClickWeeklyReward() => SetRewardSort(REWARD_SORT.WEEKLY);

    public void OnClickMonthlyReward() => SetRewardSort(REWARD_SORT.MONTHLY);

    public void OnClickHelpButton()
    {
        if (Board.IsHelp || WeeklyRewardScript.GET(selectedID) is not { } weeklyReward) ShowOwn();
        else Board.ShowHelp(weeklyReward, !IsWeekly);
        SlideIn.Play(Board.View.Object);
    }

    public void OnClickMyRankButton()
    {
        bool isOther = !Board.IsStanding;
        ShowStanding();
        if (isOther) SlideIn.Play(Board.View.Object);
    }

    /// <summary>Shows the player's own lineup for the battle mode of the selected ranking.</summary>
    public void OnClickMyRank()
    {
        var kind = WeeklyRewardScript.GET(selectedID)?.kind switch
        {
            CONTENT_KIND.LEAGUE => LineupManager.KIND.LEAGUE,
            CONTENT_KIND.DEFENCE => LineupManager.KIND.DEFENCE,
            CONTENT_KIND.SUMMON => LineupManager.KIND.SUMMON,
            _ => LineupManager.KIND.WORLD
        };
        string nickname = Player.Nickname ?? "", score = "";
        if (Ranking.MyRank.Active) score = Ranking.MyRank.Part<Label>("Score").Text;
        Banner.SetDataByNickName(nickname);
        if (LineupManager.Instance.GetLineup(kind, completed: true) is not { } lineup) return;
        string heroes = string.Join(',', lineup.Select(hero => hero!.ID)),
            skins = string.Join(',', lineup.Select(hero => hero!.GetSkinID()));
        SetPlatform(nickname, heroes, skins, score);
    }

    /// <summary>Opens the hero book at the heroes of the lineup that is shown.</summary>
    public void OnClickLineUp()
    {
        if (selectedLineup.Length > 0 && !selectedLineup.Contains(0))
            UIViewManager.Instance.PushView(View.book, BookView.BuildInitData(selectedLineup, showCommentView: true));
    }

    public void OnClickRewardButton()
    {
        if (!IsEnableGetReward
            || UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.WEEKLY_REWARD_RECEIVE) is not { } popup)
        {
            return;
        }
        var (gold, chip) = IsWeekly
            ? (Player.weekly_reward_gold, Player.weekly_reward_chip)
            : (Player.monthly_reward_gold, Player.monthly_reward_chip);
        popup.Get<WeeklyRewardReceivePopup>()!.Open(IsWeekly, gold, chip, SetRewardButton);
    }

    public void OnClickTalkEventBack()
    {
        if (Speech.ActiveInScene) Afterimage.Fade(Speech);
        Speech.Active = false;
    }

    protected override void OnCreate()
    {
        var view = Object.GetOrAdd<UIView>();
        (view.InitAction, view.ReturnAction) = (Open, Renew);
        Kinds.ClickAction = OnClickRewardKind;
        Ranking.ClickAction = user => OnClickRankData(user.nickname, user.score);
    }

    protected override void OnShow()
    {
        greeted ??= new();
        tables.Clear();
        fives.Clear();
        Player.InitCurrentWeeklyReward(null, null); // The player may have fought battles since the last visit.
        WeeklyRewardAwardList.Request(WhileAlive((WeeklyRewardAwardList _) => { if (Running) SetRewardButton(); }));
    }

    /// <summary>Shows the selected ranking with current data.</summary>
    void Renew()
    {
        OnClickRewardKind(selectedID);
        SetRewardButton();
    }

    /// <summary>Opens the page that the parameter names.</summary>
    /// <param name="text">The parameter from <see cref="BuildInitData"/>. Null if the player returns to this
    /// screen.</param>
    void Open(string? text)
    {
        Speech.Active = false;
        if (text == null && selectedID != 0)
        {
            Renew();
            return;
        }
        var data = string.IsNullOrEmpty(text) ? new(0, 0, 0) : JsonSerializer.Deserialize<InitData>(text)!;
        (selectedRewardSort, selectedID) = ((REWARD_SORT)data.sort, 0);
        Clear();
        Kinds.InitList(data.kind == 0 ? CONTENT_KIND.Normal : (CONTENT_KIND)data.kind, data.id);
        SetRewardButton();
    }

    /// <summary>Hides the players of the ranking that was shown before, until the server has sent others.</summary>
    void Clear()
    {
        Ranking.Clear();
        Banner.Object.Active = PointText.Object.Parent!.Active = false;
        foreach (var place in Lineup.Children) place.Active = false;
        selectedLineup = [];
    }

    void SetRewardSort(REWARD_SORT sort)
    {
        if (selectedRewardSort == sort) return;
        selectedRewardSort = sort;
        SetRewardButton();
        OnClickRewardKind(selectedID);
    }

    /// <summary>
    /// Updates the tabs for weekly and monthly rewards. A badge on the tab that isn't selected shows that a reward can
    /// be taken there.
    /// </summary>
    void SetRewardButton()
    {
        Sort.Text = Lang.MSG(IsWeekly ? "WEEKLY_REWARD" : "MONTHLY_REWARD");
        HighlightTab(Weekly, IsWeekly);
        HighlightTab(Monthly, !IsWeekly);
        Weekly.Object.Part("Mark").Active = !IsWeekly && Player.weekly_reward;
        Monthly.Object.Part("Mark").Active = IsWeekly && Player.monthly_reward;
        Reward.Usable = IsEnableGetReward;
        NotificationBadges.Refresh("WeeklyReward");
        ShowOwn();
    }

    static void HighlightTab(Button tab, bool isOn) =>
        tab.Object.Get<Image>()!.Sprite = Resources.Load<Sprite>(isOn ? "button/good" : "button/quiet");

    void ShowOwn()
    {
        if (!IsEnableGetReward) ShowStanding();
        else if (IsWeekly)
            Board.ShowPrize(Player.weekly_reward_gold, Player.weekly_reward_chip, Player.weekly_reward_data);
        else Board.ShowPrize(Player.monthly_reward_gold, Player.monthly_reward_chip, Player.monthly_reward_data);
    }

    /// <summary>Shows the player's current places.</summary>
    void ShowStanding()
    {
        Show();
        if (Player.current_weekly_reward_data != null || isAsking) return;
        isAsking = true;
        WeeklyRewardMyAward.Request(WhileAlive((WeeklyRewardMyAward reply) =>
        {
            isAsking = false;
            if (reply.IsSucceed() && Running && Board.IsStanding) Show();
        }));

        void Show() =>
            Board.ShowStanding(IsWeekly ? Player.current_weekly_reward_data : Player.current_monthly_reward_data,
                !IsWeekly);
    }

    void OnClickRewardKind(int id)
    {
        selectedID = id;
        Kinds.SetSelected(id);
        if (Board.IsHelp && WeeklyRewardScript.GET(id) is { } weeklyReward) Board.ShowHelp(weeklyReward, !IsWeekly);
        var wish = (selectedRewardSort, id);
        if (tables.TryGetValue(wish, out var known)) Refresh(known);
        else if (IsWeekly) WeeklyRewardInfo.Request(id, WhileAlive<WeeklyRewardInfo>(Arrive));
        else MonthlyRewardInfo.Request(id, WhileAlive<MonthlyRewardInfo>(Arrive));

        void Arrive(RewardInfoHandler reply)
        {
            if (!reply.IsSucceed() || !Running) return;
            tables[wish] = reply;
            if (wish == (selectedRewardSort, selectedID)) Refresh(reply);
        }
    }

    void Refresh(RewardInfoHandler table)
    {
        Ranking.Show(table);
        if (WeeklyRewardScript.GET(selectedID) is { } weeklyReward && greeted!.Add(selectedID))
            ShowSpeech(weeklyReward);
        if (table.list.FirstOrDefault() is { } best) OnClickRankData(best.nickname, best.score);
        else OnClickMyRank();
    }

    void ShowSpeech(WeeklyRewardScript weeklyReward)
    {
        Speech.Part<Label>("Words").Text =
            Lang.Format($"REWARD_ANN_SPEECH_{Loop.VisualDice.Below(SpeechCount)}", weeklyReward.desc);
        if (!Speech.Active) SlideIn.Appear(Speech);
        Speech.Active = true;
        Cancel(OnClickTalkEventBack);
        After(SpeechSeconds, OnClickTalkEventBack);
    }

    void OnClickRankData(string nickname, long score)
    {
        Ranking.SetSelected(nickname);
        var wish = (selectedRewardSort, selectedID, nickname);
        if (fives.TryGetValue(wish, out var known)) Seat(known);
        else if (IsWeekly)
            BannerWeeklyRewardInfo.Request(nickname, selectedID, WhileAlive<BannerWeeklyRewardInfo>(Arrive));
        else BannerMonthlyRewardInfo.Request(nickname, selectedID, WhileAlive<BannerMonthlyRewardInfo>(Arrive));

        void Arrive(RewardBannerHandler reply)
        {
            if (!reply.IsSucceed() || !Running) return;
            fives[wish] = reply;
            if ((wish.selectedRewardSort, wish.selectedID) == (selectedRewardSort, selectedID)) Seat(reply);
        }

        void Seat(RewardBannerHandler reply)
        {
            Banner.SetData(reply.banner);
            SetPlatform(nickname, reply.line_up, reply.line_up_skin, Lang.Format("BATTLE_RESULT_POINT", score));
        }
    }

    void SetPlatform(string nickname, string lineup, string skins, string score)
    {
        int[] heroes = ServerNumbers.Numbers(lineup, Lineup.Children.Count),
            worn = ServerNumbers.Numbers(skins, Lineup.Children.Count);
        if (selectedLineup.Length > 0 && !selectedLineup.SequenceEqual(heroes)) Afterimage.FadeWorld(Loop);
        selectedLineup = heroes;
        for (int i = 0; i < heroes.Length; i++)
            HeroFigureSetup.Show(Lineup.Part($"H{i}"), nickname, heroes[i], worn[i]);
        PointText.Text = score;
        PointText.Object.Parent!.Active = score != "";
    }

    /// <summary>Opens the view with the ranking of a weekly reward.</summary>
    /// <param name="id">ID of the weekly reward.</param>
    internal static void OpenRanking(int id) => UIViewManager.Instance.PushView(View.weekly_reward,
        BuildInitData((int)REWARD_SORT.WEEKLY, (int)(WeeklyRewardScript.GET(id)?.kind ?? CONTENT_KIND.Normal), id));

    /// <summary>Asks the server whether there are new rewards, and announces them.</summary>
    internal static void Update() => WeeklyRewardTopUser.Request(
        Loop.Current.Scenes.Current.WhileAlive(
            static (WeeklyRewardTopUser reply) => { if (reply.IsSucceed()) Announce(); }), static _ => { });

    /// <summary>Shows that rewards are waiting.</summary>
    static void Announce()
    {
        NotificationBadges.Refresh("WeeklyReward");
        if (Player.IsEnableGetReward()) WeeklyRewardAwardList.Request(null);
        if (Player.weekly_reward) PopupAlarmManager.Instance.PushWeeklyReward();
        if (Player.monthly_reward) PopupAlarmManager.Instance.PushMonthlyReward();
    }

    sealed record InitData(int sort, int kind, int id);
}
