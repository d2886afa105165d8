using static Fablemarch.Lobby.ScreensExhibit;

namespace Fablemarch.Lobby;

/// <summary>Any hero as the screens show him: with his weapon, a costume and a dye.</summary>
public sealed class HeroExhibit : Exhibit
{
    public override string About => "a hero as screens show him: --set hero=2 --set skin=6 --set dye=3 --set screen=lineup";

    public override void Open(Loop loop, Settings settings)
    {
        Furnish();
        var viewer = Copy(loop, settings.Text("screen", "heroes")).Object.GetBelow<Hero3DViewer>()!;
        var hero = new HeroData((int)settings.Number("hero", 2), (int)settings.Number("rank", 38), (int)settings.Number("tech", 27));
        hero.ApplySkin((int)settings.Number("skin"));
        hero.ApplySpray((int)settings.Number("dye"));
        if (settings.Number("item") is > 0 and var item) hero.Item = ItemScript.GET((int)item);
        viewer.SetData(hero);
    }
}
