namespace Fablemarch.Battle;

// Progress of the battle.
public sealed partial class BattleTitle
{
    readonly List<SceneObject> waveAreas = [], waveLines = [];

    /// <summary>Progress bar with the sections of the battle.</summary>
    public SceneObject waveUI { get; set; } = null!;

    /// <summary>Label with the current round of a defence.</summary>
    public Label roundText { get; set; } = null!;

    public Label stageText { get; set; } = null!;
    public Label pageText { get; set; } = null!;

    /// <summary>Line of the progress bar between sections that the heroes have reached.</summary>
    public Sprite? litLine { get; set; }

    /// <summary>Icon of the boss at the end of the progress bar.</summary>
    public Image bossMark { get; set; } = null!;

    public BossBar bossBar { get; set; } = null!;

    /// <summary>Shows the names of the stage and the sub-stage.</summary>
    public void SetPage(string stage, string page)
    {
        (stageText.Text, pageText.Text) = (stage, page);
        stageText.Object.Active = pageText.Object.Active = true;
    }

    /// <summary>Shows the icon of a boss at the end of the progress bar.</summary>
    public void MarkBoss(StageUnitScript boss)
    {
        bossMark.Object.Active = true;
        BossBar.Portray(boss, bossMark, bossMark.Object.Children[0].Get<Image>()!);
    }

    public void InitSectionImage(int count)
    {
        var line = Resources.Load<SceneObject>("waveLine")!;
        var area = Resources.Load<SceneObject>("waveArea")!;
        for (int i = 0; i < count; i++)
        {
            if (i > 0) waveLines.Add(line.Copy(waveUI));
            waveAreas.Add(area.Copy(waveUI));
        }
        UpdateWaveCount(1);
        waveUI.Active = true;
    }

    /// <summary>Marks the section in which the heroes are.</summary>
    /// <param name="section">Number of the section, from 1 on.</param>
    public void UpdateWaveCount(int section)
    {
        if (section <= 0 || section > waveAreas.Count) return;
        waveAreas[section - 1].Children[0].Active = true;
        if (section > 1) waveLines[section - 2].Get<Image>()!.Sprite = litLine;
    }

    public void InitRoundText()
    {
        UpdateRoundText(DefenceManager.Instance.round);
        roundText.Object.Parent!.Active = true;
    }

    public void UpdateRoundText(int round) => roundText.Text = Lang.Format("BRIDGE_ROUND", round);
}
