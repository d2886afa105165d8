using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Plays tutorials above any scene: the first day's tutorial, those for first visits to a screen, and help on request.
/// Each tutorial consists of steps from a table.
/// </summary>
public sealed partial class TutorialManager : Singleton<TutorialManager>
{
    /// <summary>Completed and queued tutorials of the account; null before the player has signed in.</summary>
    public static TutorialInfo? tutorialInfo { get; private set; }

    /// <summary>The most recently played step, even if no tutorial is running.</summary>
    public TutorialScript? tutorialScript { get; private set; }

    public TutorialCanvas? tutorialCanvas { get; private set; }

    /// <summary>Whether a step has begun but accepts no touch yet.</summary>
    public bool isPlay { get; set; }

    /// <summary>Whether the tutorial waits for something else: a battle, a question or the choice of a hero.</summary>
    public bool isPause { get; set; }

    bool IsShown => tutorialCanvas is { Destroyed: false, Object.Active: true };

    /// <summary>Sets the progress that the server has stored.</summary>
    /// <param name="info">Null for an account that has no tutorial progress.</param>
    public static void setTutorialInfo(TutorialInfo? info) => tutorialInfo = info ?? new();

    /// <summary>Returns the lowest number of the queued steps; 0 if there are none.</summary>
    public static int getActiveTutorialID()
    {
        if (tutorialInfo is not { play_tutorial: [_, ..] waiting }) return 0;
        waiting.Sort();
        return waiting[0];
    }

    [FixedName] public int GetStartTutorialID() => getActiveTutorialID();

    public bool isPlayTutorial() => isPause || IsShown;

    public bool isCompleteTutorialSort(SORT sort) => tutorialInfo?.complete_tutorial.Contains(sort) == true;

    /// <summary>Whether a tutorial was completed. True for all before the player has signed in.</summary>
    public static bool IsComplete(SORT sort) => tutorialInfo == null || Instance.isCompleteTutorialSort(sort);

    public bool IsFirstLoginTutorialEnd() => isCompleteTutorialSort(SORT.FIRST_LOGIN);

    /// <summary>
    /// Whether the first day's tutorial is over, so that tutorials about first visits may play. Doesn't tell whether
    /// one is playing.
    /// </summary>
    [FixedName] public bool IsEventTutorialPlaying() => IsFirstLoginTutorialEnd();

    [FixedName] public bool IsEventTutorial() => IsFirstLoginTutorialEnd() && getActiveTutorialID() != 0;

    public int getTutorialID() => tutorialScript?.tutorial_Id ?? 0;

    /// <summary>
    /// How the player's sync rate (overall progress) is displayed during the tutorial: a value of <see
    /// cref="TutorialScript.rank_flag"/>, or -1 for the normal display if no step was played.
    /// </summary>
    public int GetSync() => tutorialScript?.rank_flag ?? -1;

    /// <summary>Whether a tutorial currently shows the portrait of this character.</summary>
    public bool Shows(string who) =>
        IsShown && !tutorialCanvas!.IsOnlyHeard && tutorialScript is { } row
        && (row.character_left == who || row.character_right == who);

    /// <summary>Whether a tutorial is shown. The end of a battle waits for it.</summary>
    public bool CheckPlayForWorldEnd() => IsShown;

    /// <summary>
    /// Whether another tutorial, such as the introduction of a hero, interrupts that of the first day.
    /// </summary>
    public bool isPlayingFistTutorialEvent() =>
        !IsFirstLoginTutorialEnd() && tutorialScript?.sort != SORT.FIRST_LOGIN && IsShown;

    public bool IsNextAlphaPanel() =>
        tutorialScript is { next_Id: > 0 and var next } && TutorialScript.GET(next)?.IsAlhaPanel() == true;

    /// <summary>
    /// Whether the next step begins after a pause, so that the player first sees the result of his action.
    /// </summary>
    public bool IsNextLater() =>
        tutorialScript is { next_Id: > 0 and var next } && TutorialScript.GET(next)?.screen_before_time > 0;

    public void SetActiveTutorialID(int nowID, int nextID)
    {
        var waiting = tutorialInfo?.play_tutorial;
        if (waiting?.IndexOf(nowID) is not (>= 0 and var at)) return;
        if (nextID == 0) waiting.RemoveAt(at);
        else waiting[at] = nextID;
    }

    /// <summary>Marks the tutorial to which a step belongs as completed.</summary>
    public void EndTutorial(TutorialScript told)
    {
        Complete(told.sort);
        tutorialInfo!.play_tutorial.Remove(told.tutorial_Id);
        // These buttons have a badge until the tutorial of their first visit is complete.
        foreach (string button in (string[])["ClanButton", "WarislandButton"]) NotificationBadges.Refresh(button);
    }

    /// <summary>Marks the first day's tutorial as completed.</summary>
    public void EndTutorialLogin()
    {
        TrackerManager.Instance.SendTutorialComplete();
        Complete(SORT.FIRST_LOGIN);
        tutorialInfo!.play_tutorial.RemoveAll(id => TutorialScript.GET(id)?.sort == SORT.FIRST_LOGIN);
        SettingManager.Instance.settingData.Account.HasRefusedEarlier = false;
        SettingManager.Instance.SaveSoon();
        UserData.Instance.UpdateData(); // Updates the hub, which shows from now on where to go next.
    }

    static void Complete(SORT sort)
    {
        tutorialInfo ??= new();
        if (!tutorialInfo.complete_tutorial.Contains(sort)) tutorialInfo.complete_tutorial.Add(sort);
    }

    internal static void ResetStatics() => tutorialInfo = null;
}
