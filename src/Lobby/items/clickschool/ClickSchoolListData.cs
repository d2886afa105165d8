/*
 * Draws one lesson as a desk with its title, progress, rewards and a single button, and handles
 * that button. SetData must come first: it stores the lesson that the click handler and the
 * private state checks read. A click either starts the guide tutorial of the lesson, asks the
 * server for the reward, or, where the reward was taken before, only has the list refreshed. A
 * granted reward is announced through the static events, and a refused one draws the desk again.
 * The static checks read the player's records, so they also work without a desk.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>A lesson on its desk. What is finished glows, and the lesson to learn next.</summary>
public sealed class ClickSchoolListData : Screen
{
    const float EndTime = 0.8f;

    /// <summary>
    /// Null until SetData has run; the members that read it with an exclamation mark rely on that.
    /// </summary>
    ClickSchoolScript? clickSchoolScript;
    /// <summary>
    /// Kept so that a refused request can draw the desk again with the same mark.
    /// </summary>
    bool isNext;

    /// <summary>A lesson was paid; the teacher has something to say of it.</summary>
    public static event Action<ClickSchoolScript> Paid = delegate { };

    /// <summary>The desks may be put in order again.</summary>
    public static event Action ListRefreshAction = delegate { };

    public required SceneObject Glow { get; set; }
    public required Label studyTitle { get; set; }
    public required Label studyDesc { get; set; }
    public required SceneObject Rewards { get; set; }
    public required Button studyButton { get; set; }
    public required SceneObject superpassImage { get; set; }

    /// <summary>What there is to learn, somebody shows; at its end he waits here.</summary>
    bool IsTaught => IsShown(clickSchoolScript!);

    /// <summary>
    /// Turns false once the reward is taken, so a paid guide lesson offers a replay instead of its
    /// end.
    /// </summary>
    bool IsKnown => Waits(clickSchoolScript!);

    /// <summary>The player has done it already: only his reward is missing.</summary>
    public static bool Waits(ClickSchoolScript lesson) => !UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) && HasBeenDone(lesson);

    /// <summary>Whether there is anything to do it with. Nobody learns to change a weapon who has no other.</summary>
    public static bool CanBeLearned(ClickSchoolScript lesson) =>
        UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) || IsShown(lesson) || HasBeenDone(lesson) || lesson.tutorialSort switch
        {
            TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_22 => UserData.Instance.GetAllMods().Count > 0,
            TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_40 => EquipmentAdvice.FindBadlyArmed() != null,
            TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_64 => UserRecord.Instance.WorldMissionList.Exists(static mission => mission is { i: > 0 }),
            TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_100 => ToChipManager.HasAny,
            _ => true,
        };

    /// <summary>
    /// Both must hold: a tutorial is playing, and it is the one of this lesson. With no tutorial
    /// script the comparison is simply false.
    /// </summary>
    static bool IsShown(ClickSchoolScript lesson) =>
        TutorialManager.Instance is var teacher && teacher.isPlayTutorial() && teacher.tutorialScript?.sort == lesson.tutorialSort;

    /// <summary>Nobody has to hear how to begin what he has done: he takes his reward.</summary>
    static bool HasBeenDone(ClickSchoolScript lesson) => lesson.tutorialSort switch
    {
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_20 => HasHero(static hero => hero.Rank > 1),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_21 => HasHero(static hero => hero.Tech > 1),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_22 => HasHero(static hero => hero.ModID.Any(static mod => mod > 0)),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_40 => HasHero(static hero => hero.Item?.ID != hero.UNIT_SCRIPT.default_item),
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_100 => UserRecord.Instance.SplitCount > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_120 => UserRecord.Instance.BallOpen + UserRecord.Instance.BallSuperOpen > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_60 => UserRecord.Instance.TotalLeague > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_61 => UserRecord.Instance.TotalDefenceRound > 0,
        TutorialScript.SORT.GUIDE_CLICK_SCHOOL_ID_140 => ClanData.Instance.state == ClanData.State.Join,
        _ => false,
    };

    /// <summary>
    /// Ownership is tested first, so the condition only sees heroes the player has.
    /// </summary>
    static bool HasHero(Func<HeroData, bool> isSo) => HeroData.HEROES_LIST.Any(hero => hero.IsOwn && isSo(hero));

    /// <param name="isNext">Of all that wait here it is the first.</param>
    public void SetData(ClickSchoolScript lesson, bool isNext)
    {
        (clickSchoolScript, this.isNext) = (lesson, isNext);
        // The fields are set before this because IsTaught and IsKnown read them further down. A
        // paid lesson is never ready, even though its goal is still met.
        bool isPaid = UserRecord.Instance.IsAlreadyRewardSchool(lesson.id), isReady = !isPaid && lesson.IsComplete(), isToLearn = lesson.IsGuideTutorialType();
        studyTitle.Text = lesson.name;
        // Without a progress text the line break would be left hanging, so the end is trimmed.
        studyDesc.Text = $"{lesson.desc}\n{ClickSchoolProgressText.Of(lesson)}".TrimEnd();
        superpassImage.Active = lesson.sort == ClickSchoolScript.SORT.STATISTICS_FIRST;
        ShowRewards(lesson, isPaid);
        Glow.Active = isReady && (isNext || !isToLearn);
        // A guide lesson can be pressed at any time, even when paid, to play it again; any other
        // only while its reward waits.
        studyButton.Usable = isReady || isToLearn;
        FirstButtonHighlight.Show(studyButton.Object, isNext || isToLearn && IsTaught);
        // For a guide lesson, being taught or already done wins over paid, so a replay that is
        // running shows the end and not another replay.
        studyButton.Object.Part<Label>("Label").Text = Lang.MSG(isToLearn ? IsTaught || IsKnown
            ? "CLICK_SCHOOL_LEARNING_END"
            : isPaid ? "CLICK_SCHOOL_REPLAY" : "CLICK_SCHOOL_LEARNING_START"
            : isReady || isPaid ? "CLICK_SCHOOL_STUDY_END" : "CLICK_SCHOOL_STUDY_START");
    }

    public void ClickStudyButton()
    {
        var lesson = clickSchoolScript!;
        // This way leaves the button usable, since nothing is sent; the same button is pressed
        // again at the end of the tutorial.
        if (lesson.IsGuideTutorialType() && !IsTaught && !IsKnown)
        {
            TutorialManager.Instance.Want(lesson.tutorialSort);
            return;
        }
        // Shut before the request goes out, so that a second tap can't ask twice. Only SetData
        // opens it again.
        studyButton.Usable = false;
        if (UserRecord.Instance.IsAlreadyRewardSchool(lesson.id)) After(EndTime, ListRefreshAction); // Learned once more.
        else ClickSchoolReward.Request(lesson.id, WhileAlive<ClickSchoolReward>(Answered));
    }

    void ShowRewards(ClickSchoolScript lesson, bool isPaid)
    {
        var given = ((string Icon, int Amount)[])[("gold_big", lesson.rewardGold), ("chip_big", lesson.rewardChip), ("ball_normal", lesson.rewardBall),
            ("ball_super", lesson.rewardBallSuper)];
        // Empty rewards are dropped before cells are given out, so no gap shows: with gold 500,
        // chips 0, balls 1 and super balls 0, the first cell shows gold, the second the ball, and
        // the others are hidden.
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

    /// <summary>By now another lesson may lie here; a refused one can be tried again.</summary>
    void Answered(ClickSchoolReward reply)
    {
        if (!reply.IsSucceed())
        {
            // Works out the button's state afresh, which undoes the lock set by the click.
            SetData(clickSchoolScript!, isNext);
            return;
        }
        SoundManager.instance.PlayUISound(SoundManager.UISound.notice);
        // Looked up by the id in the reply and not from the field, which may hold another lesson
        // by now.
        var lesson = ClickSchoolScript.CLICK_SCHOOL_ID[reply.click_school_id];
        TutorialTriggers.OnLessonPaid(lesson);
        Paid(lesson);
        // The delegate is read now, not when the delay ends: whoever subscribes in between is not
        // called by this refresh.
        After(EndTime, ListRefreshAction);
    }

    internal static void ResetStatics()
    {
        // Drops all subscribers; an empty delegate instead of null lets the events be raised
        // without a null check.
        Paid = delegate { };
        ListRefreshAction = delegate { };
    }
}
