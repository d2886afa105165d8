using System.Text;
using System.Text.Json;
using Fablemarch.Content.Maps;
using Fablemarch.Content.Sources;

namespace Fablemarch.Content.Made;

/// <summary>
/// Files that were made by hand with the developer tools, in the folder "made". They replace what is built from the
/// sources. A file that a battle couldn't use is left out and reported: the game stays as it was, and can be opened to
/// repair the file.
/// </summary>
public sealed class MadeFiles(string place, World world)
{
    public const string Folder = "made";

    readonly List<string> leftOut = [];

    /// <summary>Files that were left out, with the reason.</summary>
    public IReadOnlyList<string> LeftOut => leftOut;

    /// <summary>The built maps, replaced or extended by those made by hand.</summary>
    /// <param name="hasCamera">Whether there is a camera preset of that number.</param>
    internal IEnumerable<(string Name, MapFile Map, Node Source)> Maps(
        IReadOnlyList<(string Name, MapFile Map, Node Source)> built, Func<int, bool> hasCamera)
    {
        var made = Names("map").Where(name => !name.StartsWith("formation", StringComparison.Ordinal)).ToHashSet();
        foreach (var one in built)
            yield return made.Remove(one.Name) && Map(one.Name, one.Source, hasCamera) is { } map
                ? one with { Map = map }
                : one;
        foreach (string name in made.Order(StringComparer.Ordinal))
            if (Map(name, Place("map", name), hasCamera) is { } map) yield return (name, map, Place("map", name));
    }

    internal IEnumerable<(string Name, CameraPreset Preset)> Cameras()
    {
        foreach (string name in Names("camera"))
            if (Read<CameraPreset>("camera", name) is { } preset)
            {
                if (preset is { DefaultCameraFOV: > 0, MinCameraFOV: > 0, MaxCameraFOV: > 0 })
                    yield return (name, preset);
                else LeaveOut("camera", name, "the camera has no picture");
            }
    }

    /// <summary>The records of a table that were changed by hand, as JSON.</summary>
    internal IReadOnlyDictionary<T, string> Records<T>(string table, Func<JsonElement, T?> key) where T : struct
    {
        var found = new Dictionary<T, string>();
        if (!File.Exists(PathOf("tables", table))) return found;
        try
        {
            using var text = JsonDocument.Parse(File.ReadAllText(PathOf("tables", table)));
            foreach (var record in text.RootElement.EnumerateArray())
                if (record.EnumerateObject().All(HoldsItsKind) && key(record) is { } about)
                    found[about] = record.GetRawText();
                else
                    LeaveOut("tables", table,
                        $"this record has an unknown member, or lacks what it belongs to: {record.GetRawText()}");
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException or KeyNotFoundException
            or FormatException)
        {
            LeaveOut("tables", table, $"cannot be read: {fault.Message}");
            found.Clear();
        }
        return found;
    }

    /// <summary>
    /// Members whose name ends in "name" are texts or null, all others are numbers. The game reads a table completely
    /// or not at all.
    /// </summary>
    static bool HoldsItsKind(JsonProperty member) =>
        member.Name.EndsWith("name", StringComparison.Ordinal)
            ? member.Value.ValueKind is JsonValueKind.String or JsonValueKind.Null
            : member.Value.ValueKind == JsonValueKind.Number;

    MapFile? Map(string name, Node source, Func<int, bool> hasCamera)
    {
        if (Read<MapFile>("map", name) is not { } map) return null;
        if (map is not { S: not null, P: not null, A: not null, RL: not null, SL: not null, IL: not null }
            || map.P.Contains(null!))
        {
            LeaveOut("map", name, "this file isn't a map");
            return null;
        }
        var (place, faults) = (Place("map", name), new Faults());
        map = map with { P = [.. map.P.Select(unit => unit with { Who = place, Where = place })] };
        MapChecks.Check(name, map, source, world, faults);
        if (!hasCamera(map.S.CT)) faults.Add(place, $"there is no camera {map.S.CT}");
        leftOut.AddRange(faults.All);
        return faults.All.Count == 0 ? map : null;
    }

    T? Read<T>(string folder, string name) where T : class
    {
        try
        {
            return JsonSerializer.Deserialize<T>(File.ReadAllText(PathOf(folder, name), Encoding.UTF8))
                ?? throw new JsonException("the file is empty");
        }
        catch (JsonException fault)
        {
            LeaveOut(folder, name, $"cannot be read: {fault.Message}");
            return null;
        }
    }

    void LeaveOut(string folder, string name, string why) => leftOut.Add($"{Place(folder, name).Place}: {why}");

    static Node Place(string folder, string name) => new(NodeKind.None, "", $"{Folder}/{folder}/{name}.json", 1);

    string PathOf(string folder, string name) => Path.Combine(place, folder, name + ".json");

    IEnumerable<string> Names(string folder)
    {
        string path = Path.Combine(place, folder);
        return Directory.Exists(path)
            ? Directory.GetFiles(path, "*.json").Select(file => Path.GetFileNameWithoutExtension(file))
                .Order(StringComparer.Ordinal)
            : [];
    }
}
