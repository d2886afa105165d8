namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that starts a clan research after all its ingredients were donated. The reward is the bonus that the
/// research gives to the clan.
/// </summary>
public sealed class ClanResearchReward : HttpHandler
{
    public int[] p_b_l { get; set; } = [];

    public ClanActiveBuff[] a_b_l { get; set; } = [];

    public static void Request(int research_id, Action<ClanResearchReward>? callback) =>
        Ask(new { research_id }, callback);

    public override void Succeed() => ClanData.Instance.SetClanBuffs(a_b_l, p_b_l, null);
}
