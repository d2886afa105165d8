/*
 * Checks that each giant fights by its own kind of strategy, works through its patterns and does
 * harm, and that a walking giant reaches the edge of the arena. The foes are placed first;
 * PlaceGiant then creates the giant, waits, wakes it and starts the fight for all. After that the
 * tests only let time pass, apart from one forced fall.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The three ways in which giants fight.</summary>
public sealed class GiantTests : BattleBed
{
    const int Walker = 9400, Chaser = 9410, Statue = 9430, Joan = 3, Atalanta = 13;

    protected override GameMaster.SceneType Scene => GameMaster.SceneType.WARISLAND_SUMMON;

    [TestCase(Walker, typeof(ManualSummonAI))]
    [TestCase(Chaser, typeof(CommonSummonAI))]
    [TestCase(Statue, typeof(StatueSummonAI))]
    public void A_giant_follows_its_list_and_hurts_its_foes(int id, Type way)
    {
        int hurt = 0;
        // Adds up what both foes lose, whichever of them the giant picks.
        foreach (var foe in new[] { Place(Joan, isBlue: true, -5, 0, rank: 60), Place(Atalanta, isBlue: true, -7, 1, rank: 60) }) foe.Get<StageUnitStatus>()!.DamageHPEvent += damage => hurt += damage;
        var strategy = PlaceGiant(id, yaw: 270).Get<StageAIHandler>()!.extensionAI;
        Seconds(60);
        Assert.That(strategy.GetType(), Is.EqualTo(way));
        // The cast holds for all three cases, so the other two strategies must derive from
        // ManualSummonAI.
        Assert.That(((ManualSummonAI)strategy).currentPatternIndex, Is.GreaterThan(2));
        Assert.That(hurt, Is.GreaterThan(0));
    }

    [Test]
    public void It_walks_straight_to_the_edge_of_the_arena_and_a_fall_only_holds_it_up()
    {
        Place(Joan, isBlue: true, -12, 0);
        var giant = PlaceGiant(Walker, yaw: 90);
        var hand = giant.Get<StageAnimationHandler>()!;
        Seconds(1);
        // With four zeros the fall has no push, so the giant has to lie exactly where it was.
        hand.SetState(ActorState.KNOCKDOWN, [0f, 0f, 0f, 0f]);
        float fallen = giant.Transform.Position.X;
        Seconds(0.3f);
        Assert.That((hand.GetNowState(), giant.Transform.Position.X), Is.EqualTo((ActorState.KNOCKDOWN, fallen)));
        // Waits for it to rise, but for ten seconds at most, so the loop ends in any case.
        for (int i = 0; i < 100 && hand.GetNowState() == ActorState.KNOCKDOWN; i++) Seconds(0.1f);
        // The time is the way left divided by the speed, with 0.2 seconds to spare. From x = 2.5
        // at a speed of 3 that would be 15 / 3 + 0.2 = 5.2 seconds. The giant must then stand at
        // 17.5 and not beyond.
        Seconds((17.5f - fallen) / hand.getMovingDistance() + 0.2f);
        Assert.That(giant.Transform.Position.X, Is.EqualTo(17.5f).Within(0.05f));
        Assert.That(giant.Transform.Position.Z, Is.Zero.Within(0.05f));
    }

    SceneObject PlaceGiant(int id, float yaw)
    {
        // The record has to name the giant before it is created.
        UserRecord.Instance.SummonID = id;
        var giant = Field.placementmanager.InitMobObject(new PlacementUnitData { ID = id, S = 1, RY = yaw }, 0, null)!;
        Seconds(1); // It hides until its fight begins.
        giant.Active = true;
        Fight();
        foreach (var unit in Teams.getAll(true, [])) unit.Get<StageUnitStatus>()!.setCurHp(); // The record has kept none for it.
        return giant;
    }
}
