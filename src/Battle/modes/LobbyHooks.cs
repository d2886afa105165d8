namespace Fablemarch.Battle;

/// <summary>Questions and notifications from battles and scenes to the lobby and its tutorials. The lobby attaches the answers.</summary>
public static class LobbyHooks
{
    /// <summary>Goes back in the lobby. False if there was nothing to go back from.</summary>
    public static Func<bool> HandleBack { get; set; } = () => false;

    public static Func<bool> IsTutorialPlaying { get; set; } = () => false;

    /// <summary>
    /// Lets the tutorial handle the back key. It counts as a tap if the tutorial only shows a text. False if the tutorial waits for something else.
    /// </summary>
    public static Func<bool> TutorialAcceptsBack { get; set; } = () => false;

    public static Func<bool> IsTutorialPaused { get; set; } = () => false;

    public static Func<bool> IsTutorialDue { get; set; } = () => false;

    /// <summary>Called when the server has counted a league battle. Receives the callback that shows the result, and may delay it.</summary>
    public static Action<Action> MatchCounted { get; set; } = show => show();

    public static Func<StageDataScript, int, string> StageProgress { get; set; } = (_, _) => "";

    public static Func<StageDataScript, string[]> StageEnemies { get; set; } = _ => [];

    /// <summary>Creates the parameter that opens a lobby view at a page or row. By the name of the view.</summary>
    public static Dictionary<string, Func<string, int, string?>> ViewParameters { get; private set; } = [];

    /// <summary>A tutorial is due. It is played as soon as nothing else is.</summary>
    public static event Action<TutorialScript.SORT> TutorialWanted = delegate { };

    /// <summary>Name of the view and its parameter.</summary>
    public static event Action<string, string?> ViewOpened = delegate { };

    public static event Action<bool> WorldMapLocked = delegate { };

    public static event Action<bool> ChatWindowShown = delegate { };

    /// <summary>Parent of new chat lines during a battle. Null to hide them.</summary>
    public static event Action<SceneObject?> ChatToastMoved = delegate { };

    /// <summary>Stage and number of the challenge.</summary>
    public static event Action<int, int> ChallengeStarted = delegate { };

    public static event Action<LineupManager.KIND, HeroData> HeroFielded = delegate { };

    /// <summary>Whether a chat window exists.</summary>
    public static bool HasChat => ChatWindowShown.GetInvocationList().Length > 1;

    public static void RequestTutorial(TutorialScript.SORT lesson) => TutorialWanted(lesson);

    public static void OpenView(string view, string? initData) => ViewOpened(view, initData);

    public static void LockWorldMap(bool isLocked) => WorldMapLocked(isLocked);

    public static void ShowChatWindow(bool on) => ChatWindowShown(on);

    public static void MoveChatToast(SceneObject? to) => ChatToastMoved(to);

    public static void StartChallenge(int stage, int step) => ChallengeStarted(stage, step);

    public static void Field(LineupManager.KIND kind, HeroData hero) => HeroFielded(kind, hero);

    [Resets(nameof(ViewParameters))]
    static void Forget() => ViewParameters = [];
}
