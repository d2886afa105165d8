namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the ranking of the defence mode.</summary>
public sealed class DefenceMain : BackgroundRequest
{
    public List<TopRanking> c_s_r { get; set; } = [];

    protected override string[] Needed => ["c_s_r"];

    public static void Request(Action<DefenceMain>? callback) => Ask(new { t = 1 }, callback);
}
