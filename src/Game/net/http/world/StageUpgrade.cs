namespace Fablemarch.Game.Net.Http;

/// <summary>A tale that was told is told again, one level harder.</summary>
public sealed class StageUpgrade : HttpHandler
{
    public int stage_id { get; set; }

    public int stage_now { get; set; }

    protected override string[] Needed => ["stage_id", "stage_now"];

    public static void Request(int stage_id, Action<StageUpgrade>? callback) => Ask(new { stage_id }, callback);

    public override void Succeed() => UserData.Instance.SetStageUpgradeOrDowngrade(stage_id, stage_now);
}
