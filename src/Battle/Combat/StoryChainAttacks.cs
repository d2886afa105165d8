namespace Fablemarch.Battle;

/// <summary>Plays chain attacks that a story scene starts. They don't use up the player's own chain attack.</summary>
sealed class StoryChainAttacks(ChainAttackManager endings)
{
    /// <summary>Real seconds after which an offered chain attack starts without a press of its button.</summary>
    const float OfferSeconds = 20;

    /// <summary>
    /// Longest time in seconds for which the fight goes on until the enemy has stopped to fall or to get up.
    /// </summary>
    const float MaxFallSeconds = 1;

    public void Play()
    {
        var units = BattleContext.Units;
        if (endings.isPlayingChainAttack || units.GetLinkUnit() is not { } ally
            || !endings.CheckEnableChainAttacker(ally))
        {
            return;
        }
        var foes = FoesOf(ally);
        foes.RemoveAll(static foe => !IsChainTarget(foe));
        if (BattleContext.Targets.GetChainTarget(ally, foes) is { } target)
            endings.SendChainAttackCommand(ally, null, null, target, isForced: true);
    }

    public void PlayOnWeakest()
    {
        if (FindWeakest(out var heroes) is { } target)
            endings.SendChainAttackCommand(heroes[0], heroes.ElementAtOrDefault(1), heroes.ElementAtOrDefault(2),
                target, isForced: true);
    }

    /// <summary>
    /// Shows the chain attack button and stops the fight until the player presses it, or until
    /// <see cref="OfferSeconds"/> has passed. Then starts the attack.
    /// </summary>
    public IEnumerator<Wait> Offer()
    {
        if (FindWeakest(out var heroes) is not { } target) yield break;
        int slot = BattleContext.Heroes.getHeroNo(heroes[0]);
        bool isPressed = false;
        Coroutine? pose = null;
        try
        {
            endings.isPlayingChainAttack = endings.IsOfferedByStory = true; // No other chain attack begins meanwhile.
            endings.OfferedTarget = target;
            for (float waited = 0; waited < MaxFallSeconds && IsMoved(target); waited += endings.Clock.Delta)
                yield return Wait.Frame;
            if (target == null || target.Get<StageUnitStatus>()!.isDie()) yield break;
            BattleContext.Field.skillrangemanager.DirectRemoveAllRange();
            BattleContext.Clock.SetTimeType(GameTimeManager.TIME_TYPE.CHAIN_ATTACK, true);
            BattleContext.Camera.CloseUps.ShowBoss(target);
            pose = endings.Start(ShowUpright(target.Get<StageAnimationHandler>()!));
            BattleContext.Display?.SetChainButton(slot, () => isPressed = true);
            BattleContext.Field.interactionManager?.CloseInteractionUI();
            for (float waited = 0; waited < OfferSeconds && !isPressed;)
            {
                // The button may be hidden by a panel until that has closed.
                BattleContext.Display?.TurnChainButton(slot);
                yield return Wait.Frame;
                waited += BattleContext.Clock.GetUnscaledDeltaTime();
            }
        }
        finally
        {
            pose?.Stop();
            endings.OfferedTarget = null;
            BattleContext.Display?.TurnChainButton(ChainAttackManager.NoHero);
            BattleContext.Clock.SetTimeType(GameTimeManager.TIME_TYPE.CHAIN_ATTACK, false);
            endings.isPlayingChainAttack = endings.IsOfferedByStory = false;
        }
    }

    /// <summary>
    /// Shows how a lying enemy gets up, or how one who attacks ends the blow, while the fight stands still. Otherwise
    /// the player would hardly see its face. When the coroutine is stopped, the enemy lies there or strikes as before.
    /// </summary>
    static IEnumerator<Wait> ShowUpright(StageAnimationHandler foe)
    {
        const float Upright = 0.98f; // Share of a clip at which a unit stands.
        var clip = foe.IsDown ? foe.Clips.Down : foe.Clips.Skills.Find(static one => one is { On: true, Weight: > 0 });
        if (clip == null) yield break;
        float before = clip.Time;
        try
        {
            for (float time = foe.IsDown ? foe.GetDownEventTime("DownLoopFrameEnd") : before; ; time +=
                BattleContext.Clock.GetUnscaledDeltaTime())
            {
                clip.Time = MathF.Min(time, clip.Length * Upright);
                yield return Wait.Frame;
            }
        }
        finally
        {
            clip.Time = before;
        }
    }

    /// <summary>
    /// Returns the weakest enemy and the heroes who will attack it. Null if no chain attack is possible now.
    /// </summary>
    SceneObject? FindWeakest(out List<SceneObject> heroes)
    {
        heroes = BattleContext.Heroes.GetChainAttackersDefault();
        if (endings.isPlayingChainAttack || heroes.Count == 0) return null;
        SceneObject? target = null;
        foreach (var foe in FoesOf(heroes[0]))
            if (IsChainTarget(foe) && (target == null || StageAIPattern.currenthpAscending(foe, target) < 0))
                target = foe;
        return target;
    }

    /// <summary>
    /// Whether a unit is hit, is pushed, falls or gets up, so that the player wouldn't recognize it in a picture that
    /// stands still.
    /// </summary>
    static bool IsMoved(SceneObject unit)
    {
        if (unit == null || unit.Get<StageAnimationHandler>() is not { } actor) return false;
        if (!actor.IsPlayKnock()) return actor.NowActorState == ActorState.DAMAGE;
        return !actor.IsDown || actor.Clips.Down is { } down
            && (down.Time < actor.GetDownEventTime("DownLoopFrameStart")
                || down.Time > actor.GetDownEventTime("DownLoopFrameEnd"));
    }

    static bool IsChainTarget(SceneObject unit) =>
        Unit.isChainAttackTarget(unit.Get<StageUnitStatus>()!.getUnit().kind);

    /// <summary>Returns the enemies that a hero can attack.</summary>
    static List<SceneObject> FoesOf(SceneObject hero)
    {
        var foes = new List<SceneObject>();
        BattleContext.Units.GetRedTeamTarget(hero, isIncludeSummon: false, isIncludeHide: false, foes);
        return foes;
    }
}
