/*
 * Wins matches on a real server behind a FakeServer that spoils the replies to their final
 * reports, then compares record and gold with what should have been counted. Begin starts a
 * league, friendly or tombstone battle. The first test goes through the popup that offers to send
 * the report again; the second starts a new battle before the result and expects the earlier
 * victory in the record.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>
/// The reply to a won match is damaged, refused twice and late. The player is told of it only when he waits for the
/// result.
/// </summary>
public sealed class DuelEndTests : OnlineBed
{
    [TestCase("League")]
    [TestCase("Friendly")]
    [TestCase("Tombstone")]
    public async Task Lost_refused_or_late_end_of_a_match_is_sent_again_and_counts_once(string mode)
    {
        await using var server = new FakeServer { ForwardTo = Server.Address };
        int told = 0;
        // The report path is answered by count: number 0 is broken JSON, 1 and 2 are refusals, and
        // from 3 on the real reply passes.
        server.ChangeReply = (path, answer) =>
            path != $"/Game/{mode}End" ? answer : told++ switch { 0 => "{", <= 2 => """{"E":"51"}""", _ => answer };
        SignInAs("ElZurdo");
        var (record, gold) = (UserRecord.Instance, UserData.Instance.Gold);
        int matches = record.TotalLeague;
        Begin(mode);
        Until(() => Ui.Reaches("Answers/Yes"), "a popup that offers to send it again", 120, step: 0.5f);
        Assert.That(IsResultShown, Is.False);
        // The gate has to exist before the click, as it holds back the reply to the report that
        // the click sends.
        server.ReplyGate = new();
        Ui.Click("Answers/Yes");
        Seconds(3);
        Assert.That(IsResultShown, Is.False, "the last reply is delayed");
        server.ReplyGate!.SetResult();
        Until(() => IsResultShown, "the result", step: 0.5f);
        string[] ends = [.. server.Requests.Where(text =>
            text.StartsWith($"/Game/{mode}End ", StringComparison.Ordinal))];
        // Four requests with a single distinct text: the same report was repeated unchanged. The
        // league and tombstone counters rise by one in their own mode and stay put otherwise.
        Assert.That((ends.Length, ends.Distinct().Count(), record.TotalLeague - matches, record.DailyTombstone),
            Is.EqualTo((4, 1, mode == "League" ? 1 : 0, mode == "Tombstone" ? 1 : 0)));

        int paid = UserData.Instance.Gold;
        Assert.That(paid, mode == "Friendly" ? Is.EqualTo(gold) : Is.GreaterThanOrEqualTo(gold));
        // Signing in again fetches the account anew, so the comparison is with the server's gold
        // and not with the local amount.
        SignInAs("ElZurdo");
        Assert.That(UserData.Instance.Gold, Is.EqualTo(paid), "the server has the same amount");
    }

    [Test]
    public async Task Victory_whose_report_got_lost_counts_although_another_battle_begins_during_the_cheers()
    {
        await using var server = new FakeServer { ForwardTo = Server.Address };
        server.CreateReply = (path, _) => path == "/Game/LeagueEnd" ? "" : null;
        SignInAs("ElZurdo");
        var record = UserRecord.Instance;
        int won = record.TotalLeagueWin;
        Begin("League");
        Until(() => BattleContext.IsOpen && BattleContext.IsOver, "the end of the match", 120, step: 0.1f);
        SecondsOnline(0.5f);
        Faults.Clear(); // The log contains the empty reply.
        // From here on no reply is replaced, so the lost report can get through.
        server.CreateReply = (_, _) => null;
        Begin("League"); // In the same way, a conquest begins when the party is ready.
        Until(() => !BattleContext.IsOpen || !BattleContext.IsOver, "the next battle", step: 0.1f);
        Assert.That(record.TotalLeagueWin, Is.EqualTo(won + 1));
    }

    void Begin(string mode)
    {
        var (master, lineups) = (GameMaster.Instance, LineupManager.Instance);
        switch (mode)
        {
            case "League":
                master.SceneToLeague(isStart: true);
                break;
            case "Friendly":
                master.SelectedBattle.Opponent = new(ClanData.Instance.master_nickname);
                master.SceneToFriendly(isStart: true);
                break;
            default:
                TombstoneUser? march = null;
                // The list arrives through a callback, so march is null until the wait below has
                // let the reply in.
                TombstoneUserList.Request(0, 0, reply => march = reply.list[0]);
                Until(() => march != null, "the tombstone battle");
                lineups.SetTombstoneEnemyLineup(march!.nickname, march.hero_info,
                    UIDefine.CONVERT_STRING_TO_INT_ARR(march.formation), march.chain_attack, march.stage_id, 0, 0);
                master.IsTombstone = true;
                master.SceneToTombstone(isStart: true);
                break;
        }
    }
}
