/*
 * Checks for the kinds of buffs that they do what they promise and leave the unit as it was. The
 * main test runs once per enum member except NONE: it notes a baseline, gives the buff, compares a
 * value or a condition, removes it and compares the baseline again. Two tables feed it, readers
 * for kinds that change a number and states for kinds that switch a condition, while BuffKinds
 * tells whether the number is a percentage. Further tests cover what this scheme can't, such as
 * sums of buffs, healing and summoned units.
 */
using System.Text.Json;
using static Fablemarch.Battle.BuffValueType;
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

/// <summary>
/// A new enum member is picked up by the main test without a change here. Without an entry in
/// readers or states, though, only its presence, its value and the state after its removal are
/// checked.
/// </summary>
public sealed class BuffKindTests : BuffBed
{
    /// <summary>
    /// As a percentage this turns 500 into 600, and as a plain addition into 520.
    /// </summary>
    const float Value = 20;

    /// <summary>The value that each kind changes, measured on its holder. The second unit is an enemy.</summary>
    static readonly Dictionary<Unit.BUFF_KIND, Func<SceneObject, SceneObject, float>> readers = new()
    {
        [BUFF_RATE_MAX_HP] = (unit, _) => Data(unit).GetBaseMaxHP(),
        [BUFF_RATE_ATK] = (unit, _) => Data(unit).GetBaseATK(null),
        [BUFF_RATE_DEF] = (unit, _) => Data(unit).GetBaseDEF(null),
        [BUFF_RATE_ATK_SPEED] = (unit, _) => Data(unit).GetBaseATKSpeed(),
        [BUFF_RATE_MOVE_SPEED] = (unit, _) => Data(unit).GetMovingSpeed(),
        [BUFF_RATE_CRITICAL] = (unit, _) => Data(unit).GetBaseCriticalRate(),
        [BUFF_RATE_CRITICAL_DAMAGE] = (unit, _) => Data(unit).GetBaseCriticalValue(),
        [BUFF_RATE_RANDOM_DAMAGE] = (unit, _) => Data(unit).GetBaseRandomDamage(),
        [BUFF_RATE_REGEN_HP] = (unit, _) => Data(unit).GetBaseRegenHP(),
        [BUFF_RATE_BREAK_REGEN_HP] = (unit, _) => Data(unit).GetBaseBreakRegenHP(),
        [BUFF_RATE_ALL_STAT] = (unit, _) => Data(unit).GetBaseMaxHP(),
        [BUFF_HISTORY_ATK] = (unit, _) => Data(unit).GetBaseATK(null),
        [BUFF_HISTORY_DEF] = (unit, _) => Data(unit).GetBaseDEF(null),
        [BUFF_HISTORY_HP] = (unit, _) => Data(unit).GetBaseMaxHP(),
        [BUFF_HISTORY_ATK_SPEED] = (unit, _) => Data(unit).GetBaseATKSpeed(),
        [BUFF_HISTORY_MOVE_SPEED] = (unit, _) => Data(unit).GetMovingSpeed(),
        [BUFF_MYTH_ATK] = (unit, _) => Data(unit).GetBaseATK(null),
        [BUFF_MYTH_DEF] = (unit, _) => Data(unit).GetBaseDEF(null),
        [BUFF_MYTH_HP] = (unit, _) => Data(unit).GetBaseMaxHP(),
        [BUFF_MYTH_ATK_SPEED] = (unit, _) => Data(unit).GetBaseATKSpeed(),
        [BUFF_MYTH_MOVE_SPEED] = (unit, _) => Data(unit).GetMovingSpeed(),
        [BUFF_LITERATURE_ATK] = (unit, _) => Data(unit).GetBaseATK(null),
        [BUFF_LITERATURE_DEF] = (unit, _) => Data(unit).GetBaseDEF(null),
        [BUFF_LITERATURE_HP] = (unit, _) => Data(unit).GetBaseMaxHP(),
        [BUFF_LITERATURE_ATK_SPEED] = (unit, _) => Data(unit).GetBaseATKSpeed(),
        [BUFF_LITERATURE_MOVE_SPEED] = (unit, _) => Data(unit).GetMovingSpeed(),
        [BUFF_COUNT] = (unit, _) => Actor(unit).maxBattlePoint3,
    };

    /// <summary>Conditions that are true only while a unit has a buff of the kind.</summary>
    static readonly Dictionary<Unit.BUFF_KIND, Func<SceneObject, SceneObject, bool>> states = new()
    {
        [BUFF_STUN] = (unit, _) => Actor(unit).isStun && Actor(unit).debuffMove && Buffs(unit).isUnusualCondition(),
        [BUFF_SLEEP] = (unit, _) => Actor(unit).isSleep && Buffs(unit).isUnusualCondition(),
        [BUFF_DONT_MOVE] = (unit, _) => Actor(unit).isDontMove && Buffs(unit).isUnusualCondition(),
        [BUFF_FEAR] = (unit, _) => Actor(unit).isFear && !Buffs(unit).IsChainAttackCondition(),
        [BUFF_SILENCE] = (unit, _) => Buffs(unit).isUnusualCondition(),
        [BUFF_PROVOKE] = (unit, foe) => Actor(unit).provokeTarget == foe && Buffs(unit).getProvokeBuffExist(),
        [BUFF_DONT_TARGET] = (unit, foe) => Buffs(unit).CheckDontTarget(foe),
        [BUFF_CHANCE_NORMAL_ATK] = (unit, _) => Buffs(unit).chanceAtkCount == 3,
        [BUFF_HOT_IMMUNE] = (unit, _) => Buffs(unit).IsEnviromentImmune(1),
        [BUFF_RAIN_IMMUNE] = (unit, _) => Buffs(unit).IsEnviromentImmune(2),
        [BUFF_SNOW_IMMUNE] = (unit, _) => Buffs(unit).IsEnviromentImmune(3),
        [BUFF_COLD_IMMUNE] = (unit, _) => Buffs(unit).IsEnviromentImmune(4),
        [BUFF_GRAVITY_IMMUNE] = (unit, _) => Buffs(unit).IsEnviromentImmune(5),
        [BUFF_MAGNETIC_IMMUNE] = (unit, _) => Buffs(unit).IsEnviromentImmune(6),
        [BUFF_ENV_IMMUNE] = (unit, _) => Enumerable.Range(1, 7).All(Buffs(unit).IsEnviromentImmune),
        [BUFF_REVIVAL] = (unit, _) => Buffs(unit).IsPossibleRevival(),
        [BUFF_SUPPORT_REVIVAL] = (unit, _) => Buffs(unit).IsPossibleSupportRevival(),
    };

    /// <summary>The effect of these kinds remains after the buff, until it is used.</summary>
    static readonly Unit.BUFF_KIND[] kept = [BUFF_REVIVAL, BUFF_SUPPORT_REVIVAL];

    /// <summary>
    /// NONE stands for no buff and has no effect to measure.
    /// </summary>
    static IEnumerable<Unit.BUFF_KIND> Kinds => Enum.GetValues<Unit.BUFF_KIND>().Where(kind => kind != NONE);

    static HeroBattleData Data(SceneObject unit) => unit.Get<HeroBattleData>()!;

    static StageAnimationHandler Actor(SceneObject unit) => unit.Get<StageAnimationHandler>()!;

    /// <summary>
    /// The comparison ignores order but not number, so a missing row and a duplicate one both fail.
    /// </summary>
    [Test]
    public void Table_contains_every_kind_of_buff() =>
    Assert.That(BuffKinds.All.Select(row => row.Kind), Is.EquivalentTo(Enum.GetValues<Unit.BUFF_KIND>()));

    [Test]
    public void Each_kind_of_buff_has_texts_under_its_name()
    {
        using var buffs =
            JsonDocument.Parse(File.ReadAllText(Path.Combine(FolderFiles.Find("content"), "world", "buffs.json")));
        // Name and number must both agree with the enum, so renaming or renumbering a member
        // requires the same change in buffs.json.
        Assert.That(buffs.RootElement.GetProperty("kinds").EnumerateArray()
            .Select(kind => (kind.GetProperty("member").GetString(), kind.GetProperty("id").GetInt32())),
            Is.EquivalentTo(Enum.GetValues<Unit.BUFF_KIND>().Select(kind => ($"{kind}", (int)kind))));
    }

    [TestCaseSource(nameof(Kinds))]
    public void Each_kind_of_buff_has_its_effect_and_leaves_nothing_behind(Unit.BUFF_KIND kind)
    {
        SceneObject hero = Place(HeroFor(kind), true, 8, 7, rank: 50), foe = Place(Wolf, false, 12, 7);
        // This has to come before the baselines are read. Otherwise its changes to the hero would
        // look like those of the buff.
        Actor(hero).ChangeMaxBattlePoint();
        var (holder, row) = (Buffs(hero), BuffKinds.Of(kind));
        // Kinds without a reader get 0, which is not used later.
        float before = readers.GetValueOrDefault(kind)?.Invoke(hero, foe) ?? 0;
        string trace = Trace(hero);

        // The value of a summon buff is the id of a unit. An immunity against buffs must be a debuff, or it would
        // remove itself.
        var script = kind == BUFF_SUMMON
            ? Row(kind, Wolf, 1, 1)
            : Row(kind, Value, 1, 3, kind == BUFF_GOOD_BUFF_IMMUNE ? Unit.BUFF_SORT.DEBUFF_SP : Unit.BUFF_SORT.BUFF);
        // The foe is the giver because the condition for BUFF_PROVOKE expects it as the provoked
        // unit's target. The second value of 3 is what the condition for BUFF_CHANCE_NORMAL_ATK
        // looks for.
        Give(hero, script, foe);
        Assert.That((holder.getBuffExist(kind), holder.getBuffValue(kind)), Is.EqualTo((true, script.Value)));
        if (states.TryGetValue(kind, out var holds)) Assert.That(holds(hero, foe), Is.True);
        // The tolerance is relative: for an expected 600, results from 591 to 609 pass.
        if (readers.TryGetValue(kind, out var read))
            Assert.That(read(hero, foe),
                Is.EqualTo(row.Reading == Percent ? before * (1 + Value / 100) : before + Value).Within(1.5f).Percent);

        // Ten ticks use up the timer of one second. Kinds marked Still must outlast it, and for
        // the others nothing is claimed until the removal below.
        Tick(hero, 10);
        if (row.Still) Assert.That(holder.getBuffExist(kind), Is.True, "this kind doesn't expire");
        holder.removeAllBuff(false);
        Assert.That((holder.getBuffExist(kind), holder.getBuffValue(kind)), Is.EqualTo((false, 0f)));
        // The variable is null for kinds without a condition. The two revival kinds are left out
        // because their effect waits to be used.
        if (holds != null && !kept.Contains(kind)) Assert.That(holds(hero, foe), Is.False);
        // Equal texts mean that counters such as isCantMove were lowered as often as they were
        // raised.
        Assert.That(Trace(hero), Is.EqualTo(trace));
    }

    [Test]
    public void Buff_values_are_added_before_they_apply_and_swapping_two_stats_needs_no_value()
    {
        var hero = Place(Joan, true, 5, 5);
        float attack = Data(hero).GetBaseATK(null), defence = Data(hero).GetBaseDEF(null);
        // The value is 0, so the swap must follow from the kind alone. Its timer is one tick long,
        // so that the Tick below restores the stats before the sum is tested.
        Give(hero, Row(BUFF_STAT_CHANGE, 0, 0.1f));
        Assert.That((Data(hero).GetBaseATK(null), Data(hero).GetBaseDEF(null)),
            Is.EqualTo(((int)defence, (int)attack)));
        Tick(hero);
        Give(hero, Row(BUFF_RATE_ATK, 10));
        Give(hero, Row(BUFF_RATE_ATK, 20));
        // 10 and 20 give a factor of 1.3. Applied one after the other they would give 1.1 * 1.2 =
        // 1.32.
        Assert.That(Data(hero).GetBaseATK(null), Is.EqualTo(attack * 1.3f).Within(1));
    }

    [TestCase(-98)]
    [TestCase(-120)]
    public void Attack_ends_within_a_few_seconds_however_much_debuffs_slow_it(float speed)
    {
        SceneObject hero = Place(Joan, true, 8, 7), foe = Place(Wolf, false, 10, 7);
        // The second case takes away more than 100, where a duration divided by the remaining
        // speed could become negative or endless. The result must stay between 2 and 8 all the
        // same.
        Give(hero, Debuff(BUFF_RATE_ATK_SPEED, speed));
        Assert.That(Actor(hero).playSKill0(foe), Is.InRange(2, 8));
    }

    [TestCase(1000, 10, 50, 150)]
    [TestCase(999, 10, 0, 99)]
    public void Healing_is_a_share_of_the_full_health(int most, float percent, float more, int healed)
    {
        var hero = Place(Joan, true, 5, 5);
        // The bonus must be active first, since the healing below takes effect when it is given,
        // without a tick.
        Give(hero, Row(BUFF_REGEN_HP_RATE, more));
        var status = hero.Get<StageUnitStatus>()!;
        // Health starts at 1 to leave room for the healing, and this 1 is subtracted again below.
        status.SetHP(1);
        float share = percent * (1 + more / 100) / 100;
        Give(hero, Row(BUFF_REGEN_HP, percent));
        // The cast cuts off fractions: 10 percent of 999 is 99.9 and heals 99.
        Assert.That(status.GetCurrentHP() - 1, Is.EqualTo((int)(share * status.GetBaseHP())));
        // The hero's real health decides the assertion above. Here the same share is applied to
        // the round number of the case: 10 * 1.5 / 100 = 0.15, and 0.15 * 1000 = 150.
        Assert.That((int)(share * most), Is.EqualTo(healed));
    }

    [Test]
    public void Summoned_units_hold_their_summoner_until_all_are_gone()
    {
        SceneObject hero = Place(Joan, true, 5, 5), foe = Place(Wolf, false, 15, 5);
        // This must come before the summoning, because it raises the number of units from the 2 in
        // the next row to 3.
        Give(hero, Row(BUFF_SUMMON_COUNT, 1.5f, timer: -1));
        Give(hero, Row(BUFF_SUMMON, Wolf, 5, 2), hero);
        // The newest buff is last in the list. ToList keeps the units at hand after the buff has
        // dropped them.
        var summons = ((BuffSummon)Buffs(hero).buffList[^1]).summons.ToList();
        // isCantMove is a counter and not a flag: each summoned unit adds one, and the summoner is
        // free only at 0.
        Assert.That((summons.Count, Actor(hero).isCantMove), Is.EqualTo((3, 3)));

        Buffs(hero).removeBuffInSummonDie(summons[0]);
        Assert.That(Actor(hero).isCantMove, Is.EqualTo(2), "a summoned unit that dies releases its summoner");
        // Fifty ticks are the 5 seconds of the summon buff. Its end must release the two remaining
        // holds and also do away with their units.
        Tick(hero, 50);
        Assert.That((Actor(hero).isCantMove, Actor(hero).debuffMove, Buffs(hero).getBuffExist(BUFF_SUMMON)),
            Is.EqualTo((0, false, false)));
        // The first unit is skipped because it was only reported as dead and not killed.
        Assert.That(summons.Skip(1).All(summon => summon == null || summon.Get<StageUnitStatus>()!.isDie()), Is.True);
        _ = foe;
    }

    [Test]
    public void Buffs_for_summoned_units_change_each_of_their_qualities()
    {
        SceneObject hero = Place(Joan, true, 5, 5),
            summon = Field.placementmanager.InitSummonObject(Wolf, new(7, 0, 5), Quaternion.Identity, hero, hero)!;
        // The summoned unit didn't come through Place, so its first frame is run here before its
        // values are read.
        Loop.Advance(0);
        (Unit.BUFF_KIND Kind, Func<HeroBattleData, float> Quality)[] kinds =
        [
            (BUFF_SUMMON_ATK, data => data.GetBaseATK(null)), (BUFF_SUMMON_DEF, data => data.GetBaseDEF(null)),
            (BUFF_SUMMON_HP, data => data.GetBaseMaxHP()),
            (BUFF_SUMMON_ATK_SPEED, data => data.GetBaseATKSpeed()),
            (BUFF_SUMMON_MOVE_SPEED, data => data.GetMovingSpeed()),
        ];
        // Both values are read anew for each kind, so earlier buffs are part of the baseline. A
        // value of 100 must double the quality of the summoned unit, within 0.05, and leave that
        // of the summoner exactly as it was.
        foreach (var (kind, quality) in kinds)
        {
            (float own, float plain) = (quality(Data(hero)), quality(Data(summon)));
            Give(hero, Row(kind, 100));
            Assert.That((quality(Data(hero)) / own, quality(Data(summon)) / plain),
                Is.EqualTo((1f, 2f)).Using<(float A, float B)>(
                    (a, b) => a.A == b.A && MathF.Abs(a.B - b.B) < 0.05f), $"{kind}");
        }
    }

    /// <summary>All values of a unit that buffs can change, as text.</summary>
    static string Trace(SceneObject unit)
    {
        // The comparison sees only what is listed here. If a new kind changes something else, add
        // it, or a leftover will go unnoticed.
        var data = Data(unit);
        var actor = Actor(unit);
        var buffs = Buffs(unit);
        return $"{data.GetBaseMaxHP()} {data.GetBaseATK(null)} {data.GetBaseDEF(null)} {data.GetBaseATKSpeed()} {data.GetMovingSpeed()} {data.GetBaseCriticalRate()} "
            +
            $"pinned {actor.isCantMove} held {actor.debuffMove} gauges {actor.maxBattlePoint3} {actor.maxBattlePoint4} provoked {actor.provokeTarget != null} "
            +
            $"burst {buffs.chanceAtkCount} weather {string.Join(' ', Enumerable.Range(1, 7).Select(buffs.IsEnviromentImmune))} buffs {buffs.getBuffCount()} {buffs.getPassiveBuffs().Count}";
    }

    /// <summary>
    /// A hero who accepts buffs of a kind. Some are limited to one race, and some heroes refuse certain kinds.
    /// </summary>
    static int HeroFor(Unit.BUFF_KIND kind)
    {
        // The row serves only to ask about the race and isn't added to the table. First throws if
        // no hero fits, so a kind that nobody can receive fails its test.
        var row = new BuffScript(Cells.Blank) { Kind = kind };
        return StageUnitScript.GET_LIST()
            .First(unit =>
                unit.kind == Unit.KIND.HERO && !Unit.IsResistanceBuff(unit.resistance, kind)
                && row.IsRaceBuffAddOK(unit.race)).id;
    }
}
