/*
 * Checks a giant made of a core and several parts, each part being an object of its own with
 * health and a collider. PlaceGiant runs after the set-up of CombatBed, so Blue and Red already
 * stand when the giant comes. The tests reach the parts through Body.subParts and watch how
 * damage, direction, colour and removal pass between them and the core.
 */
namespace Fablemarch.Game.Tests;

public class SuperMonsterPartTests : CombatBed
{
    const int Humbaba = 9410;

    SceneObject monster = null!;

    SuperMonsterController Body => monster.Get<SuperMonsterController>()!;

    [SetUp]
    public void PlaceGiant()
    {
        // A yaw of 270 makes it look along -x, towards the two heroes.
        monster = Field.placementmanager.InitMobObject(new PlacementUnitData { ID = Humbaba, PX = 17, PZ = 7, RY = 270 }, 0, new HeroData(Humbaba, 1, 0))!;
        Seconds(FrameTime);
        monster.Active = true;
        Ready(monster);
    }

    [Test]
    public void Each_part_has_its_own_skill_and_the_special_part_is_hidden_until_then()
    {
        var parts = Body.subParts;
        // Skill parts are counted from 1, so 1 gives subParts[0], while 0 gives the core itself.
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
        Vector3 place = part.Transform.Position;
        KnockDown(part, Blue, 3);
        Kill(part, Blue);
        Assert.That((before - HP(monster), Acts(part) is PartsAnimationHandler { isDiePart: true }), Is.EqualTo((could, true)));
        Seconds(1);
        // The knock-down must not have shifted the part, and the core must not have paid a second
        // time.
        Assert.That((part.Transform.Position, HP(monster)), Is.EqualTo((place, before - could)));
    }

    [Test]
    public void Interrupted_turn_still_ends_in_its_direction()
    {
        var acts = Acts(monster);
        // The test adds the turning state and its clips itself, then asks for a turn by 90
        // degrees.
        acts.AddActorState(new ActorStateSUMMON_TURN());
        acts.aniRightTurn.AddRange([acts.anim!["right_45"], acts.anim["right_90"]]);
        acts.SetState(ActorState.SUMMON_TURN, ["90"]);
        Seconds(0.2f);
        KnockDown(monster, Blue, 3);
        Assert.That(State(monster), Is.EqualTo(ActorState.KNOCKDOWN));
        // The turn leads from 270 to 360 degrees, which is +z, and the interruption must not leave
        // the giant halfway.
        Assert.That(monster.Transform.Forward.Z, Is.EqualTo(1).Within(0.001f), "the boss first looked along -x");
    }

    /// <summary>
    /// Above 0.7 there is no tint. At 0.6 it is orange (255, 153), at 0.4 the same but blinking, at
    /// 0.2 a steady red and at 0.05 a blinking red.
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
        // The tint is read from the core's figure, where piece 1 belongs to the first part.
        string piece = figure.Model!.Pieces[1].Name;
        part.Get<StageUnitStatus>()!.SetHP((int)(part.Get<StageUnitStatus>()!.GetBaseHP() * share));
        var seen = new HashSet<Color>();
        for (int i = 0; i < 10; i++)
        {
            Seconds(FrameTime);
            // The set keeps different colours only, so more than one entry in ten frames means
            // blinking.
            seen.Add(figure.MaterialOf(piece).Flash);
        }
        Assert.That((seen.Max(color => (int)color.R), seen.Max(color => (int)color.G), seen.Count > 1), Is.EqualTo((share > 0.7f ? 0 : 255, green, blinks)));
    }

    [Test]
    public void Parts_leave_the_field_with_their_core()
    {
        Assert.That(Teams.FindBattleUnit(Body.subParts[0]), Is.Not.Null);
        Teams.RemoveDieUnit(Body.subParts[1]);
        Assert.That(Teams.FindBattleUnit(monster), Is.Not.Null);
        Teams.RemoveDieUnit(monster);
        // Removing the core also takes out the parts that were still listed.
        Assert.That(Body.subParts.Prepend(monster).Select(Teams.FindBattleUnit), Is.All.Null);
    }
}
