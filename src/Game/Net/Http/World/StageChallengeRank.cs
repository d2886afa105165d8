namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the ranking of players in a stage's challenge (the stage at higher levels).</summary>
public sealed class StageChallengeRank : BackgroundRequest
{
    public TopRanking[] t_l { get; set; } = [];

    protected override string[] Needed => ["t_l"];

    public static void Request(int stage_id, Action<StageChallengeRank>? callback) => Ask(new { stage_id }, callback);
}
