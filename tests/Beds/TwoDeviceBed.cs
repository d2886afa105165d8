using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Tests;

/// <summary>
/// Signs in to a new account that the test can change while the game runs, as another device would do.
/// </summary>
public abstract class TwoDeviceBed : OnlineBed
{
    static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    [SetUp]
    public async Task Register()
    {
        await StartServer(Accounts);
        SignIn(() => new GuestLoginHandler().register("Scribe"));
    }

    protected static void Change(Action<JsonNode> change)
    {
        using var file = new SqliteConnection($"Data Source={Accounts};Pooling=False");
        file.Open();
        using var command = file.CreateCommand();
        command.CommandText = "SELECT state FROM account";
        var account = JsonNode.Parse((string)command.ExecuteScalar()!)!;
        change(account);
        command.CommandText = "UPDATE account SET state = $state, mark = ''";
        command.Parameters.AddWithValue("$state", account.ToJsonString());
        command.ExecuteNonQuery();
    }
}
