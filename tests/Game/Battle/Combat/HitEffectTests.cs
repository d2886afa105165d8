/*
 * Strikes units directly and checks the side effects: debuffs, drained health, changed damage,
 * statistics and misses. Most tests give a buff with a value of 100, so that a chance becomes
 * certain or a bonus doubles the damage, and compare with a blow without it. Where damage is
 * compared, Damage restores the same attack, critical rate and dice before each calculation, so
 * only the buff can change the result.
 */
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

/// <summary>What a hit causes besides its damage.</summary>
public sealed class HitEffectTests : CombatBed
{
    [TestCase(BUFF_RATE_STUN, Quixote, BUFF_STUN)]
    [TestCase(BUFF_RATE_FEAR, Quixote, BUFF_FEAR)]
    [TestCase(BUFF_RATE_DONT_MOVE, Quixote, BUFF_DONT_MOVE)]
    [TestCase(BUFF_RATE_KNOCK_BACK, Quixote, BUFF_KNOCK_BACK)]
    [TestCase(BUFF_RATE_KNOCK_DOWN, Quixote, NONE, true)]
    [TestCase(BUFF_RATE_LOW_UNIT_KNOCK_DOWN, Quixote, NONE)]
    [TestCase(BUFF_RATE_LOW_UNIT_KNOCK_DOWN, Mob, BUFF_KNOCK_DOWN, true)]
    public void Attacker_may_pass_on_a_debuff_with_each_hit(Unit.BUFF_KIND chance, int victim, Unit.BUFF_KIND debuff,
        bool isDown = false)
    {
        var foe = Place(victim, false, 9.5f, 9, rank: 90);
        PauseAI(foe);
        var given = new List<Unit.BUFF_KIND>();
        Buffs(foe).onAddBuffEvent += buff => given.Add(buff.Script.Kind);
        Hit(foe, Blue, 1);
        // The hit without the buff is the counterpart: it shows that the debuff isn't caused by
        // the blow itself.
        Assert.That(given, Is.Empty);
        Give(Blue, Row(chance, 100));
        Hit(foe, Blue, 1);
        // SingleOrDefault yields the default value for an empty list, which the cases expect as
        // NONE, and throws if a hit gave more than one debuff.
        Assert.That((given.SingleOrDefault(), State(foe) == ActorState.KNOCKDOWN), Is.EqualTo((debuff, isDown)));
    }

    /// <summary>
    /// With 50 percent of a hit of 100, either the attacker rises from 500 to 550, or the victim
    /// gets 50 back and loses only 50.
    /// </summary>
    [TestCase(BUFF_RATE_HP_DRAIN, 50, 0)]
    [TestCase(BUFF_RATE_HP_DAMAGE_DRAIN, 0, 50)]
    public void Hit_heals_a_unit_that_drains_health(Unit.BUFF_KIND kind, int attacker, int victim)
    {
        // Equal health of 500 makes the gain easy to read.
        foreach (var unit in (SceneObject[])[Blue, Red]) unit.Get<StageUnitStatus>()!.SetHP(500);
        Give(attacker > 0 ? Blue : Red, Row(kind, 50));
        Assert.That((Hit(Red, Blue, 100), HP(Blue)), Is.EqualTo((100 - victim, 500 + attacker)));
    }

    [TestCase(BUFF_SLEEP, false)]
    [TestCase(BUFF_STUN, true)]
    public void Hit_wakes_a_sleeping_unit_and_ends_no_other_debuff(Unit.BUFF_KIND kind, bool isKept)
    {
        Give(Red, Debuff(kind));
        Assert.That(Buffs(Red).getBuffExist(kind));
        Hit(Red, Blue, 1);
        Assert.That(Buffs(Red).getBuffExist(kind), Is.EqualTo(isKept));
    }

    /// <summary>
    /// The two numbers are the expected factors for a normal attack and for a skill; 1 means that
    /// the buff doesn't apply.
    /// </summary>
    [TestCase(BUFF_RATE_NORMAL_ATK, true, 2, 1)]
    [TestCase(BUFF_RATE_SKILL_ATK, true, 1, 2)]
    [TestCase(BUFF_HATE_WOMAN, true, 2, 2)]
    [TestCase(BUFF_HATE_MAN, true, 1, 1)]
    [TestCase(BUFF_RATE_GET_DAMAGE, false, 2, 2)]
    [TestCase(BUFF_CONDITION_ADD_DAMAGE, true, 1, 1)]
    [TestCase(BUFF_CONDITION_ADD_DAMAGE, true, 2, 2, true)]
    [TestCase(BUFF_HIDE_DETECT, true, 1, 1)]
    public void Buff_of_100_percent_doubles_the_damage_to_which_it_applies(Unit.BUFF_KIND kind, bool isOfAttacker,
        int attack, int skill, bool isStunned = false)
    {
        // The stun is given before the plain damage is measured, so both measurements meet a
        // stunned target and the factor comes from the other buff alone.
        if (isStunned) Give(Red, Row(BUFF_STUN));
        (int Attack, int Skill) plain = (Damage(0), Damage(SkillSlot.Fixed));
        Give(isOfAttacker ? Blue : Red, Row(kind, 100));
        Assert.That(((float)Damage(0) / plain.Attack, (float)Damage(SkillSlot.Fixed) / plain.Skill),
            Is.EqualTo(((float)attack, (float)skill))
                .Using<(float A, float B)>((a, b) => MathF.Abs(a.A - b.A) < 0.03f && MathF.Abs(a.B - b.B) < 0.03f));
    }

    [Test]
    public void Critical_hit_adds_its_percentage()
    {
        int plain = Damage(0);
        // Damage sets the hero's own critical rate to 0, so the first blow isn't critical and the
        // second is critical only through this buff. A base value of 50, for example, would give a
        // factor of 1.5.
        Give(Blue, Row(BUFF_RATE_CRITICAL, 100));
        Assert.That((float)Damage(0) / plain,
            Is.EqualTo(1 + Blue.Get<HeroBattleData>()!.GetBaseCriticalValue() / 100).Within(0.02f));
    }

    /// <summary>Damage of Blue to Red, with the same random numbers each time.</summary>
    int Damage(int slot)
    {
        Blue.Get<StageUnitStatus>()!.herodata.CriticalRate = 0;
        Blue.Get<StageUnitStatus>()!.herodata.Atk = 1000;
        // Starting the dice again with the same number repeats the same throws, without which two
        // results couldn't be divided by each other.
        CommandDice.Begin(5);
        return Blue.Get<HeroBattleData>()!.GetLastDamage(Red, slot, out _);
    }

    [Test]
    public void Statistics_count_attacks_skills_healing_and_the_hits_of_summoned_units()
    {
        var (own, other) = (Blue.Get<StageUnitStatus>()!, Red.Get<StageUnitStatus>()!);
        // The miss below names no unit, so the target has to be set first.
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        Hit(Red, Blue, 100);
        Hit(Red, Blue, 10);
        Blue.Get<StageAIHandler>()!.playMiss();
        // The skill must be played before the next hit, so that its 50 points are counted as skill
        // damage.
        AnimationHandler(Blue).playFixSKill();
        Hit(Red, Blue, 50);
        var summon = Field.placementmanager.InitSummonObject(Wolf, new(9, 0, 9), Quaternion.Identity, Blue, Blue)!;
        Loop.Advance(0);
        Hit(Red, summon, 5);
        AnimationHandler(Red).playRegenHP(70);
        var (gave, took) = (own.dmgStat, other.dmgStat);
        // Normal damage is 100 + 10. The 5 points of the summoned wolf go to its owner as skill
        // damage, hence 50 + 5.
        Assert.That(
            (gave.commonGiveDamage, gave.skillGiveDamage, gave.skillUseCount, gave.commonAttackCount,
                gave.commonAttackNotAccuracyCount), Is.EqualTo((110f, 55f, 1, 3, 1)));
        // For the victim the wolf's hit is normal damage instead: 100 + 10 + 5 = 115.
        Assert.That(
            (took.commonGetDamage, took.skillGetDamage, took.commonDamageCount, took.commonDamageEvadeCount,
                took.healPoint), Is.EqualTo((115f, 50f, 4, 1, 70f)));
    }

    [TestCase(Mob, true)]
    [TestCase(Quixote, false)]
    public void Despair_kills_weak_units_and_frightens_others(int victim, bool isDead)
    {
        var foe = Place(victim, false, 12, 9);
        PauseAI(foe);
        // A chance of 0 must do nothing, neither kill nor frighten.
        Give(foe, Row(BUFF_LOW_UNIT_DEATH, 0), Blue);
        Assert.That((foe.Get<StageUnitStatus>()!.isDie(), Buffs(foe).getBuffExist(BUFF_FEAR)),
            Is.EqualTo((false, false)));
        Give(foe, Row(BUFF_LOW_UNIT_DEATH, 100), Blue);
        Assert.That((foe.Get<StageUnitStatus>()!.isDie(), Buffs(foe).getBuffExist(BUFF_FEAR)),
            Is.EqualTo((isDead, !isDead)));
    }

    [Test]
    public void Delayed_damage_comes_when_its_time_is_over_unless_the_unit_is_immune_by_then([Values] bool isImmune)
    {
        int before = HP(Red);
        Give(Red, Row(BUFF_TIME_LIMIT_DAMAGE, 1, timer: 1), Blue);
        // The immunity comes after the delayed damage was already taken on, so it has to work at
        // the moment when the time runs out.
        if (isImmune) Give(Red, Row(BUFF_BAD_BUFF_IMMUNE));
        Seconds(0.9f);
        Assert.That(HP(Red), Is.EqualTo(before));
        Seconds(0.2f);
        Assert.That(HP(Red) < before, Is.EqualTo(!isImmune));
    }

    [TestCase(NONE, -1)]
    [TestCase(BUFF_BAD_BUFF_IMMUNE, 0)]
    public void Hits_weaken_a_unit_unless_it_is_immune(Unit.BUFF_KIND shield, float attack)
    {
        Give(Blue, Row(BUFF_HIT_DOWN_ATK, 1));
        if (shield != NONE) Give(Red, Row(shield));
        Hit(Red, Blue, 1);
        // Each hit takes the buff's value of 1 from the victim's attack, so one hit gives -1.
        Assert.That(Red.Get<ConditionBuffManager>()!.GetConditionValues((int)HeroBattleData.ENCHANT_TYPE.ATK),
            Is.EqualTo(attack));
    }

    [TestCase(9.5f, 0)]
    [TestCase(15, 1)]
    public void Blow_without_a_target_in_reach_counts_as_a_miss(float place, int misses)
    {
        Red.Transform.Position = new(place, 0, 7);
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        AnimationHandler(Blue).playSKill0(Red);
        // The moment of the blow is triggered by hand instead of waiting for the animation. Red is
        // then 1.5 metres away in the first case and seven in the second.
        Blue.Get<ActorFxEvent>()!.DamageEvent(0);
        Assert.That(Blue.Get<StageUnitStatus>()!.dmgStat.commonAttackNotAccuracyCount, Is.EqualTo(misses));
    }
}
