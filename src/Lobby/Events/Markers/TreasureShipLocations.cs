namespace Fablemarch.Lobby;

/// <summary>
/// Buttons at the possible positions of the treasure ship on the world map. Only the one at the current position is
/// visible; a tap opens the ship's screen.
/// </summary>
public sealed class TreasureShipLocations : Component
{
    protected override void OnShow()
    {
        foreach (var place in Object.Children) place.GetOrAdd<Button>().Tapped = () => JoeTreasureShip.Open(null);
        Refresh();
    }

    protected override void OnFrame() => Refresh();

    void Refresh()
    {
        // The ship is unlocked together with the war island.
        int at = TutorialManager.IsComplete(TutorialScript.SORT.FIRST_WARISLAND)
            ? UserRecord.Instance.JoeTreasureShipPos
            : -1;
        for (int i = 0; i < Object.Children.Count; i++) Object.Children[i].Active = i == at;
    }
}
