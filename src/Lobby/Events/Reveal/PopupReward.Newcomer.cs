namespace Fablemarch.Lobby;

// Lets the player add a new hero to the lineup at once.
public sealed partial class PopupReward
{
    const LineupManager.KIND WorldLineup = LineupManager.KIND.WORLD;

    /// <summary>
    /// Seconds for which a new hero is shown if the player can't stop the series, so that he can read the text.
    /// </summary>
    const float NewHeroSeconds = 2.5f;

    /// <summary>
    /// A hero's power is multiplied by this if nobody else in the lineup has his role. He is then less likely to be
    /// replaced.
    /// </summary>
    const float OnlyOneOfRoleFactor = 1.5f;

    HeroData? resting;

    public required SceneObject Along { get; set; }

    /// <summary>Text that says who has joined the lineup, and who has left it.</summary>
    public required SceneObject Marching { get; set; }

    /// <summary>Panel with the current lineup, in which the hero who would leave it is marked.</summary>
    public required SceneObject Resting { get; set; }

    HeroData? Newcomer => Array.Find(rewardItem, static card => card.Newcomer != null)?.Newcomer;

    /// <summary>
    /// Adds the new hero to the lineup for the world map, in the free position or instead of <see cref="resting"/>. The
    /// server changes the lineups that follow it. Those that the player has changed himself are changed here, too, if
    /// they have the same heroes.
    /// </summary>
    public void TakeAlong()
    {
        var (lineups, left) = (LineupManager.Instance, resting);
        if (isDone || Newcomer is not { } hero || lineups.GetLineup(WorldLineup, completed: false) is not { } lineup)
            return;
        Along.Active = Resting.Active = false;
        Advise(along: false);
        var elsewhere = Enumerable.Range(0, (int)LineupManager.KIND.MAX).Select(static kind => (LineupManager.KIND)kind)
            .Where(HasSameHeroes).ToList();
        Join(WorldLineup, WhileAlive(() =>
        {
            Marching.Part<Label>("Words").Text = resting == null
                ? Lang.Format("HERO_MARCHES", hero.GetName())
                : Lang.Format("HERO_MARCHES_FOR", hero.GetName(), resting.GetName());
            Marching.Active = true;
        }), WhileAlive(() =>
        {
            Along.Active = true;
            Rest(lineup, resting);
            Advise(along: false);
        }));
        lineups.WhenSettled(isDone =>
        {
            foreach (var kind in isDone ? elsewhere : [])
                if (lineups.GetLineupIndex(kind, hero.ID) < 0) Join(kind, lineups.WhileAlive(static () => { }));
        });

        bool HasSameHeroes(LineupManager.KIND kind) =>
            kind != WorldLineup && lineups.GetLineup(kind, completed: false)?.ToHashSet().SetEquals(lineup) == true;

        void Join(LineupManager.KIND kind, [Owned] Action succeed, [Owned] Action? failed = null) =>
            lineups.SetLineup(kind, lineups.GetUseFormationSlot(kind),
                Array.IndexOf(lineups.GetLineup(kind, completed: false)!, left), hero.ID, succeed, failed);
    }

    /// <summary>Offers to put a new hero into the lineup.</summary>
    /// <param name="isMore">Whether the player can open more rewards. That is then recommended first.</param>
    void OfferForLineup(bool isMore)
    {
        var lineups = LineupManager.Instance;
        Along.Active = false;
        Resting.Active = false;
        Marching.Active = false;
        if (Newcomer is { IsOwn: true } hero && lineups.GetLineupIndex(WorldLineup, hero.ID) < 0
            && lineups.GetLineup(WorldLineup, completed: false) is { } lineup)
        {
            Along.Active = true;
            Rest(lineup, SparedFor(hero, lineup));
        }
        Advise(Along.Active && !isMore && (resting == null || Newcomer!.Rank >= resting.Rank));
    }

    /// <summary>
    /// Highlights the recommended button: adding the new hero to the lineup, or continuing without him.
    /// </summary>
    void Advise(bool along)
    {
        FirstButtonHighlight.Show(Along, along);
        FirstButtonHighlight.Show(Ok, !along);
        Ok.Part<Label>("Label").Text = Lang.MSG(Along.Active ? "HERO_NOT_NOW" : "Ok");
    }

    /// <summary>
    /// Marks the hero who would leave the lineup for the new one. The player can select another hero.
    /// </summary>
    void Rest(HeroData?[] lineup, HeroData? who)
    {
        resting = who;
        Resting.Active = who != null;
        if (who == null) return;
        Resting.Part<Label>("Who").Text = $"{who.GetName()}\n{PopupRewardItem.PartOf(who)}";
        Resting.Part<Row>("Five").Show(lineup, (cell, hero) =>
        {
            var face = cell.Get<HeroFace>()!;
            face.SetData(hero!);
            face.SetGrayscale(hero == who);
            if (hero == who) face.Selected();
            else face.Deselected();
            face.SetClickAction(() => Rest(lineup, hero));
        });
    }

    /// <summary>
    /// Selects the hero whom the new one replaces in a full lineup: the one with the lowest rank, then with the least
    /// power. The only hero with the role RECOVERY or DEFENCE is kept. Null if a position is free.
    /// </summary>
    static HeroData? SparedFor(HeroData newcomer, HeroData?[] lineup)
    {
        if (lineup.Contains(null)) return null;
        return lineup.MinBy(one => (IsIndispensable(one!), one!.Rank, WorthOf(one)));

        bool IsIndispensable(HeroData hero) =>
            IsOnlyOne(hero) && hero.UNIT_SCRIPT.feature is Unit.FEATURE.RECOVERY or Unit.FEATURE.DEFENCE;

        float WorthOf(HeroData hero) => hero.Power * (IsOnlyOne(hero) ? OnlyOneOfRoleFactor : 1);

        bool IsOnlyOne(HeroData hero) =>
            lineup.Append(newcomer).Count(one => one!.UNIT_SCRIPT.feature == hero.UNIT_SCRIPT.feature) == 1;
    }
}
