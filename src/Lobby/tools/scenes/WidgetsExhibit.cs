/*
 * Shows a copy of one page of small controls, giving each just enough text, value or reaction to
 * be looked at and tried.
 */
namespace Fablemarch.Lobby;

public sealed class WidgetsExhibit : Exhibit
{
    public override string About => "small controls and moving pictures that the game has, and no screen carries";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        var page = loop.Assets.Load<SceneObject>("screens/tools/widgets")!.Copy();
        page.Get<BGforText>("Ground")!.SetText("The ground is as large as what is written on it.");
        page.Get<ProgressBar>("Progress")!.SetPercentage();
        // Both handlers hold on to the glow found here: pressing the panel switches it on, and
        // letting go switches it off.
        var (touched, hint) = (page.Get<TouchPanel>("Touched")!, page.Find("Touched/Glow")!);
        (touched.TouchDown, touched.TouchUp) = (() => hint.Active = true, () => hint.Active = false);
    }
}
