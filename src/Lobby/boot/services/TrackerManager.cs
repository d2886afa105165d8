namespace Fablemarch.Lobby;

/// <summary>Tells whoever brought a player here that he has stayed. Without a service it stands in the log.</summary>
public sealed class TrackerManager : Singleton<TrackerManager>
{
    /// <summary>He has been through his first lesson.</summary>
    public void SendTutorialComplete() => Loop.Log.Note($"{ContentManager.IsTrackingAppID()}: tutorial_sort {TutorialScript.SORT.FIRST_LOGIN}", this);
}
