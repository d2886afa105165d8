namespace Fablemarch.Game.Net.Http;

/// <summary>Request that lowers the challenge level of a world stage by one.</summary>
public sealed class StageDowngrade : HttpHandler
{
    public int stage_id { get; set; }

    public int stage_now { get; set; }

    protected override string[] Needed => ["stage_id", "stage_now"];

    public static void Request(int stage_id, Action<StageDowngrade>? callback) => Ask(new { stage_id }, callback);

    public override void Succeed() => UserData.Instance.SetStageUpgradeOrDowngrade(stage_id, stage_now);
}
