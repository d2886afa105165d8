namespace Fablemarch.Lobby;

/// <summary>Shows the heroes of a lineup side by side, and their total power.</summary>
public sealed class HeroLineupPanel : Component
{
    public required Label LineupTitle { get; set; }
    public required Label PowerText { get; set; }
    public required Layout Infos { get; set; }

    /// <summary>Shows the heroes of a lineup.</summary>
    /// <param name="selected">Position that is marked.</param>
    public void SetData(LineupManager.KIND kind, int selected, Action<int> choose)
    {
        var lineups = LineupManager.Instance;
        LineupTitle.Text = Lang.MSG(kind.ToString());
        int power = 0;
        Infos.Show(Enumerable.Range(0, LineupManager.MEMBEM_MAX).ToArray(), (cell, position) =>
        {
            var (row, hero) = (cell.Get<HeroPRT>()!, lineups.GetLineup(kind, position));
            power += hero?.Power ?? 0;
            row.SetData(hero, withFace: true,
                isRest: kind == LineupManager.KIND.LEAGUE && hero != null && lineups.IsLeagueRest(hero.ID));
            row.SetClickAction(() => choose(position));
            if (position == selected) row.Selected();
            else row.Unselected();
        });
        PowerText.Show(power, "#,##0");
    }
}
