/*
 * Tests giants in a summon battle, one for each of three strategies and then all in the tables.
 * PlaceGiant creates a giant, waits until it can be shown and starts the fight, so foes placed
 * before it are there from the start. Some tests then leave the giant to its own mind and watch
 * its pattern, path or health. The others use Train, which pauses all minds and plays one skill
 * slot at a time to its end, so that faults can be traced to a single unit.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The three ways in which giants fight.</summary>
public sealed class SuperMonsterTests : BattleBed
{
    const int Walker = 9400, Chaser = 9410, Statue = 9430, Portal = 9370, Joan = 3, Atalanta = 13, Monster = 2001, Boss = 2004, Box = 301;

    protected override GameMaster.SceneType Scene => GameMaster.SceneType.WARISLAND_SUMMON;

    [TestCase(Walker, typeof(ManualSummonAI))]
    [TestCase(Chaser, typeof(CommonSummonAI))]
    [TestCase(Statue, typeof(StatueSummonAI))]
    public void A_giant_follows_its_list_and_hurts_its_foes(int id, Type way)
    {
        int hurt = 0;
        foreach (var foe in new[] { Place(Joan, isBlue: true, -5, 0, rank: 60), Place(Atalanta, isBlue: true, -7, 1, rank: 60) })
            foe.Get<StageUnitStatus>()!.DamageHPEvent += damage => hurt += damage;
        var strategy = PlaceGiant(id, yaw: 270).Get<StageAIHandler>()!.extensionAI;
        Seconds(60);
        Assert.That(strategy.GetType(), Is.EqualTo(way));
        // The cast must hold for all three cases, so the chaser's and the statue's strategies have
        // to derive from ManualSummonAI, while the check above asks for the exact type.
        Assert.That(((ManualSummonAI)strategy).currentPatternIndex, Is.GreaterThan(2));
        Assert.That(hurt, Is.GreaterThan(0));
    }

    [Test]
    public void It_walks_straight_to_the_edge_of_the_arena_and_a_fall_only_holds_it_up()
    {
        Place(Joan, isBlue: true, -12, 0);
        var monster = PlaceGiant(Walker, yaw: 90);
        var hand = monster.Get<StageAnimationHandler>()!;
        Seconds(1);
        hand.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        float fallen = monster.Transform.Position.X;
        Seconds(0.3f);
        Assert.That((hand.GetNowState(), monster.Transform.Position.X), Is.EqualTo((ActorState.KNOCKDOWN, fallen)));
        for (int i = 0; i < 100 && hand.GetNowState() == ActorState.KNOCKDOWN; i++) Seconds(0.1f);
        // Remaining way divided by speed, with a little to spare: from 5.5 at 2 units a second it
        // is 12 / 2 + 0.2 = 6.2 seconds. The spare time would carry the giant past 17.5 if it did
        // not stop there.
        Seconds((17.5f - fallen) / hand.getMovingDistance() + 0.2f);
        Assert.That(monster.Transform.Position.X, Is.EqualTo(17.5f).Within(0.05f));
        Assert.That(monster.Transform.Position.Z, Is.Zero.Within(0.05f));
    }

    [TestCase(Walker)]
    [TestCase(Chaser)]
    [TestCase(Statue)]
    public void When_little_is_left_of_it_it_does_what_it_never_did_before(int id)
    {
        Place(Joan, isBlue: true, -5, 0, rank: 300);
        var monster = PlaceGiant(id, yaw: 270);
        var (core, hand) = (monster.Get<StageUnitStatus>()!, monster.Get<StageAnimationHandler>()!);
        bool IsItsMoment() => hand.GetCurrentSkillAnimationIndex() == SkillSlot.LastChoice;
        // For thirty seconds at full strength the skill must not appear, so its later use can be
        // put down to the wound.
        for (int i = 0; i < 300; i++)
        {
            Assert.That(IsItsMoment(), Is.False);
            Seconds(0.1f);
        }
        core.SetHP((int)(core.GetBaseHP() * 0.3f) + 1);
        core.updateCurrentHP(1);
        bool came = false;
        // The loop's last clause looks again after each tenth of a second, so it stops as soon as
        // the skill is seen and gives up after twenty seconds.
        for (int i = 0; i < 200 && !came; i++, came = IsItsMoment()) Seconds(0.1f);
        Assert.That(came);
        Seconds(8);
        Assert.That((IsItsMoment(), core.GetHeroData().AdditionalSkillIndex), Is.EqualTo((false, 0)));
    }

    [Test]
    public void Every_giant_uses_all_it_has_on_everybody()
    {
        foreach (var script in StageUnitScript.GET_LIST().Where(one => one.kind == Unit.KIND.SUPERMONSTER).ToList())
        {
            // Hero, monster, boss and box all stand on the blue side, so each kind is a foe of the
            // giant.
            foreach (var (id, x, z) in ((int, float, float)[])[(Joan, 6, 0), (Monster, 5, 3), (Boss, 5, -3), (Box, 4, 1)])
                Place(id, isBlue: true, x, z, rank: 90);
            var monster = PlaceGiant(script.id, yaw: 90);
            int played = 0;
            // A giant need not have all five slots; Train answers false for a missing one, and at
            // least three must be played.
            for (int slot = 0; slot <= 4; slot++) played += Train(monster, slot) ? 1 : 0;
            Assert.That(played, Is.GreaterThan(2), script.template);
            ClearField(script.template);
        }
    }

    [Test]
    public void Every_hero_uses_all_he_has_on_giants_their_parts_and_portals()
    {
        var monster = PlaceGiant(Walker, yaw: 270);
        Field.SetInteractionManager();
        var portal = Field.placementmanager.InitInteraction(new HeroData(Portal, 1, 0), new(-2, 0, 4), 0)!;
        SceneObject[] targets = [monster, monster.Get<SuperMonsterController>()!.subParts[0], portal];
        foreach (var script in StageUnitScript.GET_LIST().Where(one => one.kind == Unit.KIND.HERO).ToList())
        {
            var hero = Place(script.id, isBlue: true, -4, 1, rank: 30);
            Seconds(FrameTime);
            // The fight began in PlaceGiant, before this hero existed, so his mind has to be
            // started separately.
            hero.Get<StageAIHandler>()!.startAI();
            // The remainder goes round the targets: slots 0 and 3 hit the giant, 1 and 4 its part,
            // 2 the portal.
            for (int slot = 0; slot <= 4; slot++) Train(hero, slot, targets[slot % targets.Length]);
            Assert.That(Faults.Select(fault => $"{fault.Text} {fault.Owner}"), Is.Empty, script.template);
            // Taken off the team before being destroyed, so that Teams does not keep a dead object
            // for the next hero's trial.
            Teams.RemoveDieUnit(hero);
            hero.DestroyNow();
        }
    }

    /// <summary>Answers whether it has that skill; then it has played it to its end.</summary>
    bool Train(SceneObject doer, int slot, SceneObject? target = null)
    {
        // Done before every skill, so that nobody acts of his own accord and disturbs the one
        // being tried.
        foreach (var unit in Teams.getAll(true, []))
        {
            unit.Get<StageAIHandler>()!.isPause = true;
            unit.Get<StageUnitStatus>()!.setCurHp();
        }
        if (!SkillTrial.Use(doer, slot, target)) return false;
        var hand = doer.Get<StageAnimationHandler>()!;
        // A skill gets ten seconds at most; one still playing then fails the test instead of
        // hanging it.
        for (int i = 0; i < 100 && hand.CheckPlayingSkill(); i++) Seconds(0.1f);
        Assert.That(hand.CheckPlayingSkill(), Is.False, $"skill {slot} of {doer} never ends");
        return true;
    }

    void ClearField(string who)
    {
        // Faults are checked before the field is emptied, so they are reported under the giant
        // that was just tried.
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
        // The battle's summon target is set before the giant is created, so that both name the
        // same id.
        GameMaster.Instance.SelectedBattle.SummonTarget = new(id, 1, []);
        var monster = Field.placementmanager.InitMobObject(new PlacementUnitData { ID = id, S = 1, RY = yaw }, 0, null)!;
        Seconds(1); // It hides until its fight begins.
        monster.Active = true;
        Fight();
        return monster;
    }
}
