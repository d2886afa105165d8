using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using Fablemarch.Server.Tests;

namespace Fablemarch.Bench;

/// <summary>Measures how long players wait for the server.</summary>
static class ServerScenarios
{
    const int Minutes = 2;

    /// <summary>Number of players if all accounts belong to them, and if most players are absent.</summary>
    const int Players = 300, PlayersAmongMany = 100;

    /// <summary>How often the first player sends each request.</summary>
    const int FirstRounds = 30;

    /// <summary>Time between two requests of a player.</summary>
    static readonly TimeSpan pause = TimeSpan.FromSeconds(4);

    /// <summary>
    /// Players in clans of 30, each with a request every four seconds. All come within the first four seconds of a new
    /// week.
    /// </summary>
    /// <param name="accounts">Number of accounts on the server. Most of them belong to players who are absent. Null for
    /// 300 players and no other accounts.</param>
    public static async Task PlayersInClans(int? accounts)
    {
        int players = accounts == null ? Players : PlayersAmongMany;
        // One more player comes first, because the server is slow until it has handled each request a few times.
        await using var world =
            await ServerWorld.Create(players + 1, absent: Math.Max(0, (accounts ?? 0) - players - 1));
        PlayFirst(world, players);
        var waits = new ConcurrentBag<(string Request, TimeSpan Sent, double Milliseconds)>();
        var begun = Stopwatch.StartNew();
        var processor = world.ProcessorTime;
        Thread[] threads = [.. Enumerable.Range(0, players).Select(number => new Thread(() => Play(number)))];
        Array.ForEach(threads, thread => thread.Start());
        Array.ForEach(threads, thread => thread.Join());
        double cost = (world.ProcessorTime - processor).TotalMilliseconds / waits.Count;
        Report("the first minute", waits.Where(wait => wait.Sent.TotalMinutes < 1).Select(wait => wait.Milliseconds));
        Report("later", waits.Where(wait => wait.Sent.TotalMinutes >= 1).Select(wait => wait.Milliseconds));
        foreach (var kind in waits.GroupBy(wait => wait.Request).OrderBy(kind => kind.Key))
            Report(kind.Key, kind.Select(wait => wait.Milliseconds));
        Console.WriteLine(
            string.Create(CultureInfo.InvariantCulture,
                $"the server needed {cost:0.0} ms of processor time for a request, and {world.Memory >> 20} MB of memory"));

        void Play(int number)
        {
            var start = pause * (number / (double)players);
            Thread.Sleep(start);
            var came = begun.Elapsed;
            using var player =
                new MeasuredPlayer(new Player(world.Address, $"machine{number}"), ServerWorld.GuestOf(number));
            waits.Add(("sign-in", came, (begun.Elapsed - came).TotalMilliseconds));
            for (int turn = 1; turn < TimeSpan.FromMinutes(Minutes) / pause; turn++)
            {
                var wait = start + turn * pause - begun.Elapsed;
                if (wait > TimeSpan.Zero) Thread.Sleep(wait);
                var sent = begun.Elapsed;
                string request = player.Send(turn + number);
                waits.Add((request, sent, player.Wait.TotalMilliseconds));
            }
        }
    }

    /// <summary>The first player after the start of the server sends each request several times.</summary>
    static void PlayFirst(ServerWorld world, int number)
    {
        var came = Stopwatch.StartNew();
        using var player =
            new MeasuredPlayer(new Player(world.Address, $"machine{number}"), ServerWorld.GuestOf(number));
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"the first player has signed in after {came.Elapsed.TotalSeconds:0.0} s"));
        for (int i = 0; i < FirstRounds * MeasuredPlayer.Requests; i++) player.Send(i);
    }

    public static void Report(string name, IEnumerable<double> waits)
    {
        double[] all = [.. waits.Order()];
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{name,-20}{all.Length,7} requests, median {all[all.Length / 2],7:0.0} ms, 99 % {all[all.Length * 99 / 100],7:0.0} ms, slowest {all[^1],7:0.0} ms"));
    }
}
