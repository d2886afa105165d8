namespace Fablemarch.Battle;

/// <summary>What battles and the ways between scenes ask of the lobby and its lessons, and what they tell them. Those answer by attaching themselves.</summary>
public static class LobbyHooks
{
    /// <summary>Answers whether the lobby had something to go back from.</summary>
    public static Func<bool> HandleBack { get; set; } = () => false;

    public static Func<bool> IsTutorialPlaying { get; set; } = () => false;

    /// <summary>The back key is a touch for whoever only says something; false where a lesson waits for more.</summary>
    public static Func<bool> TutorialAcceptsBack { get; set; } = () => false;

    public static Func<bool> IsTutorialPaused { get; set; } = () => false;

    public static Func<bool> IsTutorialDue { get; set; } = () => false;

    /// <summary>The server has counted a match: shows its result, at once or when something else is done.</summary>
    public static Action<Action> MatchCounted { get; set; } = show => show();

    public static Func<StageDataScript, int, string> StageProgress { get; set; } = (_, _) => "";

    public static Func<StageDataScript, string[]> StageEnemies { get; set; } = _ => [];

    /// <summary>For each view of the lobby, a function that returns what the view needs to open at a page or a table row.</summary>
    public static Dictionary<View, Func<string, int, string?>> ViewParameters { get; private set; } = [];

    /// <summary>A lesson is due here; it is played as soon as nothing else is.</summary>
    public static event Action<TutorialScript.SORT> TutorialWanted = delegate { };

    /// <summary>A view of the lobby is to be opened, with the data for it.</summary>
    public static event Action<View, string?> ViewOpened = delegate { };

    public static event Action<bool> WorldMapLocked = delegate { };

    public static event Action<bool> ChatWindowShown = delegate { };

    /// <summary>Where new chat lines appear during a battle; null for nowhere.</summary>
    public static event Action<SceneObject?> ChatToastMoved = delegate { };

    /// <summary>With the stage and the step.</summary>
    public static event Action<int, int> ChallengeStarted = delegate { };

    public static event Action<LineupManager.KIND, HeroData> HeroFielded = delegate { };

    /// <summary>Whether there is a window to talk in.</summary>
    public static bool HasChat => ChatWindowShown.GetInvocationList().Length > 1;

    public static void RequestTutorial(TutorialScript.SORT lesson) => TutorialWanted(lesson);

    public static void OpenView(View view, string? initData) => ViewOpened(view, initData);

    public static void LockWorldMap(bool isLocked) => WorldMapLocked(isLocked);

    public static void ShowChatWindow(bool on) => ChatWindowShown(on);

    public static void MoveChatToast(SceneObject? to) => ChatToastMoved(to);

    public static void StartChallenge(int stage, int step) => ChallengeStarted(stage, step);

    public static void Field(LineupManager.KIND kind, HeroData hero) => HeroFielded(kind, hero);

    [Resets(nameof(ViewParameters))]
    static void Forget() => ViewParameters = [];
}
