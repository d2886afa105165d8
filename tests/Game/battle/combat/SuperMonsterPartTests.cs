namespace Fablemarch.Game.Tests;

public class SuperMonsterPartTests : CombatBed
{
    const int Humbaba = 9410;

    SceneObject monster = null!;

    SuperMonsterController Body => monster.Get<SuperMonsterController>()!;

    [SetUp]
    public void PlaceGiant()
    {
        monster = Field.placementmanager.InitMobObject(new PlacementUnitData { ID = Humbaba, PX = 17, PZ = 7, RY = 270 }, 0, new HeroData(Humbaba, 1, 0))!;
        Seconds(FrameTime);
        monster.Active = true;
        Ready(monster);
    }

    [Test]
    public void Each_part_does_its_skill_and_the_special_one_hides_until_then()
    {
        var parts = Body.subParts;
        Assert.That((Body.GetSkillPart(1), Body.GetSkillPart(0)), Is.EqualTo((parts[0], monster)));
        Assert.That(Body.GetCurrentPattern(5), Is.EqualTo(Body.GetCurrentPattern(1)), "its list of steps begins anew");
        Assert.That(parts[3].Get<Collider>()!.Enabled, Is.False);
        Body.SetSpecialPartCollider(true);
        Assert.That(parts[3].Get<Collider>()!.Enabled);
    }

    [Test]
    public void A_broken_part_costs_the_core_what_it_could_bear()
    {
        var part = Body.subParts[0];
        (int before, int could) = (HP(monster), (int)part.Get<HeroBattleData>()!.GetBaseMaxHPNonBuff());
        Vector3 place = part.Transform.Position;
        KnockDown(part, Blue, 3);
        Kill(part, Blue);
        Assert.That((before - HP(monster), Acts(part) is PartsAnimationHandler { isDiePart: true }), Is.EqualTo((could, true)));
        Seconds(1);
        Assert.That((part.Transform.Position, HP(monster)), Is.EqualTo((place, before - could)));
    }

    [Test]
    public void A_turn_ends_where_it_leads_even_when_it_is_cut_short()
    {
        var acts = Acts(monster);
        acts.AddActorState(new ActorStateSUMMON_TURN());
        acts.aniRightTurn.AddRange([acts.anim!["right_45"], acts.anim["right_90"]]);
        acts.SetState(ActorState.SUMMON_TURN, ["90"]);
        Seconds(0.2f);
        KnockDown(monster, Blue, 3);
        Assert.That(State(monster), Is.EqualTo(ActorState.KNOCKDOWN));
        Assert.That(monster.Transform.Forward.Z, Is.EqualTo(1).Within(0.001f), "it looked along -x");
    }

    [TestCase(0.8f, 0, false)]
    [TestCase(0.6f, 153, false)]
    [TestCase(0.4f, 153, true)]
    [TestCase(0.2f, 0, false)]
    [TestCase(0.05f, 0, true)]
    public void A_part_tells_by_its_colour_what_it_can_still_bear(float share, int green, bool blinks)
    {
        var part = Body.subParts[0];
        var figure = monster.Get<Figure>()!;
        string piece = figure.Model!.Pieces[1].Name;
        part.Get<StageUnitStatus>()!.SetHP((int)(part.Get<StageUnitStatus>()!.GetBaseHP() * share));
        var seen = new HashSet<Color>();
        for (int i = 0; i < 10; i++)
        {
            Seconds(FrameTime);
            seen.Add(figure.MaterialOf(piece).Flash);
        }
        Assert.That((seen.Max(color => (int)color.R), seen.Max(color => (int)color.G), seen.Count > 1), Is.EqualTo((share > 0.7f ? 0 : 255, green, blinks)));
    }

    [Test]
    public void Its_parts_leave_the_field_with_it()
    {
        Assert.That(Teams.FindBattleUnit(Body.subParts[0]), Is.Not.Null);
        Teams.RemoveDieUnit(Body.subParts[1]);
        Assert.That(Teams.FindBattleUnit(monster), Is.Not.Null);
        Teams.RemoveDieUnit(monster);
        Assert.That(Body.subParts.Prepend(monster).Select(Teams.FindBattleUnit), Is.All.Null);
    }
}
