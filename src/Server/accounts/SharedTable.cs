using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>A record that several players share, such as a clan.</summary>
interface ISharedRecord
{
    long Id { get; set; }
}

/// <summary>
/// Table of records that several players share, stored in the accounts file. All records are read at once, so that it can be checked
/// that no player is in two of them.
/// </summary>
/// <param name="table">Name of the table.</param>
sealed class SharedTable<T>(SqliteConnection file, string table) where T : class, ISharedRecord
{
    /// <summary>Records that the current transaction has read, each with the JSON that is stored in the file. Null before the first access.</summary>
    Dictionary<T, string>? known;

    public IEnumerable<T> All => Known.Keys;

    Dictionary<T, string> Known => known ??= Read();

    public void Add(T one)
    {
        one.Id = (long)file.Ask($"INSERT INTO {table} (state) VALUES ('{{}}') RETURNING id")!;
        Known.Add(one, "");
    }

    public void Remove(T one)
    {
        Known.Remove(one);
        file.Run($"DELETE FROM {table} WHERE id = $id", ("id", one.Id));
    }

    /// <summary>Writes all changed records.</summary>
    /// <returns>Whether anything has changed.</returns>
    public bool Save()
    {
        bool isChanged = false;
        foreach (var (item, before) in known ?? [])
        {
            string state = JsonSerializer.Serialize(item);
            if (state == before) continue;
            file.Run($"UPDATE {table} SET state = $state, mark = mark(id, $state) WHERE id = $id", ("id", item.Id), ("state", state));
            isChanged = true;
        }
        return isChanged;
    }

    public void ClearCache() => known = null;

    Dictionary<T, string> Read()
    {
        using var command = file.Command($"SELECT state FROM {table} ORDER BY id");
        using var rows = command.ExecuteReader();
        var all = new Dictionary<T, string>();
        while (rows.Read()) all.Add(JsonSerializer.Deserialize<T>(rows.GetString(0))!, rows.GetString(0));
        return all;
    }
}
