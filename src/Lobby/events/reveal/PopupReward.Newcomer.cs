namespace Fablemarch.Lobby;

// Whoever joins can be taken along at once.
public sealed partial class PopupReward
{
    const LineupManager.KIND March = LineupManager.KIND.WORLD;

    /// <summary>In a series that goes on by itself there is time to read what he says.</summary>
    const float Meeting = 2.5f;

    public required SceneObject Along { get; set; }

    /// <summary>Who marches now, and who has made room.</summary>
    public required SceneObject Marching { get; set; }

    HeroData? Newcomer => Array.Find(rewardItem, static card => card.Newcomer != null)?.Newcomer;

    /// <summary>He takes the free place among those who tell tales, else that of the weakest.</summary>
    public void TakeAlong()
    {
        var lineups = LineupManager.Instance;
        if (isDone || Newcomer is not { } hero || lineups.GetLineup(March, completed: false) is not { } five) return;
        var resting = five.MinBy(static one => one?.Power ?? 0);
        Along.Active = false;
        lineups.SetLineup(March, lineups.GetUseFormationSlot(March), Array.IndexOf(five, resting), hero.ID, () =>
        {
            Marching.Get<Label>("Words")!.Text = resting == null ? Lang.FILLED("HERO_MARCHES", hero.GetName()) : Lang.FILLED("HERO_MARCHES_FOR", hero.GetName(), resting.GetName());
            Marching.Active = true;
        }, () => Along.Active = true);
    }
}
