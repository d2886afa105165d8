namespace Fablemarch.Game.Net.Http;

/// <summary>What waits at a guide's mark on the map for the first time through his tale.</summary>
public sealed class StageReward : HttpHandler
{
    public int stage_id { get; set; }

    // What each reward is, which one or how much, and whether it came by letter.
    public string[] kind { get; set; } = [];

    public int[] value { get; set; } = [];

    public bool[] message { get; set; } = [];

    public WorldMission? w_w_m_1 { get; set; }

    public WorldMission? w_w_m_2 { get; set; }

    public WorldMission? w_w_m_3 { get; set; }

    public WorldMission? w_w_m_4 { get; set; }

    public WorldMission? w_w_m_5 { get; set; }

    public WorldMission? w_w_m_6 { get; set; }

    protected override string[] Needed => ["stage_id", "kind", "value"];

    public static void Request(int stage_id, Action<StageReward>? callback) => Ask(new { stage_id }, callback);

    public override void Succeed()
    {
        UserData.Instance.StageSuperballReward(stage_id);
        var rewards = new AddResourceData();
        for (int i = 0; i < Math.Min(kind.Length, value.Length); i++) Add(rewards, kind[i], value[i], message.ElementAtOrDefault(i));
        UserData.Instance.IncResouce(RecordManager.Place.StageRandomBall, rewards, "", true);
        if (Came("w_w_m_1")) UserRecord.Instance.SetWorldMission([w_w_m_1, w_w_m_2, w_w_m_3, w_w_m_4, w_w_m_5, w_w_m_6]);
    }

    /// <summary>A kind that this version of the game does not know is left out.</summary>
    static void Add(AddResourceData rewards, string kind, int value, bool byLetter)
    {
        switch (kind)
        {
            case "r_hero_id": rewards.AddHero(value); break;
            case "r_gold": rewards.AddGold(value); break;
            case "r_chip": rewards.AddChip(value); break;
            case "r_spray_id": rewards.AddSpray(InHand(value, byLetter)); break;
            case "r_mod_id": rewards.AddMod(InHand(value, byLetter)); break;
            case "r_item_id": rewards.AddItem(InHand(value, byLetter)); break;
        }
    }
}
