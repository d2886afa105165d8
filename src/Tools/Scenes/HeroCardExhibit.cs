namespace Fablemarch.Tools;

/// <summary>Development scene that shows the hero card, which other screens display beside their own content.</summary>
public sealed class HeroCardExhibit : Exhibit
{
    public override string About => "the card of a hero: hero=46, side=2";

    public override void Open(Loop loop, Settings settings)
    {
        ScreensExhibit.LoadSampleAccount();
        var card =
            Resources.Load<SceneObject>("templates/lobby/book/card")!.Copy(
                new SceneObject("Screen").Add<Canvas>().Object).Get<BookPanel>()!;
        card.SetData(settings.Unit("hero", 46));
        for (int side = 0; side < (int)settings.Number("side", 0); side++) card.OnClickInfoBox();
    }
}
