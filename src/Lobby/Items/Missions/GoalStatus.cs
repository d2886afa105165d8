namespace Fablemarch.Lobby;

/// <summary>
/// Row for one of the goals that the game suggests to new players, with a check mark once it is reached.
/// </summary>
public sealed class GoalStatus : Screen
{
    public required SceneObject Box { get; set; }
    public required SceneObject CheckSign { get; set; }
    public required Label Desc { get; set; }

    /// <summary>Shows a goal, and whether it was reached.</summary>
    /// <param name="isDone">Null for a text that is no goal, which has no box.</param>
    /// <param name="text">Empty to hide the goal.</param>
    /// <param name="open">Opens the screen on which the goal is reached. Null if the player is there already.</param>
    public void SetData(bool? isDone, string text, Action? open)
    {
        Object.Active = text != "";
        Object.Get<Button>()!.Enabled = open != null;
        Object.Get<Button>()!.Tapped = open;
        Desc.Text = text;
        (Box.Active, CheckSign.Active) = (isDone != null, isDone == true);
    }
}
