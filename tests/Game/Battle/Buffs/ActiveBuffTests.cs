/*
 * Checks the rules by which a unit's StageBuffHandler accepts, counts, refuses and ends buffs.
 * Each test places a fresh unit, adds rows to the buff table with Row or Debuff and hands them
 * over with Give. Time passes only through Tick, which calls the handler's repeat, and one tick
 * takes 0.1 seconds off a timer. Results are read back from the handler as counts, summed values,
 * active rows or change events. One test goes through CommandNetworkManager instead, to feed the
 * unit text records.
 */
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

public sealed class ActiveBuffTests : BuffBed
{
    [Test]
    public void Buff_of_five_seconds_lasts_fifty_ticks_and_twice_as_long_after_a_linked_skill()
    {
        SceneObject hero = Place(Joan, true, 5, 5), giver = Place(Siegfried, true, 5, 8);
        Give(hero, Row(BUFF_RATE_ATK, 10), giver);
        // The flag must be set between the gifts: the first row came before it and ends at tick
        // 50, while the second gets 10 seconds and ends at tick 100. The third has timer -1 and
        // doesn't run out.
        giver.Get<StageAnimationHandler>()!.isLinkSkill = true;
        Give(hero, Row(BUFF_RATE_DEF, 10), giver);
        Give(hero, Row(BUFF_RATE_CRITICAL, 10, timer: -1), giver);

        Tick(hero, 49);
        Assert.That(Buffs(hero).getBuffCount(), Is.EqualTo(3));
        Tick(hero);
        Assert.That(Buffs(hero).getBuffExist(BUFF_RATE_ATK), Is.False);
        Tick(hero, 50);
        Assert.That(Buffs(hero).getActiveBuffScripts().Select(row => row.Kind), Is.EqualTo([BUFF_RATE_CRITICAL]));
    }

    [Test]
    public void Hero_slot_is_told_which_sorts_of_buffs_there_are()
    {
        var hero = Place(Joan, true, 5, 5);
        var events = new List<(bool, bool)>();
        Buffs(hero).OnChangeBuffDebuffEvent += (isBuff, isDebuff) => events.Add((isBuff, isDebuff));
        Give(hero, Debuff(BUFF_RATE_ATK, -10, timer: 0.1f));
        Give(hero, Row(BUFF_RATE_ATK, 10, timer: 0.2f));
        Tick(hero, 2);
        // The events follow the gifts and then the ticks: debuff alone, both, the buff alone after
        // tick 1 ends the 0.1 second debuff, and nothing after tick 2.
        Assert.That(events, Is.EqualTo(new[] { (false, true), (true, true), (true, false), (false, false) }));
    }

    [Test]
    public void Several_buffs_can_end_in_one_tick()
    {
        var hero = Place(Joan, true, 5, 5);
        // Rows that end together stand side by side and also behind a longer one, so a loop that
        // skips an element after a removal would leave a buff too many.
        foreach (float timer in (float[])[0.1f, 0.1f, 0.3f, 0.1f, 0.2f]) Give(hero, Row(BUFF_RATE_ATK, 10, timer));
        Tick(hero);
        // The timers of 0.3 and 0.2 have lost one tick and kept their order. Rounding hides the
        // error of float subtraction.
        Assert.That(Buffs(hero).buffList.Select(buff => MathF.Round(buff.removeTime, 3)), Is.EqualTo([0.2f, 0.1f]));
        Assert.That(Buffs(hero).getBuffValue(BUFF_RATE_ATK), Is.EqualTo(20));

        // Five ticks would use up both remaining timers if they still ran.
        Controller.pauseBuffTimer();
        Tick(hero, 5);
        Assert.That(Buffs(hero).getBuffCount(), Is.EqualTo(2), "buffs don't expire while their timers are paused");
    }

    [Test]
    public void Equal_buffs_add_up_but_a_looped_skill_gives_its_buff_once()
    {
        SceneObject hero = Place(Joan, true, 5, 5), first = Place(Siegfried, true, 5, 8),
            second = Place(Quixote, true, 5, 10);
        var row = Row(BUFF_RATE_ATK, 10);
        // The same row from the same giver counts once while isLoop is set, but another giver adds
        // its own: 10 + 10 = 20. The two gifts without isLoop below both count, which makes 40.
        for (int i = 0; i < 3; i++) Give(hero, row, first, isLoop: true);
        Give(hero, row, second, isLoop: true);
        Assert.That(Buffs(hero).getBuffValue(BUFF_RATE_ATK), Is.EqualTo(20));
        Give(hero, row, first);
        Give(hero, row, first);
        Assert.That(Buffs(hero).getBuffValue(BUFF_RATE_ATK), Is.EqualTo(40));

        Buffs(hero).RemoveLoopSkillPassive(first);
        // Of the four buffs only the looped one from this giver goes. Its two ordinary ones and
        // the looped one of the second giver stay.
        Assert.That(Buffs(hero).getBuffCount(), Is.EqualTo(3));
    }

    [TestCase(0, 0, 0)]
    [TestCase(30, 20, 40)]
    [TestCase(100, 100, 100)]
    public void Resistance_is_a_chance_to_avoid_a_debuff(float resistance, int least, int most)
    {
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(BUFF_STUN_RESIST, resistance));
        var stun = Debuff(BUFF_STUN);
        int resisted = 0;
        // The check is asked directly and the stun is never given, so the hero is in the same
        // state for all 100 rolls. At 30 percent about 30 are expected, with a standard deviation
        // of roughly 4.6. At 0 and 100 the result must be exact.
        for (int i = 0; i < 100; i++)
            if (Buffs(hero).CheckDebuffResist(stun)) resisted++;
        Assert.That(resisted, Is.InRange(least, most));
    }

    [Test]
    public void Each_resistance_protects_only_against_the_debuff_in_its_name()
    {
        const string Suffix = "_RESIST";
        var kinds = Enum.GetValues<Unit.BUFF_KIND>();
        var debuffs = kinds.Select(kind => Debuff(kind)).ToList();
        // A hero with a resistance of its own could avoid further debuffs and blur the result.
        int plain = StageUnitScript.GET_LIST()
            .First(unit => unit is { kind: Unit.KIND.HERO, resistance: Unit.RESISTANCE.NONE }).id;
        foreach (var shield in kinds.Where(kind => $"{kind}".EndsWith(Suffix, StringComparison.Ordinal)))
        {
            var hero = Place(plain, true, 5, 5);
            Give(hero, Row(shield, 100));
            string[] avoided = [.. debuffs.Where(Buffs(hero).CheckDebuffResist).Select(script => $"{script.Kind}")];
            // For example, BUFF_STUN_RESIST leaves BUFF_STUN. Below, a trailing 2 is cut from the
            // avoided names, so numbered variants of a debuff count as the same one.
            string own = $"{shield}"[..^Suffix.Length];
            // The resistance against all debuffs is rolled separately.
            Assert.That(avoided.Select(name => name.TrimEnd('2')).Distinct(),
                Is.EqualTo(shield == BUFF_BAD_BUFF_IMMUNE_RESIST ? [] : new[] { own }), $"{shield}");
        }
    }

    [Test]
    public void Each_immunity_blocks_only_its_sort_of_buffs()
    {
        // Each row contains the immunity of the unit and whether it still accepts a buff, a debuff and a special
        // debuff.
        (Unit.BUFF_KIND Shield, bool Buff, bool Debuff, bool Stubborn)[] cases =
        [
            (NONE, true, true, true), (BUFF_SUPER_DEF, true, false, false), (BUFF_BAD_BUFF_IMMUNE, true, false, true),
            (BUFF_GOOD_BUFF_IMMUNE, false, true, true),
        ];
        foreach (var (shield, buff, debuff, stubborn) in cases)
        {
            // A new hero for each case keeps the immunities from adding up.
            var hero = Place(Joan, true, 5, 5);
            if (shield != NONE)
                Give(hero,
                    Row(shield, sort: shield == BUFF_GOOD_BUFF_IMMUNE ? Unit.BUFF_SORT.DEBUFF : Unit.BUFF_SORT.BUFF));
            // Only the sort differs between the three gifts, so it must be the sort and not the
            // kind or value that decides. Accepted rows stay on the hero, hence the comparison
            // with the count before.
            bool Takes(Unit.BUFF_SORT sort)
            {
                int before = Buffs(hero).getBuffCount();
                Give(hero, Row(BUFF_RATE_ATK, 1, sort: sort));
                return Buffs(hero).getBuffCount() > before;
            }
            Assert.That((Takes(Unit.BUFF_SORT.BUFF), Takes(Unit.BUFF_SORT.DEBUFF), Takes(Unit.BUFF_SORT.DEBUFF_SP)),
                Is.EqualTo((buff, debuff, stubborn)), $"{shield}");
        }
    }

    [Test]
    public void Immunity_also_removes_the_buffs_that_it_blocks()
    {
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(BUFF_SUPER_DEF));
        Give(hero, Row(BUFF_RATE_ATK, 10));
        // BUFF_SUPER_DEF refuses special debuffs, so this row is never added and can't clear the
        // attack buff.
        Give(hero, Row(BUFF_GOOD_BUFF_IMMUNE, sort: Unit.BUFF_SORT.DEBUFF_SP), null);
        Assert.That(Buffs(hero).getBuffExist(BUFF_RATE_ATK), Is.True, "an invulnerable unit ignores the new immunity");

        // Called directly, the removal takes the attack buff but spares BUFF_SUPER_DEF, although
        // both have the sort BUFF.
        Buffs(hero).RemoveBuffAtImmuneBuff(BUFF_GOOD_BUFF_IMMUNE);
        Assert.That(Buffs(hero).getActiveBuffScripts().Select(row => row.Kind), Is.EqualTo([BUFF_SUPER_DEF]));
    }

    [Test]
    public void Invalid_buff_records_from_a_log_are_ignored()
    {
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(BUFF_RATE_ATK, 10));
        var feed = new CommandNetworkManager(CommandNetworkManager.MODE.CLIENT);
        string id = hero.Get<CommandName>()!.id;
        // Indexes out of range, text in place of a number and missing fields must neither throw
        // nor change the two lists.
        foreach (string record in (string[])["14&7", "14&-1", "14&x", "14", "15&null,1", "15&null,-5,False,False,False",
            "38&null,7000,True,1,0,0"])
            feed.addPacket($"0,0,{id},{record}");
        feed.updateCommand(0);
        Assert.That((Buffs(hero).getBuffCount(), Buffs(hero).passiveList.Count), Is.EqualTo((1, 0)));

        // A valid record with the same beginning does remove the buff, which shows that the feed
        // works and the others were refused for their content.
        feed.addPacket($"0,0,{id},14&0");
        feed.updateCommand(0);
        Assert.That(Buffs(hero).getBuffCount(), Is.Zero);
    }

    [Test]
    public void Unit_reports_whether_it_has_buffs_and_debuffs()
    {
        var hero = Place(Joan, true, 5, 5);
        (bool, bool) told = default;
        Buffs(hero).OnChangeBuffDebuffEvent += (buff, debuff) => told = (buff, debuff);
        Give(hero, Debuff(BUFF_RATE_DEF, -10, timer: 0.2f));
        Assert.That(told, Is.EqualTo((false, true)));
        Give(hero, Row(BUFF_RATE_ATK, 10));
        Assert.That(told, Is.EqualTo((true, true)));
        Tick(hero, 2);
        Assert.That(told, Is.EqualTo((true, false)));
    }
}
