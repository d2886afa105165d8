namespace Fablemarch.Lobby;

// Where maps come from and go to.
public sealed partial class MapToolManager
{
    const string Folder = "map";

    public void CreateNewStage() => MapFiles.Open(this, MapFiles.Wants.New);

    public void OpenLoadFile() => MapFiles.Open(this, MapFiles.Wants.Load);

    public void OpenSaveFile() => MapFiles.Open(this, MapFiles.Wants.Save);

    /// <summary>Reads a map and lays it on the table. What lies there stays when there is no such map, or its file makes no sense.</summary>
    public bool LoadJsonfile(string name)
    {
        if (Workshop.Of(Loop).Read(Folder, name) is { } text && MapSheet.Read(name, text) is { } sheet)
        {
            status = $"MAKING_LOADED|{name}";
            Lay(sheet);
            return true;
        }
        Workshop.Tell("MAKING_NOT_READ");
        return false;
    }

    /// <summary>Begins a map of its own.</summary>
    public void OkCreateNewStage(string name, int first, int last) => Lay(MapSheet.New(name, first, last));

    /// <summary>Keeps the map under a name: the next build plays it.</summary>
    public bool SaveFile(string name)
    {
        if (!Workshop.Of(Loop).Write(Folder, name, Sheet.Text)) return false;
        Sheet.Kept(name);
        status = $"MAKING_SAVED|{name}";
        Refresh();
        return true;
    }

    /// <summary>Does it at once, or asks first when something on the table would be lost.</summary>
    public void IfNothingIsLost(Action then)
    {
        if (!Sheet.IsChanged) then();
        else PopupMessage.QUESTION(null, Lang.MSG("MAKING"), Lang.FILLED("MAKING_UNSAVED", Sheet.Name), "", modal: true, then, null);
    }

    public void EndTool() => IfNothingIsLost(() => Gallery.Start(Loop).Open());
}
