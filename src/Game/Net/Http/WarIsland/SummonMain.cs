namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the ranking of battles against the current super monster.</summary>
public sealed class SummonMain : BackgroundRequest
{
    public List<TopRanking> c_s_r { get; set; } = [];

    protected override string[] Needed => ["c_s_r"];

    public static void Request(Action<SummonMain>? callback) => Ask(new { t = 1 }, callback);
}
