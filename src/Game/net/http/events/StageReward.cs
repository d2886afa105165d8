namespace Fablemarch.Game.Net.Http;

/// <summary>What a guide has put aside for whoever has told his tale.</summary>
public sealed class StageReward : HttpHandler
{
    public int stage_id { get; set; }

    /// <summary>Beside each other: what it is, which or how much, and whether it came by letter.</summary>
    public string[] kind { get; set; } = [];

    public int[] value { get; set; } = [];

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

    static void Add(AddResourceData bundle, string kind, int value, bool byLetter) => _ = kind switch
    {
        "r_hero_id" => bundle.AddHero(value),
        "r_gold" => bundle.AddGold(value),
        "r_chip" => bundle.AddChip(value),
        "r_spray_id" => bundle.AddSpray(NotByMail(value, byLetter)),
        "r_mod_id" => bundle.AddMod(NotByMail(value, byLetter)),
        "r_item_id" => bundle.AddItem(NotByMail(value, byLetter)),
        _ => bundle,
    };
}
