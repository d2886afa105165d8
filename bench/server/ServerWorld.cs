using System.Diagnostics;
using System.Globalization;
using Fablemarch.Rules;
using Fablemarch.Server;

namespace Fablemarch.Bench;

/// <summary>
/// A server with players who have played for a month, in clans of 30. Its accounts lie in a folder that is deleted
/// afterwards.
/// </summary>
sealed class ServerWorld : IAsyncDisposable
{
    const int ClanSize = 30, StageTables = 60, Letters = 20, Pieces = 200;
    const int ClansAtOnce = 30; // Clans that are written in one transaction.
    const int DaysAway = 365; // Most days for which an absent player has been away.
    const int StoredReply = 1_500; // Average length of a reply that the server keeps.
    const int HighestRank = 99, MostLetters = 1_000; // Of a full account.

    readonly string folder;
    readonly Process server;

    ServerWorld(string folder, Process server, Uri address)
    {
        this.folder = folder;
        this.server = server;
        Address = address;
    }

    public static GameContent Content { get; } = GameContent.Find();

    public Uri Address { get; }

    /// <summary>Time of one core that the server has used since its start.</summary>
    public TimeSpan ProcessorTime => Refreshed().TotalProcessorTime;

    /// <summary>Memory of the server in bytes.</summary>
    public long Memory => Refreshed().WorkingSet64;

    /// <summary>The secret ID of the guest login of a player.</summary>
    public static string GuestOf(int player) => $"guest{player}";

    /// <summary>
    /// Address of a player's WebSocket connections until the first sign-in. A scenario with thousands of players would
    /// otherwise spend minutes on signing in.
    /// </summary>
    public string GetSocketAddress(int player) =>
        $"{Address.Authority}{WebSocketEndpoint.Address}/{player + 1}-{GuestOf(player)}";

    /// <param name="full">Number of players whose accounts contain as much as possible: the first ones.</param>
    /// <param name="absent">Number of further players, who have left at some time in the last year.</param>
    public static async Task<ServerWorld> Create(int players, int full = 0, int absent = 0)
    {
        string folder = Directory.CreateTempSubdirectory("fablemarch-bench-").FullName,
            path = Path.Combine(folder, "accounts.db");
        using (var store = new AccountStore(path))
            foreach (int[] numbers in Enumerable.Range(0, players + absent).Chunk(ClansAtOnce * ClanSize))
                store.RunTransaction(() =>
                {
                    foreach (int[] members in numbers.Chunk(ClanSize)) AddClan(store, members, players, full);
                    return true;
                });
        var begun = Stopwatch.StartNew();
        var server =
            Process.Start(
                new ProcessStartInfo("dotnet",
                    [Path.Combine(AppContext.BaseDirectory, "Fablemarch.Server.dll"), "--data", folder])
                {
                    RedirectStandardOutput = true,
                })!;
        string listens = await server.StandardOutput.ReadLineAsync() ?? throw new IOException("The server has ended.");
        _ = PrintLog(server.StandardOutput);
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{players + absent} accounts take {new FileInfo(path).Length >> 20} MB, and the server has started after {begun.Elapsed.TotalSeconds:0.0} s"));
        return new(folder, server, new(listens.Split(' ', ';')[4]));
    }

    public async ValueTask DisposeAsync()
    {
        server.Kill();
        await server.WaitForExitAsync();
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    static async Task PrintLog(StreamReader log)
    {
        while (await log.ReadLineAsync() is { } entry) Console.WriteLine(entry);
    }

    Process Refreshed()
    {
        server.Refresh();
        return server;
    }

    /// <summary>Adds a clan with its members. It was last seen when one of them last played.</summary>
    static void AddClan(AccountStore store, int[] members, int players, int full)
    {
        // The present players were there a week ago, so that a new day and a new week begin with their first requests.
        int away = members[0] < players ? 7 : 1 + members[0] / ClanSize * 7 % DaysAway;
        var last = DateTime.UtcNow.AddDays(-away);
        long[] ids = [.. members.Select(player => Add(store, player, last, isFull: player < full))];
        store.Clans.Add(new()
        {
            Name = $"Company{members[0] / ClanSize}", Language = "eng", IsOpen = true, Founded = last, Seen = last,
            Members = [.. ids.Select((id, i) =>
                new Member { Id = id, Grade = i == 0 ? Grade.Captain : Grade.Member, Since = last })],
        });
    }

    /// <summary>Adds an account with the progress of a bot, and with all that a month of play adds to it.</summary>
    /// <param name="last">Time of the player's last visit.</param>
    static long Add(AccountStore store, int player, DateTime last, bool isFull)
    {
        var bots = Content.Bots;
        var bot = bots.All[player % bots.All.Count];
        var account = bots.CreateAccount(bot);
        account.Id = 0;
        account.Nickname = $"Player{player}";
        account.Guest = GuestOf(player);
        account.ConnectionKeyHash = TextHash.Compute(GuestOf(player));
        account.Begun = account.LastLogin = last;
        account.Heroes = [.. Content.Heroes.Keys.Select(id => bots.CreateHero(bot, id))];
        account.Gold = 100_000_000;
        account.Chip = 1_000_000;
        account.Ball = 100_000;
        account.BallSuper = 1_000;
        foreach (int id in Content.ModRanks.Keys.Take(Pieces)) account.Mods.Put(id, 1);
        foreach (int id in Content.Items.Keys.Take(Pieces)) account.Items.Put(id, 1);
        foreach (int stage in Content.Stages.Keys.Take(StageTables)) account.Points[stage] = 50_000 + player % 10_000;
        AddRankings(account, player, last);
        for (int i = 0; i < Letters; i++) account.AddLetter(new(RewardPlace.ClanAttendance), last).gold = 500;
        store.Add(account, $"machine{player}");
        account.BeginDay(last, Content);
        if (isFull) Fill(store, account);
        AddReplies(store, account.Id, last);
        return account.Id;
    }

    /// <summary>Adds points in the League and in all rankings of the week and month in which a player was last
    /// there.</summary>
    static void AddRankings(Account account, int player, DateTime last)
    {
        account.League.Season = LeagueRanking.SeasonAt(last);
        account.League.Visited = last;
        account.Points[LeagueRanking.TableOf(account.League.Season)] = 100 + player % 900;
        RankingPeriod week = RankingPeriod.At(last, isMonth: false), month = RankingPeriod.At(last, isMonth: true);
        (account.WeeklyRewards.Week, account.WeeklyRewards.Month) = (week.Number, month.Number);
        foreach (int kind in Content.WeeklyRewards.Keys)
            foreach (var period in (RankingPeriod[])[week, month])
                account.Points[period.TableOf((WeeklyRewardKind)kind)] = 1 + player % 100;
    }

    /// <summary>Adds the session of a player's last visit, with the replies that the server still keeps.</summary>
    static void AddReplies(AccountStore store, long account, DateTime last)
    {
        var session = new Session { Account = account };
        store.Sessions.Save(session);
        if (DateTime.UtcNow - last > SavedSessions.ReplyLifetime) return;
        for (int i = 0; i < Session.MostStoredReplies; i++)
            store.Sessions.SaveReply(session, $"{i}", new('x', StoredReply), last);
    }

    /// <summary>Adds as much to an account as a player can collect.</summary>
    static void Fill(AccountStore store, Account account)
    {
        var now = DateTime.UtcNow;
        account.Heroes.ForEach(static hero => hero.r = HighestRank);
        account.Skins = [.. Content.Skins.Keys];
        account.Researches = [.. Content.Researches.Keys];
        foreach (int id in Content.ModRanks.Keys) account.Mods.Fill(id, PlayerLimits.MostCopies);
        foreach (int id in Content.Items.Keys) account.Items.Fill(id, PlayerLimits.MostCopies);
        foreach (int id in Content.SprayRanks.Keys) account.Sprays.Fill(id, PlayerLimits.MostCopies);
        foreach (int stage in Content.Stages.Keys) account.Points[stage] = int.MaxValue;
        for (int i = 0; i < MostLetters; i++)
            account.AddLetter(new(RewardPlace.ClanAttendance), now).gold = 500;
        for (int i = 1; i <= 100; i++)
            store.Questions.Add(account.Id, new(i, new('ä', 120), new('ä', 2000), 0, "", "", "", now));
    }
}
