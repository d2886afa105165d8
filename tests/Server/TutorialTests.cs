/*
 * Walks one account through the tutorial by requests and checks which step the server names next,
 * what it stores and where skipping stops. Play and Skip send one step and return the next one
 * from the reply, with 0 when none follows. Return signs in again and reads the lists of waiting
 * and completed tutorials, so it shows what the server has kept and not just its last answer.
 * LiveUntil plays the steps of Content.TutorialSteps.Day in their order up to a given one, so that
 * a test can begin in the middle. The account keeps its progress within a test, so the order of
 * the calls matters.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class TutorialTests : ServerBed
{
    protected override bool HasTutorial => true;

    /// <summary>
    /// The field "select" is sent just when a hero is given; a step without a choice goes out with
    /// its number alone.
    /// </summary>
    int Play(int step, int? chosen = null) =>
        (int)Player.Ask("Game/TutorialPlay",
            [("play_id", step),
                .. chosen is { } hero ? [("select", hero)] : Array.Empty<(string, object)>()])["play_id"]!;

    int Skip(int step) => (int)Player.Ask("Game/TutorialSkip", ("play_id", step))["play_id"]!;

    (int[] Waiting, int[] Complete) Return()
    {
        var reply = Player.SignIn()["tutorial"]!;
        return (Numbers("play_tutorial"), Numbers("complete_tutorial"));

        int[] Numbers(string list) => [.. reply[list]!.AsArray().Select(node => (int)node!)];
    }

    /// <summary>Completes all steps before a step.</summary>
    void LiveUntil(int step)
    {
        // Begins at the first step even if some are done, which is harmless because a repeated
        // step counts once. At each pair it takes the left hero, unless a choice was stored
        // before. An id missing from the list would play the whole day.
        foreach (var before in Content.TutorialSteps.Day.TakeWhile(one => one.Id != step))
            Play(before.Id, before.IsPair ? before.Left : null);
    }

    [Test]
    public void Each_tutorial_step_returns_the_next_one_and_counts_once()
    {
        var begin = Return();
        Assert.That((begin.Waiting, begin.Complete), Is.EqualTo((new[] { 1 }, Array.Empty<int>())));
        // Step 1060 comes too early here: it is answered with its successor 1099 but isn't stored,
        // as the next assertion shows. The unknown step 7777 gives 0.
        Assert.That((Play(1), Play(1), Play(1060), Play(7777)), Is.EqualTo((1001, 1001, 1099, 0)));
        Assert.That(Return().Waiting, Is.EqualTo(new[] { 1001 }), "only the current step moves the tutorial on");
        LiveUntil(1010);
        // The tuple is evaluated from left to right. No hero and hero 1 keep the tutorial at 1010,
        // hero 57 moves it to 1011, and the later choice of 7 gets the same answer but adds no
        // second hero.
        Assert.That((Play(1010), Play(1010, 1), Play(1010, 57), Play(1010, 7), ReadAccount().Heroes.Count),
            Is.EqualTo((1010, 1010, 1011, 1011, 1)), "the choice must be one of the two and counts once");
        LiveUntil(1060);
        Assert.That((Play(1060), Play(1099)), Is.EqualTo((1099, 0)));
        var (waiting, complete) = Return();
        Assert.That((waiting, complete), Is.EqualTo((Array.Empty<int>(), new[] { 1 })));
        var hero = ReadAccount().Heroes[0];
        Assert.That((ReadAccount().Heroes.Count, hero.id, hero.r, hero.t, hero.i),
            Is.EqualTo((5, 57, 1, 1, Content.Heroes[57].Item)));
        // One string is left after Distinct because every lineup holds the same five heroes.
        Assert.That(ReadAccount().Lineups.SelectMany(lineup => lineup.line_up).Distinct(),
            Is.EqualTo(new[] { "57,1,18,58,54" }));
        // Select numbers the lineups, and that index is their kind. Where drops the common
        // formation, so a further lineup with another formation would show up here.
        Assert.That(
            ReadAccount().Lineups.Select((lineup, kind) => (kind, lineup.formation[0]))
                .Where(one => one.Item2 != "5,11,17,23,29"), Is.EqualTo(new[] { (LineupKind.Summon, "8,13,18,23,28") }),
                "a colossal stands in the middle");
    }

    [Test]
    public void Skipped_tutorial_still_requires_five_heroes_and_the_first_match()
    {
        // Skipping from step 1 stops at 1010, the first pair, and can't pass it while the heroes
        // aren't chosen.
        Assert.That((Skip(1), Skip(1010), Return().Waiting[0]), Is.EqualTo((1010, 1010, 1010)));
        Play(1099);
        Assert.That(Return().Waiting[0], Is.EqualTo(1010), "the tutorial can't end without heroes");
        for (int pair = 1010; pair < 1015; pair++) Play(pair, Content.TutorialSteps.Find(pair)!.Right);
        Assert.That((Skip(1020), Return().Waiting[0]), Is.EqualTo((1021, 1021)), "the first match can't be skipped");
        // The heroes on the right were chosen above, so replaying the pairs with the left ones
        // changes nothing. This also plays the first match, 1021, after which Skip can run through
        // to the end.
        LiveUntil(1030);
        Assert.That((Play(1030), Skip(1031), Return().Waiting.Length, ReadAccount().Heroes.Count),
            Is.EqualTo((1031, 1099, 0, 5)));
    }

    [Test]
    public void Skipped_explanation_ends_and_counts_as_read()
    {
        // An explanation is skipped by the number of its group, not by that of the step.
        int research = Content.TutorialSteps.Find(2401)!.Group;
        Assert.That((Skip(research), ReadAccount().Explained), Is.EqualTo((0, new[] { research })));
    }

    /// <summary>
    /// The numbers are the step that is due, the step at which a new sign-in resumes, and the step
    /// that waits once the account shows that the action was done. For example, 1022 falls back to
    /// 1021, but goes on to 1030 after the action.
    /// </summary>
    [TestCase(1022, 1021, 1030)]
    [TestCase(1034, 1032, 1040)]
    [TestCase(1043, 1041, 1044)]
    [TestCase(1053, 1052, 1060)]
    [TestCase(1032, 1032, 1032)]
    public void Interrupted_tutorial_resumes_a_little_earlier_unless_the_step_has_counted(int due, int again,
        int counted)
    {
        LiveUntil(due);
        Assert.That(Return().Waiting[0], Is.EqualTo(again));
        Play(again);
        Change(account =>
        {
            // All cases get the same traces of finished actions, so each finds its own among them.
            // Case 1032 goes without the world battle and must therefore stay where it is.
            account.Records.TotalLeague = 1;
            account.Heroes[0].r = 2;
            account.School.BallSuperOpen = 1;
            if (due != 1032) account.Records.TotalWorld = 1;
        });
        Assert.That(Return().Waiting[0], Is.EqualTo(due == 1032 ? 1032 : counted));
    }

    [Test]
    public void First_match_is_free_counts_once_and_is_against_a_slightly_stronger_opponent()
    {
        LiveUntil(1021);
        // Without gold, a match that costs anything would be refused, so both starts below prove
        // that they are free.
        Change(account => account.Gold = 0);
        JsonNode Meet() => Player.Ask("Game/LeagueStart");
        foreach (int _ in (int[])[1, 2])
        {
            var match = Meet();
            Assert.That((string?)match["enemy_nickname"], Is.EqualTo("MossyKettle"));
            Assert.That(match["enemy_hero_info"]!.AsArray().Select(hero => ((int)hero!["r"]!, (int)hero["t"]!)),
                Is.EqualTo(new[] { (1, 1), (10, 1), (1, 1), (10, 1), (1, 1) }));
            Play(1021);
        }
        // Two matches were started, but one try is counted. Setting TotalLeague then makes the
        // next match an ordinary one, which an account without gold can't pay.
        Change(account =>
        {
            Assert.That(account.League.Tries, Is.EqualTo(1), "the next match costs more with each try");
            account.Records.TotalLeague = 1;
        });
        Assert.That((string?)Meet()["E"], Is.EqualTo($"{(int)ErrorCode.TooLittleGold}"));
    }

    [Test]
    public void First_visit_is_stored_and_its_reply_contains_the_end_of_the_pass()
    {
        LiveUntil(1099);
        // The reply gives the end of the pass in seconds since the Unix epoch, so this date must
        // come back as 2,000,000,000.
        Change(account => account.PassEnd = DateTime.UnixEpoch.AddSeconds(2_000_000_000));
        var reply = Player.Ask("Game/TutorialPlay", ("play_id", 4));
        Assert.That(((int)reply["play_id"]!, (double)reply["r_super_pass"]!, Play(4), Play(12)),
            Is.EqualTo((0, 2_000_000_000d, 0, 0)));
        // Visit 4 was sent twice and is listed once; 12 was answered with 0 as well but isn't
        // listed.
        Assert.That(Return().Complete, Is.EqualTo(new[] { 4, 1 }));
    }
}
