/*
 * Shows loading screens for made-up battles and checks their texts, pictures and touch blocking.
 * Most tests hand a BattlePreview to Show, which stores it in the GameMaster, activates a copy of
 * the screen and lets a tenth of a second pass. They then look up parts of the returned page by
 * name, through Shown and Said. The tests of the download and of battery saving prepare screens of
 * their own and call these directly.
 */
using static Fablemarch.Battle.GameMaster;

namespace Fablemarch.Lobby.Tests;

/// <summary>Tests the information about a battle on its loading screen.</summary>
public sealed class LoadingScreenTests : GameBed
{
    [SetUp]
    public void Load() => UIDataManager.Instance.Init();

    [Test]
    public void Loading_screen_shows_the_weather_of_a_stage_only_if_there_is_any()
    {
        // Enemies are given but no weather, so the boss part must appear without the weather
        // picture. The second preview turns this round, and as it has no Progress, its second line
        // must vanish too.
        var page =
            Show(new(SceneType.STAGE) { Title = "Crumbtrail Wood", Progress = "2/3", Enemies = ["hushling", "joan"] });
        Assert.That(
            (Said(page, "FirstLineLabel"), Said(page, "SecondLineLabel"), Shown(page, "EnvironmentImage"),
                Shown(page, "WorldBoss")), Is.EqualTo(("Crumbtrail Wood", "2/3", false, true)));
        page = Show(new(SceneType.STAGE) { Title = "Crumbtrail Wood", Weather = StageDataScript.ENV.SNOW });
        Assert.That((Shown(page, "SecondLineLabel"), Shown(page, "EnvironmentImage"), Shown(page, "WorldBoss")),
            Is.EqualTo((false, true, false)));
    }

    [Test]
    public void Player_name_is_shown_verbatim_and_an_invalid_banner_blocks_nothing()
    {
        // Semicolons part the fields of the banner text. The third, "<color=red>Mio", must come
        // out letter for letter, with Tags off so that it can't act as markup. The other player
        // has neither valid fields nor a known hero, yet the scene must still appear.
        var page = Show(
            new(SceneType.LEAGUE) { Own = new("1;;<color=red>Mio;soon", ["joan"]),
                Other = new("nonsense", ["nobody"]) });
        var name = page.Find("LeftUserInfo/Banner/Name")!.GetBelow<Label>()!;
        Assert.That((name.Text, name.Tags, Shown(page, "VSSceneObject")), Is.EqualTo(("<color=red>Mio", false, true)));
    }

    /// <summary>
    /// The boss expected is the one at the end of the current ten rounds: round 11 leads to 20,
    /// round 71 to 80.
    /// </summary>
    [TestCase(11, 20, 100, 1)]
    [TestCase(21, 30, 33, 3)]
    [TestCase(71, 80, 67, 30, Description = "the last step holds for all that follow")]
    public void Loading_screen_of_a_defence_names_the_next_boss_and_rewards(int round, int boss, int gold, int balls)
    {
        var page = Show(new(SceneType.WARISLAND_DEFENCE) { DefenceRound = round });
        Assert.That(new[] { "BossTitle", "RewardDesc0", "RewardDesc1" }.Select(part => Said(page, part)),
            Is.EqualTo(new[]
            {
                Lang.Format("DEFENCE_BOSS_TITLE", boss), Lang.Format("DEFENCE_BRIDGE_LOADING_DESC_0", gold),
                Lang.Format("DEFENCE_BRIDGE_LOADING_DESC_1", balls),
            }));
    }

    [Test]
    public void Bar_of_a_download_is_filled_by_the_share_that_its_text_tells()
    {
        var settings = new Settings();
        settings.Add("name=fetching");
        Gallery.Start(Loop, settings).Open("screens");
        var progress = Loop.Scenes.Get<GameLoadingUI>()!;
        // One file of four fills the overall bar to 1 / 4 = 0.25. The single file gets a different
        // share, 0.7, so that mixed-up bars would fail.
        progress.SetAllProgress(1, 4, isDownload: true);
        progress.SetProgress(0.7f);
        progress.SetProgressText(0.25f);
        Assert.That((progress.loadingText.DisplayedText, progress.loadingAllImg.Amount, progress.loadingOneImg.Amount,
                progress.loadingAllAmountT.DisplayedText),
            Is.EqualTo((Lang.Format("PATCH_UPDATE_FILE_DOWNLOAD", 1, 4), 0.25f, 0.7f, "25.0%")));
    }

    [Test]
    public void Loading_screen_in_battery_saving_mode_only_counts_battles()
    {
        var master = GameMaster.Instance;
        (master.LoadedScene, master.IsTombstone) = (SceneType.TOMBSTONE, true);
        master.Series.Set(BattleMode.Current, 4);
        // Beginning with 4 set gives a series of 5 battles. With 2 set afterwards, the screen must
        // tell 5 - 2 = 3, hence "3/5".
        master.Series.Begin(BattleMode.Current, isStart: true);
        master.Series.Set(BattleMode.Current, 2);
        var page = Resources.Load<SceneObject>("screens/loading_saving")!.Copy();
        // The page is filled before it becomes active, so it has to be searched among hidden
        // objects too.
        page.GetBelow<BattleLoadingPage>(hiddenToo: true)!.Show(master.SelectedBattle.Preview);
        page.Active = true;
        Assert.That(Said(page, "SavingModeDesc"), Does.Contain("3/5"));
    }

    [Test]
    public void Loading_screen_blocks_all_touches()
    {
        foreach (var coming in new BattlePreview[]
        {
            new(SceneType.STAGE), new(SceneType.WARISLAND_DEFENCE) { DefenceRound = 11 },
            new(SceneType.WARISLAND_SUMMON) { SummonFigure = "oldoven" },
            new(SceneType.LEAGUE) { Own = new("1", ["joan"]), Other = new("2", ["joan"]) },
        })
        {
            var page = Show(coming);
            // Two opposite corners, a point near a third one and the middle. Where nothing is hit,
            // the result is null, which fails as well.
            foreach (var place in new[] { new Vector2(2, 2), Ui.Size - new Vector2(2, 2), new(45, Ui.Size.Y - 42),
                Ui.Size / 2 })
                Assert.That(Ui.At(place)?.IsBelow(page), Is.True, $"{coming.Mode} at {place}");
        }
    }

    SceneObject Show(BattlePreview coming)
    {
        // The preview must be in place before the screen becomes active, because the screen is
        // handed no data of its own.
        GameMaster.Instance.SelectedBattle.Preview = coming;
        var screen = Resources.Load<SceneObject>("BattleLoadingScene")!.Copy();
        screen.Active = true;
        Seconds(0.1f);
        return screen.GetBelow<BattleLoadingPage>()!.Object;
    }

    /// <summary>
    /// A part that can't be found causes an exception and so isn't mistaken for a hidden one.
    /// </summary>
    static bool Shown(SceneObject page, string part) => page.FindBelow(part)!.ActiveInScene;

    static string Said(SceneObject page, string part) => page.FindBelow(part)!.GetBelow<Label>()!.DisplayedText;
}
