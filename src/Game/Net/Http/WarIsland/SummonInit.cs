namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that summons a super monster (a large boss) of the given rank (difficulty), or removes the current one.
/// </summary>
public sealed class SummonInit : HttpHandler
{
    public int summon_id { get; set; }

    public int summon_try { get; set; }

    public int summon_rank { get; set; }

    /// <summary>Health of the super monster's parts, separated by commas. The core is first.</summary>
    public string summon_hp { get; set; } = "";

    protected override string[] Needed => ["summon_id", "summon_rank", "summon_hp"];

    /// <param name="summon_rank">0 ends the super monster.</param>
    public static void Request(int summon_rank, Action<SummonInit>? callback) => Ask(new { summon_rank }, callback);

    public override void Succeed() => UserRecord.Instance.UpdateSummon(summon_id, summon_try, summon_rank, summon_hp);
}
