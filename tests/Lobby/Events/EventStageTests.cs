/*
 * Checks the two kinds of marker that a stage can have on the lobby's map: an errand, which turns
 * into a world mission after its present was taken, and a present that disappears once taken. Each
 * test signs in a guest, copies the marker's template below a bare canvas, tries it too early,
 * reports three battles of stage 1 and then takes the reward.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class EventStageTests : LongTermBed
{
    /// <summary>
    /// Records the callbacks in the order in which they arrive.
    /// </summary>
    readonly List<string> told = [];

    /// <summary>
    /// A path that isn't found gives null, which counts as not shown.
    /// </summary>
    bool Shows(string path) => Loop.Scenes.Find(path)?.ActiveInScene == true;

    [Test]
    public void Completed_stage_gives_a_present_and_then_a_world_mission()
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        Game.Net.Http.TimeUpdate.Request(null);
        // The marker is created only after the world missions have arrived from the server.
        Until(() => UserRecord.Instance.GetWorldMission(0) != null, "the world missions");
        told.Clear();
        EventStage.OnClickEventStage += slot => told.Add($"errand {slot}");
        EventStage.OnChangeMission += () => told.Add("changed");
        var map = new SceneObject("Map").Add<Canvas>().Object;
        Loop.Assets.Load<SceneObject>("templates/lobby/world/errand")!.Copy(map);
        Seconds(0.1f);
        Assert.That((Shows("Map/EventStage/SuperBall"), Shows("EventStage/Person"), Shows("SuperballEffect")),
            Is.EqualTo((true, false, false)));

        // The first click comes too early: it must name the uncompleted stage and raise neither
        // callback.
        Ui.Click("Map/EventStage");
        Assert.That(Loop.Scenes.Get<PopupMessage>()!.Desc!.Text,
            Is.EqualTo(Lang.Format("STAGE_NOT_CLEAR", StageDataScript.GET(1)!.Name)));
        Ui.Click("Answers/Ok");
        Seconds(0.3f);
        // Three reports complete stage 1.
        for (int page = 0; page < 3; page++) ReportBattle(1);
        Seconds(0.1f);
        Assert.That(Shows("SuperballEffect"), "the available reward is highlighted");

        Ui.Click("Map/EventStage");
        Until(() => Ui.Reaches("Again/Ok"), "three rewards are visible");
        Assert.That(Shows("RewardItem3"));
        Ui.Click("Again/Ok");
        Seconds(0.5f);
        Assert.That(
            (Shows("EventStage/Person"), Shows("Icon/IconPlaying") || Shows("Icon/IconBox"),
                Shows("EventStage/SuperBall")), Is.EqualTo((true, true, false)));
        Ui.Click("Map/EventStage");
        // The whole list is compared: the change is told once, and only the last click, with the
        // person already there, counts as an errand.
        Assert.That(told, Is.EqualTo((string[])["changed", "errand 0"]));

        int stranger = HeroData.GET_HERO_DATAS().First(hero => !hero.IsOwn).ID;
        // Built by hand and completed as if the server had answered, so no battles up to stage 9
        // are needed.
        new Game.Net.Http.StageReward { stage_id = 9, kind = ["r_hero_id"], value = [stranger],
            message = [false] }.Succeed();
        Assert.That(HeroData.GET(stranger)!.IsOwn, "the hero at a later stage joins at once");
    }

    [Test]
    public void Present_stays_on_a_completed_stage_until_it_is_taken()
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        var map = new SceneObject("Map").Add<Canvas>().Object;
        var flag = new SceneObject("Flag", map);
        flag.Add<Group>().Rect.AnchorTo(Anchor.Center, Vector2.Zero, new(300, 200));
        Loop.Assets.Load<SceneObject>("templates/lobby/world/present")!.Copy(flag);
        Seconds(0.1f);
        // The icon is grey as long as the stage isn't completed.
        Assert.That(Loop.Scenes.Find("Flag/Present")!.Get<Image>("Badge/Icon")!.Grey);
        Ui.Click("Present/Badge");
        Ui.Click("Answers/Ok");
        Seconds(0.3f);
        for (int page = 0; page < 3; page++) ReportBattle(1);
        Seconds(0.1f);

        // Read after the battles, so that gold earned in them isn't mistaken for the present.
        int gold = UserData.Instance.Gold;
        Ui.Click("Present/Badge");
        Until(() => UserData.Instance.Gold == gold + 5000, "the reward");
        Seconds(1.2f);
        Assert.That(Shows("Present/Badge"), Is.False);
        // The new login replaces the client's data, so the gold and the missing badge must now
        // come from what the server stored.
        DiscardDataAndSignIn();
        Seconds(0.1f);
        Assert.That((Shows("Present/Badge"), UserData.Instance.Gold), Is.EqualTo((false, gold + 5000)));
    }
}
