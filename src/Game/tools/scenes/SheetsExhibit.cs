/*
 * Opens a battle display and lays one chosen screen over it.
 */
namespace Fablemarch.Game;

public sealed class SheetsExhibit : Exhibit
{
    public override string About => "what opens over a battle: --set sheet=battle_hero, battle_settings, battle_windows or doze";

    public override float Moment => 3; // By then the display's own announcements are over.

    public override void Open(Loop loop, Settings settings)
    {
        new DisplayExhibit().Open(loop, settings);
        // The setting is part of the asset's path, so it must name an existing screen.
        loop.Assets.Load<SceneObject>("screens/" + settings.Text("sheet", "battle_hero"))!.Copy();
    }
}
