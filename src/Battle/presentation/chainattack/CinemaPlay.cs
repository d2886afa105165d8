namespace Fablemarch.Battle;

/// <summary>
/// Shows an ending as a film, in real time, while the battle all but stands still. Its actors are doubles in the same dress:
/// whatever happens to them, nobody in the battle has moved.
/// </summary>
public sealed class CinemaPlay : Component
{
    /// <summary>Who is so small that nobody would see him is shown twice as large.</summary>
    const int MouseKing = 9004;

    readonly List<SceneObject> doubles = [];
    ChainAttackFilm? film;
    double end;

    /// <summary>The short form shows the first on the victim as it begins, the second as it ends.</summary>
    public SceneObject[] effList { get; set; } = [];

    /// <summary>What still comes over the victim when time runs again, each named after the hero who ended the story.</summary>
    public SceneObject[] Own { get; set; } = [];

    /// <summary>Whatever has become of the film: a battle never waits for it in vain.</summary>
    public bool IsEnd => Clock.RealNow >= end;

    /// <summary>From the blow of the last page on.</summary>
    public bool IsFalling => Clock.RealNow >= end - ChainAttackFilm.LastFall;

    /// <summary>Lays the film in, so that its first picture does not wait for it.</summary>
    public void Prepare()
    {
        if (film != null || !Loop.View.HasWindow) return;
        var copy = Resources.Load<SceneObject>("templates/battle/film/ending")!.Copy(Object);
        Film(copy);
        copy.Part("Screen").SetLayerBelow(Loop.Layers.Add(nameof(EffectLayerManager.LAYER.chain_attack_effect)));
        copy.GetBelow<Camera>(hiddenToo: true)!.Layers = Loop.Layers.Mask(nameof(EffectLayerManager.LAYER.chain_attack));
        film = copy.Get<ChainAttackFilm>();
    }

    /// <summary>While a loading screen is up: the film, and its heroes as finely as it shows them.</summary>
    public void Prewarm(IEnumerable<SceneObject?> heroes)
    {
        Prepare();
        if (film == null) return;
        foreach (var hero in heroes)
            if (hero != null) Resources.Load<SceneObject>($"{PlacementManager.getTemplateName(hero.Get<StageUnitStatus>()!.GetHeroData())}_ui");
    }

    /// <param name="heroes">One to three, with what each has done to the target.</param>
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

    /// <summary>So close, only the fine figure will do.</summary>
    Figure Double(SceneObject unit)
    {
        var body = PlacementManager.Double(unit.Get<StageUnitStatus>()!.GetHeroData(), film!.Object);
        doubles.Add(body);
        Film(body);
        return body.Get<Figure>()!;
    }

    /// <summary>Only the film's own camera sees it, and it lives in real time.</summary>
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
