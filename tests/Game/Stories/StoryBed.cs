using Direction = Fablemarch.Game.StageEventScript.DIRECTION_KIND;
using Moment = Fablemarch.Game.StageEventScript.SECTION_KIND;
using Screen = Fablemarch.Game.StageEventScript.SCREEN_DIRECTION;
using Sort = Fablemarch.Game.StageEventScript.SORT;

namespace Fablemarch.Game.Tests;

/// <summary>Opens a battle of the first stage with story scenes that the test defines.</summary>
public abstract class StoryBed : TableBed
{
    protected const int Actor = 1, OtherActor = 2, Monster = 1001, Friend = 401;

    int rows;

    protected TestBattle Arena { get; private set; } = null!;
    protected EventSceneHandler Story => Arena.Field.stageEvent!;
    protected StagePlayController Controller => Arena.Controller;

    [SetUp]
    public void Forget() => rows = 0;

    protected void Open(GameMaster.SceneType scene, params string[] scenes)
    {
        SetTable("stage_event", scenes);
        Arena = new TestBattle(Loop, static root => root.Add<TestStageController>(), scene, "battle");
        GameMaster.Instance.SelectedBattle.StageNow = 1;
        GameMaster.Instance.SelectedBattle.Progress = UserData.Instance.GetStageNow(1);
        Arena.Place(3, isBlue: true, 6, 7);
        Loop.Advance(FrameTime);
    }

    protected void Open(params string[] scenes) => Open(GameMaster.SceneType.STAGE, scenes);

    /// <summary>
    /// A row of the story table for the first section. Only scenes of world battles belong to a stage.
    /// </summary>
    protected string Scene(Moment moment, Direction direction, Screen screen = Screen.NO, string actors = "0",
        int kind = 0, Sort sort = Sort.WORLD, int id = 0, int card = 0,
        string speaker = "0")
    {
        int stage = sort == Sort.WORLD ? 1 : 0;
        return Row(27, (0, id > 0 ? id : ++rows), (1, (int)sort), (2, card > 0 ? 0 : 1), (3, card), (4, stage),
            (5, stage), (6, 1), (7, (int)moment), (8, (int)direction), (9, speaker), (20, kind), (21, "page_turn"), (22, 100),
            (23, (int)screen), (24, 9), (25, actors), (26, 1));
    }

    /// <summary>One scene of every kind, including meaningless ones.</summary>
    protected string[] OneOfEach(Moment moment, Sort sort = Sort.WORLD) =>
    [
        .. Enum.GetValues<Screen>().Append((Screen)77)
            .Select(screen => Scene(moment, Direction.SCREEN, screen, $"{Actor};{OtherActor}", sort: sort)),
        Scene(moment, Direction.SCREEN, Screen.ENTER, "0", sort: sort),
        Scene(moment, Direction.SCREEN, Screen.PREV_TO_NEXT_SECTION, "123456", sort: sort),
        Scene(moment, Direction.NO, sort: sort), Scene(moment, Direction.MSG, kind: 1, sort: sort),
        Scene(moment, Direction.MSG, kind: 2, sort: sort),
        Scene(moment, Direction.SOUND, sort: sort), Scene(moment, Direction.MSG_AND_SCREEN, sort: sort),
        Scene(moment, Direction.MSG, sort: sort),
    ];

    /// <summary>
    /// Runs the game without drawing it while a condition is true. Returns the seconds that have passed.
    /// </summary>
    protected float RunWhile(Func<bool> condition, float atMost)
    {
        float passed = 0;
        for (; condition() && passed < atMost; passed += FrameTime) Loop.Advance(FrameTime);
        return passed;
    }
}
