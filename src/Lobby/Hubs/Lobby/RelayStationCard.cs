namespace Fablemarch.Lobby;

/// <summary>
/// Button to the relay station, the screen for opening balls and buying heroes. Its groups of pictures alternate in
/// random order.
/// </summary>
public sealed class RelayStationCard : Component
{
    const float SecondsPerGroup = 5.85f; // Seconds for which each group of pictures is shown.

    public List<SceneObject> Groups { get; set; } = [];

    protected override void OnShow() => Start(Decorate());

    /// <summary>Changes the decoration of the button again and again.</summary>
    IEnumerator<Wait> Decorate()
    {
        for (int now = 0; ;)
        {
            int next = Loop.VisualDice.Below(Groups.Count);
            now = next == now ? (next + 1) % Groups.Count : next;
            for (int i = 0; i < Groups.Count; i++) Groups[i].Active = i == now;
            yield return Wait.Seconds(SecondsPerGroup);
        }
    }
}
