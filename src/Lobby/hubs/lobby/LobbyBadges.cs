/*
 * Gives NotificationBadges one condition per button name at start. The conditions read the
 * account's state; League also compares it with what SeeChests last stored. Missions and Message
 * are refreshed by events, League by SeeChests.
 */
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>What waits behind the square's buttons, as far as the account itself can tell.</summary>
static class LobbyBadges
{
    /// <summary>
    /// Kept only in memory and 0 at first, so a LeagueBox above 0 counts as new until SeeChests
    /// runs. With 3 seen, 3 shows nothing and 4 brings the badge.
    /// </summary>
    static int chestsSeen;

    /// <summary>Whoever has been on the Green knows what lies there.</summary>
    public static void SeeChests()
    {
        // Stored before the refresh, since the League condition compares with it.
        chestsSeen = UserRecord.Instance.LeagueBox;
        NotificationBadges.Refresh("League");
    }

    [RunsAtStart]
    static void Attach()
    {
        NotificationBadges.Register("Heroes", () => RecordManager.Instance.isKindNew(RecordManager.Kind.Hero));
        NotificationBadges.Register("Mods", () => RecordManager.Instance.isKindNew(RecordManager.Kind.Mod));
        NotificationBadges.Register("Items", () => RecordManager.Instance.isKindNew(RecordManager.Kind.Item));
        NotificationBadges.Register("Research", () => ResearchScript.GET_DICTIONARY().Values.Any(row => row.isMeetCondition()));
        NotificationBadges.Register("Missions", () => Enumerable.Range(0, UserRecord.MISSION_MAX).Any(IsMissionReached));
        NotificationBadges.Register("School", () => ClickSchoolScript.GET_LIST().Any(IsLessonReached));
        NotificationBadges.Register("WeeklyReward", () => UserData.Instance.IsEnableGetReward());
        NotificationBadges.Register("Package", () => UserData.Instance.GetTimeBoxTime() <= 0);
        NotificationBadges.Register("Message", () => UIDataManager.Instance.messageCount > 0);
        NotificationBadges.Register("SparkNote", () => !RecordManager.Instance.isReadSparkNote());
        NotificationBadges.Register("League", () => UserRecord.Instance.LeagueBox > chestsSeen);
        NotificationBadges.Register("WarislandButton", () => IsBehind(SORT.FIRST_JOE3) && !IsBehind(SORT.FIRST_WARISLAND));
        // Stands for what waits inside the strip. Waits looks each name up in LobbyDestinations
        // and throws if it isn't registered there.
        NotificationBadges.Register("ETC", () => MoreMenu.Buttons.Any(MoreMenu.Waits));
        UserRecord.UpdateMissionAction += () => NotificationBadges.Refresh("Missions");
        UIDataManager.MessageCountChangeEvent += () => NotificationBadges.Refresh("Message");
    }

    static bool IsBehind(SORT lesson) => GameHooks.IsTutorialComplete(lesson);

    static bool IsMissionReached(int place) => UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place);

    /// <summary>
    /// A closed lesson doesn't count. A guide lesson counts until its reward is taken, any other
    /// once IsComplete says so.
    /// </summary>
    static bool IsLessonReached(ClickSchoolScript lesson) =>
        lesson.IsOpen() && (lesson.IsGuideTutorialType() ? !UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) : lesson.IsComplete());
}
