/*
 * Shows one sheet that loads, saves or begins a map; Wants decides which parts appear and what the
 * entered name does. Open copies the sheet and gives it the manager and the purpose before it
 * calls Fill, which reads both. ConfirmName checks the name and passes it to the manager, asking
 * first where work could be lost. Finish closes the sheet only on success, so after a failed load
 * another name can be tried.
 */
namespace Fablemarch.Lobby;

/// <summary>The sheet with all maps: to open one, to keep the one on the table, or to begin anew.</summary>
public sealed class MapFiles : Screen
{
    public enum Wants { Load, Save, New }

    MapToolManager manager = null!;
    Wants wants;
    /// <summary>
    /// The dials set the two ends independently, so first may stand above last until Begin sorts
    /// them.
    /// </summary>
    int first = 1, last = TaleField.Sections;

    public required ScrollList FileList { get; set; }
    public required SceneObject NewSheet { get; set; }
    public required DialPanel NewDials { get; set; }
    public required TextInput FileName { get; set; }
    public required Label Ribbon { get; set; }
    public required SceneObject Confirm { get; set; }

    public static void Open(MapToolManager manager, Wants wants)
    {
        var sheet = Resources.Load<SceneObject>("tools/files")!.Copy().Get<MapFiles>()!;
        (sheet.manager, sheet.wants) = (manager, wants);
        sheet.Object.Add<Popup>().CloseAction = sheet.Close;
        sheet.Fill();
    }

    public void Leave() => Close();

    /// <summary>Does what the sheet is for with the name that stands there.</summary>
    public void ConfirmName()
    {
        string name = FileName.Text.Trim();
        // The branches run from the strictest case down: a bad name stops here, whatever the sheet
        // is for. What is left after Load and New is saving, which goes through at once for the
        // map's own name or a free one and asks before it overwrites another map.
        if (!Workshop.IsName(name)) Workshop.Tell("MAKING_NAME_WRONG");
        else if (wants == Wants.Load) manager.IfNothingIsLost(() => Finish(manager.LoadJsonfile(name)));
        else if (wants == Wants.New) manager.IfNothingIsLost(() => Finish(Begin(name)));
        else if (name == manager.Sheet.Name || !Workshop.Of(Loop).Names("map").Contains(name)) Finish(manager.SaveFile(name));
        else
            PopupMessage.QUESTION(null, Lang.MSG("MAKING"), Lang.FILLED("MAKING_OVERWRITE", name), "", modal: true, () => Finish(manager.SaveFile(name)), null);
    }

    void Finish(bool isDone)
    {
        if (isDone) Close();
    }

    bool Begin(string name)
    {
        // Dials left at 5 and 2 still give a map from 2 to 5.
        manager.OkCreateNewStage(name, Math.Min(first, last), Math.Max(first, last));
        return true;
    }

    void Fill()
    {
        Ribbon.Key = $"MAKING_FILES_{wants}";
        Confirm.Part<Label>("Label").Key = $"MAKING_DO_{wants}";
        FileName.Text = wants == Wants.New ? "" : manager.Sheet.Name;
        FileName.Entered = ConfirmName;
        (FileList.Object.Active, NewSheet.Active) = (wants != Wants.New, wants == Wants.New);
        if (wants == Wants.New)
        {
            NewDials.Show(
            [
                new("MAKING_FIRST", () => first, now => first = (int)now) { From = 1, To = TaleField.Sections },
                new("MAKING_LAST", () => last, now => last = (int)now) { From = 1, To = TaleField.Sections },
            ]);
            return;
        }
        var workshop = Workshop.Of(Loop);
        // Names that begin with a digit go by their tale, the others follow under int.MaxValue.
        // Within a tale the shorter name goes first, so 1-2 stands before 1-10. The look at
        // name[0] needs names that are not empty.
        string[] names = [.. workshop.Names("map").OrderBy(name => char.IsDigit(name[0]) ? MapName.TaleOf(name) : int.MaxValue).ThenBy(name => name.Length)
            .ThenBy(name => name, StringComparer.Ordinal)];
        FileList.Show(names, (row, name) =>
        {
            row.Part<Label>("Name").Text = name;
            row.Part<Label>("About").Text = char.IsDigit(name[0]) ? StageDataScript.GET(MapName.TaleOf(name))?.Name ?? "" : "";
            row.Part("Made").Active = workshop.IsMade("map", name);
            row.Get<Button>()!.Tapped = () =>
            {
                FileName.Text = name;
                // When loading, the tap is enough; when saving, it only fills in the name, which
                // still has to be confirmed.
                if (wants == Wants.Load) ConfirmName();
            };
        });
        // A map that is not in the list gives -1, which Max turns into the first row.
        FileList.ScrollTo(Math.Max(0, Array.IndexOf(names, manager.Sheet.Name)));
    }
}
