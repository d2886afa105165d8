namespace Fablemarch.Battle;

/// <summary>Computes the damage that a unit will take, and sends it as a command.</summary>
sealed class PendingDamage
{
    const float ChainAttackFactor = 0.5f; // Factor for the damage of a hit in a chain attack.

    readonly StageAnimationHandler unit;
    readonly List<DamageCommand> ofEnding = [];
    readonly PooledCoroutine<(SceneObject, int, bool, float)> strikingLater;
    int share = Mathfx.XOR;

    public PendingDamage(StageAnimationHandler unit) => (this.unit, strikingLater) = (unit, new(StrikeLater));

    /// <summary>Damage of the current hit. Each hit of a skill has a share of the skill's whole damage.</summary>
    public int Share { get => share ^ Mathfx.XOR; private set => share = value ^ Mathfx.XOR; }

    /// <summary>Whether the current hit is critical.</summary>
    public bool IsCritical { get; private set; }

    /// <summary>Damage to a unit that lies on the ground. It is higher than to a standing unit.</summary>
    public static int DamageToLying(float damage) => (int)(damage * StageAnimationHandler.KNOCK_DOWN_DAMAGE_VALUE);

    public static void Send(SceneObject target, DamageCommand command)
    {
        if (target == null || target.Get<StageAnimationHandler>() is not { status: not null } victim) return;
        // Before all other checks, because it shows a text.
        if (!IsPartOfStory(command.IsChain) && victim.PendingDamage.BlockIfInvulnerable()) return;
        if (target.ActiveInScene && !victim.status.isDie() && command.Damage > 0)
            Command.send(target, Command.Type.commandDoDamageEvent, command);
    }

    /// <summary>Reads the damage that an attacker's current skill does to this unit.</summary>
    /// <param name="isWhole">False for one of the hits into which the attacker's skill is split.</param>
    public void ReadAttack(SceneObject attacker, bool isWhole)
    {
        if (attacker.Get<StageAnimationHandler>() is not { } striker) return;
        int slot = striker.GetCurrentSkillAnimationIndex();
        Share = striker.battleData.GetLastDamage(unit.Object, slot, out bool found)
            / (isWhole ? 1 : striker.Clips.HitsOf(slot));
        IsCritical = found;
    }

    public void Strike(SceneObject? attacker, int damage, bool isCritical)
    {
        if (attacker == null || unit.Object is not { Destroyed: false, ActiveInScene: true } || unit.status.isDie())
            return;
        int slot = attacker.Get<StageAnimationHandler>()?.GetCurrentSkillAnimationIndex() ?? 0;
        if (!IsPartOfStory(slot == SkillSlot.Chain) && BlockIfInvulnerable()) return;
        if (isCritical) unit.soundHandler.PlayHitCriticalSound();
        damage = AddDamageToLying(damage);
        var hit = new DamageCommand(CommandName.IdOf(attacker), damage, isCritical, IsSkill: slot >= SkillSlot.Fixed,
            IsDown: unit.IsDown);
        if (slot != SkillSlot.Chain) Send(unit.Object, hit);
        else Keep(hit with { Damage = (int)(damage * ChainAttackFactor), IsSkill = true, IsChain = true });
    }

    public void SendDeathDamage(SceneObject dying)
    {
        if (dying.Get<HeroBattleData>() is { } blast)
            Send(unit.Object,
                new(CommandName.IdOf(dying), AddDamageToLying(blast.GetDeathDamage()), IsDown: unit.IsDown));
    }

    /// <summary>
    /// Breaks this unit if it is an object, because another unit charges into it. Returns false for all other units.
    /// </summary>
    public bool Break(SceneObject charger)
    {
        if (unit.script.kind != Unit.KIND.OBJECT_DESTROY || unit.status == null) return false;
        Send(unit.Object, new(CommandName.IdOf(charger), unit.status.GetCurrentHP(), IsSkill: true));
        return true;
    }

    public void TakeCharge(SceneObject charger)
    {
        if (!BattleContext.Targets.isEnemy(charger, unit.Object)) return;
        ReadAttack(charger, isWhole: true);
        unit.playDamageEvent(charger, Share, true, IsCritical);
    }

    /// <summary>
    /// Hits the unit after a delay in seconds, with the attacker's damage multiplied by the rate. Has no effect if the
    /// unit has become immune to debuffs by then.
    /// </summary>
    public void StrikeLater(SceneObject attacker, float rate, float delay)
    {
        if (!unit.Object.ActiveInScene || unit.status.isDie()
            || attacker.Get<StageAnimationHandler>() is not { } striker)
        {
            return;
        }
        int slot = striker.GetCurrentSkillAnimationIndex();
        int damage = striker.battleData.GetLastDamage(unit.Object, slot, out bool isCritical);
        unit.Start(strikingLater.With((attacker, (int)(rate * damage), isCritical, delay)));
    }

    /// <summary>
    /// Stores the damage command of a chain attack until its film is over. <see cref="SendKept"/> sends it then.
    /// </summary>
    public void Keep(DamageCommand command)
    {
        ofEnding.Add(command);
    }

    public int SumKeptDamage(SceneObject? attacker)
    {
        if (attacker == null) return 0;
        string id = CommandName.IdOf(attacker, "");
        int sum = 0;
        foreach (var command in ofEnding)
            if (command.Attacker == id) sum += command.Damage;
        return sum;
    }

    public void SendKept()
    {
        DamageCommand[] kept = [.. ofEnding];
        ofEnding.Clear();
        foreach (var command in kept) Send(unit.Object, command);
    }

    public int AddDamageToLying(int damage) => unit.IsDown ? DamageToLying(damage) : damage;

    /// <summary>
    /// Whether the hit belongs to a chain attack that a story scene starts. Such hits also damage invulnerable units.
    /// </summary>
    static bool IsPartOfStory(bool isChain) => isChain && BattleContext.Field.chainAttackManager.IsPartOfStory;

    /// <summary>Whether the unit is invulnerable. If it is, shows a text about it.</summary>
    bool BlockIfInvulnerable()
    {
        if (!unit.buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_SUPER_DEF)) return false;
        unit.CombatText.ShowBlocked(Unit.BUFF_KIND.BUFF_SUPER_DEF);
        return true;
    }

    IEnumerable<Wait> StrikeLater(CoroutineArguments<(SceneObject, int, bool, float)> arguments)
    {
        var (attacker, late, isCritical, delay) = arguments.Value;
        for (float passed = 0; passed < delay; passed += unit.Clock.Delta)
        {
            yield return Wait.Frame;
            if (unit.buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_BAD_BUFF_IMMUNE)) yield break;
        }
        unit.playDamageEvent(attacker, late, isMelee: false, isCritical);
    }
}
