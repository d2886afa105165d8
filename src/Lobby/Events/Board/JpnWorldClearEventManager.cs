namespace Fablemarch.Lobby;

/// <summary>
/// Page of the event that gives presents for completed stages. The player takes them on the world map.
/// </summary>
public sealed class JpnWorldClearEventManager : EventPage
{
    public required Grid Presents { get; set; }

    protected override void SetEnableData() =>
        Presents.Show([.. Enumerable.Range(1, WorldClearPresent.All.Count)], (cell, stage) =>
        {
            bool isTaken = EventRecord.Instance.event_world_clear.Contains(stage),
                isComplete = UserData.Instance.IsCompletedStage(stage);
            var (what, count) = WorldClearPresent.All[stage - 1];
            EventRewardDisplay.Show(cell, new EventReward(kind, 0, what, 0, 0, count), isGrey: !isComplete);
            cell.Part<Label>("Name").Text = StageDataScript.GET(stage)?.Name ?? "";
            cell.GetOrAdd<Button>().Tapped = () => Go(stage);
            (cell.Part("Seal").Active, cell.Part("Ready").Active) = (isTaken, isComplete && !isTaken);
        });

    /// <summary>
    /// Opens the world map at the stage, where the player can take the present. If the stage isn't complete, opens its
    /// page. If it is locked, opens the map at the player's newest stage.
    /// </summary>
    void Go(int stage)
    {
        var place = WorldView.View.none;
        if (GameMaster.Instance.IsUnlockStage(stage))
        {
            GameMaster.Instance.SetSelectedStage(stage);
            place = UserData.Instance.IsCompletedStage(stage) ? WorldView.View.flag : WorldView.View.stageInfo;
        }
        Object.GetAbove<EventPopupManager>()!.Follow(() =>
            UIViewManager.Instance.GoView(View.world, WorldView.BuildInitData(place, -1)));
    }
}
