/*
 * Checks buffs whose strength follows the situation, such as counts of units, lost health, kills,
 * deaths, hits or elapsed time, and how these bonuses enter a hero's attack, defence and other
 * base values. The tests place units, give them buff rows, then move counters or time forward and
 * compare the result with a worked number. Conditions and Of read the sum per statistic from
 * ConditionBuffManager, while tests of final values ask HeroBattleData. Order matters: kills count
 * only for buffs already held, and plain values must be read before the buffs are given.
 */
using static Fablemarch.Battle.HeroBattleData.ENCHANT_TYPE;
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

public sealed class ConditionTests : BuffBed
{
    static ConditionBuffManager Conditions(SceneObject unit) => unit.Get<ConditionBuffManager>()!;

    static float Of(SceneObject unit, HeroBattleData.ENCHANT_TYPE stat) =>
        Conditions(unit).GetConditionValues((int)stat);

    [Test]
    public void Buff_over_time_grows_in_ten_steps_and_restarts_from_zero()
    {
        var hero = Place(Joan, true, 5, 5);
        // The row is registered before the AI of the hero has started, so it has to be handed over
        // by addPassiveOneTarget once isAIStart is set.
        Field.buffmanager.addPassiveBuff(hero, Row(BUFF_INCREASE_ATK, 2, timer: 1), HeroSkill.TARGET.SELF, true, false);
        hero.Get<StageAIHandler>()!.isAIStart = true;
        Field.buffmanager.addPassiveOneTarget(hero, true, false);
        // With a timer of 1 and a value of 2, 3.5 seconds hold three full steps, so 6. The half
        // second keeps the reading away from the edge of a step.
        Seconds(3.5f);
        Assert.That(Of(hero, ATK), Is.EqualTo(6));
        // After 23.5 seconds, unlimited growth would give 46; the limit of ten steps leaves 20.
        Seconds(20);
        Assert.That(Of(hero, ATK), Is.EqualTo(20));
        Conditions(hero).StartBuffA();
        Assert.That(Of(hero, ATK), Is.Zero);
    }

    /// <summary>
    /// The name of a conditional buff says which statistic it changes and what is counted: three enemies, two teammates
    /// with ranged attacks, and so on.
    /// </summary>
    [Test]
    public void Each_conditional_buff_changes_only_the_statistic_in_its_name()
    {
        const int Atalanta = 13;
        SceneObject hero = Place(Siegfried, true, 5, 5), foe = Place(Wolf, false, 15, 3);
        // Together with the foe above these make three enemies. The friends are one melee unit and
        // two ranged ones, and the factors in the table below follow from that.
        foreach (float z in (float[])[6, 9]) Place(Wolf, false, 15, z);
        foreach (int friend in (int[])[Joan, Atalanta, Atalanta]) Place(friend, true, 5, 8);
        var conditions = Conditions(hero);
        (string Kind, float Times)[] counted =
        [
            ("GET_{0}_ENEMY", 3), ("GET_{0}_TEAM_MELEE", 1), ("GET_{0}_TEAM_MISSILE", 2), ("GET_{0}_DOWN_HP", 0.25f),
            ("DEATH_GET_{0}", 4), ("KILL_GET_{0}", 5), ("TEAM_DEATH_GET_{0}", 6),
        ];
        foreach (var (name, times) in counted)
            for (var stat = HP; stat <= MOVE_SPEED; stat++)
            {
                // The enum name of the statistic fills the gap, so "GET_{0}_ENEMY" with ATK
                // becomes BUFF_GET_ATK_ENEMY. Enum.Parse throws if there is no such kind.
                var kind = Enum.Parse<Unit.BUFF_KIND>("BUFF_" + string.Format(null, name, stat));
                if (BuffKinds.Of(kind).Reading != BuffValueType.Condition) continue; // Such as healing.
                // The buff has to be there before the counters move, because kills that happened
                // earlier don't count for it.
                Give(hero, Row(kind, 8, timer: -1));
                // All three counters run for every kind, with 4, 5 and 6 steps, although a kind
                // may react to one of them at most. This shows that the others leave it alone.
                for (int i = 0; i < 4; i++) conditions.IncConditionGCount();
                for (int i = 0; i < 5; i++) conditions.IncConditionHCount();
                for (int i = 0; i < 6; i++) conditions.IncConditionJCount();
                conditions.RefreshConditionBuff();
                // Health of 75 out of 100 means that a quarter is lost, hence the factor 0.25 and
                // an expected value of 8 * 0.25 = 2.
                conditions.SetConditionE(75, 100);
                // The whole array is compared, so the other four statistics must be exactly zero.
                Assert.That(Values(), Is.EqualTo(Only(stat, 8 * times)), $"{kind}");
                Buffs(hero).removeAllBuff(false);
                // Takes the counts back before the next kind. Six steps cover the longest run
                // above; the shorter runs of 4 and 5 get more steps down than up, and the next
                // round still expects exact multiples.
                foreach (var counter in (Action<int>[])[conditions.DecConditionGCount, conditions.DecConditionHCount,
                    conditions.DecConditionJCount])
                    for (int i = 0; i < 6; i++) counter((int)stat);
                // Works out the part that depends on health again, now without the buff, so that
                // nothing of it is left for the next kind.
                conditions.SetConditionE(75, 100);
            }

        for (var stat = HP; stat <= MOVE_SPEED; stat++)
        {
            // The values run from 1 for HP to 5 for MOVE_SPEED, so that a mix-up of two statistics
            // would show in the order of the result.
            Give(foe, Row(Enum.Parse<Unit.BUFF_KIND>($"BUFF_HIT_DOWN_{stat}"), (int)stat + 1, timer: -1));
        }
        // The hero's manager gets the buff handler of the attacker, because it is the foe who
        // holds the BUFF_HIT_DOWN rows while the hero suffers the loss.
        conditions.SetConditionF(Buffs(foe));
        Assert.That(Values(), Is.EqualTo(new[] { -1f, -2, -3, -4, -5 }), "a hit of the enemy lowers each statistic");

        float[] Values() => [.. Enumerable.Range((int)HP, 5).Select(conditions.GetConditionValues)];
        // Relies on HP to MOVE_SPEED having the values 0 to 4, as they index an array of five.
        static float[] Only(HeroBattleData.ENCHANT_TYPE stat, float value)
        {
            float[] values = new float[5];
            values[(int)stat] = value;
            return values;
        }
    }

    [TestCase(BUFF_HISTORY_TARGET_ATK, Unit.RACE.HISTORY, true)]
    [TestCase(BUFF_MYTH_TARGET_ATK, Unit.RACE.MYTHOLOGY, true)]
    [TestCase(BUFF_LITERATURE_TARGET_ATK, Unit.RACE.LITERATURE, true)]
    [TestCase(BUFF_HISTORY_TARGET_DEF, Unit.RACE.HISTORY, false)]
    [TestCase(BUFF_MYTH_TARGET_DEF, Unit.RACE.MYTHOLOGY, false)]
    [TestCase(BUFF_LITERATURE_TARGET_DEF, Unit.RACE.LITERATURE, false)]
    public void Buff_against_a_race_raises_the_attack_on_all_its_units_but_the_defence_only_against_heroes(
        Unit.BUFF_KIND kind, Unit.RACE race, bool isAttack)
    {
        var hero = Place(Joan, true, 5, 5, rank: 20);
        // The wolf must stay last: the expectation below leaves out foes[^1] when the defence is
        // tested.
        SceneObject[] foes = [Place(Joan, false, 9, 4), Place(Siegfried, false, 9, 6), Place(Quixote, false, 9, 8),
            Place(Wolf, false, 9, 10)];
        int[] before = Values();
        Give(hero, Row(kind, 50));
        // Keeps the foes against whom the value rose and compares them with those of the matching
        // race. Both sides keep the order of the array.
        Assert.That(foes.Where((_, i) => Values()[i] > before[i]),
            Is.EqualTo(foes.Where(foe => Buffs(foe).unitScript.race == race && (isAttack || foe != foes[^1]))));

        int[] Values() => [.. foes.Select(foe => foe.Get<HeroBattleData>()!)
            .Select(foe =>
                isAttack ? hero.Get<HeroBattleData>()!.GetBaseATK(foe) : hero.Get<HeroBattleData>()!.GetBaseDEF(foe))];
    }

    [Test]
    public void Conditional_buffs_depend_on_health_allies_and_enemies()
    {
        SceneObject hero = Place(Joan, true, 5, 5), friend = Place(Siegfried, true, 5, 8),
            archer = Place(Quixote, true, 5, 11);
        // Four wolves at 5 each give the 20 expected below.
        for (int i = 0; i < 4; i++) Place(Wolf, false, 15, 3 + i * 3);
        Give(hero, Row(BUFF_GET_ATK_ENEMY, 5, timer: -1));
        Assert.That(Of(hero, ATK), Is.EqualTo(20));

        Give(hero, Row(BUFF_GET_DEF_TEAM_MELEE, 3, timer: -1));
        Conditions(hero).RefreshConditionBuff();
        // The melee allies are counted through IsMelee, so the expectation follows the data of the
        // units instead of a fixed number.
        int melee = new[] { friend, archer }.Count(ally => Buffs(ally).unitScript.IsMelee());
        Assert.That(Of(hero, DEF), Is.EqualTo(3 * melee), "the hero himself doesn't count");

        Give(hero, Row(BUFF_GET_ATK_SPEED_DOWN_HP, 40, timer: -1));
        Give(hero, Row(BUFF_GET_IMMUNE_DOWN_HP, 40, timer: -1));
        // At 25 of 100 health, 75% is lost, and 40 * 0.75 = 30. The speed is read from the
        // condition manager but the immunity from the buff handler.
        Conditions(hero).SetConditionE(25, 100);
        Assert.That((Of(hero, ATK_SPEED), Buffs(hero).getBuffValue(BUFF_BAD_BUFF_IMMUNE_RESIST)),
            Is.EqualTo((30f, 30f)));
    }

    [Test]
    public void Attack_bonus_against_a_race_does_not_apply_to_the_others()
    {
        var hero = Place(Siegfried, true, 5, 5);
        // The query is lazy: the enemies are placed only when the assertion runs through it, after
        // plain was read and the buffs were given. Running through it again would place them
        // again.
        var enemies = from race in (Unit.RACE[])[Unit.RACE.HISTORY, Unit.RACE.MYTHOLOGY, Unit.RACE.LITERATURE]
                      let unit = StageUnitScript.GET_LIST()
                          .First(unit => unit.kind == Unit.KIND.HERO && unit.race == race)
                      select Place(unit.id, false, 15, 3 + (int)race).Get<HeroBattleData>()!;
        // Without a target no race bonus applies, which makes this the base of the ratios.
        float plain = hero.Get<HeroBattleData>()!.GetBaseATK(null);
        Give(hero, Row(BUFF_HISTORY_TARGET_ATK, 100, timer: -1));
        Give(hero, Row(BUFF_MYTH_TARGET_ATK, 200, timer: -1));
        Give(hero, Row(BUFF_LITERATURE_TARGET_ATK, 300, timer: -1));
        // Bonuses of 100, 200 and 300 percent give 2, 3 and 4 times the plain attack. If the races
        // were mixed up, each enemy would see a larger sum.
        Assert.That(enemies.Select(enemy => MathF.Round(hero.Get<HeroBattleData>()!.GetBaseATK(enemy) / plain)),
            Is.EqualTo(new[] { 2f, 3f, 4f }));
    }

    [Test]
    public void Dead_units_do_not_count_for_conditional_buffs()
    {
        SceneObject hero = Place(Joan, true, 5, 5), friend = Place(Siegfried, true, 5, 8),
            foe = Place(Wolf, false, 15, 5);
        Place(Wolf, false, 15, 8);
        Give(hero, Row(BUFF_GET_ATK_ENEMY, 5, timer: -1));
        Give(hero, Row(BUFF_GET_DEF_TEAM_MELEE, 3, timer: -1));
        Conditions(hero).RefreshConditionBuff();
        Assert.That((Of(hero, ATK), Of(hero, DEF)), Is.EqualTo((10f, 3f)));
        foreach (var unit in (SceneObject[])[friend, foe])
        {
            // The argument is damage to subtract, here more than enough to empty the health;
            // checkDie then turns the empty health into a death.
            unit.Get<StageUnitStatus>()!.updateCurrentHP(1_000_000);
            unit.Get<StageAnimationHandler>()!.checkDie(null);
        }
        // No RefreshConditionBuff here: the counts must follow the deaths by themselves. One wolf
        // is left, so 5, and no melee ally, so 0.
        Seconds(0.1f);
        Assert.That((Of(hero, ATK), Of(hero, DEF)), Is.EqualTo((5f, 0f)));
    }

    [Test]
    public void At_most_nine_hits_of_each_attacker_and_ten_deaths_count()
    {
        SceneObject hero = Place(Joan, true, 5, 5), first = Place(Wolf, false, 12, 5),
            second = Place(Wolf, false, 12, 8);
        foreach (var foe in (SceneObject[])[first, second])
        {
            Give(foe, Row(BUFF_HIT_DOWN_ATK, 1, timer: -1));
            for (int hit = 0; hit < 12; hit++) Conditions(hero).SetConditionF(Buffs(foe));
        }
        // Of twelve hits nine count for each attacker, so 2 * 9 * -1 = -18. Without the limit it
        // would be -24, and with one limit for both attackers -9.
        Assert.That(Of(hero, ATK), Is.EqualTo(-18));

        Give(hero, Row(BUFF_KILL_GET_DEF, 4, timer: 0.1f));
        for (int kill = 0; kill < 12; kill++) Conditions(hero).IncConditionHCount();
        // Ten of the twelve kills count, 10 * 4 = 40 instead of 48. The tick after that ends the
        // buff with its timer of 0.1, and the bonus goes with it.
        Assert.That(Of(hero, DEF), Is.EqualTo(40));
        Tick(hero);
        Assert.That(Of(hero, DEF), Is.Zero);
    }

    [Test]
    public void Kill_heals_and_counts_only_for_buffs_that_the_unit_has_by_then()
    {
        var hero = Place(Joan, true, 5, 5);
        var status = hero.Get<StageUnitStatus>()!;
        status.SetHP(100);
        // This kill comes before the buffs and must leave no trace; if it counted, the defence
        // would be 8 instead of 4. The second kill also heals 10% of the base health.
        Conditions(hero).IncConditionHCount();
        Give(hero, Row(BUFF_KILL_GET_DEF, 4, timer: -1));
        Give(hero, Row(BUFF_KILL_GET_HP, 10, timer: -1));
        Conditions(hero).IncConditionHCount();
        Assert.That((Of(hero, DEF), status.GetCurrentHP()), Is.EqualTo((4f, 100 + status.GetBaseHP() / 10)));
    }

    [TestCase(BUFF_RATE_MAX_HP, BUFF_HISTORY_HP, BUFF_GET_HP_ENEMY, StageDataScript.ENV.HOT)]
    [TestCase(BUFF_RATE_ATK, BUFF_HISTORY_ATK, BUFF_GET_ATK_ENEMY, StageDataScript.ENV.RAIN)]
    [TestCase(BUFF_RATE_DEF, BUFF_HISTORY_DEF, BUFF_GET_DEF_ENEMY, StageDataScript.ENV.SNOW)]
    [TestCase(BUFF_RATE_ATK_SPEED, BUFF_HISTORY_ATK_SPEED, BUFF_GET_ATK_SPEED_ENEMY, StageDataScript.ENV.FOG)]
    [TestCase(BUFF_RATE_MOVE_SPEED, BUFF_HISTORY_MOVE_SPEED, BUFF_GET_MOVE_SPEED_ENEMY, StageDataScript.ENV.DUST)]
    public void Bonuses_of_different_origin_multiply_and_the_weather_weakens_only_the_heroes_of_the_player(
        Unit.BUFF_KIND own, Unit.BUFF_KIND race, Unit.BUFF_KIND condition, StageDataScript.ENV weather)
    {
        SceneObject hero = Place(Joan, true, 5, 5, rank: 100), rival = Place(Joan, false, 15, 5, rank: 100);
        float plain = Read(hero);
        // The single rival makes the condition worth 1 * 40 percent. The product is 1.1 * 1.2 *
        // 1.3 * 1.4 * 0.5, about 1.2, whereas adding the percentages first would give 2 * 0.5 = 1.
        foreach (var (kind, percent) in (ReadOnlySpan<(Unit.BUFF_KIND, float)>)[(own, 10), (BUFF_RATE_ALL_STAT, 20),
            (race, 30), (condition, 40)])
            Give(hero, Row(kind, percent, timer: -1));
        Conditions(hero).RefreshConditionBuff();
        Field.enviromentmanager.SetEnvValue((int)weather, 0.5f);
        Assert.That((Read(hero) / plain, Read(rival) / plain),
            Is.EqualTo((1.1f * 1.2f * 1.3f * 1.4f * 0.5f, 1f)).Using<(float A, float B)>(
                (a, b) => MathF.Abs(a.A - b.A) < 0.01f && a.B == b.B));

        // Reads the statistic that belongs to the kind under test; the last branch serves
        // BUFF_RATE_MOVE_SPEED. A new test case with another statistic needs its own branch.
        float Read(SceneObject unit)
        {
            var data = unit.Get<HeroBattleData>()!;
            return own switch
            {
                BUFF_RATE_MAX_HP => data.GetBaseMaxHP(),
                BUFF_RATE_ATK => data.GetBaseATK(null),
                BUFF_RATE_DEF => data.GetBaseDEF(null),
                BUFF_RATE_ATK_SPEED => data.GetBaseATKSpeed(),
                _ => data.GetMovingSpeed(),
            };
        }
    }

    [Test]
    public void Hero_who_detects_hidden_units_hits_only_them_harder()
    {
        SceneObject hero = Place(Joan, true, 5, 5, rank: 50), hidden = Place(Wolf, false, 12, 5),
            other = Place(Wolf, false, 12, 8);
        var data = hero.Get<HeroBattleData>()!;
        float plain = data.GetBaseATK(null);
        // BUFF_DONT_TARGET is what makes the wolf hidden; the 50 percent of BUFF_HIDE_DETECT then
        // count against it but not against the other.
        Give(hidden, Row(BUFF_DONT_TARGET));
        Give(hero, Row(BUFF_HIDE_DETECT, 50));
        Assert.That(
            new[] { hidden, other }.Select(foe => MathF.Round(data.GetBaseATK(foe.Get<HeroBattleData>()) / plain, 2)),
            Is.EqualTo([1.5f, 1]));
    }

    [Test]
    public void Bonus_counts_only_teammates_with_ranged_attacks()
    {
        const int Atalanta = 13;
        var hero = Place(Joan, true, 5, 5);
        foreach (int friend in (int[])[Siegfried, Atalanta, Atalanta]) Place(friend, true, 5, 8);
        Give(hero, Row(BUFF_GET_ATK_TEAM_MISSILE, 3, timer: -1));
        Conditions(hero).RefreshConditionBuff();
        // Two ranged friends at 3 each give 6; counting Siegfried too would give 9.
        Assert.That(Of(hero, ATK), Is.EqualTo(6));
    }

    [TestCase(0, 1000)]
    [TestCase(50, 1500)]
    public void Items_add_random_damage_that_a_buff_can_raise(float percent, int most)
    {
        SceneObject hero = Place(Siegfried, true, 5, 5, rank: 40), foe = Place(Joan, false, 8, 5, rank: 40);
        var data = hero.Get<StageUnitStatus>()!.herodata;
        // Without critical hits and attack, the random part dominates the damage, so its range can
        // be read from the hits.
        data.CriticalRate = 0;
        data.Atk = 0;
        data.RandomDamage = 1000;
        if (percent > 0) Give(hero, Row(BUFF_RATE_RANDOM_DAMAGE, percent));
        // If the draws are spread evenly, 200 of them almost surely come within 100 of both ends
        // of the range.
        int[] hits = [.. Enumerable.Range(0, 200)
            .Select(_ => hero.Get<HeroBattleData>()!.GetLastDamage(foe, 0, out bool _))];
        Assert.That(hits.Min(), Is.LessThan(100));
        Assert.That(hits.Max(), Is.EqualTo(most).Within(100));
    }
}
