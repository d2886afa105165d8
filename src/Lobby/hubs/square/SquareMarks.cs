/*
 * Tells NewMarks which question decides whether each button of the square has something waiting.
 * Attach hands over the questions as functions, so they are answered from the account's state when
 * asked, not when attached. Missions, messages and league chests also call Tell when their state
 * changes.
 */
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>What waits behind the square's buttons, as far as the account itself can tell.</summary>
static class SquareMarks
{
    /// <summary>
    /// Lives only in memory and starts at 0, so after a fresh start any chest counts as unseen.
    /// With 2 seen, a third lights the mark.
    /// </summary>
    static int chestsSeen;

    /// <summary>Whoever has been on the Green knows what lies there.</summary>
    public static void SeeChests()
    {
        chestsSeen = UserRecord.Instance.LeagueBox;
        // Moving the count announces nothing by itself, so the mark is told to ask again.
        NewMarks.Tell("League");
    }

    [Attaches]
    static void Attach()
    {
        NewMarks.Ask("Heroes", () => RecordManager.Instance.isKindNew(RecordManager.Kind.Hero));
        NewMarks.Ask("Mods", () => RecordManager.Instance.isKindNew(RecordManager.Kind.Mod));
        NewMarks.Ask("Items", () => RecordManager.Instance.isKindNew(RecordManager.Kind.Item));
        NewMarks.Ask("Research", () => ResearchScript.GET_DICTIONARY().Values.Any(row => row.isMeetCondition()));
        NewMarks.Ask("Missions", () => Enumerable.Range(0, UserRecord.MISSION_MAX).Any(IsMissionReached));
        NewMarks.Ask("School", () => ClickSchoolScript.GET_LIST().Any(IsLessonReached));
        NewMarks.Ask("WeeklyReward", () => UserData.Instance.IsEnableGetReward());
        NewMarks.Ask("Package", () => UserData.Instance.GetTimeBoxTime() <= 0);
        NewMarks.Ask("Message", () => UIDataManager.Instance.messageCount > 0);
        NewMarks.Ask("SparkNote", () => !RecordManager.Instance.isReadSparkNote());
        NewMarks.Ask("League", () => UserRecord.Instance.LeagueBox > chestsSeen);
        // Waits only between two lessons: from the one that unlocks the door to the one behind it.
        NewMarks.Ask("WarislandButton", () => IsBehind(SORT.FIRST_JOE3) && !IsBehind(SORT.FIRST_WARISLAND));
        NewMarks.Ask("ETC", () => MoreMenu.Buttons.Any(MoreMenu.Waits));
        UserRecord.UpdateMissionAction += () => NewMarks.Tell("Missions");
        UIDataManager.MessageCountChangeEvent += () => NewMarks.Tell("Message");
    }

    static bool IsBehind(SORT lesson) => Upstairs.IsTutorialComplete(lesson);

    /// <summary>
    /// Reached, but not yet ticked off as completed.
    /// </summary>
    static bool IsMissionReached(int place) => UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place);

    /// <summary>
    /// A guide lesson waits until its reward has been taken; the others wait while IsComplete
    /// holds. A closed lesson never does.
    /// </summary>
    static bool IsLessonReached(ClickSchoolScript lesson) =>
        lesson.IsOpen() && (lesson.IsGuideTutorialType() ? !UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) : lesson.IsComplete());
}
