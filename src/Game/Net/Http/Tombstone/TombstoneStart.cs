namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that starts a tombstone battle against a player from the most recent <see cref="TombstoneUserList"/>.
/// </summary>
public sealed class TombstoneStart : BattleStart
{
    public string user_banner { get; set; } = "";

    public string enemy_banner { get; set; } = "";

    protected override string[] Needed => ["seed"];

    /// <param name="auto">Number of battles that the player starts in a row. 0 for a battle that follows
    /// automatically.</param>
    public static void Request(int auto, HeroInfo[] heroinfo, int level, Action<TombstoneStart>? callback)
    {
        var lineups = LineupManager.Instance;
        string bin = Encipher(new BinParameters
        {
            auto = auto,
            machine_id = ServerIdentity.DeviceNumber,
            line_up_info = heroinfo,
            chain_attack = lineups.tombstoneChainAttackString,
            formation = string.Join(',', lineups.enemy_formation),
            target_nickname = lineups.tombstoneEnemyNickname ?? "",
            stageLevel = level,
            stageId = lineups.tombstoneWorldStage,
            level = lineups.tombstoneLevel,
        });
        Ask(new { bin }, callback, RequestInterval);
    }

    public override void Succeed() => UserRecord.Instance.UpdateTombStoneTryCount();

    public sealed record BinParameters
    {
        public int auto { get; set; }

        public string machine_id { get; set; } = "";

        public HeroInfo[] line_up_info { get; set; } = [];

        public string chain_attack { get; set; } = "";

        public string formation { get; set; } = "";

        public string target_nickname { get; set; } = "";

        public int stageLevel { get; set; }

        public int stageId { get; set; }

        public int level { get; set; }
    }
}
