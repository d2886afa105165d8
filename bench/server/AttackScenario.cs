using System.Diagnostics;
using System.Globalization;
using Fablemarch.Rules;
using Fablemarch.Server.Tests;

namespace Fablemarch.Bench;

/// <summary>Measures how long a player and a newcomer wait while strangers and a guest ask without pause.</summary>
static class AttackScenario
{
    const int Strangers = 100, ConnectionsOfGuest = 300, Players = 30, Rounds = 5;

    /// <summary>Length of the battle in the log of <see cref="MeasuredPlayer"/>, and a little more.</summary>
    static readonly TimeSpan battle = TimeSpan.FromSeconds(17);

    /// <summary>14 KB that become a text of four million letters.</summary>
    static readonly string bomb =
        CompressedText.Pack(string.Concat(Enumerable.Repeat("0,100,0,6&2,1:", 4_000_000 / 14)));

    public static async Task Run()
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

    /// <summary>Sends requests over a connection of its own, each as soon as the last one was answered.</summary>
    static async Task Ask(Uri server, string address, string cookie, CancellationToken stop)
    {
        using var client = new HttpClient(new HttpClientHandler { UseCookies = false }) { BaseAddress = server };
        if (cookie != "") client.DefaultRequestHeaders.Add("Cookie", cookie);
        while (!stop.IsCancellationRequested)
            try
            {
                using var form = new FormUrlEncodedContent([new("machine_id", "stranger"), new("result", bomb)]);
                using var reply = await client.PostAsync(address, form, stop);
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
