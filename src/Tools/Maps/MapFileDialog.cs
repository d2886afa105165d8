/*
 * Loads, saves or begins a map under a name that is typed or picked from a list. Open copies the
 * dialog's prefab and sets the manager and the action before it calls Fill, because Fill reads
 * both to choose between the file list and the dials for a new map. Entering a name leads to
 * ConfirmName, which passes the work to the manager and its result to Finish.
 */
namespace Fablemarch.Tools;

/// <summary>The dialog with all maps. It opens one, saves the current one, or begins a new one.</summary>
public sealed class MapFileDialog : Screen
{
    /// <summary>
    /// The member names become part of the text keys in Fill, such as MAKING_FILES_Load, so
    /// renaming one also changes the keys that are looked up.
    /// </summary>
    public enum FileAction { Load, Save, New }

    MapToolManager manager = null!;
    FileAction action;
    int first = 1, last = StageField.Sections;

    public required ScrollList FileList { get; set; }
    public required SceneObject NewSheet { get; set; }
    public required ToolSettingPanel NewDials { get; set; }
    public required TextInput FileName { get; set; }
    public required Label Ribbon { get; set; }
    public required SceneObject Confirm { get; set; }

    public static void Open(MapToolManager manager, FileAction action)
    {
        var sheet = Resources.Load<SceneObject>("tools/files")!.Copy().Get<MapFileDialog>()!;
        (sheet.manager, sheet.action) = (manager, action);
        sheet.Object.Add<Popup>().CloseAction = sheet.Close;
        sheet.Fill();
    }

    public void Leave() => Close();

    /// <summary>Opens, saves or begins the map whose name was entered.</summary>
    public void ConfirmName()
    {
        string name = FileName.Text.Trim();
        // Saving asks first only if the name differs from the open map's and is already in the
        // list.
        if (!EditorFiles.IsName(name)) EditorFiles.Tell("MAKING_NAME_WRONG");
        else if (action == FileAction.Load) manager.IfNothingIsLost(() => Finish(manager.LoadJsonfile(name)));
        else if (action == FileAction.New) manager.IfNothingIsLost(() => Finish(Begin(name)));
        else if (name == manager.Sheet.Name || !EditorFiles.Of(Loop).Names("map").Contains(name))
            Finish(manager.SaveFile(name));
        else
            PopupMessage.QUESTION(null, Lang.MSG("MAKING"), Lang.Format("MAKING_OVERWRITE", name), "", modal: true,
                () => Finish(manager.SaveFile(name)), null);
    }

    void Finish(bool isDone)
    {
        // After a failed load or save the dialog stays open, so that another name can be tried.
        if (isDone) Close();
    }

    bool Begin(string name)
    {
        // The two dials don't limit each other, so their values are put in order here: first 5 and
        // last 2 begin a map with sections 2 to 5.
        manager.OkCreateNewStage(name, Math.Min(first, last), Math.Max(first, last));
        return true;
    }

    void Fill()
    {
        Ribbon.Key = $"MAKING_FILES_{action}";
        Confirm.Part<Label>("Label").Key = $"MAKING_DO_{action}";
        FileName.Text = action == FileAction.New ? "" : manager.Sheet.Name;
        FileName.Entered = ConfirmName;
        (FileList.Object.Active, NewSheet.Active) = (action != FileAction.New, action == FileAction.New);
        if (action == FileAction.New)
        {
            NewDials.Show(
            [
                new("MAKING_FIRST", () => first, now => first = (int)now) { From = 1, To = StageField.Sections },
                new("MAKING_LAST", () => last, now => last = (int)now) { From = 1, To = StageField.Sections },
            ]);
            return;
        }
        var files = EditorFiles.Of(Loop);
        // Stage maps come first by number, all others last. Length then puts 2-9 before 2-10,
        // which plain text order would reverse.
        static int PlaceOf(string name) => char.IsDigit(name[0]) ? MapName.StageOf(name) : int.MaxValue;
        string[] names = [.. files.Names("map").OrderBy(PlaceOf).ThenBy(name => name.Length)
            .ThenBy(name => name, StringComparer.Ordinal)];
        FileList.Show(names, (row, name) =>
        {
            row.Part<Label>("Name").Text = name;
            row.Part<Label>("About").Text = char.IsDigit(name[0])
                ? StageDataScript.GET(MapName.StageOf(name))?.Name ?? ""
                : "";
            row.Part("Made").Active = files.IsMade("map", name);
            // When saving, a tap only fills in the name, so a map isn't overwritten by choosing
            // its row.
            row.Get<Button>()!.Tapped = () =>
            {
                FileName.Text = name;
                if (action == FileAction.Load) ConfirmName();
            };
        });
        // IndexOf returns -1 if the open map isn't in the list, which then starts at row 0.
        FileList.ScrollTo(Math.Max(0, Array.IndexOf(names, manager.Sheet.Name)));
    }
}
