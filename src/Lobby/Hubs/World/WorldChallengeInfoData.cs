namespace Fablemarch.Lobby;

/// <summary>Card with the reward for the first victory in a stage at a challenge level.</summary>
public sealed class WorldChallengeInfoData : Component
{
    public required Image LineBack { get; set; }
    public required Portrait BossImage { get; set; }
    public required Label ClearText { get; set; }
    public required Image RewardImage { get; set; }
    public required Label RewardCountText { get; set; }
    public required Label RewardNormalText { get; set; }
    public required SceneObject Done { get; set; }

    /// <summary>Shows a stage at a challenge level.</summary>
    /// <param name="level">Challenge level. 0 for the normal stage, which unlocks the next one.</param>
    public void SetData(StageDataScript stage, int level)
    {
        bool isDone = level == 0
            ? UserData.Instance.IsCompletedStage(stage.ID)
            : UserData.Instance.IsCompleteChallenge(stage.ID, level);
        LineBack.Color = RaceTint.Of(stage);
        BossImage.Figure = StageUnitScript.GET(stage.BossName)?.template ?? "";
        ClearText.Text = Lang.Format("CHALLENGE_CLEAR", stage.Name);
        RewardImage.Object.Active = RewardCountText.Object.Active = level > 0;
        RewardCountText.Show(level, Notation.Times);
        RewardNormalText.Object.Active = level == 0;
        RewardNormalText.Text = StageDataScript.GET(stage.ID + 1)?.Name ?? Lang.MSG("WEEK_MISSION");
        Done.Active = RewardImage.Grey = isDone;
    }
}
