namespace Fablemarch.Rules;

/// <summary>A find that others hear of. One of the ids is set.</summary>
public sealed record LootingData
{
    /// <summary>Where it came from, as the game numbers the places of rewards.</summary>
    public int place { get; set; }

    public int mod_id { get; set; }

    public int item_id { get; set; }

    public int skin_id { get; set; }

    public int hero_id { get; set; }

    /// <summary>What the place adds, such as the tale.</summary>
    public string data { get; set; } = "";
}
