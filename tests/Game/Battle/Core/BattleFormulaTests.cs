/*
 * Checks the damage arithmetic at two levels. Some tests call DamageFormula directly with fixed
 * numbers, while others place a blue and a red unit and ask the attacker's HeroBattleData for
 * damage, which adds the random part and the special cases. Tests that compare two random results
 * call initCommand before each, because that restarts the random sequence.
 */
namespace Fablemarch.Game.Tests;

public sealed class BattleFormulaTests : BattleBed
{
    /// <summary>
    /// The gain per point shrinks from about 0.083 between 80 and 200 to 0.016 between 200 and 1000
    /// and 0.005 between 1000 and 9501. The last two cases give the same 85, which is the upper
    /// limit.
    /// </summary>
    [TestCase(80, 20f)]
    [TestCase(100, 21.666f)]
    [TestCase(200, 29.996f)]
    [TestCase(1000, 42.496f)]
    [TestCase(9501, 85f)]
    [TestCase(1000000, 85f)]
    public void Each_point_of_defence_helps_less_than_the_one_before(int defence, float percent) =>
        Assert.That(DamageFormula.Reduction(defence), Is.EqualTo(percent).Within(0.001f));

    /// <summary>
    /// The reduction is a percentage, so 20 becomes a factor of 0.8, and the cast cuts off the
    /// fraction before the comparison with 109.
    /// </summary>
    [TestCase(100, 50, 10, 5, 20, 109)]
    [TestCase(100, 80, 0, 5, 0, 100)]
    public void Units_with_slow_attacks_hit_harder(int attack, float speed, float skill, int rank, float reduction,
        int damage) =>
        Assert.That((int)(DamageFormula.Strength(attack, speed, skill, rank) * (reduction * -0.01f + 1)),
            Is.EqualTo(damage));

    [Test]
    public void Damage_follows_its_formula_within_its_random_range()
    {
        var (one, other) = (Place(1, isBlue: true, 5, 7, rank: 40), Place(2, isBlue: false, 8, 7, rank: 40));
        var (attacker, defender) = (one.Get<HeroBattleData>()!, other.Get<HeroBattleData>()!);
        var script = one.Get<StageUnitStatus>()!.getUnit();
        // Rebuilds the expected damage without its random part, using the first skill and sequence
        // slot 0, so that the rolls below can be expressed as fractions of it.
        float strength = DamageFormula.Strength(attacker.GetBaseATK(defender), script.hero_atk_speed,
            script.GetSkill(0).Damage * DamageFormula.Sequence(script.hero_atk_type, 0), 40)
            * (1 - DamageFormula.Reduction(defender.GetBaseDEF(attacker)) / 100);
        // The set drops repeated values, so 100 rolls leave just the distinct damages, which must
        // be five.
        var seen = new SortedSet<int>();
        for (int i = 0; i < 100; i++) seen.Add(attacker.GetBaseATKDamage(defender, 0));
        Assert.That(seen, Has.Count.EqualTo(5));
        // Damage is a whole number, so the ratios miss 0.94 and 1.06 slightly and need a
        // tolerance.
        Assert.That((seen.Min / strength, seen.Max / strength),
            Is.EqualTo((0.94f, 1.06f))
                .Using<(float, float)>((a, b) =>
                    MathF.Abs(a.Item1 - b.Item1) < 0.01f && MathF.Abs(a.Item2 - b.Item2) < 0.01f));
    }

    [Test]
    public void Weak_hit_causes_a_random_damage_from_1_to_50()
    {
        var (one, other) = (Place(1, isBlue: true, 5, 7), Place(2, isBlue: false, 8, 7));
        // A negative attack pushes the formula's result low enough for the random replacement from
        // 1 to 50 to apply.
        one.Get<StageUnitStatus>()!.herodata.Atk = -100;
        // Both limits must turn up among the 200 rolls, since the smallest and largest are
        // compared exactly.
        int[] hits = [.. Enumerable.Range(0, 200)
            .Select(_ => one.Get<HeroBattleData>()!.GetLastDamage(other, 0, out bool _))];
        Assert.That((hits.Min(), hits.Max()), Is.EqualTo((1, 50)));
    }

    [Test]
    public void Same_battle_gives_the_same_random_damage()
    {
        var (one, other) = (Place(1, isBlue: true, 5, 7, rank: 40), Place(2, isBlue: false, 8, 7, rank: 40));
        Assert.That(Hits(), Is.EqualTo(Hits()));

        int[] Hits()
        {
            // Without this restart the second call would continue the random sequence and return
            // other values.
            CommandManager.Instance.initCommand();
            return [.. Enumerable.Range(0, 20)
                .Select(_ => one.Get<HeroBattleData>()!.GetLastDamage(other, 0, out bool _))];
        }
    }

    [TestCase(5, 9430, 1.5f)] // Quixote and the colossus.
    [TestCase(5, 9400, 1)]
    [TestCase(3, 9430, 1)]
    public void Hero_hurts_the_enemy_of_his_tale_half_as_much_again(int hero, int enemy, float factor)
    {
        var (one, other) = (Place(hero, isBlue: true, 5, 7, rank: 300), Place(enemy, isBlue: false, 12, 7));
        // A critical hit would distort the ratio that is measured below.
        one.Get<StageUnitStatus>()!.herodata.CriticalRate = 0;
        CommandManager.Instance.initCommand();
        float plain = one.Get<HeroBattleData>()!.GetATKDamage(other.Get<HeroBattleData>()!, 0);
        // The second restart gives both calls the same random factor, so that it cancels out in
        // the division.
        CommandManager.Instance.initCommand();
        Assert.That(one.Get<HeroBattleData>()!.GetLastDamage(other, 0, out bool _) / plain,
            Is.EqualTo(factor).Within(0.001f));
    }

    /// <summary>
    /// The factors cover slots 0 to 2. The assertion appends a 1 for slot 3, so a slot past the
    /// sequence has normal strength in each type.
    /// </summary>
    [TestCase(Unit.HERO_ATK_TYPE.MELEE, new[] { 1f, 1, 1 })]
    [TestCase(Unit.HERO_ATK_TYPE.MELEE_SEQUENCE, new[] { 0.5f, 1, 1.5f })]
    [TestCase(Unit.HERO_ATK_TYPE.RANGE_SEQUENCE, new[] { 0.5f, 1, 1.5f })]
    public void Attacks_of_a_sequence_become_stronger(Unit.HERO_ATK_TYPE type, float[] factors) =>
        Assert.That(Enumerable.Range(0, 4).Select(slot => DamageFormula.Sequence(type, slot)),
            Is.EqualTo([.. factors, 1]));
}
