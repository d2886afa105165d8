/*
 * Follows skills from charging to their end: gauges, readiness, areas, shots, loops, interruptions
 * and the names shown on screen. Most tests take Blue's animation handler, change its skill data
 * or gauges, start a skill by a play method or a command, and advance time to just before or after
 * the expected moment. The fixed skill uses battlePoint3 and the selected one battlePoint4.
 * Questions of readiness go either to enableFixSkill and enableSelectSkill, which look at one
 * hero, or to isSkillPlayOK, which also depends on the target and its distance.
 */
namespace Fablemarch.Game.Tests;

public class SkillTests : CombatBed
{
    [Test]
    public void Attacks_charge_a_skill_and_the_skill_uses_the_charge()
    {
        var acts = AnimationHandler(Blue);
        // A skill needs at least two points even if its data asks for fewer: a BattlePoint of 1
        // gives 2, and 5 stays 5.
        Assert.That(acts.maxBattlePoint3, Is.EqualTo(Math.Max(2, acts.herodata.GetFixedSkill().BattlePoint)));
        for (int i = 0; i < acts.maxBattlePoint3; i++)
        {
            // Checked before each attack, so the skill must not be ready one point early. With a
            // maximum of 2 it is refused at 0 and 1 and allowed at 2.
            Assert.That(acts.enableFixSkill(), Is.False);
            acts.endAttack();
        }
        Assert.That(acts.enableFixSkill());
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        acts.playFixSKill();
        Assert.That(State(Blue), Is.EqualTo(ActorState.SKILL_FIX));
        Seconds(acts.GetSkillAnimation(true)!.Length + FrameTime);
        Assert.That((State(Blue), acts.battlePoint3), Is.EqualTo((ActorState.IDLE_BATTLE, 0)));
    }

    /// <summary>
    /// The share is the part of the clip that has played when the hero is knocked down. At 10 % the
    /// effect is still to come, at 90 % it has happened and the charge is spent.
    /// </summary>
    [TestCase(0.1f, true)]
    [TestCase(0.9f, false)]
    public void Skill_interrupted_before_its_effect_keeps_the_charge(float share, bool isKept)
    {
        var acts = AnimationHandler(Blue);
        acts.playCountMax();
        Blue.Get<StageAIHandler>()!.setTarget(Red);
        acts.playFixSKill();
        Seconds(acts.GetSkillAnimation(true)!.Length * share);
        KnockDown(Blue, Red);
        Assert.That((State(Blue), acts.battlePoint3 > 0), Is.EqualTo((ActorState.KNOCKDOWN, isKept)));
    }

    [Test]
    public void Interrupted_linked_skill_does_not_change_later_buffs()
    {
        var leader = Place(Quixote, true, 6, 5);
        var (acts, mind) = (AnimationHandler(Blue), Blue.Get<StageAIHandler>()!);
        // Names the leader as a partner of this skill by its id, written as text.
        acts.herodata.GetFixedSkill().LinkUnits = [$"{Quixote}"];
        mind.isPause = false;
        mind.setTarget(Red);
        acts.playJoinSkill(isFix: true, leader, [Red]);
        Assert.That((State(Blue), acts.isLinkSkill), Is.EqualTo((ActorState.SKILL_FIX, true)));
        Seconds(FrameTime);
        // The knock-down comes one frame after the start, so the linked skill never reaches its
        // regular end, where its state would normally be cleared.
        KnockDown(Blue, Red);
        Give(Red, Row(Unit.BUFF_KIND.BUFF_RATE_ATK, 10, timer: 5), Blue);
        // The buff must last exactly the timer it was given. A link left over from the broken
        // skill would show here as a different time.
        Assert.That(Buffs(Red).buffList.Single(buff => buff.Script.Kind == Unit.BUFF_KIND.BUFF_RATE_ATK).removeTime,
            Is.EqualTo(5));
    }

    /// <summary>
    /// The last two numbers are what the buff adds to Value1 and Value2. For lines and fans, RANGE
    /// widens and DISTANCE lengthens.
    /// </summary>
    [TestCase(HeroSkill.TYPE.LINE, Unit.BUFF_KIND.BUFF_SKILL_TYPE1_RANGE, 3, 0)]
    [TestCase(HeroSkill.TYPE.LINE, Unit.BUFF_KIND.BUFF_SKILL_TYPE1_DISTANCE, 0, 3)]
    [TestCase(HeroSkill.TYPE.FAN, Unit.BUFF_KIND.BUFF_SKILL_TYPE2_RANGE, 3, 0)]
    [TestCase(HeroSkill.TYPE.FAN, Unit.BUFF_KIND.BUFF_SKILL_TYPE2_DISTANCE, 0, 3)]
    [TestCase(HeroSkill.TYPE.CIRCLE, Unit.BUFF_KIND.BUFF_SKILL_TYPE3_RANGE, 3, 0)]
    public void Buffs_enlarge_the_areas_of_charged_skills_but_not_of_attacks(HeroSkill.TYPE type, Unit.BUFF_KIND kind,
        float width, float length)
    {
        var acts = AnimationHandler(Blue);
        // The attack and the charged skill get the same values, so that a difference between them
        // can come from the slot alone.
        foreach (var skill in (HeroSkill[])[acts.script.GetSkill(0), acts.script.GetSkill(SkillSlot.Fixed)])
        {
            skill.Type = type;
            skill.Value1 = 2;
            skill.Value2 = 5;
        }
        Give(Blue, Row(kind, 3));
        Assert.That((acts.GetSkillValue1(SkillSlot.Fixed), acts.GetSkillValue2(SkillSlot.Fixed)),
            Is.EqualTo((2 + width, 5 + length)));
        Assert.That((acts.GetSkillValue1(0), acts.GetSkillValue2(0)), Is.EqualTo((2f, 5f)));
        // For lines and fans the reach follows Value2: 5 + 3 = 8 with a DISTANCE buff, and still 5
        // with a RANGE buff.
        Assert.That(acts.getAttackDistance(acts.script.GetSkill(SkillSlot.Fixed), SkillSlot.Fixed),
            Is.EqualTo(type == HeroSkill.TYPE.CIRCLE ? 5 : 5 + length));
    }

    /// <summary>
    /// The width is the diameter, twice the Value1 set below: 3 gives 6 and 4 gives 8.
    /// </summary>
    [TestCase(true, 6)]
    [TestCase(false, 8)]
    public void Skill_shows_the_area_that_it_hits(bool isFix, float width)
    {
        Loop.View.HasWindow = true;
        var acts = AnimationHandler(Blue);
        // The selected skill is locked below rank 10.
        acts.herodata.Rank = 30;
        foreach (var skill in (HeroSkill[])[acts.herodata.GetFixedSkill(), acts.herodata.GetSelectedSkill()])
        {
            skill.Target = HeroSkill.TARGET.ENEMY;
            skill.Type = HeroSkill.TYPE.CIRCLE;
            // Different radii reveal which of the two skills the shown area belongs to.
            skill.Value1 = skill == acts.herodata.GetFixedSkill() ? 3 : 4;
        }
        if (isFix) acts.playFixSKill();
        else acts.playSelectSKill();
        Seconds(2 * FrameTime);
        Assert.That(Loop.Scenes.Find("FanRange")!.Children[0].Transform.LocalScale.X, Is.EqualTo(width));
    }

    [Test]
    public void Buffs_fill_and_empty_the_gauges_and_some_fill_with_each_skill_of_an_enemy()
    {
        var acts = AnimationHandler(Blue);
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_COUNT_MAX));
        Assert.That((acts.battlePoint3, acts.battlePoint4), Is.EqualTo((acts.maxBattlePoint3, acts.maxBattlePoint4)));
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_COUNT_RESET));
        Assert.That((acts.battlePoint3, acts.battlePoint4), Is.EqualTo((0, 0)));
        AnimationHandler(Red).CheckBuffGetCountEnemy();
        // Without the buff, a skill of the enemy adds nothing. This makes sure that the points
        // counted below come from the buff.
        Assert.That(acts.battlePoint3, Is.Zero);
        Give(Blue, Row(Unit.BUFF_KIND.BUFF_GET_COUNT_ENEMY));
        AnimationHandler(Red).CheckBuffGetCountEnemy();
        Assert.That((acts.battlePoint3, acts.battlePoint4), Is.EqualTo((1, 1)));
        // Both changes go far beyond the limits on purpose: a gauge stops at its maximum and at 0.
        acts.addBattlePoint(SkillSlot.Fixed, 100);
        acts.addBattlePoint(SkillSlot.FirstChoice, -100);
        Assert.That((acts.battlePoint3, acts.battlePoint4), Is.EqualTo((acts.maxBattlePoint3, 0)));
    }

    [TestCase(9, false)]
    [TestCase(10, true)]
    public void Selected_skill_needs_a_minimum_rank(int rank, bool isReady)
    {
        var hero = Place(Quixote, true, 5, 3, rank);
        Seconds(FrameTime);
        // Fills the gauge well beyond need, so that the rank alone decides.
        AnimationHandler(hero).battlePoint4 = 100;
        Assert.That(AnimationHandler(hero).enableSelectSkill(), Is.EqualTo(isReady));
    }

    [TestCase(ActorState.SKILL_CHAIN, true)]
    [TestCase(ActorState.SKILL_SELECT, false)]
    public void Only_shots_of_a_chain_attack_fly_while_the_battle_is_paused(ActorState state, bool flies)
    {
        AnimationHandler(Blue).SetState(state, [8f, 0f, 7f, "1"]);
        var shot = new SceneObject("Shot").Add<FxThrow>();
        shot.Transform.Position = Blue.Transform.Position;
        shot.SetData(Blue, Red, isHit_: true, Blue.Transform.Position, 0, 0, false);
        // Pauses the game clock. Seconds still runs frames, so a shot that ignores the pause can
        // move on.
        Loop.Clock.Scale = 0;
        shot.Execute();
        Seconds(0.3f);
        // The state is compared too, because the shot's exemption depends on what its owner is
        // doing.
        Assert.That((State(Blue), Vector3.Distance(shot.Transform.Position, shot.startPos) > 1),
            Is.EqualTo((state, flies)));
    }

    [Test]
    public void One_shot_flies_through_all_units_in_its_line()
    {
        const int Atalanta = 13;
        SceneObject archer = Place(Atalanta, true, 4, 7), last = Place(Mob, false, 12.5f, 7);
        Seconds(FrameTime);
        PauseAI(archer);
        PauseAI(last);
        AnimationHandler(archer).commandPlaySkill3([4f, 0f, 7f, Red.Get<CommandName>()!.id]);
        List<FxThrow> shots = [];
        // Waits up to 60 frames for the clip to release the shot, and stops at the first frame
        // that has any, before one can land and vanish.
        for (int i = 0; i < 60 && shots.Count == 0; i++)
        {
            Seconds(FrameTime);
            Loop.Scenes.Current.CollectBelow(shots);
        }
        // There is one shot for each unit in the line, but the player sees just the one that flies
        // to the last unit. The nearer one hits Red unseen.
        Assert.That(shots.Select(shot => (shot.target, shot.IsSeen)),
            Is.EquivalentTo(new[] { (Red, false), (last, true) }));
    }

    [Test]
    public void Skill_without_a_target_ends_at_once()
    {
        var acts = AnimationHandler(Blue);
        var skill = acts.herodata.GetFixedSkill();
        (skill.Target, skill.Type) = (HeroSkill.TARGET.ENEMY, HeroSkill.TYPE.NORMAL);
        acts.commandPlaySkill3([8f, 0f, 7f, "0"]); // 0 means no target. It is also the id of Blue.
        Assert.That(State(Blue), Is.EqualTo(ActorState.SKILL_FIX));
        Seconds(2 * FrameTime);
        // The saved target must be empty as well, or a later skill could pick it up.
        Assert.That((State(Blue), acts.savedSkillTarget), Is.EqualTo((ActorState.IDLE_BATTLE, (SceneObject?)null)));
    }

    [Test]
    public void Looped_skill_ends_after_the_current_round_when_the_section_is_won()
    {
        const int Tired = 7027; // ID of a buff that lasts 15 s.
        var acts = AnimationHandler(Blue);
        var skill = acts.herodata.GetFixedSkill();
        // Buff1 is removed, because the skill now targets the hero himself and the buff would knock him down.
        skill.Target = HeroSkill.TARGET.SELF;
        skill.Type = HeroSkill.TYPE.CIRCLE;
        skill.Loop = 4;
        skill.Buff1 = null;
        float round = acts.GetSkillAnimation(true)!.Length;
        acts.commandPlaySkill3([8f, 0f, 7f, "0"]);
        var buffs = Blue.Get<StageBuffHandler>()!;
        // The buff is tied to the loop by isLoop, so it should go when the skill ends and not when
        // its own time is over.
        buffs.addActiveBuff(Tired, Blue, isLoop: true, isAddAllSupermonster: false, isInteractionBuff: true);
        Seconds(1.2f);
        Assert.That(buffs.getBuffExist(Unit.BUFF_KIND.BUFF_RATE_ATK));
        BattleContext.MapSettings.stage!.WC = 2;
        // Killing the last enemy wins the section. The heroes must not wait for four rounds of the skill.
        Kill(Red, Blue);
        Assert.That((State(Blue), acts.endLoopSkill), Is.EqualTo((ActorState.SKILL_FIX, true)));
        // With a round of 1 s, the 1.2 s above end 0.2 s into the second round, which leaves round
        // - 0.2 s. Three frames less stops just short of its end, and the five frames below go
        // past it.
        Seconds(round - 0.2f - 3 * FrameTime);
        Assert.That(State(Blue), Is.EqualTo(ActorState.SKILL_FIX));
        Seconds(5 * FrameTime);
        Assert.That((State(Blue), acts.isPlayLoopSkill, acts.endLoopSkill), Is.EqualTo((ActorState.MOVE, false, false)),
            "the hero moves to the next section");
        // Its 15 s are far from over, so the end of the skill must have removed it.
        Assert.That(buffs.getBuffExist(Unit.BUFF_KIND.BUFF_RATE_ATK), Is.False, "the skill's buff ends with it");
    }

    [Test]
    public void Command_from_a_log_works_like_a_new_one()
    {
        // A log holds text, so positions arrive as strings and not as the floats used in other
        // tests. Both commands must also move the unit to the place they name.
        AnimationHandler(Blue).commandPlaySkill0(["9.5", "0", "7", Red.Get<CommandName>()!.id, "50"]);
        Assert.That((State(Blue), Blue.Transform.Position), Is.EqualTo((ActorState.SKILL0, new Vector3(9.5f, 0, 7))));
        AnimationHandler(Red).commandPlaySkill3(["10.5", "0", "6", Blue.Get<CommandName>()!.id]);
        Assert.That((State(Red), Red.Transform.Position), Is.EqualTo((ActorState.SKILL_FIX, new Vector3(10.5f, 0, 6))));
    }

    [Test]
    public void Skill_waits_while_its_owner_is_silenced_or_down_or_only_objects_are_left()
    {
        var keg = Place(Keg, false, 9, 7);
        var (acts, mind) = (AnimationHandler(Blue), Blue.Get<StageAIHandler>()!);
        mind.isPause = false;
        mind.setTarget(Red);
        (acts.battlePoint3, Red.Transform.Position) = (acts.maxBattlePoint3, new(9.5f, 0, 7));
        // Readiness is shown again between the obstacles, so that each refusal below has a single
        // cause.
        Assert.That(IsReady());

        Give(Blue, Row(Unit.BUFF_KIND.BUFF_SILENCE, timer: 0.1f));
        Assert.That(IsReady(), Is.False, "silenced");
        Tick(Blue);
        Assert.That(IsReady());
        mind.setTarget(keg);
        // Red moves out of reach, which leaves the keg as the only thing the skill could hit.
        Red.Transform.Position = new(20, 0, 12);
        Assert.That(IsReady(), Is.False, "only a keg is left");
        Red.Transform.Position = new(9.5f, 0, 7);
        // Undoes the previous obstacle, so that the refusal below is due to the knock-down.
        mind.setTarget(Red);
        KnockDown(Blue, Red);
        Assert.That(IsReady(), Is.False, "the hero is on the ground");

        // A selected skill that is ready does not count here, hence the check of isFix.
        bool IsReady() => Field.skillmessage.isSkillPlayOK(mind, acts, out bool isFix) && isFix;
    }

    [Test]
    public void Looped_skill_counts_the_hits_of_complete_rounds()
    {
        var script = AnimationHandler(Blue).script;
        // The count must be read before Loop changes, as it is the measure for a single round.
        int slot = AnimationHandler(Blue).enableNormalSkills[0], once = AnimationHandler(Blue).getHitCount(slot);
        script.GetSkill(slot).Loop = 2.5f;
        var other = Place(Siegfried, true, 5, 3);
        Seconds(FrameTime);
        // Both heroes share the script, so the change made through Blue reaches the new one. The
        // half round is dropped: with 3 hits a round, 2.5 rounds give 6.
        Assert.That(AnimationHandler(other).getHitCount(slot), Is.EqualTo(2 * once));
    }

    [Test]
    public void Skill_name_follows_its_hero_for_two_seconds()
    {
        Loop.View.HasWindow = true;
        Field.skillmessage.makeMsg(Blue, "Cut the Knot");
        var parent = Field.getEffect2dSkillParent(true)!;
        var label = parent.Children[0];
        Seconds(0.1f);
        float x = label.Transform.Position.X;
        Blue.Transform.Position += new Vector3(4, 0, 0);
        Seconds(0.1f);
        // The label has its own, larger scale: 4 units on the field must shift it by more than 10.
        Assert.That(label.Transform.Position.X, Is.GreaterThan(x + 10));
        // 1.9 s have passed after this wait and 2.1 s after the next, which encloses the two
        // seconds.
        Seconds(1.7f);
        Assert.That(label.ActiveInScene);
        Seconds(0.2f);
        Assert.That(label.ActiveInScene, Is.False);
    }

    [Test]
    public void New_skill_name_replaces_the_earlier_one_of_its_side()
    {
        Loop.View.HasWindow = true;
        var friend = Place(Quixote, true, 6, 9);
        Field.skillmessage.makeMsg(Blue, "Cut the Knot");
        var name = Field.getEffect2dSkillParent(true)!.Children[0].Get<Sign>()!;
        // Red's message belongs to the other side and must leave Blue's name alone. The friend's
        // message below is the one that replaces it.
        Field.skillmessage.makeMsg(Red, "Rally");
        Field.skillmessage.makeMsg(friend, "Tilt");
        // The replacement is delayed: the first name is still shown after 0.3 s and has gone by
        // 0.8 s.
        Seconds(0.3f);
        Assert.That(name.IsRead, "the player has no time to read it");
        Seconds(0.5f);
        Assert.That(name.IsRead, Is.False);
    }

    [Test]
    public void Selected_skill_is_used_if_the_fixed_one_reaches_nobody()
    {
        var (acts, mind) = (AnimationHandler(Blue), Blue.Get<StageAIHandler>()!);
        acts.herodata.Rank = 30;
        foreach (var skill in (HeroSkill[])[acts.herodata.GetFixedSkill(), acts.herodata.GetSelectedSkill()])
        {
            skill.Target = HeroSkill.TARGET.ENEMY;
            skill.Type = HeroSkill.TYPE.CIRCLE;
            skill.Value1 = 2;
        }
        mind.isPause = false;
        mind.setTarget(Red);
        // Puts Red far outside the radius of 2 that both skills have.
        Red.Transform.Position = new(18, 0, 7);
        (acts.battlePoint3, acts.battlePoint4) = (acts.maxBattlePoint3, acts.maxBattlePoint4);
        // Both gauges are full, so the distance is what forbids the skills.
        Assert.That(Field.skillmessage.isSkillPlayOK(mind, acts, out _), Is.False);
        // A skill aimed at the hero himself needs no enemy within reach.
        acts.herodata.GetSelectedSkill().Target = HeroSkill.TARGET.SELF;
        // The call stands first in the tuple, because it sets isFix before the second element
        // reads it.
        Assert.That((Field.skillmessage.isSkillPlayOK(mind, acts, out bool isFix), isFix), Is.EqualTo((true, false)));
    }

    /// <summary>
    /// In slot 0, the plain attack, the buff has no effect. In any of the other three slots it
    /// readies both skills, not just its own.
    /// </summary>
    [TestCase(0, false)]
    [TestCase(SkillSlot.Fixed, true)]
    [TestCase(SkillSlot.FirstChoice, true)]
    [TestCase(SkillSlot.Passive, true)]
    public void Hero_with_a_buff_for_it_can_use_each_skill_once_without_charging(int slot, bool isCharged)
    {
        var hero = Place(Quixote, true, 5, 3, rank: 30);
        AnimationHandler(hero).herodata.UNIT_SCRIPT.GetSkill(slot).MyBuff =
            Row(Unit.BUFF_KIND.BUFF_GET_COUNT_FIRST_ENEMY);
        PauseAI(hero);
        Assert.That((AnimationHandler(hero).enableFixSkill(), AnimationHandler(hero).enableSelectSkill()),
            Is.EqualTo((isCharged, isCharged)));
        // Ending the fixed skill uses up its free charge, while that of the selected skill
        // remains.
        hero.Get<StageAIHandler>()!.setSkillEnd(isFix: true);
        Assert.That((AnimationHandler(hero).enableFixSkill(), AnimationHandler(hero).enableSelectSkill()),
            Is.EqualTo((false, isCharged)));
    }
}
