namespace Fablemarch.Game;

/// <summary>Base class of a stored set of ids for each kind of equipment.</summary>
abstract class RecordDataIds(RecordData.Kind kind, string path) : RecordData(kind, path)
{
    readonly List<int>[] ids = [.. Enum.GetValues<RecordManager.Kind>().Select(_ => new List<int>())];

    /// <summary>Adds an id to the set. Returns false if it was already contained.</summary>
    public bool Add(RecordManager.Kind kind, int id)
    {
        if (Of(kind).Contains(id)) return false;
        Of(kind).Add(id);
        return true;
    }

    public bool Remove(RecordManager.Kind kind, int id) => Of(kind).Remove(id);

    /// <summary>
    /// Whether the set contains an id. Ids of equipment that the player no longer owns are removed first.
    /// </summary>
    public bool Has(RecordManager.Kind kind, int id)
    {
        if (IsGone(kind, id)) Remove(kind, id);
        return Of(kind).Contains(id);
    }

    public override void dataLoading(string text) => AddStored(LocalJson.Read<int[]?[]>(text));

    protected List<int> Of(RecordManager.Kind kind) => ids[(int)kind];

    /// <summary>Removes the ids of equipment that the player no longer owns. Returns whether there were any.</summary>
    protected bool Clean(RecordManager.Kind kind) => Of(kind).RemoveAll(id => IsGone(kind, id)) > 0;

    protected void AddStored(int[]?[]? stored)
    {
        foreach (var (kind, more) in Enum.GetValues<RecordManager.Kind>().Zip(stored ?? []))
            foreach (int id in more ?? []) Add(kind, id);
    }

    protected override string Text() => LocalJson.Write(ids.Select(list => list.Count == 0 ? null : list));

    /// <summary>Whether the player no longer owns a thing.</summary>
    static bool IsGone(RecordManager.Kind kind, int id) => kind switch
    {
        RecordManager.Kind.Item => !UserData.Instance.GetItemCount(id, out _),
        RecordManager.Kind.Mod => !UserData.Instance.GetModCount(id, out _),
        _ => false,
    };
}
