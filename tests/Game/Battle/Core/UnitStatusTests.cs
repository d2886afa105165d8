/*
 * Tests the health, regeneration, statistics and health colour of a single unit. Each test places
 * one hero and works on its StageUnitStatus, mostly without starting a fight. Results are read
 * from the status and its dmgStat, and for regeneration also from the battle log.
 */
namespace Fablemarch.Game.Tests;

public sealed class UnitStatusTests : BattleBed
{
    [Test]
    public void Excess_damage_leaves_0_health_and_counts_as_one_death()
    {
        var status = Place(1, isBlue: true, 5, 7).Get<StageUnitStatus>()!;
        var events = new List<int>();
        status.DamageHPEvent += damage =>
        {
            events.Add(damage);
            // The hit from within the event comes while the first one is still being handled. The
            // check for the first event keeps it from calling itself without end.
            if (events.Count == 1) status.updateCurrentHP(1_000_000); // As an explosion does that the first hit causes.
        };
        status.updateCurrentHP(1);
        status.updateCurrentHP(5);
        Assert.That((status.curHp, status.isDie(), status.dmgStat.dieCount), Is.EqualTo((0, true, 1)));
        // The events carry the full damage, even beyond the remaining health, and still come for a
        // unit that is dead.
        Assert.That(events, Is.EqualTo(new[] { 1, 1_000_000, 5 }));
    }

    [Test]
    public void Regeneration_is_a_command_once_a_second()
    {
        var unit = Place(1, isBlue: true, 5, 7, rank: 50);
        var status = unit.Get<StageUnitStatus>()!;
        status.herodata.Regen = 2;
        // Regen is a percentage of the full health, in whole numbers: 1000 health and 2 percent
        // give 20 a second, so half the health grows from 500 to 560 in three seconds.
        int most = status.GetBaseHP(), heal = most * 2 / 100;
        Seconds(2);
        status.SetHP(most / 2);
        Seconds(2);
        Assert.That(status.curHp, Is.EqualTo(most / 2), "no regeneration before the fight");
        Field.gameTimeManager.StartBattle();
        Seconds(3);
        Assert.That((status.curHp, status.dmgStat.healPoint), Is.EqualTo((most / 2 + 3 * heal, 3f * heal)));
        // The log is read after the commands are closed.
        Command.close();
        Assert.That(UIDataManager.Instance.battleLog, Does.Contain($",0,6&4,{heal}:"));

        (status.herodata.BreakRegen, unit.Active) = (10, false);
        Field.enviromentmanager.SetEnvValue((int)StageDataScript.ENV.HOT, 0.5f);
        status.SetHP(1);
        Seconds(1);
        // The inactive unit uses BreakRegen, and the heat of 0.5 halves both its 10 percent and
        // the health it refers to. With 1000 health this is 5 percent of 500, so 1 becomes 26.
        Assert.That(status.curHp, Is.EqualTo(1 + most / 2 * 5 / 100).Within(1),
            "heat halves the health and its regeneration");

        status.SetHP(most);
        Controller.isOver = true;
        status.SetHP(1);
        Seconds(2);
        Assert.That(status.curHp, Is.EqualTo(1), "no regeneration after the fight");
    }

    [Test]
    public void Accuracy_and_evasion_are_cut_off_after_one_decimal()
    {
        var status = Place(1, isBlue: true, 5, 7).Get<StageUnitStatus>()!;
        // Without any attack both rates are 0 rather than the result of a division by zero.
        Assert.That((status.GetAccuracyRate(), status.GetEvadeRate()), Is.EqualTo((0f, 0f)));
        status.UpdateStat(UnitStat.COMMON_ATTACK_COUNT, 2);
        status.UpdateStat(UnitStat.COMMON_NOT_ACCURACY_COUNT, 1);
        // An unknown statistic is ignored and does not throw.
        status.UpdateStat((UnitStat)99, 7);
        // Hits and misses are counted apart: 2 of 2 + 1 attacks hit, which is 66.66 percent and
        // becomes 66.6, not 66.7.
        Assert.That((status.GetAccuracyRate(), status.GetEvadeRate()), Is.EqualTo((66.6f, 0f)));
        status.UpdateStat(UnitStat.COMMON_DAMAGE_EVADE_COUNT, 1);
        status.UpdateStat(UnitStat.COMMON_DAMAGE_COUNT, 3);
        // One evaded attack and three that did damage make 1 of 4.
        Assert.That(status.GetEvadeRate(), Is.EqualTo(25));
    }

    [Test]
    public void Each_number_of_the_result_counts_its_own_events()
    {
        var status = Place(1, isBlue: true, 5, 7).Get<StageUnitStatus>()!;
        // Each statistic gets its own amount, so a mix-up of two shows. The two rounds add up to
        // three times that amount: for the value 4 these are 14 and 28, together 42. Overwriting
        // instead of adding would leave 28.
        foreach (int i in (int[])[1, 2])
            foreach (var stat in Enum.GetValues<UnitStat>()) status.UpdateStat(stat, i * (10 + (int)stat));
        var seen = status.dmgStat;
        (UnitStat Stat, float Sum)[] sums =
        [
            (UnitStat.COMMON_GET_DAMAGE, seen.commonGetDamage), (UnitStat.SKILL_GET_DAMAGE, seen.skillGetDamage),
            (UnitStat.COMMON_GIVE_DAMAGE, seen.commonGiveDamage), (UnitStat.SKILL_GIVE_DAMAGE, seen.skillGiveDamage),
            (UnitStat.HEAL_POINT, seen.healPoint),
            (UnitStat.DIE_COUNT, seen.dieCount), (UnitStat.SKILL_USE_COUNT, seen.skillUseCount),
            (UnitStat.COMMON_ATTACK_COUNT, seen.commonAttackCount),
            (UnitStat.COMMON_DAMAGE_COUNT, seen.commonDamageCount),
            (UnitStat.COMMON_NOT_ACCURACY_COUNT, seen.commonAttackNotAccuracyCount),
            (UnitStat.COMMON_DAMAGE_EVADE_COUNT, seen.commonDamageEvadeCount), (UnitStat.KILL_COUNT, seen.killCount),
        ];
        Assert.That(sums.Select(one => one.Sum), Is.EqualTo(sums.Select(one => 3 * (10 + (float)one.Stat))));
    }

    /// <summary>
    /// The cases lie on both sides of the limits: 70 and 30 percent already belong to the lower
    /// colour. A null stands for grey, where the colour itself is not checked.
    /// </summary>
    [TestCase(100, 0xFFFFFF)]
    [TestCase(71, 0xFFFFFF)]
    [TestCase(70, 0xFFCE63)]
    [TestCase(31, 0xFFCE63)]
    [TestCase(30, 0xDD8C36)]
    [TestCase(1, 0xDD8C36)]
    [TestCase(0, null)]
    public void Colour_shows_how_much_health_is_left_and_dead_units_are_grey(int percent, int? colour)
    {
        var status = Place(1, isBlue: true, 5, 7).Get<StageUnitStatus>()!;
        status.herodata.Hp = 1000;
        // With a full health of 1000, one percent is 10 points.
        status.SetHP(percent * 10);
        var image = new SceneObject("Picture").Add<Image>();
        status.UpdateUIHPColor(image);
        Assert.That(image.Grey, Is.EqualTo(colour == null));
        if (colour is { } shown)
            Assert.That(image.Color, Is.EqualTo(new Color((byte)(shown >> 16), (byte)(shown >> 8), (byte)shown)));
    }
}
