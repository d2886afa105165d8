using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class StageEndTests : OnlineBed
{
    const string Counted = """{"E":"0","stage_id":1,"stage_now":2,"user_exp":9,"r_gold":180}""";

    FakeServer server = null!;
    int answers;

    [SetUp]
    public void Listen()
    {
        server = new FakeServer();
        answers = 0;
        UIDataManager.Instance.Init();
        UIDataManager.Instance.battleLog = "0,1,pc,13&0:";
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    [Test]
    public void Battle_log_that_the_server_could_not_take_can_be_sent_again()
    {
        server.Reply = """{"E":"51"}""";
        StageEnd.Request(_ => answers++);
        Answer("Yes");
        Until(() => server.Requests.Count == 2 && answers == 2, "the second try");
        Assert.That(server.Requests[1], Is.EqualTo(server.Requests[0]), "the request is repeated unchanged");

        server.FaultyPath = "/Game/StageEnd";
        Answer("Yes");
        Until(() => server.Requests.Count == 3, "the third try");
        (server.FaultyPath, server.Reply) = (null, Counted);
        Answer("Yes");
        Until(() => answers == 3, "the answer of the server that works again");
        Assert.That((server.Requests[3], HttpAgent.GET_PACKET_NUMBER()), Is.EqualTo((server.Requests[0], 0)));
    }

    [TestCase(ErrorCode.Unclear)]
    [TestCase(ErrorCode.BattleOver)]
    public void Refused_battle_log_is_not_offered_again(ErrorCode why)
    {
        server.Reply = $$"""{"E":"{{why:D}}"}""";
        StageEnd.Request(_ => answers++);
        Until(() => answers == 1, "the refusal");
        Assert.That(UnsentResult.Exists, Is.False, "nor is it sent at the next start");
        Answer("Ok");
        Until(() => GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW, "the lobby");
        Assert.That(server.Requests.Count(text => text.StartsWith("/Game/StageEnd ", StringComparison.Ordinal)), Is.EqualTo(1));
    }

    [Test]
    public void Invalid_reply_to_a_battle_log_is_requested_again_and_counts_once()
    {
        string[] spoilt = ["", "{}", "null", "<html>busy</html>", """{"S":["","Rest"],"CON":["",""]}""",
            """{"stage_id":1,"stage_now":2,"seed":"7"}""",
            Counted.Replace("180", "\"much\""),
            .. Enumerable.Range(1, 8).Select(part => Counted[..(Counted.Length * part / 9)])];
        foreach (string reply in spoilt)
        {
            answers = 0;
            UserData.Instance.Gold = 0;
            server.Reply = reply;
            int before = server.Requests.Count;
            StageEnd.Request(_ => answers++);
            Until(() => server.Requests.Count > before + 1, $"the second request after {reply}", step: 0.1f);
            Assert.That((answers, UserData.Instance.Gold, UserData.Instance.GetStageNow(0)), Is.EqualTo((0, 0, 0)),
                reply);
            server.Reply = Counted;
            Until(() => answers == 1, $"the true answer after {reply}", step: 0.1f);
            Assert.That(UserData.Instance.Gold, Is.EqualTo(180), reply);
        }
    }

    [Test]
    public void Exploration_rewards_count_without_an_open_view_and_mailed_ones_wait()
    {
        int mail = UIDataManager.Instance.messageCount;
        HeroData.SET_EXPLORATION(0, 1, "1", 8);
        server.Reply =
            """{"E":"0","r_chip":[3,4],"r_mod":[7,8,7],"mod_message":[false,true,false],"r_item":[1001],"item_message":[true],"r_spray":[2]}""";
        HeroExplorationEnd.Request(1, null);
        Until(() => HeroData.GET_EXPLORATION_COUNT() == 0, "the answer");
        var user = UserData.Instance;
        Assert.That(
            (user.Chip, user.GetAllSprays().GetValueOrDefault(2), user.GetItemCount(1001, out _),
                UIDataManager.Instance.messageCount - mail), Is.EqualTo((7, 1, false, 2)));
    }

    [Test]
    public void Mailed_rewards_wait_in_the_mailbox_and_a_first_victory_gives_balls()
    {
        UserRecord.Instance.WorldMissionList = [.. new WorldMission?[6]];
        int mail = UIDataManager.Instance.messageCount;
        server.Reply =
            """{"stage_id":1,"stage_now":4,"user_exp":9,"r_gold":180,"r_ball":3,"r_ball_super":1,"r_mod_id":7,"mod_message":true,"r_item_id":1001,"s_f":true,"t_w":5,"a_c_c":2,"w_w_m_2":{"i":4,"c":3}}""";
        StageEnd.Request(_ => answers++);
        Until(() => answers == 1, "the answer");
        var user = UserData.Instance;
        Assert.That((user.GetStageNow(1), user.Exp, user.Gold, user.Ball, user.BallSuper),
            Is.EqualTo((4, 9, 180, 3, 1)), "without totals in the reply no total is overwritten");
        Assert.That(
            (user.GetModCount(7, out _), user.GetItemCount(1001, out _), UIDataManager.Instance.messageCount - mail),
            Is.EqualTo((false, true, 1)));
        Assert.That(
            (UserRecord.Instance.TotalWorld, UserRecord.Instance.GetMaxSummonChallengeCount(),
                UserRecord.Instance.GetWorldMission(1)!.c), Is.EqualTo((5, 7, 3)));
    }

    /// <summary>Waits for the message box about the fault and presses one of its buttons.</summary>
    void Answer(string button)
    {
        Until(() => Ui.Reaches($"Answers/{button}"), $"a popup with {button}", step: 0.1f);
        Ui.Click($"Answers/{button}");
        Seconds(0.3f);
    }
}
