namespace Fablemarch.Lobby;

/// <summary>Shows the heroes of the player's lineup for stages side by side.</summary>
public sealed class WorldLineupPortraits : Component
{
    public required SceneObject Friends { get; set; }

    protected override void OnShow()
    {
        var lineup = LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false) ?? [];
        for (int i = 0; i < Friends.Children.Count; i++)
            Friends.Children[i].Get<Portrait>()!.Figure = lineup.ElementAtOrDefault(i)?.GetFace() ?? "";
    }
}
