using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Server.Tests;

namespace Fablemarch.Bench;

/// <summary>
/// Measures the processor time that the server needs for players in conquest parties who do nothing.
/// </summary>
static class ConquestScenario
{
    const int PartySize = 5;

    static readonly TimeSpan measured = TimeSpan.FromSeconds(20), untilStart = TimeSpan.FromSeconds(15);

    /// <param name="players">
    /// Number of connected players. It must be a multiple of 30, the size of a clan: a party first waits for clan
    /// members who are online and in no party.
    /// </param>
    public static async Task Run(int players)
    {
        await using var world = await ServerWorld.Create(players);
        var connections = new TestConnection[players];
        for (int i = 0; i < players; i++)
        {
            var address = new JsonObject { ["chat_address"] = world.GetSocketAddress(i) };
            connections[i] = await TestConnection.Open(address, "ConquestLogin");
        }
        await Report("connected");
        foreach (int[] party in Enumerable.Range(0, players).Chunk(PartySize))
        {
            var leader = connections[party[0]];
            await leader.SendAndWait("ConquestCreate", new { rank = 0, secret = true });
            foreach (int guest in party.Skip(1))
            {
                await leader.SendAndWait("ConquestInvite", new { nickname = $"Player{guest}" });
                await connections[guest].SendAndWait("ConquestInviteJoin", new { nickname = $"Player{party[0]}" });
            }
        }
        await Report("in a party that isn't ready");
        foreach (int[] party in Enumerable.Range(0, players).Chunk(PartySize))
            foreach (int guest in party.Skip(1))
                await connections[guest].SendAndWait("ConquestReady", new { ready = true });
        await Task.Delay(untilStart);
        await Report("in a conquest");
        foreach (var connection in connections) connection.Dispose();

        async Task Report(string state)
        {
            await Task.Delay(TimeSpan.FromSeconds(2));
            var before = world.ProcessorTime;
            await Task.Delay(measured);
            double share = (world.ProcessorTime - before) / measured;
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{players,6} players {state,-30}{1000 * share,8:0} ms of processor time a second"));
        }
    }
}
