using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Rules;
using Fablemarch.Server;
using Fablemarch.Server.Tests;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Two more players, who meet the random player in chats, in a clan and in conquests, and the line that connects him to
/// them. It breaks now and then.
/// </summary>
sealed class PlayerFriends : IDisposable
{
    /// <summary>Rank of the conquests in which all of them can take part.</summary>
    const int Rank = 0;

    static readonly string[] names = ["Momo", "Uta"];

    static readonly (ChannelKind Kind, string Join)[] channels =
        [(ChannelKind.Talk, "NormalConnect"), (ChannelKind.Clan, "Connect"), (ChannelKind.Party, "ConquestLogin")];

    /// <summary>Longest time that a frame waits for messages.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(1);

    readonly GameServer server;
    readonly string player;
    readonly ConnectionProxy line;
    readonly Dictionary<string, Player> friends = [];
    readonly Dictionary<(string, ChannelKind), TestConnection> connections = [];
    readonly Dictionary<ChannelKind, (TextSocket Game, TextSocket Server)> ends = [];

    /// <param name="player">Nickname of the random player.</param>
    public PlayerFriends(GameServer server, string player)
    {
        (this.server, this.player) = (server, player);
        foreach (string name in names)
        {
            friends[name] = new Player(server, name);
            friends[name].Register(name);
        }
        line = new(server.Address) { KeepsRequests = true };
    }

    /// <summary>Address under which the random player's game reaches the server.</summary>
    public Uri Address => line.Address;

    /// <summary>Whether the player's messages and those for him arrive.</summary>
    public bool IsLineGood => !line.LosesRequests && !line.LosesReplies;

    /// <summary>Real messages and requests that friends send. What isn't possible now is refused.</summary>
    Dictionary<string, object> Messages => new()
    {
        ["NormalChat"] = new { msg = "Tea?" }, ["NormalMacroChat"] = new { msg = 1 },
        ["ClanChat"] = new { msg = "Anybody here?" }, ["ClanMacroChat"] = new { msg = 1 },
        ["ConquestCreate"] = new { rank = Rank, secret = true }, ["ConquestJoin"] = new { rank = Rank },
        ["ConquestInvite"] = new { nickname = player }, ["ConquestInviteJoin"] = new { nickname = player },
        ["ConquestInviteDecline"] = new { nickname = player }, ["ConquestReady"] = new { ready = true },
        ["ConquestMandate"] = new { nickname = player }, ["ConquestExile"] = new { nickname = player },
        ["ConquestSecret"] = new { secret = false }, ["ConquestSignal"] = new { place = 1, signal = 1 },
        ["ConquestMacroChat"] = new { msg = 1 }, ["ConquestExit"] = new { },
    };

    /// <summary>Messages and requests that friends send. The more frequent ones are listed several times.</summary>
    static readonly string[] acts =
    [
        "NormalChat", "NormalMacroChat", "ClanChat", "ClanMacroChat", "ConquestCreate", "ConquestCreate",
        "ConquestInvite", "ConquestInvite", "ConquestInvite", "ConquestInviteJoin", "ConquestInviteJoin",
        "ConquestInviteJoin", "ConquestInviteDecline", "ConquestReady", "ConquestReady", "ConquestReady",
        "ConquestMandate", "ConquestExile", "ConquestSecret", "ConquestSignal", "ConquestMacroChat", "ConquestExit",
        "ClanExile", "ClanAccept", "ClanAccept", "ClanAccept", "ClanAppointment", "ClanDismissal", "ClanMandate",
        "ClanChangeType visible true", "ClanChangeType visible false",
    ];

    /// <summary>Chooses what happens next. A broken line soon works again.</summary>
    public PlayerStep Next(Random dice)
    {
        float pause = dice.Next(3) switch { 0 => 0.1f, 1 => 1, _ => 4 };
        if (!IsLineGood && dice.Next(2) == 0) return new(PlayerAct.Line, "Good", pause, 0);
        return dice.Next(5) > 0
            ? new(PlayerAct.Friend, $"{names[dice.Next(names.Length)]} {acts[dice.Next(acts.Length)]}", pause, 0)
            : new(PlayerAct.Line, dice.Next(3) switch { 0 => "Cut", 1 => "LosesRequests", _ => "LosesReplies" }, pause, 0);
    }

    /// <summary>Puts all players into a clan, and gives the friends what they need for conquests.</summary>
    /// <param name="isLeader">Whether the random player leads the clan.</param>
    public static void Prepare(AccountStore store, Account player, bool isLeader)
    {
        var clan = store.Clans.Find(clan => clan.Find(player.Id) != null);
        if (clan == null)
            store.Clans.Add(clan = new() { Name = "OddSocks", Language = player.Language, Founded = player.Begun });
        foreach (var account in names.Select(store.ByNickname).OfType<Account>().Append(player))
        {
            if (clan.Find(account.Id) == null) clan.Members.Add(new() { Id = account.Id, Since = player.Begun });
            if (account != player) InventoryBed.FillInventory(account);
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (Math.Max(hero.r, 30), Math.Max(hero.t, 30));
            account.Lineups[LineupKind.Conquest].line_up[0] =
                string.Join(',', account.Heroes.Take(5).Select(hero => hero.id));
        }
        foreach (var member in clan.Members) member.Grade = Grade.Member;
        clan.Members[isLeader ? ^1 : 0].Grade = Grade.Captain;
    }

    public void Connect()
    {
        foreach (string name in names)
        {
            var login = friends[name].SignIn();
            foreach (var (kind, join) in channels)
                connections[(name, kind)] = TestConnection.Open(login, join).Result;
        }
    }

    /// <summary>Does what a step of a friend says, and waits until the server has handled it.</summary>
    public void Do(string act)
    {
        string[] parts = act.Split(' ');
        var (name, what) = (parts[0], parts[1]);
        if (!Messages.TryGetValue(what, out object? payload))
        {
            friends[name].Ask($"Game/{what}", parts.Length > 2 ? (parts[2], parts[3]) : ("nickname", player));
            return;
        }
        var kind = what.StartsWith("Clan", StringComparison.Ordinal) ? ChannelKind.Clan
            : what.StartsWith("Conquest", StringComparison.Ordinal) ? ChannelKind.Party : ChannelKind.Talk;
        connections[(name, kind)].SendAndWait(what, payload).Wait();
    }

    public void SetLine(string state)
    {
        line.LosesRequests = state == "LosesRequests";
        line.LosesReplies = state is "LosesRequests" or "LosesReplies";
        // Each frame of the test would wait for a WebSocket that doesn't open.
        line.RefusesSockets = !IsLineGood;
        if (state is "Cut" or "Good") line.Cut();
    }

    /// <summary>
    /// Waits until game and server have handled each other's messages. Otherwise the speed of the machine would decide
    /// in which frame they arrive.
    /// </summary>
    public void WaitForMessages()
    {
        if (!IsLineGood) return;
        if (Nets.IsOpenGameChatting) Wait(ChannelKind.Talk, Nets.GAME_CHATTING);
        if (Nets.IsOpenClanChatting) Wait(ChannelKind.Clan, Nets.CLAN_CHATTING);
        if (Nets.IsOpenConquest) Wait(ChannelKind.Party, Nets.CONQUEST);
    }

    public void Dispose()
    {
        foreach (var (_, connection) in connections) connection.Dispose();
        foreach (var (_, friend) in friends) friend.Dispose();
        line.DisposeAsync().AsTask().Wait();
    }

    void Wait(ChannelKind kind, WebSocketAgent agent)
    {
        if (agent.Socket is not { Sent: > 0 } socket) return; // The game signs in first.
        SpinWait.SpinUntil(() => socket.IsClosed || AreHandled(), patience);

        bool AreHandled()
        {
            if (!ends.TryGetValue(kind, out var pair) || pair.Game != socket || pair.Server.IsClosed)
            {
                if (server.Dispatcher.WebSocketEndpoint.FindSocket(kind, player) is not { } other) return false;
                ends[kind] = pair = (socket, other);
            }
            return pair.Server.Handled == socket.Sent && socket.Handled == pair.Server.Sent;
        }
    }
}
