namespace Fablemarch.Game.Tests;

/// <summary>A battle without any mode: a field with all its managers, and whoever a test places on it. The same test gives the same battle.</summary>
public abstract class BattleBed : GameBed
{
    protected TestBattle Arena { get; private set; } = null!;
    protected StageResourceManager Field => Arena.Field;
    protected StagePlayController Controller => Arena.Controller;
    protected StageUnitController Teams => Field.unitController;

    /// <summary>The kind of battle that units and managers take it for.</summary>
    protected virtual GameMaster.SceneType Scene => GameMaster.SceneType.STAGE;

    protected virtual StagePlayController AddController(SceneObject to) => to.Add<Referee>();

    [SetUp]
    public void OpenBattle()
    {
        Arena = new TestBattle(Loop, AddController, Scene, "battle");
        Loop.Advance(FrameTime);
    }

    /// <summary>Places any unit of the tables. It stands there and is a target, but does nothing of itself before <see cref="Fight"/>.</summary>
    protected SceneObject Place(int id, bool isBlue, float x, float z, int rank = 1) => Arena.Place(id, isBlue, x, z, rank);

    /// <summary>Starts the clock and everybody's mind.</summary>
    protected void Fight() => Arena.Fight();
}
