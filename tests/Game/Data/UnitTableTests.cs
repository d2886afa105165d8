/*
 * Checks how rows of the unit table become units with skills, and the values and texts calculated
 * from them. Tests of the table build a row of numbered cells, run StageUnitScript.INIT and look
 * the unit up by ID or template name. Tests of formulas skip the table and set fields on a blank
 * unit or a new HeroSkill. Only the test of descriptions loads all scripts, because its texts
 * combine tips, buffs and units.
 */
namespace Fablemarch.Game.Tests;

public sealed class UnitTableTests : TableBed
{
    const int Cells = 159;

    [Test]
    public void Unit_row_contains_eight_skills_with_their_own_columns()
    {
        // Buffs are loaded as well, so that the IDs 901 and 902 in the row can be resolved to
        // MyBuff and Buff1.
        BuffScript.INIT();
        // Each skill has its own block of columns: the one at 42 to 52 is asked for as -1, the one
        // at 103 and 104 as 4, the one at 132 to 138 as 6 and the one at 141 to 151 as 7. A value
        // read from a neighbouring block would show up in the wrong skill below.
        var cells = new List<(int, object)> { (0, 7), (13, "who"), (42, "Blow"), (49, 3f), (50, 1.5f), (52, 20),
            (141, "Together"), (147, 500), (151, 901),
            (104, "3;4"), (103, 5), (132, "0"), (136, 2f), (138, 902) };
        SetTable("unit", Row(Cells, [.. cells]));
        Assert.That(StageUnitScript.INIT());
        var unit = StageUnitScript.GET(7)!;
        Assert.That(unit.skills, Has.Count.EqualTo(8));
        var blow = unit.GetSkill(-1);
        var join = unit.GetSkill(4);
        var passive = unit.GetSkill(6);
        var chain = unit.GetSkill(7);
        Assert.That((blow.SkillName, blow.Value1, blow.Value2, blow.Damage, unit.GetAttackRange()),
            Is.EqualTo(("Blow", 3f, 1.5f, 20, 1.5f)));
        Assert.That((join.isJoinSkill(), join.LinkUnits), Is.EqualTo((true, new[] { "3", "4" })));
        Assert.That((passive.Value1, passive.Buff1?.ID, passive.Damage), Is.EqualTo((2f, 902, 0)));
        Assert.That((chain.SkillName, chain.Damage, chain.MyBuff?.ID, chain.GetSkillNameWithBattlePoint(0)),
            Is.EqualTo(("Together", 500, 901, "Together (P)")));
    }

    [Test]
    public void Template_name_finds_its_first_unit_and_a_hero_needs_an_item()
    {
        // Two units may share a template. The lookup by name then returns the one whose row comes
        // first, while the lookup by ID still reaches both.
        SetTable("unit", Row(Cells, (0, 1), (13, "twin")), Row(Cells, (0, 2), (13, "twin")));
        Assert.That(StageUnitScript.INIT());
        Assert.That((StageUnitScript.GET("twin")?.id, StageUnitScript.GET(2)?.template), Is.EqualTo((1, "twin")));
        SetTable("unit", Row(Cells, (0, 1), (6, (int)Unit.KIND.HERO)));
        Assert.That(StageUnitScript.INIT(), Is.False);
        Assert.That(TakeFaults(), Does.Contain("needs an item"));
    }

    [TestCase("HISTORY", 1.1f)]
    [TestCase("MYTHOLOGY", 1f)] // The table spells this race MITHOLOGY, so that this text is taken for a unit.
    [TestCase("wolf", 1.5f)]
    [TestCase("hare", 1f)]
    public void Attack_bonus_applies_to_the_named_race_or_unit(string focus, float factor)
    {
        // This unit can be matched by its race, which gives 1.1, or by its template, which gives
        // 1.5. A focus that is neither leaves the factor at 1.
        var wolf = new StageUnitScript(Fablemarch.Game.Cells.Blank) { template = "wolf", race = Unit.RACE.HISTORY };
        Assert.That(new StageUnitScript(Fablemarch.Game.Cells.Blank) { focus = focus }.GetFocusTargetValue(wolf),
            Is.EqualTo(factor));
    }

    /// <summary>
    /// The rank is the round less 5 at first (9 gives 4), the round itself at 10 and 29, then a
    /// multiple of it: twice at 30, three times at 40 and four times at 70.
    /// </summary>
    [TestCase(5, 0)]
    [TestCase(9, 4)]
    [TestCase(10, 10)]
    [TestCase(29, 29)]
    [TestCase(30, 60)]
    [TestCase(40, 120)]
    [TestCase(70, 280)]
    public void Monster_rank_grows_with_the_defence_rounds(int round, int rank) =>
    Assert.That(StageUnitScript.GetDefenceRank(round), Is.EqualTo(rank));

    [Test]
    public void Unit_values_grow_with_the_rank_and_never_fall_below_one()
    {
        var unit =
            new StageUnitScript(Fablemarch.Game.Cells.Blank) { hero_hp = 100, hero_hp_value = 2.5f, hero_atk = -5 };
        // At rank 10 the hit points are 100 + 10 × 2.5 = 125. The attack of -5 and the speed,
        // which isn't set, are both raised to 1.
        unit.GetAbilityForUI(10, out float hp, out float atk, out _, out float speed, out _);
        Assert.That((hp, atk, speed, unit.GetSuperMonsterHP(2)), Is.EqualTo((125f, 1f, 1f, 150f)));
        Assert.That(
            (StageUnitScript.GetPower(0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
                StageUnitScript.GetPower(0, 3, 0, 0, 1.2f, 0, 0, 0, 0, 0)), Is.EqualTo((0, 12)));
    }

    /// <summary>
    /// The cost is coloured only when the buff changes it, here from 3 to 2. A skill without a cost
    /// shows P, and a buff doesn't alter that.
    /// </summary>
    [TestCase(3, 0, "Leap (3)")]
    [TestCase(3, -5, "Leap (<color=#E29D3BFF>2</color>)")]
    [TestCase(0, -5, "Leap (P)")]
    public void Skill_name_includes_its_cost(int cost, int buff, string name) =>
        Assert.That(new HeroSkill { SkillName = "Leap", BattlePoint = cost }.GetSkillNameWithBattlePoint(buff),
            Is.EqualTo(name));

    [Test]
    public void Skill_description_contains_area_and_buffs()
    {
        ScriptManager.LoadAllScripts(isForGame: true);
        var fan = new HeroSkill { Target = HeroSkill.TARGET.ENEMY, Type = HeroSkill.TYPE.FAN, Value1 = 90,
            Value2 = 1.5f, Buff1 = BuffScript.GET(902) };
        // Target and type together select the tip, whose ID completes the key of the text. Value1
        // and Value2 fill its placeholders, and the buff's own text follows after a comma.
        string area = Lang.Format($"skill_tip_desc_{SkillTipScript.GET(fan.Target, fan.Type)!.ID}", 90, 1.5f);
        Assert.That(fan.GetSkillDesc(1), Is.EqualTo($"{area}, {BuffScript.GET(902)!.BuffToString()}"));
        var beginning = StageUnitScript.GET(1)!.GetSkill(7);
        Assert.That(beginning.GetSkillDesc(1),
            Does.EndWith(Lang.Format("DAMAGE_TEXT_ENEMY", Digits.Read(beginning.GetDamage(1)))),
            "the damage hits only enemies");
        Assert.That(new HeroSkill { Target = HeroSkill.TARGET.NONE }.GetSkillDesc(1), Is.EqualTo("[Not found Desc.]"));
        // The names come in the order of LinkUnits, not in that of the IDs.
        Assert.That(new HeroSkill { LinkUnits = ["3", "1"] }.GetLinkUnitsToString(),
            Is.EqualTo($"{StageUnitScript.GET(3)!.name}, {StageUnitScript.GET(1)!.name}"));
    }
}
