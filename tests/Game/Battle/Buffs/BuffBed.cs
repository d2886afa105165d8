namespace Fablemarch.Game.Tests;

/// <summary>A battle with buffs that the test defines.</summary>
public abstract class BuffBed : BattleBed
{
    protected const int Siegfried = 2, Joan = 3, Quixote = 5, Wolf = 1001;

    int nextId;

    [SetUp]
    public void FreshRows() => nextId = 900_000;

    /// <summary>Places a unit and runs its first frame without letting time pass.</summary>
    protected new SceneObject Place(int id, bool isBlue, float x, float z, int rank = 1)
    {
        var unit = base.Place(id, isBlue, x, z, rank);
        Loop.Advance(0);
        return unit;
    }

    /// <summary>Adds a row to the buff table. Other columns are 0.</summary>
    protected BuffScript Row(Unit.BUFF_KIND kind, float value = 0, float timer = 5, float value2 = 0,
        Unit.BUFF_SORT sort = Unit.BUFF_SORT.BUFF, Unit.BUFF_POSITION position = Unit.BUFF_POSITION.TARGET,
        string effect = "0", bool lasting = false) =>
        BuffRows.Add(new(Cells.Blank)
        {
            ID = nextId++, Kind = kind, Value = value, Value2 = value2, Timer = timer, Sort = sort, Position = position,
            Effect1 = effect, Effect2 = "0",
            EffectLoop = lasting ? 1 : 0,
        });

    protected BuffScript Debuff(Unit.BUFF_KIND kind, float value = 0, float timer = 5) =>
        Row(kind, value, timer, sort: Unit.BUFF_SORT.DEBUFF);

    protected static StageBuffHandler Buffs(SceneObject unit) => unit.Get<StageBuffHandler>()!;

    protected static void Give(SceneObject unit, BuffScript script, SceneObject? giver = null, bool isLoop = false) =>
        Buffs(unit).addActiveBuff(script.ID, giver, isLoop, isAddAllSupermonster: false, isInteractionBuff: false);

    protected static void Tick(SceneObject unit, int times = 1)
    {
        for (int i = 0; i < times; i++) Buffs(unit).repeat();
    }

    /// <summary>Gives access to the table, which is read-only in the game.</summary>
    abstract class BuffRows : Script<BuffScript>
    {
        public static BuffScript Add(BuffScript row) => ((Dictionary<int, BuffScript>)Table.ById)[row.ID] = row;
    }
}
