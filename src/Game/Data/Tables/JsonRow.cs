using System.Text.Json;

namespace Fablemarch.Game;

/// <summary>Row of a table that is stored as a JSON array. A missing member is read as 0 or an empty text.</summary>
/// <remarks>PERF: the first use of the serializer takes longer than loading all tables.</remarks>
readonly struct JsonRow(JsonElement record)
{
    public int Int(string member) => record.TryGetProperty(member, out var value) ? value.GetInt32() : 0;

    public float Float(string member) => record.TryGetProperty(member, out var value) ? value.GetSingle() : 0;

    public string Text(string member) => record.TryGetProperty(member, out var value) ? value.GetString() ?? "" : "";

    public Vector3 Vector(string x, string y, string z) => new(Float(x), Float(y), Float(z));
}
