/*
 * Checks when the visual effects of buffs appear, fade and end, which doesn't always coincide with
 * the buffs themselves. A row names its effect and tells through EffectLoop whether it lasts as
 * long as the buff or plays once. Tests move buff timers with Tick and the running scene with
 * Seconds, then look into the handler's effectList or ask isExistEffect. The window must be open
 * before buffs are given, since without one no effects are created.
 */
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game.Tests;

public sealed class BuffEffectTests : BuffBed
{
    [SetUp]
    public void OpenWindow() => Loop.View.HasWindow = true;

    [Test]
    public void Lasting_effect_ends_with_the_last_buff_that_needs_it()
    {
        var hero = Place(Joan, true, 5, 5);
        // Three buffs share one effect. The counts are taken before each tick, so they show the
        // start and the states after ticks 1, 2 and 3; only the last finds no buff left.
        foreach (float timer in (float[])[0.1f, 0.2f, 0.3f])
            Give(hero, Row(BUFF_RATE_ATK, 10, timer, effect: "fx_up_attack", lasting: true));
        var counts = new List<int>();
        for (int i = 0; i < 4; i++)
        {
            counts.Add(Buffs(hero).effectList.Count);
            Tick(hero);
        }
        Assert.That(counts, Is.EqualTo([1, 1, 1, 0]));
    }

    [Test]
    public void Short_effect_ends_before_its_buff_and_can_be_shown_again()
    {
        var hero = Place(Joan, true, 5, 5);
        // With timer -1 the buff stays active, so the end of the effect can't come from the end of
        // the buff.
        var heal = Row(BUFF_REGEN_HP, 1, timer: -1, effect: "fx_heal");
        for (int time = 0; time < 3; time++)
        {
            Give(hero, heal);
            Assert.That(Buffs(hero).isExistEffect("fx_heal"), Is.True);
            Seconds(1.4f);
            Assert.That(Buffs(hero).isExistEffect("fx_heal"), Is.False,
                "the effect ends although the buffs are active");
        }

        // The tuple below assigns from left to right, so the hero is hidden and shown again with
        // no time in between.
        Give(hero, heal);
        (hero.Active, hero.Active) = (false, true);
        Assert.That(Buffs(hero).isExistEffect("fx_heal"), Is.False,
            "the effect isn't continued after the unit was hidden");
    }

    [Test]
    public void Lasting_effect_continues_after_a_short_one_of_the_same_kind()
    {
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(BUFF_REGEN_HP, 1, timer: -1, effect: "fx_heal"));
        Give(hero, Row(BUFF_RATE_ATK, 10, timer: 60, effect: "fx_heal", lasting: true));
        // This is long enough for the short effect to end, as the test above shows. The lasting
        // row asks for the same effect name and must keep it alive.
        Seconds(1.4f);
        Assert.That(Buffs(hero).isExistEffect("fx_heal"));
    }

    [Test]
    public void Window_that_opens_during_a_battle_shows_the_lasting_effects_of_earlier_buffs()
    {
        Loop.View.HasWindow = false;
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(BUFF_RATE_ATK, 10, timer: 60, effect: "fx_up_attack", lasting: true));
        Give(hero, Row(BUFF_REGEN_HP, 1, timer: -1, effect: "fx_heal"));
        Tick(hero);
        Assert.That(Buffs(hero).effectList, Is.Empty);
        // The next tick makes up for the missed lasting effect only. The healing buff is still
        // active too, but its effect plays once and its moment has passed.
        Loop.View.HasWindow = true;
        Tick(hero);
        Assert.That(Buffs(hero).effectList.Select(effect => effect.Name), Is.EqualTo(["fx_up_attack"]));
    }

    [TestCase(Unit.BUFF_SORT.BUFF, true, TestName = "Effect of an advantage gets pale, so that it doesn't hide the fight")]
    [TestCase(Unit.BUFF_SORT.DEBUFF, false, TestName = "Effect that explains why a unit stands still remains clear")]
    public void Lasting_effect_gets_pale(Unit.BUFF_SORT sort, bool isPale)
    {
        var hero = Place(Joan, true, 5, 5);
        Give(hero, Row(BUFF_RATE_ATK, 10, timer: 60, sort: sort, effect: "fx_up_attack", lasting: true));
        var effect = Buffs(hero).effectList[0].Get<FloatingParticlesEffect>()!;
        Assert.That(effect.Visibility, Is.EqualTo(1), "every effect begins clearly");
        Seconds(3);
        // Both cases use the same kind, effect and time, so only the sort decides whether
        // visibility falls below 0.6.
        Assert.That(effect.Visibility < 0.6f, Is.EqualTo(isPale));
    }

    [TestCase(Joan, true, true)]
    [TestCase(Joan, false, false)]
    [TestCase(Wolf, true, false)]
    public void Effects_of_passive_buffs_are_not_shown_on_monsters_and_those_of_giants_never(int id, bool isViewed,
        bool isShown)
    {
        var unit = Place(id, true, 5, 5);
        unit.Get<StageAIHandler>()!.isAIStart = true;
        // The switch must be set before the buff is added. In all three cases the buff itself has
        // to exist, and only its effect may be missing.
        Buffs(unit).isViewEffect = isViewed;
        Field.buffmanager.addPassiveBuff(unit, Row(BUFF_RATE_ATK, 10, effect: "fx_up_attack", lasting: true),
            HeroSkill.TARGET.SELF, true, false);
        Assert.That((Buffs(unit).getBuffExist(BUFF_RATE_ATK), Buffs(unit).isExistEffect("fx_up_attack")),
            Is.EqualTo((true, isShown)));
    }
}
