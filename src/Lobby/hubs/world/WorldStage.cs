namespace Fablemarch.Lobby;

/// <summary>One tale on the map: its flag with the face of who waits at its end, its name, and how far it is told.</summary>
public sealed class WorldStage : Widget
{
    const int Whole = 100;

    public required Image Flag { get; set; }
    public required Portrait HeroImage { get; set; }
    public required Label Name { get; set; }
    public required Label Percent { get; set; }
    public required SceneObject LockImage { get; set; }
    public Button Touch => Object.Get<Button>()!;

    /// <summary>In percent: up to 100 the first time, and one more for each level at which a tale is told again.</summary>
    public static int GetStageProgressInt(StageDataScript stage) => ProgressOf(stage, UserData.Instance.GetStageNow(stage.ID));

    /// <param name="isComplete">False while it has not been told at that level.</param>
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

    /// <summary>At which level a tale is told now; 0 for the first time.</summary>
    public static int LevelOf(StageDataScript stage) => Math.Max(0, UserData.Instance.GetStageNow(stage.ID) - stage.SubStageCount - 1);

    /// <summary>Nothing where nothing was told yet; red for a level that waits for its first victory.</summary>
    public static string ProgressWithColor(StageDataScript stage)
    {
        int progress = GetStageProgressInt(stage);
        if (progress <= 0) return "";
        GetStageProgress(stage, out bool isComplete);
        return $"<color={(progress < Whole ? "cream" : isComplete ? "amberL" : "redL")}>{Text(progress)}</color>";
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
        return now > count + 1 ? now - count + Whole - 1 : count == 0 ? 0 : (now - 1) * Whole / count;
    }

    static string Text(int progress) => progress.ToString(Lang.Notation) + "%";
}
