/*
 * Checks three separate limits on the work that callers can cause. A battle log is unpacked by
 * BattleLogReader just for an account with a battle under way, RequestQueue lets a rare caller
 * pass busy ones, and WaitingRequests caps what one session may have pending. The last two are
 * tested as objects without requests to the server.
 */
using System.Collections.Concurrent;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Strangers and single players can't take so much of the server's time that others have to wait.</summary>
public sealed class OverloadTests : ServerBed
{
    [Test]
    public async Task Battle_log_is_read_only_for_a_player_in_a_battle()
    {
        // The same log serves for all the reads, so a different result can come only from the
        // account and its battle.
        string log = CompressedText.Pack(
            WorldBattleTests.Told(Content, ReadAccount().GetLineup(LineupKind.World), isWon: false, seconds: 20));
        Assert.That((await Read(0), await Read(ReadAccount().Id)), Is.EqualTo((false, false)));
        Player.AskEncrypted("Game/StageStart", new { stage_id = 1 });
        Assert.That((await Read(0), await Read(ReadAccount().Id)), Is.EqualTo((false, true)));
        Player.EndBattle("Game/StageEnd",
            WorldBattleTests.Told(Content, ReadAccount().GetLineup(LineupKind.World), isWon: false, seconds: 20));
        Assert.That(await Read(ReadAccount().Id), Is.False);

        async Task<bool> Read(long account)
        {
            // The store is opened anew for each read and sees what the server has written by then;
            // null means that the log was refused.
            using var store = new AccountStore(Path);
            return await new BattleLogReader(store).Read(account, log) != null;
        }
    }

    [Test]
    public async Task Player_who_asks_rarely_comes_before_those_who_ask_without_pause()
    {
        const int Rare = 3;
        var queue = new RequestQueue(TimeProvider.System);
        // Both busy accounts must be inside their handlers before anything else is queued;
        // otherwise a later request could start at once and spoil the order.
        using var begun = new CountdownEvent(2);
        using var gate = new ManualResetEventSlim();
        using var gone = new CancellationTokenSource();
        var order = new ConcurrentQueue<long>();
        var requests = new List<Task>();
        foreach (int busy in (int[])[1, 2])
            requests.Add(Task.Run(() => queue.Run(busy, () =>
            {
                begun.Signal();
                gate.Wait();
            })));
        begun.Wait();
        for (int i = 0; i < 20; i++) requests.Add(Ask(1 + i % 2));
        // This request is cancelled while it waits. It has to throw, and the second request of the
        // same account must still get its early turn.
        var aborted = queue.Run(Rare, () => true, gone.Token);
        requests.Add(Ask(Rare));
        await gone.CancelAsync();
        gate.Set();
        await Task.WhenAll(requests);
        Assert.That(order.Take(3), Does.Contain(Rare), "two requests can be handled at the same time");
        Assert.That(async () => await aborted, Throws.InstanceOf<OperationCanceledException>());

        Task Ask(long account) => queue.Run(account, () => order.Enqueue(account));
    }

    [Test]
    public async Task Ninth_waiting_request_of_a_session_is_refused()
    {
        var waiting = new WaitingRequests();
        // Fills the session up to its limit. The next request is refused while another session
        // still gets in, and one End makes room for one more.
        for (int i = 0; i < WaitingRequests.MostOfSession; i++) Assert.That(await waiting.TryBegin("one"), Is.True);
        Assert.That((await waiting.TryBegin("one"), await waiting.TryBegin("other")), Is.EqualTo((false, true)));
        waiting.End("one");
        Assert.That(await waiting.TryBegin("one"), Is.True);
    }
}
