namespace Fablemarch.Battle;

// How far the battle has come.
public sealed partial class BattleTitle
{
    readonly List<SceneObject> waveAreas = [], waveLines = [];

    /// <summary>The track of the sections.</summary>
    public SceneObject waveUI { get; set; } = null!;

    /// <summary>In a box of its own.</summary>
    public Label roundText { get; set; } = null!;

    public Label stageText { get; set; } = null!;
    public Label pageText { get; set; } = null!;

    /// <summary>Of the way that lies behind.</summary>
    public Sprite? litLine { get; set; }

    /// <summary>At the end of the track.</summary>
    public Image bossMark { get; set; } = null!;

    public BossBar bossBar { get; set; } = null!;

    /// <summary>Where in the book we are.</summary>
    public void SetPage(string stage, string page)
    {
        (stageText.Text, pageText.Text) = (stage, page);
        stageText.Object.Active = pageText.Object.Active = true;
    }

    /// <summary>Shows who waits at the end.</summary>
    public void MarkBoss(StageUnitScript boss)
    {
        bossMark.Object.Active = true;
        BossBar.Portray(boss, bossMark, bossMark.Object.Children[0].Get<Image>()!);
    }

    public void InitSectionImage(int count)
    {
        var (line, area) = (Resources.Load<SceneObject>("waveLine")!, Resources.Load<SceneObject>("waveArea")!);
        for (int i = 0; i < count; i++)
        {
            if (i > 0) waveLines.Add(line.Copy(waveUI));
            waveAreas.Add(area.Copy(waveUI));
        }
        UpdateWaveCount(1);
        waveUI.Active = true;
    }

    /// <param name="section">From 1.</param>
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

    public void UpdateRoundText(int round) => roundText.Text = Lang.FORMAT("BRIDGE_ROUND", round);
}
