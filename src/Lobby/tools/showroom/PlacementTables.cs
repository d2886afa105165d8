using System.Text.Json;

namespace Fablemarch.Lobby;

/// <summary>The two tables that say how weapons lie in a hand and where they glow. Only what was changed by
/// hand is kept: all others go on getting theirs from the build.</summary>
public static class PlacementTables
{
    const string Folder = "tables";

    public static bool Save(Workshop workshop, ItemTransfromScript record) => Save(workshop, "item_transfrom", record, static one => one.hero_id);

    public static bool Save(Workshop workshop, ItemEffectTransfromScript record) =>
        Save(workshop, "item_effect_transfrom", record, static one => (one.item_id, one.skin_id));

    static bool Save<T, TKey>(Workshop workshop, string table, T record, Func<T, TKey> keyOf)
    {
        List<T> records = [];
        if (workshop.IsMade(Folder, table))
            try
            {
                records = JsonSerializer.Deserialize<List<T>>(workshop.Read(Folder, table) ?? "")!;
            }
            catch (JsonException)
            {
                Workshop.Tell("MAKING_NOT_READ"); // Writing would lose what somebody may still mend.
                return false;
            }
        records.RemoveAll(one => Equals(keyOf(one), keyOf(record)));
        records.Add(record);
        return workshop.Write(Folder, table, JsonSerializer.Serialize(records.OrderBy(keyOf)));
    }
}
