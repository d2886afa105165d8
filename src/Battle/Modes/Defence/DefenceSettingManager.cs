namespace Fablemarch.Battle;

/// <summary>
/// Stage setup for a defence. Places the monsters at gates around the battlefield, and the heroes in its middle.
/// </summary>
public class DefenceSettingManager : ISettingManager
{
    const float CellSize = 2; // Distance between two rows or columns of a lineup, in metres.

    /// <summary>Distance between two monsters that come through the same gate.</summary>
    const float MonsterDistance = 1.2f;

    static DefenceManager Manager => DefenceManager.Instance;

    public override string GetMapFileName() => "war_defence";

    public override void AddPlayController(SceneObject parent) => parent.Add<DefencePlayController>();

    public override void PreadingEventActor() =>
        DefenceManager.PreadingEventActor(DefenceManager.calculationRound(Manager.wave));

    public override bool IsSetPlaceEnd(int wave) => DefenceManager.isLastWave(wave);

    public override List<PlacementUnitData> GetDoDataList(List<PlacementUnitData>? placements, int wave)
    {
        int[] ids = UnitsOf(wave) ?? [];
        var gates = manager.save!.RL.FindAll(gate => !gate.C);
        CommandDice.Shuffle(gates);
        var placed = new List<PlacementUnitData>();
        int next = 0;
        foreach (int id in ids)
        {
            var at = Vector3.Zero;
            if (StageUnitScript.GET(id)?.kind == Unit.KIND.BOSS) at = GetBossPlace();
            else if (gates.Count > 0)
            {
                at = GateOf(gates[next % gates.Count], next / gates.Count);
                next++;
            }
            placed.Add(new()
            {
                ID = id, S = 1, WN = wave - 1, PX = at.X, PZ = at.Z, DD = 4,
                DK = (int)MobAppearDirection.DIRECTION_KIND.MOVE,
                RY = MathF.Atan2(-at.X, -at.Z) * 180 / MathF.PI,
            });
        }
        return placed;
    }

    /// <summary>Unit IDs of the wave's monsters. Null if there are none.</summary>
    protected virtual int[]? UnitsOf(int wave) =>
        DefenceWaveScript.GET_ROUND(DefenceManager.calculationRound(wave),
            (DefenceWaveScript.WaveKind)DefenceRounds.PlaceOf(wave));

    protected override int RankOf(int unit, int wave) =>
        StageUnitScript.GetDefenceRank(DefenceManager.calculationRound(wave));

    /// <summary>Distance by which the whole formation stands farther ahead, in rows.</summary>
    protected virtual float Forward => 0.25f;

    protected override Vector3 PlaceOf(float ahead, float aside) =>
        new(-CellSize * (ahead + Forward), 0, -CellSize * aside);

    Vector3 GetBossPlace() => manager.save!.RL.Find(one => one.C) is { } gate ? new(gate.PX, 0, gate.PZ) : Vector3.Zero;

    /// <summary>Returns the place of a gate. Further units stand beside the first one.</summary>
    static Vector3 GateOf(MapJsonManager.RespawnLocationData gate, int again)
    {
        var at = GetPotalPosition(gate.PX, 0, gate.PZ);
        return at + Vector3.Normalize(new(-at.Z, 0, at.X)) * (again * MonsterDistance);
    }

    /// <summary>
    /// Converts the position of a monsters' gate in the map data to its position on the current battlefield. On the
    /// larger battlefield, the gates are farther from the middle.
    /// </summary>
    public static Vector3 GetPotalPosition(float x, float y, float z)
    {
        if (Manager.round <= DefenceMode.LastRoundOnSmallField) return new(x, y, z);
        if ((x, z) is (0.5f, -12.5f)) return new(12.5f, y, -0.5f);
        return new(Out(x), y, Out(z));

        static float Out(float way) => MathF.Abs(way) > 2.5f ? way + MathF.Sign(way) : way;
    }
}
