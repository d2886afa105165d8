/*
 * Fills the loading page of a duel from a BattlePreview: both players' banners and hero faces, the
 * league sign and the scene between them. The public Show calls the private one once for each
 * side, then picks the scene's template by battle mode and leaves the captains to a callback that
 * receives the scene.
 */
namespace Fablemarch.Lobby;

/// <summary>Loading page of a battle between two players, with the banner and the heroes of each.</summary>
public sealed class DuelLoadingPage : BattleLoadingPage
{
    public required ScenePreview Place { get; set; }
    public required SceneObject LeftUserInfo { get; set; }
    public required SceneObject RightUserInfo { get; set; }
    public required Image IconLeague { get; set; }

    public override void Show(BattlePreview coming)
    {
        Show(LeftUserInfo, coming.Own);
        Show(RightUserInfo, coming.Other);
        IconLeague.Sprite = SignOf(coming.Mode);
        // The switch binds tighter than the plus, so it picks only the last part: FRIENDLY gives
        // "templates/gate/garden".
        Place.Template = "templates/gate/" + coming.Mode switch
        {
            GameMaster.SceneType.TOMBSTONE => "stones",
            GameMaster.SceneType.FRIENDLY => "garden",
            _ => "green",
        };
        Place.Preparing = place =>
        {
            if (coming.Own?.Captain is { } own) HeroFigureSetup.Show(place.Part("LeftCaptain"), own);
            if (coming.Other?.Captain is { } other) HeroFigureSetup.Show(place.Part("RightCaptain"), other);
        };
    }

    static void Show(SceneObject side, BattlePreview.Side? who)
    {
        // A side without a player is hidden, and its old contents stay untouched.
        side.Active = who != null;
        if (who == null) return;
        side.Part("Banner").GetOrAdd<UserBanner>().SetData(who.Banner);
        ShowFaces(side.Part("Heroes"), who.Heroes, static (place, hero) =>
        {
            // The race's number ends the sprite's name; a hero without a unit script gets the
            // number of RACE.ALL.
            place.Get<Image>()!.Sprite =
                Resources.Load<Sprite>($"cell/portrait_{(int)(StageUnitScript.GET(hero)?.race ?? Unit.RACE.ALL)}");
            place.Part<Image>("Face").Sprite = HeroFace.GET_FACE_SPRITE(hero);
        });
    }
}
