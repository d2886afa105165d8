/*
 * Copies the roulette template below a canvas of its own and gives its RouletteText the number,
 * 20931 if num is not set.
 */
namespace Fablemarch.Tools;

public sealed class RouletteExhibit : Exhibit
{
    public override string About => "a number whose digits roll: num=20931";

    public override void Open(Loop loop, Settings settings)
    {
        var screen = new SceneObject("Roulette").Add<Canvas>().Object;
        loop.Assets.Load<SceneObject>("templates/lobby/event/roulette")!.Copy(screen).Get<RouletteText>()!.SetText(
            (int)settings.Number("num", 20931));
    }
}
