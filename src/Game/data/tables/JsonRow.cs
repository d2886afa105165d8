using System.Text.Json;

namespace Fablemarch.Game;

/// <summary>A record of a table that is a JSON array. What it lacks is 0 or an empty text.</summary>
/// <remarks>The serializer would take longer to warm up than all tables together take to load.</remarks>
readonly struct JsonRow(JsonElement record)
{
    public int Int(string member) => record.TryGetProperty(member, out var value) ? value.GetInt32() : 0;

    public float Float(string member) => record.TryGetProperty(member, out var value) ? value.GetSingle() : 0;

    public string Text(string member) => record.TryGetProperty(member, out var value) ? value.GetString() ?? "" : "";

    public Vector3 Vector(string x, string y, string z) => new(Float(x), Float(y), Float(z));
}
