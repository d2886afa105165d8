/*
 * Loads a page of small controls and gives the text ground and the progress bar their content. The
 * touch panel's two callbacks show a glow while the panel is pressed and hide it on release.
 */
namespace Fablemarch.Tools;

public sealed class WidgetsExhibit : Exhibit
{
    public override string About => "small controls and animations that belong to no screen";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        var page = loop.Assets.Load<SceneObject>("screens/tools/widgets")!.Copy();
        page.Part<BGforText>("Ground").SetText("The ground is as large as what is written on it.");
        page.Part<ProgressBar>("Progress").SetPercentage();
        var (touched, hint) = (page.Part<TouchPanel>("Touched"), page.Part("Touched/Glow"));
        (touched.TouchDown, touched.TouchUp) = (() => hint.Active = true, () => hint.Active = false);
    }
}
