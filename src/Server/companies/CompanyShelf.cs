using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>All companies, in the file of the accounts. A turn that asks for one reads them all: that is how nobody gets into two.</summary>
sealed class CompanyShelf(SqliteConnection file)
{
    /// <summary>Those of the present turn, with what is kept of them.</summary>
    Dictionary<Company, string>? known;

    public IEnumerable<Company> All => Known.Keys;

    Dictionary<Company, string> Known => known ??= Read();

    public void Add(Company company)
    {
        company.Id = (long)file.Ask("INSERT INTO company (state) VALUES ('{}') RETURNING id")!;
        Known.Add(company, "");
    }

    public void Remove(Company company)
    {
        Known.Remove(company);
        file.Run("DELETE FROM company WHERE id = $id", ("id", company.Id));
    }

    /// <returns>Whether anything has changed.</returns>
    public bool Keep()
    {
        bool isChanged = false;
        foreach (var (company, before) in known ?? [])
        {
            string state = JsonSerializer.Serialize(company);
            if (state == before) continue;
            file.Run("UPDATE company SET state = $state WHERE id = $id", ("id", company.Id), ("state", state));
            isChanged = true;
        }
        return isChanged;
    }

    public void Forget() => known = null;

    Dictionary<Company, string> Read()
    {
        using var command = file.Command("SELECT state FROM company ORDER BY id");
        using var rows = command.ExecuteReader();
        var all = new Dictionary<Company, string>();
        while (rows.Read()) all.Add(JsonSerializer.Deserialize<Company>(rows.GetString(0))!, rows.GetString(0));
        return all;
    }
}
