using System.Diagnostics;
using System.Globalization;
using Fablemarch.Rules;
using Fablemarch.Server.Tests;

namespace Fablemarch.Bench;

/// <summary>Measures how long a player and a newcomer wait while others ask without pause.</summary>
static class AttackScenario
{
    const int Strangers = 100, ConnectionsOfGuest = 300, Players = 30, Rounds = 5;

    /// <summary>Number of players with full accounts, and of requests that each of them sends at the same time.</summary>
    const int FullAccounts = 10, RequestsAtOnce = 8;

    /// <summary>Length of the battle in the log of <see cref="MeasuredPlayer"/>, and a little more.</summary>
    static readonly TimeSpan battle = TimeSpan.FromSeconds(17);

    /// <summary>14 KB that become a text of four million letters.</summary>
    static readonly string bomb =
        CompressedText.Pack(string.Concat(Enumerable.Repeat("0,100,0,6&2,1:", 4_000_000 / 14)));

    /// <summary>Requests that take the server long, or change the account.</summary>
    static readonly string[] heavy = ["HeroRecord", "MessageList", "MessageRecvAll", "ClanInfo", "LeagueRankList",
        "WeeklyRewardTopUser", "CustomerList", "TimeUpdate", "SummonMain", "PushChange"];

    static readonly TimeSpan pause = TimeSpan.FromMilliseconds(50); // Time between two requests of the measured player.

    /// <summary>100 strangers without a session, and a guest with 300 connections.</summary>
    public static async Task RunStrangers()
    {
        await using var world = await ServerWorld.Create(Players);
        using var stop = new CancellationTokenSource();
        using var guest = new Player(world.Address, "guest");
        guest.Register("Guest");
        Task[] attacks =
        [
            .. Enumerable.Range(0, Strangers)
                .Select(i => Ask(world.Address, i % 2 == 0 ? "Game/StageEnd" : "Auth/CheckAccount", "", stop.Token)),
            .. Enumerable.Range(0, ConnectionsOfGuest)
                .Select(_ => Ask(world.Address, "Game/HeroRecord", guest.Cookie, stop.Token)),
        ];
        for (int round = 0; round < Rounds; round++)
        {
            var (player, signIn) = Measure(() =>
                new MeasuredPlayer(new Player(world.Address, $"machine{round}"), ServerWorld.GuestOf(round)));
            using (player)
            {
                player.Send(MeasuredPlayer.BattleStart);
                await Task.Delay(battle);
                string end = player.Send(MeasuredPlayer.BattleEnd);
                using var newcomer = new Player(world.Address, $"new{round}");
                var (_, register) = Measure(() => newcomer.Register($"Newcomer{round}"));
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                    $"sign-in {signIn.TotalSeconds:0.00} s, {end} {player.Wait.TotalSeconds:0.00} s, newcomer {register.TotalSeconds:0.00} s"));
            }
        }
        await stop.CancelAsync();
        await Task.WhenAll(attacks);
    }

    /// <summary>Players whose accounts contain as much as possible, each with eight requests at the same time.</summary>
    public static async Task RunFullAccounts()
    {
        await using var world = await ServerWorld.Create(Players, FullAccounts);
        using var stop = new CancellationTokenSource();
        var attackers = Enumerable.Range(0, FullAccounts).Select(i => new Player(world.Address, $"full{i}")).ToList();
        foreach (var (i, attacker) in attackers.Index()) attacker.SignIn(ServerWorld.GuestOf(i));
        Task[] attacks = [.. attackers.SelectMany(attacker => Enumerable.Range(0, RequestsAtOnce)
            .Select(i => AskHeavy(world.Address, i, attacker.Cookie, stop.Token)))];
        var waits = new List<double>();
        var ends = new List<double>();
        for (int round = 0; round < Rounds; round++)
        {
            using var player = new MeasuredPlayer(new Player(world.Address, $"machine{round}"),
                ServerWorld.GuestOf(FullAccounts + round));
            player.Send(MeasuredPlayer.BattleStart);
            long begun = Stopwatch.GetTimestamp();
            for (int i = 0; Stopwatch.GetElapsedTime(begun) < battle; i++)
            {
                await Task.Delay(pause);
                if (i % MeasuredPlayer.Requests is MeasuredPlayer.BattleStart or MeasuredPlayer.BattleEnd) continue;
                player.Send(i);
                waits.Add(player.Wait.TotalMilliseconds);
            }
            player.Send(MeasuredPlayer.BattleEnd);
            ends.Add(player.Wait.TotalMilliseconds);
        }
        await stop.CancelAsync();
        await Task.WhenAll(attacks);
        attackers.ForEach(attacker => attacker.Dispose());
        ServerScenarios.Report("others", waits);
        ServerScenarios.Report("end of a battle", ends);
    }

    static Task Ask(Uri server, string address, string cookie, CancellationToken stop) =>
        Ask(server, _ => address, cookie, [new("machine_id", "stranger"), new("result", bomb)], stop);

    static Task AskHeavy(Uri server, int first, string cookie, CancellationToken stop) =>
        Ask(server, i => $"Game/{heavy[(first + i) % heavy.Length]}", cookie,
            [new("num", "0"), new("page", "1"), new("t", "1"), new("kind", "notice"), new("agree", "on")], stop);

    /// <summary>Sends requests over a connection of its own, each as soon as the last one was answered.</summary>
    /// <param name="address">The address of each request, by its number.</param>
    static async Task Ask(Uri server, Func<int, string> address, string cookie,
        KeyValuePair<string, string>[] fields, CancellationToken stop)
    {
        using var client = new HttpClient(new HttpClientHandler { UseCookies = false }) { BaseAddress = server };
        if (cookie != "") client.DefaultRequestHeaders.Add("Cookie", cookie);
        for (int i = 0; !stop.IsCancellationRequested; i++)
            try
            {
                using var form = new FormUrlEncodedContent(fields);
                using var reply = await client.PostAsync(address(i), form, stop);
            }
            catch (Exception fault) when (fault is HttpRequestException or OperationCanceledException)
            {
                // The server has closed the connection, or the measurement is over.
            }
    }

    static (T Result, TimeSpan Time) Measure<T>(Func<T> run)
    {
        long begun = Stopwatch.GetTimestamp();
        var result = run();
        return (result, Stopwatch.GetElapsedTime(begun));
    }
}
