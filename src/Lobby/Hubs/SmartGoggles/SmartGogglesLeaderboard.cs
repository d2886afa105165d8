namespace Fablemarch.Lobby;

/// <summary>List of the platform's leaderboards. Tapping one opens it.</summary>
public sealed class SmartGogglesLeaderboard : Screen
{
    const float LockSeconds = 0.5f; // Seconds after a tap in which another one is ignored.

    bool isLock;

    public required ScrollList ScrollView { get; set; }

    /// <summary>Opens or closes the list. Ignores a second tap that follows too soon.</summary>
    public void OnToggle()
    {
        if (isLock) return;
        isLock = true;
        Object.Active = !Object.Active;
        After(LockSeconds, () => isLock = false);
    }

    protected override void OnShow() => ScrollView.Show(LeaderboardScript.GET_LIST(), static (row, board) =>
    {
        (row.Part<Label>("Title").Text, row.Part<Label>("Desc").Text) = (board.name, board.desc);
        row.Get<Button>()!.Tapped = () => GooglePlayManager.ShowLeaderBoardUI(board);
    });
}
