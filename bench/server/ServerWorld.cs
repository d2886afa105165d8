using System.Diagnostics;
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

    /// <param name="full">Number of players whose accounts contain as much as possible: the first ones.</param>
    public static async Task<ServerWorld> Create(int players, int full = 0)
    {
        string folder = Directory.CreateTempSubdirectory("fablemarch-bench-").FullName,
            path = Path.Combine(folder, "accounts.db");
        using (var store = new AccountStore(path))
            store.RunTransaction(() =>
            {
                long[] ids =
                    [.. Enumerable.Range(0, players).Select(player => Add(store, player, isFull: player < full))];
                foreach (var (number, members) in ids.Chunk(ClanSize).Index())
                    store.Clans.Add(new()
                    {
                        Name = $"Company{number}", Language = "eng", IsOpen = true, Founded = DateTime.UtcNow,
                        Seen = DateTime.UtcNow,
                        Members = [.. members.Select((id, i) =>
                            new Member { Id = id, Grade = i == 0 ? Grade.Captain : Grade.Member,
                                Since = DateTime.UtcNow })],
                    });
                return true;
            });
        var server =
            Process.Start(
                new ProcessStartInfo("dotnet",
                    [Path.Combine(AppContext.BaseDirectory, "Fablemarch.Server.dll"), "--data", folder])
                {
                    RedirectStandardOutput = true,
                })!;
        string listens = await server.StandardOutput.ReadLineAsync() ?? throw new IOException("The server has ended.");
        _ = PrintLog(server.StandardOutput);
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

    /// <summary>Adds an account with the progress of a bot, and with all that a month of play adds to it.</summary>
    static long Add(AccountStore store, int player, bool isFull)
    {
        var bots = Content.Bots;
        var bot = bots.All[player % bots.All.Count];
        var account = bots.CreateAccount(bot);
        account.Id = 0;
        account.Nickname = $"Player{player}";
        account.Guest = GuestOf(player);
        account.LastLogin = DateTime.UtcNow;
        account.Heroes = [.. Content.Heroes.Keys.Select(id => bots.CreateHero(bot, id))];
        account.Gold = 100_000_000;
        account.Chip = 1_000_000;
        account.Ball = 100_000;
        account.BallSuper = 1_000;
        foreach (int id in Content.ModRanks.Keys.Take(Pieces)) account.Mods.Put(id, 1);
        foreach (int id in Content.Items.Keys.Take(Pieces)) account.Items.Put(id, 1);
        foreach (int stage in Content.Stages.Keys.Take(StageTables)) account.Points[stage] = 50_000 + player;
        for (int i = 0; i < Letters; i++) account.AddLetter(new(RewardPlace.ClanAttendance), DateTime.UtcNow).gold = 500;
        store.Add(account, $"machine{player}");
        if (isFull) Fill(store, account);
        return account.Id;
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
