/*
 * Opens the hero's screen with all heroes owned and then taps through it. Open makes the heroes,
 * changes the shown one by the settings and hands them to HeroData.INIT before it copies the
 * screen. The screen is set up after 0.1 seconds and the taps begin at 0.8, so that they find it
 * ready.
 */
using Fablemarch.Rules;
using static Fablemarch.Lobby.ScreensExhibit;

namespace Fablemarch.Lobby;

/// <summary>The hero's screen for somebody who has everybody.</summary>
public sealed class HeroExhibit : Exhibit
{
    public override string About => "the hero's screen: --set hero=2 --set rank=38 --set tech=27 --set skin=6 --set dye=3 --set tap=Upgrade,RankUp";

    public override float Moment => 3;

    public override void Open(Loop loop, Settings settings)
    {
        Furnish();
        int shown = (int)settings.Number("hero", 2);
        // Rank and tech follow the id, so that the heroes differ: id 5 has 15 and 13.
        var heroes = StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO).Select(unit => new HeroInfo { id = unit.id, r = 10 + unit.id, t = 8 + unit.id, i = unit.default_item }).ToList();
        var hero = heroes.Find(one => one.id == shown)!;
        (hero.r, hero.t) = ((int)settings.Number("rank", 38), (int)settings.Number("tech", 27));
        (hero.i, hero.skin, hero.spray) = ((int)settings.Number("item", hero.i), (int)settings.Number("skin"), (short)settings.Number("dye"));
        (hero.m0, hero.m1, hero.m2) = (2, 12, 43);
        HeroData.INIT(heroes, new HeroWorkInfo());
        var screen = Copy(loop, "heroes").Object.GetBelow<HeroBookView>()!;
        screen.After(0.1f, () => screen.InitAction(HeroBookView.BuildInitData(shown, LineupManager.KIND.MAX, false)));
        var taps = new Queue<string>(settings.Text("tap").Split(',', StringSplitOptions.RemoveEmptyEntries));
        // One tap is taken every 0.4 seconds; once the queue is empty the timer does nothing.
        screen.Every(0.4f, () => { if (taps.TryDequeue(out string? button)) Interface.Of(loop).Click(button); }, first: 0.8f);
    }
}
