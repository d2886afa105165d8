namespace Fablemarch.Lobby;

// Whoever joins can be taken along at once.
public sealed partial class PopupReward
{
    const LineupManager.KIND March = LineupManager.KIND.WORLD;

    /// <summary>In a series that goes on by itself there is time to read what he says.</summary>
    const float Meeting = 2.5f;

    /// <summary>The rank that the first five begin with.</summary>
    const int Unraised = 1;

    public required SceneObject Along { get; set; }

    /// <summary>Who marches now, and who has made room.</summary>
    public required SceneObject Marching { get; set; }

    HeroData? Newcomer => Array.Find(rewardItem, static card => card.Newcomer != null)?.Newcomer;

    /// <summary>He takes the free place among those who tell tales, else that of the weakest.</summary>
    public void TakeAlong()
    {
        var lineups = LineupManager.Instance;
        if (isDone || Newcomer is not { } hero || lineups.GetLineup(March, completed: false) is not { } five) return;
        var resting = Weakest(five);
        Along.Active = false;
        Advise(along: false);
        lineups.SetLineup(March, lineups.GetUseFormationSlot(March), Array.IndexOf(five, resting), hero.ID, () =>
        {
            Marching.Part<Label>("Words").Text = resting == null
                ? Lang.FILLED("HERO_MARCHES", hero.GetName())
                : Lang.FILLED("HERO_MARCHES_FOR", hero.GetName(), resting.GetName());
            Marching.Active = true;
        }, () => Along.Active = true);
    }

    /// <param name="isMore">Something else waits to be opened: that comes first.</param>
    void OfferAlong(bool isMore)
    {
        var (lineups, hero) = (LineupManager.Instance, Newcomer);
        (Along.Active, Marching.Active) = (hero is { IsOwn: true } && lineups.GetLineupIndex(March, hero.ID) < 0, false);
        Advise(Along.Active && !isMore && lineups.GetLineup(March, completed: false) is { } five && Weakest(five) is null or { Rank: <= Unraised });
    }

    /// <summary>Amber says what to do next: whoever only follows it neither leaves a friend behind nor sends a strong one home for a beginner.</summary>
    void Advise(bool along)
    {
        FirstCalls.Show(Along, along);
        FirstCalls.Show(Ok, !along);
    }

    static HeroData? Weakest(HeroData?[] five) => five.MinBy(static one => one?.Power ?? 0);
}
