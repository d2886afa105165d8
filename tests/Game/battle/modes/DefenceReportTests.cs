/*
 * Plays a defence against a server whose answers to round reports are spoiled on purpose. The
 * first report fails, is repeated on request and counts once; the report of the next round fails
 * too, and this time the player gives up. The defeat screen, the record, the results and the gold
 * must then show only the confirmed round, before a retry starts with empty results.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>A round counts once, however its report fares on the way.</summary>
public sealed class DefenceReportTests : OnlineBed
{
    [Test]
    public async Task A_lost_answer_is_asked_for_again_and_whoever_gives_up_keeps_what_is_confirmed()
    {
        int lost = 0;
        await using var road = new PuppetServer { Behind = Server.Address };
        // The counter rises only for paths that end in DefenceEnd, because the check of the path
        // comes first. Report 1 gets the broken text, report 2 its real answer, and report 3 and
        // all later ones the broken text again.
        road.Spoil = (path, answer) => path.EndsWith("DefenceEnd", StringComparison.Ordinal) && ++lost != 2 ? "{" : answer;
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        int gold = UserData.Instance.Gold;
        GameMaster.Instance.SceneToDefence(true);

        Answer("Answers/Yes"); // The first answer was lost, the second is the same.
        Until(() => UserRecord.Instance.TotalDefenceRound == 1, "round 1");
        int held = UserData.Instance.Gold;
        Assert.That(held - gold, Is.EqualTo(250), "whoever comes as far as ever has his stake back");
        // The pattern also fails on null, so this waits until the window exists, is shown and the
        // monsters are loaded. Only then can a card be clicked.
        Until(() => DefenceManager.Instance.warDefenceBuffSelect is { Destroyed: false, isShow: true } && DefenceManager.Instance.isMonsterLoadingComplete,
            "the cards", step: 0.5f);
        Seconds(1.5f);
        Ui.Click("BuffCardSelect/Next");

        Answer("Answers/No");
        Until(() => Loop.Scenes.Find("ResultDefeat/Ribbon/Label") is { ActiveInScene: true }, "the ribbon");
        Assert.That(Loop.Scenes.Find("ResultDefeat/Ribbon/Label")!.Get<Label>()!.Shows, Is.EqualTo(Lang.FORMAT("BRIDGE_ROUND", 1)), "it was held so far");
        var labels = new List<Label>();
        Loop.Scenes.Find("ResultDefeat/Comfort")!.CollectBelow(labels);
        Assert.That(labels.Select(static label => label.Shows), Is.EqualTo(new[] { Lang.MSG("BRIDGE_FAREWELL") }), "nothing else lies there");
        Until(() => IsResultShown, "the result");
        // The gold is compared with the amount after round 1, so the unconfirmed second round must
        // neither pay nor cost anything.
        Assert.That((UserRecord.Instance.TotalDefenceRound, DefenceManager.Instance.Results.Count, UserData.Instance.Gold), Is.EqualTo((1, 1, held)));
        Faults.Clear();

        var result = BattleContext.Field.ResultUIManager;
        Seconds(5);
        result.Retry();
        Answer("Answers/Yes");
        Until(() => DefenceManager.Instance.Results.Count == 0, "the next run");
        if (!result.Destroyed && !result.Object.Destroyed) result.GoAdvicePanel(); // The last one can be read for as long as it is there.
    }

    /// <summary>
    /// Waits for a message to exist before it clicks, so call it only after a step that leads to
    /// one.
    /// </summary>
    void Answer(string button)
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a word about the line", step: 0.5f);
        Seconds(0.3f);
        Ui.Click(button);
        Seconds(0.3f);
    }
}
