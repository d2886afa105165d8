namespace Fablemarch.Battle;

/// <summary>
/// Lets a boss use the last skill of its list once, when its health is low. The boss uses that skill at no other time.
/// </summary>
public sealed class LowHealthSkill : Component
{
    const float LowHealth = 0.3f; // Share of the full health below which a boss uses its last skill.

    /// <summary>
    /// Seconds for which a boss stays on the ground before the skill, if the player could start a chain attack on it.
    /// </summary>
    const float ChainAttackSeconds = 4;

    const int NormalSkillIndex = 0; // Index of the skill that is selected while the boss's health isn't low.
    /// <summary>Index of the skill that is selected at low health: the last one of the boss.</summary>
    const int LowHealthSkillIndex = SkillSlot.LastChoice - SkillSlot.FirstChoice;

    StageUnitStatus status = null!;
    StageAnimationHandler acts = null!;
    IEnumerable<Wait>? rising;

    /// <summary>Whether the boss is about to use the skill, but hasn't started it yet.</summary>
    public bool IsDue { get; private set; }

    /// <summary>Returns the skill that a boss uses at low health. Null for units that aren't bosses.</summary>
    public static HeroSkill? Of(HeroData unit) =>
        unit.UNIT_SCRIPT.kind is Unit.KIND.BOSS or Unit.KIND.SUPERMONSTER ? unit.GetAdditionalSkill2() : null;

    protected override void OnFirstFrame()
    {
        if (Object.Get<StageUnitStatus>() is not { herodata: not null } own || Of(own.herodata) == null) return;
        status = own;
        acts = Object.Get<StageAnimationHandler>()!;
        rising = UseLastSkill();
        status.DamageHPEvent += CheckHealth;
    }

    void CheckHealth(int damage)
    {
        if (rising == null || status.isDie() || status.GetCurrentHP() > status.GetBaseHP() * LowHealth) return;
        Start(rising.GetEnumerator());
        rising = null;
    }

    IEnumerable<Wait> UseLastSkill()
    {
        while (acts.IsSelectSkillState()) yield return Wait.Frame; // Wait for a skill that has already begun.
        Choose(LowHealthSkillIndex);
        acts.Gauges.Empty(); // No other skill comes first.
        acts.SetBattlePointMax(SkillSlot.LastChoice);
        float lain = 0;
        bool isSeen = false;
        while (acts.enableSelectSkill()) // If the skill is interrupted before it has an effect, the boss tries again.
        {
            IsDue = !acts.IsSelectSkillState();
            if (!IsDue && !isSeen) BattleContext.Camera.CloseUps.ShowBoss(Object);
            isSeen |= !IsDue;
            // A boss gets up for this skill. A giant stays on the ground, because the heroes have worked for that.
            if (IsDue && acts.GetNowState() == ActorState.KNOCKDOWN && !acts.IsSuperMonster()
                && ((lain += Clock.Delta) > ChainAttackSeconds || !BattleContext.Field.chainAttackManager.IsAwaited))
            {
                acts.playIdleBattle();
            }
            yield return Wait.Frame;
        }
        IsDue = false;
        Choose(NormalSkillIndex);
    }

    void Choose(int skill)
    {
        status.herodata.AdditionalSkillIndex = skill;
        acts.Gauges.Measure();
    }
}
