namespace Fablemarch.Rules;

/// <summary>A letter in the player's box, with what it brings.</summary>
public sealed record MessageData
{
    public long seq { get; set; }

    public string sender { get; set; } = "";

    /// <summary>A title, or the first word of what is told about the place.</summary>
    public string subject { get; set; } = "";

    /// <summary>A text, or the second.</summary>
    public string contents { get; set; } = "";

    /// <summary>Where it comes from, as the game numbers places.</summary>
    public int kind { get; set; }

    /// <summary>Amounts and ids are 0 where there is none.</summary>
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

    /// <summary>In universal time; then it is gone.</summary>
    public string delete_date { get; set; } = "";

    /// <summary>Until then, in seconds, when the server answered.</summary>
    public long remain_time { get; set; }

    /// <summary>What lies in it beside money, heroes and costumes, from the plainest to the rarest.</summary>
    public IEnumerable<(string Kind, int Id, int Count)> Things() => new[]
    {
        ("mod", normal_mod_id, normal_mod_count), ("mod", rare_mod_id, rare_mod_count), ("mod", legendary_mod_id, legendary_mod_count),
        ("mod", super_mod_id, super_mod_count),
        ("item", normal_item_id, normal_item_count), ("item", rare_item_id, rare_item_count), ("item", legendary_item_id, legendary_item_count),
        ("item", super_item_id, super_item_count),
        ("spray", spray_id, spray_count),
    }.Where(thing => thing.Item2 > 0);
}
