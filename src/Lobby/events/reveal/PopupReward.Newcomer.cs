namespace Fablemarch.Lobby;

// Whoever joins can be taken along at once.
public sealed partial class PopupReward
{
    const LineupManager.KIND March = LineupManager.KIND.WORLD;

    /// <summary>In a series that goes on by itself there is time to read what he says.</summary>
    const float Meeting = 2.5f;

    /// <summary>So high a newcomer is raised with what a tale or two bring.</summary>
    const int SoonReached = 10;

    /// <summary>So much more than his strength is worth whoever has nobody beside him who does the same.</summary>
    const float Alone = 1.5f;

    HeroData? resting;

    public required SceneObject Along { get; set; }

    /// <summary>Who marches now, and who has made room.</summary>
    public required SceneObject Marching { get; set; }

    /// <summary>The five who march, and who of them stays at home.</summary>
    public required SceneObject Resting { get; set; }

    HeroData? Newcomer => Array.Find(rewardItem, static card => card.Newcomer != null)?.Newcomer;

    /// <summary>He takes the free place among those who tell tales, else that of whoever rests; and wherever else the same five go.</summary>
    public void TakeAlong()
    {
        var lineups = LineupManager.Instance;
        if (isDone || Newcomer is not { } hero || lineups.GetLineup(March, completed: false) is not { } lineup) return;
        Along.Active = Resting.Active = false;
        Advise(along: false);
        var elsewhere = Enumerable.Range(0, (int)LineupManager.KIND.MAX).Select(static kind => (LineupManager.KIND)kind)
            .Where(kind => kind != March && lineups.GetLineup(kind, completed: false)?.ToHashSet().SetEquals(lineup) == true).ToList();
        Join(March, WhileAlive(() =>
        {
            Marching.Part<Label>("Words").Text = resting == null
                ? Lang.FORMAT("HERO_MARCHES", hero.GetName())
                : Lang.FORMAT("HERO_MARCHES_FOR", hero.GetName(), resting.GetName());
            Marching.Active = true;
        }), WhileAlive(() =>
        {
            Along.Active = true;
            Rest(lineup, resting);
            Advise(along: false);
        }));
        foreach (var kind in elsewhere) Join(kind, WhileAlive(static () => { }));

        void Join(LineupManager.KIND kind, [Owned] Action succeed, [Owned] Action? failed = null) => lineups.SetLineup(kind, lineups.GetUseFormationSlot(kind),
            Array.IndexOf(lineups.GetLineup(kind, completed: false)!, resting), hero.ID, succeed, failed);
    }

    /// <param name="isMore">Something else waits to be opened: that comes first.</param>
    void OfferAlong(bool isMore)
    {
        var lineups = LineupManager.Instance;
        (Along.Active, Resting.Active, Marching.Active) = (false, false, false);
        if (Newcomer is { IsOwn: true } hero && lineups.GetLineupIndex(March, hero.ID) < 0 && lineups.GetLineup(March, completed: false) is { } lineup)
        {
            Along.Active = true;
            Rest(lineup, SparedFor(hero, lineup));
        }
        Advise(Along.Active && !isMore && resting is null or { Rank: <= SoonReached });
    }

    /// <summary>Amber says what to do next: whoever only follows it neither leaves a friend behind nor sends a strong one home for a beginner.</summary>
    void Advise(bool along)
    {
        FirstButtonHighlight.Show(Along, along);
        FirstButtonHighlight.Show(Ok, !along);
        Ok.Part<Label>("Label").Text = Lang.MSG(Along.Active ? "HERO_NOT_NOW" : "Ok");
    }

    /// <summary>The player sees who would stay at home, and may touch another.</summary>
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
    /// Nobody where a place is free; else whoever is missed least. Their only healer and their only shield stay: without them the others are
    /// lost. So does whom the player has raised above the rest. Of those who are left the weakest goes, rather one whose work others do too.
    /// </summary>
    static HeroData? SparedFor(HeroData newcomer, HeroData?[] lineup)
    {
        if (lineup.Contains(null)) return null;
        return lineup.OrderBy(one => IsOnlyOne(one!) && one!.UNIT_SCRIPT.feature is Unit.FEATURE.RECOVERY or Unit.FEATURE.DEFENCE)
            .ThenBy(one => one!.Rank)
            .ThenBy(one => one!.Power * (IsOnlyOne(one) ? Alone : 1))
            .First();

        bool IsOnlyOne(HeroData hero) => lineup.Append(newcomer).Count(one => one!.UNIT_SCRIPT.feature == hero.UNIT_SCRIPT.feature) == 1;
    }
}
