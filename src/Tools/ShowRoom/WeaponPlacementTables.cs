using System.Text.Json;

namespace Fablemarch.Tools;

/// <summary>
/// Saves manual changes to the two tables that define how weapons are held and where they glow. All other records come
/// from the build.
/// </summary>
public static class WeaponPlacementTables
{
    const string Folder = "tables";

    public static bool Save(EditorFiles files, ItemTransfromScript record) =>
        Save(files, "item_transfrom", record, static one => one.hero_id);

    public static bool Save(EditorFiles files, ItemEffectTransfromScript record) =>
        Save(files, "item_effect_transfrom", record, static one => (one.item_id, one.skin_id));

    static bool Save<T, TKey>(EditorFiles files, string table, T record, Func<T, TKey> keyOf)
    {
        List<T> records = [];
        if (files.IsMade(Folder, table))
            try
            {
                records = JsonSerializer.Deserialize<List<T>>(files.Read(Folder, table) ?? "")!;
            }
            catch (JsonException)
            {
                EditorFiles.Tell("MAKING_NOT_READ"); // Writing would destroy what somebody may still repair.
                return false;
            }
        records.RemoveAll(item => Equals(keyOf(item), keyOf(record)));
        records.Add(record);
        return files.Write(Folder, table, JsonSerializer.Serialize(records.OrderBy(keyOf)));
    }
}
