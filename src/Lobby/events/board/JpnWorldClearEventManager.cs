namespace Fablemarch.Lobby;

/// <summary>Which present hangs on which tale. They are taken down on the map.</summary>
public sealed class JpnWorldClearEventManager : EventPage
{
    public required Grid Presents { get; set; }

    protected override void SetEnableData() => Presents.Show([.. Enumerable.Range(1, WorldClearPresent.All.Count)], (cell, tale) =>
    {
        bool isTaken = EventRecord.Instance.event_world_clear.Contains(tale), isTold = UserData.Instance.IsCompletedStage(tale);
        var (what, count) = WorldClearPresent.All[tale - 1];
        Gifts.Show(cell, new Gift(kind, 0, what, 0, 0, count), isGrey: !isTold);
        cell.Part<Label>("Name").Text = StageDataScript.GET(tale)?.Name ?? "";
        cell.GetOrAdd<Button>().Tapped = () => Go(tale);
        (cell.Part("Seal").Active, cell.Part("Ready").Active) = (isTaken, isTold && !isTaken);
    });

    /// <summary>To the flag where it hangs, or to the tale that earns it. Whose tale is still shut is led to his own page of the road:
    /// that is the way there.</summary>
    static void Go(int tale)
    {
        PopupManager.Instance.ClosePopup();
        bool isOpen = GameMaster.Instance.IsUnlockStage(tale);
        if (isOpen) GameMaster.Instance.SetSelectedStage(tale);
        var place = !isOpen ? WorldView.View.none : UserData.Instance.IsCompletedStage(tale) ? WorldView.View.flag : WorldView.View.stageInfo;
        UIViewManager.Instance.GoView(View.world, WorldView.BuildInitData(place, -1));
    }
}
