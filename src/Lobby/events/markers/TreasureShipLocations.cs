namespace Fablemarch.Lobby;

/// <summary>The places on the map where the treasure ship may lie; it is at one of them. A touch goes on board.</summary>
public sealed class TreasureShipLocations : Component
{
    protected override void OnShow()
    {
        foreach (var place in Object.Children) place.GetOrAdd<Button>().Tapped = () => JoeTreasureShip.Open(null);
        Draw();
    }

    protected override void OnFrame() => Draw();

    void Draw()
    {
        int at = TutorialManager.IsComplete(TutorialScript.SORT.FIRST_WARISLAND) ? UserRecord.Instance.JoeTreasureShipPos : -1; // It comes with Drumrock.
        for (int i = 0; i < Object.Children.Count; i++) Object.Children[i].Active = i == at;
    }
}
