/*
 * Opens the map maker on the map in the settings, or on 1-1 when that cannot be read, and then
 * follows the given taps.
 */
namespace Fablemarch.Lobby;

public sealed class MapmakerExhibit : Exhibit
{
    MapToolManager? manager;

    public override string About => "lay out a battle: map=3-2, tap=Tabs/Marks,640x300";

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        manager = Resources.Load<SceneObject>("tools/mapmaker")!.Copy().Get<MapToolManager>()!;
        if (!manager.LoadJsonfile(settings.Text("map", "1-1"))) manager.LoadJsonfile("1-1");
        Workshop.Of(loop).Welcome();
        Taps.Follow(loop, settings, pause: 0.2f);
    }

    public override bool KeepsBack()
    {
        // Going back first cancels something within the tool. Only when there was nothing to
        // cancel does the tool end, and EndTool asks about unsaved work.
        if (manager!.Cancel()) return true;
        manager.EndTool();
        return true;
    }
}
