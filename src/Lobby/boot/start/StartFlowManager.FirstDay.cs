namespace Fablemarch.Lobby;

// Somebody new does not wait at the gate: what is still to come is fetched between his first match and its result.
public sealed partial class StartFlowManager
{
    static StartFlowManager? waiting;

    /// <summary>While a first day has begun without some of its pages.</summary>
    public static StartFlowManager? Waiting => waiting.OrNull();

    /// <summary>Opens the lobby of the first day, beside which the green lies ready.</summary>
    public void PlayFirst()
    {
        waiting = this;
        LeaveGate();
        Places.Close();
        Object.SetParent(Loop.Scenes.Kept, keepPlace: false);
        GameEnd.AddSingleton(Object);
        GameMaster.Instance.SceneToUIFlowForTutorial();
    }

    /// <summary>The match is won; its result comes with the last page.</summary>
    public void ConnectPatchAfterLeague(Action afterAction) => Fetch(() =>
    {
        Object.Destroy();
        afterAction();
    });

    /// <summary>The match was skipped: what follows needs all pages.</summary>
    public void OpenPatchPopup()
    {
        Loop.Scenes.Find("UI")!.Active = false;
        Fetch(() =>
        {
            Object.Destroy();
            EnterLobby();
        });
    }

    [Attaches]
    static void Attach() => LobbyCalls.MatchCounted = show =>
    {
        if (Waiting != null) Waiting.ConnectPatchAfterLeague(show);
        else show();
    };
}
