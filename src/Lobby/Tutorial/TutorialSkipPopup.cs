namespace Fablemarch.Lobby;

/// <summary>Asks the player whether he wants to continue the first day's tutorial or to skip it.</summary>
public sealed class TutorialSkipPopup : Screen
{
    TutorialScript? tutorialScript;

    public required Button SkipButton { get; set; }
    public required Button ResumeButton { get; set; }

    /// <summary>Asks whether to skip the tutorial.</summary>
    /// <param name="row">The step that asks. It is reported to the server again if the player continues.</param>
    public void Open(TutorialScript row)
    {
        tutorialScript = row;
        TutorialManager.Instance.close(immediately: true);
        TutorialManager.Instance.isPause = true;
        SkipButton.Usable = ResumeButton.Usable = true;
        Object.Active = true;
    }

    public void OnClickSkip()
    {
        Answer();
        TutorialManager.Instance.EndDay();
        TutorialPlay.Request(TutorialScript.LAST_TUTORIAL_ID, 0, WhileAlive((TutorialPlay _) => DeclineTours()));
    }

    public void OnClickResume()
    {
        Answer();
        TutorialPlay.Request(tutorialScript!.tutorial_Id, 0, null);
    }

    /// <summary>
    /// Marks the tutorials as completed that would later lead the player through several screens, or wait until he
    /// touches something. Those of a single sentence still play, because some of them unlock a place.
    /// </summary>
    void DeclineTours() =>
        Decline(TutorialScript.SORT.FIRST_RESEARCH_HERO,
            WhileAlive((TutorialPlay _) => Decline(TutorialScript.SORT.FIRST_SEAL, null)));

    static void Decline(TutorialScript.SORT tutorial, Action<TutorialPlay>? declined)
    {
        // The last step of a tutorial ends it.
        var last = TutorialScript.GET_SORT(tutorial)!;
        while (TutorialScript.GET(last.next_Id) is { } next) last = next;
        TutorialPlay.Request(last.tutorial_Id, 0, declined);
    }

    void Answer()
    {
        SkipButton.Usable = ResumeButton.Usable = false;
        TutorialManager.Instance.isPause = false;
        Object.Active = false;
    }
}
