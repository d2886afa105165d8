/*
 * Chooses a tale when the card is shown and dresses the card for it: boss, chapter name, challenge
 * icon and up to three heroes. The scene itself is furnished later, when the Vista calls Opening
 * with the place it has made.
 */
namespace Fablemarch.Lobby;

/// <summary>
/// The window into the tale that the player was in last, or the next when that one is told: the place, who marches there, and who waits
/// at its end.
/// </summary>
public sealed class WorldCard : Component
{
    /// <summary>
    /// Must not exceed the three places named in Furnish.
    /// </summary>
    const int Marchers = 3;

    public required Vista View { get; set; }
    public required Portrait WorldBoss { get; set; }
    public required Label Chapter { get; set; }
    public required Image WorldChallengeLevel { get; set; }

    protected override void OnShow()
    {
        var tales = StageDataScript.GET_LIST();
        var last = StageDataScript.GET(SettingManager.Instance.GetWorldLastStage());
        // An unfinished last tale wins, then the first unfinished one in the list, then the last
        // tale again, then the end of the list. With 1 to 4 told and 4 played last, that is 5. The
        // list must not be empty.
        var tale = last != null && !UserData.Instance.IsCompletedStage(last.ID) ? last
            : tales.FirstOrDefault(one => !UserData.Instance.IsCompletedStage(one.ID)) ?? last ?? tales[^1];
        var boss = StageUnitScript.GET(tale.BossName);
        WorldBoss.Object.Active = boss != null && UserData.Instance.GetStageNow(tale.ID) > 0;
        if (boss != null) WorldBoss.Figure = boss.template;
        Chapter.Text = tale.Name;

        int level = UserData.Instance.GetChallengeLevel();
        WorldChallengeLevel.Object.Active = level > 0;
        WorldChallengeLevel.Sprite = UserBanner.GET_ICON_IMAGE(level);

        // No lineup means no marchers. Empty places are dropped, so the heroes behind them move
        // up.
        HeroData[] heroes = [.. (LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false) ?? []).OfType<HeroData>().Take(Marchers)];
        (View.Of, View.Opening) = ("templates/lobby/square/march", place => Furnish(place, tale.ID, heroes));
    }

    void Furnish(SceneObject place, int tale, HeroData[] heroes)
    {
        place.GetBelow<StageView>(hiddenToo: true)!.Stage = Loop.Assets.Load<Stage>(Loop.Names.Of($"stage_{tale}:1"));
        string[] marks = ["First", "Second", "Third"];
        // Places beyond the last hero are dressed with null.
        for (int i = 0; i < Marchers; i++) PlacedHero.Dress(place.Find(marks[i])!, heroes.ElementAtOrDefault(i));
    }
}
