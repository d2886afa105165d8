namespace Fablemarch.Battle;

/// <summary>When little is left of a boss he does, once, what only he does: the last skill of his list, which he never chooses otherwise.</summary>
public sealed class LowHealthSkill : Component
{
    const float Low = 0.3f;

    /// <summary>So long he lies on for an ending that could be told of him.</summary>
    const float Patience = 4;

    const int Usual = 0, Last = SkillSlot.LastChoice - SkillSlot.FirstChoice;

    StageUnitStatus status = null!;
    StageAnimationHandler acts = null!;
    IEnumerable<Wait>? rising;

    /// <summary>His moment has come, and he has not begun yet.</summary>
    public bool IsDue { get; private set; }

    /// <summary>What he will do; null for everybody who is no boss.</summary>
    public static HeroSkill? Of(HeroData unit) => unit.UNIT_SCRIPT.kind is Unit.KIND.BOSS or Unit.KIND.SUPERMONSTER ? unit.GetAdditionalSkill2() : null;

    protected override void OnFirstFrame()
    {
        if (Object.Get<StageUnitStatus>() is not { herodata: not null } own || Of(own.herodata) == null) return;
        (status, acts, rising) = (own, Object.Get<StageAnimationHandler>()!, Rise());
        status.DamageHPEvent += Weigh;
    }

    void Weigh(int damage)
    {
        if (rising == null || status.isDie() || status.GetCurrentHP() > status.GetBaseHP() * Low) return;
        Start(rising.GetEnumerator());
        rising = null;
    }

    IEnumerable<Wait> Rise()
    {
        while (acts.IsSelectSkillState()) yield return Wait.Frame; // The one that he has begun is still the other.
        Choose(Last);
        acts.Gauges.Empty(); // Nothing comes before it.
        acts.SetBattlePointMax(SkillSlot.LastChoice);
        float lain = 0;
        for (bool isSeen = false; acts.enableSelectSkill();) // Whoever is stopped before it has any effect tries again.
        {
            IsDue = !acts.IsSelectSkillState();
            if (!IsDue && !isSeen) BattleContext.Camera.Moments.ShowLowHealthSkill(Object);
            isSeen |= !IsDue;
            // For this he gets up. That a colossal lies is what heroes have worked for.
            if (IsDue && acts.GetNowState() == ActorState.KNOCKDOWN && !acts.IsSuperMonster()
                && ((lain += Clock.Delta) > Patience || !BattleContext.Field.chainAttackManager.IsAwaited)) acts.playIdleBattle();
            yield return Wait.Frame;
        }
        IsDue = false;
        Choose(Usual);
    }

    void Choose(int skill)
    {
        status.herodata.AdditionalSkillIndex = skill;
        acts.Gauges.Measure();
    }
}
