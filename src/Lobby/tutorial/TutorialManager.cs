using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Somebody explains: the first day, first visits and helps, one row of the table after another, over whatever scene is shown.
/// Here is what everybody may ask; how a row is played stands beside it.
/// </summary>
public sealed partial class TutorialManager : Singleton<TutorialManager>
{
    /// <summary>What the account knows; null before anybody has signed in.</summary>
    public static TutorialInfo? tutorialInfo { get; private set; }

    /// <summary>The last row that was played, also when nobody speaks any more.</summary>
    public TutorialScript? tutorialScript { get; private set; }

    public TutorialCanvas? tutorialCanvas { get; private set; }

    /// <summary>A row begins, and takes no touch yet.</summary>
    public bool isPlay { get; set; }

    /// <summary>The lesson waits for something else: a battle, a question, or the choice of a hero.</summary>
    public bool isPause { get; set; }

    bool IsShown => tutorialCanvas is { Destroyed: false, Object.Active: true };

    /// <param name="info">None for an account that knows nothing.</param>
    public static void setTutorialInfo(TutorialInfo? info) => tutorialInfo = info ?? new();

    /// <summary>The lowest row that waits; 0 for none.</summary>
    public static int getActiveTutorialID()
    {
        if (tutorialInfo is not { play_tutorial: [_, ..] waiting }) return 0;
        waiting.Sort();
        return waiting[0];
    }

    [FixedName] public int GetStartTutorialID() => getActiveTutorialID();

    public bool isPlayTutorial() => isPause || IsShown;

    public bool isCompleteTutorialSort(SORT sort) => tutorialInfo?.complete_tutorial.Contains(sort) == true;

    /// <summary>True for all before anybody has signed in.</summary>
    public static bool IsComplete(SORT sort) => tutorialInfo == null || Instance.isCompleteTutorialSort(sort);

    public bool IsFirstLoginTutorialEnd() => isCompleteTutorialSort(SORT.FIRST_LOGIN);

    /// <summary>Whether first visits may be explained.</summary>
    [FixedName] public bool IsEventTutorialPlaying() => IsFirstLoginTutorialEnd();

    [FixedName] public bool IsEventTutorial() => IsFirstLoginTutorialEnd() && getActiveTutorialID() != 0;

    public int getTutorialID() => tutorialScript?.tutorial_Id ?? 0;

    /// <summary>How well the player seems to know his heroes just now; -1 for as well as he does.</summary>
    public int GetSync() => tutorialScript?.rank_flag ?? -1;

    /// <summary>Whether that person is seen speaking just now.</summary>
    public bool Shows(string who) =>
        IsShown && !tutorialCanvas!.IsOnlyHeard && tutorialScript is { } row && (row.character_left == who || row.character_right == who);

    /// <summary>The end of a battle waits for it.</summary>
    public bool CheckPlayForWorldEnd() => IsShown;

    /// <summary>Somebody is introduced in the middle of the first day.</summary>
    public bool isPlayingFistTutorialEvent() => !IsFirstLoginTutorialEnd() && tutorialScript?.sort != SORT.FIRST_LOGIN && IsShown;

    public bool IsNextAlphaPanel() => tutorialScript is { next_Id: > 0 and var next } && TutorialScript.GET(next)?.IsAlhaPanel() == true;

    /// <summary>What the player has done is seen before anybody speaks of it.</summary>
    public bool IsNextLater() => tutorialScript is { next_Id: > 0 and var next } && TutorialScript.GET(next)?.screen_before_time > 0;

    public void SetActiveTutorialID(int nowID, int nextID)
    {
        var waiting = tutorialInfo?.play_tutorial;
        if (waiting?.IndexOf(nowID) is not (>= 0 and var at)) return;
        if (nextID == 0) waiting.RemoveAt(at);
        else waiting[at] = nextID;
    }

    /// <summary>What that row belongs to is explained.</summary>
    public void EndTutorial(TutorialScript told)
    {
        Complete(told.sort);
        tutorialInfo!.play_tutorial.Remove(told.tutorial_Id);
    }

    /// <summary>The first day is over.</summary>
    public void EndTutorialLogin()
    {
        TrackerManager.Instance.SendTutorialComplete();
        Complete(SORT.FIRST_LOGIN);
        tutorialInfo!.play_tutorial.RemoveAll(id => TutorialScript.GET(id)?.sort == SORT.FIRST_LOGIN);
        UserData.Instance.UpdateData(); // From now on the square says where to go next.
    }

    static void Complete(SORT sort)
    {
        tutorialInfo ??= new();
        if (!tutorialInfo.complete_tutorial.Contains(sort)) tutorialInfo.complete_tutorial.Add(sort);
    }

    internal static void ResetStatics() => tutorialInfo = null;
}
