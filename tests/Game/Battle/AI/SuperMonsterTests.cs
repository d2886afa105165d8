/*
 * Tests summon bosses in their own scene type: their strategies, their movement, the skill for low
 * health, and the skills used by and against them. PlaceGiant creates the boss and starts the
 * fight, so opponents that should fight from the start are placed before it. Train pauses all
 * units and plays one skill to its end, and ClearField checks Faults and empties the field between
 * two bosses. The tests advance the battle in small steps and read the state of the animation
 * handler in between.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The three AI strategies of summon bosses.</summary>
public sealed class SuperMonsterTests : BattleBed
{
    const int Walker = 9400, Chaser = 9410, Statue = 9430, Portal = 9370, Joan = 3, Atalanta = 13, Monster = 2001,
        Boss = 2004, Box = 301;

    /// <summary>
    /// OpenBattle hands this value to the battle before a test begins.
    /// </summary>
    protected override GameMaster.SceneType Scene => GameMaster.SceneType.WARISLAND_SUMMON;

    [TestCase(Walker, typeof(ManualSummonAI))]
    [TestCase(Chaser, typeof(CommonSummonAI))]
    [TestCase(Statue, typeof(StatueSummonAI))]
    public void Summon_boss_follows_its_pattern_and_hurts_its_enemies(int id, Type way)
    {
        int hurt = 0;
        // Both heroes add their damage to the same sum, so it's enough if one of them is hit.
        foreach (var foe in new[] { Place(Joan, isBlue: true, -5, 0, rank: 60),
            Place(Atalanta, isBlue: true, -7, 1, rank: 60) })
            foe.Get<StageUnitStatus>()!.DamageHPEvent += damage => hurt += damage;
        var strategy = PlaceGiant(id, yaw: 270).Get<StageAIHandler>()!.extensionAI;
        Seconds(60);
        // Compares the exact type, because the cast in the next line accepts derived strategies as
        // well.
        Assert.That(strategy.GetType(), Is.EqualTo(way));
        Assert.That(((ManualSummonAI)strategy).currentPatternIndex, Is.GreaterThan(2));
        Assert.That(hurt, Is.GreaterThan(0));
    }

    [Test]
    public void Summon_boss_walks_to_the_edge_of_the_arena_and_continues_after_a_knockdown()
    {
        // Joan stands at -12 while the monster walks towards positive X, so it isn't her position
        // that draws it to the edge.
        Place(Joan, isBlue: true, -12, 0);
        var monster = PlaceGiant(Walker, yaw: 90);
        var hand = monster.Get<StageAnimationHandler>()!;
        Seconds(1);
        hand.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        float fallen = monster.Transform.Position.X;
        Seconds(0.3f);
        // The position must be exactly the same after 0.3 seconds, which shows that a fallen
        // monster doesn't slide on.
        Assert.That((hand.GetNowState(), monster.Transform.Position.X), Is.EqualTo((ActorState.KNOCKDOWN, fallen)));
        for (int i = 0; i < 100 && hand.GetNowState() == ActorState.KNOCKDOWN; i++) Seconds(0.1f);
        // Walks the rest of the way and 0.2 seconds longer. From 2.5 with a speed of 3 that is 15
        // / 3 + 0.2 = 5.2 seconds. The surplus also shows that the monster stops at 17.5 instead
        // of passing it.
        Seconds((17.5f - fallen) / hand.getMovingDistance() + 0.2f);
        Assert.That(monster.Transform.Position.X, Is.EqualTo(17.5f).Within(0.05f));
        Assert.That(monster.Transform.Position.Z, Is.Zero.Within(0.05f));
    }

    [TestCase(Walker)]
    [TestCase(Chaser)]
    [TestCase(Statue)]
    public void Summon_boss_uses_its_last_skill_only_at_low_health(int id)
    {
        Place(Joan, isBlue: true, -5, 0, rank: 300);
        var monster = PlaceGiant(id, yaw: 270);
        var (core, hand) = (monster.Get<StageUnitStatus>()!, monster.Get<StageAnimationHandler>()!);
        bool IsItsMoment() => hand.GetCurrentSkillAnimationIndex() == SkillSlot.LastChoice;
        // Watches for 30 seconds before the health is lowered, and the skill must not appear in
        // any of the 300 steps.
        for (int i = 0; i < 300; i++)
        {
            Assert.That(IsItsMoment(), Is.False);
            Seconds(0.1f);
        }
        core.SetHP((int)(core.GetBaseHP() * 0.3f) + 1);
        core.updateCurrentHP(1);
        bool came = false;
        // The last part of the loop header runs after the body, so the state is read after each
        // step of 0.1 seconds and the loop ends as soon as the skill is seen, after 20 seconds at
        // the latest.
        for (int i = 0; i < 200 && !came; i++, came = IsItsMoment()) Seconds(0.1f);
        Assert.That(came);
        Seconds(8);
        // After 8 more seconds the skill must be over and the index back at 0, so that the normal
        // skills go on.
        Assert.That((IsItsMoment(), core.GetHeroData().AdditionalSkillIndex), Is.EqualTo((false, 0)));
    }

    [Test]
    public void Giant_stays_on_the_ground_although_its_low_health_skill_is_due()
    {
        Place(Joan, isBlue: true, -5, 0, rank: 300);
        var monster = PlaceGiant(Walker, yaw: 270);
        var (core, hand) = (monster.Get<StageUnitStatus>()!, monster.Get<StageAnimationHandler>()!);
        core.SetHP((int)(core.GetBaseHP() * 0.3f) + 1);
        core.updateCurrentHP(1);
        // The pattern also rejects a missing component, so the loop waits until LowHealthSkill
        // exists and is due. Single frames are used to catch that moment before the skill begins.
        for (int i = 0; i < 900 && monster.Get<LowHealthSkill>() is not { IsDue: true }; i++) Seconds(FrameTime);
        hand.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        Seconds(0.5f);
        // Both must hold after half a second: the skill is still due, and the giant still lies.
        // The ordinary boss in LowHealthSkillTests gets up within 0.2 seconds instead.
        Assert.That((monster.Get<LowHealthSkill>()!.IsDue, hand.GetNowState()),
            Is.EqualTo((true, ActorState.KNOCKDOWN)));
    }

    [Test]
    public void Every_summon_boss_can_use_all_skills_on_every_kind_of_target()
    {
        foreach (var script in StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.SUPERMONSTER).ToList())
        {
            foreach (var (id, x, z) in ((int, float, float)[])[(Joan, 6, 0), (Monster, 5, 3), (Boss, 5, -3),
                (Box, 4, 1)])
                Place(id, isBlue: true, x, z, rank: 90);
            var monster = PlaceGiant(script.id, yaw: 90);
            int played = 0;
            // Train returns false for a slot that the boss can't use, so at least three of the
            // five slots must work.
            for (int slot = 0; slot <= 4; slot++) played += Train(monster, slot) ? 1 : 0;
            Assert.That(played, Is.GreaterThan(2), script.template);
            ClearField(script.template);
        }
    }

    [Test]
    public void Every_hero_can_use_all_skills_on_summon_bosses_their_parts_and_portals()
    {
        var monster = PlaceGiant(Walker, yaw: 270);
        Field.SetInteractionManager();
        var portal = Field.placementmanager.InitInteraction(new HeroData(Portal, 1, 0), new(-2, 0, 4), 0)!;
        // The slot number modulo 3 picks the target: slots 0 and 3 go to the monster, 1 and 4 to
        // its first part, 2 to the portal.
        SceneObject[] targets = [monster, monster.Get<SuperMonsterController>()!.subParts[0], portal];
        foreach (var script in StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO).ToList())
        {
            var hero = Place(script.id, isBlue: true, -4, 1, rank: 30);
            Seconds(FrameTime);
            // The fight was started in PlaceGiant, before this hero existed, so its AI is started
            // separately.
            hero.Get<StageAIHandler>()!.startAI();
            for (int slot = 0; slot <= 4; slot++) Train(hero, slot, targets[slot % targets.Length]);
            Assert.That(Faults.Select(fault => $"{fault.Text} {fault.Owner}"), Is.Empty, script.template);
            // Only the hero leaves. The monster, its part and the portal stay as targets for the
            // next one.
            Teams.RemoveDieUnit(hero);
            hero.DestroyNow();
        }
    }

    [Test]
    public void Marked_areas_of_skills_disappear_with_them()
    {
        Loop.View.HasWindow = true;
        Field.skillrangemanager.Init();
        // Collects the findings of all bosses, so that one run names every skill that leaves a
        // marker.
        List<string> left = [];
        foreach (var script in StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.SUPERMONSTER).ToList())
        {
            Place(Joan, isBlue: true, 6, 0, rank: 90);
            var monster = PlaceGiant(script.id, yaw: 90);
            for (int slot = 0; slot <= 4; slot++)
            {
                if (!Train(monster, slot)) continue;
                // Markers may outlive the skill for a moment, so they are counted 2 seconds after
                // its end.
                Seconds(2);
                List<SkillRangeHandler> markers = [];
                Loop.Scenes.Current.CollectBelow(markers);
                if (markers.Count > 0) left.Add($"{script.template} {slot}: {markers.Count}");
            }
            ClearField(script.template);
        }
        Assert.That(left, Is.Empty);
    }

    /// <summary>Uses a skill and waits for its end. Returns false if the unit doesn't have it.</summary>
    bool Train(SceneObject doer, int slot, SceneObject? target = null)
    {
        // The doer is paused as well, so that its AI doesn't start another skill while the loop
        // below waits for the end of this one.
        foreach (var unit in Teams.getAll(true, []))
        {
            unit.Get<StageAIHandler>()!.isPause = true;
            unit.Get<StageUnitStatus>()!.setCurHp();
        }
        if (!SkillTrial.Use(doer, slot, target)) return false;
        var hand = doer.Get<StageAnimationHandler>()!;
        for (int i = 0; i < 100 && hand.CheckPlayingSkill(); i++) Seconds(0.1f);
        Assert.That(hand.CheckPlayingSkill(), Is.False, $"skill {slot} of {doer} never ends");
        return true;
    }

    void ClearField(string who)
    {
        // Checked before the units are removed and for one boss at a time, so that the message
        // names the boss concerned.
        Assert.That(Faults.Select(fault => $"{fault.Text} {fault.Owner}"), Is.Empty, who);
        foreach (var unit in Teams.getAll(true, []))
        {
            if (unit == null) continue;
            Teams.RemoveDieUnit(unit);
            unit.DestroyNow();
        }
    }

    SceneObject PlaceGiant(int id, float yaw)
    {
        // The summon target is set before the object is created and has the same ID.
        GameMaster.Instance.SelectedBattle.SummonTarget = new(id, 1, []);
        var monster =
            Field.placementmanager.InitMobObject(new PlacementUnitData { ID = id, S = 1, RY = yaw }, 0, null)!;
        Seconds(1); // The boss hides itself until its fight begins.
        monster.Active = true;
        Fight();
        return monster;
    }
}
