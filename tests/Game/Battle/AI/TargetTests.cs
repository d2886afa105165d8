/*
 * Checks which units a fighter may attack and which one it chooses. BattleTargetManager answers
 * for areas, teams and single targets, StageAIPattern.findTargets fills a list by a rule, and
 * StageAIHandler holds the target that a unit has at the moment. Most tests place units at chosen
 * distances, start the fight, let a little time pass and then set health or targets by hand, so
 * that the expected choice follows from the numbers in the test. Lists for results belong to the
 * caller and are reused between calls.
 */
namespace Fablemarch.Game.Tests;

public sealed class TargetTests : BattleBed
{
    const int Joan = 3, Medusa = 19, TinPrivate = 2001;

    BattleTargetManager Targets => Field.targetmanager;

    /// <summary>
    /// The last three values are the offset ahead, the offset aside and the expected result. For a
    /// line with 2 and 6, a unit 5.5 ahead is hit and one at 7.5 isn't, and 1.2 aside still counts
    /// while 2 doesn't. A circle of 4 also reaches 3 backwards. NORMAL has no area, so it finds
    /// nobody even at a distance of 1.
    /// </summary>
    [TestCase(HeroSkill.TYPE.LINE, 2f, 6f, 5.5f, 0f, true)]
    [TestCase(HeroSkill.TYPE.LINE, 2f, 6f, 3f, 1.2f, true)]
    [TestCase(HeroSkill.TYPE.LINE, 2f, 6f, 3f, 2f, false)]
    [TestCase(HeroSkill.TYPE.LINE, 2f, 6f, 7.5f, 0f, false)]
    [TestCase(HeroSkill.TYPE.CIRCLE, 4f, 0f, -3f, 0f, true)]
    [TestCase(HeroSkill.TYPE.CIRCLE, 4f, 0f, 5.5f, 0f, false)]
    [TestCase(HeroSkill.TYPE.NORMAL, 4f, 4f, 1f, 0f, false)]
    public void Skill_area_contains_the_units_within_its_shape(HeroSkill.TYPE type, float value1, float value2,
        float ahead, float aside, bool isHit)
    {
        var doer = Place(Joan, isBlue: true, 8, 7);
        // The skill is aimed along X, so the offset ahead is added to X and the offset aside to Z.
        var foe = Place(TinPrivate, isBlue: false, 8 + ahead, 7 + aside);
        var hit = new List<SceneObject>();
        Targets.getRangeList(doer, [foe], Vector3.UnitX, type, value1, value2, hit);
        Assert.That(hit, Has.Count.EqualTo(isHit ? 1 : 0));
    }

    [Test]
    public void Fan_of_90_degrees_reaches_45_to_each_side()
    {
        var (doer, foe) = (Place(Joan, isBlue: true, 8, 7), Place(TinPrivate, isBlue: false, 11, 7));
        var to = doer.Get<StageAnimationHandler>()!.GetDirectionVector(foe);
        // Turns the aim instead of moving the foe. The distance stays 3, well within the range of
        // 6, so only the angle decides: 44 degrees lie within half of 90, and 46 don't.
        Vector3 Off(float degrees) => Vector3.Transform(to, Angles.Yaw(degrees));
        Assert.That(new[] { 44f, 46, -44, -46 }.Select(degrees => Targets.isFanRange(doer, foe, Off(degrees), 6, 90)),
            Is.EqualTo(new[] { true, false, true, false }));
    }

    [Test]
    public void Target_rule_picks_the_best_unit_and_the_closest_of_equal_ones()
    {
        var hero = Place(Joan, isBlue: true, 6, 7);
        // The distances from the hero are 6, 3 and 9, so the unit at index 1 is the closest. The
        // steps below build on each other, as each Hurt keeps the health of the other units.
        SceneObject[] foes = [Place(TinPrivate, false, 12, 7), Place(TinPrivate, false, 9, 7),
            Place(TinPrivate, false, 15, 7)];
        Fight();
        Seconds(0.1f);
        SceneObject? Chosen(PatternScript.TARGET rule) => Targets.getNormalTarget(hero, (int)rule);
        void Hurt(int foe, float share) =>
            foes[foe].Get<StageUnitStatus>()!.SetHP((int)(foes[foe].Get<StageUnitStatus>()!.GetBaseHP() * share));

        (float, int)[] shares = [(0.95f, 0), (0.92f, 1), (0.5f, 2)];
        foreach (var (share, foe) in shares) Hurt(foe, share);
        Assert.That(Chosen(PatternScript.TARGET.ENEMY_CURRENT_HP_HIGH), Is.EqualTo(foes[1]),
            "95 and 92 percent count as equal, so that the closer unit wins");
        // Now the shares are 95, 92 and 100 percent, and the unit at full health wins although
        // it's the farthest.
        Hurt(2, 1);
        Assert.That(Chosen(PatternScript.TARGET.ENEMY_CURRENT_HP_HIGH), Is.EqualTo(foes[2]), "full health wins");
        Hurt(0, 0.2f);
        Assert.That(Chosen(PatternScript.TARGET.ENEMY_CURRENT_HP_LOW), Is.EqualTo(foes[0]));
        Assert.That(Chosen(PatternScript.TARGET.ENEMY_BOSS), Is.EqualTo(foes[1]),
            "without a boss the closest unit wins");
        // This rule also yields the closest enemy here, not the hero itself.
        Assert.That(Chosen(PatternScript.TARGET.SELF), Is.EqualTo(foes[1]));
    }

    /// <summary>
    /// The number is the index of the expected unit in the array foes of the test.
    /// </summary>
    [TestCase(PatternScript.TARGET.ENEMY_CLOSEST, 0)]
    [TestCase(PatternScript.TARGET.ENEMY_MAX_HP_HIGH, 1)]
    [TestCase(PatternScript.TARGET.ENEMY_MOVE_SPEED_HIGH, 2)]
    [TestCase(PatternScript.TARGET.ENEMY_MOVE_SPEED_LOW, 3)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_SPEED_HIGH, 4)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_SPEED_LOW, 5)]
    [TestCase(PatternScript.TARGET.ENEMY_BASE_ATK_HIGH, 3)]
    [TestCase(PatternScript.TARGET.ENEMY_BASE_ATK_LOW, 4)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_DAMAGE_HIGH, 3)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_DAMAGE_LOW, 4)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_BASE_DEF_HIGH, 5)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_BASE_DEF_LOW, 2)]
    [TestCase(PatternScript.TARGET.ENEMY_MAN, 1)]
    [TestCase(PatternScript.TARGET.ENEMY_WOMAN, 2)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_TYPE_MELEE, 0)]
    [TestCase(PatternScript.TARGET.ENEMY_ATK_TYPE_RANGE, 4)]
    [TestCase(PatternScript.TARGET.ENEMY_BOSS, 5)]
    [TestCase(PatternScript.TARGET.ENEMY_RANDOM_FOR_FIVE_DISTANCE, 0)]
    public void Target_rule_compares_the_right_quality(PatternScript.TARGET rule, int chosen)
    {
        const int Siegfried = 2, Archer = 13, Boss = 1004;
        var hero = Place(Joan, isBlue: true, 6, 7);
        // The distances grow with the index from 3 to 13, so among equal units the one with the
        // lowest index wins. Siegfried stands at 1 and 3, for example, and the rule for men must
        // choose 1.
        SceneObject[] foes = [Place(TinPrivate, false, 9, 7), Place(Siegfried, false, 11, 7), Place(Joan, false, 13, 7),
            Place(Siegfried, false, 15, 7),
            Place(Archer, false, 17, 7), Place(Boss, false, 19, 7)];
        Fight();
        Seconds(FrameTime);
        (int Hp, int Atk, int Def, int AtkSpeed, int MoveSpeed)[] qualities =
            [(500, 50, 50, 50, 50), (900, 50, 50, 50, 50), (500, 50, 10, 50, 90), (500, 90, 50, 50, 10),
                (500, 10, 50, 90, 50), (500, 50, 90, 10, 50)];
        // Replaces the values from the tables. In each quality that a rule compares, the others
        // share one value, such as 50, so that a single unit is the highest or the lowest. A rule
        // that reads the wrong field therefore picks another index.
        foreach (var (foe, quality) in foes.Zip(qualities))
        {
            var data = foe.Get<StageUnitStatus>()!.herodata;
            (data.Hp, data.Atk, data.Def, data.AtkSpeed, data.MoveSpeed) = quality;
        }
        // IndexOf gives -1 if no target was found, which fails in every case.
        Assert.That(Array.IndexOf(foes, Targets.getNormalTarget(hero, (int)rule)), Is.EqualTo(chosen));
    }

    [Test]
    public void Hero_who_prefers_boxes_opens_them_first_and_the_whole_team_is_healed()
    {
        const int AnneBonny = 58, PicnicBasket = 301;
        var (opener, friend) = (Place(AnneBonny, isBlue: true, 6, 7), Place(Joan, isBlue: true, 6, 9));
        Place(TinPrivate, isBlue: false, 12, 8);
        var basket = Place(PicnicBasket, isBlue: false, 10, 5).Get<StageUnitStatus>()!;
        Fight();
        Seconds(0.1f);
        // Sets the friend's health to a known value after the start. A later value above 1000 can
        // then only come from healing, which must reach a hero who isn't the opener.
        friend.Get<StageUnitStatus>()!.SetHP(1000);
        Assert.That(opener.Get<StageAIHandler>()!.target.OrNull()?.Name, Is.EqualTo("picnicbasket"));
        // Gives the opener up to 8 seconds to open the basket.
        for (int i = 0; i < 80 && !basket.isDie(); i++) Seconds(0.1f);
        Assert.That(basket.isDie());
        Assert.That(friend.Get<StageUnitStatus>()!.GetCurrentHP(), Is.GreaterThan(1000));
    }

    [Test]
    public void Unit_can_join_the_target_of_its_allies_and_help_the_weakest()
    {
        SceneObject[] heroes = [Place(Joan, true, 6, 7), Place(Medusa, true, 6, 9), Place(Medusa, true, 6, 5)];
        SceneObject[] foes = [Place(TinPrivate, false, 9, 7), Place(TinPrivate, false, 12, 9),
            Place(TinPrivate, false, 15, 5)];
        Fight();
        Seconds(0.1f);
        // Both mates attack the same foe, which would appear twice if their targets were simply
        // added up.
        foreach (int mate in new[] { 1, 2 }) heroes[mate].Get<StageAIHandler>()!.setTarget(foes[2]);
        var found = new List<SceneObject>();
        StageAIPattern.findTargets(heroes[0], foes, (int)PatternScript.TARGET.ENEMY_TOGETER_ATTACK, found);
        Assert.That(found, Is.EqualTo(new[] { foes[2] }), "a common target is listed once");
        // The list still holds the foe from the first call, so an empty result also shows that
        // findTargets discards old content.
        StageAIPattern.findTargets(heroes[0], [foes[0]], (int)PatternScript.TARGET.ENEMY_TOGETER_ATTACK, found);
        Assert.That(found, Is.Empty, "the common target isn't among the candidates");

        // The mate at index 2 becomes the weakest, and the foe at index 1 attacks it. The other
        // foes attack the healthy mate and the asking hero, so they must not be chosen.
        heroes[2].Get<StageUnitStatus>()!.SetHP(1);
        foes[0].Get<StageAIHandler>()!.setTarget(heroes[1]);
        foes[1].Get<StageAIHandler>()!.setTarget(heroes[2]);
        foes[2].Get<StageAIHandler>()!.setTarget(heroes[0]);
        StageAIPattern.findTargets(heroes[0], foes, (int)PatternScript.TARGET.ENEMY_HELP_TEAM, found);
        Assert.That(found, Is.EqualTo(new[] { foes[1] }));
    }

    [Test]
    public void Skill_for_the_team_leaves_summoned_units_out_and_only_a_living_boss_counts()
    {
        const int Boss = 1004;
        SceneObject hero = Place(Joan, true, 6, 7), friend = Place(Medusa, true, 6, 9),
            foe = Place(TinPrivate, false, 12, 7);
        Loop.Advance(0);
        // The summoned unit belongs to the hero's side but must be missing from the team list and
        // from the count of 2 below.
        Field.placementmanager.InitSummonObject(TinPrivate, new(8, 0, 7), Quaternion.Identity, hero, hero);
        var team = new List<SceneObject>();
        Targets.getTargetList(hero, HeroSkill.TARGET.SELF_AND_TEAM, team, isIncludeHide: true);
        Assert.That(team, Is.EquivalentTo(new[] { hero, friend }));
        Assert.That((Targets.getEnemyTeamCount(foe), Teams.isExistBoss()), Is.EqualTo((2, false)));
        var boss = Place(Boss, false, 14, 7).Get<StageUnitStatus>()!;
        Assert.That(Teams.isExistBoss());
        // The boss stays on the field with no health left, so its presence alone must not count.
        boss.SetHP(0);
        Assert.That(Teams.isExistBoss(), Is.False);
    }

    [Test]
    public void Only_units_that_take_part_in_the_fight_can_be_attacked()
    {
        var hero = Place(Joan, isBlue: true, 8, 7);
        SceneObject[] foes = [.. Enumerable.Range(0, 5).Select(i => Place(TinPrivate, isBlue: false, 12, 3 + 2 * i))];
        var fighter = foes[0];
        var dead = foes[1];
        var hidden = foes[2];
        var later = foes[3];
        var bystander = foes[4];
        // Both units are taken out of the team first, because they are added again with other
        // settings: one for wave 5, the other for wave 0 but with isLineOut, which is set before
        // it joins.
        foreach (var (unit, wave) in (ReadOnlySpan<(SceneObject, int)>)[(later, 5), (bystander, 0)])
        {
            Teams.RemoveDieUnit(unit);
            unit.Get<StageAIHandler>()!.isLineOut = unit == bystander;
            Teams.AddRedTeam(unit, isSummon: false, isLinkUnit: false, wave);
        }
        Fight();
        Seconds(0.1f);
        // Death and hiding come after the start, so these two were ordinary fighters until now. Of
        // the five units, just the one that nothing was done to may be found.
        dead.Get<StageUnitStatus>()!.SetHP(0);
        hidden.Active = false;
        var found = new List<SceneObject>();
        Targets.getAllNormalTargets(hero, found);
        Assert.That(found, Is.EqualTo(new[] { fighter }));
    }

    [Test]
    public void Choosing_a_target_allocates_nothing()
    {
        var hero = Place(Joan, isBlue: true, 6, 7);
        for (int i = 0; i < 12; i++) Place(TinPrivate, false, 10 + i % 4, 2 + i);
        Fight();
        Seconds(0.2f);
        void Ask() {
        // Runs through all rules once before measuring, so that buffers which are created or grow
        // at first use don't count.
        foreach (var rule in Enum.GetValues<PatternScript.TARGET>()) Targets.getNormalTarget(hero, (int)rule); }
        Ask();
        long before = GC.GetAllocatedBytesForCurrentThread();
        // Counts with a plain number, because Enum.GetValues creates an array and would spoil the
        // measurement.
        for (int rule = 0; rule <= (int)PatternScript.TARGET.ENEMY_BASE_ATK_LOW; rule++)
            Targets.getNormalTarget(hero, rule);
        Assert.That(GC.GetAllocatedBytesForCurrentThread() - before, Is.Zero);
    }

    [Test]
    public void Hero_follows_an_order_of_the_player_but_not_to_the_dead()
    {
        var mind = Place(Joan, isBlue: true, 6, 7).Get<StageAIHandler>()!;
        SceneObject near = Place(TinPrivate, false, 9, 7), far = Place(TinPrivate, false, 15, 7),
            dead = Place(TinPrivate, false, 12, 7);
        Fight();
        Seconds(0.1f);
        dead.Get<StageUnitStatus>()!.SetHP(0);
        mind.SetInteractionMode(dead, true);
        // The order is refused because the unit is dead, and the hero keeps the closest living
        // enemy at distance 3.
        Assert.That((mind.isInteractionMode, mind.target), Is.EqualTo((false, near)));
        mind.SetInteractionMode(far, true);
        // An accepted order beats distance: the hero takes the unit at 9 although another stands
        // at 3. Withdrawing the order below brings the closest one back.
        Assert.That((mind.isInteractionMode, mind.target), Is.EqualTo((true, far)));
        mind.SetInteractionMode(far, false);
        Assert.That((mind.isInteractionMode, mind.target), Is.EqualTo((false, near)));
    }

    [Test]
    public void Units_with_nearly_the_same_health_are_listed_in_its_order()
    {
        var hero = Place(Joan, isBlue: true, 6, 7);
        int[] percents = [93, 98, 50, 91, 96];
        SceneObject[] foes = [.. percents.Select((_, i) => Place(TinPrivate, false, 9 + i, 7))];
        Fight();
        Seconds(0.1f);
        foreach (var (foe, percent) in foes.Zip(percents))
            foe.Get<StageUnitStatus>()!.SetHP((int)(foe.Get<StageUnitStatus>()!.GetBaseHP() * percent / 100f));
        var found = new List<SceneObject>();
        // Unlike the choice of a single target, where 95 and 92 percent count as equal, the list
        // is sorted by exact health. It keeps the units near the highest share, so 91 is still
        // listed beside 98 but 50 is left out.
        StageAIPattern.findTargets(hero, foes, (int)PatternScript.TARGET.ENEMY_CURRENT_HP_HIGH, found);
        Assert.That(found.Select(foe => percents[Array.IndexOf(foes, foe)]), Is.EqualTo(new[] { 98, 96, 93, 91 }));
    }
}
