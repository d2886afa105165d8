using System.Text.Json;
using static Fablemarch.Game.ClickSchoolScript;

namespace Fablemarch.Lobby;

/// <summary>
/// The click school (players: Lantern School): a list of lessons for each section, and a text on the blackboard.
/// </summary>
public sealed class ClickSchoolView : Screen
{
    const int NoLesson = -1; // Stands for the ID of a lesson if none comes first in the list.

    SORT selectedSort = SORT.LEARNING;
    int selectedTopID = NoLesson;
    string praise = "";

    /// <summary>Parameter with which the lessons are opened.</summary>
    /// <param name="topID">ID of the lesson that comes first in the list.</param>
    public sealed record InitData(int sort = (int)SORT.VICTORY, int topID = NoLesson);

    public required Label DazoTipText { get; set; }
    public required Label BottomToolTip { get; set; }
    public required SceneObject Tabs { get; set; }
    public required ScrollList loopScroll { get; set; }
    public required SceneObject ClearAllListText { get; set; }

    public static string BuildInitData(SORT sort, int id) => JsonSerializer.Serialize(new InitData((int)sort, id));

    public void InitAction(string? data)
    {
        var wanted = string.IsNullOrEmpty(data) ? null : JsonSerializer.Deserialize<InitData>(data);
        if (wanted != null) OnClickSort((SORT)wanted.sort, wanted.topID);
        else
            OnClickSort(
                Enumerable.Range(1, Tabs.Children.Count).Select(sort => (SORT)sort)
                    .FirstOrDefault(HasReady, SORT.LEARNING), NoLesson);
    }

    public void OnClickSort(SORT sort, int topID)
    {
        selectedSort = sort;
        selectedTopID = topID;
        praise = "";
        Refresh();
        loopScroll.Area.RelativeOffset = Vector2.Zero;
    }

    protected override void OnCreate()
    {
        var view = Object.Get<UIView>()!;
        (view.InitAction, view.ReturnAction) = (InitAction, Refresh);
        for (int i = 0; i < Tabs.Children.Count; i++)
        {
            var sort = (SORT)(i + 1);
            Tabs.Children[i].Get<Button>()!.Tapped = () => TurnTo(sort);
        }
    }

    void TurnTo(SORT sort)
    {
        bool isOther = sort != selectedSort;
        OnClickSort(sort, NoLesson);
        if (isOther) SlideIn.Play(loopScroll.Object, DazoTipText.Object.Parent!);
    }

    protected override void OnShow()
    {
        ClickSchoolListData.ListRefreshAction += RefreshUI;
        ClickSchoolListData.Paid += Praise;
    }

    protected override void OnHide()
    {
        praise = "";
        ClickSchoolListData.ListRefreshAction -= RefreshUI;
        ClickSchoolListData.Paid -= Praise;
    }

    /// <summary>
    /// Returns the lessons of a section that the player can see. <c>STATISTICS_FIRST</c> is part of the statistics.
    /// </summary>
    static IEnumerable<ClickSchoolScript> LessonsOf(SORT sort)
    {
        IEnumerable<ClickSchoolScript> lessons = GET_LIST(sort);
        if (sort == SORT.STATISTICS) lessons = GET_LIST(SORT.STATISTICS_FIRST).Concat(lessons);
        return lessons.Where(lesson => lesson.IsOpen() && ClickSchoolListData.CanBeLearned(lesson));
    }

    static bool IsReady(ClickSchoolScript lesson) =>
        !UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) && lesson.IsComplete();

    /// <summary>Whether the player can fetch the reward of a lesson now, without attending it first.</summary>
    internal static bool IsPayable(ClickSchoolScript lesson) =>
        lesson.sort != SORT.LEARNING && lesson.IsOpen() && ClickSchoolListData.CanBeLearned(lesson) && IsReady(lesson);

    static bool HasReady(SORT sort) => LessonsOf(sort).Any(IsReady);

    void RefreshUI()
    {
        selectedTopID = NoLesson;
        Refresh(slides: true);
    }

    /// <summary>Shows the closing text of a lesson until the player opens another section.</summary>
    void Praise(ClickSchoolScript lesson)
    {
        DazoTipText.Text = praise = lesson.endDesc;
        SlideIn.Play(DazoTipText.Object.Parent!);
    }

    void Refresh() => Refresh(slides: false);

    /// <param name="slides">Whether lessons that are still visible slide to their new places.</param>
    void Refresh(bool slides)
    {
        var sort = selectedSort == SORT.STATISTICS_FIRST ? SORT.STATISTICS : selectedSort;
        List<ClickSchoolScript> lessons =
        [
            .. from lesson in LessonsOf(sort)
               orderby lesson.id == selectedTopID descending,
                   ClickSchoolListData.Waits(lesson) descending,
                   IsReady(lesson) descending,
                   UserRecord.Instance.IsAlreadyRewardSchool(lesson.id),
                   lesson.sort descending,
                   lesson.id
               select lesson,
        ];
        var next = lessons.Find(IsReady);
        if (slides) loopScroll.Rearrange(lessons, ShowLesson);
        else loopScroll.Show(lessons, ShowLesson, keepPlace: true);
        ClearAllListText.Active = lessons.Count == 0;
        DazoTipText.Text = praise != "" ? praise : Lang.MSG($"CLICK_SCHOOL_DAZO_TIP_{(int)sort}");
        BottomToolTip.Key = TutorialManager.IsComplete(TutorialScript.SORT.CLICK_SCHOOL_LEARNING_CLEAR)
            ? "CLICK_SCHOOL_DESC_1"
            : "CLICK_SCHOOL_DESC_0";
        for (int i = 0; i < Tabs.Children.Count; i++)
        {
            var (tab, isOpen) = (Tabs.Children[i], i + 1 == (int)sort);
            tab.Get<Image>()!.Sprite = Resources.Load<Sprite>(isOpen ? "tab/chalk_on" : "tab/chalk_off");
            tab.Part<Label>("Label").Color = Interface.Palette[isOpen ? "ink" : "cream"];
            tab.Part("Mark").Active = HasReady((SORT)(i + 1));
        }

        void ShowLesson(SceneObject row, ClickSchoolScript lesson) =>
            row.Get<ClickSchoolListData>()!.SetData(lesson, lesson == next);
    }

    /// <summary>Returns the data that opens this view at a lesson.</summary>
    internal static string BuildInitData(int lesson) =>
        BuildInitData(CLICK_SCHOOL_ID.TryGetValue(lesson, out var row) ? row.sort : SORT.STATISTICS, lesson);
}
