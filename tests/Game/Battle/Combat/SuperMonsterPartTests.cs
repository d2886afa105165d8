/*
 * Tests a giant whose body parts are units of their own, joined to a core unit by
 * SuperMonsterController. PlaceGiant creates the giant before each test, and the tests reach its
 * parts through Body.subParts. They hit, kill or buff a part and check what this does to the core,
 * the other parts, the figure, the camera and the list of targets. The first part and the second
 * piece of the model belong together, which the tests of the figure rely on.
 */
namespace Fablemarch.Game.Tests;

public class SuperMonsterPartTests : CombatBed
{
    const int Humbaba = 9410;

    SceneObject monster = null!;

    SuperMonsterController Body => monster.Get<SuperMonsterController>()!;

    /// <summary>
    /// The AI is paused at the end, so the giant doesn't act by itself while a test works with it.
    /// </summary>
    [SetUp]
    public void PlaceGiant()
    {
        monster =
            Field.placementmanager.InitMobObject(new PlacementUnitData { ID = Humbaba, PX = 17, PZ = 7, RY = 270 }, 0,
                new HeroData(Humbaba, 1, 0))!;
        Seconds(FrameTime);
        monster.Active = true;
        PauseAI(monster);
    }

    [Test]
    public void Each_part_has_its_own_skill_and_the_special_part_is_hidden_until_then()
    {
        var parts = Body.subParts;
        // Skill 1 belongs to the first part, while skill 0 belongs to the core and so returns the
        // monster itself.
        Assert.That((Body.GetSkillPart(1), Body.GetSkillPart(0)), Is.EqualTo((parts[0], monster)));
        Assert.That(Body.GetCurrentPattern(5), Is.EqualTo(Body.GetCurrentPattern(1)), "the pattern repeats");
        Assert.That(parts[3].Get<Collider>()!.Enabled, Is.False);
        Body.SetSpecialPartCollider(true);
        Assert.That(parts[3].Get<Collider>()!.Enabled);
    }

    [Test]
    public void Destroyed_part_costs_the_core_as_much_as_the_health_of_the_part()
    {
        var part = Body.subParts[0];
        (int before, int could) = (HP(monster), (int)part.Get<HeroBattleData>()!.GetBaseMaxHPNonBuff());
        // The place is noted before the knockdown, because the part must not be moved by it, nor
        // by its death.
        Vector3 place = part.Transform.Position;
        KnockDown(part, Blue, 3);
        Kill(part, Blue);
        Assert.That((before - HP(monster), AnimationHandler(part) is PartsAnimationHandler { isDiePart: true }),
            Is.EqualTo((could, true)));
        // A second later the core must have lost the health of the part only once.
        Seconds(1);
        Assert.That((part.Transform.Position, HP(monster)), Is.EqualTo((place, before - could)));
    }

    [Test]
    public void Destroyed_part_falls_off_the_figure_and_dissolves_on_the_ground()
    {
        Loop.View.HasWindow = true;
        var figure = monster.Get<Figure>()!;
        string crown = figure.Model!.Pieces[1].Name;
        // Measured before the kill, to prove below that the piece really fell from a height of
        // more than 1.
        float before = figure.MeasurePiece(crown).Lowest;
        Kill(Body.subParts[0], Blue);
        Assert.That(figure.MaterialOf(crown).Burn, Is.EqualTo(1), "the figure no longer wears it");
        var fallen = Loop.Scenes.Root.GetBelow<BrokenPart>()!.Object.Get<Figure>()!;
        // Waits at most 100 × 0.1 = 10 seconds for the landing. The check after the loop also
        // fails if the piece sinks more than 0.1 below the ground.
        for (int i = 0; i < 100 && fallen.MeasurePiece(crown).Lowest > 0.1f; i++) Seconds(0.1f);
        Assert.That(before, Is.GreaterThan(1));
        Assert.That(fallen.MeasurePiece(crown).Lowest, Is.EqualTo(0).Within(0.1f), "it lies on the ground");
        Seconds(4);
        Assert.That(fallen.Destroyed);
    }

    [Test]
    public void Camera_shows_how_a_part_falls_off_for_a_second()
    {
        Loop.View.HasWindow = true;
        var figure = monster.Get<Figure>()!;
        string crown = figure.Model!.Pieces[1].Name;
        float before = figure.MeasurePiece(crown).Lowest;
        Kill(Body.subParts[0], Blue);
        var fallen = Loop.Scenes.Root.GetBelow<BrokenPart>()!.Object.Get<Figure>()!;
        var (camera, size) = (BattleContext.Camera, Interface.Get(Loop).Size);
        Seconds(0.5f);
        // Dividing by the size of the interface gives shares of the screen from 0 to 1, so the
        // ranges hold for any resolution.
        var place = camera.ToScreen(fallen.MeasurePiece(crown).Middle) / size;
        Assert.That(place.X, Is.InRange(0.05f, 0.95f));
        Assert.That(place.Y, Is.InRange(0.2f, 0.9f), "between the hero cards and the title bar");
        // The camera is checked 0.5 + 0.7 = 1.2 seconds after the kill, when it is still held, and
        // again at 1.6 seconds, when it must be free.
        Seconds(0.7f);
        Assert.That(camera.cameraNotUpdate, "the camera still stays there");
        Assert.That(fallen.MeasurePiece(crown).Lowest, Is.LessThan(before - 1), "in spite of the slow motion");
        Seconds(0.4f);
        Assert.That(camera.cameraNotUpdate, Is.False);
    }

    [Test]
    public void Health_lost_with_a_part_is_the_largest_number_and_no_other_covers_it()
    {
        Loop.View.HasWindow = true;
        var part = Body.subParts[0];
        // The damage equals the remaining health of the part, so this one blow destroys it, and
        // the core then shows a second number for its own loss.
        Command.send(part, Command.Type.commandDoDamageEvent,
            new DamageCommand(CommandName.IdOf(Blue), HP(part), IsSkill: true));
        Seconds(FrameTime);
        var numbers = Field.Object.Get<BattleLabelLayout>()!.Shown.Where(sign => sign.Kind == Sign.Kinds.Number)
            .ToList();
        var lost = numbers.Single(sign => sign.Weight == Sign.MostWeight);
        Assert.That((lost.Unit, numbers.Count), Is.EqualTo((monster, 2)), "and that of the blow itself");
        // Two numbers overlap if the cut of their rectangles isn't empty; none may overlap the
        // largest one.
        Assert.That(numbers.Where(other => other != lost && !other.Covers.Cut(lost.Covers).Empty), Is.Empty);
    }

    [Test]
    public void Interrupted_turn_still_ends_in_its_direction()
    {
        var acts = AnimationHandler(monster);
        acts.AddActorState(new ActorStateSUMMON_TURN());
        // The turn needs clips to choose from, here one for 45 and one for 90 degrees; the
        // argument below asks for the latter.
        acts.aniRightTurn.AddRange([acts.anim!["right_45"], acts.anim["right_90"]]);
        acts.SetState(ActorState.SUMMON_TURN, ["90"]);
        Seconds(0.2f);
        KnockDown(monster, Blue, 3);
        Assert.That(State(monster), Is.EqualTo(ActorState.KNOCKDOWN));
        // The giant was placed with a rotation of 270 degrees, looking along -x. A right turn of
        // 90 degrees leads to 360, which is +z, although the knockdown came after only 0.2
        // seconds.
        Assert.That(monster.Transform.Forward.Z, Is.EqualTo(1).Within(0.001f), "the boss first looked along -x");
    }

    /// <summary>
    /// Green 0 with red 255 is plain red and green 153 is orange. Above 0.7 there is no colour at
    /// all; below that each colour is steady first and blinks when the health sinks further.
    /// </summary>
    [TestCase(0.8f, 0, false)]
    [TestCase(0.6f, 153, false)]
    [TestCase(0.4f, 153, true)]
    [TestCase(0.2f, 0, false)]
    [TestCase(0.05f, 0, true)]
    public void Colour_of_a_part_shows_its_health(float share, int green, bool blinks)
    {
        var part = Body.subParts[0];
        var figure = monster.Get<Figure>()!;
        string piece = figure.Model!.Pieces[1].Name;
        part.Get<StageUnitStatus>()!.SetHP((int)(part.Get<StageUnitStatus>()!.GetBaseHP() * share));
        // Ten frames are watched because a blinking part shows its full colour only at times: the
        // largest channels give the colour, and more than one colour in the set means blinking.
        var seen = new HashSet<Color>();
        for (int i = 0; i < 10; i++)
        {
            Seconds(FrameTime);
            seen.Add(figure.MaterialOf(piece).Flash);
        }
        Assert.That((seen.Max(color => (int)color.R), seen.Max(color => (int)color.G), seen.Count > 1),
            Is.EqualTo((share > 0.7f ? 0 : 255, green, blinks)));
    }

    [Test]
    public void Parts_leave_the_field_with_their_core()
    {
        Assert.That(Teams.FindBattleUnit(Body.subParts[0]), Is.Not.Null);
        // Removing a part must leave the core in its team, whereas removing the core takes the
        // remaining parts with it.
        Teams.RemoveDieUnit(Body.subParts[1]);
        Assert.That(Teams.FindBattleUnit(monster), Is.Not.Null);
        Teams.RemoveDieUnit(monster);
        Assert.That(Body.subParts.Prepend(monster).Select(Teams.FindBattleUnit), Is.All.Null);
    }

    [Test]
    public void Special_part_is_a_target_only_during_its_skill_and_a_destroyed_part_has_none()
    {
        var parts = Body.subParts;
        Body.StartPartsAI();
        foreach (var part in parts) AnimationHandler(part).playIdle();
        // All parts but the special one are expected, in the order of subParts.
        Assert.That(Targets(), Is.EqualTo([.. parts.Where((_, i) => i != Body.specialPartIndex)]));
        Body.SetSpecialPartCollider(true);
        Assert.That((Body.IsPlaySpecialSkill(), Targets().Count), Is.EqualTo((true, parts.Count)));
        Body.SetSpecialPartCollider(false);
        Assert.That(Targets(), Has.Count.EqualTo(parts.Count - 1));

        var skills = Enumerable.Range(1, 3).ToList();
        Assert.That(skills.Select(Body.IsSKiilPartOK), Is.All.True);
        // The skill of the first part is looked up, not assumed. If none belonged to it, Find
        // would return 0, and the comparison below would fail, since only skills 1 to 3 are
        // examined.
        int lost = skills.Find(skill => Body.GetSkillPart(skill) == parts[0]);
        Kill(parts[0], Blue);
        Assert.That(skills.Where(skill => !Body.IsSKiilPartOK(skill)), Is.EqualTo([lost]));

        // Keeps only the parts among the targets that Blue can find, so the core and other red
        // units don't disturb the counts.
        List<SceneObject> Targets()
        {
            var found = new List<SceneObject>();
            Teams.GetRedTeamTarget(Blue, isIncludeSummon: true, isIncludeHide: true, found);
            return found.FindAll(parts.Contains);
        }
    }

    [Test]
    public void Buff_of_one_part_reaches_the_core_and_all_other_parts()
    {
        var parts = Body.subParts;
        Body.StartPartsAI();
        Body.AddActiveBuffAtAllParts(parts[1], Blue, Row(Unit.BUFF_KIND.BUFF_RATE_ATK, 10), isLoop: false);
        Seconds(FrameTime);
        // Lists everyone who lacks the value 10; only the part that gave the buff may be left.
        Assert.That(parts.Append(monster).Where(part => Buffs(part).getBuffValue(Unit.BUFF_KIND.BUFF_RATE_ATK) != 10),
            Is.EqualTo([parts[1]]));
    }

    [Test]
    public void Skill_of_a_part_points_where_the_part_does()
    {
        // The parts get 10, 20, 30 degrees and so on. No angle is zero or occurs twice, so a
        // mixed-up part is noticed, and the zero for the unknown skill 99 can't come from a part.
        Body.InitPartsRotationY([.. Body.subParts.Select((_, i) => 10f * (i + 1))]);
        foreach (var (info, i) in Body.Parts.Select((info, i) => (info, i)).Where(part => part.info.skillIndex > 0))
            Assert.That(Body.GetSkillPartRotationY(info.skillIndex), Is.EqualTo(10 * (i + 1)));
        Assert.That(Body.GetSkillPartRotationY(99), Is.Zero);
    }

    [Test]
    public void Charging_unit_cannot_push_a_giant_out_of_its_way()
    {
        var place = monster.Transform.Position;
        // The push may neither move the giant nor leave it marked as being pushed.
        AnimationHandler(monster).SendPush(Blue);
        Seconds(0.3f);
        Assert.That((monster.Transform.Position, AnimationHandler(monster).isPushing), Is.EqualTo((place, false)));
    }

    [Test]
    public void Giant_that_stops_is_an_obstacle_for_others()
    {
        var movement = monster.Get<StageAIHandler>()!.Movement;
        foreach (bool isOn in (bool[])[true, false])
        {
            // Exactly one of the two is on: the agent while the giant moves, the obstacle while it
            // doesn't.
            movement.Turn(isOn, isStop: false);
            Assert.That((movement.Agent!.Enabled, movement.Obstacle!.Enabled), Is.EqualTo((isOn, !isOn)));
        }
    }
}
