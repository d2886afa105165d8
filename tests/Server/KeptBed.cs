using System.Collections.Concurrent;
using System.Text.Json;

namespace Fablemarch.Server.Tests;

/// <summary>A server that keeps its accounts, so that a test can look into the only one and change it.</summary>
public abstract class KeptBed
{
    string folder = "";

    internal string Path => System.IO.Path.Combine(folder, "accounts.db");
    internal ManualTimeProvider Time { get; private set; } = null!;
    internal GameServer Server { get; private set; } = null!;

    /// <summary>What the server has logged: its faults. A test that provokes one clears it.</summary>
    internal ConcurrentQueue<string> ServerLog { get; } = [];

    internal GameContent World { get; } = GameContent.Find();
    internal Player Player { get; private set; } = null!;

    /// <summary>Whether newcomers begin with their first day; else they find five heroes.</summary>
    protected virtual bool HasFirstDay => false;

    [SetUp]
    public async Task Start()
    {
        ServerLog.Clear();
        folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        Time = new ManualTimeProvider(new(2026, 5, 4, 12, 0, 0));
        await Serve();
        Player.Begin("Aladdin");
    }

    [TearDown]
    public async Task End()
    {
        Player.Dispose();
        await Server.DisposeAsync();
        Directory.Delete(folder, recursive: true);
        Assert.That(ServerLog, Is.Empty);
    }

    /// <summary>Starts the server on the kept accounts, with a player who has not signed in yet.</summary>
    internal async Task Serve(int port = 0)
    {
        Server = await GameServer.Start(port, accounts: Path, time: Time, log: ServerLog.Enqueue, firstDay: HasFirstDay, dice: new(1));
        Player = new Player(Server) { Time = Time };
    }

    /// <summary>Changes the file itself.</summary>
    internal void Sql(string change)
    {
        using var file = BackedUpDatabaseFile.Connect(Path);
        file.Run(change);
    }

    internal Account Known() => Change(_ => { });

    /// <summary>Sets everything back to an earlier state, except what isn't stored in the account, such as clans.</summary>
    /// <param name="state">An account as JSON.</param>
    internal Account Reset(string state, Action<Account> change) => Change(account =>
    {
        var anew = JsonSerializer.Deserialize<Account>(state)!;
        foreach (var property in typeof(Account).GetProperties().Where(property => property.CanWrite)) property.SetValue(account, property.GetValue(anew));
        change(account);
    });

    internal Account Change(Action<Account> change)
    {
        using var store = new AccountStore(Path);
        return store.RunTransaction(() =>
        {
            var account = store.ByNickname("aladdin")!;
            change(account);
            return account;
        });
    }
}
