namespace Fablemarch.Lobby;

/// <summary>
/// Reports to advertising partners that a new player has stayed. There is no service for this, so the report is written
/// to the log.
/// </summary>
public sealed class TrackerManager : Singleton<TrackerManager>
{
    /// <summary>Reports that the player has completed his first tutorial.</summary>
    public void SendTutorialComplete() =>
        Loop.Log.Note($"{ContentManager.IsTrackingAppID()}: tutorial_sort {TutorialScript.SORT.FIRST_LOGIN}", this);
}
