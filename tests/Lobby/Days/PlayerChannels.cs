using System.Text.Json.Nodes;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// The connections of a player to the public chat, the clan and the party, as the game opens them after the login.
/// </summary>
sealed class PlayerChannels : IDisposable
{
    /// <summary>Sent when a connection of another player has closed, at a time that depends on the machine.</summary>
    const string Left = "ExitMember";

    /// <summary>
    /// By the beginning of the messages of a channel: the one that joins it, and one that is always refused, after all
    /// others.
    /// </summary>
    static readonly (string Prefix, string Join, string Last)[] channels =
        [("Conquest", "ConquestLogin", "ConquestMacroChat"), ("C", "Connect", "ClanEventChat"),
            ("", "NormalConnect", "SystemChat")];

    readonly List<TestConnection> connections = [];

    /// <param name="login">The reply to the login.</param>
    public static async Task<PlayerChannels> Open(JsonNode login)
    {
        var all = new PlayerChannels();
        foreach (var channel in channels) all.connections.Add(await TestConnection.Open(login, channel.Join));
        return all;
    }

    public Task Send(string message, Dictionary<string, string> fields) =>
        connections[Array.FindIndex(channels,
            channel => message.StartsWith(channel.Prefix, StringComparison.Ordinal))].SendMessage(message, fields);

    /// <summary>Returns all messages that have come since the last call.</summary>
    public async Task<List<JsonNode>> Receive()
    {
        var heard = new List<JsonNode>();
        foreach (var (connection, (_, _, last)) in connections.Zip(channels))
            await connection.SendMessage(last, new { msg = -1 });
        foreach (var (connection, (_, _, last)) in connections.Zip(channels))
            while (JsonNode.Parse(await connection.Receive())! is var message
                && ((string?)message["H"] != last || message["E"] == null))
                if ((string?)message["H"] != Left) heard.Add(message);
        return heard;
    }

    /// <summary>Leaves the public chat, in which bots write thousands of lines in a week.</summary>
    public void LeaveChat()
    {
        if (connections.Count < channels.Length) return;
        connections[^1].Dispose();
        connections.RemoveAt(connections.Count - 1);
    }

    public void Dispose() => connections.ForEach(connection => connection.Dispose());
}
