/*
 * Plays hits, buffs and chain attacks in a running battle and compares hit points, states and
 * effects before and after. Most tests use the two opposing units Blue and Red, while some place
 * heroes and foes of their own. A test sets up buffs or a state, causes the damage through Hit, an
 * animation handler or a manager, and lets game time pass with Seconds where the effect needs
 * frames. Hit points are read before the blow, because the checks rest on differences and not on
 * absolute values.
 */
namespace Fablemarch.Game.Tests;

public class HitTests : CombatBed
{
    [Test]
    public void Chain_attack_of_a_story_damages_an_invulnerable_boss([Values] bool isForced)
    {
        SceneObject[] heroes = [Place(1, isBlue: true, 8, 7), Place(3, isBlue: true, 8, 9),
            Place(7, isBlue: true, 8, 5)];
        var foe = Place(2004, isBlue: false, 14, 7, rank: 99);
        Fight();
        Seconds(0.1f);
        // Without this pause, ordinary attacks during the 20 seconds below could change the boss's
        // hit points and hide what the chain attack did.
        StageAIHandler.pauseAllAI();
        var status = foe.Get<StageUnitStatus>()!;
        Field.buffmanager.addPassiveBuff(foe, Row(Unit.BUFF_KIND.BUFF_SUPER_DEF, 1), HeroSkill.TARGET.SELF,
            IBuff.BUFF_ADD_TYPE.PASSIVE, 6, 0, true, false);
        int before = status.curHp;
        Field.chainAttackManager.SendChainAttackCommand(heroes[0], heroes[1], heroes[2], foe, isForced);
        Seconds(20);
        // A forced chain attack gets through BUFF_SUPER_DEF, while an unforced one must leave the
        // hit points as they were.
        Assert.That(status.curHp < before, Is.EqualTo(isForced));
    }

    [Test]
    public void Damage_comes_at_the_hits_of_the_clip_and_is_divided_between_them()
    {
        var acts = AnimationHandler(Blue);
        int before = HP(Red), slot = acts.enableNormalSkills[0];
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        Blue.Transform.Position = Red.Transform.Position - new Vector3(1.5f, 0, 0);
        float length = acts.playSKill0(Red);
        // The event's time belongs to the clip at its normal speed, so it is scaled to the length
        // at which the skill really plays. With a clip of 2 s played in 1 s, an event at 0.5 s
        // comes after 0.25 s.
        float hit = acts.aniSkills[slot]!.Clip.Events.First(moment => moment.Name == "DamageEvent").Time * length
            / acts.aniSkills[slot]!.Length;
        // Stops two frames before the hit. The three frames after the check end one frame past it,
        // so the loss of hit points is pinned to the event.
        Seconds(hit - 2 * FrameTime);
        Assert.That((State(Blue), HP(Red)), Is.EqualTo((ActorState.SKILL0, before)));
        Seconds(3 * FrameTime);
        Assert.That(HP(Red), Is.LessThan(before));
        Seconds(length);
        Assert.That(State(Blue), Is.EqualTo(ActorState.IDLE_BATTLE));
    }

    [Test]
    public void Thrown_object_is_not_shown_again_at_the_target()
    {
        Loop.View.HasWindow = true;
        var (norn, foe) = (Place(42, isBlue: true, 8, 7), Place(1004, isBlue: false, 10, 7));
        Seconds(0.5f);
        norn.Get<StageAIHandler>()!.setTarget(foe);
        norn.Get<ActorFxEvent>()!.DamageEvent(0);
        var marks = new List<FxEffect>();
        Loop.Scenes.Root.CollectBelow(marks);
        // Finding the hit effect also proves that effects were collected at all. Otherwise the
        // absence of the shot would mean nothing.
        Assert.That(marks.Select(mark => mark.Object.Name), Does.Contain("fx_hit_7").And.Not.Contain("fx_shot_7"));
    }

    [Test]
    public void Five_marks_show_the_target_of_a_skill()
    {
        Loop.View.HasWindow = true;
        var (norn, foe) = (Place(42, isBlue: true, 8, 7), Place(1004, isBlue: false, 10, 7));
        Seconds(0.5f);
        norn.Get<StageAIHandler>()!.setTarget(foe);
        // The foe may already carry effects, so the difference is compared and not the total.
        int before = Marks();
        StageActorFxEventManager.TargetEvent(norn.Get<ActorFxEvent>()!, 0);
        Assert.That(Marks() - before, Is.EqualTo(5));

        int Marks()
        {
            var marks = new List<FxEffect>();
            foe.CollectBelow(marks);
            return marks.Count;
        }
    }

    [Test]
    public void Unit_on_the_ground_takes_half_as_much_damage_again()
    {
        Assert.That(Hit(Red, Blue, 33), Is.EqualTo(33));
        KnockDown(Red, Blue);
        // 33 * 1.5 is 49.5, and the expected 49 shows that the fraction is dropped and not
        // rounded.
        Assert.That(Hit(Red, Blue, 33), Is.EqualTo(49));
    }

    [Test]
    public void Invulnerable_unit_takes_no_damage()
    {
        Give(Red, Row(Unit.BUFF_KIND.BUFF_SUPER_DEF));
        Assert.That(Hit(Red, Blue, 100), Is.Zero);
    }

    [Test]
    public void Reflected_damage_is_not_reflected_again()
    {
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_REVERSE_DAMAGE, 20));
        Give(Red, Row(Unit.BUFF_KIND.BUFF_REVERSE_DAMAGE, 50)); // The share of the unit that is hit counts.
        int before = HP(Blue);
        Assert.That(Hit(Red, Blue, 100), Is.EqualTo(100));
        // Red reflects 50 % of 100. If Blue reflected that in turn, Red would lose a further 20 %
        // of 50, which is 10.
        Assert.That(before - HP(Blue), Is.EqualTo(50));
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_SUPER_DEF));
        // The value of before is still the one from the start, so 50 is the loss from the first
        // hit and the second hit adds nothing.
        Assert.That((Hit(Red, Blue, 100), before - HP(Blue)), Is.EqualTo((100, 50)),
            "an invulnerable attacker loses nothing");
    }

    [Test]
    public void Curse_turns_healing_into_damage()
    {
        // Healing needs room below the maximum, or the gain of 50 could not show.
        Hit(Red, Blue, 500);
        int before = HP(Red);
        AnimationHandler(Red).playRegenHP(50);
        Assert.That(HP(Red), Is.EqualTo(before + 50));
        Give(Red, Row(Unit.BUFF_KIND.BUFF_CURSE_DAMAGE));
        AnimationHandler(Red).playRegenHP(50);
        // The cursed 50 takes away exactly the 50 that were healed before.
        Assert.That(HP(Red), Is.EqualTo(before));
    }

    [Test]
    public void Chain_attack_damage_is_applied_as_one_sum_at_the_end()
    {
        KnockDown(Red, Blue);
        AnimationHandler(Blue).SetState(ActorState.SKILL_CHAIN, [8f, 0f, 7f, "1"]);
        // Entering the chain state has already booked damage for Blue. It is read here, so that
        // the two hits can be told apart from it.
        int own = AnimationHandler(Red).GetChainAttackDamageByActor(Blue), before = HP(Red);
        Assert.That(
            (Hit(Red, Blue, 33), Hit(Red, Blue, 33), AnimationHandler(Red).GetChainAttackDamageByActor(Blue) - own),
            Is.EqualTo((0, 0, 24 + 24)));
        // Both hits returned 0 and waited in the sum. This call takes own + 48 from the hit points
        // at once and clears Blue's sum.
        AnimationHandler(Red).ShowChainAttackTotalDamage();
        Assert.That((before - HP(Red), AnimationHandler(Red).GetChainAttackDamageByActor(Blue)),
            Is.EqualTo((own + 48, 0)));
    }

    [Test]
    public void Unit_returns_to_its_state_after_a_hit_and_a_hit_never_stops_a_skill()
    {
        // Red moves first, so that the state after the hit can be told from a fall back to idle.
        AnimationHandler(Red).playDoMove(1);
        Hit(Red, Blue, 1);
        Assert.That(State(Red), Is.EqualTo(ActorState.DAMAGE));
        Seconds(AnimationHandler(Red).damageLength + FrameTime);
        Assert.That(State(Red), Is.EqualTo(ActorState.MOVE));
        AnimationHandler(Red).playSKill0(Blue);
        Hit(Red, Blue, 1);
        Assert.That(State(Red), Is.EqualTo(ActorState.SKILL0));
    }

    [Test]
    public void Fixed_damage_ignores_buffs_for_skills_and_received_damage()
    {
        var blow = Blue.Get<HeroBattleData>()!;
        // A random critical hit in one of the two readings would spoil their ratio.
        Blue.Get<StageUnitStatus>()!.herodata.CriticalRate = 0;
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_RATE_SKILL_ATK, 100));
        Give(Red, Row(Unit.BUFF_KIND.BUFF_RATE_GET_DAMAGE, 100));
        float raised = blow.GetLastDamage(Red, 3, out _);
        AnimationHandler(Blue).script.GetSkill(3).Sort = HeroSkill.SORT.ACTIVE_FIXED_DAMAGE;
        // Two doublings make 4. If fixed damage ignored just one of the buffs, the ratio would be
        // near 2, far outside the tolerance of 0.5.
        Assert.That(raised / blow.GetLastDamage(Red, 3, out _), Is.EqualTo(4).Within(0.5),
            "each buff doubles the damage");
    }

    /// <summary>
    /// isBlue is the side of the unit that is hit, and red is the red part of its flash colour.
    /// </summary>
    [TestCase(true, 240)]
    [TestCase(false, 255)]
    public void Hit_unit_flashes_for_a_moment_in_the_colour_of_its_side(bool isBlue, int red)
    {
        var (victim, attacker) = isBlue ? (Blue, Red) : (Red, Blue);
        Hit(victim, attacker, 1);
        Seconds(FrameTime);
        Assert.That(victim.Get<Figure>()!.Material.Flash.R, Is.EqualTo(red));
        Seconds(0.2f);
        Assert.That(victim.Get<Figure>()!.Material.Flash, Is.EqualTo(Color.None));
    }
}
