namespace Fablemarch.Lobby;

/// <summary>
/// Event badge on battle screens: the character Rubadub, upside down. A tap opens his event if its present is ready;
/// otherwise he explains it.
/// </summary>
public sealed class DazoEventMarker : Screen
{
    /// <summary>Kind of the battles that start on this screen.</summary>
    public EventBattleKind Battle { get; set; } = EventBattleKind.World;

    public required SceneObject Dazo { get; set; }
    public required SceneObject RewardMark { get; set; }

    static EventRecord Events => EventRecord.Instance;

    static EVENT_KIND? Ready
    {
        get
        {
            bool isPresentReady = Events.event_dazo_present?.IsReady() == true;
            if (isPresentReady && Events.CheckEventTime(EVENT_KIND.JPN_DAZO_PRESENT))
                return EVENT_KIND.JPN_DAZO_PRESENT;
            bool isBoxReady = Events.event_fools_day?.IsReady() == true;
            return isBoxReady && Events.CheckEventTime(EVENT_KIND.APRIL_FOOL) ? EVENT_KIND.APRIL_FOOL : null;
        }
    }

    public void OnClickDazoPresent()
    {
        if (Ready is not { } ready)
            TutorialManager.Instance.goGuideTutorialSort(Events.event_dazo_present?.IsFor(Battle) == true
                ? TutorialScript.SORT.GUIDE_DAZO_PRESENT_EVENT
                : TutorialScript.SORT.GUIDE_APRIL_FOOL,
                []);
        else
            PopupMessage.QUESTION(null, "", Lang.MSG("JPN_DAZO_PRESENT_EVENT_POPUP"), "", true,
                () => EventPopupManager.SetEvent(ready), null);
    }

    protected override void OnShow() => Refresh();

    protected override void OnFrame() => Refresh();

    void Refresh()
    {
        Dazo.Active = Events.IsDazoKindView(Battle);
        RewardMark.Active = Ready != null;
    }
}
