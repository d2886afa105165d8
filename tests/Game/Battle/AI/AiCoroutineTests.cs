/*
 * Runs AI units in a small battle and checks what they do as time passes. Each test places units,
 * calls Fight, lets time pass with Seconds and then reads states or counters from the units'
 * handlers. Where a unit's own decisions would disturb the result, the test pauses its AI or marks
 * its routine as running.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Coroutines of the AI.</summary>
public sealed class AiCoroutineTests : BattleBed
{
    const int Alexander = 1, Joan = 3, TinPrivate = 2001;

    [Test]
    public void Monster_outside_the_field_is_no_target_and_leaves()
    {
        var hero = Place(Joan, isBlue: true, 8, 7);
        var mob = Field.placementmanager.InitMobObject(new() { ID = TinPrivate, S = 1, PX = 12, PZ = 12, LO = true }, 0,
            null)!;
        Seconds(0.1f); // The monster hides itself until its fight begins.
        mob.Active = true;
        Fight();
        Seconds(0.2f);
        Assert.That(hero.Get<StageAIHandler>()!.target, Is.Null);
        var mind = mob.Get<StageAIHandler>()!;
        // The way to walk is 10 along Z, so at this speed it takes 10 / speed seconds.
        float speed = mind.aniHandler.getMovingDistance(), start = mob.Transform.Position.Z;
        mind.Start(mind.PlayLineOutMobOut());
        Seconds(10 / speed - 0.2f);
        // Stopping 0.2 seconds early leaves the monster just short of the goal, within the 0.3
        // seconds of walking allowed here. At a speed of 4, it should have gone about 9.2, and 8.8
        // is enough.
        Assert.That(mob.Transform.Position.Z - start, Is.EqualTo(10).Within(0.3f * speed));
        Seconds(0.4f);
        // The variable is never reassigned, so this comparison is true only because a destroyed
        // object counts as null.
        Assert.That(mob == null);
    }

    [Test]
    public void Monster_behind_an_obstacle_shoots_the_nearest_hero_and_stays()
    {
        const int Crossbowman = 4002;
        var far = Place(Alexander, isBlue: true, 2, 7);
        var near = Place(Joan, isBlue: true, 8, 12);
        var mob = Place(Crossbowman, isBlue: false, 13, 12);
        // Set before the fight begins, so that the monster is behind the obstacle from its first
        // decision on.
        mob.Get<StageAIHandler>()!.isLineOut = true;
        Fight();
        foreach (var hero in new[] { far, near })
        {
            // The heroes stand idle and make no decisions, so they neither approach the monster
            // nor leave their places by themselves.
            hero.Get<StageAnimationHandler>()!.playIdleBattle();
            hero.Get<StageAIHandler>()!.isPause = true;
        }
        // The monster starts with the wrong target, about 12 away, while the other hero is only 5
        // away. Damage to the near one therefore proves that it chose again.
        mob.Get<StageAIHandler>()!.setTarget(far);
        var states = new HashSet<ActorState>();
        for (float t = 0; t < 5; t += FrameTime)
        {
            Seconds(FrameTime);
            // The state is sampled after every frame, since even a short move between two shots
            // must be noticed.
            states.Add(mob.Get<StageAnimationHandler>()!.GetNowState());
        }
        Assert.That(states, Does.Not.Contain(ActorState.MOVE));
        Assert.That(near.Get<StageUnitStatus>()!.dmgStat.commonGetDamage, Is.Positive);
    }

    [TestCase(9003)]
    [TestCase(14001)]
    public void Timed_skill_is_not_skipped_during_an_attack(int id)
    {
        Place(Joan, isBlue: true, 10, 7, rank: 200);
        var mob = PlaceInWave(id, rank: 200);
        Fight();
        var acts = mob.Get<StageAnimationHandler>()!;
        int begun = 0;
        bool was = false;
        for (float t = 0; t < 30; t += FrameTime)
        {
            Seconds(FrameTime);
            // Counts only the change from false to true, so a skill that lasts many frames counts
            // once: false, true, true, false, true gives 2.
            if (acts.IsFixSkillState() && !was) begun++;
            was = acts.IsFixSkillState();
        }
        // Each counted use must have been seen as an animation. Without the check for a positive
        // number, a monster that never used the skill would pass with 0 and 0.
        Assert.That(begun, Is.Positive.And.EqualTo(mob.Get<StageUnitStatus>()!.dmgStat.skillUseCount));
    }

    [Test]
    public void Timed_skill_repeats_but_only_in_its_own_wave()
    {
        var mob = PlaceInWave(TinPrivate);
        var skill = mob.Get<StageUnitStatus>()!.getUnit().GetSkill(3);
        skill.Sort = HeroSkill.SORT.ACTIVE_TIMER_AUTO;
        // For this sort of skill, the points are the seconds between two uses, as the times below
        // show.
        skill.BattlePoint = 3;
        skill.Target = HeroSkill.TARGET.SELF;
        skill.Type = HeroSkill.TYPE.CIRCLE;
        Fight();
        // The timer has to work without the decisions of the AI.
        mob.Get<StageAIHandler>()!.isPause = true;
        Assert.That(Used(2.8f), Is.Zero);
        // Uses fall at about 3 and 6 seconds, and these periods end at 5.8 and 8.8, so each
        // contains exactly one.
        Assert.That((Used(3), Used(3)), Is.EqualTo((1, 1)));
        Controller.wave = 1;
        // Nine seconds would be enough for three uses.
        Assert.That(Used(9), Is.Zero);

        int Used(float seconds)
        {
            int before = mob.Get<StageUnitStatus>()!.dmgStat.skillUseCount;
            Seconds(seconds);
            return mob.Get<StageUnitStatus>()!.dmgStat.skillUseCount - before;
        }
    }

    [TestCase(HeroSkill.SORT.ACTIVE_JOIN_HISTORY_HERO, true)]
    [TestCase(HeroSkill.SORT.ACTIVE_JOIN_MYTHOLOGY_HERO, false)]
    public void Unit_that_waits_for_its_race_strikes_with_the_leader_and_keeps_its_charge(HeroSkill.SORT sort,
        bool joins)
    {
        SceneObject leader = Place(Alexander, isBlue: true, 8, 7, rank: 30),
            friend = Place(Joan, isBlue: true, 8, 9, rank: 30);
        Place(TinPrivate, isBlue: false, 10, 7, rank: 200);
        Fight();
        foreach (var unit in (SceneObject[])[leader, friend])
        {
            // The units need a target before their own decisions are stopped.
            unit.Get<StageAIHandler>()!.retargeting();
            unit.Get<StageAIHandler>()!.extensionAI.isAIRoutine = true; // Prevents its own decisions.
        }
        Seconds(0.2f);
        var (first, second) = (leader.Get<StageAnimationHandler>()!, friend.Get<StageAnimationHandler>()!);
        second.herodata.GetFixedSkill().Sort = sort;
        // A charge of 1 is set here and must still be there at the end, whether or not the unit
        // joined.
        second.battlePoint3 = 1;
        first.playActiveSKill(isFix: true);
        Field.skillmessage.addJoinSkillToTeam(leader, isFix: true);
        Assert.That((first.GetNowState(), second.GetNowState() == ActorState.SKILL_FIX),
            Is.EqualTo((ActorState.SKILL_FIX, joins)));
        // Waits for the whole animation and a little longer, so that a skill that never ends is
        // noticed.
        Seconds(second.GetSkillAnimation(true)!.Length + 0.2f);
        Assert.That((second.CheckPlayingSkill(), second.battlePoint3), Is.EqualTo((false, 1)));
    }

    /// <summary>
    /// Takes the placed unit out of its team and adds it again with 1 as the last argument.
    /// Removing it first keeps it from being registered twice.
    /// </summary>
    SceneObject PlaceInWave(int id, int rank = 1)
    {
        var mob = Place(id, isBlue: false, 12, 7, rank);
        Teams.RemoveDieUnit(mob);
        Teams.AddRedTeam(mob, isSummon: false, isLinkUnit: false, 1);
        return mob;
    }
}
