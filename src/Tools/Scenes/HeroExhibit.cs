/*
 * Builds the hero screen from invented server data. Open loads the sample account and copies the
 * screen, then Fill makes a HeroInfo for each unit of kind HERO, writes the settings into the
 * chosen one and hands the list to HeroData.INIT. The rest is delayed: the screen is initialised
 * after 0.1 seconds, and an effect picked by the show setting starts after 2 seconds. HeroData
 * must be filled first, because leafing looks up each hero there by ID.
 */
using Fablemarch.Rules;
using static Fablemarch.Tools.ScreensExhibit;

namespace Fablemarch.Tools;

/// <summary>
/// Development scene that shows the hero screen of a sample player who has all heroes and some mods. The server's data
/// is simulated.
/// </summary>
public sealed class HeroExhibit : Exhibit
{
    public override string About =>
        "the hero screen: hero=2 rank=38 tech=27 skin=6 dye=3, tap=Upgrade,RankUp, show=raised, won, lost or advice, leaf=0.3 (seconds until the next hero), errands=3 (finished missions about mods)";

    public override float Moment => 3;

    public override void Open(Loop loop, Settings settings)
    {
        LoadSampleAccount();
        Fill(loop, settings, Copy(loop, "heroes").Object.GetBelow<HeroBookView>()!);
    }

    /// <summary>Fills the screen with heroes. Other scenes use this, too.</summary>
    internal static void Fill(Loop loop, Settings settings, HeroBookView screen)
    {
        int shown = (int)settings.Number("hero", 2);
        var units = StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO);
        var heroes = units
            .Select(unit => new HeroInfo { id = unit.id, r = 10 + unit.id, t = 8 + unit.id, i = unit.default_item })
            .ToList();
        // An unknown ID ends in the exception from Refuse, which lists the valid ones, so hero is
        // never null below.
        var hero = heroes.Find(one => one.id == shown)
            ?? throw settings.Refuse("hero", $"it should be one of {string.Join(", ", heroes.Select(one => one.id))}");
        (hero.r, hero.t) = ((int)settings.Number("rank", 38), (int)settings.Number("tech", 27));
        hero.i = (int)settings.Number("item", hero.i);
        hero.skin = (int)settings.Number("skin");
        hero.spray = (short)settings.Number("dye");
        hero.m0 = 2;
        hero.m1 = 12;
        hero.m2 = 43;
        HeroData.INIT(heroes, new HeroWorkInfo());
        UserRecord.Instance.DazoMissionRewardId = (int)settings.Number("errands");
        // Only an account without mods gets these, so mods that a calling scene has already given
        // stay as they are.
        if (UserData.Instance.GetAllMods().Count == 0)
            foreach (int mod in (int[])[3, 13, 42, 43, 101]) UserData.Instance.IncMod(mod, 1);

        // Fill can run in a scene that already has popups; the check avoids a second set.
        if (UIPopupManager.GET_TRANSFORM() == null) Resources.Load<SceneObject>("lobby/ui/popups")!.Copy();
        screen.After(0.1f, () =>
        {
            screen.HeroList.UpdateHeroFace(); // The heroes have come after the list was made.
            screen.InitAction(HeroBookView.BuildInitData(shown, LineupManager.KIND.MAX, false));
        });
        ScriptedTaps.Follow(loop, settings, pause: 0.4f);
        // Leafing starts after the shown hero, and the remainder wraps it: with 10 heroes and the
        // last one shown, next is 10 and 10 % 10 selects index 0.
        int next = heroes.IndexOf(hero) + 1;
        if (settings.Number("leaf") is > 0 and var pause)
            screen.Every(pause,
                () => screen.HeroList.SelectHeroFromData(HeroData.GET(heroes[next++ % heroes.Count].id)), first: 1);
        if (settings.Text("show") is { Length: > 0 } moment) screen.After(2, () => Show(screen, moment));
    }

    static void Show(HeroBookView screen, string moment)
    {
        // Any text besides advice and raised plays the overclock message, and only won makes it a
        // success.
        if (moment == "advice") DazoRecommendPopup.SHOW_RECOMMEND(screen.LastUpdateHeroData!.ID);
        else if (moment == "raised") screen.Start(screen.HeroViewer.ShowUpgradeSucceed(null));
        else screen.Overclock.Start(screen.Overclock.Tell(screen.HeroViewer, ofRank: true, hasRisen: moment == "won"));
    }
}
