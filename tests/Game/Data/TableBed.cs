using System.Text;

namespace Fablemarch.Game.Tests;

/// <summary>Starts the game with some tables that the test defines.</summary>
public abstract class TableBed : GameBed
{
    readonly Dictionary<string, string> files = [];

    [SetUp]
    public void LayOver()
    {
        files.Clear();
        Loop.Assets.Files = new LayeredFiles(new OwnFiles(files), Loop.Assets.Files);
    }

    protected void SetTable(string table, params string[] rows) =>
        files[$"tables/{table}.csv"] = string.Join('\n', rows);

    protected void SetFile(string path, string text) => files[path] = text;

    /// <summary>A row in which all cells are 0 except for the given ones.</summary>
    protected static string Row(int cells, params (int Column, object Value)[] filled)
    {
        var row = Enumerable.Repeat<object>(0, cells).ToArray();
        foreach (var (column, value) in filled) row[column] = value;
        return FormattableString.Invariant(
            $"{string.Join(',', row.Select(cell => FormattableString.Invariant($"{cell}")))}");
    }

    /// <summary>Returns the faults since the last call and clears them.</summary>
    protected string TakeFaults()
    {
        string all = string.Join('\n', Faults.Select(fault => fault.Text));
        Faults.Clear();
        return all;
    }

    sealed class OwnFiles(Dictionary<string, string> texts) : IFiles
    {
        public Stream? Open(string path) =>
            texts.TryGetValue(path, out string? text) ? new MemoryStream(Encoding.UTF8.GetBytes(text)) : null;
    }
}
