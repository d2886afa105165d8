namespace Fablemarch.Game.Tests;

/// <summary>
/// Opens a battle without a mode: a field with all managers and the units that the test places. The same test always
/// gives the same battle.
/// </summary>
public abstract class BattleBed : GameBed
{
    protected TestBattle Arena { get; private set; } = null!;
    protected StageResourceManager Field => Arena.Field;
    protected StagePlayController Controller => Arena.Controller;
    protected StageUnitController Teams => Field.unitController;

    /// <summary>The scene type of the battle.</summary>
    protected virtual GameMaster.SceneType Scene => GameMaster.SceneType.STAGE;

    protected virtual StagePlayController AddController(SceneObject to) => to.Add<TestStageController>();

    [SetUp]
    public void OpenBattle()
    {
        Arena = new TestBattle(Loop, AddController, Scene, "battle");
        Loop.Advance(FrameTime);
    }

    /// <summary>
    /// Places any unit of the tables. It can be a target, but does nothing before <see cref="Fight"/>.
    /// </summary>
    protected SceneObject Place(int id, bool isBlue, float x, float z, int rank = 1) =>
        Arena.Place(id, isBlue, x, z, rank);

    /// <summary>Starts the clock and the AI of all units.</summary>
    protected void Fight() => Arena.Fight();
}
