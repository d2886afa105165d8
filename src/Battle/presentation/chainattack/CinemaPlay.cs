namespace Fablemarch.Battle;

/// <summary>
/// Shows a chain attack as a film, in real time, while the battle is slowed down. The film uses copies of the figures, so that the units of the
/// battle stay as they are.
/// </summary>
public sealed class CinemaPlay : Component
{
    /// <summary>ID of a boss that is shown at twice its size, because it would be too small to see.</summary>
    const int MouseKing = 9004;

    readonly List<SceneObject> doubles = [];
    ChainAttackFilm? film;
    double end;

    /// <summary>Effects of the short form at the target: the first at its start, the second at its end.</summary>
    public SceneObject[] effList { get; set; } = [];

    /// <summary>Effects at the target after the film, each named after the figure of the finisher.</summary>
    public SceneObject[] Own { get; set; } = [];

    /// <summary>Whether the film's time is over. This depends on the clock only, so a battle never waits for a film that has failed.</summary>
    public bool IsEnd => Clock.RealNow >= end;

    /// <summary>Whether the hit of the last page has happened.</summary>
    public bool IsFalling => Clock.RealNow >= end - ChainAttackFilm.LastFall;

    /// <summary>Creates the film in advance, so that its first picture isn't late.</summary>
    public void Prepare()
    {
        if (film != null || !Loop.View.HasWindow) return;
        var copy = Resources.Load<SceneObject>("templates/battle/film/ending")!.Copy(Object);
        Film(copy);
        copy.Part("Screen").SetLayerBelow(Loop.Layers.Add(nameof(EffectLayerManager.LAYER.chain_attack_effect)));
        copy.GetBelow<Camera>(hiddenToo: true)!.Layers = Loop.Layers.Mask(nameof(EffectLayerManager.LAYER.chain_attack));
        film = copy.Get<ChainAttackFilm>();
    }

    /// <summary>Creates the film and the detailed figures of the heroes during loading.</summary>
    public void Prewarm(IEnumerable<SceneObject?> heroes)
    {
        Prepare();
        if (film == null) return;
        foreach (var hero in heroes)
            if (hero != null) Resources.Load<SceneObject>($"{PlacementManager.getTemplateName(hero.Get<StageUnitStatus>()!.GetHeroData())}_ui");
    }

    /// <param name="heroes">One to three heroes, with their damage to the target.</param>
    public void Play(IReadOnlyList<(SceneObject Unit, int Damage)> heroes, SceneObject target)
    {
        end = Clock.RealNow + ChainAttackFilm.LengthFor(heroes.Count);
        Prepare();
        if (film == null) return;
        var parts = heroes.Select(hero => PartOf(hero.Unit, hero.Damage)).ToList();
        var foe = Double(target);
        if (target.Get<StageUnitStatus>()!.getUnit().id == MouseKing) foe.Object.Transform.LocalScale = new(2);
        film.Play(parts, foe.Object, Lang.MSG($"ENDING_{heroes[^1].Unit.Get<StageUnitStatus>()!.getUnit().id}"));
    }

    public void ShowOwn(SceneObject finisher, SceneObject target)
    {
        string name = $"fx_ending_{finisher.Get<StageUnitStatus>()!.getUnit().template}";
        if (Array.Find(Own, effect => effect.Name == name) is { } own) StageActorFxEventManager.ShowHit(own, target);
    }

    public void StopPlay()
    {
        end = 0;
        foreach (var actor in doubles) actor.Destroy();
        doubles.Clear();
        if (film != null) film.Stop();
    }

    ChainAttackFilm.Part PartOf(SceneObject unit, int damage)
    {
        var hero = unit.Get<StageUnitStatus>()!.GetHeroData();
        return ChainAttackFilm.PartOf(hero, Double(unit), damage);
    }

    /// <summary>Copies the figure of a unit with all details, which are visible in a close-up.</summary>
    Figure Double(SceneObject unit)
    {
        var body = PlacementManager.Double(unit.Get<StageUnitStatus>()!.GetHeroData(), film!.Object);
        doubles.Add(body);
        Film(body);
        return body.Get<Figure>()!;
    }

    /// <summary>Moves an object to the layer of the film's camera, and lets it run in real time.</summary>
    static void Film(SceneObject thing)
    {
        thing.SetLayerBelow(thing.Loop.Layers.Add(nameof(EffectLayerManager.LAYER.chain_attack)));
        using var players = thing.Loop.RentList<ClipPlayer>();
        using var effects = thing.Loop.RentList<Effect>();
        thing.CollectBelow(players, hiddenToo: true);
        thing.CollectBelow(effects, hiddenToo: true);
        foreach (var player in players) player.Real = true;
        foreach (var effect in effects) effect.Real = true;
    }
}
