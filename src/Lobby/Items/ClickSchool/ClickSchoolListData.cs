using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Row for one lesson of the click school, a list of rewarded lessons about the game. A lesson whose reward is ready is
/// highlighted.
/// </summary>
public sealed class ClickSchoolListData : Screen
{
    const float RefreshDelay = 0.8f; // Seconds until the list is updated after a reward was taken.

    ClickSchoolScript? clickSchoolScript;
    bool isNext;
    bool isChanging; // Whether the list must still be updated because of this row.

    /// <summary>Raised when a lesson was rewarded. The view then shows the lesson's closing text.</summary>
    public static event Action<ClickSchoolScript> Paid = delegate { };

    /// <summary>Raised when the list of lessons should be sorted again.</summary>
    public static event Action ListRefreshAction = delegate { };

    public required SceneObject Glow { get; set; }
    public required Label studyTitle { get; set; }
    public required Label studyDesc { get; set; }
    public required SceneObject Rewards { get; set; }
    public required Button studyButton { get; set; }
    public required SceneObject superpassImage { get; set; }

    /// <summary>
    /// Whether the tutorial of this lesson is running. The player then finishes the lesson in this row.
    /// </summary>
    bool IsTaught => IsShown(clickSchoolScript!);

    bool IsKnown => Waits(clickSchoolScript!);

    /// <summary>
    /// Whether the lesson's reward is ready: the player has done what the lesson teaches, but hasn't taken the reward.
    /// </summary>
    public static bool Waits(ClickSchoolScript lesson) =>
        !UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) && HasBeenDone(lesson);

    /// <summary>
    /// Whether the player has what the lesson needs, for example a second item for the lesson about changing items.
    /// </summary>
    public static bool CanBeLearned(ClickSchoolScript lesson) =>
        UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) || IsShown(lesson) || HasBeenDone(lesson)
        || CanTry(lesson);

    /// <summary>Whether the player has what he needs to try what a lesson explains.</summary>
    static bool CanTry(ClickSchoolScript lesson) => lesson.tutorialSort switch
    {
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_22 => UserData.Instance.GetAllMods().Count > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_40 => EquipmentAdvice.FindBadlyArmed() != null,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_63 => WorldExplorationInfo.FindRace() != null,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_64 =>
            UserRecord.Instance.WorldMissionList.Exists(static mission => mission is { i: > 0 }),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_100 => ToChipManager.FindSpare() != null,
        _ => true,
    };

    static bool IsShown(ClickSchoolScript lesson) =>
        TutorialManager.Instance is var teacher && teacher.isPlayTutorial()
        && teacher.tutorialScript?.sort == lesson.tutorialSort;

    /// <summary>
    /// Whether the player has already done what the lesson teaches. He then gets the reward without the tutorial.
    /// </summary>
    static bool HasBeenDone(ClickSchoolScript lesson) => lesson.tutorialSort switch
    {
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_20 => HasHero(static hero => hero.Rank > 1),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_21 => HasHero(static hero => hero.Tech > 1),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_22 => HasHero(static hero => hero.ModID.Any(static mod => mod > 0)),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_40 =>
            HasHero(static hero => hero.Item?.ID != hero.UNIT_SCRIPT.default_item),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_100 => UserRecord.Instance.SplitCount > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_120 =>
            UserRecord.Instance.BallOpen + UserRecord.Instance.BallSuperOpen > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_60 => UserRecord.Instance.TotalLeague > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_61 => UserRecord.Instance.TotalDefenceRound > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_63 =>
            UserRecord.Instance.TotalExplorationCount + HeroData.GET_EXPLORATION_COUNT() > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_101 => LessonExercise.CountResearches() > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_140 => ClanData.Instance.state == ClanData.State.Join,
        _ => false,
    };

    static bool HasHero(Func<HeroData, bool> isSo) => HeroData.HEROES_LIST.Any(hero => hero.IsOwn && isSo(hero));

    /// <summary>Shows a lesson.</summary>
    /// <param name="isNext">Whether this is the first lesson of the list whose reward is ready.</param>
    public void SetData(ClickSchoolScript lesson, bool isNext)
    {
        (clickSchoolScript, this.isNext) = (lesson, isNext);
        isChanging = false;
        bool isPaid = UserRecord.Instance.IsAlreadyRewardSchool(lesson.id), isReady = !isPaid && lesson.IsComplete(),
            isToLearn = lesson.IsGuideTutorialType();
        studyTitle.Text = lesson.name;
        studyDesc.Text = $"{lesson.desc}\n{ClickSchoolProgressText.Of(lesson)}".TrimEnd();
        superpassImage.Active = lesson.sort == ClickSchoolScript.SORT.STATISTICS_FIRST;
        ShowRewards(lesson, isPaid);
        Glow.Active = isReady && (isNext || !isToLearn);
        studyButton.Usable = (isReady || isToLearn) && !ClickSchoolReward.IsRequested(lesson.id);
        FirstButtonHighlight.Show(studyButton.Object, isNext || isToLearn && IsTaught);
        studyButton.Object.Part<Label>("Label").Text = Lang.MSG(TextOfButton());

        string TextOfButton()
        {
            if (!isToLearn) return isReady || isPaid ? "CLICK_SCHOOL_STUDY_END" : "CLICK_SCHOOL_STUDY_START";
            if (IsTaught || IsKnown) return "CLICK_SCHOOL_LEARNING_END";
            return isPaid ? "CLICK_SCHOOL_REPLAY" : "CLICK_SCHOOL_LEARNING_START";
        }
    }

    public void ClickStudyButton()
    {
        var lesson = clickSchoolScript!;
        if (lesson.IsGuideTutorialType() && !IsTaught && !IsKnown)
        {
            TutorialManager.Instance.Want(lesson.tutorialSort);
            return;
        }
        studyButton.Usable = false;
        isChanging = true;
        // The player has repeated a lesson that was already rewarded, so there is nothing to request.
        if (UserRecord.Instance.IsAlreadyRewardSchool(lesson.id)) After(RefreshDelay, UpdateList);
        else ClickSchoolReward.Request(lesson.id, WhileAlive<ClickSchoolReward>(Answered));
    }

    void ShowRewards(ClickSchoolScript lesson, bool isPaid)
    {
        var given = ((string Icon, int Amount)[])[("gold_big", lesson.rewardGold), ("chip_big", lesson.rewardChip),
            ("ball_normal", lesson.rewardBall),
            ("ball_super", lesson.rewardBallSuper)];
        var shown = given.Where(one => one.Amount > 0).ToList();
        for (int i = 0; i < Rewards.Children.Count; i++)
        {
            var cell = Rewards.Children[i];
            cell.Active = i < shown.Count;
            if (i >= shown.Count) continue;
            cell.Part<Image>("Icon").Sprite = Resources.Load<Sprite>($"etc/{shown[i].Icon}");
            cell.Part<Label>("Count").Show(shown[i].Amount, "#,##0");
            cell.Part("Icon/Received").Active = isPaid;
        }
    }

    /// <summary>
    /// Handles the server's answer to the request for a lesson's reward. After a refusal, the player can try again.
    /// </summary>
    void Answered(ClickSchoolReward reply)
    {
        if (!reply.IsSucceed())
        {
            SetData(clickSchoolScript!, isNext);
            UpdateList();
            return;
        }
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        var lesson = ClickSchoolScript.CLICK_SCHOOL_ID[reply.click_school_id];
        TutorialTriggers.OnLessonPaid(lesson);
        Paid(lesson);
        After(RefreshDelay, UpdateList);
    }

    /// <summary>
    /// Updates the list after the last of several quick clicks. Before, another lesson would come under the pointer.
    /// </summary>
    void UpdateList()
    {
        isChanging = false;
        foreach (var row in Object.Parent!.Children)
            if (row.Get<ClickSchoolListData>() is { isChanging: true, Running: true }) return;
        ListRefreshAction();
    }

    internal static void ResetStatics()
    {
        Paid = delegate { };
        ListRefreshAction = delegate { };
    }
}
