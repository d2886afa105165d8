/*
 * Plays the film of an ending for chosen heroes and one foe. Open reads the ids, lets PartOf
 * gather figure, weapon, names, face and deed for at most three of them, and hands these parts to
 * the film together with the foe.
 */
using System.Globalization;
using System.Text.Json;

namespace Fablemarch.Lobby;

public sealed class EndingExhibit : Exhibit
{
    const int MouseKing = 9004; // He is so small that the film doubles him.

    public override string About => "the film of an ending, with one to three heroes: heroes=1,3,22 target=ID";

    public override float Moment => 12.8f;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        int[] heroes = [.. settings.Text("heroes", "1,3,22").Split(',').Select(id => int.Parse(id, CultureInfo.InvariantCulture))];
        var film = loop.Assets.Load<SceneObject>("templates/battle/film/ending")!.Copy();
        // The damage is invented and rises with the place in the list: 18640, 25950 and 33260.
        var parts = heroes.Take(3).Select((id, i) => PartOf(loop, new HeroData(id, 40, 20), 18_640 + 7_310 * i)).ToList();
        var target = StageUnitScript.GET((int)settings.Number("target", 2004))!;
        var foe = Stand(loop, target.template);
        if (target.id == MouseKing) foe.Transform.LocalScale = new(2);
        // The last id chooses the closing words: heroes=1,3,22 asks for ENDING_22.
        film.Get<Ending>()!.Play(parts, foe.Object, Lang.MSG($"ENDING_{heroes[^1]}"));
    }

    static Ending.Part PartOf(Loop loop, HeroData hero, int damage)
    {
        var unit = hero.UNIT_SCRIPT;
        return new(Stand(loop, unit.template), WeaponOf(loop, unit.template), unit.race, unit.name, hero.GetPassiveSkill().SkillName, HeroFace.GET_FACE_SPRITE(hero.GetFace()), DeedOf(hero.GetChainSkill()), damage);
    }

    /// <summary>
    /// Buff1 goes before Buff2; a chain skill with neither is described by its damage alone.
    /// </summary>
    static string DeedOf(HeroSkill skill) => (skill.Buff1 ?? skill.Buff2) is { } buff ? buff.BuffToString() : Lang.MSG("ChainAttackDamage");

    /// <summary>So close, only the fine figure will do.</summary>
    static Figure Stand(Loop loop, string template)
    {
        // The object is inactive from the start, before it has its model and clip player.
        var figure = new SceneObject(template) { Active = false }.Add<Figure>();
        figure.Model = loop.Assets.Load<Model>($"{template}/near");
        figure.Object.Add<ClipPlayer>();
        return figure;
    }

    static string WeaponOf(Loop loop, string template)
    {
        // By default the parser refuses comments and trailing commas, so a figure's file that has
        // them can only be read with these options. A figure without a weapon entry gives an empty
        // name.
        using var figure = JsonDocument.Parse(loop.Assets.Text($"figures/{template}.json")!, new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        return figure.RootElement.TryGetProperty("weapon", out var weapon) ? weapon.GetString()! : "";
    }
}
