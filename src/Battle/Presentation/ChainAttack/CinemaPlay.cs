namespace Fablemarch.Battle;

/// <summary>
/// Plays the film of a chain attack in real time while the battle is slowed down. The film uses copies of the units'
/// figures.
/// </summary>
public sealed class CinemaPlay : Component
{
    /// <summary>Unit ID of a small boss, which the film shows at twice its size.</summary>
    public const int MouseKingId = 9004;

    readonly List<SceneObject> doubles = [];
    ChainAttackFilm? film;
    double end;

    /// <summary>
    /// Effects at the target of a chain attack that is shown without film: the first at its start, the second at its
    /// end.
    /// </summary>
    public SceneObject[] effList { get; set; } = [];

    /// <summary>
    /// Effects for single heroes. After a chain attack, the one with the name of the last attacker's figure is shown at
    /// the target.
    /// </summary>
    public SceneObject[] Own { get; set; } = [];

    /// <summary>
    /// Whether the film's time is over. Depends only on the clock, so that an error in the film can't stop the battle.
    /// </summary>
    public bool IsEnd => Clock.RealNow >= end;

    /// <summary>Whether the final hit of the film has happened.</summary>
    public bool IsFalling => Clock.RealNow >= end - ChainAttackFilm.LastFall;

    /// <summary>Creates the film's objects in advance, so that the film starts without delay.</summary>
    public void Prepare()
    {
        if (film != null || !Loop.View.HasWindow) return;
        var copy = Resources.Load<SceneObject>("templates/battle/film/ending")!.Copy(Object);
        Film(copy);
        copy.Part("Screen").SetLayerBelow(Loop.Layers.Add(nameof(EffectLayerManager.LAYER.chain_attack_effect)));
        copy.GetBelow<Camera>(hiddenToo: true)!.Layers =
            Loop.Layers.Mask(nameof(EffectLayerManager.LAYER.chain_attack));
        film = copy.Get<ChainAttackFilm>();
    }

    /// <summary>Creates the film's objects and the detailed figures of the heroes during loading.</summary>
    public void Prewarm(IEnumerable<SceneObject?> heroes)
    {
        Prepare();
        if (film == null) return;
        foreach (var hero in heroes)
        {
            if (hero == null) continue;
            string template = PlacementManager.getTemplateName(hero.Get<StageUnitStatus>()!.GetHeroData());
            Resources.Load<SceneObject>($"{template}_ui");
        }
    }

    /// <summary>Starts the film of a chain attack.</summary>
    /// <param name="heroes">One to three heroes, with their damage to the target.</param>
    public void Play(IReadOnlyList<(SceneObject Unit, int Damage)> heroes, SceneObject target)
    {
        end = Clock.RealNow + ChainAttackFilm.LengthFor(heroes.Count);
        Prepare();
        if (film == null) return;
        var parts = heroes.Select(hero => PartOf(hero.Unit, hero.Damage)).ToList();
        var foe = Double(target);
        if (target.Get<StageUnitStatus>()!.getUnit().id == MouseKingId) foe.Object.Transform.LocalScale = new(2);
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

    /// <summary>Stops the film while the player is asked whether to leave the battle.</summary>
    protected override void OnFrame()
    {
        bool isAsked = BattleContext.IsOpen && BattleContext.Display?.IsAskingToLeave == true;
        if (isAsked) end += Clock.RealDelta;
        if (film != null) film.IsStopped = isAsked;
    }

    ChainAttackFilm.Part PartOf(SceneObject unit, int damage)
    {
        var hero = unit.Get<StageUnitStatus>()!.GetHeroData();
        return ChainAttackFilm.PartOf(hero, Double(unit), damage);
    }

    /// <summary>Creates a copy of a unit's figure with all details for close-ups.</summary>
    Figure Double(SceneObject unit)
    {
        var body = PlacementManager.Double(unit.Get<StageUnitStatus>()!.GetHeroData(), film!.Object);
        doubles.Add(body);
        Film(body);
        return body.Get<Figure>()!;
    }

    /// <summary>
    /// Moves an object to the render layer of the film's camera, and lets its animations run in real time.
    /// </summary>
    static void Film(SceneObject thing)
    {
        thing.SetLayerBelow(thing.Loop.Layers.Add(nameof(EffectLayerManager.LAYER.chain_attack)));
        SetRealTime(thing, true);
    }

    /// <summary>Lets the animations and effects of an object run in real time, or in game time.</summary>
    internal static void SetRealTime(SceneObject thing, bool isReal)
    {
        using var players = thing.Loop.RentList<ClipPlayer>();
        using var effects = thing.Loop.RentList<Effect>();
        thing.CollectBelow(players, hiddenToo: true);
        thing.CollectBelow(effects, hiddenToo: true);
        foreach (var player in players) player.Real = isReal;
        foreach (var effect in effects) effect.Real = isReal;
    }
}
