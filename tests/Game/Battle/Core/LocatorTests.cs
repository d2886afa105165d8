/*
 * Loads the battle scene once for each type of scene and checks what StageResourceManager finds in
 * it: the managers and canvases, the one active wall, and the parent objects for effects and
 * health bars.
 */
namespace Fablemarch.Game.Tests;

public sealed class LocatorTests : GameBed
{
    [TestCase(GameMaster.SceneType.STAGE, "World")]
    [TestCase(GameMaster.SceneType.LEAGUE, "League")]
    [TestCase(GameMaster.SceneType.FRIENDLY, "League")]
    [TestCase(GameMaster.SceneType.WARISLAND_SUMMON, "Summon")]
    [TestCase(GameMaster.SceneType.WARISLAND_DEFENCE, "Defence")]
    [TestCase(GameMaster.SceneType.CONQUEST, "World")]
    [TestCase(GameMaster.SceneType.TOMBSTONE, "World")]
    public void Every_battle_scene_has_all_managers_and_its_own_wall(GameMaster.SceneType scene, string wall)
    {
        // The type has to be set before loading, because it decides which wall becomes active.
        GameMaster.Instance.LoadedScene = scene;
        Loop.Scenes.Load("battle");
        Loop.Advance(FrameTime);
        var field = Loop.Scenes.Get<StageResourceManager>()!;

        object?[] managers =
        [
            field.unitController, field.placementmanager, field.targetmanager, field.chainAttackManager,
            field.skillrangemanager, field.skillmessage,
            field.buffmanager,
            field.bufftextmanager, field.gameTimeManager, field.enviromentmanager, field.mobAppearDirection,
            field.DeathDirecting, field.StageUICanvas,
            field.BattleUICanvas,
        ];
        Assert.That(managers, Has.None.Null);
        // Going through all four sides also proves that the other three walls are off.
        foreach (var side in new[] { "World", "League", "Summon", "Defence" })
            Assert.That(Loop.Scenes.Find($"Walls/{side}")!.Active, Is.EqualTo(side == wall), side);
        // A collider on a child of the active wall must count as the wall too.
        Assert.That(
            (field.CheckWall(field.ActiveWall), field.CheckWall(field.ActiveWall.Object.Children[0].Get<Collider>()!)),
            Is.EqualTo((true, true)));
        // Blue objects end in 0 and red ones in 1. An unknown name yields null instead of an
        // exception.
        Assert.That(
            (field.getEffect2dDamageParent(true)!.Name, field.getHeroHPCanvasParent(false)!.Name,
                field.GetEffect2dParent(true, "Nothing")), Is.EqualTo(("Damage0", "HPGauge1", (SceneObject?)null)));
    }
}
