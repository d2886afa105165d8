/*
 * Checks how PlacementManager puts heroes, monsters, summoned units, boxes and windows on the
 * field. Each test places units from small data records and then looks at their position, team,
 * visibility, components and wave. Wave indexes passed in start at 0, while waveNo starts at 1.
 * Several tests let some time pass first, since part of a unit's state is settled in later frames.
 */
namespace Fablemarch.Game.Tests;

public sealed class PlacementTests : BattleBed
{
    PlacementManager Placement => Field.placementmanager;

    [Test]
    public void Lineup_slots_keep_their_numbers_if_one_is_empty()
    {
        var roster = BattleContext.Heroes;
        var heroes = new List<SceneObject?>();
        // Fills five slots for each side and leaves slot 1 empty, so blue takes indexes 0 to 4 and
        // red 5 to 9. The hero at index 7 is therefore red slot 2, whose ID is 3.
        foreach (bool isBlue in new[] { true, false })
            for (int slot = 0; slot < 5; slot++)
                heroes.Add(
                    Placement.InitHeroObject(slot == 1 ? null : new HeroData(1 + slot, 10, 0), isBlue, slot,
                        new(isBlue ? 4 : 20, 0, 2 + slot * 2), Quaternion.Identity));
        Assert.That(roster.heros, Is.EqualTo(heroes));
        // Empty slots keep their place in the list but have no status, which leaves 10 - 2 = 8.
        Assert.That((heroes[1], roster.heroStatus.Count, roster.getHeroNo(heroes[2]!), roster.getHeroNo(heroes[7]!)),
            Is.EqualTo(((SceneObject?)null, 8, 2, 7)));
        Assert.That(
            (heroes[7]!.Get<StageAnimationHandler>()!.getHeroNo(), heroes[7]!.Get<StageAIHandler>()!.IsRedTeam(),
                heroes[7]!.Tag), Is.EqualTo((7, true, "hero")));
        // Slot 2 stands at z = 2 + 2 * 2 = 6.
        Assert.That(Placement.GetHeroVecs()[2], Is.EqualTo(new Vector3(4, 0, 6)));
        // The list holds hero IDs. IDs 3 and 1 exist on both sides and must resolve to the red
        // heroes, and 0 stands for nobody.
        Assert.That(roster.GetTombstoneChainAttackers([3, 0, 1]), Is.EqualTo([heroes[7], null, heroes[5]]),
            "both sides have these heroes");
        Command.close();
        // Names in the log count units, not slots, so hero 3 in slot 2 is unit 1. Blue uses up 0
        // to 3, and the first red hero is unit 4.
        Assert.That(UIDataManager.Instance.battleLog,
            Does.StartWith("0,0,0,39&1,10,0,0:0,0,1,39&3,10,0,0:").And.Contain("0,0,4,39&1,10,0,1:"));
        Seconds(0.3f);
        Assert.That(heroes.Any(hero => hero != null && hero.ActiveInScene), Is.False,
            "heroes are hidden until they enter");
    }

    [Test]
    public void Unit_without_a_figure_gets_no_number()
    {
        // The failed call must not use up a number, or the next unit would not be 0.
        Assert.That(Placement.SetComponents(null, 0), Is.Null);
        Assert.That(Place(1, isBlue: true, 5, 7).Get<CommandName>()!.id, Is.EqualTo("0"));
    }

    /// <summary>
    /// All four are placed at x = 10. Kind 2 starts 4 above its place and kind 3 starts 4 further
    /// along x, while the other two start on the spot.
    /// </summary>
    [TestCase(1, 10f, 0f)] // The entrance is part of a clip.
    [TestCase(2, 10f, 4f)]
    [TestCase(3, 14f, 0f)]
    [TestCase(4, 10f, 0f)]
    public void Monster_waits_where_its_entrance_begins(int kind, float x, float y)
    {
        var mob =
            Placement.InitMobObject(
                new() { ID = 211, S = 1, DK = kind, DD = 4, DH = 2, DT = 1, FN = 3, PX = 10, PZ = 7, RY = 270 }, 0,
                null)!;
        var mind = mob.Get<StageAIHandler>()!;
        Assert.That(Vector3.Distance(mob.Transform.LocalPosition, new(x, y, 7)), Is.LessThan(0.01f));
        Assert.That((mind.isJump, mind.isParabolic, mind.isFenceGroup), Is.EqualTo((kind == 2, kind == 3, kind == 4)));
        Seconds(0.1f);
        // Just kind 4 is visible while it waits.
        Assert.That((mob.Active, mob.Tag, mind.IsRedTeam(), Teams.FindBattleUnit(mob)!.waveNo),
            Is.EqualTo((kind == 4, "mob", true, 1)));
    }

    [Test]
    public void Object_placed_for_the_player_joins_the_team_and_boxes_do_not_move()
    {
        // An index of 2 makes this wave 3, and kind 6 puts the unit on the blue team.
        var item = Placement.InitMobObject(new() { ID = 211, S = 1, DK = 6, PX = 10, PZ = 7 }, 2, null)!;
        Assert.That(
            (Teams.IsBlueTeam(item, false), Teams.FindBattleUnit(item)!.IsMobItem, Teams.FindBattleUnit(item)!.waveNo),
            Is.EqualTo((true, true, 3)));

        var box = Placement.InitMobObject(new() { ID = StageUnitScript.SUPPLY_BOX_UNIT_ID, S = 1, PX = 12, PZ = 7 }, 0,
            null)!;
        Seconds(0.1f);
        // A box has an obstacle in place of an agent, so others walk around it and it never walks
        // itself.
        Assert.That((box.Active, box.Tag, box.Get<Body>()!.Kinematic, box.Get<Agent>(), Teams.IsExistSupplyBox()),
            Is.EqualTo((true, "box", true, (Agent?)null, true)));
        Assert.That(box.Get<Obstacle>()!.Bounds.X, Is.GreaterThan(0.5f));
    }

    [Test]
    public void Summoned_unit_fights_for_the_team_of_its_owner()
    {
        var owner = Place(1, isBlue: true, 5, 7, rank: 33);
        // The summoned unit takes over the side and the rank of 33 from its owner.
        var summon = Placement.InitSummonObject(211, new(6, 0, 7), Quaternion.Identity, owner, owner)!;
        var mind = summon.Get<StageAIHandler>()!;
        Assert.That(
            (mind.isBlueSummon, mind.summonOwner, summon.Get<StageUnitStatus>()!.herodata.Rank,
                Teams.FindBattleUnit(summon)!.IsSummon), Is.EqualTo((true, owner, 33, true)));
        var others = new List<SceneObject>();
        // With false the list leaves out summoned units, so the owner is alone in it.
        Teams.GetBlueTeam(false, others);
        Assert.That(others, Is.EqualTo(new[] { owner }));
        const int Keg = 203;
        var still = Placement.InitSummonObject(Keg, new(8, 0, 7), Quaternion.Identity, owner, owner)!;
        // The components that are compared next need some time to be set up.
        Seconds(1);
        Assert.That(new[] { summon, still }.Select(unit => (unit.Get<Agent>() != null, unit.Get<Obstacle>() != null)),
            Is.EqualTo([(true, false), (false, true)]), "only units that can't walk are in the way of others");
    }

    [TestCase(true, 1, true)]
    [TestCase(true, 2, false)]
    [TestCase(false, 1, false)]
    public void Only_early_monsters_of_the_first_section_are_visible_before_the_fight(bool isEarly, int section,
        bool isVisible)
    {
        // Both conditions have to hold, the early flag and section 1. The index is one less than
        // the section.
        var mob = Placement.InitMobObject(new() { ID = 211, S = section, PL = isEarly, DK = 1, PX = 10, PZ = 7 },
            section - 1, null)!;
        Seconds(0.1f);
        Assert.That(mob.Active, Is.EqualTo(isVisible));
    }

    [Test]
    public void Vine_is_hidden_while_a_monster_waits_at_its_top()
    {
        const int Climber = 3002, Vine = 306;
        SceneObject Grow(float x) => Placement.InitMobObject(new() { ID = Vine, S = 1, PX = x, PZ = 7 }, 0, null)!;
        // One vine grows before the climbers are placed and one after them, because hiding has to
        // work in either order.
        var early = Grow(8);
        SceneObject[] climbers = [.. new[] { 8f, 12 }.Select(x =>
            Placement.InitMobObject(new() { ID = Climber, S = 1, DK = 5, PX = x, PZ = 7 }, 0, null)!)];
        var late = Grow(12.3f);
        // The vine at 12.3 is close enough to the climber at 12 to be hidden, but the one at 14 is
        // not. A hidden vine is still created, as the last value shows.
        Assert.That((early.Active, late.Active, Grow(14).Active, Grow(12.3f) != null),
            Is.EqualTo((false, false, true, true)));
        Assert.That(climbers.Select(climber => climber.Transform.LocalPosition.Y), Is.All.GreaterThan(20));
        Assert.That(Teams.findUnit(Vine), Is.EqualTo(early), "vines belong to no team");
    }

    [Test]
    public void Helpers_and_windows_have_a_health_bar_but_monsters_have_none_before_they_enter()
    {
        // A monster that has yet to enter adds no bar to either side.
        Placement.InitMobObject(new() { ID = 211, S = 1, DK = 1, PX = 14, PZ = 7 }, 0, null);
        Assert.That(Bars, Is.EqualTo((0, 0)));
        // Kind 6 is a helper of the player, so its bar goes to the blue side.
        Placement.InitMobObject(new() { ID = 211, S = 1, DK = 6, PX = 10, PZ = 7 }, 0, null);
        Assert.That(Bars, Is.EqualTo((1, 0)));
        // The window counts as red, and its index of 1 makes it wave 2.
        var window = Placement.InitInteraction(new HeroData(9370, 1, 0), new(16, 0, 7), 1)!;
        Assert.That((Bars, Teams.FindBattleUnit(window)!.waveNo), Is.EqualTo(((1, 1), 2)));
    }

    [TestCase(1)] // A hero among the monsters.
    [TestCase(4004)]
    public void Hero_or_boss_of_the_map_holds_his_weapon(int id)
    {
        var unit = Placement.InitMobObject(new() { ID = id, S = 1, PX = 10, PZ = 7 }, 0, null)!;
        // The expected weapon comes from the unit's own default item, and the figure must carry an
        // object named after that item's image.
        var weapon = ItemScript.GET(unit.Get<StageUnitStatus>()!.getUnit().default_item)!;
        Assert.That(unit.FindBelow($"item_{weapon.ImageID}"), Is.Not.Null);
    }

    (int Blue, int Red) Bars =>
        (Field.getHeroHPCanvasParent(isBlue: true)!.Children.Count,
            Field.getHeroHPCanvasParent(isBlue: false)!.Children.Count);
}
