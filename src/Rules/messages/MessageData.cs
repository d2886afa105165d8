namespace Fablemarch.Rules;

/// <summary>A letter with its rewards.</summary>
public sealed record MessageData
{
    public long seq { get; set; }

    public string sender { get; set; } = "";

    /// <summary>The title, or the first detail of the place that the rewards come from.</summary>
    public string subject { get; set; } = "";

    /// <summary>The text, or the second detail of the place.</summary>
    public string contents { get; set; } = "";

    /// <summary>Where the rewards come from, as a number of the enumeration of reward places.</summary>
    public int kind { get; set; }

    /// <summary>Amounts and ids are 0 if the letter doesn't contain such a reward.</summary>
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

    /// <summary>Seconds until the letter expires, counted from the server's reply.</summary>
    public long remain_time { get; set; }

    /// <summary>Mods, items and sprays in the letter. Within each kind they are sorted by rank, lowest first.</summary>
    public IEnumerable<(string Kind, int Id, int Count)> Things() => new[]
    {
        ("mod", normal_mod_id, normal_mod_count), ("mod", rare_mod_id, rare_mod_count), ("mod", legendary_mod_id, legendary_mod_count),
        ("mod", super_mod_id, super_mod_count),
        ("item", normal_item_id, normal_item_count), ("item", rare_item_id, rare_item_count), ("item", legendary_item_id, legendary_item_count),
        ("item", super_item_id, super_item_count),
        ("spray", spray_id, spray_count),
    }.Where(thing => thing.Item2 > 0);
}
