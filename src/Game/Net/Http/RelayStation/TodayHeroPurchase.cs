namespace Fablemarch.Game.Net.Http;

/// <summary>Request that buys the hero on offer today, his skins, or both.</summary>
public sealed class TodayHeroPurchase : HttpHandler
{
    /// <summary>Unit id of the bought hero; 0 if the player already had him.</summary>
    public int hero_id { get; set; }

    public int ball_super { get; set; }

    /// <summary>Ids of the bought skins, separated by commas.</summary>
    public string skin_id { get; set; } = "";

    protected override string[] Needed => ["hero_id", "skin_id"];

    public int[] Skins => skin_id == "" ? [] : ServerNumbers.Numbers(skin_id, skin_id.Count(sign => sign == ',') + 1);

    public static void Request(int hero_id, string skin_id, Action<TodayHeroPurchase>? callback) =>
        Ask(new { hero_id, skin_id }, callback);

    public override void Succeed()
    {
        var bundle = new AddResourceData().AddHero(hero_id);
        foreach (int id in Skins) bundle.AddSkin(id);
        UserData.Instance.IncResouce(RewardPlace.RelayStationToday, bundle, "", true);
    }
}
