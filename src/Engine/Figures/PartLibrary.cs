using System.Text.Json;

namespace Fablemarch.Engine;

/// <summary>
/// Colours and pieces of clothing that several figures use, read from all files of a folder. A name that occurs twice
/// is an error.
/// </summary>
sealed class PartLibrary
{
    readonly Dictionary<string, string> colors = [];
    readonly Dictionary<string, JsonElement> pieces = [];

    public PartLibrary(IFiles files, string folder)
    {
        foreach (string file in files.In(folder))
        {
            string path = $"{folder}/{file}";
            var all = ArtJson.Load(files, path)!.Value;
            foreach (var color in all.Get("colors")?.EnumerateObject() ?? default)
                Add(colors, color.Name, color.Value.GetString()!, path);
            foreach (var piece in all.Get("wear")?.EnumerateObject() ?? default)
                Add(pieces, piece.Name, piece.Value, path);
        }
    }

    public string? Color(string name) => colors.GetValueOrDefault(name);

    public JsonElement? Piece(string name) => pieces.TryGetValue(name, out var piece) ? piece : null;

    static void Add<T>(Dictionary<string, T> into, string name, T value, string path)
    {
        if (!into.TryAdd(name, value)) throw new FormatException($"{path}: another file has '{name}' already");
    }
}
