namespace Fablemarch.Server.Tests;

/// <summary>A server that keeps its accounts, so that a test can look into the only one and change it.</summary>
public abstract class KeptBed
{
    string folder = "";
    GameServer server = null!;

    internal World World { get; } = World.Find();
    internal Player Player { get; private set; } = null!;

    [SetUp]
    public async Task Start()
    {
        folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        server = await GameServer.Start(accounts: Path.Combine(folder, "accounts.db"));
        Player = new Player(server);
        Player.Begin("Aladdin");
    }

    [TearDown]
    public async Task End()
    {
        Player.Dispose();
        await server.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    internal Account Known()
    {
        using var store = Open();
        return store.ByNickname("aladdin")!;
    }

    internal void Change(Action<Account> change)
    {
        using var store = Open();
        var account = store.ByNickname("aladdin")!;
        change(account);
        store.Save(account);
    }

    AccountStore Open() => new(Path.Combine(folder, "accounts.db"));
}
