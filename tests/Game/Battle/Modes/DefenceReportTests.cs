/*
 * Runs a defence against a real server behind a FakeServer that can spoil replies. The first
 * report of round 1 gets a broken reply and must still count once; the path then fails for round
 * 2, and the player gives up. The result may show confirmed rounds only, while the unconfirmed one
 * has to count as soon as the path works again.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>Each round of a defence counts once, even if replies of the server get lost.</summary>
public sealed class DefenceReportTests : OnlineBed
{
    [Test]
    public async Task Lost_defence_reply_is_requested_again_and_giving_up_keeps_confirmed_rounds()
    {
        const string Report = "/Game/DefenceEnd";
        int replies = 0;
        await using var road = new FakeServer { ForwardTo = Server.Address };
        // The counter rises only for the report path, so exactly the first report is answered with
        // broken JSON.
        road.ChangeReply = (path, answer) => path == Report && ++replies == 1 ? "{" : answer;
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        int gold = UserData.Instance.Gold;
        GameMaster.Instance.SceneToDefence(true);

        Until(() => UserRecord.Instance.TotalDefenceRound == 1, "round 1");
        int held = UserData.Instance.Gold;
        Assert.That(held - gold, Is.EqualTo(250), "a new record returns the price");
        Until(() =>
            DefenceManager.Instance.warDefenceBuffSelect is { Destroyed: false, isShow: true }
            && DefenceManager.Instance.isMonsterLoadingComplete,
            "the cards", step: 0.5f);
        Seconds(1.5f);
        // Set after round 1 has been confirmed and before round 2 starts, so the failure hits the
        // report of round 2.
        road.FaultyPath = Report;
        Ui.Click("BuffCardSelect/Next");

        Answer("Answers/No");
        Until(() => Loop.Scenes.Find("ResultDefeat/Ribbon/Label") is { ActiveInScene: true }, "the text of the result");
        Assert.That(Loop.Scenes.Find("ResultDefeat/Ribbon/Label")!.Get<Label>()!.DisplayedText,
            Is.EqualTo(Lang.Format("BRIDGE_ROUND", 1)), "the completed round");
        var labels = new List<Label>();
        Loop.Scenes.Find("ResultDefeat/Comfort")!.CollectBelow(labels);
        Assert.That(labels.Select(static label => label.DisplayedText), Is.EqualTo(new[] { Lang.MSG("BRIDGE_FAREWELL") }),
            "no other text is shown");
        Until(() => IsResultShown, "the result");
        // Round 2 has been played but not confirmed: record, result list and gold stay as they
        // were after round 1.
        Assert.That(
            (UserRecord.Instance.TotalDefenceRound, DefenceManager.Instance.Results.Count, UserData.Instance.Gold),
            Is.EqualTo((1, 1, held)));
        Faults.Clear();

        road.FaultyPath = null;
        Until(() => UserRecord.Instance.TotalDefenceRound == 2, "the round that the server couldn't count counts later");
        var result = BattleContext.Field.ResultUIManager;
        Seconds(5);
        result.Retry();
        Answer("Answers/Yes");
        Until(() => DefenceManager.Instance.Results.Count == 0, "the next run");
        // The result screen stays usable until it disappears.
        if (!result.Destroyed && !result.Object.Destroyed) result.GoAdvicePanel();
    }

    void Answer(string button)
    {
        Until(() => Ui.Reaches(button), "a question about the connection", step: 0.5f);
        Seconds(0.3f);
        Ui.Click(button);
        Seconds(0.3f);
    }
}
