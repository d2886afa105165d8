namespace Fablemarch.Game.Net.Http;

/// <summary>Request that mixes four heroes into one. The result can be one of the four.</summary>
public sealed class HeroMix : HttpHandler
{
    public int hero_id { get; set; }

    public int[] list { get; set; } = [];

    protected override string[] Needed => ["hero_id", "list"];

    /// <param name="hero_id">Ids of the four heroes, separated by commas.</param>
    public static void Request(string hero_id, Action<HeroMix>? callback) =>
        Ask(new { hero_id }, callback, interval: 1);

    public override void Succeed()
    {
        foreach (int id in list)
        {
            // If one of the mixed heroes is also the result, the hero keeps rank, tech and equipment.
            if (id == hero_id) continue;
            HeroData.GET(id)!.Combination();
            LineupManager.Instance.Leave(id);
        }
        UserData.Instance.IncResouce(RewardPlace.Combination, new AddResourceData().AddHero(hero_id), "hero", true);
        UserRecord.Instance.UpdateCombineCount(1, 0, 0);
    }
}
