/*
 * Signs a player in, sends him into a battle and follows him through the scenes until he is back
 * in the lobby or on the first page. SetOut starts the battle, so each test begins by waiting for
 * it or for its result. The waits go through Until, mostly with IsIn or IsResultShown, because
 * scenes change over several frames.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class BattleRoundTripTests : OnlineBed
{
    /// <summary>
    /// The scene alone is not enough: the tests press buttons next, and these need a finished
    /// loading.
    /// </summary>
    static bool IsIn(GameMaster.SceneType scene) =>
        GameMaster.Instance.LoadedScene == scene && GameMaster.Instance.isLoadingComplete;

    [SetUp]
    public void SetOut()
    {
        // The platform is chosen before the login handler exists. The login's callback then
        // registers the player, and the stage is selected before the scene changes.
        var settings = new Settings();
        settings.Add("platform=mio");
        PlatformService.ReadOptions(settings);
        var way = new IOSGoogleLoginHandler();
        SignIn(() => way.login("", _ => way.register("Mio"), true));
        GameMaster.Instance.SetSelectedStage(1);
        GameMaster.Instance.SceneToWorldWithQuestion();
    }

    [Test]
    public void Player_gets_from_the_lobby_to_a_battle_and_back()
    {
        Until(() => IsResultShown, "the result", step: 0.5f);
        // The board is compared with the player's own number of wins, so the test holds whether
        // the battle is won or lost.
        Assert.That((UserRecord.Instance.TotalWorld, GooglePlayManager.Boards["fablemarch_world"]),
            Is.EqualTo((1, UserRecord.Instance.TotalWorldWin)), "the platform gets the number of wins");
        Seconds(3);
        Ui.Click("Buttons/Home");
        Until(() => IsIn(GameMaster.SceneType.UIFLOW), "the lobby", step: 0.1f);

        CloseDailyPopups();
        Ui.Click("Player/Face");
        Seconds(0.5f);
        var paintings = Loop.Scenes.Get<SmartGoggles>()!.Blocks.Object.Part("Content");
        Assert.That(paintings.Part("WORLD/Values").Children[0].Get<Label>()!.Text, Is.EqualTo("1"),
            "the battle is counted");
        Assert.That((paintings.Part("WORLD/Cloth").Active, paintings.Part("LEAGUE/Cloth").Active),
            Is.EqualTo((false, true)), "only kinds of battles that were fought are visible");
        // No time passes between the taps. The title at the end shows whether the second one has
        // opened something else.
        for (int taps = 0; taps < 2; taps++) Ui.Click(Loop.Scenes.Get<SmartGoggles>()!, "OnClickLeaderboards");
        Seconds(0.6f);
        // All rows have the same name, so the test presses this one directly.
        Ui.Click(Loop.Scenes.Get<SmartGogglesLeaderboard>()!.ScrollView.RowOf(0)!);
        Seconds(0.3f);
        Assert.That(Loop.Scenes.Get<WarIslandRankingPanel>()!.Title.Text,
            Is.EqualTo(LeaderboardScript.GET("fablemarch_world")!.name), "the second tap was ignored");
    }

    [TestCase(false)]
    [TestCase(true)]
    public void Player_who_leaves_a_series_is_told_what_its_earlier_battles_have_brought(bool isForConquest)
    {
        var series = GameMaster.Instance.Series;
        var mode = BattleMode.Get(GameMaster.SceneType.STAGE);
        // Leaves the single battle from SetOut, for comparison with the series below.
        Leave();
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "nothing to tell after a single battle");
        CloseDailyPopups();
        series.Set(mode, 1);
        GameMaster.Instance.SceneToWorldWithQuestion();
        Tap("Answers/Yes");
        Until(() => IsResultShown, "the first result", step: 0.5f);
        // Read while the first result is shown. Single fails unless exactly one battle has been
        // recorded.
        int gold = BatterySavingManager.Instance.GetResultData().Single().gold;
        // Without this wait, Leave could take the first battle for the second.
        Until(() => !IsResultShown, "the second battle", step: 0.5f);
        Leave();
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text,
            Does.StartWith(Lang.MSG("SERIES_SO_FAR")).And.Contain(UIDefine.TEXT_WITH_COUNT(Lang.MSG("GOLD"), gold)));

        // Lets the battle run for ten seconds, then leaves it by the back key and its question, or
        // by the way to the conquest room, which asks nothing here.
        void Leave()
        {
            Until(() => IsIn(GameMaster.SceneType.STAGE), "the battle", step: 0.1f);
            Seconds(10);
            if (isForConquest) GameMaster.Instance.ToConquestPartyRoom(); // As when he accepts an invitation.
            else
            {
                Ui.Press(Key.Back);
                Tap("Answers/Yes");
            }
            Until(() => IsIn(GameMaster.SceneType.UIFLOW), "the lobby", step: 0.1f);
            Seconds(0.5f);
        }
    }

    [Test]
    public void Player_can_leave_a_battle_after_the_server_has_disappeared()
    {
        Until(() => IsIn(GameMaster.SceneType.STAGE), "the battle");
        // The address changes after the battle has loaded, so entering it still works and later
        // requests fail.
        ContentManager.SET_GAME_SERVER_URL("http://127.0.0.1:9/");
        ContentManager.SET_SERVER_URL("GAME1");
        Until(() => Ui.Reaches("Answers/No"), "the question whether to wait", step: 0.5f);
        Ui.Click("Answers/No");
        Until(() => Loop.Scenes.Current.Name == "StartFlow", "the first page", step: 0.1f);
    }
}
