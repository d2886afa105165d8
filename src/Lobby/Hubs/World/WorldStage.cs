namespace Fablemarch.Lobby;

/// <summary>A stage on the world map, with its name, its boss and the player's progress.</summary>
public sealed class WorldStage : Widget
{
    internal const int FullProgress = 100; // In percent. A completed stage can have more, see GetStageProgressInt.

    public required Image Flag { get; set; }
    public required Portrait HeroImage { get; set; }
    public required Label Name { get; set; }
    public required Label Percent { get; set; }
    public required SceneObject LockImage { get; set; }
    public Button Touch => Object.Get<Button>()!;

    /// <summary>
    /// Progress in percent: up to 100 for the normal stage; above that, 100 plus the selected challenge level, for
    /// example 103 at level 3.
    /// </summary>
    public static int GetStageProgressInt(StageDataScript stage) =>
        ProgressOf(stage, UserData.Instance.GetStageNow(stage.ID));

    /// <summary>Returns the player's progress in a stage, as a percentage.</summary>
    /// <param name="isComplete">Whether the player has won at the current challenge level. True if there is
    /// none.</param>
    public static string GetStageProgress(StageDataScript stage, out bool isComplete)
    {
        int level = LevelOf(stage);
        isComplete = level == 0 || UserData.Instance.IsCompleteChallenge(stage.ID, level);
        return Text(GetStageProgressInt(stage));
    }

    public static string GetStageProgress(StageDataScript stage, int stageNow) => Text(ProgressOf(stage, stageNow));

    [FixedName] public static string GetStageProgressHTML(StageDataScript stage)
    {
        string progress = GetStageProgress(stage, out bool isComplete);
        return UIColor.SetColorHtml(isComplete ? UIColor.Color.YELLOW : UIColor.Color.RED, progress);
    }

    /// <summary>Challenge level that is selected for the stage. 0 for the normal stage.</summary>
    public static int LevelOf(StageDataScript stage) =>
        Math.Max(0, UserData.Instance.GetStageNow(stage.ID) - stage.SubStageCount - 1);

    /// <summary>
    /// Progress as a coloured text. Empty for a stage that hasn't been started, and red if the challenge level hasn't
    /// been won yet.
    /// </summary>
    public static string ProgressWithColor(StageDataScript stage)
    {
        int progress = GetStageProgressInt(stage);
        if (progress <= 0) return "";
        GetStageProgress(stage, out bool isComplete);
        string color = isComplete ? "amberL" : "redL";
        if (progress < FullProgress) color = "cream";
        return $"<color={color}>{Text(progress)}</color>";
    }

    public void UpdateData(StageDataScript stage)
    {
        bool isOpen = GameMaster.Instance.IsUnlockStage(stage.ID);
        HeroImage.Figure = StageUnitScript.GET(stage.BossName)?.template ?? "";
        HeroImage.Object.GetOrAdd<Group>().Alpha = isOpen ? 1 : 0.3f;
        Flag.Sprite = Resources.Load<Sprite>(isOpen ? "tale/flag_open" : "tale/flag_shut");
        Name.Text = stage.Name;
        Name.Color = Interface.Palette[isOpen ? "amberL" : "stone"];
        Percent.Text = isOpen ? ProgressWithColor(stage) : "";
        LockImage.Active = !isOpen;
    }

    static int ProgressOf(StageDataScript stage, int now)
    {
        int count = stage.SubStageCount;
        if (now > count + 1) return now - count + FullProgress - 1;
        return count == 0 ? 0 : (now - 1) * FullProgress / count;
    }

    static string Text(int progress) => progress.ToString(Lang.Notation) + Lang.PERCENT;
}
