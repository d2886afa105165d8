/*
 * Checks the battery saving mode during a series of repeated battles, and the page it shows
 * meanwhile. The first test plays a whole series online and follows the results that
 * BatterySavingManager collects, the frame rate and the settings file. The other two create the
 * page from its resource and fill it with invented results, so they need no battle.
 */
namespace Fablemarch.Game.Tests;

public sealed class PowerSavingTests : OnlineBed
{
    const int Marches = 3;

    [Test]
    public void Repeated_battles_continue_in_battery_saving_mode_and_leave_the_settings_unchanged()
    {
        SignInAs("MossyKettle");
        var master = GameMaster.Instance;
        master.SetSelectedStage(1);
        // The retry count holds the battles after the first one, so a series of three needs two
        // increments.
        for (int i = 1; i < Marches; i++) master.IncRetry(LineupManager.KIND.WORLD);
        Assert.That(master.GetRetryCount(LineupManager.KIND.WORLD), Is.EqualTo(Marches - 1));
        string file = Path.Combine(FileInOutput.Folder, "SettingData.json");
        master.SceneToWorldWithQuestion();
        Seconds(0.5f);
        Ui.Click("Answers/Yes"); // Confirms the number of repeated battles.
        Until(() => BattleContext.IsOpen && BattleContext.Clock.GetTime() > 1, "the fight");
        // Read before the mode is switched on, as the state to compare with later.
        string kept = SettingManager.Instance.Decryption(File.ReadAllText(file).Trim());
        var saving = BatterySavingManager.Instance;
        Ui.Click("Menu/Saving");
        Assert.That(saving.IsDark);
        for (int march = 1; march <= Marches; march++)
        {
            // The results must grow by one per battle while the mode stays on. A mode that ended
            // with a battle would fail the next line.
            Until(() => saving.GetResultData().Count == march, $"the end of battle {march}", 120, step: 0.5f);
            Assert.That((saving.isSavingMode, Loop.Device.FrameRate), Is.EqualTo((true, 20)));
        }
        Seconds(1);
        Assert.That(
            saving.Object.GetBelow<BatterySavingMode>()!.Object.Find("Diary/RepeatUiScroll/Content")!.Children.Count,
            Is.EqualTo(Marches));
        // Compared while the mode is still on, since the lowered frame rate of 20 must not reach
        // the file. After SetMode(false) such a leak could go unnoticed.
        Assert.That(SettingManager.Instance.Decryption(File.ReadAllText(file).Trim()), Is.EqualTo(kept));
        saving.SetMode(false);
        Assert.That(Loop.Device.FrameRate, Is.Not.EqualTo(20));

        var result = BattleContext.Field.ResultUIManager;
        Until(() => Ui.Reaches("Buttons/Occupy"), "the result");
        // Offers another series and refuses it. The page opened afterwards must still show the
        // finished one as 3/3, not a count changed by the offer.
        Ui.Click(result.occupyButton.Object);
        Seconds(0.5f);
        Ui.Click("Answers/No");
        Seconds(1.1f);
        Ui.Click(result.batteryModButton.Object);
        Seconds(0.5f);
        Assert.That(saving.Object.GetBelow<BatterySavingMode>()!.Object.Part<Label>("Diary/RepeatCount").Text,
            Is.EqualTo(Lang.Format("REPEAT_BATTLE_COUNT", $"{Marches}/{Marches}")),
            "a series that was offered again and refused");
        saving.SetMode(false);

        // Only a confirmed new series empties the list of results.
        master.IncRetry(LineupManager.KIND.WORLD);
        master.SceneToWorldWithQuestion();
        Seconds(0.5f);
        Ui.Click("Answers/Yes");
        Until(() => saving.GetResultData().Count == 0, "the list of the next series is empty", 20);
    }

    [Test]
    public void List_in_battery_saving_mode_shows_the_newest_battle_and_only_rewards_that_are_paid()
    {
        SignInAs("MossyKettle");
        GameMaster.Instance.LoadedScene = GameMaster.SceneType.CONQUEST;
        var paper = Resources.Load<SceneObject>("BatterySavingModePopup")!.Copy().Get<BatterySavingMode>()!;
        paper.Object.Active = true;
        // The gold of 2 is there to be left out: in a conquest, the first reward of the entry must
        // stay hidden.
        var result = new ResultUIData { gold = 2 };
        result.initConquest();
        paper.init([.. Enumerable.Repeat(result, 8)]);
        Seconds(0.2f);
        var list = paper.Object.Part<ScrollArea>("Diary/RepeatUiScroll");
        // Eight entries are more than a check of the first would need: the last child is the
        // newest, and its centre must lie inside the visible part of the list.
        var newest = list.Content.Object.Children[^1];
        Assert.That(list.Rect.ScreenBox().Contains(newest.Get<Rect>()!.ScreenBox().Center));
        Assert.That((newest.Part<Label>("Title").Text.Trim(), newest.Part("Reward0").Active),
            Is.EqualTo(($"[{Lang.MSG("CONQUEST")}]", false)));
    }

    [Test]
    public void Title_in_battery_saving_mode_shows_league_points_or_the_health_of_the_summon()
    {
        SignInAs("MossyKettle");
        var record = UserRecord.Instance;
        record.UpdateLeague(3, 1234, 0, 0);
        var paper = Resources.Load<SceneObject>("BatterySavingModePopup")!.Copy().Get<BatterySavingMode>()!;
        // The scene is set before init, because the title is expected to follow the kind of battle
        // that is loaded at that time.
        string Title(GameMaster.SceneType scene)
        {
            GameMaster.Instance.LoadedScene = scene;
            paper.init([new() { isWin = true }]);
            return paper.Object.Part<Label>("Diary/TitleText").Text;
        }
        Assert.That(Title(GameMaster.SceneType.LEAGUE), Does.Contain(Lang.Format("BATTLE_RESULT_POINT", 1234)));
        Assert.That(Title(GameMaster.SceneType.WARISLAND_SUMMON),
            Does.Contain(StageUnitScript.GET(record.SummonID)!.name).And.EndsWith("%"));
    }
}
