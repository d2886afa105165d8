using System.Text.Json;
using BATTLE_TYPE = Fablemarch.Tools.MapToolTileManager.BATTLE_TYPE;

namespace Fablemarch.Tools;

/// <summary>The map that is open in the map tool, with its undo history.</summary>
public sealed class MapDocument
{
    readonly Stack<string> done = new(), undone = new();
    string kept, about = "";

    MapDocument(string name, MapJsonManager.SaveFileClass map)
    {
        (Name, Map) = (name, map);
        kept = Text;
    }

    public string Name { get; private set; }

    public MapJsonManager.SaveFileClass Map { get; private set; }

    public BATTLE_TYPE Kind => MapName.KindOf(Name);

    /// <summary>Whether the map has unsaved changes.</summary>
    public bool IsChanged => Text != kept;

    internal bool CanUndo => done.Count > 0;

    internal bool CanRedo => undone.Count > 0;

    /// <summary>Content of the map's file, in one line.</summary>
    public string Text
    {
        get
        {
            if (Kind != BATTLE_TYPE.FORMATION) return JsonSerializer.Serialize(Map);
            var grid = new MapGrid(Kind, Map.S.SS);
            List<int> cells = [.. Map.P.Select(unit => grid.CellAt(unit.PX, unit.PZ)).Order()];
            return JsonSerializer.Serialize(new MapJsonManager.FormationClass { posArray = cells });
        }
    }

    public static MapDocument New(string name, int first, int last)
    {
        var sheet = new MapDocument(name, new() { S = new() { WC = last - first + 1, S = 1, SS = first, ES = last } });
        sheet.kept = ""; // The new map hasn't been saved yet.
        return sheet;
    }

    /// <summary>Reads a map from the text of its file.</summary>
    /// <returns>Null if the text is no map.</returns>
    public static MapDocument? Read(string name, string text)
    {
        bool isFormation = MapName.KindOf(name) == BATTLE_TYPE.FORMATION;
        try
        {
            using (var file = JsonDocument.Parse(text))
                if (file.RootElement.ValueKind != JsonValueKind.Object
                    || !file.RootElement.TryGetProperty(isFormation ? "posArray" : "P", out _)
                    || !isFormation && !file.RootElement.TryGetProperty("S", out _))
                {
                    return null;
                }
            if (isFormation) return new(name, MapOf(JsonSerializer.Deserialize<MapJsonManager.FormationClass>(text)!));
            var map = JsonSerializer.Deserialize<MapJsonManager.SaveFileClass>(text)!;
            return map is { S: not null, P: not null, A: not null, RL: not null, SL: not null, IL: not null }
                && !map.P.Contains(null!) ? new(name, map) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Runs a change to the map and records it for undo.</summary>
    /// <param name="same">Name of a movement. Changes that follow each other with the same name are undone in one
    /// step.</param>
    public void Change(Action change, string same = "")
    {
        string before = Text;
        change();
        if (Text == before) return;
        if (same == "" || same != about) done.Push(before);
        about = same;
        undone.Clear();
    }

    public bool Undo() => Step(done, undone);

    public bool Redo() => Step(undone, done);

    /// <summary>Marks the map as saved under a name.</summary>
    public void Kept(string name)
    {
        Name = name;
        (kept, about) = (Text, "");
    }

    bool Step(Stack<string> from, Stack<string> to)
    {
        if (!from.TryPop(out string? text)) return false;
        to.Push(Text);
        Map = Read(Name, text)!.Map;
        about = "";
        return true;
    }

    /// <summary>Converts a formation (positions of a lineup) to a map, with the same hero at each position.</summary>
    static MapJsonManager.SaveFileClass MapOf(MapJsonManager.FormationClass formation)
    {
        var grid = new MapGrid(BATTLE_TYPE.FORMATION);
        return new()
        {
            S = new() { SS = 1, ES = 1 },
            P = [.. from cell in formation.posArray ?? []
                let at = grid.PlaceOf(cell)
                select new PlacementUnitData { ID = 1, S = 1, PX = at.X, PZ = at.Y, RY = 90 }],
        };
    }
}
