/*
 * Opens the map editor on a chosen map, and can move the pointer about by itself to keep the
 * editor busy.
 */
namespace Fablemarch.Tools;

public sealed class MapToolExhibit : Exhibit
{
    MapToolManager? manager;

    public override string About =>
        "the map editor: map=3-2, tap=Tabs/Marks,640x300, roam=yes (moves the pointer, for --measure)";

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        manager = Resources.Load<SceneObject>("tools/mapmaker")!.Copy().Get<MapToolManager>()!;
        // A map that can't be loaded is replaced by 1-1.
        if (!manager.LoadJsonfile(settings.Text("map", "1-1"))) manager.LoadJsonfile("1-1");
        if (settings.Text("roam") == "yes") manager.Every(1 / 30f, () => Roam(Interface.Get(loop)));
        ScriptedTaps.Follow(loop, settings, pause: 0.2f);
    }

    static void Roam(Interface ui)
    {
        float time = (float)ui.Clock.Now * 3;
        // Stays within 300 and 150 units of the middle; the unequal speeds vary the path.
        var fromMiddle = new Vector2(300 * MathF.Sin(time), 150 * MathF.Sin(time * 1.7f));
        ui.Pointer.Move(ui.Size / 2 + fromMiddle);
    }

    /// <summary>
    /// Back first cancels what is in progress and otherwise ends the tool. It returns true in both
    /// cases and needs the manager from Open.
    /// </summary>
    public override bool KeepsBack()
    {
        if (manager!.Cancel()) return true;
        manager.EndTool();
        return true;
    }
}
