namespace Fablemarch.Battle;

/// <summary>
/// Removes dead units: ends their effects, and fades them out. The bodies of bosses fold up like a page.
/// </summary>
sealed class CorpseRemoval
{
    /// <summary>
    /// Seconds after which a dead unit no longer belongs to its team. Ordinary units burn away during this time.
    /// </summary>
    const float RemovalTime = 1;

    /// <summary>Seconds in which a dead boss's paper figure folds up. Shorter than <see cref="RemovalTime"/>.</summary>
    const float FoldingTime = 0.4f;

    readonly StageAnimationHandler unit;
    readonly IEnumerable<Wait> removal, burning; // PERF: made in advance, so that deaths allocate nothing.
    bool hasVanished;

    /// <summary>Seconds since the unit has fallen.</summary>
    float lain;

    /// <summary>
    /// Whether the unit is a boss of any kind. Its paper figure folds up like a page. The figures of all other units
    /// burn away.
    /// </summary>
    public bool IsBoss => unit.script.kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS or Unit.KIND.SUPERMONSTER;

    /// <summary>Whether the unit lies on the ground after its fall.</summary>
    public bool HasFallen => lain > 0;

    static BattleEnding? Ending => BattleContext.Controller?.Ending;

    /// <summary>
    /// Whether the body stays on the field after its death, lying or folded up, for the picture of the victory.
    /// </summary>
    bool IsKept => Ending?.Boss == unit.Object || IsLesserBoss;

    /// <inheritdoc cref="BattleEnding.LesserBoss"/>
    bool IsLesserBoss => Ending is { LesserBoss: { } lesser } && lesser == unit.Object;

    /// <summary>
    /// Whether the body stays unfolded on the field: that of the last boss, also while the heroes fight its last
    /// monsters. Bosses of earlier waves are folded up until the heroes have won. The body is also folded up while the
    /// boss stands there again to speak.
    /// </summary>
    bool IsOnView => IsLesserBoss
        || Ending is { Phase: not EndingPhase.Speech } ending && ending.LastBoss == unit.Object;

    /// <summary>Whether a body that has folded up unfolds again. It waits until the heroes make room for it.</summary>
    bool IsToUnfold => IsKept && Ending!.Phase >= EndingPhase.Cheering;

    /// <summary>
    /// Whether this is the ally whose fall has lost the battle. The camera shows the body until the heroes sit up.
    /// </summary>
    bool IsMourned => unit.script.kind == Unit.KIND.NPC && unit.Loop.View.HasWindow
        && BattleContext.Controller is { isOver: true, IsDefeated: true, Ending.Phase: < EndingPhase.Gathering };

    /// <summary>
    /// Whether the results of a chain attack are visible. A boss that it has killed lies unfolded beneath them.
    /// </summary>
    bool IsInResults => IsKept && BattleEnding.IsBehindChainResults;

    public CorpseRemoval(StageAnimationHandler unit)
    {
        this.unit = unit;
        removal = Remove();
        burning = BurnAway();
    }

    /// <summary>Shows the death effect and removes the unit from the fight.</summary>
    public void Leave()
    {
        bool isLastHero = Ending is { LastHero: var last } && last == unit.Object; // Stays in the picture.
        if (!IsOnView && !IsInResults && !isLastHero) ShowEffect();
        unit.destroySceneObject();
    }

    void ShowEffect()
    {
        if (BattleContext.Camera.CloseUps.LeavesOut(unit.Object)) return;
        if (Spawn(IsBoss ? "death_boss" : "death_mob", null) is { } effect) PlaceEffect(effect);
    }

    void PlaceEffect(SceneObject effect)
    {
        if (unit.Object.Get<ActorNode>() is { } nodes && effect.Get<FxEffect>() is { } about
            && nodes.GetTransformFromNode(about._node) is { } node)
        {
            effect.Transform.Position = node.Position;
        }
        effect.Transform.LocalScale = unit.IsSuperMonster() ? new Vector3(unit.Transform.LocalScale.X) : Vector3.One;
        EffectLayerManager.getInstance().setLayer(effect, EffectLayerManager.LAYER.death_effect);
    }

    public void FadeOut()
    {
        if (unit.Object.ActiveInScene) unit.Start(removal.GetEnumerator());
    }

    /// <summary>
    /// Removes a unit or object from the picture after the battle. It stays in its team, because the log of the battle
    /// depends on it, but shows no more effects.
    /// </summary>
    public void Vanish(bool hasEffect = true)
    {
        if (hasVanished || unit.Object.Get<Figure>() is not { } figure) return;
        if (hasEffect) Spawn(Unit.isObject(unit.script.kind) ? "oakTong_ef00_00" : "death_mob", null);
        unit.Object.Get<ShadowScript>()?.TurnOffShadow();
        (figure.Enabled, hasVanished) = (false, true);
        ShowGlow(false);
        // Otherwise a summoned keg would still show how it bursts.
        if (unit.actorFxEvent != null) unit.actorFxEvent.IsSkipEffect = true;
    }

    /// <summary>Shows a living unit again that has vanished.</summary>
    public void Return()
    {
        unit.Object.Get<ShadowScript>()?.TurnOnShadow();
        unit.Object.Get<Figure>()?.Enabled = true;
        hasVanished = false;
        ShowGlow(true);
    }

    /// <summary>Shows or hides the flames of the unit's weapons.</summary>
    void ShowGlow(bool isOn)
    {
        using var glows = unit.Loop.RentList<GlowEffect>();
        unit.Object.CollectBelow(glows, hiddenToo: true);
        foreach (var glow in glows) glow.Enabled = isOn;
    }

    /// <summary>
    /// Shows an effect at the position of the unit. Returns null if there is no such effect, or if the unit has
    /// vanished.
    /// </summary>
    /// <param name="seconds">Seconds until it disappears. Null: the time that the effect itself sets.</param>
    public SceneObject? Spawn(string name, float? seconds)
    {
        if (hasVanished || ObjectPool.Instance.doInstantiate(Resources.Load<SceneObject>(name)) is not { } effect)
            return null;
        effect.SetParent(unit.Object.Parent, keepPlace: false);
        effect.Transform.LocalPosition = unit.Transform.LocalPosition;
        effect.Transform.LocalScale = Vector3.One;
        ObjectPool.Instance.doDestroy(effect, seconds ?? effect.Get<FxEffect>()?._totalTime ?? 0);
        return effect;
    }

    IEnumerable<Wait> Remove()
    {
        while (IsMourned) yield return Wait.Frame;
        bool isFolding = IsBoss || IsKept;
        // A body that lies there without one would seem to float.
        if (!isFolding) unit.Object.Get<ShadowScript>()?.TurnOffShadow();
        if (unit.script.bomb != Unit.BOMB.AVAILABLE && unit.actorFxEvent != null)
            foreach (var wait in isFolding ? FoldUp() : burning) yield return wait;
        BattleContext.Units.RemoveDieUnit(unit.Object);
        unit.Object.Destroy();
    }

    IEnumerable<Wait> BurnAway()
    {
        var palette = Interface.Get(unit.Loop).Palette;
        var glow = palette.Find(unit.script.race.Name()) ?? palette["violet"];
        for (float gone = 0; gone < RemovalTime; gone += unit.Clock.Delta)
        {
            foreach (var figure in unit.actorFxEvent!.charRenderer)
                figure.Material = figure.Material with { Burn = gone / RemovalTime, Glow = glow };
            yield return Wait.Frame;
        }
    }

    /// <summary>
    /// Folds the body up like a page. A body that is kept for the picture of the victory stays on the field, and
    /// unfolds while it is on view. Ends when the body can be destroyed.
    /// </summary>
    IEnumerable<Wait> FoldUp()
    {
        var size = unit.Transform.LocalScale;
        bool isOpen = IsOnView || IsInResults, isUnit = true;
        float folded = 0, shown = -1; // Seconds for which the body has folded up, and those at which it was drawn.
        if (!isOpen) unit.soundHandler.PlayPage();
        else if (IsBoss && !BattleContext.IsOver) WhiteFlag.Raise(unit.Object);
        for (; lain < RemovalTime || IsKept || folded < FoldingTime; lain += unit.Clock.Delta)
        {
            if (isUnit && lain >= RemovalTime)
            {
                BattleContext.Units.RemoveDieUnit(unit.Object); // A body that is kept no longer counts as a unit.
                isUnit = false;
            }
            bool wasOpen = isOpen;
            isOpen = IsToUnfold || wasOpen && (IsOnView || IsInResults);
            if (isOpen != wasOpen) StartToTurn(isOpen);
            if (folded != shown) ShowFolded(size, shown = folded);
            folded = Math.Clamp(folded + (isOpen ? -unit.Clock.Delta : unit.Clock.Delta), 0, FoldingTime);
            if (!isOpen && BattleContext.Camera.CloseUps.LeavesOut(unit.Object)) folded = FoldingTime;
            yield return Wait.Frame;
        }
    }

    /// <summary>
    /// Plays the sound of a body that begins to unfold or to fold up. A body that folds up also gets its death effect.
    /// </summary>
    void StartToTurn(bool isOpening)
    {
        unit.soundHandler.PlayPage();
        if (!isOpening) ShowEffect();
    }

    /// <summary>Draws the body as it looks after it has folded up for the given time.</summary>
    /// <param name="size">Scale of the unfolded body.</param>
    /// <param name="seconds">From 0 for an open body to <see cref="FoldingTime"/> for one that has disappeared.</param>
    void ShowFolded(Vector3 size, float seconds)
    {
        unit.Transform.LocalScale = size with { Y = size.Y * MathF.Max(0, 1 - MathF.Pow(seconds / FoldingTime, 2)) };
        bool isVisible = seconds < FoldingTime;
        foreach (var figure in unit.actorFxEvent!.charRenderer)
            (figure.Enabled, figure.ShadowDepth) = (isVisible, 1 - seconds / FoldingTime);
        // The boss's weapon, and the ring on the ground below the boss.
        foreach (var part in unit.Object.Children) part.Active = isVisible;
    }
}
