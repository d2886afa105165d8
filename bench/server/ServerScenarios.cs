using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using Fablemarch.Server.Tests;

namespace Fablemarch.Bench;

/// <summary>Measures how long players wait for the server.</summary>
static class ServerScenarios
{
    const int Players = 300, Minutes = 2;

    /// <summary>Time between two requests of a player.</summary>
    static readonly TimeSpan pause = TimeSpan.FromSeconds(4);

    /// <summary>300 players in clans of 30, each with a request every four seconds.</summary>
    public static async Task PlayersInClans()
    {
        await using var world = await ServerWorld.Create(Players);
        var waits = new ConcurrentBag<(string Request, double Milliseconds)>();
        var (begin, processor) = (new Stopwatch(), TimeSpan.Zero);
        using var ready = new Barrier(Players, _ =>
        {
            processor = world.ProcessorTime;
            begin.Start();
        });
        Thread[] players = [.. Enumerable.Range(0, Players).Select(number => new Thread(() => Play(number)))];
        Array.ForEach(players, player => player.Start());
        Array.ForEach(players, player => player.Join());
        double cost = (world.ProcessorTime - processor).TotalMilliseconds / waits.Count;
        Report("all", waits.Select(wait => wait.Milliseconds));
        foreach (var kind in waits.GroupBy(wait => wait.Request).OrderBy(kind => kind.Key))
            Report(kind.Key, kind.Select(wait => wait.Milliseconds));
        Console.WriteLine(
            string.Create(CultureInfo.InvariantCulture,
                $"the server needed {cost:0.0} ms of processor time for a request, and {world.Memory >> 20} MB of memory"));

        void Play(int number)
        {
            using var player =
                new MeasuredPlayer(new Player(world.Address, $"machine{number}"), ServerWorld.GuestOf(number));
            var start = pause * (number / (double)Players);
            ready.SignalAndWait();
            for (int turn = 0; turn < TimeSpan.FromMinutes(Minutes) / pause; turn++)
            {
                var wait = start + turn * pause - begin.Elapsed;
                if (wait > TimeSpan.Zero) Thread.Sleep(wait);
                string request = player.Send(turn + number);
                waits.Add((request, player.Wait.TotalMilliseconds));
            }
        }
    }

    public static void Report(string name, IEnumerable<double> waits)
    {
        double[] all = [.. waits.Order()];
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{name,-20}{all.Length,7} requests, median {all[all.Length / 2],7:0.0} ms, 99 % {all[all.Length * 99 / 100],7:0.0} ms, slowest {all[^1],7:0.0} ms"));
    }
}
