namespace Fablemarch.Game.Net.Http;

/// <summary>Four heroes have travelled on and sent somebody, who may be one of them.</summary>
public sealed class HeroMix : HttpHandler
{
    public int hero_id { get; set; }

    public int[] list { get; set; } = [];

    protected override string[] Needed => ["hero_id", "list"];

    /// <param name="hero_id">All four, joined by commas.</param>
    public static void Request(string hero_id, Action<HeroMix>? callback) => Ask(new { hero_id }, callback, interval: 1);

    public override void Succeed()
    {
        foreach (int id in list)
        {
            if (id == hero_id) continue; // Who is sent back keeps all that he had.
            HeroData.GET(id)!.Combination();
            LineupManager.Instance.Leave(id);
        }
        UserData.Instance.IncResouce(RewardPlace.Combination, new AddResourceData().AddHero(hero_id), "hero", true);
        UserRecord.Instance.UpdateCombineCount(1, 0, 0);
    }
}
