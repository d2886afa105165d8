namespace Fablemarch.Battle;

/// <summary>
/// Carries out the actions of a super monster (giant boss made of parts). Its parts perform the attacks.
/// </summary>
public sealed class SuperMonsterAnimationHandler : StageAnimationHandler
{
    [NullIfDestroyed] SuperMonsterController? supermonsterController { get => field.OrNull(); set; }

    public override void init()
    {
        base.init();
        supermonsterController = Object.Get<SuperMonsterController>();
    }

    public override bool IsSuperMonster() => true;

    public override void SetRotation(Quaternion rotation)
    {
        if (supermonsterController is not { } monster) return;
        bool turnsByPattern = monster.GetBattleType() == SummonScript.BATTLE_TYPE.MANUAL_TYPE;
        if (!turnsByPattern || NowActorState == ActorState.SUMMON_TURN) base.SetRotation(rotation);
    }

    public override void SetSkillRangeImage(int slot) => AttackReach.Show(PartFor(slot), slot);

    public override float GetEulerY() =>
        base.GetEulerY() + (supermonsterController?.GetSkillPartRotationY(GetCurrentSkillAnimationIndex()) ?? 0);

    public override void RemoveSkillRangeImage() => BattleContext.Field.skillrangemanager.RemoveRange(getSkillPart());

    /// <summary>
    /// Applies damage to the core. During the special skill, melee damage goes to the part that performs the skill
    /// instead.
    /// </summary>
    public override void playDamageEvent(SceneObject? attacker, int damage, bool isMelee, bool isCritical)
    {
        bool isSpecialSkill = IsSelectSkillState()
            && herodata.GetAdditionalSkillIndexWithDef() == SkillSlot.FirstChoice;
        var special = isMelee && isSpecialSkill ? supermonsterController?.GetSpecialPart() : null;
        if (special != null) special.Get<StageAnimationHandler>()!.playDamageEvent(attacker, damage, true, isCritical);
        else base.playDamageEvent(attacker, damage, isMelee, isCritical);
    }

    public override void playDamage() { }

    public override Vector3 GetSkillDirection() => Vector3.Transform(Vector3.UnitZ, Angles.Yaw(GetEulerY()));

    public override SceneObject getSkillPart() => PartFor(GetCurrentSkillAnimationIndex());

    public override void doAttackerDamageEvent() => BattleContext.Camera.shakeCameraForSuperMonster();

    /// <summary>Destroys all parts after the death of the core.</summary>
    public void playCheckDie()
    {
        if (supermonsterController is not { } monster) return;
        foreach (var part in monster.subParts.ToArray())
            if (part != null && part.Get<StageAnimationHandler>() is { status: not null } limb && !limb.status.isDie())
                limb.checkDie(null);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        doStart();
    }

    /// <summary>Returns the part that uses a skill.</summary>
    SceneObject PartFor(int slot) =>
        supermonsterController is { } monster ? monster.GetSkillPart(slot) : Object;
}
