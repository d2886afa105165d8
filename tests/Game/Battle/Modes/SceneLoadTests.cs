/*
 * Checks how GameMaster changes from one battle scene to the next: which request wins, what is
 * kept or freed, how long the loading screen stays, and what a pause does meanwhile. Enter
 * prepares an offline player before each test. A battle is chosen with OfflinePlayer.Choose and
 * then loaded with LoadScene, in this order, and the loading itself happens only while frames
 * pass. Load does all this for tests that need just a finished scene.
 */
namespace Fablemarch.Game.Tests;

public sealed class SceneLoadTests : GameBed
{
    static GameMaster Master => GameMaster.Instance;

    [SetUp]
    public void Enter() => OfflinePlayer.Enter([7, 2, 53, 58, 42], 1);

    [Test]
    public void Newest_of_several_requested_scenes_is_loaded()
    {
        var loaded = new List<string>();
        Master.SceneLoaded += _ => loaded.Add(Loop.Scenes.Current.Name);
        // No frame passes between the three requests. The first is carried out all the same, the
        // second is overtaken by the third and must never appear.
        foreach (string stage in (string[])["1-1", "2-1", "3-1"])
        {
            OfflinePlayer.Choose(stage, "1");
            Master.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.RECODING);
        }
        Seconds(6);
        Assert.That(loaded, Is.EqualTo(["stage_1", "stage_3"]));
    }

    [Test]
    public void Next_battle_in_the_same_place_keeps_the_ground()
    {
        // Stages 1-1 and 1-2 share a place, so the same ground object must be found again, but
        // with a new manager.
        var (ground, manager) = Load("1-1");
        var (sameGround, otherManager) = Load("1-2");
        Assert.That((sameGround == ground, otherManager == manager), Is.EqualTo((true, false)));
        Assert.That(Load("2-1").Ground, Is.Not.EqualTo(ground));
    }

    [Test]
    public void Grounds_of_earlier_battles_are_freed()
    {
        Load("1-1");
        // Measured in stage 1-1 both times, because only the same ground gives comparable sizes. A
        // ground left over from 2-1 or from the first visit would raise the second number.
        int held = Grounds();
        Load("2-1");
        Load("1-1");
        Assert.That(Grounds(), Is.EqualTo(held));

        int Grounds() => ObjectCounter.MeasureSizes(Loop)[$"{typeof(Stage)}"];
    }

    [TestCase("1-1", 3)]
    [TestCase("6-1", 3)]
    public void Progress_bar_has_a_mark_for_each_section_or_wave(string stage, int stops)
    {
        Load(stage);
        int shown = 0;
        // Only stops with something inside are counted, so empty ones don't pass as marks.
        foreach (var stop in Loop.Scenes.Get<BattleTitle>()!.waveUI.Children) shown += stop.Children.Count > 0 ? 1 : 0;
        Assert.That(shown, Is.EqualTo(stops));
    }

    [TestCase(false, false, 4, 7)]
    [TestCase(false, true, 0, 3)]
    [TestCase(true, false, 0, 3)]
    public void Preview_of_the_next_defence_stays_for_some_seconds_unless_tapped_or_in_a_series(bool isRun,
        bool isTouched, float least, float most)
    {
        (Master.SelectedBattle.Seed, Master.Series.IsGoingOn) = ("1", isRun);
        DefenceManager.Instance.SetStartRound(1);
        Master.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null, CommandManager.Mode.RECODING);
        Seconds(6);
        Master.LoadSceneForDefence(DefenceMode.Preview(11));
        (float loading, bool isLoaded) = (0, false);
        // Subscribed after the first battle has loaded, so that only the end of the preview is
        // noticed.
        Master.SceneLoaded += _ => isLoaded = true;
        // Measures the loading time in frames. If the scene never loads, the loop stops at 10
        // seconds, which is above each upper limit.
        for (; loading < 10 && !isLoaded; loading += FrameTime)
        {
            // The tap comes after one second, when the preview has had time to appear.
            if (isTouched && loading > 1) Interface.Get(Loop).Pointer.Down(new(640, 300));
            Loop.Advance(FrameTime);
        }
        Assert.That(loading, Is.InRange(least, most));
    }

    [Test]
    public void Loading_ends_if_a_battle_cannot_be_created()
    {
        // This stage has no map. The loading must end nevertheless, and the reason must be
        // reported.
        Load("1-c12");
        Assert.That((Master.isLoadingComplete, Faults.Exists(line => line.Text.Contains("no map"))),
            Is.EqualTo((true, true)));
        Faults.Clear();
    }

    [Test]
    public void Pause_while_leaving_a_battle_blocks_nothing()
    {
        Load("1-1");
        OfflinePlayer.Choose("3-1", "1");
        Master.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.RECODING);
        Seconds(0.1f);
        // The pause was requested before the scene change and takes effect now.
        BattleContext.Clock.SetTimeType(GameTimeManager.TIME_TYPE.PAUSE, true);
        Seconds(6);
        Assert.That((Master.isLoadingComplete, Loop.Clock.Scale), Is.EqualTo((true, 1f)));
    }

    [TestCase(0)]
    [TestCase(0.3f)]
    public void Battle_paused_as_it_appears_is_visible(float after)
    {
        OfflinePlayer.Choose("1-1", "1");
        Master.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.RECODING);
        // Stops at the first frame in which loading counts as complete, while the panel still
        // covers the field.
        for (int i = 0; i < 600 && !Master.isLoadingComplete; i++) Loop.Advance(FrameTime);
        var panel = Master.Object.Get<SceneTransition>()!.Panel!;
        Seconds(after);
        Assert.That(panel.Active, "the loading screen still covers the field");
        BattleContext.Clock.SetTimeType(GameTimeManager.TIME_TYPE.PAUSE, true);
        Seconds(2);
        // The clock stands still at scale 0, yet the panel has to disappear. Its removal must
        // therefore not depend on the scaled time.
        Assert.That((panel.Active, Loop.Clock.Scale), Is.EqualTo((false, 0f)));
    }

    [TestCase(0, 1, 0)]
    [TestCase(2, 3, 1800)]
    public void Each_further_match_of_a_day_costs_more(int tries, int count, int gold)
    {
        UserRecord.Instance.LeagueTry = tries;
        Assert.That(Master.GetBattleCost(GameMaster.SceneType.LEAGUE, count), Is.EqualTo(gold));
    }

    (SceneObject? Ground, SceneObject? Manager) Load(string stage)
    {
        OfflinePlayer.Choose(stage, "1");
        Master.LoadScene(GameMaster.SceneType.STAGE, View.main, null, CommandManager.Mode.RECODING);
        // Waits a fixed time and doesn't check that the scene has loaded. Objects that can't be
        // found are returned as null.
        Seconds(4);
        return (Loop.Scenes.Find("Ground"), Loop.Scenes.Find("Manager"));
    }
}
