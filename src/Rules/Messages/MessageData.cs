namespace Fablemarch.Rules;

/// <summary>Letter in the player's mailbox, with its rewards.</summary>
public sealed record MessageData
{
    public long seq { get; set; }

    public string sender { get; set; } = "";

    /// <summary>
    /// Title of the letter; for automatic letters the first detail of the rewards' source, such as the stage.
    /// </summary>
    public string subject { get; set; } = "";

    /// <summary>Text of the letter; for automatic letters the second detail of the rewards' source.</summary>
    public string contents { get; set; } = "";

    /// <summary>Source of the rewards, as a number of <see cref="RewardPlace"/>.</summary>
    public int kind { get; set; }

    /// <summary>
    /// Amount of gold. Like all amounts and ids below, it is 0 if the letter doesn't contain this reward.
    /// </summary>
    public int gold { get; set; }

    public int chip { get; set; }

    public int ball { get; set; }

    public int ball_super { get; set; }

    public int normal_mod_id { get; set; }

    public int normal_mod_count { get; set; }

    public int rare_mod_id { get; set; }

    public int rare_mod_count { get; set; }

    public int legendary_mod_id { get; set; }

    public int legendary_mod_count { get; set; }

    public int super_mod_id { get; set; }

    public int super_mod_count { get; set; }

    public int normal_item_id { get; set; }

    public int normal_item_count { get; set; }

    public int rare_item_id { get; set; }

    public int rare_item_count { get; set; }

    public int legendary_item_id { get; set; }

    public int legendary_item_count { get; set; }

    public int super_item_id { get; set; }

    public int super_item_count { get; set; }

    public int spray_id { get; set; }

    public int spray_count { get; set; }

    public int hero_id { get; set; }

    public int skin_id { get; set; }

    public string send_date { get; set; } = "";

    /// <summary>Time in UTC at which the letter expires.</summary>
    public string delete_date { get; set; } = "";

    /// <summary>Seconds between the server's reply and the moment at which the letter expires.</summary>
    public long remain_time { get; set; }

    /// <summary>Lists the mods, items and sprays in the letter. Each kind is sorted by rank, lowest first.</summary>
    public IEnumerable<(string Kind, int Id, int Count)> Things() => new[]
    {
        ("mod", normal_mod_id, normal_mod_count), ("mod", rare_mod_id, rare_mod_count),
        ("mod", legendary_mod_id, legendary_mod_count),
        ("mod", super_mod_id, super_mod_count),
        ("item", normal_item_id, normal_item_count), ("item", rare_item_id, rare_item_count),
        ("item", legendary_item_id, legendary_item_count),
        ("item", super_item_id, super_item_count),
        ("spray", spray_id, spray_count),
    }.Where(thing => thing.Item2 > 0);
}
