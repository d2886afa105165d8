namespace Fablemarch.Game.Net.Http;

/// <summary>Request that collects a reward on the world map for completing a stage.</summary>
public sealed class StageReward : HttpHandler
{
    public int stage_id { get; set; }

    /// <summary>Kind of each part of the reward, such as gold or a mod.</summary>
    public string[] kind { get; set; } = [];

    /// <summary>Id or amount of each part of the reward, in the order of the kinds.</summary>
    public int[] value { get; set; } = [];

    /// <summary>Whether each part of the reward was sent by mail, in the order of the kinds.</summary>
    public bool[] message { get; set; } = [];

    protected override string[] Needed => ["stage_id", "kind", "value"];

    public static void Request(int stage_id, Action<StageReward>? callback) => Ask(new { stage_id }, callback);

    public override void Succeed()
    {
        UserData.Instance.StageSuperballReward(stage_id);
        var bundle = new AddResourceData();
        foreach (var (kind, value, byLetter) in kind.Zip(value, message)) Add(bundle, kind, value, byLetter);
        UserData.Instance.IncResouce(RewardPlace.StageRandomBall, bundle, "", true);
    }

    static void Add(AddResourceData bundle, string kind, int value, bool byLetter)
    {
        switch (kind)
        {
            case "r_hero_id": bundle.AddHero(value); break;
            case "r_gold": bundle.AddGold(value); break;
            case "r_chip": bundle.AddChip(value); break;
            case "r_spray_id": bundle.AddSpray(NotByMail(value, byLetter)); break;
            case "r_mod_id": bundle.AddMod(NotByMail(value, byLetter)); break;
            case "r_item_id": bundle.AddItem(NotByMail(value, byLetter)); break;
        }
    }
}
