/*
 * Checks how BuffManager spreads passive buffs from a giver to its targets and takes them back,
 * and how buffs with a limited number of uses are spent. Most tests place units, mark them as
 * started and register rows with addPassiveBuff, then read the values from the handler of each
 * unit. The mark has to come first, because a unit that hasn't started is passed over until
 * addPassiveOneTarget serves it. Revivals and health thresholds are special buffs, which the
 * handlers keep with their origin and slot.
 */
using static Fablemarch.Battle.IBuff.BUFF_ADD_TYPE;
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

public sealed class PassiveBuffTests : BuffBed
{
    BuffManager Registry => Field.buffmanager;

    [Test]
    public void Team_buff_reaches_late_units_once_and_ends_with_its_giver()
    {
        SceneObject giver = Place(Siegfried, true, 4, 5), early = Place(Joan, true, 4, 8),
            late = Place(Quixote, true, 4, 11), foe = Place(Wolf, false, 14, 8);
        // The late unit is left out on purpose, so the buff skips it at first.
        Started(giver, early);
        Registry.addPassiveBuff(giver, Row(BUFF_RATE_ATK, 10), HeroSkill.TARGET.TEAM, PASSIVE, 6, 0, true, false);
        // The giver gets nothing from a buff for its own team, and neither does the enemy.
        Assert.That(Values(BUFF_RATE_ATK, giver, early, late, foe), Is.EqualTo([0, 10, 0, 0]));

        Started(late);
        // The second call must change nothing: the late unit stays at 10 instead of reaching 20.
        for (int i = 0; i < 2; i++) Registry.addPassiveOneTarget(late, true, false);
        Assert.That(Values(BUFF_RATE_ATK, giver, early, late, foe), Is.EqualTo([0, 10, 10, 0]));

        Registry.removeAllBuff(giver, false);
        Assert.That(Values(BUFF_RATE_ATK, early, late), Is.EqualTo([0, 0]));
    }

    [Test]
    public void Buff_for_the_weakest_is_removed_from_its_holder_even_if_another_is_weaker_by_then()
    {
        SceneObject giver = Place(Siegfried, true, 4, 5), weak = Place(Joan, true, 4, 8),
            strong = Place(Quixote, true, 4, 11);
        Started(giver, weak, strong);
        // At 40 percent against 90, the weak unit is the clear choice for TEAM_LOW_HP.
        foreach (var unit in (SceneObject[])[giver, strong]) Hp(unit, 90);
        Hp(weak, 40);
        Registry.addPassiveBuff(giver, Row(BUFF_RATE_DEF, 25), HeroSkill.TARGET.TEAM_LOW_HP, PASSIVE, 6, 0, true,
            false);
        Assert.That(Values(BUFF_RATE_DEF, giver, weak, strong), Is.EqualTo([0, 25, 0]));

        // Now the other unit is the weakest. A removal that searched for the weakest again would
        // miss the real holder and leave its 25 in place.
        Hp(strong, 10);
        Registry.removePassiveBuff(giver, false);
        Assert.That(Values(BUFF_RATE_DEF, giver, weak, strong), Is.EqualTo([0, 0, 0]));
    }

    [Test]
    public void Hero_who_leaves_for_a_while_removes_only_some_conditional_buffs()
    {
        SceneObject giver = Place(Siegfried, true, 4, 5), ally = Place(Joan, true, 4, 8);
        Started(giver, ally);
        foreach (var kind in (Unit.BUFF_KIND[])[BUFF_RATE_ATK, BUFF_GET_DEF_TEAM_MELEE, BUFF_GET_DEF_TEAM_MISSILE,
            BUFF_GET_ATK_DOWN_HP])
            Registry.addPassiveBuff(giver, Row(kind, 5), HeroSkill.TARGET.TEAM, PASSIVE, 6, 0, true, false);
        // Takes away the buffs that count melee teammates or lost health. The plain bonus and the
        // count of ranged teammates stay.
        Registry.removeExceptionPassiveBuff(giver);
        Assert.That(Buffs(ally).passiveList.Select(buff => buff.Script.Kind),
            Is.EqualTo([BUFF_RATE_ATK, BUFF_GET_DEF_TEAM_MISSILE]));
    }

    [Test]
    public void Disabling_the_passive_buffs_of_a_race_removes_them_and_then_restores_them()
    {
        SceneObject hero = Place(Joan, true, 4, 5), ally = Place(Siegfried, true, 4, 8);
        Started(hero, ally);
        // Without this the test would mean nothing: BUFF_HISTORY_PASSIVE_DEL concerns only units
        // of that race. If the data change, the test is inconclusive rather than failed.
        Assume.That(Buffs(hero).unitScript.race, Is.EqualTo(Unit.RACE.HISTORY));
        // The two rows differ in origin: the one added as PASSIVE is disabled, the one added as
        // MOD keeps working.
        Registry.addPassiveBuff(hero, Row(BUFF_RATE_ATK, 10), HeroSkill.TARGET.SELF, PASSIVE, 6, 2, true, false);
        Registry.addPassiveBuff(hero, Row(BUFF_RATE_DEF, 10), HeroSkill.TARGET.SELF, MOD, 0, 0, true, false);

        Registry.addPassiveBuff(ally, Row(BUFF_RATE_ATK, 5), HeroSkill.TARGET.SELF, PASSIVE, 6, 2, true, false);
        Give(hero, Row(BUFF_HISTORY_PASSIVE_DEL, timer: 0.2f));
        // Registered while the passive buffs are disabled, so the ally must not get it yet; it
        // must arrive when the block ends.
        Registry.addPassiveBuff(hero, Row(BUFF_RATE_CRITICAL, 10), HeroSkill.TARGET.TEAM, PASSIVE, 6, 0, true, false);
        Assert.That(
            (Values(BUFF_RATE_ATK, hero)[0], Values(BUFF_RATE_DEF, hero)[0], Values(BUFF_RATE_CRITICAL, ally)[0]),
            Is.EqualTo((0, 10, 0)));
        Assert.That(Values(BUFF_RATE_ATK, ally), Is.EqualTo([5]), "other units keep theirs");

        // Two ticks use up the timer of 0.2. The removed buff comes back and the one held back
        // reaches the ally, so all three values are 10.
        Tick(hero, 2);
        Assert.That(
            (Values(BUFF_RATE_ATK, hero)[0], Values(BUFF_RATE_DEF, hero)[0], Values(BUFF_RATE_CRITICAL, ally)[0]),
            Is.EqualTo((10, 10, 10)));
    }

    /// <summary>
    /// The hero is a target only in the first two cases, and of these only the living foe disables
    /// his buffs. TEAM means the foe's own side.
    /// </summary>
    [TestCase(HeroSkill.TARGET.ENEMY, true, true)]
    [TestCase(HeroSkill.TARGET.ENEMY, false, false)]
    [TestCase(HeroSkill.TARGET.TEAM, true, false)]
    public void Passive_buffs_of_a_race_are_disabled_for_targets_of_a_living_enemy(HeroSkill.TARGET target,
        bool isAlive, bool isDisabled)
    {
        SceneObject hero = Place(Joan, true, 4, 5), foe = Place(Wolf, false, 14, 8);
        Started(hero, foe);
        Registry.addPassiveBuff(foe, Row(BUFF_HISTORY_PASSIVE_DEL), target, PASSIVE, 6, 0, true, false);
        if (!isAlive) Hp(foe, 0);
        // The second call asks for another race and must be false in every case, so the kinds are
        // kept apart.
        Assert.That((Registry.IsHavePassiveDelBuff(hero), Registry.IsHavePassiveDelBuff(hero, BUFF_MYTH_PASSIVE_DEL)),
            Is.EqualTo((isDisabled, false)));
    }

    [Test]
    public void Hero_brings_the_limited_buffs_of_his_mods_into_the_battle()
    {
        const int Mod = 23;
        var hero = new HeroData(Joan, 30, 0);
        // The mod has to be in the data before the unit is placed.
        hero.ModID[0] = Mod;
        var unit = Arena.Place(hero, isBlue: true, 4, 5);
        Loop.Advance(0);
        // Runs the real start of the AI instead of only setting the flag as Started does.
        unit.Get<StageAIHandler>()!.startAI();
        Unit.BUFF_KIND[] kinds = [BUFF_REVIVAL, BUFF_SUPPORT_REVIVAL, BUFF_HP_UNDER_GET];
        Assert.That(kinds.SelectMany(Buffs(unit).GetSpecialBuffList).Select(entry => entry.ibuff.AddType),
            Does.Contain(MOD));
    }

    [Test]
    public void Special_buffs_of_skills_can_be_removed_but_those_of_mods_stay()
    {
        var hero = Place(Joan, true, 4, 5);
        Started(hero);
        // Three slots hold the same row, the middle one as a MOD. Only the origin can tell it from
        // its neighbours.
        for (int i = 0; i < 3; i++)
            Registry.addPassiveBuff(hero, Row(BUFF_REVIVAL, 50, value2: 1), HeroSkill.TARGET.SELF,
                i == 1 ? MOD : PASSIVE, i, 0, true, false);
        Buffs(hero).RemoveAllSpecialBuff();
        Assert.That(Buffs(hero).GetSpecialBuffList(BUFF_REVIVAL).Select(entry => entry.ibuff.AddType),
            Is.EqualTo([MOD]));
    }

    [Test]
    public void Revival_buff_returns_until_it_is_used_up()
    {
        SceneObject hero = Place(Joan, true, 4, 5), helper = Place(Siegfried, true, 4, 8);
        Started(hero, helper);
        // value2 is the number of uses: two for the hero's own revival and one for the helper's
        // support.
        var own = Row(BUFF_REVIVAL, 50, value2: 2);
        Registry.addPassiveBuff(hero, own, HeroSkill.TARGET.SELF, PASSIVE, 6, 0, true, false);
        Registry.addPassiveBuff(helper, Row(BUFF_SUPPORT_REVIVAL, 30, value2: 1), HeroSkill.TARGET.SELF, PASSIVE, 6, 0,
            true, false);

        for (int life = 0; life < 2; life++)
        {
            // Asking for the script also uses up one revival, so the second pass takes the last
            // one.
            Assert.That(Buffs(hero).GetRevivalBuffScript(isSupport: false), Is.EqualTo(own), $"life {life}");
            Registry.removeAllBuff(hero, true);
            // The last two flags are swapped compared with the first registration: the buff is
            // added again after a death, which must not refill its uses.
            Registry.addPassiveBuff(hero, own, HeroSkill.TARGET.SELF, PASSIVE, 6, 0, false, true);
        }
        Assert.That((Buffs(hero).IsPossibleRevival(), Buffs(hero).getBuffExist(BUFF_REVIVAL)),
            Is.EqualTo((false, false)));

        var supporter = Buffs(hero).GetSupporterBuffHandler();
        Assert.That(supporter, Is.EqualTo(Buffs(helper)));
        // Spends the helper's only support, after which the hero finds no supporter and the row is
        // gone from the helper.
        supporter!.GetRevivalBuffScript(isSupport: true);
        Assert.That((Buffs(hero).GetSupporterBuffHandler(), Buffs(helper).passiveList.Count),
            Is.EqualTo(((StageBuffHandler?)null, 0)));
    }

    [Test]
    public void Hit_below_two_thresholds_gives_the_buff_of_the_higher_one_and_no_kind_twice()
    {
        var hero = Place(Joan, true, 4, 5);
        Started(hero);
        BuffScript strong = Row(BUFF_RATE_ATK, 50), weak = Row(BUFF_RATE_ATK, 20), shield = Row(BUFF_RATE_DEF, 30);
        // In these rows the value is the health threshold and the timer carries the id of the row
        // to grant.
        foreach (var (threshold, grant) in (ReadOnlySpan<(float, BuffScript)>)[(30, weak), (20, shield), (50, strong),
            (10, shield)])
            Registry.addPassiveBuff(hero, Row(BUFF_HP_UNDER_GET, threshold, timer: grant.ID, value2: 1),
                HeroSkill.TARGET.SELF, PASSIVE, 6, (int)threshold, true, false);

        var status = hero.Get<StageUnitStatus>()!;
        Hp(hero, 60);
        // Takes 40 from 60 percent and leaves 20, which reaches 50, 30 and 20. Attack comes from
        // the row at 50 and defence from the one at 20; the one at 30 gives way as it grants
        // attack too.
        status.updateCurrentHP(status.GetBaseHP() * 40 / 100);
        Assert.That(Buffs(hero).getActiveBuffScripts(), Is.EqualTo([strong, shield]));
        Assert.That(Buffs(hero).GetSpecialBuffList(BUFF_HP_UNDER_GET).Select(entry => entry.hpRate),
            Is.EqualTo([30, 10]), "thresholds whose buffs were given are removed");

        Buffs(hero).removeAllBuff(false);
        // Another 15 percent leaves 5 and passes the threshold of 10. The row at 30 gives nothing,
        // because the health was below 30 before this hit.
        status.updateCurrentHP(status.GetBaseHP() * 15 / 100);
        Assert.That(Buffs(hero).getActiveBuffScripts(), Is.EqualTo([shield]), "the remaining thresholds still work");
    }

    /// <summary>
    /// Sets the health directly in percent of the base, without a hit. Integer division rounds
    /// down.
    /// </summary>
    static void Hp(SceneObject unit, int percent)
    {
        var status = unit.Get<StageUnitStatus>()!;
        status.SetHP(status.GetBaseHP() * percent / 100);
    }

    /// <summary>
    /// Sets only the flag that lets passive buffs reach a unit; the AI itself isn't started.
    /// </summary>
    static void Started(params SceneObject[] units)
    {
        foreach (var unit in units) unit.Get<StageAIHandler>()!.isAIStart = true;
    }

    static float[] Values(Unit.BUFF_KIND kind, params SceneObject[] units) =>
        [.. units.Select(unit => Buffs(unit).getBuffValue(kind))];

    [Test]
    public void Hero_who_returns_to_the_field_gets_only_the_revivals_that_are_left()
    {
        var hero = Place(Joan, true, 4, 5);
        Started(hero);
        for (int slot = 0; slot < 2; slot++)
            Registry.addPassiveBuff(hero, Row(BUFF_REVIVAL, 50, value2: 1), HeroSkill.TARGET.SELF, PASSIVE, slot, 0,
                true, false);
        // Uses one revival, which is taken from slot 0. When the hero returns, that slot may not
        // be filled again, while slot 1 still may.
        Buffs(hero).UseRevival();
        Assert.That(
            ((int[])[0, 1]).Select(slot =>
                Buffs(hero).IsSpecialBuffAddOK(false, false, BUFF_REVIVAL, PASSIVE, slot, 0)),
                Is.EqualTo(new[] { false, true }));
    }

    [Test]
    public void Same_buff_of_two_givers_counts_twice()
    {
        SceneObject[] givers = [Place(Siegfried, true, 4, 5), Place(Joan, true, 4, 8)];
        var ally = Place(Quixote, true, 4, 11);
        Started([.. givers, ally]);
        var row = Row(BUFF_RATE_ATK, 10);
        foreach (var giver in givers)
            Registry.addPassiveBuff(giver, row, HeroSkill.TARGET.TEAM, PASSIVE, 6, 0, true, false);
        // Each giver gets 10 from the other, and the ally gets 10 from both. Treating equal rows
        // as one would leave the ally at 10.
        Assert.That(Values(BUFF_RATE_ATK, [.. givers, ally]), Is.EqualTo([10, 10, 20]));
    }
}
