namespace Fablemarch.Lobby;

/// <summary>A goal with its check mark.</summary>
public sealed class GoalStatus : Screen
{
    public required SceneObject CheckSign { get; set; }
    public required Label Desc { get; set; }

    /// <param name="text">Empty to hide the goal.</param>
    public void SetData(bool isDone, string text)
    {
        Object.Active = text != "";
        Desc.Text = text;
        CheckSign.Active = isDone;
    }
}
