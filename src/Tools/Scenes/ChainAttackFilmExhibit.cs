/*
 * Plays the closing film of a chain attack without any battle: Open builds one part per hero from
 * a figure and a number, adds the foe's figure, and hands them to the film's Play.
 */
namespace Fablemarch.Tools;

public sealed class ChainAttackFilmExhibit : Exhibit
{
    public override string About => "the film of a chain attack with one to three heroes: heroes=1,3,22 target=ID";

    public override float Moment => 12.8f;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        int[] heroes = settings.Units("heroes", "1,3,22");
        var film = loop.Assets.Load<SceneObject>("templates/battle/film/ending")!.Copy();
        // Takes at most three heroes; their last arguments are 18,640, 25,950 and 33,260.
        var parts = heroes.Take(3).Select((id, i) =>
        {
            var hero = new HeroData(id, 40, 20);
            return ChainAttackFilm.PartOf(hero, Stand(loop, hero.UNIT_SCRIPT.template), 18_640 + 7_310 * i);
        }).ToList();
        var target = StageUnitScript.GET(settings.Unit("target", 2004))!;
        var foe = Stand(loop, target.template);
        if (target.id == CinemaPlay.MouseKingId) foe.Transform.LocalScale = new(2);
        // The message key ends in the last id of the setting, so 1,3,22 shows ENDING_22.
        film.Get<ChainAttackFilm>()!.Play(parts, foe.Object, Lang.MSG($"ENDING_{heroes[^1]}"));
    }

    /// <summary>Creates a figure with the detailed model of a unit, because the camera is very close.</summary>
    static Figure Stand(Loop loop, string template)
    {
        // The figure is created inactive and is still so when it is returned.
        var figure = new SceneObject(template) { Active = false }.Add<Figure>();
        figure.Model = loop.Assets.Load<Model>($"{template}/near");
        figure.Object.Add<ClipPlayer>();
        return figure;
    }
}
