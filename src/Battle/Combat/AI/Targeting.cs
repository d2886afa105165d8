namespace Fablemarch.Battle;

/// <summary>Stores the current target of a unit and chooses the next one.</summary>
sealed class Targeting(StageAIHandler mind)
{
    static readonly List<SceneObject> enemies = new(32);

    bool isFinding;

    [NullIfDestroyed] public SceneObject? Target
    {
        get => field.OrNull();
        set
        {
            field = value;
            Body = value.OrNull()?.Get<StageAnimationHandler>();
        }
    }

    /// <summary>Animation handler of the current target.</summary>
    public StageAnimationHandler? Body { get; private set; }

    /// <summary>Unit that becomes the target when the AI next makes a decision.</summary>
    public SceneObject? Next { get; set; }

    /// <summary>Target of skills that aim at the farthest enemy.</summary>
    public SceneObject? Farthest { get; set; }

    /// <summary>Target that the player has sent the unit to. Null for none.</summary>
    public SceneObject? OrderedTarget { get; private set; }

    public bool HasOrder { get; private set; }

    /// <summary>
    /// Rule by which the unit chooses targets, a <see cref="PatternScript.TARGET"/>. INVALID until it fights.
    /// </summary>
    public int Rule =>
        (int)(mind.isAIStart && mind.pattern != null ? mind.pattern.target : PatternScript.TARGET.INVALID);

    /// <summary>The unit that provokes this one. Null for none.</summary>
    SceneObject? Provoker => mind.aniHandler.CrowdControl.Provoker;

    public void ChooseTarget(int rule)
    {
        mind.Prepare();
        if (HasOrder) Set(OrderedTarget);
        else Set(mind.buffHandler.getProvokeBuffExist() ? Provoker : mind.extensionAI.CheckTarget(rule));
    }

    /// <summary>
    /// Sets the target. The unit may then walk to a new target at once, and a rush buff makes it faster until its next
    /// attack.
    /// </summary>
    public void Set(SceneObject? unit)
    {
        if (Target == unit) return;
        Target = unit;
        mind.extensionAI.isTargetChange = true;
        mind.extensionAI.isFirstAttack = true;
    }

    /// <summary>Chooses a target by a rule. Does nothing during an attack.</summary>
    public void Find(int rule)
    {
        if (isFinding || mind.aniHandler.CheckPlayingAttackAndSkill()) return;
        isFinding = true;
        try
        {
            ChooseTarget(rule);
        }
        finally
        {
            isFinding = false;
        }
    }

    /// <summary>
    /// Chooses a target again after a hit by a unit that isn't the current target. The attacker isn't preferred.
    /// </summary>
    public void ChooseUnlessAttacking(SceneObject attacker)
    {
        if (attacker != Target) ChooseTarget(Rule);
    }

    public void ChooseAfterSkill()
    {
        if (HasOrder) Set(OrderedTarget);
        else if (mind.buffHandler.getProvokeBuffExist()) Set(Provoker);
        else if (Next != null) Set(Next);
        Next = null;
    }

    public void Clear() => (Next, Target) = (null, null);

    /// <summary>Clears the targets that can't be attacked any more.</summary>
    public void DropHiddenTarget()
    {
        // A unit that has just been summoned has no target yet.
        if (!mind.IsPrepared || Unit.isObject(mind.unit.kind)) return;
        if (Refuses(Target))
        {
            // Kind of the text that tells that the unit has lost its target.
            const int LostTargetKind = (int)Unit.BUFF_KIND.BUFF_TARGET_RESET;
            mind.aniHandler.CombatText.ShowText(BuffTextManager.TEXT_TYPE.DEBUFF,
                BuffString.GET(LostTargetKind)?.parameter ?? "", kind: LostTargetKind);
            Target = null;
        }
        if (Refuses(Next)) Next = null;
    }

    /// <summary>Returns the enemy that is farthest away; null if there is none.</summary>
    public SceneObject? FindFarthest()
    {
        enemies.Clear();
        BattleContext.Targets.getTargetList(mind.Object, HeroSkill.TARGET.ENEMY, enemies, isIncludeHide: false);
        SceneObject? farthest = null;
        float most = -1;
        foreach (var enemy in enemies)
        {
            float distance = Vector3.DistanceSquared(enemy.Transform.Position, mind.Transform.Position);
            if (distance > most) (farthest, most) = (enemy, distance);
        }
        enemies.Clear();
        return farthest;
    }

    public void Send(SceneObject? target, bool isOn)
    {
        if (isOn && target != null && target.Get<StageUnitStatus>()!.isEnd()) return;
        (HasOrder, OrderedTarget) = (isOn, isOn ? target : null);
        BattleContext.Display?.TurnInteractionMode(mind.aniHandler.getHeroNo(), isOn);
        ChooseTarget(Rule);
    }

    /// <summary>Adds the units that would be hurt by this unit's explosion when it dies.</summary>
    public void AddBlasted(List<SceneObject> targets)
    {
        if (BattleContext.Controller == null || !BattleContext.Controller.isPlayingSection)
            BattleContext.Targets.getExplosionTarget(mind.Object, mind.unit.death_damage_range, targets);
    }

    /// <summary>Whether a unit can't be attacked now.</summary>
    bool Refuses(SceneObject? other) => other != null && other.Get<StageBuffHandler>()!.CheckDontTarget(mind.Object);

    internal static void ResetStatics() => enemies.Clear();
}
