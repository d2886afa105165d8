using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Decides which buttons on the lobby's main screen have a badge, which marks something new behind them. Buttons are
/// identified by the names of their scene objects.
/// </summary>
public static class NotificationBadges
{
    static readonly IReadOnlyDictionary<string, Func<bool>> conditions = new Dictionary<string, Func<bool>>
    {
        ["Heroes"] = () => RecordManager.Instance.isKindNew(RecordManager.Kind.Hero),
        ["Mods"] = () => RecordManager.Instance.isKindNew(RecordManager.Kind.Mod),
        ["Items"] = () => RecordManager.Instance.isKindNew(RecordManager.Kind.Item),
        ["Research"] = () => ResearchScript.GET_DICTIONARY().Values.Any(row => row.isMeetCondition()),
        ["Missions"] = () => Enumerable.Range(0, UserRecord.MISSION_MAX).Any(IsMissionReached),
        ["School"] = () => ClickSchoolScript.GET_LIST().Any(IsLessonReached),
        ["WeeklyReward"] = () => UserData.Instance.IsEnableGetReward(),
        ["Package"] = () => UserData.Instance.GetTimeBoxTime() <= 0,
        ["Message"] = () => UIDataManager.Instance.messageCount > 0,
        ["Notice"] = () => MessageView.IsNoticeNew,
        ["SparkNote"] = () => !RecordManager.Instance.isReadSparkNote(),
        ["League"] = () => UserRecord.Instance.LeagueBox > seenLeagueBoxes,
        ["WarislandButton"] = () =>
            TutorialManager.IsComplete(SORT.FIRST_JOE3) && !TutorialManager.IsComplete(SORT.FIRST_WARISLAND),
        ["ClanButton"] = () => TutorialManager.IsComplete(SORT.WORLD_PLAY_2)
            && (!TutorialManager.IsComplete(SORT.FIRST_CLAN_VIEW)
                || ClanData.Instance is { state: ClanData.State.Join, IsAttendance: false } or { joinWaitCount: > 0 }),
        ["AprilFoolButton"] = () => LobbyEvents.IsBoxReady,
        ["ETC"] = () => MoreMenu.Buttons.Any(MoreMenu.Waits),
    };

    static int seenLeagueBoxes;

    /// <summary>Raised with the name of a button whose badge may have changed.</summary>
    public static event Action<string> Changed = delegate { };

    public static IEnumerable<string> Buttons => conditions.Keys;

    public static bool HasBadge(string button) => conditions.TryGetValue(button, out var isNew) && isNew();

    /// <summary>Checks the badge of a button again.</summary>
    public static void Refresh(string button) => Changed(button);

    /// <summary>Marks all league boxes that the player has won so far as seen, which removes their badge.</summary>
    public static void SeeLeagueBoxes()
    {
        seenLeagueBoxes = UserRecord.Instance.LeagueBox;
        Refresh("League");
    }

    internal static void Register()
    {
        UserRecord.UpdateMissionAction += () => Refresh("Missions");
        UIDataManager.MessageCountChangeEvent += () => Refresh("Message");
    }

    static bool IsMissionReached(int place) =>
        UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place);

    static bool IsLessonReached(ClickSchoolScript lesson) =>
        lesson.IsOpen()
        && (lesson.IsGuideTutorialType() ? !UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) : lesson.IsComplete());

    internal static void ResetStatics()
    {
        seenLeagueBoxes = 0;
        Changed = delegate { };
    }
}
