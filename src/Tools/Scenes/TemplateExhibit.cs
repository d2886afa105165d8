/*
 * Shows a single template chosen by name, GameEnd by default, and refuses a name that cannot be
 * loaded.
 */
namespace Fablemarch.Tools;

public sealed class TemplateExhibit : Exhibit
{
    public override string About => "any template by name: name=BattleManager";

    public override void Open(Loop loop, Settings settings)
    {
        string name = settings.Text("name", "GameEnd");
        var template = Resources.Load<SceneObject>(name)
            ?? throw settings.Refuse("name", "there is no such template");
        // A template with a Rect but no Canvas at its top needs a canvas as its parent to be
        // drawn.
        bool isPiece = template.Get<Rect>() != null && template.Get<Canvas>() == null;
        template.Copy(isPiece ? new SceneObject("Screen").Add<Canvas>().Object : null).Active = true;
    }
}
