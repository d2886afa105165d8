using System.Collections.Concurrent;
using System.Text.Json;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>
/// Runs a server with a database file, so that tests can read and change the account of <see cref="Player"/>.
/// </summary>
public abstract class ServerBed
{
    string folder = "";

    internal string Path => System.IO.Path.Combine(folder, "accounts.db");
    internal ManualTimeProvider Time { get; private set; } = null!;
    internal GameServer Server { get; private set; } = null!;
    internal AdjustableDice Dice { get; private set; } = null!;

    /// <summary>Faults that the server has logged. A test that causes one on purpose clears the list.</summary>
    internal ConcurrentQueue<string> ServerLog { get; } = [];

    internal GameContent Content { get; } = GameContent.Find();
    internal Player Player { get; private set; } = null!;

    /// <summary>Whether new accounts begin with the tutorial. Otherwise they begin with five heroes.</summary>
    protected virtual bool HasTutorial => false;

    [SetUp]
    public async Task Start()
    {
        ServerLog.Clear();
        folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        Time = new ManualTimeProvider(new(2026, 5, 4, 12, 0, 0));
        await StartServer();
        Player.Register("Aladdin");
    }

    [TearDown]
    public async Task End()
    {
        Player.Dispose();
        await Server.DisposeAsync();
        Directory.Delete(folder, recursive: true);
        Assert.That(ServerLog, Is.Empty);
    }

    /// <summary>Starts the server with the existing database and creates a player who isn't signed in.</summary>
    internal async Task StartServer(int port = 0)
    {
        Server = await GameServer.Start(port, accounts: Path, time: Time, log: ServerLog.Enqueue, firstDay: HasTutorial,
            dice: Dice = new());
        Player = new Player(Server) { Time = Time };
    }

    /// <summary>Changes the database file directly.</summary>
    internal void Sql(string change)
    {
        using var file = BackedUpDatabaseFile.Connect(Path);
        file.Run(change);
    }

    internal Account ReadAccount() => Change(_ => { });

    /// <summary>The player's letters, oldest first.</summary>
    internal List<MessageData> ReadMail() => StoredEntries.ReadLetters(Path, "aladdin");

    internal void ChangeMail(Action<List<MessageData>> change) => StoredEntries.ChangeLetters(Path, "aladdin", change);

    /// <summary>
    /// Restores an earlier state of the account and changes it. Data outside the account, such as clans, stays.
    /// </summary>
    /// <param name="state">The account as JSON.</param>
    internal Account Reset(string state, Action<Account> change) => Change(account =>
    {
        var anew = JsonSerializer.Deserialize<Account>(state)!;
        foreach (var property in typeof(Account).GetProperties().Where(property => property.CanWrite))
            property.SetValue(account, property.GetValue(anew));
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

/// <summary>Random numbers of the server. A test can make all of them the lowest or the highest ones.</summary>
sealed class AdjustableDice() : Random(1)
{
    /// <summary>The result of each throw, from 0 up to 1 exclusively. Null: random.</summary>
    public double? FixedResult { get; set; }

    public override double NextDouble() => FixedResult ?? base.NextDouble();

    public override int Next(int most) => Next(0, most);

    public override int Next(int least, int most) =>
        FixedResult is { } part ? least + (int)(part * (most - least)) : base.Next(least, most);
}
