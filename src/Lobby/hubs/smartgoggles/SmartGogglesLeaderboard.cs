namespace Fablemarch.Lobby;

/// <summary>The boards that the platform keeps; a touched one opens.</summary>
public sealed class SmartGogglesLeaderboard : Screen
{
    const float Pause = 0.5f;

    bool isLock;

    public required ScrollList ScrollView { get; set; }

    /// <summary>Two touches in a row are one.</summary>
    public void OnToggle()
    {
        if (isLock) return;
        isLock = true;
        Object.Active = !Object.Active;
        After(Pause, () => isLock = false);
    }

    protected override void OnShow() => ScrollView.Show(LeaderboardScript.GET_LIST(), static (row, board) =>
    {
        (row.Part<Label>("Title").Text, row.Part<Label>("Desc").Text) = (board.name, board.desc);
        row.Get<Button>()!.Tapped = () => GooglePlayManager.ShowLeaderBoardUI(board);
    });
}
