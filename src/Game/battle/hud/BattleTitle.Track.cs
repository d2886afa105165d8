/*
 * Shows the progress of a battle, as a track of sections or as a round number. InitSectionImage
 * must build the track before UpdateWaveCount can light anything on it.
 */
namespace Fablemarch.Game;

// How far the battle has come.
public sealed partial class BattleTitle
{
    readonly List<SceneObject> waveAreas = [];

    /// <summary>The track of the sections.</summary>
    public SceneObject waveUI { get; set; } = null!;

    /// <summary>In a box of its own.</summary>
    public Label roundText { get; set; } = null!;

    public void InitSectionImage(int count)
    {
        var (line, area) = (Resources.Load<SceneObject>("waveLine")!, Resources.Load<SceneObject>("waveArea")!);
        for (int i = 0; i < count; i++)
        {
            // Lines go only between areas: three sections give area, line, area, line, area.
            if (i > 0) line.Copy(waveUI);
            waveAreas.Add(area.Copy(waveUI));
        }
        UpdateWaveCount(1);
        waveUI.Active = true;
    }

    /// <param name="section">From 1.</param>
    public void UpdateWaveCount(int section)
    {
        // Lights one section and leaves the earlier ones lit, so the track fills up. Numbers
        // outside the track are ignored.
        if (section > 0 && section <= waveAreas.Count) waveAreas[section - 1].Children[0].Active = true;
    }

    public void InitRoundText()
    {
        UpdateRoundText(GameMaster.Instance.DefenceRound());
        roundText.Object.Parent!.Active = true;
    }

    public void UpdateRoundText(int round) => roundText.Text = Digits.Text(round);
}
